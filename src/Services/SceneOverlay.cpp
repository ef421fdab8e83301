#include "Services/SceneOverlay.h"

#include <algorithm>

#include "Engine/Clock.h"
#include "Engine/Ui/Panel.h"
#include "Services/L.h"
#include "Services/ServiceLocator.h"

namespace Tornik::Services
{
namespace
{
constexpr int Layer = 1000; // over every screen
constexpr double WordmarkDelay = 0.06;
constexpr double FaceDelay = 0.3;
constexpr double CardFade = 0.34; // as long as the transitions of the style sheet
constexpr double CurtainFade = 0.3;
constexpr double CurtainHold = 0.12;
constexpr float BarLoaded = 0.9f;
constexpr float BarSpeed = 2.4f; // of the bar's width a second
constexpr double StopShowSeconds = 0.2;
}

void SceneOverlay::Created()
{
    Owner().KeepAcrossScenes();
    ServiceLocator::Register(*this);
    _document = Ref<Ui::DocumentRoot>(Ui::Panel::Current().Open("ui/overlay.xml", Layer));
    L::LocalizeTree(*_document);
    _card = _document->Find("card");
    _face = _document->Find("face");
    _wordmark = _document->Find("wordmark");
    _curtain = _document->Find("curtain");
    _fill = _document->Find("load-fill");
    for (std::size_t i = 0; i < _stops.size(); ++i)
        _stops[i] = _document->Find("load-stop-" + std::to_string(i));
    _title = _document->Find<Ui::Label>("curtain-title");
    _subtitle = _document->Find<Ui::Label>("curtain-sub");
}

void SceneOverlay::Destroyed()
{
    if (_document)
        _document->Remove();
}

void SceneOverlay::Frame()
{
    FollowLoad();
    if (!_fill || _barShown >= _barTarget)
        return;
    _barShown = MoveTowards(_barShown, _barTarget, BarSpeed * Clock::Frame().RealDelta);
    _fill->Set(&Ui::Style::Width, Ui::Percent(_barShown * 100));
    LightStops();
}

void SceneOverlay::FollowLoad()
{
    if (!_load)
        return;
    const float loaded = Clamp01(_load->Progress() / BarLoaded);
    SetLoadProgress(loaded * (BarLoadTo - BarEngine) + BarEngine);
    if (_load->IsDone())
        _load = nullptr;
}

void SceneOverlay::LightStops()
{
    for (; _stopsLit < StopCount && _barShown >= StopAt(_stopsLit); ++_stopsLit)
    {
        if (Ui::Element* stop = _stops[static_cast<std::size_t>(_stopsLit)])
            stop->AddClass("boot__stop--lit");
        _lastLitAt = Clock::Frame().Real;
    }
}

void SceneOverlay::SetLoadProgress(float progress)
{
    _barTarget = std::max(_barTarget, Clamp01(progress));
}

void SceneOverlay::TrackLoad(std::shared_ptr<SceneLoad> load)
{
    _load = std::move(load);
}

bool SceneOverlay::BarSettled() const
{
    return BarFull() && Clock::Frame().Real - _lastLitAt >= StopShowSeconds;
}

bool SceneOverlay::Covering()
{
    const auto* const overlay = ServiceLocator::TryGet<SceneOverlay>();
    return overlay && (overlay->_splashOn || overlay->_curtainOn);
}

void SceneOverlay::ShowLoading()
{
    if (!_card)
        return;
    _splashOn = true;
    _card->RemoveClass("boot__card--off boot__card--gone boot__card--plain");
    _card->AddClass("boot__card--load");
    SetLoadProgress(BarEngine);
}

Task<> SceneOverlay::ShowSplashAsync(bool plain)
{
    if (!_card)
        co_return;
    _splashOn = true;
    _card->RemoveClass("boot__card--off boot__card--gone");
    _card->SetClass("boot__card--plain", plain);
    if (plain)
        co_return;
    co_await RealSeconds(WordmarkDelay, Waits);
    if (_wordmark)
        _wordmark->RemoveClass("boot__wordmark--out");
    co_await RealSeconds(FaceDelay, Waits);
    if (_face)
        _face->RemoveClass("boot__face--up");
}

Task<> SceneOverlay::HideSplashAsync()
{
    if (!_card)
        co_return;
    _card->AddClass("boot__card--gone");
    co_await RealSeconds(CardFade, Waits);
    _card->AddClass("boot__card--off");
    _splashOn = false;
}

Task<> SceneOverlay::CloseCurtainAsync(std::string title, std::string subtitle)
{
    if (!_curtain || Covering())
        co_return;
    if (auto* const name = _curtain->Find("curtain-name")) // of the game, where the scene has none
        name->SetClass("hidden", !title.empty());
    if (_title)
        _title->SetText(title);
    if (_subtitle)
        _subtitle->SetText(subtitle);
    // The faded state must have been drawn once, or there is nothing for the transition to start from.
    _curtain->RemoveClass("curtain--open");
    _curtain->AddClass("curtain--fading");
    co_await NextFrame(Waits);
    _curtain->RemoveClass("curtain--fading");
    _curtainOn = true;
    co_await RealSeconds(CurtainFade + CurtainHold, Waits);
}

Task<> SceneOverlay::OpenCurtainAsync()
{
    if (!_curtain || !_curtainOn)
        co_return;
    _curtain->AddClass("curtain--fading");
    co_await RealSeconds(CurtainFade, Waits);
    _curtain->AddClass("curtain--open");
    _curtain->RemoveClass("curtain--fading");
    _curtainOn = false;
}
}

#include "UI/QuickStart.h"

#include <utility>

#include "Engine/Application.h"
#include "Engine/Clock.h"
#include "Runner/RunnerTemplate.h"
#include "Runner/RunnerView.h"
#include "Services/Audio/AudioDirector.h"
#include "Services/ElementThemes.h"
#include "Services/GameSession.h"
#include "Services/L.h"
#include "Services/PlayerSettings.h"
#include "Services/SceneFlow.h"
#include "Services/SceneOverlay.h"
#include "Services/ServiceLocator.h"
#include "Track/StoryCatalog.h"
#include "UI/AutoTest.h"

namespace Tornik::UI
{
using namespace Services;

namespace
{
// One trial is one race.
bool IsTrialOver(const GameSession& session)
{
    return session.HasResults() && session.DebugStrip;
}

void ChooseNextLevel(GameSession& session)
{
    for (std::int32_t world = 0; world < 5; ++world)
    {
        const std::int32_t level = PlayerProgress::NextLevel(world);
        session.SelectedLevel = {world, level, false};
        if (PlayerProgress::Stars(world, level) == 0)
            return;
    }
}

void PlacePlayersRunner(Object& stage)
{
    auto& view = *Runner::RunnerTemplate()->Place(stage).Get<Runner::RunnerView>();
    const Core::Element element = PlayerProgress::SelectedElement();
    view.SetElement(element, ElementThemes::Shared().Get(element));
    view.Owner().SetPosition({0, view.FootOffset(), 0});
    view.PlaceShowcaseShadow(0, 0, 0);
}
}

void QuickStart::Started()
{
    GameSession& session = GameSession::Current();
    if (IsTrialOver(session))
    {
        Application::Current().Quit();
        return;
    }
    if (auto* const sound = ServiceLocator::TryGet<Audio::AudioDirector>())
        sound->PlayAlbum();
    const bool isTrial = AutoTest::RequestLevel(AutoTest::Command());
    if (!isTrial)
        ChooseNextLevel(session);
    if (const auto* const level = Track::StoryCatalog::OfTheGame().Get(session.SelectedLevel))
        _title = level->Title();
    if (!isTrial)
        ShowNextRace();
}

void QuickStart::ShowNextRace()
{
    _toBeSeen = ShownSeconds;
    PlacePlayersRunner(Owner());
    _document = Ref<Ui::DocumentRoot>(Ui::Panel::Current().Open("ui/menu.xml"));
    L::LocalizeTree(*_document);
    if (auto* const title = _document->Find<Ui::Label>("next-title"))
        title->SetText(L::T(_title));
}

void QuickStart::Destroyed()
{
    if (_document)
        _document->Remove();
}

bool QuickStart::IsCovered()
{
    const auto* const overlay = ServiceLocator::TryGet<SceneOverlay>();
    return overlay && overlay->Covering();
}

void QuickStart::Frame()
{
    auto* const flow = ServiceLocator::TryGet<SceneFlow>();
    if (_started || !flow || flow->IsLoading())
        return;
    if (_toBeSeen > 0 && !IsCovered())
        _toBeSeen -= Clock::Frame().RealDelta;
    if (_toBeSeen > 0)
        return;
    _started = true;
    flow->LoadAsync(GameScene::Race, L::T(_title)).Forget();
}
}

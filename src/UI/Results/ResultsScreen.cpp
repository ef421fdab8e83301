#include "UI/Results/ResultsScreen.h"

#include "Core/Net/Rating.h"
#include "Core/Results/CeremonyTimeline.h"
#include "Engine/Clock.h"
#include "Kit/Kit.h"
#include "Kit/SheetFx.h"
#include "Kit/UiSound.h"
#include "Kit/UiTheme.h"
#include "Runner/Menu/MenuMascot.h"
#include "Services/Analytics.h"
#include "Services/Audio/AudioDirector.h"
#include "Services/Haptics/Haptics.h"
#include "Services/Input/GamepadReader.h"
#include "Services/L.h"
#include "Services/Moments.h"
#include "Services/PlayerSettings.h"
#include "Services/ServiceLocator.h"
#include "Services/TrialHook.h"

namespace Tornik::UI
{
using namespace Services;
namespace Times = Core::Results::CeremonyTimeline;
using Audio::SfxKind;
using Mode = ResultsRace::Mode;

namespace
{
constexpr std::int64_t InstantMs = 60;
}

void ResultsScreen::Started()
{
    _root = Ref<Ui::DocumentRoot>(Ui::Panel::Current().Open("ui/results.xml"));
    L::LocalizeTree(*_root);
    UiTheme::Apply(_root.Get());
    _focus = std::make_unique<FocusNavigator>(*_root);
    _root->On(
        Ui::EventKind::PointerDown, [this](const Ui::UiEvent& event) { OnTap(event); }, Ui::Phase::Trickle);
    if (auto* const sound = ServiceLocator::TryGet<Audio::AudioDirector>())
        sound->PlayAlbum();

    _race = std::make_unique<ResultsRace>();
    BuildStamp();
    if (Ui::Element* const box = _root->Find("res-card-box"))
        _card = std::make_unique<PlayerCardPanel>(
            box, PlayerCardPanel::Host{.Close = [this] { CloseCard(); },
                                       .RaceWith = [this](const Core::Social::PlayerCard& player)
                                       { return RaceWith(player); },
                                       .Like = _parts.Podium ? _parts.Podium->Template() : nullptr});
    _list = std::make_unique<ResultsList>(*_race, *_root,
                                          [this](Ui::Element& row, const ResultsRace::RunnerLook* look)
                                          {
                                              if (!look || look->Bot || look->Local ||
                                                  (look->AccountId.empty() && !look->Plain))
                                                  return;
                                              Kit::MakeTappable(row, [this, look] { OpenCard(*look); });
                                          });
    _list->OnAward = [this]
    {
        if (!_isInstant)
            UiSound::Play(SfxKind::Badge, 0.45f);
    };
    BindButtons();
    _ticket = std::make_unique<RewardTicket>(*_race, *_root);
    _ticket->OnCoin = [](std::int32_t coin)
    { UiSound::Play(SfxKind::CoinTick, 0.6f, 1 + 0.06f * static_cast<float>(coin)); };
    _double = std::make_unique<DoubleOffer>(*_race);
    _double->OnPaid = [this](std::int32_t coins) { _ticket->AddCoins(coins); };
    _ticket->OnCounted = [this] { _double->Reveal(); };
    _ticket->ReservedCoins = _double->Coins();
    _ticket->Build();
    if (_ticket->CoinPart())
        _double->AddTo(*_ticket->CoinPart(), [this] { return ButtonsLive(); });
    if (Ui::Element* const panel = _root->Find("res-panel"))
        _clan = std::make_unique<ClanLine>(*_race, *panel);
    _table = std::make_unique<SeriesTable>(*_race, *_root);
    if (Ui::Element* const scene = _root->Find("res-scene"); scene && _parts.Podium)
    {
        _tags = std::make_unique<PodiumTags>(*_race, *_parts.Podium, *scene);
        _tags->OnLand = [](int) { UiSound::Play(SfxKind::Land, 0.55f); };
        _tags->Fill();
    }
    SetUpRoom();
    BeginShow();
    _root->On(Ui::EventKind::GeometryChanged, [this](Ui::UiEvent&) { ApplySafeArea(); });
    for (const char* const name : {"res-stamp", "res-col", "res-panel", "res-actions", "res-tcol"})
        if (Ui::Element* const element = _root->Find(name))
            element->On(Ui::EventKind::GeometryChanged, [this](Ui::UiEvent&) { FitPanels(); });
    ApplySafeArea();
    if (_race->Kind() == Mode::Tutorial)
    {
        Moments::Tell(_root.Get(), 3000, "results");
        Moments::End(_root.Get(), 4500);
    }
    TrialHook<ResultsScreen>::Join(*this);
}

void ResultsScreen::Destroyed()
{
    if (_root)
        _root->Remove();
}

void ResultsScreen::BeginShow()
{
    const bool isCeremony = _race->Kind() == Mode::Ceremony;
    _isChampion = isCeremony && _race->IsChampion();
    _isReduced = MotionSettings::Reduced();
    _root->SetClass("res--calm", _isReduced);
    _show.Clear();
    if (_tags)
    {
        _parts.Podium->BeginShow(_isReduced);
        _tags->AddCues(_show, [this] { return _isInstant; });
    }
    _show.Cue(isCeremony ? Times::ChampionName : Times::Stamp, [this] { StampIn(); });
    _list->AddCues(_show, isCeremony ? Times::CeremonyPanel : Times::Panel);
    float at = isCeremony ? Times::CeremonyButtons : Times::Buttons;
    for (const char* const name : {"res-replay", "res-second", "res-primary"})
    {
        Ui::Element* const button = _root->Find(name);
        if (!button || button->HasClass("hidden"))
            continue;
        _show.Cue(at, [button] { button->AddClass("res-btn--in"); });
        at += Times::ButtonStep;
    }
    if (isCeremony)
        _show.Cue(Times::ChampionName, [this] { ShowTrophy(); });
    _ticket->AddCues(
        _show, isCeremony ? Times::CeremonyRewards : Times::Rewards, [this] { return _list->MyRow(); },
        [this] { return _isInstant || _isReduced; });
    _show.Begin(Clock::Frame().Real, isCeremony ? Times::CeremonyRest : Times::Rest);
}

void ResultsScreen::Frame()
{
    constexpr float Away = 2; // seconds without a frame: the game was in the background
    const double now = Clock::Frame().Real;
    if (Clock::Frame().RealDelta > Away)
        Skip(); // or all that was missed would be heard at once
    _show.Tick(now);
    if (_tags)
    {
        const float left = ColumnLeft();
        _tags->Follow(_sideBand, left > 0 ? left - 12 : Ui::Panel::Current().Size().X,
                      _root->Find("res-plate")->WorldRect().Bottom());
    }
    if (_due)
        (this->*_due)();
    FollowSeries();
    PlaceTrophy();
    ReadPad();
}

void ResultsScreen::Skip()
{
    if (_show.Rested())
        return;
    const double now = Clock::Frame().Real;
    _isInstant = true;
    _skippedAt = now;
    _root->AddClass("res--instant");
    _show.SkipTo(Times::SkipTarget(_race->Kind() == Mode::Ceremony, _show.Time(now), _show.Rest()), now);
    if (_table->IsOpen())
        _table->FinishCounting();
    _root->After(InstantMs,
                 [this]
                 {
                     _isInstant = false;
                     _root->RemoveClass("res--instant");
                 });
}

void ResultsScreen::OnTap(const Ui::UiEvent& event)
{
    for (const Ui::Element* element = event.Target; element; element = element->Parent())
        if (dynamic_cast<const Ui::Button*>(element) || element->Name() == "res-trophy")
            return;
    Skip();
}

// Whoever taps through the show doesn't mean the button that has just come up.
bool ResultsScreen::ButtonsLive() const
{
    constexpr double AfterSkip = 0.5; // seconds
    const double now = Clock::Frame().Real;
    return _show.HasBegun() && _show.Time(now) >= Times::ButtonsEnable && now >= _skippedAt + AfterSkip;
}

void ResultsScreen::StampIn()
{
    if (Ui::Element* const stamp = _root->Find("res-stamp"))
        stamp->AddClass("rc-stamp--in");
    if (_isInstant)
        return;
    const std::int32_t rank = _race->MyRank();
    const auto runners = static_cast<std::int32_t>(_race->Rows().size());
    const bool isCeremony = _race->Kind() == Mode::Ceremony;
    UiSound::Play(isCeremony                 ? SfxKind::Champion
                  : rank == 1 || runners < 2 ? SfxKind::ResultFirst
                  : rank >= runners          ? SfxKind::ResultLast
                  : rank >= 4                ? SfxKind::ResultMid
                                             : SfxKind::ResultPodium);
    Haptics::Impact(rank == 1 || isCeremony ? HapticKind::Success : HapticKind::Medium);
}

void ResultsScreen::OpenCard(const ResultsRace::RunnerLook& look)
{
    Ui::Element* const layer = _root->Find("res-card");
    if (!_card || !layer || !ButtonsLive())
        return;
    UiSound::Click();
    Analytics::Log("player_card_open", {{"source", "results"}});
    Core::Meta::ProfileCard card;
    card.AccountId = look.AccountId;
    card.Nick = look.Name;
    card.Character = static_cast<std::int32_t>(look.Element);
    card.Plain = look.Plain;
    card.Rating = look.Rating < 0 ? Core::Net::Rating::Start : look.Rating;
    card.Races = -1;
    _card->Show(std::move(card), look.Cosmetics, look.Tints);
    _card->LoadProfile();
    SheetFx::Open(layer);
}

void ResultsScreen::CloseCard()
{
    _card->Hide();
    SheetFx::Close(_root->Find("res-card"));
}

void ResultsScreen::ReadPad()
{
    const Services::PadLatches pad = Services::GamepadReader::Latches();
    const bool isBack = pad.BackPressed || InputDevices::Current().WentDown(Keys::Escape);
    const bool isSubmit = pad.SubmitPressed || InputDevices::Current().WentDown(Keys::Enter);
    const bool hadFocus = _focus->Current() != nullptr;
    _focus->Tick(true);
    if (isBack && _ticket->IsMoreOpen())
    {
        UiSound::Click();
        _ticket->CloseMore();
    }
    else if (isBack && _card && _card->Card())
    {
        UiSound::Click();
        CloseCard();
    }
    else if (isSubmit && !hadFocus)
        Skip();
}
}

#include <algorithm>

#include "Base/Dates.h"
#include "Core/Meta/Season/DailyBonus.h"
#include "Core/Meta/Season/RookieGoals.h"
#include "Core/Meta/Story/Camp.h"
#include "Core/Meta/Story/StoryGates.h"
#include "Engine/Clock.h"
#include "Kit/Kit.h"
#include "Kit/SheetFx.h"
#include "Kit/Texts/TrackText.h"
#include "Kit/UiSound.h"
#include "Kit/WorldArt.h"
#include "Services/Analytics.h"
#include "Services/L.h"
#include "Services/PlayerSettings.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "UI/Home/HomeScreen.h"
#include "UI/Menu/MenuContext.h"

// Where the next race is, what the day still brings, and the road of a new player's first week.
namespace Tornik::UI
{
using Core::Meta::FirstStep;
using Services::MetaProgress;
namespace PlayerProgress = Services::PlayerProgress;
using Services::SaveService;
namespace Camp = Core::Meta::Camp;
namespace FirstSteps = Core::Meta::FirstSteps;
namespace RookieGoals = Core::Meta::RookieGoals;

namespace
{
constexpr std::int64_t WatchMs = 200;
constexpr double IdleSeconds = 2;
constexpr Vec2 HandOffset{56, -92}; // from the middle of the node's upper edge

std::int64_t NowUnix()
{
    return Dates::NowMs() / 1000;
}

// As the analytics know them.
std::string_view NameOf(FirstStep step)
{
    constexpr std::array<std::string_view, 4> Names = {"FirstRace", "ThirdRace", "SecondRace", "AddFriend"};
    return Names[static_cast<std::size_t>(step)];
}
}

bool HomeScreen::GuidedFirst() const
{
    return MetaProgress::Config().HomeFirst && FirstSteps::GuidedOwed(SaveService::State());
}

void HomeScreen::RefreshAdventureCard()
{
    const std::int32_t world = PlayerProgress::World();
    const std::string name = TrackText::World(world);
    SetText("world-name",
            name.empty() || _isCampMode ? name : L::F("{0} · {1}. durak", name, PlayerProgress::NextLevel(world)));
    SetText("world-meta", _isCampMode
                              ? L::T("antrenmandan sonra")
                              : L::F("{0} / {1}", PlayerProgress::WorldStars(world), Core::Meta::StoryGates::AllStars));
    WorldArt::Swap(_root.Find("adventure-art"), _artClass, WorldArt::Thumb(world));
    WorldArt::Swap(_root.Find("adventure-postmark"), _stampClass, WorldArt::Postmark(world));
    RefreshHint();
    RefreshDaily();
    RefreshFirstSteps();
}

// Shows a new player where the race is, as long as nothing else does.
void HomeScreen::RefreshHint() const
{
    auto* const hint = _root.Find("adventure-hint");
    if (!hint)
        return;
    const std::int32_t races = PlayerProgress::RacesPlayed();
    const bool isHidden = races > 2 || GuidedFirst() ||
                          (MetaProgress::Config().HomeFirst && FirstSteps::RoadActive(SaveService::State(), NowUnix()));
    SetText("adventure-hint-text", L::T(races == 0 ? "İlk yarışın burada" : "Sıradaki yarışın burada"));
    if (hint->HasClass("hidden") && !isHidden)
        SheetFx::Pulse(hint);
    hint->SetClass("hidden", isHidden);
}

// A dot for each race of the day that pays extra.
void HomeScreen::RefreshDaily() const
{
    auto* const dots = _root.Find("home-daily-dots");
    if (!dots)
        return;
    const auto& config = MetaProgress::Config();
    const std::int32_t used = MetaProgress::DailyBonusUsed();
    const bool isOver = used >= config.DailyBonusRaces && MetaProgress::DailyBonusBank() < 1;
    SetText("home-daily-coins", "+" + std::to_string(config.DailyBonusCoins));
    SetHidden("home-daily-reward", isOver || config.DailyBonusCoins < 1);
    SetHidden("home-daily-later", !isOver);
    dots->Clear();
    for (std::int32_t i = 0; i < Core::Meta::DailyBonus::Places(config); ++i)
        Kit::Box(*dots, i < used ? "goals__dot goals__dot--on" : "goals__dot");
}

// ---- The first week

void HomeScreen::InitFirstSteps()
{
    _seen = _context.Sight.Whenever(
        [this]
        {
            _touchedAt = Clock::Frame().Real;
            ClaimFirstSteps();
        });
    _road = _root.Find("home-road");
    _roadNodes = _root.Find("home-road-nodes");
    if (!_road || !_roadNodes)
        return;
    _hand = _road->Add<HandGlyph>();
    _hand->AddClass("home__road-hand live-call hidden");
    _root.On(
        Ui::EventKind::PointerDown,
        [this](Ui::UiEvent&)
        {
            _touchedAt = Clock::Frame().Real;
            HideHand();
        },
        Ui::Phase::Trickle);
    _watch = _road->Every(WatchMs, [this] { TickHand(); });
}

void HomeScreen::RefreshFirstSteps()
{
    const auto& state = SaveService::State();
    const bool isOn = MetaProgress::Config().HomeFirst;
    _current = FirstSteps::Next(state, NowUnix());
    if (_current == FirstStep::AddFriend && !_context.OpenFriends)
        _current.reset();
    const bool hasRoad = isOn && _road && _current && FirstSteps::RoadActive(state, NowUnix());
    const auto* const card = _root.Find("steps-card");
    const bool hasGoals = isOn && card && card->IsPickable() && !FirstSteps::Active(state, NowUnix()) &&
                          RookieGoals::Active(state, NowUnix());
    SetHidden("home-road", !hasRoad);
    SetHidden("home-daily", hasRoad || PlayerProgress::RacesPlayed() == 0 ||
                                Core::Meta::DailyBonus::Places(MetaProgress::Config()) < 1);
    SetHidden("steps-card", !hasGoals);
    if (hasRoad)
    {
        FillRoad();
        _watch.Resume();
    }
    else
    {
        HideHand();
        _wasHandShown = false;
        _watch.Pause();
    }
    if (hasGoals)
        FillRookieCard();
}

void HomeScreen::FillRoad()
{
    _roadNodes->Clear();
    _currentNode = {};
    const auto& state = SaveService::State();
    for (const FirstStep step : FirstSteps::Road)
    {
        if (step == FirstStep::AddFriend && !_context.OpenFriends)
            continue;
        if (_roadNodes->Count() > 0)
        {
            auto* const line = Kit::Box(*_roadNodes, "home__road-line");
            const auto before = *(std::ranges::find(FirstSteps::Road, step) - 1);
            line->SetClass("home__road-line--done", FirstSteps::Done(state, before));
        }
        AddStep(step, step == _current);
    }
    _hand->BringToFront();
}

void HomeScreen::AddStep(FirstStep step, bool isCurrent)
{
    const auto& state = SaveService::State();
    const bool isDone = FirstSteps::Done(state, step);
    const bool campOwed = Camp::Owed(state, _context.CampOn());
    const auto mark = [=](Ui::Element& element, std::string name)
    {
        element.SetClass(name + "--done", isDone);
        element.SetClass(name + "--now", isCurrent);
    };
    // What comes later can't be done yet: a finger hears its click, but gamepads go past it.
    Ui::Element* const node = isCurrent ? _roadNodes->Add<Ui::Button>("", "home__road-node")
                                        : Kit::Box(*_roadNodes, "home__road-node focus-skip", true);
    auto* const dot = Kit::Box(*node, "home__road-dot");
    mark(*dot, "home__road-dot");
    if (isDone)
        Kit::Box(*dot, "home__road-check");
    mark(*Kit::Text(*node,
                    L::T(isCurrent ? FirstSteps::Title(step, campOwed, Camp::Started(state))
                                   : FirstSteps::ShortTitle(step, campOwed)),
                    "home__road-name", true),
         "home__road-name");
    if (isCurrent && !FirstSteps::Claimed(state, step))
    {
        auto* const coin = Kit::Box(*node, "home__road-coin");
        Kit::Box(*coin, "wallet__coin home__road-coin-icon");
        Kit::Text(*coin, "+" + std::to_string(FirstSteps::Coins), "home__road-coin-text", true);
    }
    if (isCurrent)
        _currentNode = node;
    Kit::OnClick(*node,
                 [this, step, isCurrent]
                 {
                     if (isCurrent)
                         DoStep(step);
                     else
                         Services::Analytics::Log("road_tap_other", {{"step", NameOf(step)}});
                 });
}

void HomeScreen::DoStep(FirstStep step)
{
    HideHand();
    Services::Analytics::Log("path_tap", {{"step", NameOf(step)}});
    if (step == FirstStep::FirstRace)
        _context.StartGuided("card");
    else if (step == FirstStep::AddFriend)
        _context.OpenFriends();
    else
        _context.OpenStory();
}

void HomeScreen::FillRookieCard() const
{
    const auto& state = SaveService::State();
    std::int32_t claimed = 0;
    auto* const dots = _root.Find("steps-dots");
    if (dots)
        dots->Clear();
    for (std::int32_t goal = 0; goal < RookieGoals::Count; ++goal)
    {
        const bool isClaimed = RookieGoals::Claimed(state, goal);
        claimed += isClaimed ? 1 : 0;
        if (dots)
            Kit::Box(*dots, isClaimed ? "home__steps-dot home__steps-dot--done" : "home__steps-dot");
    }
    SetText("steps-label", L::T("Yeni Yarışçı"));
    SetText("steps-count", L::F("{0}/{1}", claimed, RookieGoals::Count));
    SetText("steps-title", L::T("GÖREVLER"));
    SetText("steps-coins", "+" + std::to_string(RookieGoals::Coins));
}

void HomeScreen::ClaimFirstSteps()
{
    if (!_road || !MetaProgress::Config().HomeFirst || !_context.Sight.IsSeen() ||
        !FirstSteps::Active(SaveService::State(), NowUnix()))
    {
        RefreshFirstSteps();
        return;
    }
    const std::int32_t coins = MetaProgress::GrantFirstSteps();
    RefreshFirstSteps();
    if (coins < 1)
        return;
    const bool isRoadAway = _road->HasClass("hidden");
    const bool isOver = FirstSteps::Done(SaveService::State(), FirstStep::AddFriend) || !_context.OpenFriends;
    _context.Toast(L::F(!isRoadAway ? "+{0} coin"
                        : isOver    ? "Yolun tamam! +{0} coin"
                                    : "+{0} coin · son adımın yarın", // when the friend is asked for
                        coins));
    if (isRoadAway)
        RefreshWallet();
    else
        FlyReward(_road.Get(), std::clamp(coins / 12, 3, 8), false);
}

// ---- The hand that shows where to tap, for whoever doesn't

void HomeScreen::TickHand()
{
    if (!_context.Sight.IsSeen() || !_road->IsShown())
    {
        HideHand();
        return;
    }
    const double idle = Clock::Frame().Real - _touchedAt;
    if (!_wasHandShown && _currentNode && _current && idle >= IdleSeconds)
        ShowHand();
}

void HomeScreen::ShowHand()
{
    _wasHandShown = true;
    const Rect node = _currentNode->WorldRect();
    const Vec2 place = _road->ToLocal(Vec2{node.Center().X, node.Y}) + HandOffset;
    _hand->Set(&Ui::Style::Left, place.X);
    _hand->Set(&Ui::Style::Top, place.Y);
    _hand->RemoveClass("hidden");
    _bob = _hand->Press();
    Services::Analytics::Log("path_seen", {{"step", NameOf(*_current)}});
    if (*_current == FirstStep::FirstRace)
        UiSound::Voice(MenuVoice::FirstRaceInvite);
    else
    {
        FirstSteps::MarkHand(SaveService::State(), *_current);
        SaveService::Save();
    }
}

void HomeScreen::HideHand()
{
    if (!_hand || _hand->HasClass("hidden"))
        return;
    _bob.Cancel();
    _hand->AddClass("hidden");
}
}

#include <algorithm>
#include <utility>

#include "Base/Dates.h"
#include "Core/Items/ItemKinds.h"
#include "Core/Lessons/CampStrip.h"
#include "Core/Lessons/GuidedRace.h"
#include "Core/Lessons/ItemDemo.h"
#include "Core/Meta/Story/FirstLaunch.h"
#include "Core/Meta/Story/FirstSteps.h"
#include "Core/Meta/Story/ModeLocks.h"
#include "Engine/Clock.h"
#include "Items/ItemLabels.h"
#include "Kit/Texts/LevelText.h"
#include "Runner/Menu/MenuMascot.h"
#include "Services/Analytics.h"
#include "Services/GameLog.h"
#include "Services/GameSession.h"
#include "Services/L.h"
#include "Services/Net/NetService.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/Save/CloudSave.h"
#include "Services/SaveService.h"
#include "Services/SceneFlow.h"
#include "Services/ServiceLocator.h"
#include "Services/TrialHook.h"
#include "UI/Album/AlbumSheet.h"
#include "UI/Characters/CharactersSheet.h"
#include "UI/Film/IntroCinematic.h"
#include "UI/Home/HomeSets.h"
#include "UI/Lobby/LobbyScreen.h"
#include "UI/Lobby/OnlineMenu.h"
#include "UI/Menu/MainMenuScreen.h"
#include "UI/Modes/CupEndSheet.h"
#include "UI/Modes/SeasonEndSheet.h"
#include "UI/Profile/NickSheet.h"
#include "UI/Rewards/DailySheet.h"
#include "UI/Story/HowToSheet.h"
#include "UI/Story/StoryMapScreen.h"

// What comes first when the menu opens, and the ways into a race.
namespace Tornik::UI
{
using namespace Services;
namespace FirstLaunch = Core::Meta::FirstLaunch;
namespace FirstSteps = Core::Meta::FirstSteps;

namespace
{
constexpr double CloudWaitSeconds = 5;
constexpr std::int64_t GiftDelayMs = 400; // after one has seen where one is
constexpr std::int64_t CloudPollMs = 100;

std::string TitleOf(Core::LevelRef level)
{
    return L::Upper(LevelText::Title(level));
}
}

void MainMenuScreen::BeginWithFilm(const GameSession& session, bool mayRejoin)
{
    static bool s_isDecided = false; // in this run
    const auto why = IntroCinematic::SkipReason(
        {.IsBack = session.RematchRequested || session.ReturnToRoomRequested || session.ReturnToMapRequested ||
                   session.ReturnToAlbumRequested || session.ReturnToGuideRequested || session.RoomRequested ||
                   session.AfterWarmup,
         .IsDriven = !_context.Habits.ShowsFilm,
         .HasRejoin = mayRejoin,
         .IsInRoom = _context.InLobby()});
    if (why.empty())
        IntroCinematic::Play(Owner().Scene(), _context, _parts.Sets, [this] { AfterIntro(); });
    else
    {
        if (!s_isDecided)
            Analytics::Log("intro_skip", {{"why", why}});
        AfterIntro();
    }
    s_isDecided = true;
}

void MainMenuScreen::AfterIntro()
{
    if (_mustReload) // the next menu goes on from here
        return;
    _isHeldUp = AskWhatComesFirst();
    if (_isHeldUp)
        return;
    if (TrialHook<MenuContext>::Taken(_context))
        return;
    const auto& state = SaveService::State();
    const bool mayAsk = _context.Habits.AsksNewcomers;
    const bool mayReturn = _context.Net && _context.Net->Offer() != Net::RejoinOffer::None;
    if (FirstLaunch::NeedsName(state) && !mayReturn && mayAsk)
    {
        AskName();
        return;
    }
    const bool isInRoom = _context.InLobby();
    if (!MetaProgress::Config().HomeFirst && FirstSteps::GuidedOwed(state) && !mayReturn && !isInRoom && mayAsk)
    {
        StartGuided("auto");
        return;
    }
    if (MetaProgress::Config().HomeFirst && FirstSteps::GuidedOwed(state))
    {
        Analytics::Log("home_first", {{"installed", state.InstallUnix > 0}});
        return;
    }
    _isAtHome = !OfferNewCamp();
}

bool MainMenuScreen::LeadsOn() const
{
    return _loadRace || _mustReload || !_guidedVia.empty() || _decision.IsWaiting();
}

// What the player missed: a season that has ended, then a cup. Then what there is today.
void MainMenuScreen::TellNews()
{
    if (!_isAtHome)
        return;
    if (FirstLaunch::NameConflict(SaveService::State()))
        return _context.Nav.Get<NickSheet>()->OpenTaken();
    if (_context.Nav.Get<SeasonEndSheet>()->OpenIfPending() || _context.Nav.Get<CupEndSheet>()->OpenIfPending())
        return;
    const bool isRevealing = _home->RevealIfDue();
    if (!_hasBroughtGifts)
    {
        _decision = _context.Root->After(isRevealing ? HomeScreen::RevealMs : GiftDelayMs,
                                         [this] { _whenReleased.Do(*_context.Root, [this] { BringGifts(); }); });
        _context.Sight.Again(); // what came up on home now would soon lie below them
    }
}

// Once, though home may be seen again while a finger lies on it, and the player may be quicker.
void MainMenuScreen::BringGifts()
{
    auto& gifts = *_context.Nav.Get<DailySheet>();
    _hasBroughtGifts = _hasBroughtGifts || gifts.IsOpen();
    if (_hasBroughtGifts || _context.IsBusy())
        return;
    _hasBroughtGifts = true;
    if (_context.Habits.BringsUp)
        gifts.OpenIfDue();
}

// A save from the cloud may still bring a name.
void MainMenuScreen::AskName()
{
    const auto* const cloud = Save::CloudSave::Instance();
    const auto waited = static_cast<float>(Clock::Frame().Real - _startedAt);
    if (FirstLaunch::WaitForCloud(SaveService::State(), !cloud || cloud->LaunchSettled(), waited))
        _decision = _context.Root->After(CloudPollMs, [this] { AskName(); });
    else if (FirstLaunch::NeedsName(SaveService::State()))
        _context.Nav.Get<NickSheet>()->OpenFirstRun();
    else
        AfterIntro();
}

void MainMenuScreen::ReturnToMap(const GameSession& session) const
{
    auto& map = *_context.Nav.Get<StoryMapScreen>();
    const Core::LevelRef level = session.SelectedLevel;
    if (level.IsStory())
        map.OpenAfterRace({.World = level.WorldIndex,
                           .Level = level.LevelIndex,
                           .From = std::max(0, session.Last.PreviousStars),
                           .To = std::max(0, session.Last.Stars),
                           .Trophy = session.Last.TrophyWorld == level.WorldIndex});
    else
        map.OpenStory();
}

void MainMenuScreen::ReturnToAlbum(GameSession& session) const
{
    if (const auto who = std::exchange(session.AlbumRoom, {}))
        _context.Nav.Get<CharactersSheet>()->Open(*who);
    if (std::exchange(session.AlbumGuide, false))
        _context.Nav.Get<HowToSheet>()->Open();
    _context.Nav.Get<AlbumSheet>()->Open(session.AlbumItem);
}

// What the results ask for. One that can't be had leaves the player at home.
void MainMenuScreen::AnswerReturn(GameSession& session)
{
    if (std::exchange(session.ReturnToMapRequested, false))
        ReturnToMap(session);
    if (std::exchange(session.ReturnToGuideRequested, false))
        _context.Nav.Get<HowToSheet>()->OpenAt(static_cast<Core::Meta::CampStep>(session.GuideLesson));
    if (std::exchange(session.ReturnToAlbumRequested, false))
        ReturnToAlbum(session);
    if (const auto who = std::exchange(session.RoomRequested, {}))
        _context.Nav.Get<CharactersSheet>()->Open(*who);
    const bool again = std::exchange(session.RematchRequested, false);
    const bool toRoom = std::exchange(session.ReturnToRoomRequested, false);
    if (_online && again)
        _online->Rematch(session);
    else if (_online && toRoom)
        _online->ReturnToRoom();
    if (const auto called = std::exchange(session.FriendToCall, std::nullopt); _online && called)
        _context.Invites->InviteFriend(*called);
    if (std::exchange(session.AfterWarmup, false))
        Play(TitleOf(session.SelectedLevel), {}); // the race that the warm-up was for
}

void MainMenuScreen::AnnounceModes()
{
    using Core::Meta::UnlockedMode;
    if (!_isAtHome)
        return;
    auto& state = SaveService::State();
    const auto mode = Core::Meta::ModeLocks::NewlyOpen(state, MetaProgress::Week(), MetaProgress::Config());
    if (mode == UnlockedMode::None)
        return;
    const bool isLeague = mode == UnlockedMode::League;
    state.CupUnlockSeen = true; // one announcement is enough
    state.LeagueUnlockSeen = state.LeagueUnlockSeen || isLeague;
    _context.Toast(
        L::T(isLeague ? "Lig açıldı: 4 kişilik yarışa katıl!" : "Haftalık Kupa açıldı: canlı yarışta puan topla!"));
    Analytics::Log("unlock_card", {{"mode", isLeague ? "league" : "cup"}});
    SaveService::Save();
}

void MainMenuScreen::Play(const std::string& title, const std::string& subtitle)
{
    GameSession& session = GameSession::Current();
    const Core::LevelRef level = session.SelectedLevel;
    if (!std::holds_alternative<RaceRequest>(session.Next))
        session.Next = {}; // a lesson or an item that had to wait: the race is what the player wants now
    const auto& asked = std::get<RaceRequest>(session.Next);
    const bool isCup = asked.Cup.has_value();
    if (!asked.IsGuided && !isCup)
    {
        constexpr Core::LevelRef First = Core::Lessons::GuidedRace::Level;
        const bool isFirst =
            level.IsStory() && level.WorldIndex == First.WorldIndex && level.LevelIndex == First.LevelIndex;
        if (isFirst && MetaProgress::Config().HomeFirst && FirstSteps::GuidedOwed(SaveService::State()))
            return StartGuided("map");
        if (StartWarmup())
            return;
    }
    Analytics::Log(
        "race_start",
        {{"world", level.WorldIndex}, {"level", level.LevelIndex}, {"story", level.IsStory()}, {"cup", isCup}});
    LoadRace(title, subtitle);
}

// One that is asked for while the curtain still opens on the menu begins as soon as it may.
bool MainMenuScreen::LoadRace(std::string title, std::string subtitle)
{
    auto* const flow = ServiceLocator::TryGet<SceneFlow>();
    if (!flow)
    {
        GameLog::Warn("MainMenu: SceneFlow yok — Boot sahnesinden baslat.");
        return false;
    }
    GameSession::Current().HasOfferedCamp = true; // that is for whoever has just come
    _loadRace = [flow, title = std::move(title), subtitle = std::move(subtitle)]
    { flow->LoadAsync(GameScene::Race, title, subtitle).Forget(); };
    if (!MustWait(0))
        std::exchange(_loadRace, {})();
    return true;
}

// The others are waiting: neither a warm-up nor anything else that is owed comes before it.
void MainMenuScreen::PlayOnline()
{
    const Core::LevelRef level = GameSession::Current().SelectedLevel;
    Analytics::Log("race_start",
                   {{"world", level.WorldIndex}, {"level", level.LevelIndex}, {"story", false}, {"cup", false}});
    LoadRace({}, {});
}

bool MainMenuScreen::MustWait(double until)
{
    const auto* const cloud = Save::CloudSave::Instance();
    const auto* const flow = ServiceLocator::TryGet<SceneFlow>();
    return (cloud && !cloud->LaunchSettled() && Clock::Frame().Real < until) || (flow && flow->IsLoading());
}

void MainMenuScreen::StartGuided(std::string_view via)
{
    const bool isNew = _guidedVia.empty();
    if (isNew)
    {
        _guidedVia = via;
        _guidedUntil = Clock::Frame().Real + CloudWaitSeconds;
    }
    if (MustWait(_guidedUntil))
    {
        if (isNew && via != "auto") // nobody has asked for it
            _context.Toast(L::T("Yarış hazırlanıyor…"));
        return;
    }
    const std::string reason = std::exchange(_guidedVia, {});
    if (FirstSteps::GuidedOwed(SaveService::State()))
        Analytics::Log("first_call", {{"via", reason}});
    const bool isRaceMeant = reason == "auto" || reason == "settings";
    if (!isRaceMeant && Core::Meta::Camp::Owed(SaveService::State(), _context.CampOn()))
    {
        StartCamp(reason);
        return;
    }
    GameSession& session = GameSession::Current();
    session.SelectedLevel = Core::Lessons::GuidedRace::Level;
    session.Match = Core::Modes::MatchConfig::Practice();
    session.Next = RaceRequest{.IsGuided = true};
    Play(TitleOf(session.SelectedLevel), L::T("İLK YARIŞ"));
}

// ---- The training camp

bool MainMenuScreen::StartCamp(std::string_view via)
{
    using Core::Meta::CampStep;
    if (const auto* const flow = ServiceLocator::TryGet<SceneFlow>(); flow && flow->IsLoading())
    {
        GameLog::Info("MainMenu: kamp istegi yuklemede, yoksayildi.");
        return false;
    }
    auto& state = SaveService::State();
    const bool isReintro = via == "reintro";
    const bool isAll = via == "settings";
    const CampStep step = isReintro || isAll ? CampStep::Intro : Core::Meta::Camp::Next(state);
    Analytics::Log("camp_start", {{"via", via}, {"step", static_cast<std::int32_t>(step)}});
    Core::Meta::Camp::MarkSeen(state);
    SaveService::Save();
    using Order = CampRequest::Order;
    GameSession::Current().RequestCamp({.Step = step,
                                        .In = isAll       ? Order::All
                                              : isReintro ? Order::Reintro
                                                          : Order::Sequence});
    const std::string title = L::T("ANTRENMAN");
    const std::string lesson =
        L::T(isReintro ? "Antrenman yenilendi. Kısa bir tur at." : Core::Lessons::CampStrip::Title(step));
    return LoadRace(title, lesson == title ? std::string() : lesson);
}

void MainMenuScreen::StartLesson(Core::Meta::CampStep lesson, bool isWatched)
{
    const Core::Meta::CampStep step = Core::Meta::Camp::LessonStep(static_cast<std::int32_t>(lesson));
    Analytics::Log(isWatched ? "lesson_watch" : "lesson_start",
                   {{"step", static_cast<std::int32_t>(step)},
                    {"done", Core::Meta::Camp::LessonDone(SaveService::State(), step)}});
    GameSession::Current().RequestCamp(
        {.Step = step, .In = isWatched ? CampRequest::Order::Watch : CampRequest::Order::Single});
    LoadRace(L::T(isWatched ? "İZLE" : "DERS"), L::T(Core::Lessons::CampStrip::Title(step)));
}

// The album is opened again afterwards, where it was.
void MainMenuScreen::PlayDemo(Core::ItemKind item, Core::Lessons::DemoVariant variant)
{
    GameSession& session = GameSession::Current();
    session.Next = DemoRequest{item, variant};
    Analytics::Log("album_demo_start",
                   {{"kind", Core::ItemKinds::NameOf(item)}, {"variant", Core::Lessons::NameOf(variant)}});
    const auto* const room = _context.Nav.Get<CharactersSheet>();
    session.AlbumRoom = room->IsOpen() ? std::optional(room->Shown()) : std::nullopt;
    session.AlbumGuide = _context.Nav.Get<HowToSheet>()->IsOpen();
    LoadRace(L::T(Items::ItemLabels::Name(item)), L::T("EŞYA GÖSTERİSİ"));
}

bool MainMenuScreen::StartWarmup()
{
    auto& state = SaveService::State();
    const std::int64_t now = Dates::NowMs() / 1000;
    if (!MetaProgress::Config().Camp || !Core::Meta::Camp::WarmupDue(state, now))
        return false;
    Core::Meta::Camp::MarkWarmup(state, now);
    SaveService::Save();
    const bool isMaster = Core::Meta::Camp::MasteryHigh(state);
    Analytics::Log(isMaster ? "warmup_skipped_by_mastery" : "warmup_shown");
    if (isMaster)
        return false;
    GameSession::Current().RequestCamp({.Step = Core::Meta::CampStep::Mixed, .IsWarmup = true});
    return LoadRace(L::T("ISINMA"), L::T("Isınma: 20 saniye, sonra yarış."));
}

// Whoever raced before the camp was made anew sees it once, on coming home for the first time in a run.
bool MainMenuScreen::OfferNewCamp()
{
    GameSession& session = GameSession::Current();
    const auto* const cloud = Save::CloudSave::Instance();
    const auto* const net = ServiceLocator::TryGet<Net::NetService>();
    const Core::Meta::ReintroWorld world = {.Rejoin = net && net->Offer() != Net::RejoinOffer::None,
                                            .Online = net && net->State() != Net::NetState::Offline &&
                                                      net->State() != Net::NetState::Connected &&
                                                      net->State() != Net::NetState::Error,
                                            .Invite = InviteController::Inbox().Active() != nullptr,
                                            .Lobby = _context.InLobby(),
                                            .Sheet = _context.Nav.AnyOpen(),
                                            .CloudQuestion = cloud && cloud->Pending(),
                                            .OtherTour = !_context.Habits.AsksNewcomers};
    const auto& state = SaveService::State();
    const bool isOn = _context.CampOn();
    const bool isHomeFirst = MetaProgress::Config().HomeFirst;
    const bool isFree = Core::Meta::Camp::ReintroNow(state, isOn, isHomeFirst, !session.HasOfferedCamp,
                                                     Core::Meta::Camp::ReintroBusy(world));
    if (isFree && MustWait(_startedAt + CloudWaitSeconds))
    {
        _decision = _context.Root->After(CloudPollMs, [this] { AfterIntro(); });
        return true;
    }
    const bool isFirst = !std::exchange(session.HasOfferedCamp, true);
    const bool isCloudLate = cloud && !cloud->LaunchSettled();
    if (!isFree || isCloudLate)
    {
        if (isFirst && isHomeFirst && Core::Meta::Camp::ReintroDue(state, isOn))
            Analytics::Log("camp_reintro_wait",
                           {{"invite", world.Invite}, {"online", world.Online}, {"cloud", isCloudLate}});
        return false;
    }
    if (!StartCamp("reintro"))
        return false;
    Analytics::Log("camp_reintro",
                   {{"done", state.CampDone}, {"skipped", state.GuideSkipped}, {"races", state.RacesPlayed}});
    return true;
}
}

#include "UI/Lobby/LobbyScreen.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Core/Clan/ClanView.h"
#include "Core/Meta/Cups/LiveCupMirror.h"
#include "Core/Modes/RoomSetup.h"
#include "Core/Net/LobbyRules.h"
#include "Core/Net/Rating.h"
#include "Engine/Clock.h"
#include "Engine/Device/Phone.h"
#include "Engine/Ui/Panel.h"
#include "Kit/ClanFlag/ClanFlagView.h"
#include "Kit/Kit.h"
#include "Kit/SafeAreaPadding.h"
#include "Kit/SheetFx.h"
#include "Kit/Texts/LeagueText.h"
#include "Kit/Texts/LevelText.h"
#include "Kit/UiSound.h"
#include "Runner/Menu/LobbyStage.h"
#include "Services/AppLifecycle.h"
#include "Services/Backend/IClanService.h"
#include "Services/Backend/IFriendsService.h"
#include "Services/GameSession.h"
#include "Services/L.h"
#include "Services/Net/NetLog.h"
#include "Services/Net/NetService.h"
#include "Services/PlayerSettings.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "Services/SceneFlow.h"
#include "Services/ServiceLocator.h"
#include "UI/Clan/ClanReport.h"
#include "UI/Film/IntroCinematic.h"
#include "UI/Friends/People.h"
#include "UI/Lobby/InviteController.h"
#include "UI/Lobby/LobbyText.h"
#include "UI/Lobby/OnlineSession.h"
#include "UI/Lobby/PartyController.h"
#include "UI/Lobby/RoomSetupSheet.h"
#include "UI/Lobby/StartLine.h"
#include "UI/Menu/MenuCameraBreath.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Modes/StandingsSheet.h"
#include "UI/Profile/NickSheet.h"

namespace Tornik::UI
{
using namespace Services;
using Core::LevelRef;
using Core::Modes::BotSkill;
using Core::Modes::LobbyMode;
using Core::Modes::MatchConfig;
using Core::Modes::SeatFill;
using Core::Social::Presence;
using Net::NetState;
using Net::RoomChange;
namespace LobbyRules = Core::Net::LobbyRules;

namespace
{
constexpr std::int64_t RefreshMs = 1000;
constexpr std::int32_t ClanSeats = 4;
constexpr double GiveUpHopeAfter = 8; // seconds
}

LobbyScreen::LobbyScreen(MenuContext& context)
    : _context(context), _net(*context.Net), _root(*context.Root->Find("lobby")), _seats(context, *this, _root),
      _drawer(context, *this, _root), _invites(context, *this, _root), _track(context, _root),
      _vote(context, _root,
            {.Leave = _taps.Once([this] { Close(); }),
             .Opened = [this]
             {
                 _drawer.SetOpen(false);
                 _invites.SetOpen(false);
                 _context.Nav.CloseAll();
             }})
{
    if (auto* const document = _root.Parent(); document && document != context.Root.Get())
    {
        document->SetPickable(false);
        document->AddClass("sheet-host");
    }
    Bind("lobby-back", _taps.Once([this] { Close(); }));
    Bind("lobby-party", [this] { GoLeague(); });
    if (auto* const badge = _root.Find("lobby-party-league"))
        badge->AddClass(LeagueText::Emblem(Core::Net::Rating::LeagueOf(SaveService::State().Rating)));
    Bind("lobby-ready", _readyTaps.Once([this] { ToggleReady(); }));
    Bind("lobby-override", [this] { StartRace(); });
    Bind("lobby-retry", [this] { TryAgain(); });
    Bind("lobby-bots", [this] { RaceBots(); });
    Bind("lobby-report",
         [this]
         {
             if (const auto clan = _net.RoomClan())
                 ReportClan(_context, clan->Cid);
         });
    Bind("lobby-standings",
         [this]
         {
             if (auto* const standings = _context.Nav.Get<StandingsSheet>())
                 standings->Open();
         });
    _subscriptions = {_net.RosterChanged.Subscribe([this] { Refresh(); }),
                      _net.SeriesChanged.Subscribe([this] { Refresh(); }),
                      _net.VoteChanged.Subscribe([this] { _vote.Refresh(); }),
                      _context.Nav.SheetClosed.Subscribe([this](const MenuSheet&) { _taps.Begin(); }),
                      AppLifecycle::PauseChanged().Subscribe(
                          [this](bool)
                          {
                              _outsideSince = -1; // there is no connection while the player is away
                              Refresh();
                          })};
    _root.On(Ui::EventKind::GeometryChanged, [this](Ui::UiEvent&) { FitSafeArea(); });
    _root.Every(RefreshMs, [this] { Refresh(); });
}

void LobbyScreen::Bind(std::string_view button, std::function<void()> act) const
{
    if (auto* const found = _root.Find<Ui::Button>(button))
        Kit::OnClick(*found, std::move(act));
}

// ---- Ways in

void LobbyScreen::AfterName(std::function<void()> then) const
{
    if (PlayerProfile::HasNick())
        then();
    else if (auto* const nick = _context.Nav.Get<NickSheet>())
        nick->Open(std::move(then));
}

void LobbyScreen::OpenQuickMatch()
{
    AfterName([this] { Search(false); });
}

void LobbyScreen::OpenCupMatch()
{
    AfterName(
        [this]
        {
            _context.Party->Clear();
            Search(true);
        });
}

// Leaves whatever room there is and asks for another one.
void LobbyScreen::Enter(std::function<void()> ask)
{
    if (!_isOpen)
        Open();
    ++_wish;
    _outsideSince = -1;
    _ask = std::move(ask);
    _context.Online->Prepare();
    _net.Leave();
    _ask();
    Refresh();
}

void LobbyScreen::TryAgain()
{
    if (_net.HasMissedRace() && _net.Mode() == LobbyMode::Public && _context.Party->GoOn())
        return;
    if (LobbyRules::Matchmade(_net.Mode()))
        Search(_net.Mode() == LobbyMode::Cup);
    else if (_ask)
        Enter(_ask);
    else
        OpenRoom();
}

void LobbyScreen::Search(bool isCup)
{
    _net.Match = MatchConfig::League();
    Enter(
        [this, isCup]
        {
            if (!isCup)
                return _net.QuickMatch();
            const auto cup =
                Core::Meta::LiveCupMirror::Current(SaveService::State(), MetaProgress::Week(), MetaProgress::Config());
            _net.SetTrack(cup.TrackWorld, cup.TrackLevel); // as the room will say
            _net.CupMatch();
        });
}

void LobbyScreen::OpenPrivateRoom()
{
    AfterName(
        [this]
        {
            if (auto* const setup = _context.Nav.Get<RoomSetupSheet>())
                setup->Open();
        });
}

void LobbyScreen::OpenRoom()
{
    Enter([this] { _net.CreateRoom(); });
}

// The plan comes last: whoever creates a room leaves the one before, and its plan with it.
void LobbyScreen::OpenFriendlyRoom(const Core::Modes::RoomSetup& setup)
{
    Enter(
        [this, setup]
        {
            _net.Match = setup.Match();
            _net.CreateRoom();
            _net.SetTrack(setup.SingleWorld(), setup.SingleLevel());
            _net.SetRoomPlan(setup.Plan());
        });
    _invites.Arm();
}

void LobbyScreen::JoinInvite(const std::string& room, const std::string& invite)
{
    Enter([this, room, invite] { _net.JoinRoom(room, invite); });
}

// Whose players all race for the same chest. Bots take the seats that stay free.
void LobbyScreen::OpenClanRoom()
{
    AfterName(
        [this]
        {
            Enter(
                [this]
                {
                    _net.Match = MatchConfig::Friendly(ClanSeats, SeatFill::Bot, BotSkill::Medium);
                    _net.CreateClanRoom();
                });
        });
}

void LobbyScreen::JoinClanRoom(const Core::Clan::ClanRoomTicket& ticket)
{
    if (ticket.Invite.empty() && !_net.RoomCode().empty()) // the player is inside already
        return Open();
    AfterName([this, room = ticket.Room, invite = ticket.Invite] { JoinInvite(room, invite); });
}

bool LobbyScreen::IsStillWished(std::int32_t wish) const
{
    const auto* const flow = ServiceLocator::TryGet<SceneFlow>();
    return wish == _wish && !(flow && flow->IsLoading()); // a race
}

void LobbyScreen::Open()
{
    _isOpen = true;
    ++_wish;
    _outsideSince = -1;
    _ask = nullptr;
    IntroCinematic::FinishIfPlaying();
    People::SetPresence(Presence::InLobby);
    _root.RemoveClass("hidden");
    _context.Nav.OpenBase(*this);
    if (_context.Breath)
        _context.Breath->SnapToRest();
    if (_context.Line)
        _context.Line->Show(true);
    _seats.Reset();
    _drawer.SetOpen(false);
    FitSafeArea();
    Refresh();
}

// ---- Ways out

void LobbyScreen::Close()
{
    Leave();
    if (_context.Line)
        _context.Line->Show(false);
    _context.Nav.CloseBase(*this);
}

// What lies behind its buttons stays: home, or the curtain of a race, comes next.
void LobbyScreen::Leave()
{
    _isOpen = false;
    ++_wish;
    People::SetPresence(Presence::Online);
    _net.ClearSeries();
    _net.Leave();
    _drawer.SetOpen(false);
    _invites.Clear();
    _context.Invites->ForgetPending();
    _vote.Reset();
    _root.AddClass("hidden");
}

void LobbyScreen::Back()
{
    // Nobody leaves a race that is being loaded, and the second of two quick presses was for what the first has closed.
    if (_vote.IsRevealing() || HomeSight::IsCovered() || _taps.IsSecond())
        return;
    _taps.Begin();
    UiSound::Click();
    if (!_vote.IsShown() && _invites.IsOpen())
        _invites.SetOpen(false);
    else if (!_vote.IsShown() && _drawer.IsOpen())
        _drawer.SetOpen(false);
    else
        Close();
}

void LobbyScreen::Cover(bool covered)
{
    if (covered)
        _root.Set(&Ui::Style::Visibility, Ui::Visibility::Hidden);
    else
        _root.Unset(&Ui::Style::Visibility);
}

void LobbyScreen::HideForRace()
{
    _root.AddClass("hidden");
}

bool LobbyScreen::TryRevealVote(Core::LevelRef track, std::function<void()> done)
{
    return _isOpen && _vote.TryReveal(track, std::move(done));
}

// ---- The room

bool LobbyScreen::InPrivateRoom() const
{
    return _isOpen && _net.State() == NetState::Lobby && _net.Mode() == LobbyMode::Private && !_net.RoomCode().empty();
}

void LobbyScreen::SetTrack(Core::LevelRef track)
{
    _net.SetTrack(track.WorldIndex, track.LevelIndex);
    Refresh();
}

void LobbyScreen::ApplyRoomSettings(const Core::Modes::RoomSetup& setup)
{
    switch (_net.HostChangeRoom(setup.Match(), setup.Plan(), setup.SingleWorld(), setup.SingleLevel()))
    {
    case RoomChange::Refused:
        _context.Toast(L::T("Yarış başlıyor; ayarlar değişmedi"));
        break;
    case RoomChange::Updated:
        _context.Toast(L::T("Oda ayarları değişti"));
        break;
    case RoomChange::ReadyReset:
        _context.Toast(L::T("Oda ayarları değişti · herkes yeniden HAZIR der"));
        break;
    case RoomChange::Unchanged:
        break;
    }
    Refresh();
}

void LobbyScreen::ToggleReady()
{
    if (!CanBeReady())
    {
        _context.Toast(LobbyText::Status(_net, _invites.Pending(), _isCutOff));
        return;
    }
    if (_net.LocalElement() < 0)
    {
        _context.Toast(L::T("Önce karakterini seç"));
        _drawer.SetOpen(true);
        return;
    }
    _drawer.SetOpen(false);
    _net.RequestReady(!_net.LocalReady());
}

bool LobbyScreen::CanBeReady() const
{
    return _net.State() == NetState::Lobby && _net.IsReachable() && !_net.StartPending() && !_net.RoomRaceRunning();
}

void LobbyScreen::StartRace() const
{
    if (!_net.IsHost() || !_net.CanStart())
        return;
    if (const auto plan = _net.RoomPlan(); plan && plan->Races() > 1)
        _net.HostStartSeries(*plan, _net.Match);
    else
    {
        _net.ClearSeries();
        _net.HostStart(_net.TrackWorld(), _net.TrackLevel());
    }
}

void LobbyScreen::StartSeriesAgain()
{
    const auto plan = _net.ActivePlan();
    if (!plan)
        return;
    if (!_net.IsHost())
    {
        _context.Toast(L::T("Ev sahibi başlatacak"));
        return;
    }
    _net.ClearSeries();
    _net.HostStartSeries(*plan, _net.Match);
}

// For whom there is no connection: on the track that the room would race, as far as that is known.
void LobbyScreen::RaceBots()
{
    const std::int32_t world = PlayerProgress::World();
    GameSession& session = GameSession::Current();
    session.SelectedLevel =
        _net.Mode() == LobbyMode::Public ? LevelRef{world, PlayerProgress::RoomLevel(world), true} : _track.Next();
    session.Match = MatchConfig::Practice();
    Leave();
    _context.Play(L::Upper(LevelText::Title(session.SelectedLevel)), {});
}

void LobbyScreen::GoLeague()
{
    if (_context.Party->CanLead())
    {
        _context.Party->LeadToLeague();
        return;
    }
    _context.Party->Clear();
    Search(false);
}

// ---- What it shows

void LobbyScreen::NoticeConnection()
{
    const double now = Clock::RealNow();
    const bool hasRoom = _net.State() == NetState::Lobby;
    if (hasRoom && _net.IsReachable())
        _outsideSince = -1;
    else if (_outsideSince < 0)
        _outsideSince = now;
    const bool isPutOut = _net.State() == NetState::Connected && !_net.IsEntering();
    const double patience = isPutOut ? 1 : GiveUpHopeAfter;
    _needsBots = _net.State() == NetState::Error || (_outsideSince >= 0 && now - _outsideSince >= patience);
    // Else they are let in again by themselves.
    _isCutOff = (_needsBots && !hasRoom) || _net.HasMissedRace();
}

void LobbyScreen::Refresh()
{
    if (!_isOpen)
        return;
    const bool isQueued = LobbyRules::Matchmade(_net.Mode());
    const std::string sub = LobbyText::Sub(_net);
    NoticeConnection();
    Kit::SetText(_root, "lobby-title", LobbyText::Title(_net));
    Kit::SetText(_root, "lobby-sub", isQueued && _isCutOff ? std::string() : sub);
    if (!isQueued && std::exchange(_loggedSub, sub) != sub)
        Net::NetLog::Write("lobi: " + sub);
    RefreshClan();
    Kit::SetHidden(_root, "lobby-track", _net.Mode() == LobbyMode::Public);
    Kit::SetHidden(_root, "lobby-ticket", isQueued);
    _track.Refresh();
    _context.Invites->FlushPending();
    Kit::SetText(_root, "lobby-status", LobbyText::Status(_net, _invites.Pending(), _isCutOff));
    RefreshButtons();
    RefreshCountdown();
    _invites.Refresh();
    _seats.Refresh();
    _drawer.Refresh();
    _vote.Refresh();
}

void LobbyScreen::RefreshButtons() const
{
    const bool isQueued = LobbyRules::Matchmade(_net.Mode());
    const bool isReady = _net.LocalReady();
    Kit::SetHidden(_root, "lobby-ready", isQueued || _net.SeriesActive() || _needsBots);
    Kit::SetText(_root, "lobby-ready-text", L::T(isReady ? "HAZIRIM ✓" : "HAZIR"));
    Kit::SetHidden(_root, "lobby-ready-sign", isReady);
    const bool isGone = !isQueued && _net.State() == NetState::Error && _net.Error() == "closed"; // for good
    Kit::SetHidden(_root, "lobby-retry", !_isCutOff || isGone);
    Kit::SetHidden(_root, "lobby-bots", !_needsBots);
    if (auto* const ready = _root.Find("lobby-ready"))
    {
        ready->SetClass("lobby__ready--on", isReady);
        ready->SetClass("btn--off", !CanBeReady()); // and says why
    }
    Kit::SetHidden(_root, "lobby-override", !_net.HostOverrideAvailable());
    Kit::SetHidden(_root, "lobby-standings", !_net.SeriesActive());
}

void LobbyScreen::RefreshCountdown()
{
    // The last number that the room has told would stand still.
    const bool isTold = _net.Mode() != LobbyMode::Public && _net.IsReachable();
    const std::int32_t seconds = isTold ? _net.CountdownSeconds() : 0;
    const bool isPending = isTold && _net.StartPending();
    Kit::SetHidden(_root, "lobby-countdown", seconds < 1 && !isPending);
    Kit::SetHidden(_root, "lobby-countdown-num", seconds < 1);
    _root.SetClass("lobby--clan-starts", (seconds > 0 || isPending) && _net.RoomClan());
    // Where the seconds count down.
    Kit::SetHidden(_root, "lobby-party",
                   seconds > 0 || isPending || LobbyRules::Matchmade(_net.Mode()) || !_context.Party->CanLead());
    Kit::SetText(_root, "lobby-countdown-num", std::to_string(seconds));
    Kit::SetText(_root, "lobby-countdown-sub",
                 L::T(_net.Mode() == LobbyMode::Cup               ? "Haftalık Kupa · yarış başlıyor"
                      : seconds > 0 && !_net.IntermissionActive() ? "Herkes hazır · yarış başlıyor"
                                                                  : "Yarış başlıyor…"));
    if (std::exchange(_countdown, seconds) != seconds && seconds > 0)
    {
        UiSound::Click();
        SheetFx::Nudge(_root.Find("lobby-countdown-num"));
    }
    if (auto* const stage = _context.Line ? _context.Line->Stage() : nullptr)
        stage->SetCountdown(seconds >= 1 || isPending);
}

// In a clan's room the clan is what the room is about.
void LobbyScreen::RefreshClan() const
{
    const auto clan = _net.RoomClan();
    auto* const flag = _root.FindClass<ClanFlagView>("lobby__clan-flag");
    if (clan && !flag)
        _root.FindClass("lobby__top")->Insert<ClanFlagView>(1, true)->AddClass("lobby__clan-flag");
    else if (!clan && flag)
        flag->Remove();
    const auto* const clans = ServiceLocator::TryGet<Backend::IClanService>();
    const auto* const own = clans ? clans->Current() : nullptr;
    Kit::SetHidden(_root, "lobby-report", !clan || (own && own->MyRole == Core::Clan::ClanRole::Leader));
    if (!clan)
        return;
    _root.FindClass<ClanFlagView>("lobby__clan-flag")->SetCode(clan->Flag);
    Kit::SetText(_root, "lobby-title", L::F("{0} · kendi aranızda", clan->Name));
    Kit::SetText(_root, "lobby-sub", L::T("Rakip klan yok. Dördünüz de aynı sandığa puan yazarsınız."));
}

// ---- Its place on the screen

void LobbyScreen::FitSafeArea()
{
    if (!_root.Panel())
        return;
    using SafeAreaPadding::Sides;
    SafeAreaPadding::DrawIn(_root.Find("lobby-frame"), Sides::Camera);
    const Ui::Edges insets = SafeAreaPadding::Insets(_root.Panel());
    const bool isLeft = Phone::IsCameraLeft();
    const float width = _root.LayoutRect().Width;
    _seats.KeepWithin(isLeft ? insets.Left : 0, isLeft ? width : width - insets.Right);
    _vote.Fit(SafeAreaPadding::FrameEdges(insets, Sides::Camera));
}

void LobbyScreen::LateFrame()
{
    if (!_isOpen)
        return;
    _drawer.KeepSeatsInView();
    _seats.Follow();
}
}

#include "Trials/Online/OnlineTrial.h"

#include <algorithm>
#include <thread>
#include <utility>

#include "Base/Crypto.h"
#include "Base/Format.h"
#include "Base/Log.h"
#include "Base/Numbers.h"
#include "Core/Meta/Save/MetaState.h"
#include "Engine/Application.h"
#include "Engine/Clock.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Ui/Controls.h"
#include "Services/AutoTest.h"
#include "Services/Backend/IFriendsService.h"
#include "Services/GameSession.h"
#include "Services/Net/NetService.h"
#include "Services/PlayerSettings.h"
#include "Services/SaveService.h"
#include "Services/SceneFlow.h"
#include "Services/ServiceLocator.h"
#include "Trials/Online/Finger.h"

namespace Tornik::UI
{
using namespace Services;
using namespace Finger;
using Net::NetState;

namespace
{
constexpr double PressSeconds = 0.5; // between two
constexpr double ResultsSeconds = 12;
constexpr double LookSeconds = 4;   // at home before the first press
constexpr double AnswerSeconds = 8; // that the way into a room or race may take

Net::NetService& TheNet()
{
    return ServiceLocator::Get<Net::NetService>();
}

bool TapChoice(std::string_view choice, std::size_t part)
{
    auto* const control = Root().Find(choice);
    const auto parts = control ? control->All<Ui::Button>() : std::vector<Ui::Button*>();
    return part < parts.size() && !parts[part]->HasClass("seg__part--on") && Tap(parts[part]);
}
}

void OnlineTrial::Start(const std::string& command)
{
    if (!Scenes::Kept().Find("OnlineTrial"))
        Scenes::Kept().Add("OnlineTrial").Add<OnlineTrial>(command);
}

void OnlineTrial::Visit(const std::string& command, std::optional<Core::Modes::TournamentPlan> series)
{
    Start(command);
    Scenes::Kept().Find("OnlineTrial")->Get<OnlineTrial>()->_room =
        std::make_unique<RoomVisit>(command, std::move(series));
}

void OnlineTrial::GiveName()
{
    if (!PlayerProfile::HasNick())
        PlayerProfile::SetNick("Oyuncu" + Crypto::RandomId().substr(0, 4));
}

OnlineTrial::OnlineTrial(std::string command)
    : _command(std::move(command)), _races(TruncateToInt(AutoTest::NumberAfter(_command, "online"))),
      _pace(AutoTest::NumberAfter(_command, "pace")), _begun(Clock::Frame().Real), _nextPress(_begun + LookSeconds),
      _clan(Is("founds")), _people(Is("founds"))
{
    GameSession::Current().DebugPilot = Is("pilot");
    auto& state = SaveService::State();
    state.RacesPlayed = std::max(state.RacesPlayed, 10);
    state.TutorialDone = state.LeagueIntroSeen = true;
    GiveName();
}

bool OnlineTrial::Is(std::string_view word) const
{
    return AutoTest::HasWord(_command, word);
}

bool OnlineTrial::MeetsFriends() const
{
    return Is("friends") && _raced > 0;
}

bool OnlineTrial::IsHost() const
{
    return TheNet().LocalId() > _friend;
}

void OnlineTrial::Frame()
{
    KeepPace();
    if (!Is("people") && !_room) // who do that themselves
        Befriend();
    if (Clock::Frame().Real < _nextPress)
        return;
    _nextPress = Clock::Frame().Real + PressSeconds;
    Play();
}

void OnlineTrial::KeepPace() const
{
    if (_pace > 0)
        std::this_thread::sleep_until(_begunAt +
                                      std::chrono::duration_cast<std::chrono::steady_clock::duration>(
                                          std::chrono::duration<double>((Clock::Frame().Real - _begun) / _pace)));
}

void OnlineTrial::Befriend()
{
    auto* const friends = ServiceLocator::TryGet<Backend::IFriendsService>();
    auto* const net = ServiceLocator::TryGet<Net::NetService>();
    if (!friends || !net)
        return;
    const auto here = std::ranges::count_if(friends->Friends(), [](const Backend::FriendEntry& entry)
                                            { return entry.Presence != Core::Social::Presence::Offline; });
    _friendsSeen = std::max(_friendsSeen, static_cast<int>(here));
    if (!friends->Requests().empty())
        friends->Accept(friends->Requests().front().Card.Id);
    for (const auto& peer : net->Roster())
    {
        if (peer->Id == net->LocalId())
            continue;
        _friend = peer->Id;
        const bool isKnown = std::ranges::any_of(friends->Friends(), [&](const Backend::FriendEntry& entry)
                                                 { return entry.Card.Id == peer->Id; });
        if (!isKnown && peer->Id > net->LocalId()) // one of two asks
            friends->SendRequest({.Id = peer->Id, .Nick = peer->Name});
    }
}

void OnlineTrial::Play()
{
    const auto* const flow = ServiceLocator::TryGet<SceneFlow>();
    if (!flow || flow->IsLoading())
        return;
    if (flow->Current() == GameScene::Results)
        PlayResults();
    else
    {
        _resultsSince = -1;
        _hasGoneOn = false;
    }
    if (flow->Current() != GameScene::MainMenu)
        return;
    if (TapFirst({"send-go", "cend-go"})) // a season or a cup may have ended
        return;
    if (_room)
        return _room->Go(TheNet());
    if (Is("people"))
    {
        _people.Go(TheNet());
        if (_people.IsOver())
            End();
        return;
    }
    const auto* const lobby = Root().Find("lobby");
    if (lobby && !lobby->HasClass("hidden"))
        PlayLobby();
    else
        PlayHome();
}

void OnlineTrial::PlayHome()
{
    if (Is("clan"))
        return PlayClan();
    if (TapFirst({"rejoin-go", "invite-join"}))
    {
        _nextPress += AnswerSeconds;
        return;
    }
    if (IsShown("rejoin-card")) // it still finds the way back
        return;
    if (!MeetsFriends())
        TapFirst({"mode-league-go", "play"});
    else if (IsHost() && !(Is("series") && TapChoice("room-format", 1)))
        TapFirst({"room-create", "mode-friends-go", "play"});
}

void OnlineTrial::PlayClan()
{
    _clan.Go(_raced > 0);
    if (_clan.IsOver())
        End();
}

void OnlineTrial::PlayLobby()
{
    const auto& net = TheNet();
    const Ui::Element& root = Root();
    if (net.State() == NetState::Error)
    {
        const std::string error = net.Error(); // gone with the next try
        if (Tap("lobby-retry"))
            Log::Info("The lobby is tried again after: " + error);
    }
    else if (net.Vote())
    {
        if (net.LocalVote() < 0)
            Tap(root.FindClass("vote-card"));
    }
    else if (net.Roster().size() < 2)
    {
        if (net.IsHost() && !Tap(root.FindClass("friends__action")) && !root.FindClass("friends__action"))
            Tap("lobby-invite");
    }
    else if (!net.LocalReady())
        TapFirst({"lobby-invite-close", "standings-ready", "standings-close", "lobby-ready"});
}

void OnlineTrial::PlayResults()
{
    if (_resultsSince < 0)
    {
        _resultsSince = Clock::Frame().Real;
        ++_raced;
    }
    if (Clock::Frame().Real - _resultsSince < ResultsSeconds)
        return;
    if (Is("clan"))
        Tap("res-second"); // home
    else if (!_room && _raced >= _races)
        End();
    else if (!_room || Is("again"))
        LeaveResults();
}

// A series leads on by itself; of its end, a visit to a room sees the ceremony only if it's told to go on after that.
void OnlineTrial::LeaveResults()
{
    const auto* const series = TheNet().Series();
    if (TheNet().SeriesActive())
        Tap("res-ready-btn");
    else if (!_hasGoneOn || !series || !_room || Is("after"))
        _hasGoneOn |= Tap(Is("friends") && _raced == 1 ? "res-second" : "res-primary");
}

void OnlineTrial::End()
{
    Log::Info(Format("OnlineTrial: {0} races, {1} runners in the last, {2} friends seen, {3} things done in a clan, "
                     "{4} with a friend",
                     _raced, GameSession::Current().LastResults().size(), _friendsSeen, _clan.Done(), _people.Done()));
    Application::Current().Quit();
}
}

#include <chrono>
#include <thread>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Engine/Application.h"
#include "Engine/Device/Device.h"
#include "Engine/Scene/Scene.h"
#include "RoomServer.h"
#include "Services/Net/NetService.h"
#include "TestSupport.h"

namespace Tornik::Tests
{
namespace
{
using namespace Core;
using namespace Core::Modes;
using namespace Core::Net;
using namespace Services::Net;

constexpr double Frame = 1.0 / 60;

// A device with the game on it. Its race runs as soon as it is announced; the test presses the buttons of the menus.
class Player
{
public:
    Player(std::string name, RoomServer& rooms, const double& now) : _name(std::move(name)), _rooms(rooms), _now(now)
    {
        StartGame();
    }

    // As when the app is closed and opened again: nothing is left but its files.
    void Restart()
    {
        _subscriptions.clear();
        _race.reset();
        _net->Owner().Destroy();
        Application::Current().RunFrame();
        StartGame();
    }
    [[nodiscard]] NetService* operator->() const { return _net; }

    void RunFrame()
    {
        Device::KeepFilesIn(_files.Path);
        _net->Frame();
        if (_net->State() == NetState::Starting)
            EnterRace();
        if (_net->State() != NetState::Racing)
            return;
        _net->PollNow();
        _net->SetRaceCaughtUp(_race->CaughtUp());
        _race->Frame();
        if (const auto report = _race->TakeReport())
            _net->ReportChecksum(report->Tick, report->Checksum);
        if (!_race->Done())
            return;
        Finish = SimHash::Hex(_race->Race().Checksum());
        NetService::ClearRejoinRecord();
        _net->EndRace();
    }

    std::string Finish;               // the hash that the last race ended with
    std::vector<std::string> Notices; // for the lobby to show

private:
    void StartGame()
    {
        Device::KeepFilesIn(_files.Path);
        _net = &Scenes::Current().Add(_name).Add<NetService>();
        _net->SetEnabled(false); // RunFrame calls it, with this device's files
        _net->ClockOverride = [this] { return _now; };
        _net->SetLocalProfile(_name, 3, 1000, _name);
        _subscriptions.push_back(_net->Notice.Subscribe([this](const std::string& code) { Notices.push_back(code); }));
        _net->ConnectWith(_rooms.ChannelOf(_name));
    }
    void EnterRace()
    {
        const StartInfo& start = *_net->Start();
        auto race =
            OnlineRaceOf(_net->Lockstep(), CourseOf(start.World, start.Level), start.Seed, start.Elements, start.Match);
        _race = std::make_unique<DeviceRace>(_net->Lockstep(), std::move(race), *_net);
        _net->MarkRacing();
        _net->BeginRaceLink();
    }

    std::string _name;
    RoomServer& _rooms;
    const double& _now;
    TemporaryFolder _files;
    std::vector<Subscription> _subscriptions;
    NetService* _net = nullptr;
    std::unique_ptr<DeviceRace> _race;
};

class Online : public testing::Test
{
public:
    // Runs everything until the condition holds, for a minute and a half of the players' time at most.
    template <typename Condition>
    [[nodiscard]] bool Until(const Condition& condition)
    {
        for (const double limit = Now + 90; Now < limit; Now += Frame)
        {
            if (condition())
                return true;
            _application.RunFrame();
            Relay.Poll(Now);
            Rooms.Tick(Now);
            for (Player* player : Players)
                player->RunFrame();
            std::this_thread::sleep_for(std::chrono::microseconds(150)); // the sockets' threads want their turn
        }
        return false;
    }
    void RunFor(double seconds)
    {
        (void)Until([end = Now + seconds, this] { return Now >= end; });
    }
    [[nodiscard]] bool UntilAllAre(NetState state)
    {
        return Until([&] { return std::ranges::all_of(Players, [&](Player* p) { return (*p)->State() == state; }); });
    }
    void GatherInARoomOf(Player& host)
    {
        host->CreateRoom();
        ASSERT_TRUE(Until([&] { return host->State() == NetState::Lobby; }));
        for (Player* player : Players)
            if (player != &host)
                (*player)->JoinRoom(host->RoomCode());
        ASSERT_TRUE(Until([&] { return host->Roster().size() == Players.size(); }));
        ASSERT_TRUE(UntilAllAre(NetState::Lobby));
    }
    void ExpectOneRace() const
    {
        for (const Player* player : Players)
            EXPECT_EQ(player->Finish, Players.front()->Finish);
        EXPECT_FALSE(Players.front()->Finish.empty());
    }

private:
    Application _application{{.Width = 16, .Height = 16, .OffScreen = true, .DrawnFrames = 1 << 30}};

public:
    double Now = 10;
    TicketOffice Tickets;
    TestRelay Relay{{.Keys = Tickets.Keys(), .Referee = TestReferee::Make}};
    RoomServer Rooms{Relay, Tickets};
    Player Ada{"ada", Rooms, Now};
    Player Can{"can", Rooms, Now};
    std::vector<Player*> Players = {&Ada, &Can};
};

TEST_F(Online, FriendsRaceAndComeBackToTheirRoom)
{
    GatherInARoomOf(Ada);
    EXPECT_TRUE(Ada->IsHost());
    EXPECT_EQ(Ada->LocalElement(), 3);
    EXPECT_NE(Can->LocalElement(), 3); // taken
    EXPECT_FALSE(Can->RequestElement(3));
    EXPECT_TRUE(Can->RequestElement(7));
    const auto match = MatchConfig::Friendly(4, SeatFill::Bot, BotSkill::Hard);
    EXPECT_EQ(Can->HostChangeRoom(match, {}, 2, 5), RoomChange::Refused);
    EXPECT_EQ(Ada->HostChangeRoom(match, {}, 2, 5), RoomChange::ReadyReset);
    EXPECT_EQ(Ada->HostChangeRoom(match, {}, 2, 5), RoomChange::Unchanged);
    ASSERT_TRUE(Until([&] { return Can->TrackLevel() == 5 && Ada->Roster()[1]->Element == 7; }));
    EXPECT_EQ(Ada->Roster()[1]->LookElement, 7);
    ASSERT_TRUE(Until([&] { return Rooms.DistanceReports.size() == 2; }));

    Ada->RequestReady(true);
    Can->RequestReady(true);
    ASSERT_TRUE(Until([&] { return Can->CountdownSeconds() > 0; }));
    ASSERT_TRUE(UntilAllAre(NetState::Racing));
    EXPECT_EQ(Ada->Start()->World, 2);
    ASSERT_TRUE(UntilAllAre(NetState::PostRace));
    ExpectOneRace();
    ASSERT_TRUE(Until([&] { return Ada->LastResult() && Can->LastResult(); }));
    EXPECT_EQ(Ada->LastResult()->Entrants.size(), 4u); // two bots among them
    EXPECT_EQ(Relay.RoomOf(Ada->RaceRid())->Room().DesyncMask(), 0);

    EXPECT_TRUE(Ada->ReturnToRoom());
    EXPECT_TRUE(Can->ReturnToRoom());
    Ada->RequestReady(true);
    EXPECT_TRUE(Until([&] { return Can->ReadyCount() == 1; }));
}

TEST_F(Online, ASeriesAddsUpForEveryone)
{
    GatherInARoomOf(Ada);
    Ada->SetRoomPlan(TournamentPlan::Manual(std::vector{1, 2}, std::vector{2, 3}));
    ASSERT_TRUE(Until([&] { return Can->RoomPlan().has_value(); }));
    Ada->RequestReady(true);
    Can->RequestReady(true);
    ASSERT_TRUE(UntilAllAre(NetState::Racing));
    EXPECT_EQ(Can->Series()->PlayedRaces, 0);
    ASSERT_TRUE(UntilAllAre(NetState::PostRace));
    ASSERT_TRUE(Until([&] { return Ada->IntermissionActive() && Can->SeriesRaceIndex() == 1; }));
    const RaceOutcome again = {"ada", "ada", false, 1, true, 60};
    const std::int32_t points = Ada->Series()->Find("ada")->Points;
    Ada->ReportRace({&again, 1}); // the room has counted it
    EXPECT_EQ(Ada->Series()->Find("ada")->Points, points);

    Ada->SeriesReadyLocal();
    ASSERT_TRUE(Until([&] { return Can->SeriesIsReady("ada"); }));
    Can->SeriesReadyLocal();
    ASSERT_TRUE(UntilAllAre(NetState::Racing));
    EXPECT_TRUE(Ada->SeriesBreakEndedEarly());
    EXPECT_EQ(Ada->Start()->World, 2);
    ASSERT_TRUE(UntilAllAre(NetState::PostRace));
    ExpectOneRace();
    ASSERT_TRUE(Until([&] { return Ada->Series()->Done() && Can->Series()->Done(); }));
    EXPECT_EQ(Ada->Series()->Ranked(), Can->Series()->Ranked());
}

TEST_F(Online, WhoClosesTheGameComesBackToTheSameRace)
{
    Ada->QuickMatch();
    Can->QuickMatch();
    ASSERT_TRUE(Until([&] { return Ada->Vote() && Can->Vote(); }));
    EXPECT_EQ(Ada->LobbyBots().size(), 2u); // they pose as players
    Ada->CastVote(2);
    Can->CastVote(2);
    ASSERT_TRUE(UntilAllAre(NetState::Racing));
    EXPECT_TRUE(Can->Start()->HiddenBots());
    RunFor(9);

    Can.Restart();
    RunFor(8); // a bot has taken over
    EXPECT_TRUE(Can->ProbeRejoin());
    ASSERT_TRUE(Until([&] { return Can->Offer() == RejoinOffer::Ready; }));
    Can->AcceptRejoin();
    ASSERT_TRUE(UntilAllAre(NetState::PostRace));
    ExpectOneRace();
    EXPECT_EQ(Can->RoomCode(), Ada->RoomCode());
    EXPECT_FALSE(Relay.RoomOf(Ada->RaceRid())->Room().IsDropped(Can->LocalSlot()));
    EXPECT_FALSE(Can->ProbeRejoin());
}

TEST_F(Online, APartySearchesOnWhenItsRaceIsOver)
{
    GatherInARoomOf(Ada);
    EXPECT_EQ(Can->HostPartyLeague(), 0); // not the host
    EXPECT_EQ(Ada->HostPartyLeague(), 1);
    ASSERT_TRUE(Until([&] { return Can->PartyMates() == std::vector<std::string>{"ada"}; }));
    const std::string first = Ada->RoomCode();
    ASSERT_TRUE(UntilAllAre(NetState::Racing));
    RunFor(5);
    Ada->LeaveRace(false);
    EXPECT_TRUE(Ada->LeftRace(Ada->LocalSlot()));
    ASSERT_TRUE(Until([&] { return Can->LeftRace(Ada->LocalSlot()); }));
    Ada->HostPartyLeague();
    ASSERT_TRUE(Until([&] { return Ada->RematchWaiting(); })); // for Can, who still runs
    ASSERT_TRUE(Until(
        [&]
        {
            Can->ApplyPending(); // as the results do
            return Can->State() == NetState::Lobby && Ada->State() == NetState::Lobby;
        }));
    EXPECT_EQ(Ada->RoomCode(), Can->RoomCode());
    EXPECT_NE(Ada->RoomCode(), first);
}

TEST_F(Online, AnswersToWhatWasLeftChangeNothing)
{
    Rooms.Holds = true;
    Ada->CreateRoom();
    RunFor(1);
    Ada->Leave();
    Rooms.Holds = false;
    RunFor(1);
    EXPECT_EQ(Ada->State(), NetState::Connected);
    EXPECT_TRUE(Ada->RoomCode().empty());

    Rooms.Holds = true;
    Ada->QuickMatch();
    RunFor(1);
    Rooms.Holds = false;
    ASSERT_TRUE(Until([&] { return Ada->State() == NetState::Lobby; }));
    Can->CupMatch();
    ASSERT_TRUE(Until([&] { return Can->State() == NetState::Lobby; }));
    EXPECT_NE(Ada->RoomCode(), Can->RoomCode());

    Rooms.Refusal = "maintenance";
    Can->Leave();
    Can->JoinRoom(Ada->RoomCode());
    ASSERT_TRUE(Until([&] { return Can->State() == NetState::Error; }));
    EXPECT_EQ(Can->Error(), "maintenance");
}

TEST_F(Online, AMergedRoomThatIsFullMeansAnotherSearch)
{
    Ada->QuickMatch();
    ASSERT_TRUE(Until([&] { return Ada->State() == NetState::Lobby; }));
    const std::string first = Ada->RoomCode();
    Rooms.Refusal = "full";
    Rooms.Merge(first, "12345678-1234-1234-1234-123456789012.node1");
    ASSERT_TRUE(Until([&] { return Ada->MergeMoving(); }));
    ASSERT_TRUE(Until([&] { return !Ada->MergeMoving(); }));
    Rooms.Refusal.clear();
    EXPECT_TRUE(Until([&] { return Ada->State() == NetState::Lobby && Ada->RoomCode() != first; }));
}
}
}

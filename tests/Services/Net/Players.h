#pragma once

#include <algorithm>
#include <chrono>
#include <memory>
#include <string>
#include <thread>
#include <vector>

#include <gtest/gtest.h>

#include "Engine/Application.h"
#include "Engine/Device/Device.h"
#include "Engine/Scene/Scene.h"
#include "RoomServer.h"
#include "Services/Net/NetService.h"
#include "TestSupport.h"

// People who play online on this machine, each with a game and files of their own.
namespace Tornik::Tests
{
using Services::Net::NetService;
using Services::Net::NetState;

constexpr double Frame = 1.0 / 60;

// A device with the game on it. Its race runs as soon as it is announced; the test presses the buttons of the menus.
class Player
{
public:
    Player(std::string name, RoomServer& rooms, const FindCourse& courses, const double& now)
        : _name(std::move(name)), _rooms(rooms), _courses(courses), _now(now)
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
    [[nodiscard]] std::string File(const std::string& name) const { return _files.File(name); }

    void RunFrame()
    {
        Device::KeepFilesIn(_files.Path);
        _net->Frame();
        if (HasRaceScene)
            return;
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
        Finish = Core::SimHash::Hex(_race->Race().Checksum());
        NetService::ClearRejoinRecord();
        _net->EndRace();
    }

    bool HasRaceScene = false;        // which then runs the race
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
        const Core::Net::StartInfo& start = *_net->Start();
        auto race =
            OnlineRaceOf(_net->Lockstep(), _courses(start.World, start.Level), start.Seed, start.Elements, start.Match);
        _race = std::make_unique<DeviceRace>(_net->Lockstep(), std::move(race), *_net);
        _net->MarkRacing();
        _net->BeginRaceLink();
    }

    std::string _name;
    RoomServer& _rooms;
    const FindCourse& _courses;
    const double& _now;
    TemporaryFolder _files;
    std::vector<Subscription> _subscriptions;
    NetService* _net = nullptr;
    std::unique_ptr<DeviceRace> _race;
};

class Online : public testing::Test
{
public:
    explicit Online(FindCourse courses = ShortCourse) : Courses(std::move(courses)) {}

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
    void StartRace()
    {
        for (Player* player : Players)
            (*player)->RequestReady(true);
        ASSERT_TRUE(UntilAllAre(NetState::Racing));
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
    FindCourse Courses;
    TicketOffice Tickets;
    TestRelay Relay{{.Keys = Tickets.Keys(), .Referee = TestReferee::For(Courses)}};
    RoomServer Rooms{Relay, Tickets};
    Player Ada{"ada", Rooms, Courses, Now};
    Player Can{"can", Rooms, Courses, Now};
    std::vector<Player*> Players = {&Ada, &Can};
};

}

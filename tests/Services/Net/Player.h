#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Engine/Application.h"
#include "Engine/Device/Device.h"
#include "Engine/Scene/Scene.h"
#include "RoomServer.h"
#include "Services/Net/NetService.h"
#include "TestSupport.h"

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
            _net->ReportChecksum(report->Tick, report->Checksum + (HasOtherRules ? 1 : 0));
        if (!_race->Done())
            return;
        Finish = Core::SimHash::Hex(_race->Race().Checksum());
        NetService::ClearRejoinRecord();
        _net->EndRace();
        if (!HasResultsScreen)
            _net->ApplyPending();
    }

    bool HasOtherRules = false;       // so that its race is another one
    bool HasRaceScene = false;        // which then runs the race
    bool HasResultsScreen = false;    // which then follows the room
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
}

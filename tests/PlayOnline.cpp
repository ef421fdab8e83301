#include <cstdio>
#include <cstdlib>

#include "Engine/Audio/AudioOutput.h"
#include "Engine/Input/InputDevices.h"
#include "Engine/Render/Rendering.h"
#include "Engine/Ui/Panel.h"
#include "Race/RaceScene.h"
#include "Services/EdgeOutlineFeature.h"
#include "Services/Net/Player.h"
#include "Services/Net/StoryCourse.h"

// Online races by hand, one after the other, against a device that runs on this one too: rooms, relay and network are
// those of the tests.
namespace Tornik::Tests
{
namespace
{
using Core::Modes::BotSkill;
using Core::Modes::MatchConfig;
using Core::Modes::SeatFill;

class Evening final : public Component
{
public:
    explicit Evening(float faulty) : _line{.Lost = faulty, .Delayed = faulty, .MostDelay = 0.3} {}

    void Created() override
    {
        Owner().KeepAcrossScenes();
        _me.HasRaceScene = true;
        _starting = _me->RaceStarting.Subscribe([] { (void)Scenes::Load("Race"); });
        ChooseTrack();
        _friend->Match = MatchConfig::Friendly(4, SeatFill::Bot, BotSkill::Medium);
        _friend->CreateRoom();
    }
    void FixedStep() override
    {
        _now += 1.0 / 60;
        _relay.Poll(_now);
        _rooms.Tick(_now);
        _friend.RunFrame();
        _me.RunFrame();
        GoOn();
    }

private:
    // Into the room, ready, and back into it after the race.
    void GoOn()
    {
        if (_friend->State() == NetState::Lobby && _me->State() == NetState::Connected)
            _me->JoinRoom(_friend->RoomCode());
        if (_friend->State() == NetState::PostRace && _friend->ReturnToRoom())
            ChooseTrack();
        if (_me->State() == NetState::PostRace)
            (void)_me->ReturnToRoom();
        for (Player* player : {&_friend, &_me})
            if ((*player)->CanStart() && !(*player)->LocalReady())
                (*player)->RequestReady(true);
    }
    void ChooseTrack()
    {
        _friend->SetTrack(_races % 5, 2 + _races % 9);
        ++_races;
    }

    Faults _line;
    double _now = 0;
    FindCourse _courses = StoryCourse;
    TicketOffice _tickets;
    TestRelay _relay{{.Keys = _tickets.Keys(), .Line = _line, .Referee = TestReferee::For(_courses)}};
    RoomServer _rooms{_relay, _tickets};
    Player _friend{"ada", _rooms, _courses, _now};
    Player _me{"sen", _rooms, _courses, _now};
    std::int32_t _races = 0;
    Subscription _starting;
};
}
}

int main(int argc, char** argv)
{
    using namespace Tornik;
    if (argc > 3)
    {
        std::fputs("usage: PlayOnline [PERCENT of datagrams lost and delayed] [PICTURE.png after half a minute]\n",
                   stderr);
        return 2;
    }
    const bool isUnattended = argc > 2;
    Application application({.OffScreen = isUnattended, .DrawnFrames = isUnattended ? 10 : 1});
    const InputDevices devices(application);
    const AudioOutput sound(application);
    const Services::EdgeOutlineFeature ink(std::make_shared<Material>("Ink", "EdgeOutline"));
    Ui::Panel panel;
    application.AddPart(panel);
    Scenes::Define("Race", Race::BuildRaceScene);
    Scenes::Current().Add("Evening").Add<Tests::Evening>(argc > 1 ? std::strtof(argv[1], nullptr) / 100 : 0.0f);
    if (!isUnattended)
    {
        application.Run();
        return 0;
    }
    application.Run(30);
    application.Capture().SavePng(argv[2]);
    return 0;
}

#include <gmock/gmock.h>

#include "Base/Log.h"
#include "Engine/Audio/AudioOutput.h"
#include "Engine/Input/InputDevices.h"
#include "Engine/Ui/Panel.h"
#include "Race/RaceController.h"
#include "Race/RaceScene.h"
#include "Services/Net/Players.h"
#include "Services/Net/RejoinStore.h"
#include "Services/SaveService.h"
#include "StoryCourse.h"

namespace Tornik::Tests
{
namespace
{
using namespace Core::Net;

// Can plays with the real race scene, Ada's device runs the bare race.
class OnlineRaceScene : public Online
{
public:
    OnlineRaceScene() : Online(StoryCourse)
    {
        Services::SaveService::State() = {}; // races are named alike in each test, and none is booked twice
        Application::Current().AddPart(_panel);
        Can.HasRaceScene = true;
        Scenes::Define("Race", Race::BuildRaceScene);
        _starting = Can->RaceStarting.Subscribe([] { (void)Scenes::Load("Race"); });
    }
    ~OnlineRaceScene() override
    {
        EXPECT_EQ(Log::ErrorCount(), _errors) << "the scene wasn't whole";
        Services::GameSession::Current().DebugPilot = false;
    }
    [[nodiscard]] static Race::RaceController* Controller()
    {
        const auto all = Scenes::Current().GetAll<Race::RaceController>();
        return all.empty() ? nullptr : all.front();
    }

private:
    const int _errors = Log::ErrorCount();
    InputDevices _devices{Application::Current()};
    AudioOutput _sound{Application::Current()};
    Ui::Panel _panel;

protected:
    Subscription _starting;
};

TEST_F(OnlineRaceScene, ShowsTheRaceThatTheOthersRun)
{
    GatherInARoomOf(Ada);
    const auto match = Core::Modes::MatchConfig::Friendly(4, Core::Modes::SeatFill::Bot, Core::Modes::BotSkill::Hard);
    Ada->HostChangeRoom(match, {}, 1, 1);
    ASSERT_NO_FATAL_FAILURE(StartRace());
    RunFor(1);
    const auto characters = Ui::Panel::Current().Root().Find("intro-cards")->All("hud-card__who");
    EXPECT_EQ(characters.size(), 2u) << "names of players don't say whom they race as";
    RunFor(19);
    EXPECT_EQ(Controller()->Stage().LookOf(Ada->LocalSlot())->AccountId, Ada->LocalId()) << "nobody could befriend her";
    EXPECT_EQ(Controller()->Stage().LookOf(Ada->LocalSlot())->Rating, 1000);
    Can->DebugBlackout(8); // a bot takes over, then the scene catches up
    RunFor(7.5);
    const RaceRoom& room = Relay.RoomOf(Ada->RaceRid())->Room();
    EXPECT_TRUE(room.IsDropped(Can->LocalSlot()));
    ASSERT_TRUE(Until([&] { return !Controller()->CatchingUp() && !room.IsDropped(Can->LocalSlot()); }));
    ASSERT_TRUE(UntilAllAre(NetState::PostRace));
    EXPECT_EQ(Core::SimHash::Hex(Controller()->Race()->Checksum()), Ada.Finish);
    EXPECT_EQ(room.DesyncMask(), 0);
}

TEST_F(OnlineRaceScene, IntroducesNobodyToWhoFindsTheRaceRunning)
{
    GatherInARoomOf(Ada);
    ASSERT_NO_FATAL_FAILURE(StartRace());
    RunFor(2);
    Can->DebugBlackout(8);
    RunFor(1);
    const Ui::Element& cards = *Ui::Panel::Current().Root().Find("intro-cards");
    EXPECT_FALSE(cards.HasClass("hud-cards--gone"));
    ASSERT_TRUE(Until([] { return Controller()->Race()->Started(); }));
    RunFor(0.1);
    EXPECT_TRUE(cards.HasClass("hud-cards--gone"));
}

// The room and its session are gone at once, while the scene still runs behind the curtain.
TEST_F(OnlineRaceScene, RunsOnAfterALeagueRaceWasLeft)
{
    for (Player* const player : Players)
        (*player)->QuickMatch();
    ASSERT_TRUE(UntilAllAre(NetState::Racing));
    RunFor(8);
    ASSERT_EQ(Controller()->Kind(), Core::Modes::RaceKind::League);
    for (const auto press : {InputEvent::Kind::KeyDown, InputEvent::Kind::KeyUp})
        Application::Current().Queue({.What = press, .Key = Keys::Escape});
    RunFor(0.2);
    const auto* const warning = Ui::Panel::Current().Root().Find<Ui::Label>("pause-warn");
    EXPECT_TRUE(warning->IsShown());
    EXPECT_THAT(warning->Text(), testing::HasSubstr("−12 lig puanı")) << "in the first league, too";
    Can->DebugBlackout(9);
    RunFor(0.1); // then it seems to finish
    const Core::RunnerSim& player = *Controller()->PlayerSim();
    const_cast<Core::RunnerSim&>(player).Warp(player.Track().Profile().Length() - 0.5f, -1);
    ASSERT_TRUE(Until([] { return Controller()->NetPhase() == LinkPhase::Interrupted; }));
    ASSERT_TRUE(Controller()->PlayerFinished());
    Controller()->LeaveOnline();
    EXPECT_THAT(Services::SaveService::State().UnseenRids, testing::Contains(Can->RaceRid()))
        << "only the backend can tell how it went";
    EXPECT_FALSE(Controller()->Online());
    EXPECT_EQ(Can->Lockstep(), nullptr);
    RunFor(1);
    EXPECT_FALSE(Controller()->MenuAvailable());
    Application::Current().PauseChanged(true); // the player looks after the network
    EXPECT_EQ(Services::SaveService::State().RacesPlayed, 0) << "it would be paid twice";
}

// Also if the program ends behind the line, and the player returns to the race.
TEST_F(OnlineRaceScene, BooksALeagueRaceOnce)
{
    Services::GameSession::Current().DebugPilot = true;
    for (Player* const player : Players)
        (*player)->QuickMatch();
    ASSERT_TRUE(UntilAllAre(NetState::Racing));
    const auto& state = Services::SaveService::State();
    RunFor(80);
    RunFor(80);
    ASSERT_TRUE(Until([&] { return state.RatedRaces == 1; }));
    EXPECT_TRUE(Controller()->PlayerFinished());
    EXPECT_EQ(Can->State(), NetState::Racing) << "others still run";
    EXPECT_EQ(state.BookedRid, Can->RaceRid());
    const Core::Meta::MetaState booked = state;

    Scenes::Define("Menu", [](Scene&) {}); // a program that starts has no race yet
    (void)Scenes::Load("Menu");
    Application::Current().RunFrame();
    Can.Restart();
    _starting = Can->RaceStarting.Subscribe([] { (void)Scenes::Load("Race"); });
    const auto record = Services::Net::RejoinStore::Load();
    ASSERT_TRUE(record);
    Services::Net::RejoinStore::Save(*record); // anew: a busy machine races for longer than it leads back
    ASSERT_TRUE(Can->ProbeRejoin());
    ASSERT_TRUE(Until([&] { return Can->Offer() == Services::Net::RejoinOffer::Ready; }));
    Can->AcceptRejoin();
    ASSERT_TRUE(Until([&] { return Can->State() == NetState::PostRace; }));
    EXPECT_EQ(state.RatedRaces, 1);
    EXPECT_EQ(state.Rating, booked.Rating);
    EXPECT_EQ(state.Coins, booked.Coins);
    EXPECT_EQ(state.RacesPlayed, 1);
}

// Five seconds in another app are enough.
TEST_F(OnlineRaceScene, HasResultsForWhoFinishedAndLostTheLineBeforeTheOthersCameIn)
{
    const Services::GameSession& session = Services::GameSession::Current();
    Services::GameSession::Current().DebugPilot = true;
    GatherInARoomOf(Ada);
    Ada->HostChangeRoom(Core::Modes::MatchConfig::Friendly(4, Core::Modes::SeatFill::Bot, Core::Modes::BotSkill::Hard),
                        {}, 1, 1);
    const struct
    {
        bool IsToldByTheRoom;
        float MetersLeft; // when the line is lost
        bool Waits = true;
    } cases[] = {{true, 0}, {false, 0}, {true, 3}, {false, 0, false}};
    for (const auto [isToldByTheRoom, metersLeft, waits] : cases)
    {
        ASSERT_NO_FATAL_FAILURE(StartRace());
        RunFor(30);
        const Race::RaceController& race = *Controller();
        const float line = race.Race()->Track().Length();
        const auto hasFinished = [&race] { return race.ConfirmedRunner(race.PlayerIndex()).Finished; };
        // What is confirmed comes in leaps where the machine is busy, and may leap over the line. What is seen doesn't.
        const auto isNear = [&] { return race.PlayerSim()->State().X > line - metersLeft; };
        ASSERT_TRUE(Until([&] { return metersLeft > 0 ? isNear() : hasFinished(); }));
        ASSERT_EQ(hasFinished(), metersLeft == 0);
        ASSERT_EQ(Can->State(), NetState::Racing) << "others still run";
        const std::int32_t rank = race.Race()->RankOf(race.PlayerIndex());
        Rooms.Holds = !isToldByTheRoom;
        Can->DebugBlackout(1);
        RunFor(0.1);        // what had come before is in the race
        if (metersLeft > 0) // the device guesses badly how it goes on
            const_cast<Core::RunnerSim&>(*race.PlayerSim()).Warp(line / 2, -1);
        const RaceRoom& room = Relay.RoomOf(Can->RaceRid())->Room();
        while (!room.Closed()) // until then one could still catch up
        {
            Can->DebugBlackout(1);
            RunFor(0.5);
            if (!waits && Controller()->NetPhase() == LinkPhase::Interrupted)
                Controller()->LeaveOnline();
        }
        ASSERT_TRUE(Until([&] { return Can->State() != NetState::Racing; }));
        EXPECT_EQ(Can->State(), NetState::PostRace);
        EXPECT_FALSE(std::exchange(NetService::PendingNotice, {}));
        RunFor(2);
        ASSERT_EQ(session.LastResults().size(), 4u);
        for (const auto& row : session.LastResults())
        {
            EXPECT_TRUE(row.Finished) << row.Name;
            EXPECT_TRUE(!row.IsPlayer || metersLeft > 0 || row.Rank == rank);
            EXPECT_TRUE(!row.IsPlayer || row.Rank == session.Last.Summary.Rank) << "paid for another place";
            const auto& told = Can->LastResult()->Entrants;
            EXPECT_TRUE(!isToldByTheRoom ||
                        row.Rank == std::ranges::find(told, row.EntrantIndex, &RoomEntrant::Slot)->Rank);
        }
        Rooms.Holds = false;
        Can->ApplyPending(); // as the results do
        for (Player* const player : Players)
            EXPECT_TRUE((*player)->ReturnToRoom());
    }
}

TEST_F(OnlineRaceScene, ACupRaceIsSpentWhenItStartsAndCountsThoughTheLineBreaks)
{
    const std::int32_t used = Services::SaveService::State().CupLive.Used;
    Can->CupMatch();
    ASSERT_TRUE(Until([&] { return Can->State() == NetState::Racing; }));
    EXPECT_EQ(Services::SaveService::State().CupLive.Used, used + 1);
    EXPECT_EQ(Services::SaveService::State().CupStartedRid, Can->RaceRid());
    RunFor(8);
    Can->DebugBlackout(9);
    ASSERT_TRUE(Until([] { return Controller()->NetPhase() == LinkPhase::Interrupted; }));
    Controller()->LeaveOnline();
    EXPECT_THAT(Services::SaveService::State().UnseenRids, testing::Contains(Can->RaceRid()));
}
}
}

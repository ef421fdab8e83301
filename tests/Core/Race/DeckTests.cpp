/*
 * Runs a simulated runner over short courses, most of them built around a single piece of the
 * library, and checks how its decks and moving platforms treat him. The tests set the runner's
 * state by hand just before the interesting place, step the simulation with Run or RunUntil, and
 * look at the ledge or ferry he ends up on. Platforms depend on the tick alone, so those tests
 * first turn the runner's clock to a suitable moment. Heights are mostly compared exactly, since a
 * standing runner takes the height of what carries him.
 */
#include "Core/Items/TrailPoint.h"
#include "Core/Levels/PieceLibrary.h"
#include "Runner.h"

namespace Tornik::Core
{
namespace
{
constexpr float PieceStart = 40;

// The piece lies between 40 of flat ground and 60 behind it. The name must exist in the library,
// as the result is used unchecked.
std::shared_ptr<TrackQuery> With(std::string_view piece)
{
    return std::make_shared<TrackQuery>(
        CourseOf({Segment::Flat(PieceStart), PieceLibrary::TryGet(piece)->Spec(), Segment::Flat(60)}));
}

// A cave is closed to everyone but those who break in, and those right behind them.
TEST(Decks, OpenTheirGatesToForce)
{
    struct Case
    {
        ItemKind Transformation;
        std::int32_t Tick;
        bool Enters;
        int Broken;
    };
    const auto track = With("CaveIn_90");
    const LedgeSpan cave = track->Ledges()[0];
    // The cases share one track and depend on their order. The rock breaks the gate at tick 100;
    // at 160 it still stands open for an ordinary runner, who breaks nothing, and at 180 it is
    // closed again.
    for (const Case& c : {Case{ItemKind::None, 0, false, 0}, Case{ItemKind::Rock, 100, true, 1},
                          Case{ItemKind::None, 160, true, 0}, Case{ItemKind::None, 180, false, 0}})
    {
        SCOPED_TRACE(c.Tick);
        Runner runner(track);
        RunnerState& s = runner.State();
        runner.Tick = c.Tick;
        s.X = cave.Start - 0.1f;
        s.Transformation = c.Transformation;
        runner.Run(1);
        EXPECT_EQ(s.LedgeIndex, c.Enters ? 0 : -1);
        EXPECT_EQ(s.GatesBroken, c.Broken);
        // Whoever is kept out is launched over the cave exactly once, so the count is 1 where
        // Enters is false.
        EXPECT_EQ(s.CaveLaunches, !c.Enters);
        runner.RunUntil([&] { return s.X > cave.Start + 5; });
        EXPECT_EQ(s.Y > cave.OtherY, !c.Enters) << s.Y;
        EXPECT_EQ(s.ObstacleHits, 0);
    }
}

// Whoever runs off a deck onto the ground runs there like everyone else.
TEST(Decks, LetGoOfRunnersAtTheirEnd)
{
    for (const std::string_view piece : {"CaveIn_90", "SkiJump_90", "Kamondo_60"})
    {
        SCOPED_TRACE(piece);
        // The wall is the proof: only someone who really came down to the ground runs into it.
        // Finished is in the condition below so that a runner who misses it ends the loop too.
        Runner runner(
            {PieceLibrary::TryGet(piece)->Spec(), Segment::Flat(10), Segment::Wall(10, 1), Segment::Flat(10)});
        const int last = static_cast<int>(runner.Track().Ledges().size()) - 1;
        runner.Warp(runner.Track().Ledges()[last].End - 3, last);
        runner.RunUntil([&] { return runner.State().ObstacleHits > 0 || runner.State().Finished; });
        EXPECT_EQ(runner.State().ObstacleHits, 1);
    }
}

// These take runners only where they begin, but whom an item put onto them stands there as safely.
TEST(Decks, CatchWhoeverJumpsOnThem)
{
    for (const std::string_view piece : {"Tekneler_88", "Lutschine_92", "PerdeArkasi_60", "Konvoy_80"})
    {
        SCOPED_TRACE(piece);
        Runner runner(With(piece));
        runner.Warp(runner.Track().Ledges()[0].Start + 15, 0);
        // The jump gets a step of its own, because a runner who still stands would end the wait
        // for the landing at once.
        runner.Run(1, Jump);
        runner.RunUntil([&] { return runner.State().Grounded; });
        EXPECT_EQ(runner.State().LedgeIndex, 0);
    }
}

// Below a roof there is less room to jump, but a vault still ends behind its bar.
TEST(Decks, LeaveRoomForVaultsBelow)
{
    const auto track = With("Damlar_96");
    const ObstacleSpan bar = track->Obstacles()[0];
    // Close, middling and early take-offs, all on the ground below the roof, as ledge -1 says.
    for (const float before : {1.0f, 2.5f, 4.0f})
    {
        SCOPED_TRACE(before);
        Runner runner(track);
        runner.Warp(bar.Start - before, -1);
        runner.Run(1, Jump);
        runner.RunUntil([&] { return runner.State().Grounded; });
        EXPECT_GT(runner.State().X, bar.End);
    }
}

// At a fork the lower path is for those who walk on, the upper one for those who jump and for those who can't.
TEST(Decks, TakeJumpersAndRocksAtAFork)
{
    const auto track = With("Pasaj_64");
    const LedgeSpan street = track->Ledges()[0];
    struct Case
    {
        bool Jumps;
        ItemKind Transformation;
        bool Above;
    };
    // The rock goes up without a jump, the other two differ only in the jump.
    for (const Case& c :
         {Case{false, ItemKind::None, false}, Case{true, ItemKind::None, true}, Case{false, ItemKind::Rock, true}})
    {
        Runner runner(track);
        RunnerState& s = runner.State();
        s.X = street.Start - 3;
        s.Transformation = c.Transformation;
        runner.Run(1, c.Jumps ? Jump : RunnerInputFrame::None);
        runner.RunUntil([&] { return s.X > street.Start + 12; });
        EXPECT_EQ(s.Y, c.Above ? street.TopY : track->HeightAt(s.X));
        EXPECT_EQ(s.LedgeIndex, c.Above ? 0 : -1);
    }
}

TEST(Decks, OfAnIceFallAreClimbedOneByOne)
{
    const auto track = With("BuzSelalesi_60");
    // Drops a runner from just above the third ledge. Only LastLedge differs between the calls:
    // coming from the first he falls past, coming from the second he may land.
    const auto landsOnThird = [&](std::int32_t last)
    {
        Runner runner(track);
        RunnerState& s = runner.State();
        s.X = track->Ledges()[2].Start + 0.5f;
        s.Y = track->Ledges()[2].TopY + 1;
        s.Speed = 4;
        s.Grounded = false;
        s.LastLedge = last;
        runner.RunUntil([&] { return s.Grounded; });
        return s.LedgeIndex == 2;
    };
    EXPECT_FALSE(landsOnThird(0));
    EXPECT_TRUE(landsOnThird(1));

    Runner stunned(track);
    RunnerState& s = stunned.State();
    s.X = track->Ledges()[1].Start + 1;
    s.Y = track->Ledges()[1].TopY;
    s.LedgeIndex = 1;
    s.StunRemaining = 1;
    stunned.Run(40);
    EXPECT_LT(s.Y, track->Ledges()[1].TopY - 0.5f) << "it should slip off";
}

TEST(Decks, TakeTheFallenBackBesideTheWater)
{
    const auto track = With("VapurHatti_80");
    const LedgeSpan quay = track->Ledges()[0];
    Runner runner(track);
    RunnerState& s = runner.State();
    // This place depends on the length of the flat ground that With() puts first. The next line
    // notices if it no longer lies over water.
    s.X = 80;
    ASSERT_FALSE(track->HasGround(s.X));
    s.Y = track->HeightAt(s.X) - 7.9f;
    s.Speed = 0;
    s.Grounded = false;
    // Both conditions are needed: before the fall is counted, no respawn is running either.
    runner.RunUntil([&] { return s.FallCount > 0 && s.RespawnRemaining <= 0; });
    EXPECT_EQ(s.X, 80);
    EXPECT_EQ(s.Y, quay.TopY);
    EXPECT_TRUE(s.Grounded);
}

TEST(Platforms, CarryWhoStandsOnThem)
{
    const auto track = With("Ferry_18");
    Runner runner(track);
    RunnerState& s = runner.State();
    // Waits for the ferry to move forward, so that its speed adds to the runner's.
    while (track->FerryVelocity(0, runner.Tick) <= 0)
        ++runner.Tick;
    s.X = track->FerryDeckStart(0, runner.Tick) + 1;
    runner.Run(1);
    ASSERT_EQ(s.FerryIndex, 0);
    const float before = s.X;
    // Taken before the step, because that step moves him by the speed of this tick. At 60 ticks a
    // second, a runner at 6 on a ferry at 3 gets on by 0.15.
    const float velocity = track->FerryVelocity(0, runner.Tick);
    runner.Run(1);
    EXPECT_NEAR(s.X - before, (s.Speed + velocity) / 60, 1e-4f);
}

// Nobody runs off the front of a raft, nor is left behind on it.
TEST(Platforms, TakeRunnersAlongOnARaft)
{
    for (const float speed : {4.0f, 18.0f})
    {
        const auto track = With("LavNehri_84");
        const FerrySpan& raft = track->Profile().Ferries()[0];
        Runner runner(track);
        RunnerState& s = runner.State();
        while (track->FerryDeckStart(0, runner.Tick) > raft.Start + 1)
            ++runner.Tick;
        s.X = track->FerryDeckStart(0, runner.Tick) + 4;
        s.Y = raft.TopY + 0.1f;
        s.Grounded = false;
        runner.RunUntil([&] { return s.Grounded; });
        const float place = s.X - track->FerryDeckStart(0, runner.Tick);
        for (int ridden = 0; ridden < 150; ++ridden)
        {
            // Set anew before each step so that it can't fade. At 18 he would run 45 in these 150
            // ticks if the raft let him.
            s.Speed = speed;
            runner.Run(1);
        }
        EXPECT_EQ(s.FerryIndex, 0);
        EXPECT_NEAR(s.X - track->FerryDeckStart(0, runner.Tick), place, 0.2f);

        // He stood about 4 from the rear, so 2 back is still on deck. The restored point names no
        // ferry; the next step has to find it again.
        runner.RestoreTrail({.X = s.X - 2, .Y = s.Y, .Grounded = true, .LedgeIndex = -1});
        runner.Run(1);
        EXPECT_EQ(s.FerryIndex, 0) << "a short way back is still on the raft";
    }
}

// Who is stunned neither moves on a platform nor is left behind by it.
TEST(Platforms, KeepWhoIsStunned)
{
    for (const char* const piece :
         {"Teleferik_88", "DisliTren_84", "SorfDalgasi_90", "LavNehri_84", "Tram_36", "VapurHatti_80"})
    {
        SCOPED_TRACE(piece);
        const auto track = With(piece);
        const FerrySpan& ferry = track->Profile().Ferries()[0];
        Runner runner(track);
        RunnerState& s = runner.State();
        while (!ferry.Present(runner.Tick) || track->FerryVelocity(0, runner.Tick) <= 0)
            ++runner.Tick;
        const float place = ferry.DeckLength / 2;
        s.X = track->FerryDeckStart(0, runner.Tick) + place;
        // The height of the platform is kept in the runner too, so both are set together with
        // FerryIndex, as if he had boarded in the usual way.
        s.Y = s.FerryY = track->FerryTopY(0, runner.Tick);
        s.FerryIndex = 0;
        s.StunRemaining = 1;
        const float from = s.X;
        runner.Run(50);
        EXPECT_GT(s.X, from + 3);
        EXPECT_NEAR(s.X, track->FerryDeckStart(0, runner.Tick) + place, 0.01f);
        // After a step his X already belongs to the coming tick, but his height to the one just
        // done.
        EXPECT_EQ(s.Y, track->FerryTopY(0, runner.Tick - 1));
    }
}

// A tram takes along whom it reaches, who may climb onto its roof or is let go with its speed.
TEST(Platforms, DragRunnersBehindATram)
{
    for (const bool climbs : {false, true})
    {
        const auto track = With("TramKarsi_60");
        Runner runner(track);
        RunnerState& s = runner.State();
        // Waits for the very tick at which the tram stands at the start of its way.
        while (track->FerryDeckStart(0, runner.Tick) != track->Profile().Ferries()[0].Start)
            ++runner.Tick;
        s.X = track->FerryDeckStart(0, runner.Tick) + 1;
        runner.RunUntil([&] { return s.HangFerry >= 0; });
        const std::int32_t tram = s.HangFerry;
        runner.Run(10);
        // Whoever hangs on is held at a fixed gap behind the rear of the tram, whatever his own
        // speed.
        EXPECT_FLOAT_EQ(s.X, track->FerryDeckStart(tram, runner.Tick) - RunnerSim::HangGap);
        if (climbs)
        {
            runner.Run(1, Jump);
            runner.RunUntil([&] { return s.Grounded; });
            EXPECT_EQ(s.FerryIndex, tram);
        }
        else
        {
            runner.RunUntil([&] { return s.HangFerry < 0; });
            EXPECT_GT(s.Speed, 13);
        }
    }
}

TEST(Platforms, StayDownUnderWhoCrossesADrawbridge)
{
    const auto track = With("AsmaKopru_60");
    const FerrySpan& bridge = track->Profile().Ferries()[0];
    Runner runner(track);
    RunnerState& s = runner.State();
    while (!bridge.Present(runner.Tick))
        ++runner.Tick;
    s.X = bridge.Start + 0.1f;
    int overdue = 0;
    while (s.X < bridge.End - 0.5f)
    {
        runner.Run(1);
        ASSERT_EQ(s.Y, bridge.TopY) << s.X;
        // Counts the ticks on which the bridge should be up by its timetable but is held down by
        // the runner. Without enough of them the check of his height would prove nothing.
        overdue += !bridge.Present(runner.Tick);
    }
    EXPECT_GT(overdue, 60) << "it had no reason to rise";
}
}
}

/*
 * Runs whole races and checks what rollbacks and replays rest on: the same state and the same
 * inputs give the same checksum, again after LoadFrom, from recorded inputs, and against a number
 * pinned for all builds. Three of the tests drive a RestlessRace with StepWithItems until it has
 * finished. Others place runners or step by hand to check the countdown, the ranks, the end of a
 * race and what gets refused. The last two cover the hash and the packed input frame by
 * themselves.
 */
#include <set>

#include <gmock/gmock.h>

#include "Base/Errors.h"
#include "Core/Items/ItemKinds.h"
#include "Core/Items/ItemSlots.h"
#include "Core/Race/InputRecording.h"
#include "HeapUse.h"
#include "PinnedRace.h"
#include "RaceScene.h"

namespace Tornik::Core
{
namespace
{
// Twenty minutes at 60 ticks a second, or 72000 ticks. It makes a runner who is stuck fail the
// test instead of keeping it running forever.
constexpr std::int32_t LongestRace = 60 * 60 * 20;

// What an online race does all the time: whatever has happened, going back and stepping again gives the same.
TEST(Race, RunsTheSameAgainFromEveryTick)
{
    constexpr std::int32_t Rollback = 48;
    const auto race = RestlessRace(CatalogueCourse());
    RaceSnapshot snapshot;
    RaceSnapshot first;
    RaceSnapshot second;
    // One checksum for each tick of a block, so that a difference is reported at the tick where it
    // first shows and not 48 ticks later.
    std::array<std::uint64_t, Rollback> checksums;
    std::uint32_t used = 0;
    while (!race->Finished())
    {
        ASSERT_LT(race->Tick(), LongestRace) << "somebody is stuck";
        race->SaveTo(snapshot);
        for (std::uint64_t& checksum : checksums)
        {
            // The items are written into the states from outside, before the step. Both passes get
            // the same ones because the choice depends on the race tick, which LoadFrom brings
            // back too.
            StepWithItems(*race);
            checksum = race->Checksum();
        }
        // Kept for the comparison with `second` below, which also finds state that was restored
        // wrongly but is left out of the checksum. The race then goes on from the end of the
        // second pass, so later blocks build on replayed states.
        race->SaveTo(first);
        race->LoadFrom(snapshot);
        ASSERT_EQ(race->Checksum(), snapshot.Checksum);
        for (const std::uint64_t checksum : checksums)
        {
            StepWithItems(*race);
            ASSERT_EQ(race->Checksum(), checksum) << "tick " << race->Tick();
        }
        race->SaveTo(second);
        ASSERT_EQ(first, second) << "something that no checksum covers, before tick " << race->Tick();
        // One bit for each item kind, read at the end of a block. A hit that another one followed
        // within the same 48 ticks is not counted.
        for (const RaceEntrant& entrant : race->Entrants())
            used |= 1u << static_cast<int>(entrant.Sim->State().LastHitBy);
    }
    // The race above is only worth something if the runners really got at each other.
    for (const ItemKind kind : {ItemKind::Saw, ItemKind::Trap, ItemKind::Lightning, ItemKind::Missile, ItemKind::Nova,
                                ItemKind::Supernova, ItemKind::Oil, ItemKind::Snowman})
        EXPECT_TRUE(used >> static_cast<int>(kind) & 1) << "never hit by " << static_cast<int>(kind);
}

// Phones of all makes race each other, so every build must end a race with this number. It changes only when the rules
// of the race are meant to change, and then versions before and after must not meet.
TEST(Race, EndsWithTheSameChecksumInEveryBuild)
{
    const auto race = RestlessRace(CatalogueCourse());
    // One slot for each possible entrant, and the loop below reads as many runners, so this race
    // has to be full. RestlessRace enters 8 by default, and 9 are refused.
    std::array<ItemSlots::Snapshot, RaceSim::MaxEntrants> slots;
    std::set<ItemKind> used;
    while (!race->Finished())
    {
        StepWithItems(*race);
        for (std::size_t i = 0; i < slots.size(); ++i)
        {
            const RunnerState& s = race->Entrants()[i].Sim->State();
            // A rise in a counter shows that something was used in this step. What it was has to
            // be worked out from the slots before the step and the state after it, so the slots
            // may be brought up to date only afterwards.
            if (s.ItemsUsed > slots[i].Used || s.AbilitiesUsed > slots[i].Skills)
                used.insert(ItemSlots::UsedItem(slots[i], s));
            slots[i] = ItemSlots::Snapshot::Of(s);
        }
    }
    for (int kind = 1; kind <= static_cast<int>(ItemKind::Door); ++kind)
        EXPECT_TRUE(used.contains(static_cast<ItemKind>(kind)))
            << "the race lacks " << ItemKinds::NameOf(static_cast<ItemKind>(kind));
    EXPECT_EQ(SimHash::Hex(race->Checksum()), Tests::PinnedRace::Items) << Tests::PinnedRace::IfMeant;
}

TEST(Race, TakesNoMemoryOnceItRuns)
{
    const auto race = RestlessRace(CatalogueCourse(0, 40));
    RaceSnapshot snapshot;
    // A first save before the count lets the snapshot take the memory it needs. From then on it's
    // reused, and saving, loading and stepping may take no more.
    race->SaveTo(snapshot);
    const int before = Tests::HeapUse();
    while (!race->Finished())
    {
        StepWithItems(*race);
        race->SaveTo(snapshot);
        race->LoadFrom(snapshot);
    }
    EXPECT_EQ(Tests::HeapUse(), before);
}

TEST(Race, IsRepeatedByARecordingOfItsInputs)
{
    const auto track = CatalogueCourse(0, 10);
    std::vector<std::vector<std::uint8_t>> recordings;
    std::uint64_t checksum = 0;
    {
        // Only the recorded bytes and the checksum leave this block. The recorders, their inputs
        // and the first race are gone before the replay is built.
        std::vector<std::shared_ptr<InputRecorder>> recorders;
        std::vector<RaceEntrant> entrants;
        for (int i = 0; i < 3; ++i)
        {
            recorders.push_back(std::make_shared<InputRecorder>(std::make_shared<RestlessInput>(i)));
            entrants.push_back({.Name = "",
                                .Sim = std::make_shared<RunnerSim>(MovementParams{}, track),
                                .Input = recorders.back(),
                                .IsPlayer = true});
        }
        RaceSim race(track, entrants, 3);
        while (!race.Finished())
            race.Step();
        checksum = race.Checksum();
        for (const auto& recorder : recorders)
            recordings.emplace_back(recorder->Frames().begin(), recorder->Frames().end());
    }
    std::vector<RaceEntrant> entrants;
    for (const auto& frames : recordings)
        entrants.push_back({.Name = "",
                            .Sim = std::make_shared<RunnerSim>(MovementParams{}, track),
                            .Input = std::make_shared<InputReplay>(frames),
                            .IsPlayer = true});
    // The recordings hold inputs and nothing else. Track, movement parameters, seed and the order
    // of the entrants must be the same as above, or the replay would run another race.
    RaceSim replay(track, entrants, 3);
    while (!replay.Finished())
        replay.Step();
    EXPECT_EQ(replay.Checksum(), checksum);
}

TEST(Race, CountsDownBeforeAnyoneMoves)
{
    const auto race = RestlessRace(CatalogueCourse(0, 1), 2);
    EXPECT_FLOAT_EQ(race->CountdownRemaining(), 3);
    for (int i = 0; i < RaceSim::StartTick; ++i)
    {
        EXPECT_FALSE(race->Started());
        race->Step();
    }
    EXPECT_TRUE(race->Started());
    // Offset is the value of a hash that nothing has been added to, so the countdown has left no
    // trace in the checksum.
    EXPECT_EQ(race->Checksum(), SimHash::Offset);
    EXPECT_EQ(race->Entrants()[0].Sim->State().X, 0);
    race->Step();
    EXPECT_GT(race->Entrants()[0].Sim->State().X, 0);
    EXPECT_NE(race->Checksum(), SimHash::Offset);
}

// Ranks decide rewards, so nobody may share one.
TEST(Race, RanksFinishersByTimeAndTheOthersByPlace)
{
    const auto race = RestlessRace(CatalogueCourse(0, 1), 5);
    // Writes a runner's result straight into its state. A finish tick of -1 stands for one who is
    // still running.
    const auto put = [&](int runner, float x, std::int32_t finishTick)
    {
        RunnerState& s = race->Entrants()[runner].Sim->State();
        s.X = x;
        s.Finished = finishTick >= 0;
        s.FinishTick = finishTick;
    };
    put(0, 10, -1);
    put(1, 20, 70);
    put(2, 10, -1);
    put(3, 20, 60);
    put(4, 12, -1);
    std::vector<std::int32_t> order;
    for (const RaceStanding& standing : race->Standings())
        order.push_back(standing.EntrantIndex);
    // Runners 3 and 1 are in, with 60 ticks before 70. Then comes 4 at 12 m. Runners 0 and 2 are
    // level at 10 m, where the lower index goes first.
    EXPECT_THAT(order, testing::ElementsAre(3, 1, 4, 0, 2));
    // 60 ticks make one second. Whoever isn't in has -1 for a time.
    EXPECT_FLOAT_EQ(race->Standings()[0].FinishTime, 1);
    EXPECT_EQ(race->Standings()[4].FinishTime, -1);
}

// The others get ten seconds once the last player is in.
TEST(Race, EndsSomeTimeAfterThePlayers)
{
    struct Idle : IRunnerInput
    {
        RunnerInputFrame Next(const RunnerState&, const TrackQuery&, std::int32_t) override { return {}; }
    };
    const auto track =
        std::make_shared<const TrackProfile>(TrackProfile::Build(std::vector<SegmentSpec>{SegmentSpec::Flat(400)}));
    const auto input = std::make_shared<Idle>();
    MovementParams slow;
    // At this speed the second runner is still on the way when the time is up, so the race ends by
    // the limit and not because everybody is in.
    slow.BaseSpeed = slow.MinSpeed;
    RaceSim race(track,
                 {{"", std::make_shared<RunnerSim>(MovementParams{}, track), input, true},
                  {"", std::make_shared<RunnerSim>(slow, track), input, false}},
                 1);
    while (!race.Finished())
        race.Step();
    const RunnerState& player = race.Entrants()[0].Sim->State();
    EXPECT_TRUE(player.Finished);
    EXPECT_FALSE(race.Entrants()[1].Sim->State().Finished);
    EXPECT_EQ(race.RaceTick(), player.FinishTick + RaceSim::AfterPlayerFinishTicks + 1);
}

TEST(Race, RefusesWhatItCannotRun)
{
    const auto track = CatalogueCourse(0, 1);
    EXPECT_THROW(RaceSim(nullptr, {}, 1), ArgumentNullError);
    EXPECT_THROW(RaceSim(track, {}, 1), ArgumentError);
    EXPECT_THROW(RestlessRace(track, 9), ArgumentError);

    const auto race = RestlessRace(track, 2);
    RaceSnapshot snapshot;
    EXPECT_THROW(race->LoadFrom(snapshot), InvalidOperationError);
    // This snapshot is filled, but with three runners for a race of two. It's refused just like
    // the empty one.
    RestlessRace(track, 3)->SaveTo(snapshot);
    EXPECT_THROW(race->LoadFrom(snapshot), InvalidOperationError);
}

TEST(SimHash, TakesValuesByteForByte)
{
    for (const std::uint32_t value : {0u, 1u, 255u, 256u, 0xFF00u, 0x3F800000u, 0xFFFFFFFFu})
    {
        SimHash hash;
        hash.Add(value);
        // The hash written out by hand: xor a byte, multiply by the prime, lowest byte first. 256
        // goes in as 0, 1, 0, 0, whatever the byte order of the machine.
        std::uint64_t expected = SimHash::Offset;
        for (int i = 0; i < 4; ++i)
            expected = (expected ^ (value >> i * 8 & 0xFF)) * SimHash::Prime;
        EXPECT_EQ(hash.Value, expected) << value;
    }
    EXPECT_EQ(SimHash::Hex(0x1A), "000000000000001A");
}

TEST(RunnerInputFrame, FitsOneByte)
{
    const RunnerInputFrame all = {true, true, true, true, true, true, true};
    // 191 is 10111111 in binary: seven buttons on eight bits, with bit 6 left free. Unpack must
    // drop that bit, so 255 comes back as 191 and 64 as 0.
    EXPECT_EQ(all.Pack(), 191);
    EXPECT_EQ(RunnerInputFrame::Unpack(255), all);
    EXPECT_EQ(RunnerInputFrame::None.Pack(), 0);
    for (int bits = 0; bits < 256; ++bits)
        EXPECT_EQ(RunnerInputFrame::Unpack(static_cast<std::uint8_t>(bits)).Pack(), bits & 191);
}
}
}

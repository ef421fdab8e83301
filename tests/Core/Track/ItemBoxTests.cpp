/*
 * Builds short tracks from segments and asks where their item boxes stand, what they hold and
 * which runner reaches them. A box is known by its index in ItemBoxes(), and the other queries
 * answer by that same index. Course() turns the segments into a TrackProfile, which the tests then
 * only read. The distance to the finish changes some answers, so several tracks end in a long flat
 * piece.
 */
#include <gmock/gmock.h>

#include "Core/Race/RunnerState.h"
#include "Course.h"

namespace Tornik::Core
{
namespace
{
using Segment = SegmentSpec;
using testing::ElementsAre;
using testing::ElementsAreArray;

// A deck of -1 is the ground; otherwise it is the index of the ledge the runner stands on.
RunnerState RunnerAt(float x, float y, int deck = -1)
{
    RunnerState runner;
    runner.X = x;
    runner.Y = y;
    runner.LedgeIndex = deck;
    return runner;
}

// Asks one query of every box in order, so that a whole track compares as a list.
template <typename T>
std::vector<T> Each(const TrackProfile& track, T (TrackProfile::*query)(int) const)
{
    std::vector<T> answers;
    for (int box = 0; box < static_cast<int>(track.ItemBoxes().size()); ++box)
        answers.push_back((track.*query)(box));
    return answers;
}

TEST(ItemBoxes, StandAsTheirSegmentsSay)
{
    struct Case
    {
        Segment Spec;
        std::vector<float> Boxes;
        std::vector<float> Heights;
        std::vector<BoxType> Types;
    };
    const auto A = BoxType::Attack;
    const auto D = BoxType::Defense;
    // Each segment starts its track, so places are measured from its own start. A pair stands 0.75
    // either side of the middle and a fork 1.25: at length 10 that is 3.75 and 6.25. On the low
    // obstacle both share the middle. The gap has a box only with its tag, the bounce pad only
    // with a height.
    const Case cases[] = {
        {Segment::ItemBox(6, 1), {2.25f, 3.75f}, {1, 1}, {A, A}},
        {Segment::ItemBox(6, 1, BoxTags::Mixed), {3}, {0}, {BoxType::Mixed}},
        {Segment::ItemBox(10, 0, BoxTags::Fork), {3.75f, 6.25f}, {0, 1.8f}, {D, A}},
        {Segment::ItemBox(10, 0, BoxTags::ForkReversed), {3.75f, 6.25f}, {0, 1.8f}, {A, D}},
        {{Kind::Gap, 8, 0, BoxTags::Attack}, {4}, {2.8f}, {A}},
        {{Kind::Gap, 8}, {}, {}, {}},
        {{Kind::LowObstacle, 20, 1, BoxTags::Fork}, {10, 10}, {0, 1.8f}, {D, A}},
        {Segment::BouncePad(10, 2.8f), {7}, {2.8f}, {A}},
        {Segment::BouncePad(10, 0), {}, {}, {}},
    };
    for (const Case& c : cases)
    {
        SCOPED_TRACE(NameOf(c.Spec.Kind));
        // The long flat keeps the finish away, since untyped boxes near it turn Mixed.
        const TrackProfile track = Course({c.Spec, Segment::Flat(400)});
        EXPECT_THAT(track.ItemBoxes(), ElementsAreArray(c.Boxes));
        EXPECT_THAT(track.ItemBoxHeights(), ElementsAreArray(c.Heights));
        EXPECT_EQ(Each(track, &TrackProfile::BoxTypeAt), c.Types);
    }
}

TEST(ItemBoxes, AreReachedFromTheirOwnLayer)
{
    const TrackProfile air = Course({Segment::ItemBox(6, 1), Segment::Flat(20)});
    EXPECT_TRUE(air.IsAirBox(0));
    // The box hangs at 1, and reach ends between 1.15 and 1.25 below it.
    EXPECT_FALSE(air.CanReachBox(0, RunnerAt(2, -0.25f), 0));
    EXPECT_TRUE(air.CanReachBox(0, RunnerAt(2, -0.15f), 0));

    const TrackProfile fork = Course({Segment::ItemBox(10, 0, BoxTags::Fork), Segment::ItemBox(10, 0, BoxTags::Mixed)});
    EXPECT_TRUE(fork.CanReachBox(0, RunnerAt(4, 0.6f), 0));
    EXPECT_FALSE(fork.CanReachBox(0, RunnerAt(4, 0.7f), 0)) << "has chosen the upper one";
    EXPECT_TRUE(fork.CanReachBox(2, RunnerAt(15, 3), 0));
    EXPECT_FALSE(fork.CanReachBox(2, RunnerAt(15, 3.1f), 0));

    // One box on the ledge, 3 m up, and a pair on the ground below.
    const TrackProfile ledge = Course({{Kind::MistCard, 60, 3}, Segment::Flat(20)});
    EXPECT_THAT(Each(ledge, &TrackProfile::BoxLayer), ElementsAre(0, -1, -1));
    // Rest counts from the box's own floor, so the one on the ledge has 0 too.
    EXPECT_THAT(Each(ledge, &TrackProfile::BoxRest), ElementsAre(0, 0, 0));
    EXPECT_EQ(ledge.BoxCeiling(1), 3);
    EXPECT_TRUE(ledge.CanReachBox(0, RunnerAt(26, 3, 0), 0));
    EXPECT_FALSE(ledge.CanReachBox(0, RunnerAt(26, 0), 0));
    EXPECT_TRUE(ledge.CanReachBox(1, RunnerAt(35, 1), 0));
    // The runner is at the right place but on the ledge, which is another layer.
    EXPECT_FALSE(ledge.CanReachBox(1, RunnerAt(35, 3, 0), 0));
    EXPECT_FALSE(ledge.InBoxLayer(3, RunnerAt(35, 0), 0)) << "no such box";

    EXPECT_TRUE(ledge.InDoorLayer(30, 0, RunnerAt(30, 3, 0), 0));
    EXPECT_FALSE(ledge.InDoorLayer(30, 0, RunnerAt(30, 0), 0));
    EXPECT_TRUE(ledge.InDoorLayer(30, -1, RunnerAt(30, 0), 0));
    EXPECT_FALSE(ledge.InDoorLayer(30, 1, RunnerAt(30, 0), 0)) << "no such deck";
}

TEST(ItemBoxes, OfOnePickShareAStation)
{
    const TrackProfile track = Course({Segment::ItemBox(6, 0),
                                       Segment::ItemBox(10, 0, BoxTags::Fork),
                                       {Kind::StreamCrossing, 92, 3},
                                       Segment::ItemBox(6, 0)});
    // The StreamCrossing is one segment with two stations: box 4 stands alone, while 5 and 6 are
    // one pick.
    EXPECT_THAT(Each(track, &TrackProfile::SegmentOf), ElementsAre(0, 0, 1, 1, 2, 2, 2, 3, 3));
    EXPECT_THAT(Each(track, &TrackProfile::StationOf), ElementsAre(0, 0, 1, 1, 2, 3, 3, 4, 4));
    EXPECT_EQ(track.ForkAirOf(2), 3);
    EXPECT_EQ(track.ForkAirOf(3), -1);
    EXPECT_EQ(track.ForkAirOf(5), -1) << "a lower choice whose upper one lies before it";
    EXPECT_EQ(track.StationOf(-1), -1);
    // The last box is 8. An index outside comes back as it is, and its type falls to Attack.
    EXPECT_EQ(track.StationOf(9), 9);
    EXPECT_EQ(track.BoxTypeAt(9), BoxType::Attack);
}

TEST(ItemBoxes, WithoutATypeTakeTurnsUntilTheFinish)
{
    const Segment pair = Segment::ItemBox(6, 0);
    const TrackProfile track =
        Course({pair, Segment::Flat(10), pair, Segment::Flat(10), pair, Segment::Flat(200), pair, Segment::Flat(100)});
    const auto A = BoxType::Attack;
    const auto D = BoxType::Defense;
    const auto M = BoxType::Mixed;
    // The turn changes with each pair, not each box. The fourth would be Defense, but with 100
    // left to the finish it is Mixed.
    EXPECT_THAT(Each(track, &TrackProfile::BoxTypeAt), ElementsAre(A, A, D, D, A, A, M, M));
}

TEST(ItemBoxes, KnowWhatLiesAhead)
{
    const Segment bar = Segment::LowObstacle(20, 1);
    const Segment flat = Segment::Flat(20);
    struct Case
    {
        std::vector<Segment> Ahead;
        BoxContext Context;
    };
    // One bar is None and two are Crush; a Descent of 8 is Crush and one of 5 isn't. The box
    // stands at 3: a gap that starts 113 past it is too far, while a CaveIn 119 past it still
    // gives Gate. Behind a SkiJump, though, the answer is Gap.
    const Case cases[] = {
        {{flat}, BoxContext::Flat},
        {{flat, bar}, BoxContext::None},
        {{flat, bar, bar}, BoxContext::Crush},
        {{flat, Segment::Descent(30, 8)}, BoxContext::Crush},
        {{flat, Segment::Descent(30, 5)}, BoxContext::Flat},
        {{flat, Segment::SwingSaw(14, 3)}, BoxContext::None},
        {{flat, Segment::BouncePad(10, 0)}, BoxContext::None},
        {{flat, Segment::Tunnel(14, 3)}, BoxContext::Bottleneck},
        {{flat, Segment::Bridge(14, 3)}, BoxContext::Bottleneck},
        {{flat, Segment::Gap(6)}, BoxContext::Gap},
        {{Segment::Flat(110), Segment::Gap(6)}, BoxContext::Flat},
        {{Segment::Gap(6), Segment::Flat(110), Segment::CaveIn(90, 4)}, BoxContext::Gate},
        {{flat, Segment::SkiJump(90, 4), Segment::CaveIn(90, 4)}, BoxContext::Gap},
    };
    for (const Case& c : cases)
    {
        std::vector<Segment> segments = {Segment::ItemBox(6, 0, BoxTags::Mixed)};
        segments.insert(segments.end(), c.Ahead.begin(), c.Ahead.end());
        // Without this the finish could be near enough to make the answer Final, as in the last
        // check.
        segments.push_back(Segment::Flat(300));
        // The difference of the pointers prints the index of the failing case.
        EXPECT_EQ(TrackProfile::Build(segments).BoxContextAt(0), c.Context) << &c - cases;
    }
    EXPECT_EQ(Course({Segment::ItemBox(6, 0), flat}).BoxContextAt(0), BoxContext::Final);
}

TEST(ItemBoxes, MoveOutFromUnderLowDecks)
{
    // In the street below a row of roofs. A roof 2.8 m up leaves room for the pair, one 2.2 m up doesn't.
    const TrackProfile roomy = Course({{Kind::Roofs, 96, 3}, Segment::Flat(20)});
    EXPECT_THAT(roomy.ItemBoxes(), ElementsAre(41.25f, 42.75f, 59.5f));
    const TrackProfile low = Course({{Kind::Roofs, 96, 4}, Segment::Flat(20)});
    // The pair moves but keeps 1.5 between its boxes, and the single box stays at 59.5.
    EXPECT_THAT(low.ItemBoxes(), ElementsAre(49.75f, 51.25f, 59.5f)) << "back into the gap before it";
}
}
}

/*
 * Builds whole courses from segments and asks them for ground, spans, things ahead and door exits.
 * Sample positions, sums of segment lengths and spans are compared with numbers worked out from
 * the order of the segments, so inserting or resizing one in a test moves the values behind it.
 * One test walks the entire piece catalogue and another reduces it to a single hash that is
 * compared with a pinned one. Refused input is checked by exception and message.
 */
#include <bit>
#include <cmath>
#include <limits>

#include <gmock/gmock.h>

#include "Base/Errors.h"
#include "Core/Levels/PieceLibrary.h"
#include "Core/Race/SimHash.h"
#include "Course.h"
#include "PinnedRace.h"

namespace Tornik::Core
{
namespace
{
using Segment = SegmentSpec;
using testing::ElementsAre;

TEST(TrackProfile, BuildsEveryPieceOfTheCatalogue)
{
    std::vector<bool> seen(TrackSegmentKindCount);
    for (const Piece& piece : PieceLibrary::All())
    {
        SCOPED_TRACE(piece.Name);
        // The pieces around it show that the piece joins on to others, and their 37.25 + 20 m are
        // the 57.25 in the length below.
        const TrackProfile track = Course({Segment::Flat(37.25f), piece.Spec(), Segment::Flat(20)});
        EXPECT_FLOAT_EQ(track.Length(), 57.25f + piece.Length);
        // The loop asserts instead of expecting, as one broken piece would otherwise fail at
        // hundreds of samples. The first bad one ends the test.
        for (float x = 0; x <= track.Length(); x += TrackProfile::SampleStep)
            ASSERT_TRUE(std::isfinite(track.HeightAt(x)) && std::isfinite(track.SlopeAt(x))) << x;
        seen[static_cast<std::size_t>(piece.Kind)] = true;
    }
    EXPECT_THAT(seen, testing::Each(true)) << "a segment kind without a piece";
}

// Devices that race each other build the course each for itself, and compare only what their runners did on it. So but
// for a new piece a change of this number is a change of every race: it must be meant, and every build and processor
// must give the same.
TEST(TrackProfile, IsTheSameToTheLastBitEverywhere)
{
    std::vector<Segment> segments;
    for (const Piece& piece : PieceLibrary::All())
        segments.push_back(piece.Spec());
    const TrackProfile track = TrackProfile::Build(segments);

    std::uint64_t hash = 0xCBF29CE484222325;
    // Mixes in the bits of the value, not the number, so 0 and -0 differ. As each step builds on
    // the last, the order of the loops below is part of the pinned result.
    const auto add = [&hash](float value) { hash = (hash ^ std::bit_cast<std::uint32_t>(value)) * 0x100000001B3; };
    for (float x = 0; x <= track.Length(); x += TrackProfile::SampleStep)
    {
        add(track.HeightAt(x));
        add(track.SlopeAt(x));
        add(track.GapEndAt(x));
    }
    for (const LedgeSpan& deck : track.Ledges())
        add(deck.Start + deck.End + deck.TopY);
    for (const float box : track.ItemBoxes())
        add(box);
    for (int tick = -100; tick < 1000; tick += 7)
    {
        for (const FerrySpan& ferry : track.Ferries())
            add(ferry.DeckStart(tick) + ferry.TopYAt(tick));
        for (const HazardSpan& hazard : track.Hazards())
            add(hazard.CenterOffset(tick) + hazard.XOffset(tick));
    }
    EXPECT_EQ(SimHash::Hex(hash), Tests::PinnedRace::Course) << Tests::PinnedRace::IfMeant;
}

TEST(TrackProfile, GroundRunsSmoothlyThroughItsSegments)
{
    const TrackProfile ramp = Course({Segment::Flat(10), Segment::Ramp(10, 2), Segment::Flat(10)});
    // Compares neighbouring samples, so that the curve neither dips before the ramp nor swings
    // above its 2 m.
    for (float x = 0.25f; x <= ramp.Length(); x += 0.25f)
    {
        EXPECT_GE(ramp.HeightAt(x), ramp.HeightAt(x - 0.25f)) << x;
        EXPECT_LE(ramp.HeightAt(x), 2) << x;
    }
    EXPECT_EQ(ramp.HeightAt(10), 0);
    EXPECT_EQ(ramp.HeightAt(20), 2);

    const TrackProfile hill = Course({Segment::HillSmall(20, 3)});
    EXPECT_EQ(hill.HeightAt(10), 3);
    EXPECT_EQ(hill.SlopeAt(10), 0);
    EXPECT_LT(hill.HeightAt(9.75f), 3);

    // A line of trams lies on whatever ground its neighbours make.
    const TrackProfile trams = Course({Segment::Flat(10), {Kind::TramLine, 30}, Segment::Ramp(10, 4)});
    // The tram line runs from 10 to 40 and the ramp begins only there, yet the ground at 30 has
    // already left 0: the line adds no height of its own, and the curve bends through it.
    EXPECT_GT(trams.HeightAt(30), 0);
    EXPECT_EQ(trams.HeightAt(50), 4);
}

TEST(TrackProfile, AnswersBeyondItsEndsAndBetweenItsSamples)
{
    const TrackProfile track = Course({Segment::Ramp(10.1f, 2)});
    // Samples lie 0.25 m apart from 0 to 10, which makes 41. The last 0.1 m gets none, so a
    // question from far beyond the end is answered with the height at 10.
    EXPECT_EQ(track.SampleCount(), 41);
    EXPECT_EQ(track.HeightAt(-5), 0);
    EXPECT_EQ(track.HeightAt(1e30f), track.HeightAt(10));
    // Heights are interpolated: 5.1 lies 0.1 / 0.25 = 0.4 of the way to the next sample.
    EXPECT_FLOAT_EQ(track.HeightAt(5.1f), track.HeightAt(5) + (track.HeightAt(5.25f) - track.HeightAt(5)) * 0.4f);
    // Slopes aren't interpolated, and they take the sample before, though 5.25 would be nearer.
    EXPECT_EQ(track.SlopeAt(5.2f), track.SlopeAt(5));
}

TEST(TrackProfile, GapsHaveGroundAtTheirEdges)
{
    const TrackProfile track = Course({Segment::Flat(10), Segment::Gap(4), Segment::Flat(10)});
    int open = 0;
    // The gap is open strictly between its edges, at 10.25 up to 13.75, which are 15 samples. The
    // edges must stay ground.
    for (float x = 0; x <= 24; x += 0.25f)
    {
        const bool inside = 10 < x && x < 14;
        EXPECT_EQ(track.HasGround(x), !inside) << x;
        EXPECT_EQ(track.GapEndAt(x), inside ? 14 : -1) << x;
        open += inside;
    }
    EXPECT_EQ(open, 15);
    EXPECT_TRUE(track.HasGround(10.2f)) << "still the sample before";
}

TEST(TrackProfile, RefusesWhatMakesNoCourse)
{
    constexpr float Infinity = std::numeric_limits<float>::infinity();
    struct Case
    {
        std::vector<Segment> Segments;
        std::string_view Message;
    };
    // A length that isn't a number fails every comparison, so the check has to ask for what is
    // valid and not for what is wrong. In the row of 16384 floats are about 0.002 apart, so adding
    // 0.0001 leaves the position where it was and two points of the ground would coincide.
    const Case cases[] = {
        {{}, "Parkur en az bir parca icermeli."},
        {{Segment::Flat(10), Segment::Ramp(5, 1), Segment::Gap(0)}, "Parca uzunlugu pozitif olmali: Gap"},
        {{Segment::Wall(-1, 1)}, "Parca uzunlugu pozitif olmali: Wall"},
        {{Segment::Ice(Infinity)}, "Parca uzunlugu pozitif olmali: Ice"},
        {{Segment::Ice(-std::nanf(""))}, "Parca uzunlugu pozitif olmali: Ice"},
        {{Segment::Flat(15'000), Segment::Flat(15'000)}, "Parkur cok uzun: 30000"},
        {{{Kind::TramLine, 60}, {Kind::TramLine, 60}}, "Parkurda zemin yok."},
        {{Segment::Flat(16'384), Segment::Flat(0.0001f)}, "Parkur noktalari ilerlemiyor: 16384"},
        {{{Kind::TramLine, 0.5f}, Segment::Flat(10)}, "Tramvay hatti cok kisa: 0.5"},
    };
    for (const Case& c : cases)
    {
        try
        {
            (void)TrackProfile::Build(c.Segments);
            ADD_FAILURE() << "built in place of: " << c.Message;
        }
        catch (const ArgumentError& error)
        {
            // The message is a string_view, so this compares the text and not two pointers.
            EXPECT_EQ(error.what(), c.Message);
        }
    }
    // The first number past the kinds and one before them, with a valid length so that only the
    // kind can be at fault.
    EXPECT_THROW((void)Course({{static_cast<Kind>(TrackSegmentKindCount), 10}}), ArgumentOutOfRangeError);
    EXPECT_THROW((void)Course({{static_cast<Kind>(-1), 10}}), ArgumentOutOfRangeError);
}

TEST(TrackProfile, HazardsStandInTheMiddleOfTheirSegment)
{
    struct Case
    {
        Segment Spec;
        HazardKind Kind;
        float LowY;
        float HighY;
        float Range;
        int PeriodTicks;
        int PhaseTicks;
    };
    // The second number of a segment is the upper height for most kinds, but for crab and
    // avalanche it is the range, and their two heights are equal. The phases belong to a hazard at
    // x = 105 and stay below their period.
    const Case cases[] = {
        {Segment::SwingSaw(10, 2.6f), HazardKind::Saw, 0.5f, 2.6f, 0, 120, 15},
        {Segment::Icicle(10, 3), HazardKind::Icicle, 0.7f, 3, 0, 180, 165},
        {Segment::Crab(10, 3), HazardKind::Crab, 0.42f, 0.42f, 3, 240, 75},
        {Segment::Boulder(10, 5), HazardKind::Boulder, 0.55f, 5, 0, 270, 15},
        {Segment::Avalanche(10, 4), HazardKind::Avalanche, 0.7f, 0.7f, 4, 360, 345},
        {Segment::Coconut(10, 4), HazardKind::Coconut, 0.3f, 4, 0, 210, 105},
        {Segment::Geyser(10, 3), HazardKind::Geyser, 0, 3, 0, 240, 15},
        {Segment::LavaBomb(10, 5), HazardKind::LavaBomb, 0.5f, 5, 0, 300, 45},
    };
    for (const Case& c : cases)
    {
        SCOPED_TRACE(NameOf(c.Spec.Kind));
        const HazardSpan hazard = Course({Segment::Flat(100), c.Spec}).Hazards().at(0);
        EXPECT_EQ(hazard.X, 105);
        EXPECT_EQ(hazard.Kind, c.Kind);
        EXPECT_EQ(hazard.LowY, c.LowY);
        EXPECT_EQ(hazard.HighY, c.HighY);
        EXPECT_EQ(hazard.Range, c.Range);
        EXPECT_EQ(hazard.PeriodTicks, c.PeriodTicks);
        EXPECT_EQ(hazard.PhaseTicks, c.PhaseTicks);
        EXPECT_FALSE(hazard.OnDeck());
    }
}

TEST(TrackProfile, PlainSegmentsBringTheirSpans)
{
    // The obstacle is 4 m shorter than its tunnel: 10 gives 6 and 7 gives 3. The wall lies from 17
    // to 33, so 25 is its middle.
    const TrackProfile passes = Course({Segment::Tunnel(10, 2), Segment::Tunnel(7, 6), Segment::Wall(16, 1.4f)});
    const auto& obstacles = passes.Obstacles();
    EXPECT_EQ(obstacles.at(0).End - obstacles.at(0).Start, 6);
    EXPECT_FLOAT_EQ(obstacles.at(0).Top, 5.2f);
    EXPECT_EQ(obstacles.at(1).End - obstacles.at(1).Start, 3);
    EXPECT_EQ(obstacles.at(1).Top, 6);
    EXPECT_EQ(obstacles.at(2).Bottom, 0);
    EXPECT_TRUE(passes.IsInsideTunnel(5));
    EXPECT_FALSE(passes.IsInsideTunnel(25)) << "a wall is no tunnel";

    const TrackProfile waves = Course({Segment::Flat(100), Segment::Wave(20), {Kind::Wave, 20, 1}});
    EXPECT_EQ(waves.Waves().at(0).PhaseTicks, 140);
    EXPECT_EQ(waves.Waves().at(0).WetTicks, 96);
    EXPECT_EQ(waves.Waves().at(1).PeriodTicks, 180) << "a storm";

    // Heights build on each other: the ramp ends at 3, so the bridge has 3 above and 3 - 4 = -1
    // below, and the ledge lies at 3 + 2 = 5. Its fork at 17 opens before the bridge, still on the
    // ramp.
    const TrackProfile levels = Course({Segment::Ramp(20, 3), Segment::LavaBridge(14, 4), Segment::Ledge(20, 2)});
    const BridgeSpan& bridge = levels.Bridges().at(0);
    EXPECT_EQ(bridge.UpperY, 3);
    EXPECT_EQ(bridge.LowerY, -1);
    EXPECT_EQ(bridge.RampStart, 28);
    EXPECT_TRUE(bridge.Lava);
    // The bridge covers 20 up to 34, the start included and the end not.
    EXPECT_EQ(levels.BridgeIndexAt(20), 0);
    EXPECT_EQ(levels.BridgeIndexAt(34), -1);
    EXPECT_EQ(levels.Ledges().at(0).TopY, 5);
    EXPECT_EQ(levels.Ledges().at(0).ForkStart, 17);

    // Up 2 and down 3 leave the ground at -1, where the ferry's deck lies too. The ferry's segment
    // from 20 to 38 is open, so the gap at 30 ends at 38.
    const TrackProfile steps = Course({{Kind::StairsUp, 10, 2}, {Kind::StairsDown, 10, 3}, {Kind::Ferry, 18}});
    EXPECT_FALSE(steps.Stairs().at(0).Down());
    EXPECT_TRUE(steps.Stairs().at(1).Down());
    EXPECT_EQ(steps.HeightAt(20), -1);
    EXPECT_EQ(steps.Ferries().at(0).TopY, -1);
    EXPECT_EQ(steps.GapEndAt(30), 38);
}

TEST(TrackProfile, TramsFollowEachOtherAboutEightyTicksApart)
{
    const TrackProfile street = Course({{Kind::Tram, 60}});
    const auto& trams = street.Ferries();
    ASSERT_EQ(trams.size(), 3u);
    // The three trams share one period: 253 / 3 is cut to 84 and 506 / 3 to 168, which is a few
    // ticks more than eighty apart.
    EXPECT_EQ(trams[0].PeriodTicks, 253);
    EXPECT_EQ(trams[1].PhaseTicks, 84);
    EXPECT_EQ(trams[2].PhaseTicks, 168);
    EXPECT_TRUE(trams[0].Chase && trams[0].Tram);
    EXPECT_EQ(Course({{Kind::Tram, 9}}).Ferries().size(), 1u) << "one at least";
}

TEST(TrackProfile, LooksAheadToTheFirstThingNotPassed)
{
    // The walls stand in the middle of their segments, near 10 and 60, the saw at 80 and the pad
    // at 95. The second number of the questions below is how far to look ahead.
    const TrackProfile track = Course({Segment::Wall(20, 1), Segment::Flat(30), Segment::Wall(20, 1),
                                       Segment::SwingSaw(20, 3), Segment::BouncePad(10, 0), Segment::Wave(20)});
    const auto startOf = [](const auto* span) { return span ? span->Start : -1; };
    EXPECT_FLOAT_EQ(startOf(track.TryGetNextObstacle(0, 10)), 9.6f);
    EXPECT_FLOAT_EQ(startOf(track.TryGetNextObstacle(10.3f, 0)), 9.6f) << "standing in it";
    EXPECT_EQ(track.TryGetNextObstacle(10.5f, 20), nullptr) << "too far, and nothing behind it counts";
    EXPECT_EQ(track.TryGetNextObstacle(61, 100), nullptr);
    EXPECT_NE(track.TryGetNextHazard(80.4f, 0), nullptr) << "its centre is passed, its edge isn't";
    EXPECT_EQ(track.TryGetNextHazard(80.5f, 100), nullptr);
    // The wave begins exactly 11 m ahead, so the limit itself still counts.
    EXPECT_EQ(startOf(track.TryGetNextWave(90, 11)), 101);
    EXPECT_EQ(track.TryGetPadAt(93.5f), 95);
    EXPECT_EQ(track.TryGetPadAt(93.4f), std::nullopt);
}

TEST(TrackProfile, KnowsWhatRunsBelowADeck)
{
    const TrackProfile track = Course({{Kind::BoardwalkCard, 60, 2}, Segment::Ash(20), {Kind::DrawbridgeCard, 60, 3}});
    EXPECT_TRUE(track.IsLowerPathAshAt(20));
    EXPECT_TRUE(track.IsAshAt(70));
    EXPECT_FALSE(track.IsLowerPathAshAt(70));
    EXPECT_TRUE(track.IsLowerPathCrowdAt(20));
    EXPECT_TRUE(track.IsLowerPathCrowdAt(100)) << "under the drawbridge";

    // The boardwalk brings no platform, so the first one is the drawbridge, which ends at 118.4.
    // That point still belongs to the bridge, and the gap begins behind it.
    const float bridgeEnd = track.Ferries().at(0).End;
    EXPECT_FLOAT_EQ(bridgeEnd, 124 - 16.8f / 3);
    EXPECT_FALSE(track.InDrawExitGap(bridgeEnd));
    EXPECT_TRUE(track.InDrawExitGap(bridgeEnd + 0.1f));
}

TEST(TrackProfile, DoorsLetOutWhereItIsSafe)
{
    const TrackProfile track = Course({Segment::Flat(40), Segment::Wall(20, 1), Segment::Flat(40), Segment::Gap(40)});
    // Gives the place of the exit, or -1 for none. The -1 passed on is the layer of the ground;
    // decks count from 0.
    const auto exit = [&](float entry, float distance = TrackProfile::DoorDistance)
    {
        const auto found = track.TryDoorExit(entry, -1, distance);
        return found ? found->X : -1;
    };
    // On free ground the exit lies 20 m on. From 30 that would be 50, inside the wall, and from 85
    // it would be 105, over the gap, so the search has to move it on or back.
    EXPECT_EQ(exit(10), 30);
    EXPECT_FLOAT_EQ(exit(30), 52.5f) << "on, past the wall";
    EXPECT_EQ(exit(85), 97) << "back, before the gap";
    EXPECT_EQ(exit(99), -1);
    EXPECT_FALSE(track.IsSafeSpot(0.5f, -1)) << "too close to the start";

    const TrackProfile finish = Course({Segment::Flat(100)});
    EXPECT_EQ(finish.TryDoorExit(85, -1)->X, 96) << "before the finish";
    EXPECT_FALSE(finish.TryDoorExit(95.5f, -1)) << "it would lead into itself";

    const TrackProfile deck = Course({{Kind::MistCard, 80, 3}, Segment::Flat(40)});
    // Whoever enters on a deck stays on it as long as it goes on; past its end the exit falls to
    // the ground.
    EXPECT_EQ(deck.TryDoorExit(30, 0)->Layer, 0);
    EXPECT_EQ(deck.TryDoorExit(60, 0)->Layer, -1) << "the deck has ended";

    const TrackProfile cave = Course({Segment::Flat(40), Segment::CaveIn(90, 3.8f)});
    EXPECT_FALSE(cave.IsSafeSpot(cave.Ledges().at(0).Start + 2, -1)) << "between the gate and the rock";
    const TrackProfile pools = Course({{Kind::RockPoolCard, 90, 2.4f}});
    EXPECT_FALSE(pools.IsSafeSpot(pools.Ledges().at(0).Gap0Start + 1, 0)) << "in a hole of the deck";
}
}
}

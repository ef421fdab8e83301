/*
 * Checks the rules for where item boxes may stand on a track: how boxes form stations, what spoils
 * a single place, and what is wrong with a whole layout. Each test builds a small track from
 * segments, so positions follow from adding up lengths; a box is 8 m long and its centre lies 4 m
 * in. The issues come back as Turkish texts with the numbers in them, and most are compared
 * literally, so new wording or rounding breaks these tests.
 */
#include <gmock/gmock.h>

#include "Core/Levels/BoxLayoutGrammar.h"
#include "Core/Track/BoxTags.h"

using namespace Tornik::Core;
using namespace Tornik::Core::BoxLayoutGrammar;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;
using Segments = std::vector<SegmentSpec>;

namespace
{
SegmentSpec Flat(float length)
{
    return SegmentSpec::Flat(length);
}
SegmentSpec Box(std::uint8_t tag = BoxTags::Attack)
{
    return SegmentSpec::ItemBox(8, 0, tag);
}
SegmentSpec Bar()
{
    return SegmentSpec::LowObstacle(0.6f, 1);
} // from end to end
TrackProfile Track(const Segments& segments)
{
    return TrackProfile::Build(segments);
}
}

TEST(BoxLayoutGrammar, GroupsBoxesIntoStations)
{
    // 8 m from centre to centre join, 9 m don't.
    EXPECT_EQ(Spots(Track({Flat(20), Box(), Box(), Flat(60)})).size(), 1u);
    EXPECT_EQ(Spots(Track({Flat(20), Box(), Flat(1), Box(), Flat(60)})).size(), 2u);
    EXPECT_THAT(Spots(Track({Flat(20)})), IsEmpty());

    // Takes the first station, so the segments passed in must hold at least one.
    const auto kind = [](const Segments& segments) { return Spots(Track(segments)).front(); };
    const Spot fork = kind({Flat(20), Box(BoxTags::Fork), Flat(40)});
    EXPECT_EQ(fork.Kind, StationKind::Cross);
    EXPECT_EQ(fork.Count, 2);
    // The box runs from 20 to 28 m. X lies 1.25 m before its centre.
    EXPECT_EQ(fork.X, 22.75f);
    EXPECT_EQ(fork.Center, 24);
    EXPECT_EQ(fork.Type(), "catal");
    EXPECT_EQ(kind({Flat(20), Box(BoxTags::ForkReversed), Flat(40)}).Type(), "catal-ters");
    // Segment and tag decide together: the fork tag makes a Cross on a box but a Bar on a low
    // obstacle.
    EXPECT_EQ(kind({Flat(20), SegmentSpec(TrackSegmentKind::LowObstacle, 20, 1, BoxTags::Fork), Flat(9)}).Kind,
              StationKind::Bar);
    EXPECT_EQ(kind({Flat(20), Box(BoxTags::Mixed), Flat(40)}).Kind, StationKind::Final);
    EXPECT_EQ(kind({Flat(20), SegmentSpec(TrackSegmentKind::Gap, 9, 0, BoxTags::Attack), Flat(40)}).Kind,
              StationKind::Risky);
    EXPECT_EQ(kind({Flat(20), SegmentSpec::BouncePad(16, 2.8f), Flat(40)}).Kind, StationKind::Pad);
    EXPECT_EQ(kind({Flat(20), Box(), Flat(40)}).Kind, StationKind::Single);
}

TEST(BoxLayoutGrammar, FindsTechnicalSections)
{
    const auto sections = [](float apart) {
        return TechnicalSections(Track({Flat(50), Bar(), Flat(apart), Bar(), Flat(50)}));
    };
    // Bars 25 m apart make one section, 31 m apart none.
    ASSERT_EQ(sections(25).size(), 1u);
    EXPECT_THAT(sections(31), IsEmpty());
    const auto section = sections(25);
    // The start itself is still outside.
    EXPECT_FALSE(InTechnical(section, section[0].Start));
    EXPECT_TRUE(InTechnical(section, 60));
}

TEST(BoxLayoutGrammar, SaysWhatIsWrongWithAPlace)
{
    struct Case
    {
        // Their lengths add up to x, so the place tested is the seam between Before and After.
        Segments Before; // up to x
        Segments After;
        std::string_view Choice;
        std::string_view Art;
        float Penalty;
    };
    const SegmentSpec gap = SegmentSpec::Gap(6);
    // The penalties add up: 150 for a choice issue, 1500 for a pad, and for an obstacle or hazard
    // nearer than 13 m 3000 + 150 plus half of what is missing. With the bar 7.5 m away that half
    // is (13 - 7.5) / 2 = 2.75. The saw shows that hazards behind the place count as well.
    const Case cases[] = {
        {{Flat(50)}, {Flat(50)}, "", "", 0},
        {{Flat(50), SegmentSpec::Ramp(10, 3), Flat(3)}, {Flat(50)}, "egim", "", 150},
        {{Flat(50), SegmentSpec::Ramp(10, 3), Flat(8)}, {Flat(50)}, "", "", 0},
        {{Flat(50)}, {Flat(7.5f), Bar(), Flat(50)}, "yayda engel", "engel 13 m", 150 + 3000 + 150 + 2.75f},
        {{Flat(50)}, {Flat(9), Bar(), Flat(50)}, "", "engel 13 m", 3000 + 150 + 2},
        {{Flat(50), gap, Flat(15)}, {Flat(50)}, "inis", "", 150},
        {{Flat(50), gap, Flat(21)}, {Flat(50)}, "", "", 0},
        {{Flat(50), SegmentSpec(TrackSegmentKind::StairsDown, 10, 3, 0), Flat(10)},
         {Flat(50)},
         "merdiven cikisi",
         "",
         150},
        {{Flat(50), SegmentSpec::Tunnel(10, 3), Flat(13)}, {Flat(50)}, "tunel cikisi", "", 150},
        {{Flat(50), SegmentSpec::BouncePad(10, 0), Flat(10)}, {Flat(50)}, "", "yastik", 1500},
        {{Flat(50), SegmentSpec::SwingSaw(10, 2), Flat(5)},
         {Flat(50)},
         "",
         "tehlike 13 m",
         3000 + 150 + (13 - 9.55f) / 2},
    };
    for (const Case& c : cases)
    {
        float x = 0;
        for (const SegmentSpec& segment : c.Before)
            x += segment.Length;
        Segments all = c.Before;
        all.insert(all.end(), c.After.begin(), c.After.end());
        const TrackProfile track = Track(all);
        // The loop variable is a reference into the array, so the difference of pointers is the
        // index.
        SCOPED_TRACE(testing::Message() << "case " << &c - cases);
        EXPECT_EQ(ChoiceIssue(track, x), c.Choice);
        EXPECT_EQ(ArtIssue(track, x), c.Art);
        EXPECT_EQ(ClearApproach(track, x), c.Choice.empty() && c.Art.empty());
        EXPECT_NEAR(Penalty(track, x, TechnicalSections(track)), c.Penalty, 0.001);
    }
    const TrackProfile hole = Track({Flat(50), gap, Flat(50)});
    // 53 m is the middle of the gap, which runs from 50 to 56. The value dwarfs the others here,
    // so no mix of issues makes a hole look better than ground.
    EXPECT_EQ(Penalty(hole, 53, {}), 1'000'000);
}

TEST(BoxLayoutGrammar, ChecksTheWholeLayout)
{
    EXPECT_THAT(Check(Track({Flat(100)})), ElementsAre("kutu yok"));

    // Everything in order: attack and defense in turn, a fork and a mixed box at the end.
    const Segments good = {Flat(16), Box(BoxTags::Defense), Flat(52), Box(BoxTags::Attack),
                           Flat(52), Box(BoxTags::Fork),    Flat(32), Box(BoxTags::Mixed),
                           Flat(65)};
    EXPECT_THAT(Check(Track(good)), IsEmpty());

    // Swaps one segment of the good layout. Another length shifts what follows: with 80 m at index
    // 2 the second box moves from 80 to 108.
    const auto with = [&](std::size_t index, SegmentSpec segment)
    {
        Segments changed = good;
        changed[index] = segment;
        return Check(Track(changed));
    };
    // ElementsAre wants this as the only issue; the Contains checks further down put up with
    // others that the same change brings.
    EXPECT_THAT(with(0, Flat(30)), ElementsAre("ilk kutu 34 m (≤ 25)"));
    EXPECT_THAT(with(2, Flat(80)), ElementsAre("kuru bolge 20–108 m (88 m)"));
    EXPECT_THAT(with(2, Flat(20)), ElementsAre("yakin durak 20–48 m (28.0 m < 40)"));
    EXPECT_THAT(with(7, Box(BoxTags::Attack)), Contains("son durak karisik degil (saldiri)"));
    EXPECT_THAT(with(5, Box(BoxTags::Attack)), Contains("son 150 m'de catal yok"));
    EXPECT_THAT(with(3, Box(BoxTags::Auto)), Contains("yazilmamis kutu 79 m"));
    EXPECT_THAT(with(8, Flat(80)), Contains("son kutudan bitise 84 m"));
    // The stairs are as long as the ground they replace, so the fork stays put. Its X is 140 -
    // 1.25 = 138.75, written as 139.
    EXPECT_THAT(with(4, SegmentSpec(TrackSegmentKind::StairsDown, 52, 3, 0)),
                Contains("secim 139 m (merdiven cikisi)"));
    EXPECT_THAT(with(3, SegmentSpec(TrackSegmentKind::LowObstacle, 20, 1, BoxTags::Fork)),
                Contains("bar catali 1 (≤ 0)"));
}

TEST(BoxLayoutGrammar, ChecksTheFinalStretch)
{
    const auto stations = [](int count)
    {
        // The long run-up puts the stations, at 1504, 1546 and 1588 m, into the final stretch.
        Segments segments = {Flat(1500)};
        for (int i = 0; i < count; ++i)
            segments.insert(segments.end(), {Box(BoxTags::Attack), Flat(34)});
        return Check(Track(segments));
    };
    EXPECT_THAT(stations(2), Contains("son duzlukteki iki durak ayni tur"));
    EXPECT_THAT(stations(3), Contains("son duzlukte 3 durak (≤ 2)"));
}

TEST(BoxLayoutGrammar, ChecksTheRhythmOfTypes)
{
    const auto row = [](std::initializer_list<std::uint8_t> tags)
    {
        Segments segments = {Flat(16)};
        // Stations 50 m apart: 20, 70, 120 and so on. The third attack in D, A, A, A therefore
        // stands at 170.
        for (const std::uint8_t tag : tags)
            segments.insert(segments.end(), {Box(tag), Flat(42)});
        segments.push_back(Flat(400)); // far from the final stretch
        return Check(Track(segments));
    };
    constexpr auto A = BoxTags::Attack;
    constexpr auto D = BoxTags::Defense;
    EXPECT_THAT(row({A, A, D, D, A}), Not(Contains(StartsWith("ust uste"))));
    EXPECT_THAT(row({D, A, A, A, D}), Contains("ust uste 3 saldiri (170 m)"));
    // A fork between two pairs ends the run, so four attacks don't count as one.
    EXPECT_THAT(row({A, A, BoxTags::Fork, A, A}), Not(Contains(StartsWith("ust uste"))));
    // The mixed box at 170 m also serves as attack, which keeps that gap short.
    EXPECT_THAT(row({A, D, D, BoxTags::Mixed, D, D}), Not(Contains(HasSubstr("arasi"))));
    EXPECT_THAT(row({A, D, D, D, D, A}), Contains("saldiri arasi 20–270 m"));

    const std::vector<Spot> spots = {
        {.X = 100, .Attack = true}, {.X = 300, .Attack = true}, {.X = 900, .Attack = true}};
    const auto gaps = TypeGaps(spots, 1000);
    ASSERT_EQ(gaps.size(), 1u); // the last station stands in the final stretch, and defense never came
    EXPECT_TRUE(gaps[0].IsAttack);
    EXPECT_EQ(gaps[0].From, 100);
    EXPECT_EQ(FinalStart(2000), 1850);
}

TEST(BoxLayoutGrammar, FindsFeasts)
{
    // Stations up to 56 m apart belong together: 100, 156 and 200 make one feast, and the 57 m to
    // 257 start another. The one at 20 stands alone and is none.
    const std::vector<Spot> spots = {{.X = 20}, {.X = 100}, {.X = 156}, {.X = 200}, {.X = 257}, {.X = 300}};
    const auto feasts = FeastRuns(spots);
    ASSERT_EQ(feasts.size(), 2u);
    EXPECT_TRUE(feasts[0].X == 100 && feasts[0].Count == 3);
    EXPECT_TRUE(feasts[1].X == 257 && feasts[1].Count == 2);
}

TEST(BoxLayoutGrammar, FindsBoxesThatTouchOrHang)
{
    EXPECT_THAT(PlacementIssues(Track({Flat(20), Box(), Flat(20)})), IsEmpty());
    // Two boxes of 1.4 m end to end have their centres at 20.7 and 22.1 m, the numbers in the
    // text.
    EXPECT_THAT(PlacementIssues(Track({Flat(20), SegmentSpec::ItemBox(1.4f, 0, BoxTags::Attack),
                                       SegmentSpec::ItemBox(1.4f, 0, BoxTags::Attack), Flat(20)})),
                ElementsAre("20.7 m: ust uste kutu (22.1 m)"));
    // A box right under a plain ledge.
    EXPECT_THAT(PlacementIssues(Track({Flat(20), SegmentSpec::Ledge(0.1f, 2), Flat(20)})), IsEmpty());
}

/*
 * Builds small courses from set pieces and compares what they bring, such as decks, platforms,
 * boxes and timings, with fixed numbers. One table drives the size checks: Placed sets a card
 * between flat stretches to look at its contents, while ErrorOf builds it alone and turns a
 * refusal into text. The later tests each pin a trait of particular cards, and as each builds its
 * own courses, no state passes between them.
 */
#include <gmock/gmock.h>

#include "Base/Errors.h"
#include "Course.h"

namespace Tornik::Core
{
namespace
{
using testing::ElementsAre;
using testing::FloatEq;
using testing::HasSubstr;

// A set piece at x = 100, y = 0, with level ground around it.
TrackProfile Placed(const SegmentSpec& card)
{
    // The flat 300 m behind the card keep its final height, so the height at the very end of the
    // course is the height the card leaves.
    return Course({SegmentSpec::Flat(100), card, SegmentSpec::Flat(300)});
}

// Gives the message of a refused card, or an empty string if it was built, so both outcomes
// compare as text. An exception other than ArgumentError passes through and fails the calling
// test.
std::string ErrorOf(const SegmentSpec& card)
{
    try
    {
        (void)Course({card});
        return "";
    }
    catch (const ArgumentError& error)
    {
        return error.what();
    }
}

// Counts and end height default to zero, so the donkey path's row can stop after its message and
// still demand that the card ends level and brings no decks, platforms or boxes.
struct CardCase
{
    SegmentSpec Shortest;
    // Half a metre or a metre below the shortest length, so that the two bracket the limit: Ridge
    // is built at 55.5 and refused at 55.
    float TooShort;
    std::string_view Message;
    float EndY = 0;
    std::size_t Decks = 0;
    std::size_t Platforms = 0;
    std::size_t Boxes = 0;
};

// Every set piece in the shortest segment that holds it: what it brings, the height it leaves the course at, and that a
// shorter segment is refused.
const CardCase Cards[] = {
    {{Kind::Ridge, 55.5f, 3}, 55, "Sirt karti cok kisa: 55", 0, 1, 0, 3},
    {{Kind::CaveIn, 48.5f, 3.1f}, 48, "Gocuk karti cok kisa: 48", 0, 1, 0, 1},
    {{Kind::SkiJump, 74, 2}, 73.5f, "Atlayis karti cok kisa: 73.5", -8.2f, 1, 0, 1},
    {{Kind::Roofs, 73, 3}, 72.5f, "Damlar karti cok kisa: 72.5", 0, 3, 0, 3},
    {{Kind::Kamondo, 51, 0}, 50, "Kamondo karti cok kisa: 50", 3.6f, 3, 0, 0},
    {{Kind::GalataBridge, 62, 3}, 61, "Galata karti cok kisa: 61", 0, 1, 0, 3},
    {{Kind::Pasaj, 52, 2.5f}, 51, "Pasaj karti cok kisa: 51", -2.5f, 1, 2, 2},
    {{Kind::TramRide, 19, 0}, 18.5f, "Tramvay karti cok kisa: 18.5", 0, 0, 1, 2},
    {{Kind::FerryLine, 38, 2, 2}, 37.5f, "Vapur hatti karti cok kisa: 37.5", -2, 1, 1, 2},
    {{Kind::CableRoute, 34.5f, 2}, 34, "Halat karti cok kisa: 34", 0, 1, 0, 3},
    {{Kind::SnowTunnel, 48.5f, 2}, 48, "Kar tuneli karti cok kisa: 48", 0, 1, 0, 2},
    {{Kind::CrackLake, 85, 2}, 84.5f, "Catlak gol karti cok kisa: 84.5", 0, 1, 0, 2},
    {{Kind::ChairLift, 42.5f, 5}, 42, "Teleferik karti cok kisa: 42", 5, 0, 6, 2},
    {{Kind::AvalancheBridge, 50.5f, 1.5f}, 50, "Cig koprusu karti cok kisa: 50", 1.5f, 1, 0, 2},
    {{Kind::PierCard, 81.5f, 2}, 81, "Tas iskele karti cok kisa: 81", 0, 1, 0, 3},
    {{Kind::RockPoolCard, 80.5f, 2}, 80, "Kaya havuzlari karti cok kisa: 80", 0, 1, 0, 3},
    {{Kind::BoatCard, 86, 3}, 85.5f, "Tekneler karti: tekne araligi 5.4", 0, 1, 3, 2},
    {{Kind::SurfCard, 70.5f, 2}, 70, "Sorf dalgasi karti cok kisa: 70", 0, 0, 3, 2},
    {{Kind::DrawbridgeCard, 52, 2.9f}, 51.5f, "Asma kopru karti cok kisa: 51.5", 0, 0, 1, 1},
    {{Kind::DonkeyPathCard, 14, 0}, 13.5f, "Esek yolu karti cok kisa: 13.5"},
    {{Kind::GeyserFieldCard, 68.5f, 2}, 68, "Gayzer tarlasi karti cok kisa: 68", 0, 1, 0, 2},
    {{Kind::LavaRiverCard, 49, 2}, 48.5f, "Lav nehri karti cok kisa: 48.5", 0, 1, 6, 2},
    {{Kind::LavaFallCard, 62.5f, 2}, 62, "Lav selalesi karti cok kisa: 62", 0, 1, 0, 3},
    {{Kind::ThermalCard, 70, 2}, 69.5f, "Isi bacasi karti cok kisa: 69.5", 0, 1, 0, 3},
    {{Kind::StreamCrossing, 75.5f, 2}, 75, "Lutschine karti cok kisa: 75", 0, 1, 0, 3},
    {{Kind::RackRailway, 70, 6}, 69.5f, "Disli tren karti cok kisa: 69.5", 6, 0, 3, 2},
    {{Kind::BoardwalkCard, 50, 2}, 49.5f, "Tahta yol karti cok kisa: 49.5", 0, 1, 0, 3},
    {{Kind::RiftCard, 59, 2}, 58.5f, "Fay yarigi karti cok kisa: 58.5", 0, 1, 0, 3},
    {{Kind::ScreeCard, 43, 8}, 42.5f, "Riyolit kaydiragi karti cok kisa: 42.5", -8, 0, 0, 2},
    {{Kind::CurtainCard, 55, 2}, 54.5f, "Perde arkasi karti cok kisa: 54.5", 0, 1, 0, 2},
    {{Kind::SignalBeachCard, 40, 1.6f}, 39.5f, "Isikli tabela karti cok kisa: 39.5", 0, 1, 0, 2},
    {{Kind::MistCard, 42.5f, 3}, 42, "Sis sutunu karti cok kisa: 42", 0, 1, 0, 3},
    {{Kind::IceFallCard, 47.5f, 4}, 47, "Buz selalesi karti cok kisa: 47", 4, 4, 0, 2},
    {{Kind::ConvoyCard, 56.5f, 3}, 56, "Konvoy karti cok kisa: 56", 0, 1, 0, 2},
};

TEST(RouteCards, FillTheShortestSegmentThatHoldsThem)
{
    for (const CardCase& card : Cards)
    {
        SCOPED_TRACE(NameOf(card.Shortest.Kind));
        const TrackProfile track = Placed(card.Shortest);
        EXPECT_FLOAT_EQ(track.HeightAt(track.Length()), card.EndY);
        EXPECT_EQ(track.Ledges().size(), card.Decks);
        EXPECT_EQ(track.Ferries().size(), card.Platforms);
        EXPECT_EQ(track.ItemBoxes().size(), card.Boxes);

        // Only the length changes, so neither kind nor height can cause the refusal. The boats'
        // message names a figure of 5.4 in place of the length, so that number changes with their
        // layout.
        SegmentSpec shorter = card.Shortest;
        shorter.Length = card.TooShort;
        EXPECT_THAT(ErrorOf(shorter), HasSubstr(card.Message));
    }
}

TEST(RouteCards, RefuseHeightsThatMakeThemImpassable)
{
    // The lengths here lie above the shortest ones of the table, 90 against 48.5 for the cave-in,
    // so that the height is refused and not the length.
    EXPECT_EQ(ErrorOf({Kind::CaveIn, 90, 3}), "Gocuk dagi tunel tavanina gore alcak: 3");
    EXPECT_EQ(ErrorOf({Kind::DrawbridgeCard, 60, 2.8f}), "Asma kopru hendegi cikis boslugu icin cok sig: 2.8");
    EXPECT_EQ(ErrorOf({Kind::SignalBeachCard, 64, 1.5f}), "Isikli tabela: dalga basamaklara ulasmamali (H 1.5)");
    EXPECT_THAT(ErrorOf({Kind::IceFallCard, 60, 4.01f}), HasSubstr(" m (en cok 1)"));
    EXPECT_EQ(ErrorOf({Kind::IceFallCard, 60, 4.004f}), "");
    // A boat card can be too long as well: at height 3 it is built at 85.6 and 88.6 but refused at
    // 88.7.
    EXPECT_EQ(ErrorOf({Kind::BoatCard, 85.6f, 3}), "");
    EXPECT_EQ(ErrorOf({Kind::BoatCard, 88.6f, 3}), "");
    EXPECT_THAT(ErrorOf({Kind::BoatCard, 88.7f, 3}), HasSubstr("(kart boyu 88.7)"));
}

TEST(RouteCards, RidgeRunsOverItsValley)
{
    const TrackProfile track = Placed({Kind::Ridge, 60, 3});
    EXPECT_FLOAT_EQ(track.HeightAt(110), 0);
    EXPECT_FLOAT_EQ(track.HeightAt(132), -3);
    EXPECT_FLOAT_EQ(track.HeightAt(143), -3);
    EXPECT_FLOAT_EQ(track.HeightAt(152), 0);
    const LedgeSpan& ridge = track.Ledges().at(0);
    EXPECT_EQ(ridge.Start, 110);
    EXPECT_EQ(ridge.End, 154);
    EXPECT_FLOAT_EQ(ridge.TopY, 2.2f);
    EXPECT_EQ(ridge.ForkStart, 88);
    EXPECT_EQ(ridge.OtherY, -3);
    EXPECT_THAT(track.ItemBoxes(), ElementsAre(136.75f, 138.25f, 143.5f));
    // Box heights count from the ground below: 5.2 above the valley floor at -3 is 2.2, the top of
    // the deck.
    EXPECT_THAT(track.ItemBoxHeights(), ElementsAre(0, 0, FloatEq(5.2f)));
    EXPECT_TRUE(track.IsDefensiveBox(2));
    EXPECT_EQ(track.BoxTypeAt(0), BoxType::Defense);
    EXPECT_EQ(track.BoxTypeAt(2), BoxType::Attack) << "the authors' choice goes before the mark";
}

TEST(RouteCards, SkiJumpOffersItsHighBoxOnlyWhereAskedFor)
{
    EXPECT_THAT(Course({{Kind::SkiJump, 80, 2}}).ItemBoxes(), ElementsAre(48.5f));
    EXPECT_THAT(Course({{Kind::SkiJump, 80, 2, BoxTags::Attack}}).ItemBoxes(), ElementsAre(38, 48.5f));
}

TEST(RouteCards, CavesNumberTheirGates)
{
    // Gates are numbered from 0 along the whole course, not anew for each card.
    const TrackProfile track = Course({{Kind::CaveIn, 90, 4}, {Kind::CaveIn, 90, 4}});
    EXPECT_EQ(track.GateCount(), 2);
    EXPECT_EQ(track.Ledges().at(0).Gate, 0);
    EXPECT_EQ(track.Ledges().at(1).Gate, 1);
}

TEST(RouteCards, RoofsFollowTheirNumber)
{
    // This card reads its height as the number of roofs, so 3 gives three decks.
    const TrackProfile track = Course({{Kind::Roofs, 80, 3}});
    std::vector<float> rises;
    for (const LedgeSpan& roof : track.Ledges())
        rises.push_back(roof.TopY);
    EXPECT_THAT(rises, ElementsAre(2.4f, 2.8f, 2.2f));
    EXPECT_FLOAT_EQ(track.Obstacles().at(0).Start, 39.2f);
    EXPECT_FLOAT_EQ(track.Obstacles().at(1).Start, 59.2f);
    EXPECT_THAT(track.ItemBoxes(), ElementsAre(41.25f, 42.75f, 59.5f));

    // Fractions are cut off and two roofs are the least: 2.9 gives two, and so do 0 and -1.
    for (const float fewer : {2.9f, 0.0f, -1.0f})
        EXPECT_EQ(Course({{Kind::Roofs, 80, fewer}}).Ledges().size(), 2u);
    // 1e30 is far beyond an int, where a plain cast has no defined result, yet the card must end
    // in the ordinary refusal of its length.
    EXPECT_EQ(ErrorOf({Kind::Roofs, 80, 1e30f}), "Damlar karti cok kisa: 80");
}

TEST(RouteCards, NeighbouringViaductsAreOne)
{
    // With 10 m of flat ground between viaduct and wind there is one span, with 10.5 m between two
    // viaducts there are two, so the limit for joining lies between.
    const SegmentSpec viaduct{Kind::Viaduct, 20};
    EXPECT_EQ(Course({viaduct, SegmentSpec::Flat(10), {Kind::Wind, 20}}).Viaducts().size(), 1u);
    EXPECT_EQ(Course({viaduct, SegmentSpec::Flat(10.5f), viaduct}).Viaducts().size(), 2u);
}

// Takes a list of any spans that have PhaseTicks and keeps their order. The result is a copy, so
// the list may belong to a temporary course that ends with the caller's statement.
std::vector<int> PhasesOf(const auto& spans)
{
    std::vector<int> phases;
    for (const auto& span : spans)
        phases.push_back(span.PhaseTicks);
    return phases;
}

TEST(RouteCards, SpreadWhatMovesOverItsCycle)
{
    EXPECT_THAT(PhasesOf(Course({{Kind::BoardwalkCard, 60, 2}}).Hazards()), ElementsAre(0, 120, 60));
    EXPECT_THAT(PhasesOf(Course({{Kind::BoatCard, 88, 3}}).Ferries()), ElementsAre(0, 60, 120));
    EXPECT_THAT(PhasesOf(Course({{Kind::SurfCard, 90, 2}}).Ferries()), ElementsAre(0, 80, 160));
    EXPECT_THAT(PhasesOf(Course({{Kind::ConvoyCard, 80, 3}}).CrossWinds()), ElementsAre(22, 97));
    EXPECT_THAT(PhasesOf(Course({{Kind::IceFallCard, 60, 4}}).Hazards()), ElementsAre(0, 125));
    // The place of the card shifts its phases: 2 m of ground before it add 14 ticks to both drips,
    // and the 125 between them stay.
    EXPECT_THAT(PhasesOf(Course({SegmentSpec::Flat(2), {Kind::IceFallCard, 60, 4}}).Hazards()), ElementsAre(14, 139));

    const TrackProfile rack = Course({{Kind::RackRailway, 80, 6}});
    // The phases multiply before they divide: a period of 596 gives 198 and 1192 / 3 = 397, where
    // twice 198 would be 396.
    const int period = FerrySpan::RackPeriod(52);
    EXPECT_THAT(PhasesOf(rack.Ferries()), ElementsAre(0, period / 3, 2 * period / 3));
    EXPECT_EQ(rack.Ferries().at(0).PeriodTicks, period);
}

TEST(RouteCards, NameWhatIsSpecialInTheGeneralLists)
{
    const TrackProfile track = Course({{Kind::Wind, 40},
                                       {Kind::DonkeyPathCard, 48},
                                       {Kind::ThermalCard, 88, 3},
                                       {Kind::MistCard, 60, 3},
                                       {Kind::SignalBeachCard, 64, 2},
                                       {Kind::IceFallCard, 60, 4}});
    // Collects the indexes for which the question is answered with yes. It asks from -1 up to the
    // count itself, one beyond either end, so the questions must say no there.
    const auto marked = [](std::size_t count, const auto& is)
    {
        std::vector<int> found;
        for (int i = -1; i <= static_cast<int>(count); ++i)
        {
            if (is(i))
                found.push_back(i);
        }
        return found;
    };
    EXPECT_THAT(marked(track.Winds().size(), [&](int i) { return track.IsDonkeyPath(i); }), ElementsAre(1));
    EXPECT_THAT(marked(track.Updrafts().size(), [&](int i) { return track.IsMistUpdraft(i); }), ElementsAre(1));
    EXPECT_THAT(marked(track.Hazards().size(), [&](int i) { return track.IsSignalWave(i); }), ElementsAre(1));
    EXPECT_THAT(marked(track.Hazards().size(), [&](int i) { return track.IsIceDrip(i); }), ElementsAre(2, 3));
}

TEST(RouteCards, BeachSignWarnsBeforeItsWave)
{
    // A copy, since the temporary course and its list end with this statement.
    const HazardSpan wave = Course({{Kind::SignalBeachCard, 64, 2}}).Hazards().at(0);
    int lights[3] = {};
    // Counts the lights over the 300 ticks before the start, so negative ticks must work too. The
    // index is the enumerator's number, which ties the expected order to the order of SignalLight.
    for (int tick = -300; tick < 0; ++tick)
        ++lights[static_cast<int>(TrackProfile::SignalLightAt(wave, tick))];
    EXPECT_THAT(lights, ElementsAre(180, 30, 90));
    EXPECT_EQ(TrackProfile::SignalLightAt(wave, 299), SignalLight::Yellow);
    EXPECT_EQ(TrackProfile::SignalLightAt(wave, 300), SignalLight::Red);
}

// Runs up to the fall and slides on it, tick by tick, and looks whether a drip was in the way.
TEST(RouteCards, IceFallIsClearWhenNoDripMeetsTheRunner)
{
    const TrackProfile track = Course({SegmentSpec::Flat(40), {Kind::IceFallCard, 60, 4}});
    constexpr float Speed = 10.5f;
    constexpr float Start = 40;
    constexpr float Fall = 48;
    int clear = 0;
    for (int tick = 0; tick < 150; ++tick)
    {
        bool hit = false;
        float x = Start;
        // Clock and runner move together: he is at 40 when the clock shows tick. At 10.5 m/s and
        // 60 ticks a second a step is 0.175 m, and 15% more on the fall.
        for (int at = tick; x < Fall + 12; ++at)
        {
            for (const HazardSpan& drip : track.Hazards())
                hit |= std::abs(drip.X - x) < drip.Radius && TrackProfile::DripDown(drip, at);
            x += (x < Fall ? Speed : Speed * 1.15f) * TickSeconds;
        }
        if (track.IceFallClear(Start, Speed, tick))
        {
            ++clear;
            // Only one direction is demanded: clear must mean no hit, but a start that isn't
            // called clear may still go unhit.
            EXPECT_FALSE(hit) << "tick " << tick;
        }
    }
    // Without a lower bound a forecast that always says no would pass the loop.
    EXPECT_GT(clear, 10);
    EXPECT_LT(clear, 140);
    EXPECT_TRUE(track.IceFallClear(10, Speed, 0)) << "too far ahead to matter";
}
}
}

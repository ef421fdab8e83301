/*
 * Builds small tracks whose lengths put a box, decision point or obstacle just inside or just
 * outside a limit. The segments become a TrackProfile, the rules return violations, and their
 * texts, with rule name, position and Turkish message, are matched whole. Some tests first filter
 * those texts by rule name, because such short tracks can break rules that the case is not about.
 */
#include <gmock/gmock.h>

#include "Core/Levels/LevelRules.h"
#include "Core/Track/BoxTags.h"

using namespace Tornik::Core;
using testing::ElementsAre;
using testing::IsEmpty;
using Kind = TrackSegmentKind;
using Segments = std::vector<SegmentSpec>;

namespace
{
SegmentSpec Flat(float length)
{
    return SegmentSpec::Flat(length);
}
SegmentSpec Box()
{
    return SegmentSpec::ItemBox(8, 0, BoxTags::Attack);
} // in its middle

std::vector<std::string> Texts(const Segments& segments, bool tutorial = false)
{
    const TrackProfile track = TrackProfile::Build(segments);
    std::vector<std::string> texts;
    for (const auto& violation : tutorial ? LevelRules::CheckTutorial(track) : LevelRules::Check(track))
        texts.push_back(violation.ToText());
    return texts;
}
}

TEST(LevelRules, WatchTheItemBoxes)
{
    const auto expect = [](const Segments& segments, const auto& matcher)
    { EXPECT_THAT(Texts(segments, true), matcher); };
    // Positions are box centres: 21 + 8 / 2 = 25 m passes below, while 26 + 4 = 30 m comes too
    // late.
    expect({Flat(200)}, ElementsAre("FirstBox @0 m: kutu yok"));
    expect({Flat(21), Box(), Flat(71)}, IsEmpty()); // at 25 m
    expect({Flat(26), Box(), Flat(71)}, ElementsAre("FirstBox @30 m: ilk kutu 2.9 s"));
    expect({Flat(16), Box(), Flat(82), Box(), Flat(36)}, ElementsAre("FinalBox @110 m: son kutu bitise 40 m"));
    expect({Flat(16), Box(), Flat(87), Box(), Flat(91)}, IsEmpty()); // 95 m twice
    expect({Flat(16), Box(), Flat(92), Box(), Flat(92)},
           ElementsAre("BoxGap @20 m: kutusuz 9.5 s", "BoxGap @120 m: son kutudan bitise kutusuz 9.1 s"));
}

TEST(LevelRules, WatchTheDecisions)
{
    const auto expect = [](float before, float after, const auto& matcher)
    {
        // Boxes all along the way, so that only the decisions count; one bounce pad at `before`.
        Segments segments = {Flat(16), Box(), Flat(before - 29), SegmentSpec::BouncePad(10, 0), Flat(after - 5)};
        // The pad starts at 16 + 8 + (100 - 29) = 95 m for a `before` of 100, so its centre lands
        // on 100. The flat behind it gives up 5 m for the pad's other half.
        std::vector<std::string> texts = Texts(segments);
        // The single box leaves long stretches without one, which would be reported as well.
        std::erase_if(texts, [](const std::string& text) { return text.starts_with("BoxGap"); });
        EXPECT_THAT(texts, matcher);
    };
    expect(100, 150, IsEmpty());
    expect(100, 250, IsEmpty());
    expect(110, 149,
           ElementsAre("FirstDecision @110 m: ilk karar 10.5 s",
                       "FinalDecision @110 m: son karar bitise 149 m (150-250)"));
    // An item box alone is no decision point.
    EXPECT_THAT(Texts({Flat(16), Box(), Flat(80)}), ElementsAre("FirstDecision @0 m: karar noktasi yok"));

    // A chase tram is met halfway along its line, a down flight of stairs at its top, a plain ledge nowhere.
    const Segments segments = {SegmentSpec::Ledge(24, 2), {Kind::StairsDown, 10, 3}, {Kind::Tram, 45}};
    const auto points = LevelRules::DecisionPoints(TrackProfile::Build(segments));
    ASSERT_GE(points.size(), 2u);
    EXPECT_EQ(points.front(), 24);
    // The tram segment runs from 34 to 79 m, so its own middle would be 56.5; the line inside it
    // is what gets halved.
    EXPECT_EQ(points.back(), 55); // between 35 and 75
}

TEST(LevelRules, WatchObstaclesAndDecks)
{
    // Bars in the middle of their segments, 0.6 m long, with `run` metres between two of them.
    const auto bars = [](int count, float run)
    {
        Segments segments = {Flat(16), Box()};
        segments.insert(segments.end(), static_cast<std::size_t>(count), SegmentSpec::LowObstacle(run + 0.6f, 1));
        segments.push_back(Flat(60));
        return segments;
    };
    const auto expect = [](const Segments& segments, std::string_view rule, const auto& matcher)
    {
        auto texts = Texts(segments);
        std::erase_if(texts, [&](const std::string& text) { return !text.starts_with(rule); });
        EXPECT_THAT(texts, matcher);
    };
    expect(bars(3, 15), "SameActionChain", IsEmpty());
    // The fourth bar is centred at 24 + 3.5 * 15.6 = 78.6 m. With 31 m between them, four bars no
    // longer count as a chain.
    expect(bars(4, 15), "SameActionChain", ElementsAre("SameActionChain @78 m: ayni eylem 4. kez"));
    expect(bars(4, 31), "SameActionChain", IsEmpty());
    expect(bars(2, 13.5f), "ObstacleGap", IsEmpty());
    // Measured from edge to edge: a 13.1 m segment less the 0.6 m bar.
    expect(bars(2, 12.5f), "ObstacleGap", ElementsAre("ObstacleGap @43 m: engeller arasi 12.5 m (< 13)"));

    // The decks of a bridge over a road.
    const auto bridge = [](float height) { return Segments{Flat(16), {Kind::GalataBridge, 100, height}, Flat(16)}; };
    // The limit is an upper one: 4 m between the decks passes, 4.5 m does not.
    expect(bridge(4), "DeckSeparation", IsEmpty());
    expect(bridge(4.5f), "DeckSeparation", ElementsAre("DeckSeparation @32 m: katlar arasi 4.5 m"));
}

/*
 * Exercises the steps that turn a list of named pieces into a level with item boxes: adding boxes
 * where the spacing runs out, giving each a type suffix, listing and pricing possible places, and
 * explaining the chosen ones. Most cases use short hand-made lists, so that one distance decides
 * the result; the last two tests look at real levels of the first world. Piece names carry their
 * length in metres, and a box counts from its centre, 4 m into its 8 m piece.
 */
#include <gmock/gmock.h>

#include "Base/Errors.h"
#include "Base/Format.h"
#include "Core/Levels/BoxTyping.h"
#include "Core/Levels/BoxWorlds.h"
#include "Core/Levels/LevelScript.h"
#include "Core/Levels/PieceLibrary.h"
#include "Core/Levels/StationPlacement.h"

using namespace Tornik;
using namespace Tornik::Core;
using testing::ElementsAre;

namespace
{
const BoxWorld& Alps()
{
    return *BoxWorlds::Of(0);
}

// Takes the list by value because TypeBoxes rewrites the names in place; afterwards only the boxes
// are kept, in track order.
PieceList Typed(PieceList pieces)
{
    LevelScript::TypeBoxes(pieces, ForkMapping::Fixed, Alps());
    std::erase_if(pieces, [](auto piece) { return !LevelScript::IsBoxPiece(piece); });
    return pieces;
}
}

TEST(LevelScript, PlainBuilderAddsABoxWhereTheSpacingRunsOut)
{
    // The builder puts a start and a finish around the cards. The box centres come to 20, 73 and
    // 156 m on a track of 225 m.
    EXPECT_THAT(LevelScript::Build({"Flat_45", "Flat_45"}),
                ElementsAre("Flat_16", "ItemBox_8", "Flat_45", "ItemBox_8", "Flat_45", "Flat_30", "ItemBox_8",
                            "Flat_45", "Flat_20"));
    // A gap wants one when the last is more than 45 m back.
    EXPECT_EQ(LevelScript::Build({"Flat_16", "Iskele_9", "Flat_16", "Gap_6"})[5], "Gap_6");
    EXPECT_EQ(LevelScript::Build({"Flat_16", "Flat_30", "Gap_6"})[4], "ItemBox_8");
    // The box of this card stands far from its end, so the next one comes sooner.
    EXPECT_EQ(LevelScript::Build({"CigKoprusu_78", "Flat_20", "Flat_16", "Gap_6"}, 75, 75)[5], "ItemBox_8");
    EXPECT_THROW((void)LevelScript::Build({"Flat_17"}), ArgumentError);
    EXPECT_THROW((void)LevelScript::BuildV5(Alps(), {"Flat_17"}, ForkMapping::Fixed), ArgumentError);
}

TEST(LevelScript, TypesABoxByWhatComesNext)
{
    // The last two are the finale's, whatever surrounds them.
    EXPECT_THAT(Typed({"Flat_45", "ItemBox_8", "Flat_45"}), ElementsAre("ItemBox_8M"));
    EXPECT_THAT(Typed({"ItemBox_8", "Gap_12", "Flat_45", "ItemBox_8", "Flat_45"}),
                ElementsAre("ItemBox_8F", "ItemBox_8M"));

    const auto first = [](PieceList pieces)
    {
        // Two more boxes take the finale's places, so the box under test is typed by its
        // surroundings.
        pieces.insert(pieces.end(), {"Flat_45", "ItemBox_8", "Flat_45", "ItemBox_8", "Flat_45"});
        return Typed(pieces).front();
    };
    // The gap starts 4 + 45 = 49 m after the box centre and asks for a D; 20 m more and it no
    // longer does.
    EXPECT_EQ(first({"Flat_45", "ItemBox_8", "Flat_45", "Gap_12"}), "ItemBox_8D");
    EXPECT_EQ(first({"Flat_45", "ItemBox_8", "Flat_45", "Flat_20", "Gap_12"}), "ItemBox_8F");    // too far ahead
    EXPECT_EQ(first({"Flat_45", "ItemBox_8", "Flat_20", "ItemBox_8A", "Gap_12"}), "ItemBox_8F"); // that one's concern
    EXPECT_EQ(first({"Flat_45", "ItemBox_8", "Flat_30", "Descent_55"}), "ItemBox_8A");
    // A gap behind the box does not count, only what is still to come.
    EXPECT_EQ(first({"Flat_45", "Gap_9", "ItemBox_8"}), "ItemBox_8A");
    EXPECT_EQ(first({"Flat_45", "ItemBox_8", "Obstacle_20"}), "ItemBox_8F");
}

TEST(LevelScript, WeighsTheStepBetweenTwoStations)
{
    using LevelScript::Edge;
    EXPECT_FLOAT_EQ(Edge(60, 60, false, false), 0);
    EXPECT_FLOAT_EQ(Edge(70, 70, false, true), 800);
    // Steps at this price dwarf the others: one costs more than 125 steps of 800.
    EXPECT_FLOAT_EQ(Edge(80, 80, false, false), 100'500);
    EXPECT_FLOAT_EQ(Edge(50, 40, false, false), 100'500);
    EXPECT_FLOAT_EQ(Edge(40, 50, true, false), 20);

    const auto room = [](std::vector<float> decisions, float x, float length)
    {
        const auto [meters, edge] = LevelScript::DecisionRoom(decisions, x, length);
        return std::pair(meters, edge);
    };
    // The nearer decision counts: 60 m back to 90, 50 m on to 200. The flag is false between two
    // decisions and true before the first or after the last.
    EXPECT_EQ(room({90, 200}, 150, 400), std::pair(50.0f, false));
    EXPECT_EQ(room({90, 200}, 50, 400), std::pair(10.0f, true));
    EXPECT_EQ(room({90, 200}, 250, 400), std::pair(50.0f, true));
    // Without decisions the room is negative, and the place is not marked as an edge.
    EXPECT_EQ(room({}, 50, 400), std::pair(-240.0f, false));
}

TEST(LevelScript, OffersPlacesForBoxes)
{
    const auto count = [](const PieceList& pieces, int piece)
    {
        const auto slots = LevelScript::Slots(pieces);
        // Slot.Piece is an index into the list that was passed in, so the counts below are for the
        // second piece.
        return std::count_if(slots.begin(), slots.end(), [&](const auto& slot) { return slot.Piece == piece; });
    };
    EXPECT_EQ(count({"Flat_16", "Flat_45"}, 1), 7);
    EXPECT_EQ(count({"Flat_16", "Flat_30"}, 1), 5);
    EXPECT_EQ(count({"Bounce_10", "Flat_30"}, 1), 2); // runners fly over the start of it
    // The flat right after a box offers nothing.
    EXPECT_EQ(count({"ItemBox_8", "Flat_30", "Flat_30"}, 1), 0);

    for (const auto& slot : LevelScript::Slots({"Flat_16", "Flat_45", "Gap_6", "Flat_20"}))
    {
        // Apply changes the list and the slot's index refers to the unchanged one, so each slot
        // gets a fresh copy.
        PieceList pieces = {"Flat_16", "Flat_45", "Gap_6", "Flat_20"};
        LevelScript::Apply(pieces, slot);
        const auto box = std::find(pieces.begin(), pieces.end(), "ItemBox_8");
        ASSERT_NE(box, pieces.end());
        EXPECT_EQ(PieceLibrary::TotalLength({pieces.begin(), box}) + 4, slot.Center);
        // The four pieces are 16 + 45 + 6 + 20 = 87 m long; Grow is what the track gains by the
        // box.
        EXPECT_EQ(PieceLibrary::TotalLength(pieces), 87 + slot.Grow);
    }
}

TEST(LevelScript, KeepsTwoRiskyStationsAndNoForkAtABar)
{
    const auto count = [](int level, std::string_view piece)
    {
        const PieceList pieces = Alps().Pieces(level);
        // Whole names are compared, so Obstacle_20 does not include Obstacle_20F.
        return std::count(pieces.begin(), pieces.end(), piece);
    };
    EXPECT_EQ(count(2, "Obstacle_20F"), 0);
    EXPECT_EQ(count(2, "Obstacle_20"), 3);
    EXPECT_EQ(count(6, "Gap_9A"), 2); // of four
}

TEST(LevelScript, ExplainsBoxesAtPoorPlaces)
{
    const PieceList beats = Alps().Scenes(5);
    const PieceList pieces = Alps().Pieces(5);
    std::vector<std::string> centers;
    for (auto piece = pieces.begin(); piece != pieces.end(); ++piece)
        if (LevelScript::IsBoxPiece(*piece))
            centers.push_back(Format("{0:0.0}", PieceLibrary::TotalLength({pieces.begin(), piece}) + 4));

    const auto reasons = LevelScript::ExplainPlacement(Alps(), beats);
    EXPECT_FALSE(reasons.empty());
    for (const std::string& reason : reasons)
    {
        // A reason starts with the centre of its box, up to the first bar sign.
        EXPECT_THAT(centers, testing::Contains(reason.substr(0, reason.find('|')))) << reason;
        EXPECT_THAT(reason, testing::HasSubstr("|kural motoru; o yer yasaklaninca: "));
    }
    EXPECT_TRUE(LevelScript::ZonesConverge(Alps(), beats, ForkMapping::Fixed));

    const auto places = LevelScript::CandidatePlaces(Alps(), {"Flat_45", "Gap_12", "Flat_45"});
    EXPECT_TRUE(std::is_sorted(places.begin(), places.end(), [](auto& a, auto& b) { return a.X < b.X; }));
    EXPECT_TRUE(std::any_of(places.begin(), places.end(), [](auto& place) { return place.Penalty == 0; }));
    EXPECT_TRUE(std::any_of(places.begin(), places.end(), [](auto& place) { return place.Penalty > 0; }));
}

/*
 * Checks the fixed tables that levels are built from: pieces by name, star counts, the signature
 * piece of a level, and the worlds with their chapters, scenes and set pieces. Much of it pins
 * what happens at the edges, where a lookup may skip, clamp, return null or fall back to a number
 * as text, depending on the table.
 */
#include <gmock/gmock.h>

#include "Core/Levels/BoxWorlds.h"
#include "Core/Levels/LevelRef.h"
#include "Core/Levels/PieceLibrary.h"
#include "Core/Levels/TrackSignature.h"

using namespace Tornik::Core;
using Kind = TrackSegmentKind;

TEST(PieceLibrary, TurnsKnownNamesIntoSegments)
{
    // Names are matched with their case, and an unknown one is dropped without an error: three
    // names, two segments.
    const auto specs = PieceLibrary::Specs({"Flat_16", "flat_16", "Gap_6"});
    ASSERT_EQ(specs.size(), 2u);
    EXPECT_EQ(specs[0].Kind, Kind::Flat);
    EXPECT_EQ(specs[1].Kind, Kind::Gap);
    EXPECT_EQ(specs[1].Length, 6);
    // 72 less the 16 m of level ground leaves 56 for the dome, not 48.
    EXPECT_EQ(PieceLibrary::TotalLength({"Kubbe_48", "Flat_16"}), 72); // the dome's name lies about its length
}

TEST(PieceLibrary, EveryNameIsThereOnce)
{
    for (const Piece& piece : PieceLibrary::All())
        EXPECT_EQ(PieceLibrary::TryGet(piece.Name), &piece) << piece.Name;
}

TEST(LevelRef, KnowsStoryLevelsAndStars)
{
    EXPECT_FALSE(LevelRef::QuickRace().HasTrack());
    EXPECT_TRUE((LevelRef{2, 3, false}.IsStory()));
    EXPECT_FALSE((LevelRef{2, 3, true}.IsStory()));
    EXPECT_EQ(LevelRef::StarsFor(1, true), 3);
    EXPECT_EQ(LevelRef::StarsFor(2, true), 2);
    EXPECT_EQ(LevelRef::StarsFor(8, true), 1);
    // Without the flag even first place earns nothing.
    EXPECT_EQ(LevelRef::StarsFor(1, false), 0);
}

TEST(TrackSignature, PicksWhatTheWorldBringsLast)
{
    // The first entry is level 1. Level 2 may not pick Ice, since level 1 had it already.
    const std::vector<TrackSignature::Kinds> world = {
        {Kind::Flat, Kind::Ice},        {Kind::Icicle, Kind::Ice}, // Ice is old news here
        {Kind::Avalanche, Kind::Ridge},                            // both new: the bigger set piece
        {Kind::LowObstacle, Kind::Gap},                            // nothing better
        {Kind::HillSmall, Kind::Gap},
    };
    EXPECT_EQ(TrackSignature::TryPick(world, 2), Kind::Icicle);
    EXPECT_EQ(TrackSignature::TryPick(world, 3), Kind::Ridge);
    EXPECT_EQ(TrackSignature::TryPick(world, 4), Kind::LowObstacle);
    // 0 and 6 lie outside the world. Level 5 has only a small hill and a gap that level 4 had
    // before it.
    for (const int level : {0, 5, 6})
        EXPECT_FALSE(TrackSignature::TryPick(world, level)) << level;
}

TEST(BoxWorlds, AreFoundByNumberKeyAndName)
{
    EXPECT_THAT(BoxWorlds::Keys(), testing::ElementsAre("alpler", "kuzey", "istanbul", "akdeniz", "izlanda"));
    // The number of a world is not its place in Keys: istanbul comes third there but is world 4.
    EXPECT_EQ(BoxWorlds::Of(4)->Key, "istanbul");
    EXPECT_EQ(BoxWorlds::Of(5), nullptr);
    EXPECT_EQ(BoxWorlds::Find("ALPLER")->World, 0);
    EXPECT_EQ(BoxWorlds::Find("İzlanda")->World, 3);
    EXPECT_EQ(BoxWorlds::Find("volkan"), nullptr);

    const BoxWorld& alps = *BoxWorlds::Of(0);
    EXPECT_EQ(alps.ChapterName(0), "");
    EXPECT_EQ(alps.ChapterName(10), "Matterhorn");
    // Past the named chapters, and below zero, the number itself is the name.
    EXPECT_EQ(alps.ChapterName(11), "11");
    EXPECT_EQ(alps.ChapterName(-1), "-1");
    EXPECT_TRUE(alps.IsHardBeat("Gap_12"));
    EXPECT_FALSE(alps.IsHardBeat("Gap_9"));
    EXPECT_FALSE(alps.IsHardBeat(""));
}

TEST(BoxWorlds, LevelsHoldTheirScenes)
{
    for (const BoxWorld* world : BoxWorlds::All())
    {
        for (int level = 1; level <= BoxWorld::LevelCount; ++level)
        {
            const PieceList scenes = world->Scenes(level);
            EXPECT_GT(scenes.size(), 10u) << world->Key << " " << level;
            // A misspelt scene would otherwise just drop out of the track, as Specs skips names it
            // doesn't know.
            for (const auto piece : scenes)
                EXPECT_TRUE(PieceLibrary::TryGet(piece)) << world->Key << " " << level << ": " << piece;
        }
        // Levels outside the range are clamped to the first or the last.
        EXPECT_EQ(world->Scenes(0), world->Scenes(1));
        EXPECT_EQ(world->Scenes(25), world->Scenes(10));
    }
}

TEST(BoxWorlds, KnowTheBoxesOfSetPieces)
{
    const auto expect = [](Kind kind, int high, int low, bool fork)
    {
        const CardBoxes card = BoxWorlds::Card(kind);
        // The kind comes back even for a piece without boxes, such as Flat.
        EXPECT_EQ(card.Kind, kind);
        EXPECT_EQ(std::pair(int{card.High}, int{card.Low}), std::pair(high, low)) << static_cast<int>(kind);
        EXPECT_EQ(card.Fork(), fork);
    };
    // In these rows a card is a fork just when both its high and its low side have boxes.
    expect(Kind::Ridge, 2, 3, true);
    expect(Kind::CaveIn, 2, 0, false);
    expect(Kind::RackRailway, 0, 3, false);
    expect(Kind::Kamondo, 0, 0, false);
    expect(Kind::MistCard, 2, 3, true);
    expect(Kind::DonkeyPathCard, 0, 0, false);
    expect(Kind::Flat, 0, 0, false);
}

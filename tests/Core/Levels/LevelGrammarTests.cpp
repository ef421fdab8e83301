/*
 * Checks the generator that draws a track as a list of piece names from a level, a seed and a
 * world's grammar. Many seeds are run through the rules a track must keep; then come
 * repeatability, two tracks pinned piece by piece, and grammars with nothing to draw. The
 * violation checks that judge generated tracks are also tested on short hand-written lists.
 */
#include <gmock/gmock.h>

#include "Base/Errors.h"
#include "Core/Levels/LevelGrammar.h"
#include "Core/Levels/PieceLibrary.h"
#include "Core/Track/TrackProfile.h"

using namespace Tornik;
using namespace Tornik::Core;

namespace
{
const WorldGrammar* const Grammars[] = {&LevelGrammar::Mountain(), &LevelGrammar::Glacier(), &LevelGrammar::Coast(),
                                        &LevelGrammar::Volcano()};

// The longest way from an item box to the start of another piece, from the first automatic box on. A set piece counts
// with its whole length.
float LongestBoxGap(const PieceList& pieces)
{
    float longest = 0;
    float x = 0;
    float lastBox = 0;
    int boxes = 0;
    for (const auto piece : pieces)
    {
        // Lengths come from the library, since the number in a name may differ from the real one.
        const float end = x + PieceLibrary::LengthOf(piece);
        if (piece.starts_with("ItemBox"))
        {
            lastBox = end;
            ++boxes;
        }
        else if (boxes > 1)
            longest = std::max(longest, (LevelGrammar::IsRouteCard(piece) ? end : x) - lastBox);
        // A ridge brings its own box, so the next gap starts inside it. This has to follow the
        // measuring above, or the way to the ridge would be counted from the ridge's own box.
        if (piece.starts_with("Ridge_"))
            lastBox = end - LevelGrammar::RidgeBoxFromEnd;
        x = end;
    }
    return longest;
}
}

TEST(LevelGrammar, EverySeedGivesATrackWorthRacing)
{
    constexpr std::uint32_t SeedsPerLevel = 300;
    for (const WorldGrammar* grammar : Grammars)
        for (int level = 1; level <= LevelGrammar::MaxLevel; ++level)
            for (std::uint32_t seed = 0; seed < SeedsPerLevel; ++seed)
            {
                // With so many tracks, a failure is of use only with the world, level and seed
                // that repeat it.
                SCOPED_TRACE(testing::Message() << grammar->Name << " level " << level << " seed " << seed);
                const PieceList pieces = LevelGrammar::GenerateV2(level, seed, *grammar);
                ASSERT_THAT(LevelGrammar::ViolationsV2(pieces), testing::IsEmpty());
                ASSERT_LT(LongestBoxGap(pieces), LevelGrammar::MaxBoxGapMeters + 20); // a pad may come before the piece
                const TrackProfile track = TrackProfile::Build(PieceLibrary::Specs(pieces));
                // Measured on the built track, not on the sum of the pieces.
                ASSERT_GE(track.Length(), LevelGrammar::TargetLength(level));
            }
}

TEST(LevelGrammar, SameSeedSameTrack)
{
    const auto& mountain = LevelGrammar::Mountain();
    const PieceList track = LevelGrammar::GenerateV2(4, 1, mountain);
    EXPECT_EQ(track, LevelGrammar::GenerateV2(4, 1, mountain));
    EXPECT_NE(track, LevelGrammar::GenerateV2(4, 2, mountain));
    // Levels are clamped: 0 draws as 1, and 12 as 9.
    EXPECT_EQ(LevelGrammar::GenerateV2(0, 9, mountain), LevelGrammar::GenerateV2(1, 9, mountain));
    EXPECT_EQ(LevelGrammar::GenerateV2(12, 9, mountain), LevelGrammar::GenerateV2(9, 9, mountain));
    // The last argument asks for a length of its own in place of the level's.
    EXPECT_GE(PieceLibrary::TotalLength(LevelGrammar::GenerateV2(1, 9, mountain, 900)), 900);
}

// Races of players on different versions of the game meet on these: another draw anywhere is another track for
// everyone.
TEST(LevelGrammar, DrawsStayAsTheyAre)
{
    EXPECT_THAT(LevelGrammar::GenerateV2(2, 7, LevelGrammar::Volcano()),
                testing::ElementsAre("Flat_30", "ItemBox_8", "Ash_24", "HillSmall_24", "Flat_20", "ItemBox_8", "Ash_40",
                                     "Flat_20", "Wall_16", "Flat_16", "ItemBox_8", "Flat_30", "Flat_16", "Obstacle_20",
                                     "Flat_20", "Tunnel_14", "Flat_16", "ItemBox_8", "Geyser_14", "Flat_20",
                                     "HillSmall_24", "Flat_16", "Ash_24", "Flat_16", "Flat_20", "ItemBox_8", "Boost_12",
                                     "Ash_24", "Flat_30"));
    EXPECT_THAT(LevelGrammar::Generate(1, 7103),
                testing::ElementsAre("Flat_30", "ItemBox_8", "HillMedium_36", "Flat_20", "ItemBox_8", "Boost_12",
                                     "HillSmall_24", "Flat_16", "ItemBox_8", "Boost_12", "HillSmall_24", "Flat_20",
                                     "HillSmall_24", "Flat_16", "ItemBox_8", "Boost_12", "Flat_30", "ItemBox_8",
                                     "Boost_12", "Flat_45"));
}

TEST(LevelGrammar, RefusesAGrammarWithNothingToDraw)
{
    // The plus turns each lambda into a plain function pointer. Without it each has a type of its
    // own and the list has no common one.
    for (const auto clear :
         {+[](WorldGrammar& g) { g.Templates.clear(); }, +[](WorldGrammar& g) { g.Connectors.clear(); },
          +[](WorldGrammar& g) { g.Gates.clear(); }, +[](WorldGrammar& g) { g.Warmup.clear(); }})
    {
        // A copy, so the shared grammar stays whole for the other tests.
        WorldGrammar grammar = LevelGrammar::Coast();
        clear(grammar);
        EXPECT_THROW((void)LevelGrammar::GenerateV2(3, 1, grammar), ArgumentError);
        EXPECT_THROW((void)LevelGrammar::Generate(3, 1, grammar), ArgumentError);
    }
    // Templates for later levels only: level ground instead.
    WorldGrammar late = LevelGrammar::Coast();
    // The list isn't empty, so nothing is thrown, but level 1 finds no template it may use. The
    // track must reach its length all the same.
    std::erase_if(late.Templates, [](const auto& t) { return t.MinLevel < 5; });
    EXPECT_GE(PieceLibrary::TotalLength(LevelGrammar::GenerateV2(1, 1, late)), LevelGrammar::TargetLength(1));
    EXPECT_GE(PieceLibrary::TotalLength(LevelGrammar::Generate(1, 1, late)), LevelGrammar::TargetLength(1));
}

TEST(LevelGrammar, TellsAuthorsWhatIsWrong)
{
    using testing::ElementsAre;
    // The 16 m between wall and tunnel don't part them: the pair is still reported.
    EXPECT_THAT(LevelGrammar::Violations({"Wall_16", "Flat_16", "Tunnel_14"}),
                ElementsAre("duvar → tunel: Wall_16 → Tunnel_14"));
    // Four gaps in a row make three bad transitions, reported once with their count.
    EXPECT_THAT(LevelGrammar::Violations({"Gap_6", "Gap_6", "Gap_6", "Gap_6"}), ElementsAre("Gap_6 → Gap_6 ×3"));
    // The box between ice and gap doesn't count as a margin.
    EXPECT_THAT(LevelGrammar::ViolationsV2({"Ice_24", "ItemBox_8", "Gap_6"}), ElementsAre("kaygan → Gap_6 (pay yok)"));
    // Measured from start to start: 14 m of crab and 45 m of level ground are 59.
    EXPECT_THAT(LevelGrammar::ViolationsV2({"Crab_14", "Flat_45", "Crab_14"}),
                ElementsAre("tehlike araligi 59 m < 200"));
}

TEST(LevelGrammar, KnowsWhatALevelCanHold)
{
    const auto& volcano = LevelGrammar::Volcano();
    // Each pair stands on both sides of a limit: shortcuts begin at level 4, hazards at 5.
    EXPECT_FALSE(LevelGrammar::HasShortcutTemplate(volcano, 3));
    EXPECT_TRUE(LevelGrammar::HasShortcutTemplate(volcano, 4));
    EXPECT_FALSE(LevelGrammar::HasWorldHazardTemplate(volcano, 4));
    EXPECT_TRUE(LevelGrammar::HasWorldHazardTemplate(volcano, 5));
}

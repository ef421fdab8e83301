/*
 * Lets the bots run the tracks players get: the stored story tracks, read from the source tree,
 * and cup tracks generated from four grammars. Both go through PlayabilityValidator, and story
 * tracks must also take about as long as their world plans.
 */
#include <gtest/gtest.h>

#include "Base/Files.h"
#include "Bots/PlayabilityValidator.h"
#include "Core/Levels/BoxWorlds.h"
#include "Core/Levels/LevelGrammar.h"
#include "Core/Levels/LevelRules.h"
#include "Core/Levels/TrackFile.h"
#include "TestSupport.h"

namespace Tornik::Bots
{
namespace
{
using namespace Core;

constexpr int Runs = 2; // of each bot; BuildTracks lets them run more often

TEST(StoryTracks, BotsRunAllOfThemInTime)
{
    for (const BoxWorld* world : BoxWorlds::All())
        for (int level = 1; level <= BoxWorld::LevelCount; ++level)
        {
            // A failure prints this path, which tells which of the many tracks to mend.
            const std::string path = Tests::SourceFile("assets/" + TrackFile::PathOf(*world, level));
            const TrackFile file = TrackFile::Parse(Files::ReadText(path));
            const auto result = PlayabilityValidator::Check(file.Names(), Runs);
            EXPECT_TRUE(result.Passes()) << path << ": " << result.ToText();
            const float target = world->TargetSeconds[level - 1];
            // The slack is a share of the target, so longer levels may stray by more seconds.
            // Levels count from 1 but their targets from 0.
            EXPECT_NEAR(result.MasterSeconds, target, target * LevelRules::TargetSlack) << path;
        }
}

TEST(CupTracks, BotsRunThem)
{
    for (const auto grammar :
         {LevelGrammar::Mountain, LevelGrammar::Glacier, LevelGrammar::Coast, LevelGrammar::Volcano})
        for (int level = 1; level <= LevelGrammar::MaxLevel; ++level)
            for (std::uint32_t seed = 0; seed < 3; ++seed)
            {
                // Three seeds for each level, since one lucky layout would prove little about a
                // grammar.
                const auto result = PlayabilityValidator::Check(LevelGrammar::GenerateV2(level, seed, grammar()), Runs);
                EXPECT_TRUE(result.Passes())
                    << grammar().Name << " level " << level << " seed " << seed << ": " << result.ToText();
            }
}
}
}

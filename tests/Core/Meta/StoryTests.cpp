#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Story/HomeScene.h"
#include "Core/Meta/Story/ModeLocks.h"
#include "Core/Meta/Story/StoryGates.h"
#include "Core/Meta/Story/StoryMap.h"

using namespace Tornik::Core::Meta;

TEST(StoryGates, FifteenStarsOpenTheNextWorld)
{
    MetaState state;
    for (std::int32_t level = 1; level <= 7; ++level)
        state.SetStars(0, level, 2);
    EXPECT_TRUE(StoryGates::WorldUnlocked(state, 0));
    EXPECT_FALSE(StoryGates::WorldUnlocked(state, 1));
    EXPECT_EQ(StoryGates::StarsMissing(state, 1), 1);
    state.SetStars(0, 8, 3);
    EXPECT_TRUE(StoryGates::WorldUnlocked(state, 1));
    EXPECT_EQ(StoryGates::StarsMissing(state, 1), 0);
    EXPECT_TRUE(StoryGates::NextWorldPlayable(state, 0, 5));
    EXPECT_FALSE(StoryGates::NextWorldPlayable(state, 0, 1));
}

TEST(StoryGates, TheTrophyIsWonOnceInTheFinal)
{
    MetaState state;
    state.SetStars(2, 10, 2);
    EXPECT_FALSE(StoryGates::TryAwardTrophy(state, 2));
    state.SetStars(2, 10, 3);
    EXPECT_TRUE(StoryGates::TryAwardTrophy(state, 2));
    EXPECT_FALSE(StoryGates::TryAwardTrophy(state, 2));
    EXPECT_FALSE(StoryGates::TryAwardTrophy(state, -1));
    EXPECT_TRUE(StoryGates::HasTrophy(state, 2));
    EXPECT_THAT(state.Owned, testing::ElementsAre("Flamingo"));
}

TEST(StoryMap, MarksTheWayThroughAWorld)
{
    MetaState state;
    const auto stateOf = [&](std::int32_t level, bool unlockAll = false)
    { return StoryMap::StateOf(state, 0, level, unlockAll); };
    EXPECT_EQ(stateOf(1), MapNodeState::Current);
    EXPECT_EQ(stateOf(2), MapNodeState::Locked);
    EXPECT_EQ(stateOf(2, true), MapNodeState::Open);
    state.SetStars(0, 1, 1);
    state.SetStars(0, 5, 1);
    EXPECT_EQ(stateOf(2), MapNodeState::Current);
    EXPECT_EQ(stateOf(5), MapNodeState::Done);
    EXPECT_EQ(stateOf(6), MapNodeState::Open);
    for (std::int32_t level = 1; level <= 10; ++level)
        state.SetStars(0, level, 1);
    EXPECT_EQ(StoryMap::CurrentLevel(state, 0), 0);

    const std::int32_t nextTier[] = {1, 1, 2, 3, 0};
    for (std::int32_t stars = -1; stars <= 3; ++stars)
        EXPECT_EQ(StoryMap::NextTier(stars), nextTier[stars + 1]) << stars;
}

TEST(HomeScene, ShowsTheWorldOfTheCupAfterTheFirstRace)
{
    EXPECT_EQ(HomeScene::WorldFor(false, 5, 2, -1), 4);
    EXPECT_EQ(HomeScene::WorldFor(true, 0, 2, -1), 4);
    EXPECT_EQ(HomeScene::WorldFor(true, 1, 2, -1), 2);
    EXPECT_EQ(HomeScene::WorldFor(true, 1, 2, 3), 3);
}

TEST(ModeLocks, TheLeagueOpensBeforeTheCup)
{
    const LiveConfig config;
    MetaState state;
    state.RacesPlayed = 2;
    state.LeagueStarWeek = 7;
    state.LeagueStars = 20;
    EXPECT_EQ(ModeLocks::RacesUntilLeague(state), 1);
    EXPECT_FALSE(ModeLocks::CupOpen(state, 7, config));
    EXPECT_EQ(ModeLocks::NewlyOpen(state, 7, config), UnlockedMode::None);
    state.RacesPlayed = 3;
    EXPECT_FALSE(ModeLocks::CupOpen(state, 8, config)) << "last week's stars don't count";
    EXPECT_EQ(ModeLocks::NewlyOpen(state, 7, config), UnlockedMode::League);
    state.LeagueUnlockSeen = true;
    EXPECT_EQ(ModeLocks::NewlyOpen(state, 7, config), UnlockedMode::Cup);
    state.CupUnlockSeen = true;
    EXPECT_EQ(ModeLocks::NewlyOpen(state, 7, config), UnlockedMode::None);
}

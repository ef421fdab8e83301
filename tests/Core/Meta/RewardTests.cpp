#include <gtest/gtest.h>

#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Season/RookieGoals.h"
#include "Core/Meta/Story/PlayerMastery.h"
#include "Core/Meta/Story/RaceProgress.h"
#include "Core/Meta/Wallet/RaceRewards.h"
#include "Core/Meta/Wallet/RewardKeys.h"
#include "Core/Meta/Wallet/Wallet.h"

namespace Tornik::Core::Meta
{
namespace
{
TEST(RewardKeys, NameTheEvent)
{
    EXPECT_EQ(RewardKeys::Race(0, false, -2), "1.0.0");
    EXPECT_EQ(RewardKeys::DailyBonus(2, true), "2.1");
    EXPECT_EQ(RewardKeys::Login(12, 5), "12.5.1");
    EXPECT_EQ(RewardKeys::Story(1, 2, 0, 3), "1.2.0.3");
    EXPECT_EQ(RewardKeys::CupJoin(2900), "2900.p");
    EXPECT_EQ(RewardKeys::CupBest(2900, 3601), "2900.b3601");
    EXPECT_EQ(RewardKeys::CupRank(-3, 2, -1), "-3.2.0");
}

TEST(RaceRewards, PayPlacesOrStars)
{
    struct
    {
        const char* What;
        RaceSummary Race;
        RewardBreakdown Pays;
    } const cases[] = {
        {"first", {.Rank = 1, .Finished = true}, {25, 0, false}},
        {"no place", {.Rank = 0, .Finished = true}, {25, 0, false}},
        {"third, half", {.Rank = 3, .Finished = true, .HalfCoins = true}, {6, 0, true}},
        {"ninth", {.Rank = 9, .Finished = true}, {10, 0, false}},
        {"unfinished, half", {.Rank = 1, .HalfCoins = true}, {2, 0, true}},
        {"story", {.Rank = 1, .IsStory = true, .Stars = 3, .PreviousStars = 1}, {0, 20, false}},
        {"story, worse", {.Rank = 1, .Finished = true, .IsStory = true, .Stars = 2, .PreviousStars = 3}, {}},
        {"live cup", {.Rank = 1, .Finished = true, .IsLiveCup = true}, {}},
        {"no coins", {.Rank = 1, .Finished = true, .NoCoins = true}, {}},
    };
    for (const auto& c : cases)
        EXPECT_EQ(RaceRewards::Compute(c.Race), c.Pays) << c.What;
    EXPECT_TRUE((RaceProgress{.Rated = true, .LeagueNote = 3}).Protected());
    EXPECT_FALSE((RaceProgress{.Rated = false, .LeagueNote = 3}).Protected());
}

TEST(LeagueDay, PaysInFullSoOften)
{
    LiveConfig config;
    MetaState state;
    for (int race = 1; race <= 16; ++race)
        EXPECT_EQ(LeagueDay::Record(state, 5, config), race <= 15) << race;
    EXPECT_EQ(LeagueDay::FullLeft(state, 5, config), 0);
    EXPECT_EQ(LeagueDay::FullLeft(state, 6, config), 15);
    EXPECT_TRUE(LeagueDay::Record(state, 6, config));
    config.LeagueFullRaces = -1;
    EXPECT_FALSE(LeagueDay::Record(state, 7, config));
}

TEST(RookieGoals, ArePaidOnceAndShownForThreeDays)
{
    constexpr std::int64_t day = 86'400;
    MetaState state;
    state.InstallUnix = 1'000;
    state.MoveCounts[static_cast<std::size_t>(MoveKind::Slam)] = 5;
    Wallet wallet;
    std::vector<RewardGrant> grants;
    EXPECT_EQ(RookieGoals::GrantCompleted(state, wallet, grants), 60);
    EXPECT_EQ(RookieGoals::GrantCompleted(state, wallet, grants), 0);
    EXPECT_EQ(grants, (std::vector<RewardGrant>{{"rookie", "0", "", 60, 0}}));
    EXPECT_EQ(wallet.Coins(), 60);
    state.HitWithCounts[static_cast<std::size_t>(ItemKind::Saw)] = 1;
    EXPECT_EQ(RookieGoals::GrantCompleted(state, wallet, grants), 60);

    const std::pair<std::int64_t, std::int32_t> daysLeft[] = {{0, 3},           {1, 3},       {day, 2},
                                                              {3 * day - 1, 1}, {3 * day, 0}, {9 * day, 0}};
    for (const auto& [age, days] : daysLeft)
    {
        EXPECT_EQ(RookieGoals::DaysLeft(state, state.InstallUnix + age), days) << age;
        EXPECT_EQ(RookieGoals::Active(state, state.InstallUnix + age), days > 0) << age;
    }
}
}
}

#include <array>
#include <map>

#include <gtest/gtest.h>

#include "Core/Meta/Profile/RaceSummary.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Season/GoalSwaps.h"
#include "Core/Meta/Season/WeeklyGoals.h"
#include "Core/Meta/Season/WeeklyStars.h"
#include "Core/Meta/Wallet/AdView.h"
#include "Core/Meta/Wallet/Wallet.h"

namespace Tornik::Core::Meta
{
namespace
{
constexpr LiveConfig Config;
using enum GoalKind;

TEST(WeeklyGoals, AreDrawnFromTheSeason)
{
    // The backend draws the same: this sequence is a promise.
    constexpr std::array drawn = {LeagueTopTwo, PerfectLandings, LeagueStars, UseAbilities,
                                  LeagueRaces,  UseAbilities,    LeagueStars, UseAbilities};
    for (std::size_t i = 0; i < drawn.size(); ++i)
        EXPECT_EQ(WeeklyGoals::ForSeason(3)[i / 2 * 4 + i % 2 * 3].Kind, drawn[i])
            << i << ": the backend has to learn it first";

    const std::map<GoalKind, std::array<std::int32_t, 4>> targets = {
        {LeagueRaces, {5, 6, 7, 8}},    {LeagueTopTwo, {3, 3, 4, 4}}, {LeagueStars, {12, 14, 16, 18}},
        {CupAttempts, {1, 2, 2, 3}},    {Wins, {3, 3, 4, 4}},         {PerfectLandings, {15, 18, 21, 24}},
        {UseAbilities, {8, 10, 12, 14}}};
    for (std::int32_t season = -3; season < 40; ++season)
    {
        const WeeklyGoals::List goals = WeeklyGoals::ForSeason(season);
        for (std::int32_t i = 0; i < WeeklyGoals::Count; ++i)
        {
            const GoalDef& goal = goals[static_cast<std::size_t>(i)];
            EXPECT_EQ(goal.Week, i / 4);
            ASSERT_TRUE(targets.contains(goal.Kind)) << static_cast<int>(goal.Kind);
            EXPECT_EQ(goal.Target, targets.at(goal.Kind)[static_cast<std::size_t>(goal.Week)]);
        }
        EXPECT_EQ(goals[1].Kind, CupAttempts);
        EXPECT_EQ(goals[14].Kind, Wins);
        EXPECT_EQ(WeeklyGoals::RetiredSlots(season) & 0x4444, 0x0404);
    }
    for (const auto& [day, week] : {std::pair{0, 0}, {6, 0}, {7, 1}, {27, 3}, {28, 0}, {-1, 3}})
        EXPECT_EQ(WeeklyGoals::WeekOf(Config.SeasonEpochDay + day, Config), week) << day;
}

TEST(WeeklyGoals, AdvanceByPayingOnlineRaces)
{
    const RaceSummary second{.Rank = 2,
                             .Finished = true,
                             .PerfectLandings = 4,
                             .AbilitiesUsed = 2,
                             .IsRated = true,
                             .HumanRank = 2,
                             .Humans = 2};
    RaceSummary won = second;
    won.Rank = won.HumanRank = 1;
    RaceSummary unpaid = won;
    unpaid.NoCoins = true;
    struct
    {
        GoalKind Kind;
        std::int32_t Second, Won;
    } const cases[] = {{LeagueRaces, 1, 1}, {LeagueTopTwo, 0, 1},    {LeagueStars, 3, 3},  {CupAttempts, 0, 0},
                       {Wins, 0, 1},        {PerfectLandings, 4, 4}, {UseAbilities, 2, 2}, {FriendlyRaces, 0, 0}};
    for (const auto& c : cases)
    {
        EXPECT_EQ(WeeklyGoals::Increment(second, c.Kind, 3), c.Second) << static_cast<int>(c.Kind);
        EXPECT_EQ(WeeklyGoals::Increment(won, c.Kind, 3), c.Won) << static_cast<int>(c.Kind);
        EXPECT_EQ(WeeklyGoals::Increment(unpaid, c.Kind, 3), 0);
    }
}

TEST(WeeklyGoals, OpenByTheWeekAndPayOnce)
{
    MetaState state;
    WeeklyGoals::Sync(state, 3);
    const WeeklyGoals::List goals = WeeklyGoals::ForSeason(3);
    const RaceSummary win{.Rank = 1, .Finished = true, .IsRated = true};
    for (int race = 0; race < 5; ++race)
        WeeklyGoals::Apply(state, goals, 0, win, 0);
    EXPECT_EQ(state.GoalProgress[2], 3);
    EXPECT_EQ(state.GoalProgress[6], 0);

    Wallet wallet;
    std::vector<RewardGrant> grants;
    state.GoalProgress[0] = state.GoalProgress[6] = 99;
    EXPECT_FALSE(WeeklyGoals::TryClaim(state, goals, 6, 0, wallet, Config, grants));
    EXPECT_EQ(WeeklyGoals::ClaimCompleted(state, goals, 0, wallet, Config, grants, 2), 2);
    EXPECT_EQ(WeeklyGoals::ClaimCompleted(state, goals, 0, wallet, Config, grants, 2), 0);
    EXPECT_EQ(wallet.Coins(), 125 * static_cast<std::int64_t>(grants.size()));
    EXPECT_EQ(state.SeasonPoints, 100 * static_cast<std::int32_t>(grants.size()));
    EXPECT_NE(std::ranges::find(grants, RewardGrant{"goal", "3.2", "", 125, 0}), grants.end());
}

TEST(GoalSwaps, ReplaceAGoalByOneTheWeekLacks)
{
    WeeklyGoals::List goals = WeeklyGoals::ForSeason(0);
    goals[4] = {LeagueRaces, 6, 1};
    goals[7] = {PerfectLandings, 18, 1};
    EXPECT_EQ(GoalSwaps::Swapped(goals, 4), (GoalDef{LeagueTopTwo, 3, 1}));
    EXPECT_EQ(GoalSwaps::Swapped(goals, 5), (GoalDef{LeagueStars, 14, 1}));
    EXPECT_EQ(GoalSwaps::Swapped(goals, 7), (GoalDef{UseAbilities, 10, 1}));
    // All candidates are taken: the first other one comes again.
    goals[5] = {LeagueStars, 14, 1};
    goals[6] = {LeagueTopTwo, 3, 1};
    EXPECT_EQ(GoalSwaps::Swapped(goals, 4), (GoalDef{LeagueTopTwo, 3, 1}));

    MetaState state;
    WeeklyGoals::Sync(state, 2);
    state.GoalProgress[0] = state.GoalProgress[1] = 1;
    state.GoalClaimed = 2;
    AdView view;
    view.Season = 2;
    view.SwappedMask = 3;
    EXPECT_TRUE(GoalSwaps::Apply(state, view));
    EXPECT_FALSE(GoalSwaps::Apply(state, view));
    EXPECT_EQ(state.GoalProgress[0], 0);
    EXPECT_EQ(state.GoalProgress[1], 1);
    EXPECT_FALSE(GoalSwaps::CanSwap(state, GoalSwaps::ForPlayer(state, 2), 0, 0));
    EXPECT_NE(GoalSwaps::ForPlayer(state, 2)[0], WeeklyGoals::ForSeason(2)[0]);
    EXPECT_EQ(GoalSwaps::ForPlayer(state, 1), WeeklyGoals::ForSeason(1));
}

TEST(WeeklyStars, CrossTheirThresholdsOnceAWeek)
{
    constexpr std::int32_t stars[][3] = {{1, 2, 3}, {2, 2, 0}, {3, 4, 1}, {7, 8, 1}, {0, 4, 0}, {1, 1, 0}};
    for (const auto& [rank, humans, expected] : stars)
        EXPECT_EQ(WeeklyStars::StarsFor(rank, humans), expected) << rank << " of " << humans;

    const StarReward silver{15, 0, 0, 100, 1};
    const StarReward gold{30, 0, 0, 150, 2};
    MetaState state;
    EXPECT_TRUE(WeeklyStars::Add(state, 9, 14, Config).empty());
    EXPECT_EQ(WeeklyStars::Add(state, 9, 3, Config), std::vector{silver});
    EXPECT_TRUE(WeeklyStars::Add(state, 9, 12, Config).empty());
    EXPECT_EQ(WeeklyStars::Add(state, 9, 2, Config), std::vector{gold});
    EXPECT_EQ(WeeklyStars::Add(state, 10, 30, Config), (std::vector{silver, gold}));
}
}
}

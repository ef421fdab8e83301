#include <gtest/gtest.h>

#include "Base/Dates.h"
#include "Core/Meta/Save/Lists.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Season/GoalSwaps.h"
#include "Core/Meta/Season/SeasonPremium.h"
#include "Core/Meta/Season/SeasonRollover.h"
#include "Core/Meta/Wallet/Wallet.h"

namespace Tornik::Core::Meta
{
namespace
{
constexpr LiveConfig Config;

MetaState InSeason(std::int32_t season, std::int32_t points)
{
    MetaState state;
    SeasonPass::Reset(state, season);
    WeeklyGoals::Sync(state, season);
    state.SeasonPoints = points;
    return state;
}

TEST(SeasonPass, ClimbsTiersAndBonusSteps)
{
    struct
    {
        std::int32_t Points, Tier;
        PassStep Step;
        std::int32_t Bonus;
    } const cases[] = {{-5, 0, {0, 80}, 0},
                       {2'399, 29, {79, 80}, 0},
                       {2'400, 30, {0, 100}, 0},
                       {2'650, 30, {50, 100}, 2},
                       {2'000'000'000, 30, {0, 100}, 200}};
    for (const auto& c : cases)
    {
        const MetaState state = InSeason(0, c.Points);
        EXPECT_EQ(SeasonPass::Tier(state, Config), c.Tier) << c.Points;
        EXPECT_EQ(SeasonPass::IntoTier(state, Config), c.Step) << c.Points;
        EXPECT_EQ(SeasonPass::BonusEarned(state, Config), c.Bonus) << c.Points;
    }
    MetaState state = InSeason(0, 0);
    SeasonPass::AddRace(state, true, Config, 2);
    SeasonPass::AddPoints(state, -4, 1);
    SeasonPass::AddPoints(state, 5, 0);
    EXPECT_EQ(state.SeasonPoints, 35);
    EXPECT_EQ(SeasonPass::ThemeIndex(7), 2);
    EXPECT_EQ(SeasonPass::ThemeIndex(-1), 4);
}

TEST(SeasonPass, PaysEachTierOnce)
{
    const std::pair<std::int32_t, SeasonTierReward> rewards[] = {
        {1, {.BadgeId = "P5"}}, {2, {.Coins = 36}},
        {5, {.Gems = 10}},      {10, {.CosmeticId = "Beanie_Red"}},
        {29, {.Coins = 117}},   {30, {.Gems = 20, .CosmeticId = "Halo_Gold"}}};
    for (const auto& [tier, reward] : rewards)
        EXPECT_EQ(SeasonPass::RewardFor(5, tier), reward) << tier;

    MetaState state = InSeason(5, 800);
    state.Owned = {"Beanie_Red"};
    Wallet wallet;
    EXPECT_EQ(SeasonPass::TryClaim(state, wallet, 10, Config), (SeasonTierReward{.Coins = 300, .Duplicate = true}));
    EXPECT_EQ(wallet.Coins(), 300);
    EXPECT_FALSE(SeasonPass::TryClaim(state, wallet, 10, Config));
    EXPECT_FALSE(SeasonPass::TryClaim(state, wallet, 11, Config));
    EXPECT_TRUE(SeasonPass::TryClaim(state, wallet, 1, Config));
    EXPECT_EQ(state.Badges, std::vector<std::string>{"P5"});
    EXPECT_EQ(SeasonPass::ClaimableCount(state, Config), 8);
}

TEST(SeasonPremium, NeedsTheMarkerAndATheme)
{
    const std::pair<std::int32_t, PremiumReward> rewards[] = {{1, {.Coins = 200, .BadgeId = "Q1"}},
                                                              {4, {.CosmeticId = "Neck_Starfish"}},
                                                              {5, {.Gems = 25}},
                                                              {6, {.Coins = 200}},
                                                              {30, {.CosmeticId = "JetSki"}},
                                                              {31, {}}};
    for (const auto& [tier, reward] : rewards)
        EXPECT_EQ(SeasonPremium::RewardFor(1, tier), reward) << tier;
    EXPECT_EQ(SeasonPremium::Totals(1), (PremiumTotals{250, 2'000, 10}));
    EXPECT_EQ(SeasonPremium::Totals(0).Cosmetics, 0);
    EXPECT_EQ(SeasonPremium::TierOf(1, "JetSki"), 30);
    EXPECT_TRUE(SeasonPremium::IsPremiumItem("Dragon"));

    Wallet wallet;
    for (const auto& [season, ready] : {std::pair{0, false}, {1, true}, {2, true}, {3, false}, {4, false}})
    {
        MetaState state = InSeason(season, 2'400);
        EXPECT_EQ(SeasonPremium::ClaimableCount(state, Config), 0);
        state.Owned = {SeasonPremium::EntitlementId(season), "JetSki", "Pass_S9x", "Pass_S"};
        EXPECT_EQ(SeasonPremium::LatestOwned(state), season);
        EXPECT_EQ(SeasonPremium::ClaimableCount(state, Config), ready ? 30 : 0) << season;
        if (season == 1)
        {
            EXPECT_EQ(SeasonPremium::TryClaim(state, wallet, 30, Config),
                      (PremiumReward{.Coins = 3'500, .Duplicate = true}));
            EXPECT_FALSE(SeasonPremium::TryClaim(state, wallet, 30, Config)) << "paid twice";
        }
    }
}

TEST(SeasonPremium, HelpsInTheLastWeek)
{
    const std::int32_t nextSeason = SeasonPass::FirstDay(1, Config);
    const MetaState low = InSeason(0, 12 * 80);
    MetaState high = InSeason(0, 20 * 80);
    EXPECT_EQ(SeasonPremium::CatchUp(low, nextSeason - 7, Config), 2);
    EXPECT_EQ(SeasonPremium::CatchUp(low, nextSeason - 8, Config), 1);
    EXPECT_EQ(SeasonPremium::CatchUp(high, nextSeason - 1, Config), 1);
    SeasonPremium::AddBoughtTier(high, Config);
    EXPECT_EQ(SeasonPass::Tier(high, Config), 21);
    high.SeasonPoints = 2'400;
    SeasonPremium::AddBoughtTier(high, Config);
    EXPECT_EQ(high.SeasonPoints, 2'400);
    EXPECT_EQ(high.TiersBought, 2);
    const std::int64_t end = nextSeason * Tornik::Dates::DayMs;
    EXPECT_FALSE(SeasonPremium::CanBuyTier(high, end - Tornik::Dates::DayMs, Config));
    EXPECT_TRUE(SeasonPremium::CanBuyTier(low, end - 7 * Tornik::Dates::DayMs, Config));
    EXPECT_FALSE(SeasonPremium::CanBuyTier(low, end - 7 * Tornik::Dates::DayMs - 1, Config));
    EXPECT_TRUE(SeasonPremium::CanBuyTier(low, end - 600'001, Config));
    EXPECT_FALSE(SeasonPremium::CanBuyTier(low, end - 600'000, Config)) << "it might not be counted any more";
}

TEST(SeasonRollover, PaysWhatTheSeasonStillOwes)
{
    // One goal is complete and unpaid: its points lift the pass to its last tier.
    MetaState state = InSeason(1, 2'350);
    state.GoalProgress[2] = 3;
    state.SeasonClaimed = 0x1FFFFFFE; // all but the first and the last
    state.Owned = {"Wings_Angel"};
    Wallet wallet;
    std::vector<RewardGrant> grants;
    EXPECT_TRUE(SeasonRollover::Apply(state, 2, wallet, Config, grants));
    EXPECT_EQ(grants, (std::vector<RewardGrant>{
                          {"goal", "1.2", "", 125, 0}, {"pass", "1.1", "", 0, 0}, {"pass", "1.30", "", 3'500, 20}}));
    EXPECT_EQ(wallet.Coins(), 3'625);
    EXPECT_EQ(state.PassRecapSeason, 1);
    EXPECT_EQ(state.PassRecapTier, 30);
    EXPECT_EQ(state.PassRecapRewards, 3);
    EXPECT_EQ(state.PassRecapCoins, 3'625);
    EXPECT_EQ(state.PassRecapItems, std::vector<std::string>{"P1"});
    EXPECT_EQ(state.SeasonPoints, 0);
    EXPECT_EQ(state.GoalSeason, 2);
    EXPECT_FALSE(SeasonRollover::Apply(state, 2, wallet, Config, grants));
    EXPECT_FALSE(SeasonRollover::Apply(state, 1, wallet, Config, grants));

    // With the marker the second track is paid too, and so are the steps beyond.
    state = InSeason(1, 2'650);
    state.Owned = {"Pass_S1"};
    grants.clear();
    SeasonRollover::Apply(state, 2, wallet, Config, grants);
    EXPECT_EQ(state.PassRecapRewards, 62);
    EXPECT_TRUE(Lists::Contains(state.Owned, "JetSki"));
    EXPECT_EQ(grants.back(), (RewardGrant{"pass_bonus", "1.2", "", 30, 0}));

    for (const auto& [season, points, isPaid] : {std::tuple{-1, 40, false}, {1, 40, false}, {0, 80, true}})
    {
        MetaState old = InSeason(season, points);
        SeasonRollover::Apply(old, 2, wallet, Config, grants);
        EXPECT_EQ(SeasonRollover::HasRecap(old), isPaid) << season;
    }
    SeasonRollover::ClearRecap(state);
    EXPECT_FALSE(SeasonRollover::HasRecap(state));
}
}
}

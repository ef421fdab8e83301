#include <gtest/gtest.h>
#include <limits>
#include <random>

#include "Core/Meta/Save/CloudSaveRules.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Save/SaveMigration.h"
#include "Core/Meta/Season/DailyBonus.h"
#include "Core/Meta/Season/DailyLogin.h"
#include "Core/Meta/Season/GoalSwaps.h"
#include "Core/Meta/Season/RookieGoals.h"
#include "Core/Meta/Season/SeasonPremium.h"
#include "Core/Meta/Season/SeasonRollover.h"
#include "Core/Meta/Season/WeeklyStars.h"
#include "Core/Meta/Wallet/AdView.h"
#include "Core/Meta/Wallet/RaceRewards.h"
#include "Core/Meta/Wallet/Wallet.h"
#include "Core/Meta/Wallet/WalletSync.h"

namespace Tornik::Core::Meta
{
namespace
{
// Writes numbers that no game ever saved into all fields of a record.
template <typename Record>
void Scramble(Record& record, std::mt19937& random)
{
    const auto scramble = [&]<typename T>(T& value)
    {
        if constexpr (std::is_integral_v<T> && !std::is_same_v<T, bool>)
        {
            constexpr T low = std::numeric_limits<T>::min();
            constexpr T high = std::numeric_limits<T>::max();
            value = std::array<T, 8>{low, high, static_cast<T>(low + 1), static_cast<T>(high - 1), 0,
                                     1,   29,   static_cast<T>(-1)}[random() % 8];
        }
    };
    Records::ForEachField<Record>(
        [&]<typename T>(std::string_view, T Record::*member)
        {
            if constexpr (std::is_same_v<T, std::vector<std::int32_t>>)
                for (std::int32_t& value : record.*member)
                    scramble(value);
            else
                scramble(record.*member);
        });
}

TEST(SavedNumbers, NeverBreakTheRules)
{
    for (unsigned seed = 0; seed < 3'000; ++seed)
    {
        std::mt19937 random(seed);
        MetaState state;
        state.WalletStream = "stream";
        state.PendingClaims.resize(2);
        state.PendingLeagues.resize(2);
        Scramble(state, random);
        Scramble(state.PendingClaims[0], random);
        Scramble(state.PendingLeagues[0], random);
        LiveConfig config;
        if (seed % 2 == 0)
            Scramble(config, random);
        const std::int32_t today = 20'800;
        const std::int64_t nowMs = today * WalletSync::DayMs;
        Wallet wallet(state.Coins, state.Gems);
        std::vector<RewardGrant> grants;
        const RaceSummary race{
            .Rank = 1, .Finished = true, .PerfectLandings = 9, .IsRated = true, .HumanRank = 1, .Humans = 4};

        SaveMigration::Migrate(state);
        LeagueDay::Record(state, today, config);
        DailyBonus::Record(state, today, race, config);
        DailyLogin::TryClaim(state, wallet, today, config);
        const std::int32_t gift = DailyLogin::NextGift(state, today, config);
        EXPECT_TRUE(gift >= 1 && gift <= 29) << gift;
        WeeklyStars::Add(state, 2'971, 3, config);
        SeasonPass::AddRace(state, true, config, 2);
        const PassStep step = SeasonPass::IntoTier(state, config);
        EXPECT_LT(step.Into, step.Need);
        const WeeklyGoals::List goals = GoalSwaps::ForPlayer(state, state.GoalSeason);
        WeeklyGoals::Apply(state, goals, WeeklyGoals::WeekOf(today, config), race, 3);
        SeasonPremium::AddBoughtTier(state, config);
        SeasonRollover::Apply(state, SeasonPass::IndexFor(today, config), wallet, config, grants);
        RookieGoals::GrantCompleted(state, wallet, grants);
        EXPECT_GE(RookieGoals::DaysLeft(state, nowMs / 1'000), 0);
        WalletSync::Earn(state, "login", 5, 5, "", "");
        WalletSync::Predict(state, "race", 5, 5, nowMs, true);
        EXPECT_EQ(WalletSync::NextBatch(state, nowMs).empty(), !WalletSync::HasSendable(state, nowMs));
        const WalletSync::Balances adopted = WalletSync::AdoptBalances(state);
        WalletSync::ResolveLeague(state, {}, nowMs);
        MetaState other;
        CloudSaveRules::CopyDeviceLocal(state, other);
        WalletSync::MergeReplaced(state, other);
        EXPECT_EQ(SaveSummary::Of(other).Races, 0);
        for (const std::int64_t balance :
             {wallet.Coins(), wallet.Gems(), other.Coins, other.Gems, adopted.Coins, adopted.Gems})
            EXPECT_EQ(balance, Wallet::Clamp(balance));
    }
}
}
}

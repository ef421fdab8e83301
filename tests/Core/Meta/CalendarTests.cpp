/*
 * Pins down the calendar arithmetic and the two daily rewards built on it, the login gifts and the
 * bonus for good races. Days are counted from 1 January 1970 in UTC, and weeks and seasons are
 * derived from that number. Both rewards keep their progress in MetaState and bring it up to date
 * for the day they are given, so the calls in a test build on each other and their order matters.
 * Claimed gifts are a bit mask, with bit 0 for day 1 of the season.
 */
#include <gtest/gtest.h>

#include "Core/Meta/Profile/RaceSummary.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Season/DailyBonus.h"
#include "Core/Meta/Season/DailyLogin.h"
#include "Core/Meta/Season/DayIndex.h"
#include "Core/Meta/Season/SeasonPass.h"
#include "Core/Meta/Wallet/Wallet.h"

namespace Tornik::Core::Meta
{
namespace
{
constexpr std::int32_t FirstDay = 20'710; // of season 0
constexpr LiveConfig Config;

// Days of a season count from 1, so day 1 is FirstDay itself and day 0 the day before the first
// season.
std::int32_t SeasonDay(std::int32_t day)
{
    return FirstDay + day - 1;
}

TEST(Calendar, CountsDaysWeeksAndSeasons)
{
    // Milliseconds: the last second of day 0. One millisecond before zero already belongs to day
    // -1, so the division must round down, not towards zero.
    EXPECT_EQ(DayIndex::FromUtc(86'399'000), 0);
    EXPECT_EQ(DayIndex::FromUtc(-1), -1);
    // Day 0 was a Thursday and weeks start on Monday, so week 0 runs from day -3 to day 3.
    EXPECT_EQ(WeekIndex::FromDay(-4), -1);
    EXPECT_EQ(WeekIndex::FromDay(3), 0);
    EXPECT_EQ(WeekIndex::FromDay(4), 1);
    EXPECT_EQ(WeekIndex::FirstDay(1), 4);
    // Today is included: 7 on a Monday, 1 on a Sunday.
    EXPECT_EQ(WeekIndex::DaysLeft(4), 7);
    EXPECT_EQ(WeekIndex::DaysLeft(10), 1);

    EXPECT_EQ(SeasonPass::IndexFor(SeasonDay(0), Config), -1);
    EXPECT_EQ(SeasonPass::IndexFor(SeasonDay(28), Config), 0);
    EXPECT_EQ(SeasonPass::DaysLeft(SeasonDay(28), Config), 1);
    EXPECT_EQ(SeasonPass::IndexFor(SeasonDay(29), Config), 1);
    LiveConfig broken;
    broken.SeasonDays = -7;
    // A season length below one counts as one day: three days after the start it is season 3.
    EXPECT_EQ(SeasonPass::IndexFor(SeasonDay(4), broken), 3);
}

TEST(DailyLogin, GivesByTheDayOfTheSeason)
{
    // Gifts are held to days 1 to 28, so 0 gives the first and 99 the last.
    const std::pair<std::int32_t, LoginReward> rewards[] = {{0, {1, 40, 0, ""}},
                                                            {5, {5, 60, 0, ""}},
                                                            {7, {7, 60, 5, ""}},
                                                            {8, {8, 40, 0, ""}},
                                                            {20, {20, 0, 0, "Medal_Snow"}},
                                                            {99, {28, 100, 20, ""}}};
    for (const auto& [gift, reward] : rewards)
        EXPECT_EQ(DailyLogin::RewardFor(0, gift, false), reward) << gift;
    // The flag turns the medal of day 20 into 60 coins.
    EXPECT_EQ(DailyLogin::RewardFor(0, 20, true), (LoginReward{20, 60, 0, ""}));
}

TEST(DailyLogin, KeepsAGiftForOneMoreDay)
{
    MetaState state;
    Wallet wallet;
    EXPECT_EQ(DailyLogin::Available(state, SeasonDay(1), Config), 1);
    for (const std::int32_t day : {1, 2, 3})
        EXPECT_EQ(DailyLogin::TryClaim(state, wallet, SeasonDay(day), Config)->Day, day);
    EXPECT_FALSE(DailyLogin::TryClaim(state, wallet, SeasonDay(3), Config));
    EXPECT_EQ(DailyLogin::NextGiftDay(state, SeasonDay(3), Config), SeasonDay(4));

    // Days 4 and 5 are open. The copy `later` skips claiming today, to show what is left a day on.
    EXPECT_EQ(DailyLogin::Available(state, SeasonDay(5), Config), 2);
    MetaState later = state;
    // The older gift goes first, so that it is taken before it runs out.
    EXPECT_EQ(DailyLogin::TryClaim(state, wallet, SeasonDay(5), Config)->Day, 4);
    EXPECT_EQ(DailyLogin::TryClaim(state, wallet, SeasonDay(5), Config)->Day, 5);
    // On day 6 the gift of day 4 is gone and day 5 is the oldest one left.
    EXPECT_EQ(DailyLogin::TryClaim(later, wallet, SeasonDay(6), Config)->Day, 5);
    EXPECT_TRUE(DailyLogin::Missed(later.CalGot, 6, 4));

    // The clock went back a season: nothing is given, nothing is forgotten.
    const MetaState before = state;
    EXPECT_FALSE(DailyLogin::TryClaim(state, wallet, SeasonDay(-9), Config));
    EXPECT_EQ(state, before);
    DailyLogin::Sync(state, SeasonDay(29), Config);
    EXPECT_EQ(state.CalGot, 0);
    EXPECT_EQ(state.CalSeason, 1);
    EXPECT_EQ(state.CalTokens, 1);

    MetaState old;
    old.CalSeason = 0;
    old.CalOpened = 3;
    DailyLogin::Sync(old, SeasonDay(4), Config);
    // Old saves hold a plain count; three opened gifts become the lowest three bits, 1 + 2 + 4 =
    // 7.
    EXPECT_EQ(old.CalGot, 7);
}

TEST(DailyLogin, FollowsTheBackend)
{
    const std::int32_t today = SeasonDay(5);
    MetaState state;
    const LoginCalendar all{.Season = 0, .Got = 0x7FFFFFFF, .Day = today};
    EXPECT_FALSE(DailyLogin::Mirror(state, today, Config, all, true));
    EXPECT_FALSE(DailyLogin::Mirror(state, today, Config, LoginCalendar{}, false));
    // Today lies in season 0, so a calendar of season 1 is not taken over.
    EXPECT_FALSE(DailyLogin::Mirror(state, today, Config, LoginCalendar{.Season = 1, .Got = 1, .Day = today}, false));
    EXPECT_TRUE(DailyLogin::Mirror(state, today, Config, all, false));
    EXPECT_EQ(state.CalGot, DailyLogin::All);
    // True means that something changed; the same calendar again changes nothing.
    EXPECT_FALSE(DailyLogin::Mirror(state, today, Config, all, false));
    // The backend's mask replaces the local one, even if that takes gifts back. Of the days
    // reopened, only 4 and 5 can still be claimed.
    EXPECT_TRUE(DailyLogin::Mirror(state, today, Config, LoginCalendar{.Season = 0, .Got = 1, .Day = today}, false));
    EXPECT_EQ(DailyLogin::Available(state, today, Config), 2);
}

TEST(DailyBonus, RewardsGoodPlacesAndKeepsTheRest)
{
    const RaceSummary good{.Rank = 2, .Finished = true, .IsRated = true};
    // Each race misses one condition: the place, the finish, the rating, and in a live cup the
    // rank among humans.
    for (const RaceSummary& race :
         {RaceSummary{.Rank = 3, .Finished = true, .IsRated = true}, RaceSummary{.Rank = 1, .IsRated = true},
          RaceSummary{.Rank = 1, .Finished = true},
          RaceSummary{.Rank = 1, .Finished = true, .IsCup = true, .IsLiveCup = true, .HumanRank = 3}})
        EXPECT_FALSE(DailyBonus::Counts(race));

    LiveConfig config;
    MetaState state;
    for (int race = 0; race < 4; ++race)
        EXPECT_EQ(DailyBonus::Record(state, 10, good, config), (DailyBonus::Result{race < 3, false})) << race;
    // With the default config unused rewards don't carry over, though days 11 to 13 had no race.
    EXPECT_EQ(DailyBonus::Bank(state, 14, config), 0);

    config.DailyBonusBankMax = 10;
    MetaState saver;
    DailyBonus::Sync(saver, 10, config);
    // Days 10 and 11 left three each.
    EXPECT_EQ(DailyBonus::Bank(saver, 12, config), 6);
    // The day's own three are used first, then the six saved ones, which set the second flag; the
    // tenth race gets nothing.
    for (int race = 0; race < 10; ++race)
        EXPECT_EQ(DailyBonus::Record(saver, 12, good, config), (DailyBonus::Result{race < 9, race >= 3 && race < 9}))
            << race;
    // However long the break, the bank stops at its maximum.
    EXPECT_EQ(DailyBonus::Bank(saver, 1'000'000, config), 10);
}
}
}

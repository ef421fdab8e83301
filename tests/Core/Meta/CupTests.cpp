#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Core/Meta/Cups/CupGroups.h"
#include "Core/Meta/Cups/CupLiveCodec.h"
#include "Core/Meta/Cups/EliteCodec.h"
#include "Core/Meta/Cups/EliteRanks.h"
#include "Core/Meta/Cups/LiveCup.h"
#include "Core/Meta/Cups/LiveCupMirror.h"
#include "Core/Meta/Cups/WeeklyCup.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Wallet/Wallet.h"

using namespace Tornik::Core::Meta;
using testing::ElementsAre;

namespace
{
constexpr std::int64_t Minute = 60'000;
constexpr std::int64_t Hour = 60 * Minute;
}

TEST(WeeklyCup, PaysTheFirstRunAndEveryBetterTime)
{
    const LiveConfig config;
    MetaState state;
    Wallet wallet(0, 0);
    const auto run = [&](std::int32_t week, bool finished, std::int32_t ticks)
    { return WeeklyCup::Record(state, wallet, week, finished, ticks, config); };
    EXPECT_EQ(run(9, false, 0), (CupResult{true, false, 100}));
    EXPECT_EQ(run(9, true, 5000), (CupResult{false, false, 0})) << "there was no time to beat";
    EXPECT_EQ(run(9, true, 5000), (CupResult{false, false, 0}));
    EXPECT_EQ(run(9, true, 4999), (CupResult{false, true, 50}));
    EXPECT_EQ(run(10, true, 9000), (CupResult{true, false, 100}));
    EXPECT_EQ(state.CupBestTicks, 9000);
    EXPECT_EQ(wallet.Coins(), 250);
    state.CupBestTicks = 0;
    EXPECT_EQ(run(10, true, 9500), (CupResult{false, false, 0})) << "0 is no time";
    EXPECT_EQ(state.CupBestTicks, 9500);

    EXPECT_EQ(WeeklyCup::WorldFor(-1, 5), 4);
    EXPECT_EQ(WeeklyCup::SeedFor(1), 90001u - 1640531535u);
}

TEST(CupGroups, AGroupPaysOnceAfterItsWeek)
{
    const LiveConfig config;
    MetaState state;
    Wallet wallet(0, 0);
    state.CupGroupWeek = 9;
    state.CupGroup = 4;
    CupGroups::Roll(state, 9);
    EXPECT_EQ(state.CupGroup, 4);
    EXPECT_FALSE(CupGroups::RewardDue(state, 10)) << "the week hasn't rolled yet";
    CupGroups::Roll(state, 10);
    EXPECT_EQ(state.CupGroup, -1);
    ASSERT_TRUE(CupGroups::RewardDue(state, 10));
    EXPECT_EQ(CupGroups::Grant(state, wallet, 2, config).Badge, "C9.2");
    EXPECT_FALSE(CupGroups::RewardDue(state, 10));
    EXPECT_EQ(wallet.Gems(), 20);
    EXPECT_THAT(state.Badges, ElementsAre("C9.2"));

    state.CupGroupWeek = 9;
    state.CupGroup = 4;
    CupGroups::Roll(state, 10);
    EXPECT_FALSE(CupGroups::RewardDue(state, 10)) << "week 9 was paid";
}

TEST(CupGroups, RanksByTimeThenById)
{
    std::vector<CupEntry> board = {{"b", "", 0, 700}, {"c", "", 0, 600}, {"a", "", 0, 700}};
    CupGroups::Sort(board);
    EXPECT_EQ(CupGroups::RankOf(board, "a"), 2);
    EXPECT_EQ(CupGroups::RankOf(board, "x"), 0);
    EXPECT_EQ(CupGroups::RankOf(board, ""), 0);

    const LiveConfig config;
    const std::int32_t coins[] = {0, 0, 0, 0, 200, 200, 200, 200, 200, 200, 200, 0};
    const std::int32_t gems[] = {0, 30, 20, 10, 0, 0, 0, 0, 0, 0, 0, 0};
    for (std::int32_t rank = 0; rank <= 11; ++rank)
    {
        EXPECT_EQ(CupGroups::RewardFor(rank, 9, config).Coins, coins[rank]) << rank;
        EXPECT_EQ(CupGroups::RewardFor(rank, 9, config).Gems, gems[rank]) << rank;
    }
    for (const auto& [ticks, valid] : {std::pair{599, false}, {600, true}, {60000, true}, {60001, false}})
        EXPECT_EQ(CupGroups::ValidTicks(ticks), valid) << ticks;
}

TEST(Elite, AWindowIsSettledOnce)
{
    std::vector<EliteEntry> list = {{"a", "", 0, 2600}, {"b", "", 0, 2600}, {"c", "", 0, 2700}};
    EliteCodec::Sort(list);
    EXPECT_EQ(EliteCodec::RankOf(list, "b"), 2) << "of equal ratings the larger id leads";

    MetaState state;
    state.ElitePublishedWindow = 11;
    EliteRanks::Roll(state, 11);
    EXPECT_EQ(state.ElitePublishedWindow, 11);
    EliteRanks::Roll(state, 12);
    EXPECT_FALSE(EliteRanks::RewardDue(state, 11));
    ASSERT_TRUE(EliteRanks::RewardDue(state, 12));
    EXPECT_EQ(EliteRanks::Grant(state, 11, 1), "E11.1");
    EXPECT_EQ(EliteRanks::Grant(state, 11, 1), "E11.1");
    EXPECT_EQ(EliteRanks::Grant(state, 12, 101), "");
    EXPECT_FALSE(EliteRanks::RewardDue(state, 12));
    EXPECT_THAT(state.Badges, ElementsAre("E11.1"));
    EXPECT_THAT(state.Owned, ElementsAre("Blimp"));
}

TEST(LiveCup, GoesRoundWorldsAndLevels)
{
    const std::tuple<std::int32_t, std::int32_t, std::int32_t> tracks[] = {
        {0, 0, 2}, {5, 0, 3}, {7, 2, 3}, {40, 0, 2}, {-1, 4, 9}};
    for (const auto& [week, world, level] : tracks)
    {
        EXPECT_EQ(LiveCup::TrackFor(week).WorldIndex, world) << week;
        EXPECT_EQ(LiveCup::TrackFor(week).LevelIndex, level) << week;
    }
}

TEST(LiveCup, SharesOutAGroupInBands)
{
    const auto bands = [](std::int32_t size)
    {
        std::string text;
        for (std::int32_t rank = 1; rank <= size; ++rank)
            text += std::to_string(LiveCup::BandFor(rank, size));
        return text;
    };
    EXPECT_EQ(bands(30), "333222222211111111110000000000");
    EXPECT_EQ(bands(9), "222111000");
    EXPECT_EQ(LiveCup::BandFor(0, 30), 0);
    EXPECT_EQ(LiveCup::BandFor(1, 0), 0);
    EXPECT_EQ(LiveCup::BandFor(1, 2147483647), 3);
}

TEST(LiveCup, RanksByPointsPlacesAndTime)
{
    const auto row = [](std::string id, std::int32_t points, std::int32_t firsts, std::int32_t ticks)
    {
        CupRow result;
        result.Id = std::move(id);
        result.Points = points;
        result.Firsts = firsts;
        result.BestTicks = ticks;
        return result;
    };
    std::vector<CupRow> rows = {row("f", 6, 0, 900),  row("e", 10, 1, -1), row("d", 10, 1, 800),
                                row("c", 10, 1, 800), row("b", 10, 2, -1), row("a", 12, 0, -1)};
    LiveCup::Rank(rows);
    std::string order;
    for (const CupRow& r : rows)
        order += r.Id;
    EXPECT_EQ(order, "abcdef");
    EXPECT_EQ(rows.back().Rank, 6);

    CupRow mine;
    LiveCup::Add(mine, 10, 1, true, false, 900);
    LiveCup::Add(mine, 6, 2, true, true, 500);
    LiveCup::Add(mine, 6, 2, true, false, 950);
    EXPECT_EQ(std::tuple(mine.Points, mine.Races, mine.Firsts, mine.Seconds, mine.BestTicks),
              std::tuple(22, 3, 1, 1, 900));

    const std::int32_t points[] = {0, 10, 6, 3, 1, 0};
    for (std::int32_t rank = 0; rank <= 5; ++rank)
        EXPECT_EQ(LiveCup::PointsFor(rank, true, false), points[rank]) << rank;
    EXPECT_EQ(LiveCup::PointsFor(1, false, false), 0);
    EXPECT_EQ(LiveCup::PointsFor(1, true, true), 0);
}

TEST(LiveCup, SaysHowMuchTimeIsLeft)
{
    using LiveCup::LeftUnit, LiveCup::TimeSpan;
    const std::pair<std::int64_t, TimeSpan> cases[] = {
        {0, {1, LeftUnit::Minutes}},         {59 * Minute + 30'000, {60, LeftUnit::Minutes}},
        {Hour, {60, LeftUnit::Minutes}},     {90 * Minute, {2, LeftUnit::Hours}},
        {24 * Hour, {24, LeftUnit::Hours}},  {25 * Hour, {2, LeftUnit::Days}},
        {INT64_MIN, {1, LeftUnit::Minutes}}, {INT64_MAX, {2147483647, LeftUnit::Days}},
    };
    for (const auto& [end, left] : cases)
        EXPECT_EQ(LiveCup::Left(end, 0), left) << end;
    const std::pair<std::int64_t, TimeSpan> clocks[] = {{INT64_MIN, {1, LeftUnit::Minutes}},
                                                        {Hour - 1, {59, LeftUnit::Minutes}},
                                                        {2 * Hour - 1, {1, LeftUnit::Hours}},
                                                        {48 * Hour - 1, {1, LeftUnit::Days}}};
    for (const auto& [end, left] : clocks)
        EXPECT_EQ(LiveCup::WholeLeft(end, 0), left) << end;
    // 2026-09-20 is a Sunday; the cup ends with it.
    EXPECT_EQ(LiveCup::TimeLeft(2959, std::int64_t{20716} * 24 * Hour), (TimeSpan{24, LeftUnit::Hours}));
}

TEST(LiveCup, LetsInWhoHasANameStarsAndRacesLeft)
{
    const LiveConfig config;
    EXPECT_EQ(LiveCup::Gate(2, 9, 0, config), "no_nickname");
    EXPECT_EQ(LiveCup::Gate(3, 4, 0, config), "cup_locked");
    EXPECT_EQ(LiveCup::Gate(3, 5, 10, config), "no_entries");
    EXPECT_EQ(LiveCup::Gate(3, 5, 9, config), "");
}

TEST(LiveCupMirror, MovesOnBetweenReplies)
{
    const LiveConfig config;
    MetaState state;
    CupLiveState server;
    server.Week = 41;
    server.Used = 9;
    server.Stars = 3;
    server.Past = {{.Week = 40, .Rank = 2, .Item = {}}, {.Week = 39, .Rank = 4, .Item = {}}};
    LiveCupMirror::Apply(state, server);
    LiveCupMirror::Apply(state, {});
    EXPECT_EQ(state.CupLive.Week, 41) << "a state without a week is none";
    EXPECT_THAT(state.Badges, ElementsAre("C40.2"));

    state.LeagueStarWeek = 41;
    state.LeagueStars = 2;
    EXPECT_EQ(LiveCupMirror::Current(state, 41, config).Stars, 3);
    LiveCupMirror::RaceStarted(state, 41, config);
    LiveCupMirror::RaceStarted(state, 41, config);
    EXPECT_EQ(state.CupLive.Used, 10);
    EXPECT_EQ(LiveCupMirror::Predict(state, 41, config, 2, true), 6);
    EXPECT_EQ(state.CupLive.Points, 6);

    const CupLiveState next = LiveCupMirror::Current(state, 42, config);
    EXPECT_EQ(std::tuple(next.Used, next.Points, next.Races, next.Past.size()), std::tuple(0, 0, 0, 2u));

    state.CupResultSeenWeek = 39;
    EXPECT_EQ(LiveCupMirror::TakeResults(state)->Week, 40);
    EXPECT_FALSE(LiveCupMirror::DueResult(state));
}

TEST(CupLiveCodec, ReadsStateAndStandings)
{
    const auto view = CupLiveCodec::View(R"({"week": 41, "lg": 2, "track": {"w": 3}, "special": true, "theme": "buz",
        "name": {"tr": "  <b>Kı\u0007ş</b> Kupası\u200b ", "en": "A name of thirty units, or more than that"},
        "past": [{"week": 40, "rank": 1, "full": true}, {"week": 39}, {"week": -1, "rank": 1}],
        "rows": [{"id": "a", "p": 12, "c1": 1}, {"n": "nobody"}]})");
    ASSERT_TRUE(view);
    EXPECT_EQ(view->State.League, 2);
    EXPECT_EQ(view->State.Max, 10);
    EXPECT_EQ(view->State.TrackWorld, 3);
    EXPECT_EQ(view->State.TrackLevel, 2);
    EXPECT_EQ(view->State.Theme, "buz");
    EXPECT_EQ(view->State.NameTr, "bKış/b Kupası");
    EXPECT_EQ(view->State.NameEn, "A name of thirty units,");
    ASSERT_EQ(view->State.Past.size(), 1u);
    EXPECT_TRUE(view->State.Past[0].ItemFull);
    ASSERT_EQ(view->Rows.size(), 1u);
    EXPECT_EQ(view->Rows[0].Firsts, 1);
    EXPECT_EQ(view->Rows[0].BestTicks, -1);

    EXPECT_FALSE(CupLiveCodec::View(R"({"lg": 2})"));
    const auto plain = CupLiveCodec::View(R"({"week": 1, "theme": "BUZ", "name": {"tr": "x"}})");
    EXPECT_EQ(plain->State.Theme + plain->State.NameTr, "");

    const auto wild = CupLiveCodec::View(R"({"week": 1, "need": -2147483648, "p": 1e300, "track": {"l": 99},
        "past": [{"week": 0, "rank": 1, "crowns": -5}], "rows": [{"id": "a", "e": -3, "p": -1}]})");
    EXPECT_EQ(wild->State.Need, 0);
    EXPECT_EQ(wild->State.Points, 1'000'000);
    EXPECT_EQ(wild->State.TrackLevel, 10);
    EXPECT_EQ(wild->State.Past.at(0).Crowns, 0);
    EXPECT_EQ(wild->Rows.at(0).Element, 0);
    EXPECT_EQ(wild->Rows.at(0).Points, 0);
}

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Core/Meta/Cups/LeagueHistory.h"
#include "Core/Meta/Cups/LeagueMirror.h"
#include "Core/Meta/Save/MetaState.h"

using namespace Tornik::Core::Meta;
using testing::ElementsAre;

TEST(LeagueHistory, KeepsTheLastFiveRaces)
{
    MetaState state;
    LeagueHistory::Push(state, -37, 2, 3);
    EXPECT_THAT(state.LeagueRecent, ElementsAre(3'024'963));
    EXPECT_EQ(LeagueHistory::At(state, 0), (LeagueRace{-37, 2, 3}));
    LeagueHistory::Push(state, 6000, 120, 0);
    EXPECT_EQ(LeagueHistory::At(state, 0), (LeagueRace{4999, 99, 0}));
    for (std::int32_t delta = 1; delta <= 4; ++delta)
        LeagueHistory::Push(state, delta, 1, 0);
    EXPECT_EQ(LeagueHistory::Count(state), 5);
    EXPECT_EQ(LeagueHistory::At(state, 0).Delta, 4);
    EXPECT_EQ(LeagueHistory::At(state, 4).Delta, 4999);
}

TEST(LeagueMirror, TellsWhichLeagueASeasonEndedIn)
{
    MetaState state;
    state.Rating = 1750; // league 3
    state.SeasonBestLeague = 2;
    state.RatingSeason = 4;
    state.ElitePublishedWindow = 11;
    LeagueCore core;
    core.Season = 5;
    core.Rating = 1600;
    core.Clock = 1;
    EXPECT_EQ(LeagueMirror::Apply(state, core, 12), -1) << "there was no season clock yet";
    EXPECT_EQ(state.ElitePendWindow, 11);
    EXPECT_EQ(state.ElitePublishedWindow, 12);
    EXPECT_EQ(state.ElitePublishedRating, 1600);

    state.Rating = 1750;
    state.SeasonBestLeague = 2;
    EXPECT_EQ(LeagueMirror::Apply(state, core, 12), -1);
    state.Rating = 1750;
    core.Season = 6;
    core.Recent = {1, 2};
    core.Stars = -2'147'483'647;
    EXPECT_EQ(LeagueMirror::Apply(state, core, 12), 3);
    EXPECT_EQ(state.LeagueStars, 0) << "as in a file, whatever the backend says";
    EXPECT_EQ(state.Rating, 1600);
    EXPECT_THAT(state.LeagueRecent, ElementsAre(1, 2));
}

TEST(LeagueMirror, ReportsEveryPenaltyOnce)
{
    const auto result = [](std::int64_t at, std::int32_t delta, bool penalty, bool cup)
    {
        LeagueResultInfo info;
        info.At = at;
        info.Delta = delta;
        info.Penalty = penalty;
        info.Cup = cup;
        return info;
    };
    MetaState state;
    const LeagueResultInfo first[] = {result(10, -12, true, false)};
    EXPECT_EQ(LeagueMirror::NewPenalty(state, first), 0) << "the first look only marks the time";
    EXPECT_EQ(state.LeagueSeenAt, 10);
    const LeagueResultInfo next[] = {result(10, -12, true, false), result(30, -7, true, false),
                                     result(20, -5, true, false), result(21, -9, true, true),
                                     result(22, -9, false, false)};
    EXPECT_EQ(LeagueMirror::NewPenalty(state, next), -12);
    EXPECT_EQ(LeagueMirror::NewPenalty(state, next), 0);
    EXPECT_EQ(LeagueMirror::NewPenalty(state, {}), 0);
}

TEST(LeagueCodec, ReadsAReplyAndSkipsWhatIsBroken)
{
    const auto reply = LeagueCodec::Parse(R"({
        "league": {"elite": 7, "core": {"rating": 1812.9, "mu": 25.5, "season": "x", "recent": [3024963, "x", 5000], "rated": 1e30},
                   "results": [{"rid": "a", "at": 5, "delta": -12, "penalty": true, "void": 1}, {"at": 6}, 3]},
        "wallet": {"coins": 40}, "wheels": {"pending": [{"id": "w", "at": 9}]}, "cup": {"week": 41}, "cal": {"got": 3}})");
    ASSERT_TRUE(reply);
    EXPECT_EQ(reply->Core.Rating, 1812);
    EXPECT_EQ(reply->Core.Rated, 2147483647);
    EXPECT_EQ(reply->Core.Mu, 25.5);
    EXPECT_EQ(reply->Core.Season, -1);
    EXPECT_THAT(reply->Core.Recent, ElementsAre(3'024'963, 5000));
    EXPECT_EQ(reply->Elite, 7);
    ASSERT_EQ(reply->Results.size(), 1u);
    EXPECT_TRUE(reply->Results[0].Penalty);
    EXPECT_FALSE(reply->Results[0].Void);
    EXPECT_EQ(reply->Wallet->Coins, 40);
    EXPECT_EQ(reply->Wheels->Pending[0].Id, "w");
    EXPECT_EQ(reply->Cup->Week, 41);
    EXPECT_EQ(reply->Cal->Got, 3);
    EXPECT_EQ(reply->Cal->Season, -1);

    const auto bare = LeagueCodec::Parse(R"({"league":{"core":{}},"wheels":{},"cup":{},"cal":[]})");
    ASSERT_TRUE(bare);
    EXPECT_FALSE(bare->Wallet || bare->Wheels || bare->Cup || bare->Cal);
    EXPECT_EQ(bare->Core.Rating, 1000);
    const auto wild = LeagueCodec::Parse(
        R"({"league":{"core":{"recent":[1,2,3,4,5,6]},"results":[{"rid":"a","delta":-2147483648}]}})");
    EXPECT_EQ(wild->Core.Recent.size(), 5u);
    EXPECT_EQ(wild->Results.at(0).Delta, -4999);
    for (const char* text : {"", "[]", R"({"league":{},"wallet":{"coins":4}})", R"({"league":{"core":[]}})"})
        EXPECT_FALSE(LeagueCodec::Parse(text)) << text;
}

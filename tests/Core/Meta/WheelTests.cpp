#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Shop/RewardWheel.h"
#include "Core/Meta/Shop/WheelCodec.h"
#include "Core/Meta/Shop/WheelGuide.h"
#include "Core/Meta/Shop/WheelOutlook.h"

using namespace Tornik::Core::Meta;

namespace
{
RewardWheel::Slices Weighted(std::initializer_list<std::int32_t> weights)
{
    RewardWheel::Slices slices;
    for (const std::int32_t weight : weights)
        slices.push_back({.Tier = 1, .Amount = 10, .Weight = weight, .Kind = "coins", .Rarity = {}});
    return slices;
}

PendingWheel Wheel(std::string id, std::int64_t at, std::int32_t tier = 1)
{
    return {.Id = std::move(id), .Src = "cup", .Ref = "7", .Tier = tier, .At = at};
}
}

TEST(RewardWheel, AnInterruptedOpeningComesFirst)
{
    MetaState state;
    RewardWheel::Mirror(state, {Wheel("b", 20), Wheel("", 1), Wheel("x", 2, 4), Wheel("y", 3, -1), Wheel("a", 10)},
                        Weighted({1}));
    EXPECT_EQ(RewardWheel::Count(state), 2);
    EXPECT_EQ(RewardWheel::Next(state)->Id, "a");

    RewardWheel::BeginOpen(state, *RewardWheel::Find(state.Wheels, "b"));
    EXPECT_EQ(RewardWheel::Count(state), 2);
    EXPECT_EQ(RewardWheel::Next(state)->Id, "b");
    RewardWheel::Mirror(state, {}, {});
    EXPECT_EQ(RewardWheel::Count(state), 1) << "the answer to the opening is still awaited";
    EXPECT_EQ(RewardWheel::Next(state)->Id, "b");
    EXPECT_EQ(state.WheelSlices.size(), 1u) << "a reply without tables keeps the known ones";

    RewardWheel::EndOpen(state, "a");
    EXPECT_TRUE(RewardWheel::Opening(state));
    RewardWheel::EndOpen(state, "b");
    EXPECT_EQ(RewardWheel::Next(state), nullptr);
}

TEST(RewardWheel, ShowsRoundedChancesThatAddUp)
{
    for (const auto& [weights, percents] : std::vector<std::pair<std::vector<int>, std::vector<int>>>{
             {{1, 1, 2}, {25, 25, 50}},
             {{1, 7}, {12, 88}}, // halves go to the even neighbour
             {{1, 1, 1}, {34, 33, 33}},
             {{5, 5, 5, 5, 5, 5}, {16, 16, 17, 17, 17, 17}},
             {{1, 999}, {0, 100}},
             {{}, {}}})
    {
        RewardWheel::Slices slices;
        for (const int weight : weights)
            slices.push_back({.Tier = 1, .Amount = 10, .Weight = weight, .Kind = "coins", .Rarity = {}});
        EXPECT_EQ(RewardWheel::Percents(slices), percents);
    }
}

TEST(RewardWheel, StopsOnTheSliceThatWasWon)
{
    const auto slices = Weighted({1, 3, 2, 7, 5});
    for (std::int32_t i = 0; i < 5; ++i)
        for (const float u : {0.0f, 0.5f, 1.0f})
            EXPECT_EQ(RewardWheel::SliceAt(slices, RewardWheel::RestAngle(slices, i, u)), i) << u;
    EXPECT_EQ(RewardWheel::SliceAt(slices, 0), 0);
    EXPECT_EQ(RewardWheel::SliceAt(slices, -359.9f), 4);
    EXPECT_EQ(RewardWheel::SliceAt({}, 0), -1);
    EXPECT_FLOAT_EQ(RewardWheel::RestAngle(Weighted({1, 1}), 0, 0), 360 - 180 * 0.2f);
    EXPECT_FLOAT_EQ(RewardWheel::RestAngle(Weighted({1, 1}), 0, 1), 360 - 180 * 0.8f);
    EXPECT_FLOAT_EQ(RewardWheel::LandingPoint(""), 0.261f);

    for (const float angle : {0.0f, 77.0f, 300.0f}) // of a wheel that turns already
    {
        const auto turn = RewardWheel::Plan(angle, 720, RewardWheel::RestAngle(slices, 2, 0.5f), 3.2f);
        EXPECT_EQ(RewardWheel::SliceAt(slices, angle + turn.Travel), 2) << angle;
    }
    const auto stop = RewardWheel::Plan(0, 720, 10, 3.2f);
    EXPECT_FLOAT_EQ(stop.Travel, 1090);
    EXPECT_NEAR(stop.Seconds, 4.54f, 0.01f);
    EXPECT_NEAR(RewardWheel::Ease(0.001f, stop.Seconds) * stop.Travel / 0.001f, 720, 1) << "no jerk at the start";
    EXPECT_FLOAT_EQ(RewardWheel::Ease(9, stop.Seconds), 1);
}

TEST(WheelGuide, TellsWhereATierIsWon)
{
    const LiveConfig config;
    EXPECT_THAT(WheelGuide::SeasonLeagues(2), testing::ElementsAre(3, 4));
    EXPECT_EQ(WheelGuide::LeagueStars(1, config), 15);
    EXPECT_EQ(WheelGuide::LeagueStars(2, config), 30);
    EXPECT_EQ(WheelGuide::LeagueStars(3, config), 0);
    EXPECT_EQ(WheelGuide::CupRanks(3, 30), (RankRange{1, 3}));
    EXPECT_EQ(WheelGuide::CupRanks(0, 30), (RankRange{21, 30}));
    EXPECT_EQ(WheelGuide::CupRanks(3, 9), RankRange());
    EXPECT_EQ(WheelGuide::CupRanks(2, 9), (RankRange{1, 3}));
    EXPECT_EQ(WheelGuide::CupRanks(4, 30), RankRange());
}

TEST(WheelOutlook, LeadsToTheNextWheel)
{
    const LiveConfig config;
    MetaState state;
    state.RacesPlayed = 1;
    EXPECT_EQ(WheelOutlook::Of(state, 5, config), (WheelNext{WheelNextKind::LeagueLocked, 0, 1, 0, 15, 2}));
    state.RacesPlayed = 9;
    state.LeagueStarWeek = 5;
    state.LeagueStars = 4;
    EXPECT_EQ(WheelOutlook::Of(state, 5, config), (WheelNext{WheelNextKind::Earning, 0, 1, 4, 15, 0}));
    EXPECT_EQ(WheelOutlook::Of(state, 6, config), (WheelNext{WheelNextKind::Earning, 0, 1, 0, 15, 0}));
    state.LeagueStarClaimed = 1;
    EXPECT_EQ(WheelOutlook::Of(state, 5, config), (WheelNext{WheelNextKind::Earning, 0, 2, 4, 30, 0}));
    state.LeagueStars = 30;
    EXPECT_EQ(WheelOutlook::Of(state, 5, config), (WheelNext{WheelNextKind::WeekDone, 0, 1, 30, 30, 0}));
    state.Wheels = {Wheel("a", 1, 3)};
    EXPECT_EQ(WheelOutlook::Of(state, 5, config), (WheelNext{WheelNextKind::Pending, 1, 3, 0, 0, 0}));
}

TEST(WheelCodec, ReadsTablesByTier)
{
    const auto view =
        WheelCodec::ParseView(R"({"pending": [{"id": "a", "src": "cup", "ref": "7", "tier": 2, "at": 5}, {"id": ""}, 4],
        "tables": [[{"kind": "coins", "amount": 50, "weight": 3}], "none", [{"kind": "cosmetic", "weight": 1, "rarity": [2, "x", 3]},
                   {"kind": "gems", "weight": 0}, {"weight": 2}]]})");
    ASSERT_TRUE(view);
    EXPECT_THAT(view->Pending, testing::ElementsAre(PendingWheel{"a", "cup", "7", 2, 5}));
    EXPECT_THAT(view->Slices,
                testing::ElementsAre(WheelSlice{0, 50, 3, "coins", {}}, WheelSlice{2, 0, 1, "cosmetic", {2, 3}}));
    EXPECT_FALSE(WheelCodec::ParseView(R"({"tables": []})"));

    std::string slices = R"({"kind": "coins", "amount": -7, "weight": 2147483647})";
    for (int i = 0; i < 400; ++i)
        slices += R"(,{"kind": "coins", "amount": 1e9, "weight": 1})";
    const auto wild = WheelCodec::ParseView(R"({"pending": [], "tables": [[)" + slices + "], [" + slices + "]]}");
    ASSERT_EQ(wild->Slices.size(), 48u);
    EXPECT_EQ(wild->Slices[0], (WheelSlice{0, 0, 1'000'000, "coins", {}}));
    EXPECT_EQ(wild->Slices[47], (WheelSlice{1, 1'000'000, 1, "coins", {}}));
}

TEST(WheelCodec, ReadsWhatAWheelBrought)
{
    const auto reply =
        WheelCodec::ParseOpen(R"({"reward": {"slice": 1, "kind": "cosmetic", "item": "Kite", "dup": 1}, "tier": 2,
        "slices": [{"kind": "coins", "weight": 3}], "pending": [], "replay": true, "state": {"coins": 9}})");
    ASSERT_TRUE(reply);
    EXPECT_EQ(reply->Reward.Item, "Kite");
    EXPECT_FALSE(reply->Reward.Dup) << "1 is not true";
    EXPECT_TRUE(reply->Replay);
    EXPECT_EQ(reply->Slices.at(0).Tier, 2);
    EXPECT_EQ(reply->State->Coins, 9);
    EXPECT_FALSE(WheelCodec::ParseOpen(R"({"reward": []})"));
    const auto late = WheelCodec::ParseOpen(
        R"({"reward": {"slice": 2}, "slices": [{"kind": "gems", "weight": 0}, {"kind": "coins", "weight": 3},
        {"kind": "crowns", "weight": 1}]})");
    EXPECT_EQ(late->Slices.at(static_cast<std::size_t>(late->Reward.Slice)).Kind, "crowns");
    EXPECT_FALSE(late->Pending) << "it doesn't say which wheels wait";
}

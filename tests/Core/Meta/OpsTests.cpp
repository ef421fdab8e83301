#include <gtest/gtest.h>
#include <limits>

#include "Base/Records.h"
#include "Core/Meta/News/OpeningSong.h"
#include "Core/Meta/News/OpsRules.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Season/DayIndex.h"

using namespace Tornik::Core::Meta;

TEST(OpsRules, ReadsTheStateOfOperations)
{
    EXPECT_FALSE(OpsRules::Parse(R"({"cfg": 3})"));
    const auto bare = OpsRules::Parse(R"({"now": "x"})");
    ASSERT_TRUE(bare);
    EXPECT_FALSE(OpsRules::MaintenanceOn(*bare, 0) || OpsRules::NoticeVisible(*bare, 0, ""));

    const auto state =
        OpsRules::Parse(R"({"now": 5, "cfg": 9, "maintenance": {}, "notice": {"id": "n", "until": 100, "en": "Hi"}})");
    ASSERT_TRUE(state);
    EXPECT_TRUE(OpsRules::MaintenanceOn(*state, INT64_MAX)) << "no end was given";
    EXPECT_TRUE(OpsRules::NoticeVisible(*state, 99, "old"));
    EXPECT_FALSE(OpsRules::NoticeVisible(*state, 100, "old"));
    EXPECT_FALSE(OpsRules::NoticeVisible(*state, 99, "n"));
    EXPECT_EQ(OpsRules::Pick("Selam", "Hi", true) + OpsRules::Pick("Selam", "", true), "HiSelam");
}

TEST(OpsRules, AsksForAnUpdateOnlyWhereThereIsAStore)
{
    OpsState state;
    state.MinBuildAndroid = "20260914.1200";
    for (const char* build : {"20260914.1159", "dev", "20260914.12000", "2026091a.1300", "20260914-1300", ""})
        EXPECT_TRUE(OpsRules::UpdateRequired(state, "android", build)) << build;
    for (const char* build : {"20260914.1200", "20260914.1201", "20270101.0000"})
        EXPECT_FALSE(OpsRules::UpdateRequired(state, "android", build)) << build;
    EXPECT_FALSE(OpsRules::UpdateRequired(state, "ios", "dev"));
    EXPECT_FALSE(OpsRules::UpdateRequired(state, "", "dev"));
}

TEST(OpsRules, TakesTheAnswerForHalfway)
{
    EXPECT_EQ(OpsRules::ClockOffset(150, 100, 140), 30);
    EXPECT_EQ(OpsRules::ClockOffset(150, 100, 141), 30);
    constexpr std::int64_t now = 1'800'000'000'000;
    for (const std::int64_t wrong :
         {std::numeric_limits<std::int64_t>::min(), std::numeric_limits<std::int64_t>::max()})
    {
        const std::int64_t there = now + OpsRules::ClockOffset(wrong, now, now);
        EXPECT_TRUE(there >= 0 && DayIndex::FromUtc(there) <= 1'000'000) << there;
    }
}

TEST(OpsRules, TheConfigurationFileSetsTheLiveConfiguration)
{
    const auto file = [](const char* json) { return OpsRules::ConfigFile(MiniJson::Parse(json), 7); };
    EXPECT_EQ(file(R"({"a": 1.9, "b": true, "c": "text", "d": -2.5, "e": [1], "f": null})"),
              R"({"a":1,"b":true,"d":-2,"_version":7})");
    EXPECT_EQ(OpsRules::ConfigFileVersion(file("{}")), 7);
    EXPECT_EQ(OpsRules::ConfigFileVersion("{"), 0);

    LiveConfig config;
    Tornik::FromJson(file(R"({"CupRaces": 6, "Camp": false, "GoalCoins": "many"})"), config);
    EXPECT_EQ(config.CupRaces, 6);
    EXPECT_FALSE(config.Camp);
    EXPECT_EQ(config.GoalCoins, LiveConfig().GoalCoins);
}

TEST(OpeningSong, KeepsToTheAlbum)
{
    const std::vector<std::string> album = {"first", "slow-lap-home"};
    const std::vector<std::string> other = {"first", "second"};
    EXPECT_EQ(OpeningSong::Resolve("shuffle", {}), "shuffle");
    EXPECT_EQ(OpeningSong::Resolve("first", {}), "slow-lap-home");
    EXPECT_EQ(OpeningSong::Resolve("", album), "slow-lap-home");
    EXPECT_EQ(OpeningSong::Resolve("first", album), "first");
    EXPECT_EQ(OpeningSong::Resolve("gone", other), "first");
}

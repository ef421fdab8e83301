#include <gtest/gtest.h>
#include <limits>
#include <set>

#include "Base/Text.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Save/MetaState.h"

namespace Tornik::Core::Meta
{
namespace
{
constexpr std::int64_t Odd64 = (std::int64_t{1} << 53) + 1; // no double holds it

struct Anything
{
    template <typename T>
    operator T() const;
};

// How many members a record has.
template <typename Record, typename... Earlier>
consteval std::size_t Members(Earlier... earlier)
{
    if constexpr (requires { Record{earlier..., Anything()}; })
        return Members<Record>(earlier..., Anything());
    else
        return sizeof...(earlier);
}

// Of the record and of those in it.
template <typename Record>
void ExpectARowForEveryMember(std::string_view name)
{
    const Record record;
    std::set<const void*> saved;
    Records::ForEachField<Record>(
        [&]<typename Value>(std::string_view field, Value Record::*member)
        {
            saved.insert(&(record.*member));
            if constexpr (IsRecord<Value>)
                ExpectARowForEveryMember<Value>(field);
            else if constexpr (Records::IsList<Value>::value)
                if constexpr (IsRecord<typename Value::value_type>)
                    ExpectARowForEveryMember<typename Value::value_type>(field);
        });
    EXPECT_EQ(saved.size(), Members<Record>())
        << name << ": a member without a row in Fields is neither saved nor read.";
}

TEST(MetaState, HasARowForEveryMember)
{
    ExpectARowForEveryMember<MetaState>("MetaState");
    ExpectARowForEveryMember<LiveConfig>("LiveConfig");
}

TEST(MetaState, KeepsEveryFieldInItsPlace)
{
    std::vector<std::string_view> names;
    Records::ForEachField<MetaState>([&](std::string_view name, auto) { names.push_back(name); });

    // Members written later stand later, and what is read back is what was written.
    MetaState state;
    state.Coins = Odd64;
    state.PassRecapGems = std::numeric_limits<std::int64_t>::min();
    state.Sfx = 0.1f;
    state.SkillMu = 1.0 / 3;
    state.AdConsentAnswer = 2;
    state.Nick = "Çiğdem \"\\\n\u2028 🏁";
    state.Owned = {"Cap_Red", "", "Board_Red~yol"};
    state.PendingClaims = {{"abcdef:1", "login", "Medal_Snow", 40, Odd64, 7, "3.20.1"}};
    state.CupLive.Past = {{.Week = 12, .Item = "Ferry", .ItemFull = true}};
    state.WheelOpening.Id = "w1";
    const std::string json = ToJson(state);
    EXPECT_TRUE(json.starts_with("{\"Version\":22,\"Coins\":9007199254740993,\"Gems\":0,"));
    std::size_t at = 0;
    for (const std::string_view name : names)
    {
        at = json.find("\"" + std::string(name) + "\":", at);
        ASSERT_NE(at, std::string::npos) << name;
    }
    MetaState read;
    FromJson(json, read);
    EXPECT_EQ(read, state);
}

TEST(MetaState, ReadsWhatFitsAndKeepsTheRest)
{
    MetaState state;
    FromJson(
        R"({"Later":{"a":[1]},"Coins":12,"Rating":"high","Element":4294967299,"Owned":["A",5,null],"Equipped":null})",
        state);
    MetaState expected;
    expected.Coins = 12;
    expected.Element = std::numeric_limits<std::int32_t>::max();
    expected.Owned = {"A", "", ""};
    EXPECT_EQ(state, expected);
    EXPECT_EQ(state.Rating, 1000);
    EXPECT_EQ(state.Equipped.size(), 40u);
}

TEST(MetaState, KeepsTheBestOfEachStoryLevel)
{
    MetaState state;
    EXPECT_FALSE(state.RecordBest(0, 1, 0, 900));
    EXPECT_FALSE(state.RecordBest(0, 1, 3, 0));
    EXPECT_TRUE(state.BestRank.empty());
    EXPECT_TRUE(state.RecordBest(0, 1, 3, 900));
    EXPECT_FALSE(state.RecordBest(0, 1, 2, 950));
    EXPECT_TRUE(state.RecordBest(0, 1, 4, 800));
    EXPECT_EQ(state.BestRankAt(0, 1), 2);
    EXPECT_EQ(state.BestTicksAt(0, 1), 800);

    state.SetStars(2, 10, 3);
    EXPECT_EQ(state.Stars.size(), 30u);
    EXPECT_EQ(state.StarsAt(2, 10), 3);
    state.SetQuickLevel(5, 7);
    EXPECT_EQ(state.QuickLevels, (std::vector<std::int32_t>{0, 0, 0, 0, 0, 7}));
    for (const auto& [world, level] : {std::pair{0, 0}, {-1, 3}, {std::numeric_limits<std::int32_t>::max(), 10}})
    {
        state.SetStars(world, level, 1);
        EXPECT_EQ(state.StarsAt(world, level), 0);
    }
}

TEST(LiveConfig, TakesWhatTheBackendSets)
{
    LiveConfig config;
    FromJson(R"({"CupRaces":6,"_version":9})", config);
    LiveConfig expected;
    expected.CupRaces = 6;
    EXPECT_EQ(config, expected);
    FromJson(ToJson(LiveConfig()), config);
    EXPECT_EQ(config, LiveConfig());
}
}
}

#include <gtest/gtest.h>

#include "Core/Meta/Story/FtueFunnel.h"

using namespace Tornik::Core::Meta;

TEST(FtueFunnel, NamesEventsByWhatTellsThemApart)
{
    const struct
    {
        const char* Event;
        std::vector<std::pair<std::string, std::string>> Pairs;
        std::string Key;
    } cases[] = {
        {"race_start", {}, "race_start"},
        {"hint_shown", {{"id", "Jump"}}, "hint_shown:Jump"},
        {"race_end", {{"mode", "story"}, {"step", "2"}}, "race_end:2"},
        {"camp_gate_fail", {{"step", "2"}, {"why", "late"}}, "camp_gate_fail:2-late"},
        {"a.b/c d", {}, "abcd"},
        {"ğğğğğğğğğğğğğğğğğğğğğğğğğğğğğğğğğğğğğğğ🏃", {}, "ğğğğğğğğğğğğğğğğğğğğğğğğğğğğğğğğğğğğğğğ"}, // 39 and a pair
    };
    for (const auto& [event, pairs, key] : cases)
        EXPECT_EQ(FtueFunnel::KeyOf(event, pairs), key);
}

TEST(FtueFunnel, KeepsRoomForOrdinaryEvents)
{
    FtueFunnel funnel;
    for (int i = 0; i < 40; ++i)
        funnel.Observe("fail" + std::to_string(i), 1, true);
    EXPECT_EQ(funnel.DetailKeys(), FtueFunnel::DetailMaxKeys);
    for (int i = 0; i < 60; ++i)
        funnel.Observe("step" + std::to_string(i), 2);
    EXPECT_EQ(funnel.Keys(), FtueFunnel::MaxKeys);
    EXPECT_TRUE(funnel.Seen("step47"));
    EXPECT_FALSE(funnel.Seen("step48") || funnel.Seen("fail0"));
}

TEST(FtueFunnel, TellsWhenItHappenedFirstAndHowOften)
{
    FtueFunnel funnel;
    funnel.Begin(3, 90061);
    funnel.Observe("app_open", -1);
    funnel.Observe("race_start", 2.25f);
    funnel.Observe("race_start", 9);
    EXPECT_EQ(funnel.ToJson(), R"({"ses":3,"age":90061,"day":1,"ev":{"app_open":[0,1],"race_start":[2.3,2]}})");
}

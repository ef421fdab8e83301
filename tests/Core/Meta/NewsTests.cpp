#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Core/Meta/News/NewsFeed.h"
#include "Core/Meta/Save/MetaState.h"

using namespace Tornik::Core::Meta;

namespace
{
constexpr std::int64_t Day = NewsFeed::DayMs;

NewsItem Item(std::int64_t start, std::int64_t end, std::int64_t pub = 0, std::string kind = "sezon")
{
    NewsItem item;
    item.Kind = std::move(kind);
    item.Start = start;
    item.End = end;
    item.Pub = pub;
    return item;
}

std::string Reply(std::int32_t items)
{
    std::string json = R"({"at":500,"items":[{"id":"","start":1,"end":2},{"id":"x","start":2,"end":2},7)";
    for (std::int32_t i = 0; i < items; ++i)
        json += R"(,{"id":")" + std::to_string(i) + R"(","start":1,"end":900})";
    return json + "]}";
}
}

TEST(NewsFeed, ReadsAReply)
{
    const auto reply =
        NewsFeed::ParseReply(R"({"at": 7, "items": [{"id": "a", "kind": "sezon", "prio": 3e10, "start": 1, "end": 2,
        "points": ["one", 2, "three"], "img": {"key": "pano:kis"}, "cta": {"type": "game", "target": "map", "url": "https://x"}},
        {"id": "b", "start": 1, "end": 2, "points": "none", "cta": {"type": "link", "url": "https://x"}}]})");
    ASSERT_TRUE(reply);
    EXPECT_EQ(reply->At, 7);
    const NewsItem& item = reply->Items.at(0);
    EXPECT_EQ(item.Prio, 2147483647);
    EXPECT_THAT(item.Points, testing::ElementsAre("one", "three"));
    EXPECT_EQ(item.ImageKey, "pano:kis");
    EXPECT_EQ(item.Target + item.Link, "map");
    EXPECT_EQ(reply->Items.at(1).Link, "https://x");

    EXPECT_EQ(NewsFeed::ParseReply(Reply(25))->Items.size(), 20u);
    EXPECT_EQ(NewsFeed::ParseReply(Reply(25))->Items.front().Id, "0");
    EXPECT_FALSE(NewsFeed::ParseReply(R"({"at": 7})"));
    EXPECT_EQ(NewsFeed::RequestBody("", "20260914.1200", "tr"), R"({"pf":"","bld":"20260914.1200","lang":"tr"})");
}

TEST(NewsFeed, KeepsTheReplyWithWhatItWasAskedFor)
{
    const std::string file = NewsFeed::CacheFile(Reply(2), "en", "b\"1", 300);
    const auto cache = NewsFeed::ReadCache(file);
    ASSERT_TRUE(cache);
    EXPECT_EQ(cache->Identity(), "en|b\"1");
    EXPECT_EQ(cache->Items.size(), 2u);
    EXPECT_EQ(NewsFeed::Skew(*cache), 200);
    EXPECT_EQ(NewsFeed::ServerNow(*cache, 1000), 1200);
    EXPECT_EQ(NewsFeed::EdgeOnDevice(*cache), 700) << "the items end at 900 by the server's clock";
    EXPECT_FALSE(NewsFeed::ReadCache(R"({"lang":"tr","reply":"{}"})"));
}

TEST(NewsFeed, OpensWithFourLiveItemsAndMarksThemSeen)
{
    const std::vector<NewsItem> items = {Item(10, 20, 1),  Item(5, 11, 9), Item(0, 10, 99),
                                         Item(11, 12, 99), Item(0, 99),    Item(0, 99)};
    const auto active = NewsFeed::Active(items, 10);
    EXPECT_EQ(active.size(), 4u);
    EXPECT_TRUE(NewsFeed::CanOpen(active));
    EXPECT_FALSE(NewsFeed::CanOpen(std::span(active).first(3)));

    MetaState state;
    state.RacesPlayed = 2;
    EXPECT_FALSE(NewsFeed::Dot(state, active));
    state.RacesPlayed = 3;
    EXPECT_TRUE(NewsFeed::Dot(state, active));
    EXPECT_FALSE(NewsFeed::Dot(state, std::span(active).first(3))) << "nobody could read them";
    EXPECT_TRUE(NewsFeed::MarkSeen(state, active));
    EXPECT_EQ(state.NewsSeenPub, 9);
    EXPECT_FALSE(NewsFeed::MarkSeen(state, active));
    EXPECT_FALSE(NewsFeed::Dot(state, active));
}

TEST(NewsFeed, FetchesAtItsPaceAndAtTheEdgesOfItems)
{
    using namespace NewsFeed;
    EXPECT_TRUE(ShouldFetch(Never, "", 0, "a"));
    EXPECT_FALSE(ShouldFetch(1000, "a", 1000 + 599'999, "a"));
    EXPECT_TRUE(ShouldFetch(1000, "a", 1000 + 600'000, "a"));
    EXPECT_TRUE(ShouldFetch(1000, "a", 1001, "b"));
    EXPECT_TRUE(ShouldFetch(1000, "a", 999, "a")) << "the clock was moved back";

    const std::vector<NewsItem> items = {Item(10, 40), Item(20, 30)};
    const std::int64_t next[] = {NextEdge(items, 5), NextEdge(items, 10), NextEdge(items, 30), NextEdge(items, 40)};
    EXPECT_THAT(next, testing::ElementsAre(10, 20, 40, 0));
    EXPECT_FALSE(EdgeDue(0, Never, 5));
    EXPECT_FALSE(EdgeDue(70'000, 20'000, 79'999));
    EXPECT_TRUE(EdgeDue(70'000, 20'000, 80'000));
    EXPECT_EQ(WakeAt(70'000, 20'000), 81'000);
    EXPECT_EQ(WakeAt(90'000, 20'000), 91'000);
}

TEST(NewsFeed, DatesAnItem)
{
    const std::int64_t now = 100 * Day;
    const auto when = [now](std::int64_t age, std::int64_t left, const char* kind = "sezon")
    { return NewsFeed::When(Item(now - age, now + left, 0, kind), now); };
    EXPECT_EQ(when(Day - 1, 9 * Day), (NewsDate{NewsWhen::Today}));
    EXPECT_EQ(when(2 * Day, Day), (NewsDate{NewsWhen::LastDay}));
    EXPECT_EQ(when(2 * Day, Day * 3 / 2), (NewsDate{NewsWhen::DaysLeft, 2}));
    EXPECT_EQ(when(2 * Day, 7 * Day), (NewsDate{NewsWhen::DaysLeft, 7}));
    EXPECT_EQ(when(2 * Day, 7 * Day + 1), (NewsDate{NewsWhen::Date}));
    EXPECT_EQ(when(2 * Day, Day, "guncelleme"), (NewsDate{NewsWhen::Date}));
    EXPECT_EQ(NewsFeed::When(Item(INT64_MIN, INT64_MAX), now), (NewsDate{NewsWhen::Date}));
}

TEST(NewsFeed, AButtonLeadsWhereItMay)
{
    NewsItem item;
    EXPECT_EQ(NewsFeed::Button(item), NewsButton::None);
    item.Link = "https://youtube.com/x";
    EXPECT_EQ(NewsFeed::Button(item), NewsButton::Link);
    item.Target = "season";
    EXPECT_EQ(NewsFeed::Button(item), NewsButton::Game);
    item.Target = "wallet";
    EXPECT_EQ(NewsFeed::Button(item), NewsButton::None) << "the link is no way round an unknown target";
}

#include <gtest/gtest.h>
#include <string>

#include "Trials/Previews/ClanPreviewService.h"

namespace Tornik::UI
{
namespace
{
using namespace Core::Clan;

TEST(ClanPreview, HoldsALineBackAndCountsNewsAsTheClanDoes)
{
    ClanPreviewService clans;
    clans.AnyLine.emplace().Count = 12;
    clans.HoldLines = true;
    std::string answered;
    for (const char* const uid : {"ada", "bora"})
        clans.Line(uid, [&answered, uid](const auto& line) { answered += uid + std::to_string(line.value().Count); });
    EXPECT_EQ(answered, "");
    clans.ReleaseLine();
    clans.ReleaseLine();
    EXPECT_EQ(answered, "bora12");
    EXPECT_EQ(clans.LineCalls, 2);

    clans.View.emplace().V11 = true;
    clans.View->Muted = {"can"};
    int heard = 0;
    const Subscription news = clans.News().Subscribe([&heard](const auto&) { ++heard; });
    for (const char* const from : {"bora", "can", "me"})
    {
        ClanNewsItem item;
        item.Card.Kind = ClanFeedKind::Say;
        item.Card.Uid = from;
        item.Card.Message = 1;
        clans.RaiseNews(item);
    }
    EXPECT_EQ(heard, 3);
    EXPECT_EQ(clans.Unread(), 1) << "neither who is muted nor the player counts";
}
}
}

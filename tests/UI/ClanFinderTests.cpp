#include "UI/Clan/ClanFinder.h"
#include "UI/ClanTest.h"

namespace Tornik::UI
{
// ---- Other clans

TEST(ClanFinder, PutsInvitationsFirstAndNamesNoClanTwice)
{
    ClanView view;
    view.InvitedTo = {Clan("i1"), Clan("i2")};
    const ClanFindView found{.Best = {Clan("i2"), Clan("b1"), Clan("b2")}, .List = {}};
    const auto ids = [&]
    {
        std::vector<std::string> all;
        for (const ClanCard& clan : ClanFinder::Picks(view, found))
            all.push_back(clan.Cid);
        return all;
    };
    EXPECT_THAT(ids(), ElementsAre("i1", "i2", "b1"));
    view.MyCid = "c1";
    EXPECT_THAT(ids(), ElementsAre("i2", "b1", "b2"));
}

TEST_F(ClanTest, AsksToBeLetInAndTakesItBack)
{
    Clans.Own = {};
    Clans.Found = ClanFindView{.Best = {Clan("c1", ClanEntry::Request)}, .List = {}};
    Show();
    const auto press = [this]
    {
        Tap(Context.Root->Find("cl-best")->FindClass("cl__best-join")->WorldRect().Center());
        Frames(2);
        Clans.AnswerAll();
        Frames(2);
    };
    press();
    EXPECT_EQ(Toast(), "İstek gönderildi.");
    press();
    EXPECT_THAT(Clans.Asked, ElementsAre("request c1", "withdraw c1"));
    Clans.Joined = ClanReply::Failed("full");
    press();
    EXPECT_EQ(Toast(), "Bu klan dolu.");
}

TEST_F(ClanTest, LooksAgainWhenOnlyTheAnswerToJoiningWasLost)
{
    const ClanView member = std::exchange(Clans.Own, {});
    Clans.Found->Best = {Clan("c1")};
    Show();
    const auto join = [this](const char* why)
    {
        Clans.Joined = ClanReply::Failed(why);
        Tap(Context.Root->Find("cl-best")->FindClass("cl__best-join")->WorldRect().Center());
        Frames(2);
        Clans.Answer();
        Frames(2);
    };
    join("network");
    EXPECT_TRUE(Sees("cl-find"));
    Clans.IsReachable = false;
    join("member");
    Clans.AnswerAll();
    Frames(2);
    Clans.IsReachable = true;
    join("member");
    EXPECT_THAT(Clans.Asked, ElementsAre("join c1", "join c1", "join c1")) << "the line was down, the button isn't";
    Clans.Own = member; // as the backend has it
    Clans.AnswerAll();
    Frames(2);
    EXPECT_TRUE(Sees("cl-mine"));
    EXPECT_EQ(Toast(), "Bağlantı yok. Birazdan yeniden dene.")
        << "nothing newer: the player is where they wanted to be";
}

TEST_F(ClanTest, OffersToTryAgainWhenAPageIsUnknown)
{
    Clans.Ranking.reset();
    for (const auto& [tab, pane] : {std::pair{Tab::Rank, "cl-rank"}, {Tab::Find, "cl-find"}})
    {
        Clans.Found.reset();
        Show(tab);
        EXPECT_FALSE(Sees(pane));
        Clans.IsReachable = false;
        Do("cl-retry");
        ASSERT_TRUE(Sees("cl-retry"));
        Clans.IsReachable = true;
        Clans.Ranking = ClanRankView();
        Clans.Found = ClanFindView();
        Do("cl-retry");
        EXPECT_TRUE(Sees(pane));
        Sheet->Hide();
        Seconds(0.5);
    }
}

TEST_F(ClanTest, RanksAHundredAndThePlayersOwnBelow)
{
    Clans.Ranking = ClanRankView{};
    for (int i = 1; i <= 150; ++i)
        Clans.Ranking->Rows.push_back({i, 1000 - i, 0, Clan(i == 120 ? "c1" : "r" + std::to_string(i))});
    Clans.Ranking->MyRank = 120;
    Show(Tab::Rank);
    EXPECT_EQ(Context.Root->Find("cl-rank-rows")->Count(), 100);
    EXPECT_EQ(Context.Root->Find("cl-rank-own")->FindClass<Ui::Label>("cl__rank-n")->Text(), "120");
    Clans.Ranking->Rows[49].Clan.Cid = "c1"; // others race on while it shows
    Seconds(21);
    Clans.AnswerAll();
    Frames(2);
    EXPECT_EQ(Context.Root->Find("cl-rank-own")->Count(), 0);
}
}

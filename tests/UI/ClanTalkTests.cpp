#include "UI/Clan/ClanWords.h"
#include "UI/ClanTest.h"
#include "UI/Lobby/PlayerCardSheet.h"

namespace Tornik::UI
{
using testing::HasSubstr;
using testing::IsEmpty;

// ---- The talk

TEST_F(ClanTest, ShowsTheNewestFiftyAndMarksWhatIsNew)
{
    for (int i = 0; i < 70; ++i)
        Say("bora", "<b>Bora");
    Clans.Talk->Cards[68].AtMs = Clans.Talk->Cards[69].AtMs = Dates::NowMs();
    Clans.Talk->ReadMs = Dates::NowMs() - Minute / 2;
    Show();
    EXPECT_EQ(Rows().size(), 50U);
    EXPECT_EQ(Rows()[0]->FindClass<Ui::Label>("cl__ev-t")->Text(), "<b><\u2060b>Bora</b>: Yarışalım mı?");
    const auto* const mark = Context.Root->Find("cl-feed-rows")->FindClass("cl__day--new");
    ASSERT_TRUE(mark);
    const Ui::Element* const first = Rows()[0];
    auto* const list = Context.Root->Find<Ui::ScrollView>("cl-feed-list");
    list->SetOffset({0, 100});
    Frames(2);
    Clans.Online = {"bora"};
    Change();
    Hear();
    EXPECT_EQ(Rows()[0], first) << "nothing new was said";
    Say("bora", "Bora");
    Hear();
    EXPECT_NE(Rows()[0], first);
    EXPECT_EQ(list->Offset().Y, 100) << "who reads on stays where they are";
    list->SetOffset({0, 100'000});
    Frames(2);
    const float end = list->Offset().Y;
    for (int i = 0; i < 3; ++i)
        Say("can", "Can").AtMs = Dates::NowMs();
    Hear();
    Frames(3);
    EXPECT_EQ(list->Offset().Y, list->Content()->LayoutRect().Height - list->Viewport()->LayoutRect().Height)
        << "who was at the end, " << end << ", sees what comes";
}

TEST_F(ClanTest, SaysSoWhenNobodyHasSpokenYet)
{
    Clans.Talk->ReadMs = 0; // nor read
    Show();
    EXPECT_TRUE(Sees("cl-feed-quiet"));
    Say("bora", "Bora");
    Hear();
    EXPECT_FALSE(Sees("cl-feed-quiet"));
}

TEST_F(ClanTest, ReadsOnlyWhatThePlayerSees)
{
    Say("bora", "Bora");
    Show();
    Flags->OpenCreate([](const std::string&) {});
    const int reads = Clans.Reads;
    EXPECT_GT(reads, 0);
    Say("bora", "Bora");
    Hear();
    EXPECT_EQ(Clans.Reads, reads);
    Flags->Hide();
    EXPECT_EQ(Clans.Reads, reads + 1);

    auto& card = Context.Nav.Add<PlayerCardSheet>(Context); // which leaves the talk below it in sight
    card.Open(Core::Social::PlayerCard{.Id = "bora", .Nick = "Bora"});
    Seconds(1);
    Say("bora", "Bora");
    Hear();
    Seconds(1);
    EXPECT_EQ(Clans.Reads, reads + 1);
    card.Hide();
    Seconds(1);
    EXPECT_EQ(Clans.Reads, reads + 2);
}

TEST_F(ClanTest, BeginsEveryVisitWithTheLatestWord)
{
    for (int i = 0; i < 30; ++i)
        Say("bora", "Bora");
    Show();
    auto& list = *Context.Root->Find<Ui::ScrollView>("cl-feed-list");
    const float latest = list.Offset().Y;
    ASSERT_GT(latest, 0);
    const float top = list.Viewport()->WorldRect().Y;
    EXPECT_TRUE(std::ranges::any_of(Rows(), [top](const auto* row) { return std::abs(row->WorldRect().Y - top) < 1; }))
        << "no line is cut";
    list.SetOffset({});
    Press("cl-card-1");
    Frames(3);
    ASSERT_TRUE(Sees("cl-tray"));
    Sheet->Hide();
    Show();
    EXPECT_EQ(list.Offset().Y, latest);
    EXPECT_FALSE(Sees("cl-tray"));
}

TEST_F(ClanTest, LeavesANewDateInSightWhateverElseIsNew)
{
    Say("bora", "Bora"); // all that there is fits, until the date comes
    Show();
    const auto& list = *Context.Root->Find<Ui::ScrollView>("cl-feed-list");
    auto& meet = Clans.Own.Meet.emplace();
    meet.Id = 9;
    meet.Kind = 1;
    meet.AtMs = Dates::NowMs() + 10 * Minute;
    meet.EndMs = meet.AtMs + 30 * Minute;
    Clans.Changed()();
    Say("can", "Can");
    Hear(); // in the same frame
    EXPECT_EQ(list.Offset().Y, 0);
}

TEST_F(ClanTest, LetsThePlayerReadOnWhileAnswersToACardAreOpen)
{
    for (int i = 0; i < 30; ++i)
        Say("bora", "Bora");
    Show();
    auto& list = *Context.Root->Find<Ui::ScrollView>("cl-feed-list");
    list.SetOffset({});
    Press("cl-card-1");
    Frames(3);
    ASSERT_TRUE(Sees("cl-tray"));
    list.SetOffset({0, 400});
    Frames(2);
    Say("can", "Can");
    Hear();
    EXPECT_EQ(list.Offset().Y, 400);
    auto& meet = Clans.Own.Meet.emplace();
    meet.Id = 9;
    meet.Kind = 1;
    meet.AtMs = Dates::NowMs() + 10 * Minute;
    meet.EndMs = meet.AtMs + 30 * Minute;
    Change();
    EXPECT_TRUE(Sees("cl-meet"));
    EXPECT_EQ(list.Offset().Y, 400);
}

TEST_F(ClanTest, TellsNobodyWhatAnotherClanHasSaid)
{
    Say("bora", "Bora");
    Show();
    EXPECT_EQ(Rows().size(), 1U);
    Clans.News()(ClanNewsItem{.Card = Clans.Talk->Cards.back()}); // whose answer comes late
    Clans.Own.MyCid = Clans.Own.Clan->Cid = "c2";
    Clans.Talk.reset(); // nobody answers
    Change();
    EXPECT_THAT(Rows(), IsEmpty());
    Clans.AnswerAll();
    Frames(2);
    EXPECT_THAT(Rows(), IsEmpty());
}

TEST_F(ClanTest, AQuickMessageIsForAllEvenAfterARefusedOneForOne)
{
    Clans.Own.Tips = {14};
    Show();
    Press("cl-say");
    Seconds(0.4);
    Press("cl-tag");
    Frames(2);
    Tap(Context.Root->Find("cl-say-people")->FindClass("cl__say-cell--who")->WorldRect().Center());
    Frames(2);
    EXPECT_EQ(Text("cl-tag-on"), "@Bora  ×");
    Clans.Joined = ClanReply::Failed("tag_limit");
    Tap(Context.Root->Find("cl-say-grid")->FindClass("fit-grid")->Child(0)->WorldRect().Center());
    Frames(2);
    Clans.AnswerAll();
    Frames(2);
    EXPECT_THAT(Text("cl-feed-note"), HasSubstr("etiket hakkın bitti"));
    Clans.Joined = {};
    Clans.Joined.Ok = true;
    Seconds(0.4);
    Do("cl-say-tip");
    EXPECT_THAT(Clans.Asked, ElementsAre("say 1 to bora", "say 14"));
    EXPECT_EQ(Text("cl-feed-note"), "");

    Press("cl-say"); // once more to the same one
    Seconds(0.4);
    EXPECT_EQ(Text("cl-tag-on"), "@Bora  ×");
    std::erase_if(Clans.Own.Members, [](const auto& member) { return member.Uid == "bora"; });
    Change();
    EXPECT_EQ(Text("cl-tag-on"), "") << "who has left the clan hears nothing";
}

TEST_F(ClanTest, SaysNothingTwiceWhenOnlyTheAnswerWasLost)
{
    Clans.Own.Tips = {14};
    Show();
    for (const bool hasArrived : {false, true})
    {
        Clans.Asked.clear();
        Clans.Joined = ClanReply::Failed("network");
        Press("cl-say-tip");
        Frames(2);
        if (hasArrived)
            Say("ada", "Ada", 14).Kind = ClanFeedKind::Tip;
        Clans.AnswerAll();
        Frames(2);
        EXPECT_EQ(Text("cl-feed-note").empty(), hasArrived);
        EXPECT_THAT(Clans.Asked, ElementsAre("say 14"));
    }

    // Nobody answers to anything for a while.
    Clans.Talk.reset();
    Press("cl-say-tip");
    Frames(2);
    Clans.AnswerAll();
    Clans.Asked.clear();
    Press("cl-say-tip");
    Frames(2);
    Clans.Talk = ClanFeedView{.Cards = {}, .ReadMs = 1, .V11 = true};
    for (int i = 0; i < 2; ++i)
        Say("ada", "Ada", 14).Kind = ClanFeedKind::Tip;
    Clans.AnswerAll();
    Frames(2);
    EXPECT_THAT(Clans.Asked, IsEmpty());
}

TEST_F(ClanTest, ReactsOnceAndTakesItBack)
{
    Say("bora", "Bora").Reactions = {0, 2, 0, 0, 0};
    Show();
    const auto tap = [this](std::string_view part)
    {
        Tap(Rows()[0]->FindClass(part)->WorldRect().Center());
        Frames(2);
        Clans.AnswerAll();
        Frames(2);
    };
    Clans.Joined.Counts = {0, 3, 0, 0, 0};
    Clans.Joined.My = 2;
    tap("cl__re-chip");
    EXPECT_TRUE(Rows()[0]->FindClass("cl__re-chip--mine"));
    EXPECT_FALSE(Sees("cl-tray")) << "a count answers at once";
    tap("cl__ev-tm");
    ASSERT_TRUE(Sees("cl-tray"));
    Clans.Joined.Counts = {0, 2, 0, 0, 0};
    Clans.Joined.My = 0;
    tap("cl__tray-chip--mine");
    EXPECT_FALSE(Rows()[0]->FindClass("cl__re-chip--mine"));
    EXPECT_FALSE(Sees("cl-tray"));
    EXPECT_THAT(Clans.Asked, ElementsAre("react 1 2", "react 1 0"));
}

// ---- Dates

TEST_F(ClanTest, LeadsNobodyToADateWhoHasTurnedBack)
{
    auto& meet = Clans.Own.Meet.emplace();
    meet.Id = 4;
    meet.Kind = 1;
    meet.Room = "r1";
    meet.RoomState = 0;
    meet.AtMs = Dates::NowMs() - Minute;
    meet.AllMs = meet.AtMs + 5 * Minute;
    meet.EndMs = meet.AtMs + 60 * Minute;
    Sheet->Open(ClanPage::Meet);
    Sheet->Back();
    Seconds(0.5);
    Show();
    EXPECT_THAT(Clans.Asked, IsEmpty());
    Sheet->Hide();
    Sheet->Open(ClanPage::Meet);
    Clans.AnswerAll();
    EXPECT_THAT(Clans.Asked, ElementsAre("room r1"));
}

TEST_F(ClanTest, OnlyWhoLeadsChoosesTheNotice)
{
    for (const ClanRole role : {ClanRole::Member, ClanRole::Leader})
    {
        Clans.Own = Member(role);
        Clans.Own.Clan->Pin = 1;
        Show();
        Press("cl-pin-text");
        Frames(2);
        EXPECT_EQ(Sees("cl-notices"), role == ClanRole::Leader);
        Sheet->Hide();
    }
}

TEST_F(ClanTest, TheAnswerToANoticeLeavesTheFormForADateOpen)
{
    Show();
    Press("cl-pin-add");
    Press("cl-notices");
    Frames(2);
    Sheet->Back();
    Press("cl-meet-new");
    Frames(2);
    Clans.AnswerAll();
    Frames(2);
    EXPECT_THAT(Clans.Asked, ElementsAre(testing::StartsWith("pin ")));
    EXPECT_TRUE(Sees("cl-meet-form"));
}

TEST_F(ClanTest, LeadsToTheRaceOnceItIsTime)
{
    ClanMeet meet;
    meet.Id = 4;
    meet.Kind = meet.My = 1;
    meet.By = "bora";
    meet.AtMs = Dates::NowMs() + 42 * Minute + Minute / 2;
    meet.AllMs = meet.AtMs + 5 * Minute;
    meet.EndMs = meet.AtMs + 60 * Minute;
    meet.Who = {{"bora", 1}, {"ada", 2}, {"can", 1}, {"gone", 1}}; // the player's last answer hasn't come back yet
    Clans.Own.Meet = meet;
    Show();
    EXPECT_EQ(Text("cl-meet-left"), "0 sa 42 dk kaldı");
    EXPECT_EQ(Text("cl-meet-names"), "Bora, Ada, Can");
    EXPECT_FALSE(Sees("cl-meet-go"));
    EXPECT_FALSE(Sees("cl-meet-new")) << "one date at a time";
    for (const auto& [minutes, room, text] : {std::tuple{-1, "", ""}, {-6, "", "ODAYI KUR"}, {-1, "r1", "KATIL"}})
    {
        Clans.Own.Meet->AtMs = Dates::NowMs() + minutes * Minute;
        Clans.Own.Meet->AllMs = Clans.Own.Meet->AtMs + 5 * Minute;
        Clans.Own.Meet->Room = room;
        Clans.Own.Meet->RoomState = *room ? 0 : 2;
        Change();
        EXPECT_EQ(Text("cl-meet-go"), text) << minutes << room;
    }
    Clans.Ticket.Why = "no_room";
    Do("cl-meet-go");
    EXPECT_EQ(Text("cl-feed-note"), "Bu oda kapandı.");
    EXPECT_FALSE(Sees("cl-meet-go"));
    Clans.Joined = ClanReply::Failed("gone");
    Do("cl-meet-maybe");
    EXPECT_EQ(Text("cl-feed-note"), "Bu randevu kapandı.");
    EXPECT_THAT(Clans.Asked, ElementsAre("room r1", "answer 2"));
}

TEST_F(ClanTest, SetsADateOnceADayIsChosenAndKeepsTheChoiceUntilThen)
{
    Show();
    Press("cl-meet-new");
    Frames(2);
    EXPECT_EQ(Text("cl-meet-hint"), "Saati seç, kart akışa düşer.");
    EXPECT_FALSE(Sees("cl-meet-clock"));
    Do("cl-meet-send");
    EXPECT_THAT(Clans.Asked, IsEmpty());
    Press("cl-meet-day-2");
    Frames(2);
    Press("cl-meet-earlier");
    Press("cl-meet-cancel");
    Press("cl-meet-new");
    Frames(2);
    EXPECT_EQ(Text("cl-meet-time"), "20:30");
    Do("cl-meet-send");
    EXPECT_THAT(Clans.Asked, ElementsAre("meet 1"));
    Press("cl-meet-new");
    Frames(2);
    EXPECT_TRUE(Sees("cl-meet-hint"));
}

TEST_F(ClanTest, AnImpatientLeaderSetsOneDateAndOneNotice)
{
    Show();
    for (const auto& [open, choose, send] :
         {std::tuple{"cl-meet-new", "cl-meet-day-0", "cl-meet-send"}, {"cl-pin-add", "", "cl-notices"}})
    {
        Press(open);
        if (*choose)
            Press(choose);
        Press(send);
        Press(send);
        Frames(2);
        Clans.AnswerAll();
        Frames(2);
        EXPECT_TRUE(Sees("cl-feed-list")) << open;
    }
    EXPECT_THAT(Clans.Asked, ElementsAre("meet 1", testing::StartsWith("pin ")));
}

TEST_F(ClanTest, ShowsTheDateWhenOnlyTheAnswerToSettingItWasLost)
{
    Show();
    Press("cl-meet-new");
    Press("cl-meet-day-0");
    Clans.Joined = ClanReply::Failed("network");
    Do("cl-meet-send");
    EXPECT_TRUE(Sees("cl-meet-form")) << "it can be tried again";
    Clans.Joined = ClanReply::Failed("meet_open");
    auto& meet = Clans.Own.Meet.emplace(); // as the backend has it
    meet.Id = 9;
    meet.Kind = 1;
    meet.AtMs = Dates::NowMs() + 10 * Minute;
    meet.EndMs = meet.AtMs + 30 * Minute;
    Do("cl-meet-send");
    EXPECT_TRUE(Sees("cl-meet"));
    EXPECT_FALSE(Text("cl-feed-note").empty());
}

// ---- Words

TEST(ClanWords, SayTimesAndPlaces)
{
    L::Override(L::Language::Turkish);
    constexpr std::int64_t hour = 60 * Minute;
    for (const auto& [ms, text] : {std::pair{-5 * hour, "0 sa 1 dk kaldı"},
                                   {30'000L, "0 sa 1 dk kaldı"},
                                   {2 * hour, "2 sa 0 dk kaldı"},
                                   {76 * hour + Minute, "3 gün 4 sa kaldı"}})
        EXPECT_EQ(ClanWords::Left(ms), text);
    for (const auto& [place, text] : {std::pair{ClanPlace{}, "Henüz sırada değil"},
                                      {ClanPlace{1, 10, 0, 0, false}, ""},
                                      {ClanPlace{5, 10, 4, 10, true}, "#4 ile eşit puan"},
                                      {ClanPlace{5, 10, 4, 1310, true}, "#4 için 1.300 puan"}})
        EXPECT_EQ(ClanWords::Gap(place), text);
    L::Override(L::Language::Auto);
}
}

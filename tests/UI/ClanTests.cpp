#include <algorithm>

#include <gmock/gmock.h>

#include "Base/Dates.h"
#include "Services/Backend/FakeClanService.h"
#include "Services/L.h"
#include "Services/ServiceLocator.h"
#include "UI/Clan/ClanFinder.h"
#include "UI/Clan/ClanFlagSheet.h"
#include "UI/Clan/ClanMembers.h"
#include "UI/Clan/ClanSelf.h"
#include "UI/Clan/ClanSheet.h"
#include "UI/Clan/ClanWords.h"
#include "UI/SheetFixture.h"
#include "UI/SlowWallet.h"

namespace Tornik::UI
{
namespace
{
using namespace Core::Clan;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using Tab = ClanSheet::Tab;

constexpr std::int64_t Minute = 60'000;

ClanCard Clan(std::string cid, ClanEntry entry = ClanEntry::Open)
{
    ClanCard card;
    card.Cid = std::move(cid);
    card.Name = "Martılar";
    card.Tag = "MRT";
    card.Flag = ClanFlag{3, 1, 1, 2, 16, 11}.Encode();
    card.Entry = entry;
    return card;
}

class ClanTest : public SheetTest
{
protected:
    ClanTest()
    {
        L::Override(L::Language::Turkish);
        Services::PlayerProfile::SetNick("Ada");
        Services::ServiceLocator::Register<Services::Backend::IClanService>(_clans);
        Clans.Own = Member(ClanRole::Leader);
        Clans.Joined.Ok = true;
        Clans.Talk = ClanFeedView{.Cards = {}, .ReadMs = 1, .V11 = true};
        Clans.Found = ClanFindView();
        Open();
        Context.Toaster = std::make_unique<ToastView>(*Context.Root);
        Flags = &Context.Nav.Add<ClanFlagSheet>(Context);
        Sheet = &Context.Nav.Add<ClanSheet>(Context);
    }
    ~ClanTest() override
    {
        Services::ServiceLocator::Clear();
        L::Override(L::Language::Auto);
    }

    static ClanView Member(ClanRole role)
    {
        ClanView view;
        view.V11 = true;
        view.Clan = Clan("c1");
        view.MyCid = "c1";
        view.MyRole = role;
        view.Members = {{"ada", "Ada", role}, {"bora", "Bora"}, {"can", "Can", ClanRole::Member, 0, true}};
        return view;
    }
    void Show(std::optional<Tab> tab = {})
    {
        Sheet->Open(tab);
        Clans.AnswerAll();
        Seconds(0.5);
    }
    void Write(std::string text) // on a real keyboard
    {
        Frames(2);
        _application.Queue({.What = InputEvent::Kind::TextTyped, .Text = std::move(text)});
        Frames(2);
    }
    void Change() // as the backend tells it
    {
        Clans.Changed()();
        Frames(3);
    }
    void Do(std::string_view name) // and hear what came of it
    {
        Press(name);
        Frames(2);
        Clans.AnswerAll();
        Frames(3);
    }
    [[nodiscard]] bool Sees(std::string_view name) const
    {
        const auto* const element = Context.Root->Find(name);
        return element && element->IsShown();
    }
    [[nodiscard]] std::string Text(std::string_view name) const
    {
        const auto* const text = Context.Root->Find<Ui::TextElement>(name);
        return text && text->IsShown() ? text->Text() : std::string();
    }
    [[nodiscard]] std::string Toast() const { return Context.Toaster->Newest(); }
    [[nodiscard]] std::vector<Ui::Element*> Rows() const { return Context.Root->Find("cl-feed-rows")->All("cl__ev"); }
    ClanFeedCard& Say(std::string uid, std::string nick, std::int32_t message = 1)
    {
        ClanFeedCard card;
        card.Kind = ClanFeedKind::Say;
        card.Id = static_cast<std::int32_t>(Clans.Talk->Cards.size()) + 1;
        card.Uid = std::move(uid);
        card.Nick = std::move(nick);
        card.Message = message;
        card.AtMs = Dates::NowMs() - Minute;
        card.Reactions.assign(5, 0);
        return Clans.Talk->Cards.emplace_back(std::move(card));
    }
    void Hear()
    {
        Clans.News()(ClanNewsItem{.Card = Clans.Talk->Cards.back()});
        Clans.AnswerAll();
        Frames(3);
    }

private:
    std::shared_ptr<Tests::FakeClanService> _clans = std::make_shared<Tests::FakeClanService>();

protected:
    Tests::FakeClanService& Clans = *_clans;
    ClanSheet* Sheet = nullptr;
    ClanFlagSheet* Flags = nullptr;
};
}

TEST_F(ClanTest, TurnsToTheClanThatLetsThePlayerInAndAwayFromTheOneThatDoesNotKeepThem)
{
    const ClanView member = std::exchange(Clans.Own, {});
    Show(Tab::Members);
    EXPECT_TRUE(Sees("cl-find")) << "without a clan there are no members";
    EXPECT_FALSE(Sees("cl-hero"));
    Clans.Own = member;
    Change();
    EXPECT_TRUE(Sees("cl-mine"));
    EXPECT_EQ(Text("cl-name"), "Martılar");
    Clans.Own = {};
    Change();
    EXPECT_TRUE(Sees("cl-find"));
    EXPECT_EQ(Toast(), "Artık bu klanda değilsin.");
}

TEST_F(ClanTest, NoticesByARefusalThatThePlayerIsOut)
{
    Clans.Own.Tips = {14};
    Show();
    Clans.Joined = ClanReply::Failed("not_member");
    Press("cl-say-tip");
    Frames(2);
    Clans.Own = {};
    Clans.AnswerAll();
    Frames(2);
    EXPECT_TRUE(Sees("cl-find"));
}

TEST_F(ClanTest, SeesByItselfThatThePlayerLeadsNow)
{
    Clans.Own = Member(ClanRole::Member);
    Show(Tab::Members);
    EXPECT_FALSE(Sees("cl-invite-open"));
    Clans.Own = Member(ClanRole::Leader);
    Seconds(21);
    Clans.AnswerAll();
    Frames(3);
    EXPECT_TRUE(Sees("cl-invite-open"));
    EXPECT_TRUE(Sees("cl-edit"));
}

TEST_F(ClanTest, StaysWithWhatIsKnownWhenNobodyAnswers)
{
    Clans.IsReachable = false;
    Show();
    EXPECT_TRUE(Sees("cl-mine"));
    EXPECT_EQ(Toast(), "Bağlantı yok. Birazdan yeniden dene.");
    Sheet->Hide();
    Services::ServiceLocator::Clear();
    Show();
    EXPECT_EQ(Text("cl-empty-title"), "Klanına şu an ulaşamıyoruz");
    Press("cl-retry");
    Frames(2);
    EXPECT_TRUE(Sees("cl-retry"));
}

TEST_F(ClanTest, KnowsAMemberAfterAStartWithoutALine)
{
    for (const bool wasMember : {true, false})
    {
        ClanSelf::Remember(wasMember ? Clans.Own : ClanView());
        Clans.HasTold = Clans.IsReachable = false;
        Show();
        EXPECT_EQ(Text("cl-empty-title"), wasMember ? "Klanına şu an ulaşamıyoruz" : "Klanlara şu an ulaşamıyoruz");
        Sheet->Hide();
        Seconds(0.5);
    }
}

TEST_F(ClanTest, KeepsWhatIsTypedWhenAMateComesOnline)
{
    Show(Tab::Members);
    Press("cl-edit");
    Frames(3);
    Write("x");
    Frames(2);
    Clans.Online = {"bora"};
    Change();
    EXPECT_EQ(Text("cl-form-name"), "Martılarx");
    Sheet->Back();
    Frames(2);
    EXPECT_TRUE(Sees("cl-members"));
}

TEST_F(ClanTest, SendsOnlyWhatTheLeaderHasChanged)
{
    struct Edit
    {
        const char* Button;
        const char* Typed;
        std::vector<std::string> Calls;
    };
    for (const auto& [button, typed, calls] : {Edit{"cl-field-name", "", {}},
                                               {"cl-field-name", "x", {"rename 'Martılarx' ''"}},
                                               {"cl-field-tag", "i", {"rename '' 'MRTİ'"}},
                                               {"cl-league-more", "", {"settings 0 0"}},
                                               {"cl-entry-less", "x", {"rename 'Martılarx' ''", "settings 2 -1"}}})
    {
        Clans.Asked.clear();
        Show();
        Press("cl-edit");
        Press(button);
        Write(typed);
        Frames(2);
        Do("cl-submit");
        EXPECT_EQ(Clans.Asked, calls) << button << typed;
        EXPECT_TRUE(Sees("cl-mine"));
        Sheet->Hide();
        Seconds(0.5);
    }
    Show();
    Press("cl-edit");
    Write("x");
    Clans.Joined = ClanReply::Failed("name_taken");
    Do("cl-submit");
    EXPECT_EQ(Text("cl-form-note"), "Bu ad alınmış.");
}

TEST_F(ClanTest, AnAnswerToTheFormThatWasLeftKeepsTheNextOneOpen)
{
    Show();
    const auto save = [this](const char* typed)
    {
        Press("cl-edit");
        Write(typed);
        Press("cl-league-more");
        Press("cl-submit");
        Frames(2);
        Sheet->Back();
        Press("cl-edit");
        Write("z");
    };
    save("x");
    Clans.AnswerAll();
    Frames(2);
    EXPECT_EQ(Text("cl-form-name"), "Martılarz");
    EXPECT_THAT(Clans.Asked, ElementsAre("rename 'Martılarx' ''", "settings 0 0")) << "all that was to be saved";
    Sheet->Back();
    Clans.Joined = ClanReply::Failed("name_taken");
    save("y");
    Clans.AnswerAll();
    Frames(2);
    EXPECT_EQ(Text("cl-form-name"), "Martılarz");
    EXPECT_EQ(Toast(), "Bu ad alınmış.");
}

TEST_F(ClanTest, SeesThatTheFormIsSavedWhenOnlyTheAnswerWasLost)
{
    Show();
    Press("cl-edit");
    Write("x");
    Clans.Joined = ClanReply::Failed("network");
    Press("cl-submit");
    Frames(2);
    Clans.Answer();
    Frames(2);
    EXPECT_EQ(Text("cl-form-note"), "Bağlantı yok. Birazdan yeniden dene.");
    Clans.Own.Clan->Name = "Martılarx"; // as the backend has it
    Clans.AnswerAll();
    Frames(2);
    EXPECT_TRUE(Sees("cl-mine"));
    EXPECT_EQ(Text("cl-name"), "Martılarx");
}

TEST_F(ClanTest, LetsTheLeaderEditAClanWithoutAFlag)
{
    L::Override(L::Language::English);
    Clans.Own.Clan->Flag.clear();
    Show();
    Press("cl-edit");
    Press("cl-field-tag");
    Write("i");
    Do("cl-submit");
    EXPECT_THAT(Clans.Asked, ElementsAre("rename '' 'MRTI'"));
}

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

TEST_F(ClanTest, BeginsEveryVisitWithTheLatestWord)
{
    for (int i = 0; i < 30; ++i)
        Say("bora", "Bora");
    Show();
    auto& list = *Context.Root->Find<Ui::ScrollView>("cl-feed-list");
    const float latest = list.Offset().Y;
    ASSERT_GT(latest, 0);
    list.SetOffset({});
    Press("cl-card-1");
    Frames(3);
    ASSERT_TRUE(Sees("cl-tray"));
    Sheet->Hide();
    Show();
    EXPECT_EQ(list.Offset().Y, latest);
    EXPECT_FALSE(Sees("cl-tray"));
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
}

TEST_F(ClanTest, ListsMatesByTheAlphabetOfThePlayersLanguage)
{
    Clans.Own.Members = {{"ada", "Ada"}, {"1", "İnci"}, {"2", "çınar"}, {"3", "Zeki"}, {"4", "Izgi"}, {"5", "Cuma"}};
    Clans.Online = {"3"};
    for (const auto& [language, names] :
         {std::pair(L::Language::Turkish, std::vector<std::string>{"Zeki", "Cuma", "çınar", "Izgi", "İnci"}),
          {L::Language::English, {"Zeki", "çınar", "Cuma", "İnci", "Izgi"}}})
    {
        L::Override(language);
        Show();
        Press("cl-say");
        Seconds(0.4);
        Press("cl-tag");
        Frames(2);
        std::vector<std::string> listed;
        for (auto* const name : Context.Root->Find("cl-say-people")->All("cl__say-who"))
            listed.push_back(dynamic_cast<Ui::TextElement&>(*name).Text());
        EXPECT_EQ(listed, names);
        Sheet->Hide();
        Seconds(0.5);
    }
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
    meet.Who = {{"bora", 1}, {"can", 1}, {"gone", 1}};
    Clans.Own.Meet = meet;
    Show();
    EXPECT_EQ(Text("cl-meet-left"), "0 sa 42 dk kaldı");
    EXPECT_EQ(Text("cl-meet-names"), "Bora, Can, Ada");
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

// ---- The chest

TEST_F(ClanTest, TellsNextWeeksGoalOnceItIsKnown)
{
    Show();
    for (const auto& [kind, target, text] : {std::tuple(0, 80, "Gelecek hafta: 80 mükemmel iniş"),
                                             {2, 1500, "Gelecek hafta: 1.500 vuruş"},
                                             {-1, 80, ""},
                                             {1, 0, ""}})
    {
        Clans.Own.Week = ClanWeekView();
        Clans.Own.Week->NextGoalKind = kind;
        Clans.Own.Week->NextTarget = target;
        Change();
        EXPECT_EQ(Text("cl-goal-next"), text);
    }
}

TEST_F(ClanTest, GivesEachChestOnceHoweverOftenItIsTapped)
{
    for (const int week : {8, 7})
    {
        auto& chest = Clans.Own.Chests.emplace_back();
        chest.Week = week;
        chest.Level = 2;
        chest.Coins = 200;
    }
    Show();
    ASSERT_TRUE(Sees("cl-take"));
    Clans.Claimed.Why = "network";
    Press("cl-take");
    Press("cl-take");
    Frames(2);
    Clans.AnswerAll();
    EXPECT_THAT(Clans.Asked, ElementsAre("claim 7"));
    EXPECT_TRUE(Sees("cl-take")) << "it can be tried again";
    Clans.Claimed.Ok = true;
    Clans.Claimed.Coins = 200;
    Press("cl-take");
    Frames(2);
    Clans.Own.Chests.pop_back();
    Clans.AnswerAll();
    Frames(2);
    EXPECT_EQ(Toast(), "+200 coin");
    EXPECT_TRUE(Sees("cl-take")) << "the other one";
    Sheet->Back();
    Change();
    EXPECT_FALSE(Sees("cl-take")) << "put off";
    EXPECT_TRUE(Sheet->IsOpen());
}

TEST_F(ClanTest, SaysThatAChestIsOpenWhenOnlyTheAnswerWasLostOrAnotherDeviceWasFaster)
{
    const auto wallet = std::make_shared<Tests::SlowWallet>();
    Services::ServiceLocator::Register<Services::Backend::IWalletService>(wallet);
    for (const auto& [why, toast] : {std::pair{"network", "+200 coin"}, {"none", "Bu sandığı zaten açmıştın."}})
    {
        auto& chest = Clans.Own.Chests.emplace_back();
        chest.Week = static_cast<std::int32_t>(Clans.Own.Chests.size());
        chest.Level = 2;
        chest.Coins = 200;
        Show();
        Clans.Claimed.Why = why;
        Press("cl-take");
        Frames(2);
        wallet->Syncs = 0;
        Clans.Answer();
        Clans.Own.Chests.back().Paid = true; // as the backend has it
        Clans.AnswerAll();
        Change();
        EXPECT_FALSE(Sees("cl-take"));
        EXPECT_EQ(Toast(), toast);
        EXPECT_GT(wallet->Syncs, 0);
    }
}

// ---- Members

TEST_F(ClanTest, AsksBeforeItRemovesAndForgetsTheQuestionForAnotherMember)
{
    Show(Tab::Members);
    const auto kick = [this]
    {
        for (auto* const button : Context.Root->Find("cl-side")->All<Ui::Button>("btn--red"))
            for (int taps = 0; taps < 2; ++taps) // so quickly that the second one answers no question
                Tap(button->WorldRect().Center());
        Seconds(0.4);
    };
    Press("cl-member-bora");
    Frames(3);
    kick();
    Clans.Online = {"bora"};
    Change();
    EXPECT_THAT(Clans.Asked, IsEmpty());
    Press("cl-member-can");
    Frames(3);
    kick();
    EXPECT_THAT(Clans.Asked, IsEmpty()) << "nobody was asked about Can";
    kick();
    kick();
    kick();
    EXPECT_THAT(Clans.Asked, ElementsAre("kick can")) << "one at a time";
}

TEST_F(ClanTest, ExplainsARefusalOnlyWhereThePageDoesNot)
{
    const auto leave = [this](const char* why)
    {
        Clans.Joined = ClanReply::Failed(why);
        Press("cl-leave");
        Seconds(0.4);
        Do("cl-leave");
    };
    Show(Tab::Members);
    leave("busy");
    EXPECT_EQ(Toast(), "Biraz bekle, sonra yeniden gönder.");
    Clans.Own = {}; // only the answer to the first try was lost
    leave("not_member");
    EXPECT_TRUE(Sees("cl-find"));
    EXPECT_EQ(Toast(), "Artık bu klanda değilsin.");
}

TEST_F(ClanTest, OffersToInviteFriendsAtEveryVisit)
{
    Show(Tab::Members);
    Press("cl-member-bora");
    Frames(2);
    EXPECT_FALSE(Sees("cl-invite-open"));
    Sheet->Hide();
    Show(Tab::Members);
    EXPECT_TRUE(Sees("cl-invite-open"));
}

TEST_F(ClanTest, LetsEverybodyInWhoIsTappedInARow)
{
    Clans.Own.Requests = {{"ece", "Ece"}, {"efe", "Efe"}};
    Show(Tab::Members);
    for (const auto* const request : Context.Root->Find("cl-side")->All("cl__req"))
        for (int taps = 0; taps < 2; ++taps)
        {
            Tap(request->FindClass("btn--mint")->WorldRect().Center());
            Frames(2);
        }
    EXPECT_THAT(Clans.Asked, ElementsAre("let ece", "let efe"));

    const Vec2 first = Context.Root->Find("cl-side")->FindClass("btn--mint")->WorldRect().Center();
    Clans.Own.Requests = {{"efe", "Efe"}}; // who comes into the place of the other one
    Clans.AnswerAll();
    Frames(2);
    Tap(first);
    EXPECT_EQ(Clans.Asked.size(), 2U) << "the second of two quick taps was for Ece";
    Seconds(0.4);
    Tap(first);
    EXPECT_EQ(Clans.Asked.size(), 3U);
}

TEST_F(ClanTest, TakesAwayWhatStoodOverTheClanThatIsGone)
{
    Show(Tab::Members);
    Press("cl-invite-open");
    Seconds(0.5);
    EXPECT_TRUE(Sees("cl-invite-list"));
    Clans.Own = {};
    Change();
    Seconds(0.5);
    EXPECT_FALSE(Sees("cl-invite-list"));
    EXPECT_TRUE(Sees("cl-find"));
}

TEST(ClanMembers, AreRemovedByThoseAboveThem)
{
    const ClanMemberRow deputy{"d", "D", ClanRole::Deputy};
    const ClanMemberRow member{"m", "M"};
    for (const auto& [me, whom, isMe, may] : {std::tuple{ClanRole::Leader, deputy, false, true},
                                              {ClanRole::Leader, deputy, true, false},
                                              {ClanRole::Deputy, deputy, false, false},
                                              {ClanRole::Deputy, member, false, true},
                                              {ClanRole::Member, member, false, false}})
        EXPECT_EQ(ClanMembers::MayRemove(me, whom, isMe), may);
}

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
    Clans.Ranking->Rows[49].Clan.Cid = "c1";
    Sheet->Hide();
    Show(Tab::Rank);
    EXPECT_EQ(Context.Root->Find("cl-rank-own")->Count(), 0);
}

// ---- The flag

TEST_F(ClanTest, AnAnswerIsOnlyForTheVisitToTheEditorThatAsked)
{
    constexpr ClanFlag plain{0, 4, 2, 0, 11, 16};
    ClanFlag won = plain;
    won.Emblem = ClanFlagTable::EmblemOpenCount;
    Clans.Ideas = {plain.Encode(), won.Encode()};
    std::vector<std::string> chosen;
    Flags->OpenCreate([&](const std::string& code) { chosen.push_back(code); });
    Clans.AnswerAll();
    Seconds(0.5);
    EXPECT_EQ(Context.Root->Find("cf-ideas")->Count(), 1) << "not with an emblem that is still to be won";
    Press("cf-save");
    Frames(2);
    Flags->Back();
    Flags->OpenCreate([&](const std::string& code) { chosen.push_back("late " + code); });
    Clans.AnswerAll();
    EXPECT_TRUE(Flags->IsOpen());
    EXPECT_THAT(chosen, IsEmpty());
    Seconds(0.5);
    Do("cf-save");
    EXPECT_THAT(chosen, ElementsAre("late " + plain.Encode()));
    Seconds(0.5);
    EXPECT_FALSE(Flags->IsOpen());
}

TEST_F(ClanTest, KeepsTheFlagThatWasPutTogetherBeforeTheIdeasCame)
{
    Clans.Ideas = {ClanFlag{0, 4, 2, 0, 11, 16}.Encode()};
    Flags->OpenCreate([](const std::string&) {});
    Seconds(0.5);
    const auto shape = [this] { return Context.Root->Find("cf-grid")->All("cf__tile")[3]; };
    Tap(shape()->WorldRect().Center());
    Clans.AnswerAll();
    Frames(2);
    EXPECT_TRUE(shape()->HasClass("cf__tile--on"));
    EXPECT_EQ(Context.Root->Find("cf-ideas")->Count(), 1);
}

TEST_F(ClanTest, SaysWhyAFlagCanNotBeSaved)
{
    ClanCard clan = Clan("c1");
    Flags->OpenEdit(clan);
    Seconds(0.5);
    EXPECT_THAT(Text("cf-note"), HasSubstr("şu anki bayrağı"));
    Tap(Context.Root->Find("cf-grid")->FindClass("cf__tile")->WorldRect().Center());
    Clans.Checked = {false, "similar", Clan("c2"), 5, {"emblemColor"}};
    Do("cf-save");
    EXPECT_EQ(Text("cf-note"),
              "\"Martılar\" bayrağına çok benziyor: yalnız amblem rengi farklı. Bir parça daha değiştir.");
    Clans.Checked = {.Ok = true, .Why = {}, .Similar = {}, .Diff = {}};
    Clans.Joined = ClanReply::Failed("flag_wait");
    Clans.Joined.LeftMs = Dates::DayMs + 1;
    Tap(Context.Root->Find("cf-grid")->All("cf__tile")[1]->WorldRect().Center());
    Do("cf-save");
    EXPECT_EQ(Text("cf-note"), "Bayrağı 2 gün sonra yeniden değiştirebilirsin.");
}

TEST_F(ClanTest, SeesThatTheFlagIsSavedWhenOnlyTheAnswerWasLost)
{
    Flags->OpenEdit(*Clans.Own.Clan);
    Seconds(0.5);
    Clans.Joined = ClanReply::Failed("network");
    for (const bool isSaved : {false, true})
    {
        Tap(Context.Root->Find("cf-grid")->All("cf__tile")[isSaved ? 1 : 0]->WorldRect().Center());
        Clans.Asked.clear();
        Press("cf-save");
        Frames(2);
        Clans.Answer();
        if (isSaved)
            Clans.Own.Clan->Flag = Clans.Asked.back().substr(5); // as the backend has it
        Clans.AnswerAll();
        Frames(2);
        EXPECT_THAT(Text("cf-note"), HasSubstr(isSaved ? "Kaydedildi" : "Bağlantı yok"));
    }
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
                                      {ClanPlace{5, 10, 4, 1310, true}, "1.300 puanla #4"}})
        EXPECT_EQ(ClanWords::Gap(place), text);
    L::Override(L::Language::Auto);
}
}

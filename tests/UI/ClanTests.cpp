#include "UI/Clan/ClanMembers.h"
#include "UI/Clan/ClanSelf.h"
#include "UI/ClanTest.h"
#include "UI/SlowWallet.h"

namespace Tornik::UI
{
using testing::IsEmpty;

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
    EXPECT_EQ(Text("cl-take-text"), "…");
    Clans.AnswerAll();
    EXPECT_THAT(Clans.Asked, ElementsAre("claim 7"));
    EXPECT_EQ(Text("cl-take-text"), "TOPLA") << "it can be tried again";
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

TEST_F(ClanTest, DoesSeveralThingsAboutAMemberInARow)
{
    Show(Tab::Members);
    Press("cl-member-bora");
    Frames(3);
    Press("cl-role");
    Frames(3);
    Press("cl-mute");
    Press("cl-mute");
    Frames(3);
    EXPECT_THAT(Clans.Asked, ElementsAre("raise bora", "mute bora"));
}

TEST_F(ClanTest, SeesThatThePlayerHasLeftWhenOnlyTheAnswerWasLost)
{
    Show(Tab::Members);
    Clans.Joined = ClanReply::Failed("network");
    Press("cl-leave");
    Seconds(0.4);
    Press("cl-leave");
    Frames(2);
    Clans.Own = {};
    Clans.Answer();
    Frames(2);
    EXPECT_EQ(Toast(), "") << "nobody knows yet whether there is a connection";
    Clans.AnswerAll();
    Frames(3);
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
    const auto waiting = [this] { return Context.Root->Find("cl-side")->All("btn--off").size(); };
    EXPECT_EQ(waiting(), 4U) << "until the backend answers";

    const Vec2 first = Context.Root->Find("cl-side")->FindClass("btn--mint")->WorldRect().Center();
    Clans.Own.Requests = {{"efe", "Efe"}}; // who comes into the place of the other one
    Clans.AnswerAll();
    Frames(2);
    EXPECT_EQ(waiting(), 0U);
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
}

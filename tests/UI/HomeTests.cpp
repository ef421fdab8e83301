#include <gmock/gmock.h>

#include "Base/Dates.h"
#include "Core/Clan/ClanView.h"
#include "Engine/Device/Preferences.h"
#include "Kit/ToastView.h"
#include "Services/Backend/FakeClanService.h"
#include "Services/Backend/LocalFriendsService.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "UI/Home/HomeClan.h"
#include "UI/Home/HomeScreen.h"
#include "UI/Menu/MenuSheet.h"
#include "UI/SheetFixture.h"

namespace Tornik::UI
{
namespace
{
using namespace Core::Clan;

constexpr std::int64_t Minute = 60'000;

class HomeClanTest : public SheetTest
{
protected:
    HomeClanTest()
    {
        Services::SaveService::WipeLocal();
        Services::SaveService::State().RacesPlayed = 3; // which opens the clans
        Services::ServiceLocator::Register<Services::Backend::IClanService>(_clans);
        Clans.Own.MyCid = "c1";
        Open().OpenClan = [this](ClanPage page) { Opened.push_back(page); };
        Context.Root->Every(1, [this] { Context.Sight.Look(IsLeaving); });
    }
    ~HomeClanTest() override { Services::ServiceLocator::Clear(); }

    HomeClan& Start()
    {
        _home = std::make_unique<HomeClan>(Context, [this] { return IsLocked; });
        _home->Refresh();
        Frames(5);
        return *_home;
    }
    [[nodiscard]] std::string Strip() const
    {
        const auto* const strip = Context.Root->Find("clan-strip");
        return strip ? strip->FindClass<Ui::Label>("hcs__text")->Text() : std::string();
    }
    static ClanNewsItem Says(std::string nick, std::int32_t message)
    {
        ClanNewsItem item;
        item.Kind = ClanNewsKind::Strip;
        item.Card.Kind = ClanFeedKind::Say;
        item.Card.Nick = std::move(nick);
        item.Card.Message = message;
        return item;
    }

    std::vector<ClanPage> Opened;
    bool IsLocked = false;
    bool IsLeaving = false; // home, as soon as it may

private:
    std::shared_ptr<Tests::FakeClanService> _clans = std::make_shared<Tests::FakeClanService>();

protected:
    Tests::FakeClanService& Clans = *_clans;

private:
    std::unique_ptr<HomeClan> _home;
};

class AnySheet final : public MenuSheet
{
public:
    explicit AnySheet(MenuContext& context) : MenuSheet(context, "settings-sheet") {}
    void Open() { Show(); }
};
}

TEST_F(HomeClanTest, CountsWhatIsNewAndOffersAChestOnce)
{
    auto& home = Start();
    const auto& badge = *Context.Root->Find<Ui::Label>("clan-badge");
    for (const auto& [unread, text] : {std::pair{9, "9"}, {12, "9+"}})
    {
        Clans.NotRead = unread;
        home.Refresh();
        EXPECT_EQ(badge.Text(), text);
    }
    for (const auto& [week, isPaid] : {std::pair{8, false}, {7, false}, {6, true}})
    {
        auto& chest = Clans.Own.Chests.emplace_back();
        chest.Week = week;
        chest.Level = 1;
        chest.Paid = isPaid;
    }
    IsLocked = true;
    home.Refresh();
    EXPECT_TRUE(badge.HasClass("hidden"));
    EXPECT_TRUE(Opened.empty()) << "first comes the training";
    IsLocked = false;
    home.Refresh();
    home.Refresh();
    EXPECT_EQ(Opened, std::vector{ClanPage::Chest});
}

TEST_F(HomeClanTest, LooksWhetherAClanHasLetThePlayerInWhichNobodyTells)
{
    Clans.Own = {};
    Start();
    Clans.AnswerAll();
    EXPECT_FALSE(Clans.IsAsked());
    Seconds(61);
    EXPECT_TRUE(Clans.IsAsked());
    Clans.AnswerAll();
    IsLocked = true; // something else has the screen
    Seconds(61);
    EXPECT_FALSE(Clans.IsAsked());
}

TEST_F(HomeClanTest, ListensToWhoeverSpeaksForTheClansNow)
{
    auto& home = Start();
    const auto next = std::make_shared<Tests::FakeClanService>();
    next->Own.MyCid = "c2";
    Services::ServiceLocator::Register<Services::Backend::IClanService>(next);
    home.Refresh();
    next->News()(Says("Ece", 1));
    Frames(3);
    EXPECT_THAT(Strip(), testing::HasSubstr("Ece"));
}

TEST_F(HomeClanTest, TellsOneThingAfterTheOtherUntilTheScreenIsLeft)
{
    auto& home = Start();
    home.Tell(Says("<b>Ada", 1));
    EXPECT_EQ(Strip(), "<b><\u2060b>Ada</b> · Yarışalım mı?") << "a name is no markup";
    home.Tell(Says("Efe", 1));
    home.Tell(Says("Can", 5));
    Seconds(4.5);
    EXPECT_EQ(Strip(), "<b>Can</b> · Teşekkürler") << "the newest of those that waited";
    Press("clan-strip");
    Tap(Context.Root->FindClass("hcs__go")->WorldRect().Center());
    EXPECT_EQ(Opened, std::vector{ClanPage::Start});
    EXPECT_EQ(Strip(), "");

    home.Tell(Says("Ada", 1));
    auto& sheet = Context.Nav.Add<AnySheet>(Context);
    sheet.Open();
    EXPECT_EQ(Strip(), "");
    home.Tell(Says("Efe", 1));
    sheet.Hide();
    Seconds(1);
    EXPECT_EQ(Strip(), "") << "nothing is kept for later";
}

TEST_F(HomeClanTest, RemindsOfEachDateOnceAndForgetsOldOnes)
{
    Start();
    auto& sheet = Context.Nav.Add<AnySheet>(Context);
    auto& meet = Clans.Own.Meet.emplace();
    meet.Kind = meet.My = 1;
    std::size_t kept = 0;
    for (meet.Id = 1; meet.Id <= 30; ++meet.Id)
    {
        meet.AtMs = meet.AllMs = Dates::NowMs() + Minute;
        meet.EndMs = meet.AtMs + Minute;
        for (const bool isFirst : {true, false})
        {
            Clans.Changed()();
            EXPECT_EQ(!Strip().empty(), isFirst) << meet.Id;
            sheet.Open();
            sheet.Hide();
            Seconds(0.5);
        }
        const std::size_t size = Preferences::Default().Text("clan_meets_seen").size();
        if (meet.Id <= 21) // twelve of them have two digits
            kept = size;
        EXPECT_EQ(size, kept) << "no more are kept";
    }
}

TEST_F(HomeClanTest, WhoeverOpensSomethingKeepsTheOthersForLater)
{
    auto& sheet = Context.Nav.Add<AnySheet>(Context);
    std::string told;
    const auto first = Context.Sight.Whenever(
        [&]
        {
            told += "a";
            if (told == "a")
                sheet.Open();
        });
    const auto second = Context.Sight.Whenever([&] { told += "b"; });
    IsLeaving = true;
    Frames(3);
    EXPECT_EQ(told, "");
    IsLeaving = false;
    Frames(3);
    EXPECT_EQ(told, "a");
    sheet.Hide();
    Frames(3);
    EXPECT_EQ(told, "aab");
}

TEST_F(HomeClanTest, AHomeThatIsLeftOpenOvernightBeginsTheNewDay)
{
    auto& state = Services::SaveService::State();
    state.BonusDay = Services::MetaProgress::Today();
    state.BonusRaces = Services::MetaProgress::Config().DailyBonusRaces;
    HomeScreen home(Context);
    home.RefreshAll();
    const auto& tomorrow = *Context.Root->Find("home-daily-later");
    EXPECT_FALSE(tomorrow.HasClass("hidden"));
    Dates::SetClockOff(Dates::DayMs);
    Seconds(1.5);
    EXPECT_TRUE(tomorrow.HasClass("hidden")) << "tomorrow is here";
    Dates::SetClockOff(0);
}

TEST_F(HomeClanTest, ANewcomersRoadIsOnlyOverWithItsLastStep)
{
    auto& state = Services::SaveService::State();
    state.InstallUnix = Dates::NowMs() / 1000 - Dates::DaySeconds / 2; // the friend is asked for after a day
    Context.OpenFriends = [] {};
    Context.Toaster = std::make_unique<ToastView>(*Context.Root);
    const auto friends = std::make_shared<Services::Backend::LocalFriendsService>(false);
    Services::ServiceLocator::Register<Services::Backend::IFriendsService>(friends);
    const HomeScreen home(Context);
    Frames(3);
    EXPECT_EQ(Context.Toaster->Newest(), "+150 coin · son adımın yarın");
    EXPECT_TRUE(Context.Root->Find("home-road")->HasClass("hidden"));
    friends->SeedDemoNow();
    EXPECT_EQ(Context.Toaster->Newest(), "Yolun tamam! +50 coin");
}

TEST_F(HomeClanTest, WhatIsToldDuringTheFilmWaitsForItsEnd)
{
    ToastView toast(*Context.Root);
    const auto& label = *Context.Root->Find<Ui::Label>("menu-toast");
    toast.Show("+30 gem"); // just before it
    toast.Hold(true);
    toast.Show("+50 coin");
    toast.Tick();
    EXPECT_TRUE(label.HasClass("hidden"));
    toast.Hold(false);
    toast.Tick();
    EXPECT_FALSE(label.HasClass("hidden"));
    EXPECT_EQ(label.Text(), "+30 gem");
    EXPECT_EQ(toast.Newest(), "+50 coin");
}

TEST(ClanMeetReminder, ComesTenMinutesBeforeAtTheStartAndWhenNobodyOpensTheRoom)
{
    std::vector<std::string> shown;
    ClanHomeStrip strip({.IsIdle = [] { return true; },
                         .WasShown = [&](const std::string& key) { return std::ranges::count(shown, key) > 0; },
                         .MarkShown = [&](const std::string& key) { shown.push_back(key); }});
    const std::int64_t start = 1000 * Minute;
    ClanMeet meet;
    meet.Id = 5;
    meet.Kind = meet.My = 1;
    meet.AtMs = start;
    meet.AllMs = start + 5 * Minute;
    meet.EndMs = start + 60 * Minute;
    struct Moment
    {
        std::int64_t At;
        bool IsTold;
        std::int64_t Next;
        ClanStripGo Go;
    };
    for (const auto& [at, isTold, next, go] : {Moment{-25, false, -10, ClanStripGo::Open},
                                               {-10, true, 0, ClanStripGo::Open},
                                               {-9, false, 0, ClanStripGo::Open},
                                               {0, true, 5, ClanStripGo::Open},
                                               {1, false, 5, ClanStripGo::Open},
                                               {5, true, -1000, ClanStripGo::Build},
                                               {6, false, -1000, ClanStripGo::Build}})
    {
        const std::int64_t now = start + at * Minute;
        strip.Clear();
        EXPECT_EQ(strip.CheckMeet(meet, "c1", "me", now, 0), isTold) << at;
        EXPECT_EQ(ClanHomeStrip::NextWake(meet, now), next == -1000 ? 0 : start + next * Minute) << at;
        if (const auto& line = strip.Showing())
        {
            EXPECT_EQ(ClanHomeStrip::Go(*line, &meet, "me", now), go) << at;
        }
    }
    meet.My = 2; // maybe
    EXPECT_EQ(ClanHomeStrip::NextWake(meet, start), 0);
}
}

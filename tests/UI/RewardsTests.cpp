#include <cmath>
#include <tuple>

#include "Base/Dates.h"
#include "Base/Format.h"
#include "Core/Meta/Season/DailyLogin.h"
#include "Core/Meta/Season/SeasonPass.h"
#include "Core/Meta/Season/SeasonPremium.h"
#include "Core/Meta/Shop/RewardWheel.h"
#include "Services/Backend/LocalWalletService.h"
#include "Services/L.h"
#include "Services/LiveConfigService.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "SheetFixture.h"
#include "UI/Modes/CupEndSheet.h"
#include "UI/Modes/LeagueSheet.h"
#include "UI/Modes/SeasonEndSheet.h"
#include "UI/Rewards/DailySheet.h"
#include "UI/Rewards/WheelSheet.h"
#include "UI/Season/EventsSheet.h"

namespace Tornik::UI
{
namespace
{
using namespace Services;
using namespace Core::Meta;
using Backend::WheelOpenStatus;

// Answers when the test says so, as often as it says so.
struct WheelWallet final : Backend::LocalWalletService
{
    using Done = std::function<void(WheelOpenStatus, std::optional<WheelOpenReply>)>;
    void OpenWheel(PendingWheel, Done done) override { Asked.push_back(std::move(done)); }
    std::vector<Done> Asked;
};

class RewardsTest : public SheetTest
{
protected:
    RewardsTest()
    {
        L::Override(L::Language::Turkish);
        ServiceLocator::Clear();
        SaveService::WipeLocal();
        LiveConfigService::Store("{}");
        LiveConfigService::ApplyPending();
        SetDay(12);
        ServiceLocator::Register<Backend::IWalletService>(Wallet);
        Open();
        Context.Toaster = std::make_unique<ToastView>(*Context.Root);
        State().RacesPlayed = 20;
    }
    ~RewardsTest() override
    {
        ServiceLocator::Clear();
        Dates::SetClockOff(0);
        L::Override(L::Language::Auto);
    }
    static MetaState& State() { return SaveService::State(); }
    static void SetDay(std::int32_t day) // of the second season
    {
        Dates::SetClockOff(0);
        const std::int32_t first = SeasonPass::FirstDay(1, LiveConfigService::Config());
        Dates::SetClockOff((first + day - 1) * Dates::DayMs + 1000 - Dates::NowMs());
    }
    [[nodiscard]] std::string Text(std::string_view name) const
    {
        const auto* const label = Context.Root->Find<Ui::TextElement>(name);
        return label && label->IsShown() ? label->Text() : std::string();
    }
    [[nodiscard]] std::string Toast() const { return Context.Toaster->Newest(); }

    std::shared_ptr<WheelWallet> Wallet = std::make_shared<WheelWallet>();
};

class WheelTest : public RewardsTest
{
protected:
    WheelTest()
    {
        State().Wheels = {{"w1", "cup", "1", 1, 1}, {"w2", "cup", "2", 1, 2}};
        for (const std::int32_t weight : {3, 1, 4, 2})
            State().WheelSlices.push_back({1, 10 * weight, weight, "coins", {}});
        Sheet.OpenOrOutlook();
        Frames(30);
    }
    void Answer(std::size_t call, std::int32_t slice)
    {
        std::erase_if(State().Wheels, [](const PendingWheel& wheel) { return wheel.Id == "w1"; });
        WheelOpenReply reply;
        reply.Reward = {slice, State().WheelSlices.at(static_cast<std::size_t>(slice)).Amount, "coins", {}, false};
        reply.Tier = 1;
        Wallet->Asked.at(call)(WheelOpenStatus::Ok, reply);
    }
    // Below the pointer, as it is drawn.
    [[nodiscard]] std::int32_t SliceAtPointer() const
    {
        const auto* const disc = Context.Root->FindClass("wheel-disc");
        return RewardWheel::SliceAt(State().WheelSlices, disc->Resolved().Rotate);
    }

    WheelSheet& Sheet = Context.Nav.Add<WheelSheet>(Context);
};
}

TEST(WheelTurn, EndsWhereItShouldHoweverSeldomItIsLookedAt)
{
    for (const double frame : {1.0 / 240, 1.0 / 60, 1.0 / 7, 9.0}) // seconds; the last one is a pause
        for (const float rest : {0.0f, 200.0f, 359.0f})
        {
            double now = 100;
            const WheelTurn spin = WheelTurn::Spin(30, now);
            for (; spin.Since(now) < WheelTurn::LeastSpin; now += frame)
                ;
            const WheelTurn landing = WheelTurn::Land(spin.At(now), now, rest);
            EXPECT_NEAR(landing.At(now + 0.001) - landing.At(now), 0.72, 0.02) << "no jerk";
            for (; !landing.IsOver(now); now += frame)
                ;
            EXPECT_NEAR(std::remainder(landing.At(now) - rest, 360.0f), 0, 0.1) << frame;
        }
}

TEST_F(WheelTest, StopsOnWhatWasWonAndGoesOnToTheNextWheel)
{
    for (const std::int32_t slice : {2, 0, 1, 3})
    {
        State().Wheels = {{"w1", "cup", "1", 1, 1}, {"w2", "cup", "2", 1, 2}};
        Sheet.Open();
        const std::size_t call = Wallet->Asked.size();
        const Vec2 button = Context.Root->Find("wheel-spin")->WorldRect().Center();
        Tap(button);
        Tap(button); // whoever can't wait
        ASSERT_EQ(Wallet->Asked.size(), call + 1);
        Answer(call, slice);
        Frames(30);
        EXPECT_FALSE(Context.Nav.Back() && !Sheet.IsOpen()) << "it still turns";
        Seconds(6);
        EXPECT_EQ(SliceAtPointer(), slice);
        EXPECT_EQ(Text("wheel-prize-amount"),
                  "+" + std::to_string(State().WheelSlices[static_cast<std::size_t>(slice)].Amount));
        Press("wheel-spin");
        Tap(button);
        EXPECT_EQ(Wallet->Asked.size(), call + 1) << "the same wheel again";
        Seconds(1);
        EXPECT_TRUE(Sheet.IsOpen());
        EXPECT_EQ(Text("wheel-note"), "") << "the last one";
    }
}

TEST_F(WheelTest, TellsAPrizeOnceThoughItsAnswerComesLateAndTwice)
{
    Press("wheel-spin");
    Seconds(27);
    EXPECT_EQ(Text("wheel-note"), "İnternet yok. Çarkın seni bekliyor.");
    Press("wheel-spin"); // again, with the first answer still on its way
    Frames(10);
    Answer(0, 3);
    Seconds(6);
    EXPECT_EQ(SliceAtPointer(), 3);
    Press("wheel-spin");
    Frames(5);
    Answer(1, 3); // while the coins fly
    Frames(5);
    EXPECT_EQ(Text("wheel-spin-text"), "") << "there is nothing to press";
    Seconds(1);
    EXPECT_EQ(Text("wheel-spin-text"), "ÇEVİR") << "the next wheel";
    Wallet->Asked.at(0)(WheelOpenStatus::Offline, {});
    Frames(5);
    EXPECT_EQ(Text("wheel-note"), "");

    Press("wheel-spin");
    Wallet->Asked.at(2)(WheelOpenStatus::Gone, {});
    State().Wheels.clear();
    Seconds(2);
    EXPECT_FALSE(Sheet.IsOpen());
    EXPECT_EQ(Toast(), "Bu çark açılmış");
}

TEST_F(WheelTest, AKeyThatIsPressedTooOftenOpensNothingElse)
{
    ControlSettings::SetKeyboardEnabled(true);
    FocusNavigator focus(*Context.Root, [this] { return Sheet.SheetElement(); });
    PressKey(Keys::Enter, focus, 5); // the first one shows where the focus is
    ASSERT_EQ(Wallet->Asked.size(), 1u);
    Answer(0, 2);
    Frames(6 * 60, focus);
    EXPECT_EQ(Text("wheel-spin-text"), "SIRADAKİ");
    PressKey(Keys::Enter, focus);
    Frames(60, focus);
    EXPECT_EQ(Text("wheel-spin-text"), "ÇEVİR") << "the next wheel";
    for (const char* const layer : {"wheel-guidesheet", "wheel-oddsheet"})
        EXPECT_FALSE(Context.Root->Find(layer)->IsShown()) << layer;
}

TEST_F(WheelTest, ShowsWhatTheNextOneTakes)
{
    Context.Nav.CloseEverything();
    State().Wheels.clear();
    State().LeagueStarWeek = MetaProgress::Week();
    State().LeagueStars = 12;
    Sheet.OpenOrOutlook();
    Frames(10);
    EXPECT_EQ(Text("wheel-source"), "Lig'de bu hafta 12 / 15★");
    EXPECT_EQ(Text("wheel-spin-text"), "LİG'DE YARIŞ");
    Press("wheel-spin");
    Seconds(1);
    EXPECT_FALSE(Sheet.IsOpen());
    EXPECT_TRUE(Wallet->Asked.empty());

    Sheet.OpenOrOutlook();
    State().Wheels = {{"w1", "cup", "1", 1, 1}};
    Wallet->Changed()(); // which has just come from the backend
    Frames(30);
    EXPECT_EQ(Text("wheel-spin-text"), "ÇEVİR");
    Press("wheel-spin");
    EXPECT_EQ(Wallet->Asked.size(), 1u);
}

TEST_F(RewardsTest, OneTapTakesAllGiftsThatWaitOnce)
{
    DailyLogin::Sync(State(), MetaProgress::Today(), MetaProgress::Config());
    auto& sheet = Context.Nav.Add<DailySheet>(Context);
    sheet.OpenIfDue();
    Frames(30);
    EXPECT_EQ(Text("daily-note"), "2 hediye seni bekliyor");
    const auto offered = [this] // gems before coins
    {
        std::string amounts;
        for (const auto* const amount : Context.Root->Find("daily-claim")->All<Ui::TextElement>("daily__claim-value"))
            amounts += amount->Text() + " ";
        return amounts;
    };
    EXPECT_EQ(offered(), "110 ");
    const Vec2 button = Context.Root->Find("daily-claim")->WorldRect().Center();
    Tap(button);
    Tap(button);
    Frames(5);
    Tap(button);
    EXPECT_EQ(State().Coins, 110);
    EXPECT_EQ(Toast(), "+110 coin");
    EXPECT_EQ(Text("daily-count"), "2 / 28");
    EXPECT_EQ(Text("daily-later"), "Sıradaki hediye yarın · 60 coin");
    SetDay(13); // the night passes before the open sheet
    Seconds(1.5);
    EXPECT_EQ(offered(), "60 ");
    sheet.Hide();
    Seconds(1);
    SetDay(28);
    sheet.Open();
    Frames(5);
    const std::string all = offered();
    const std::int64_t coins = State().Coins;
    Press("daily-claim");
    Frames(5);
    EXPECT_EQ(Text("daily-later"), "Bu sezonun takvimi bitti; yeni takvim sezonla gelir.");
    EXPECT_EQ(State().Gems, 20);
    EXPECT_EQ(all, "20 " + std::to_string(State().Coins - coins) + " ");
}

// That of the season's last day can't be taken a day later.
TEST_F(RewardsTest, TheCalendarTellsHowLongItsGiftsWait)
{
    auto& sheet = Context.Nav.Add<DailySheet>(Context);
    const auto note = [&](int seasonDays, int day)
    {
        LiveConfigService::Store(Format("{{\"SeasonDays\":{0}}}", seasonDays));
        LiveConfigService::ApplyPending();
        SetDay(day);
        DailyLogin::Sync(State(), MetaProgress::Today(), MetaProgress::Config());
        State().CalGot = DailyLogin::Bit(day) - 1; // all but today's
        sheet.Open();
        return Text("daily-note");
    };
    const std::string waits = "Hediyeler bir gün daha bekler · daha eskisi kaçar";
    EXPECT_EQ(note(28, 26), waits);
    EXPECT_EQ(note(28, 27), "28. günün hediyesi yalnız o gün alınır");
    EXPECT_EQ(note(28, 28), "28. günün hediyesi yalnız o gün alınır");
    Press("daily-claim");
    EXPECT_EQ(Text("daily-note"), waits);
    EXPECT_EQ(note(29, 28), waits) << "there is a day after it";
    EXPECT_EQ(note(14, 13), "14. günün hediyesi yalnız o gün alınır");
}

TEST_F(RewardsTest, NobodyMissedGiftsOfDaysBeforeTheyCame)
{
    auto& sheet = Context.Nav.Add<DailySheet>(Context);
    const auto missed = [&](int daysHere)
    {
        State().InstallUnix = Dates::NowMs() / 1000 - daysHere * Dates::DaySeconds;
        sheet.Open();
        return Context.Root->Find("daily-grid")->All<Ui::TextElement>("daily__tile-missed").size();
    };
    EXPECT_EQ(missed(0), 0u);
    EXPECT_EQ(missed(4), 3u) << "yesterday's gift still waits";
    EXPECT_EQ(missed(40), 10u);
}

TEST_F(RewardsTest, TheSeasonPaysEachRewardOnce)
{
    auto& sheet = Context.Nav.Add<EventsSheet>(Context);
    MetaProgress::SyncLiveOps();
    State().SeasonPoints = 4 * 80 + 20;
    sheet.Open();
    Frames(30);
    EXPECT_EQ(Text("season-days"), "16 gün") << "as the shop counts down to its midnight";
    EXPECT_EQ(Text("season-tier"), "4");
    EXPECT_EQ(Text("season-claimall-count"), "4");
    const auto cells = [this] { return Context.Root->Find("season-cells")->All<Ui::Button>("season__cell"); };
    Tap(cells().at(1)->WorldRect().Center()); // the second tier
    Frames(5);
    EXPECT_EQ(State().Coins, 36);
    EXPECT_EQ(Text("season-claimall-count"), "3");
    Tap(cells().at(1)->WorldRect().Center());
    Frames(5);
    EXPECT_EQ(State().Coins, 36);
    EXPECT_EQ(Text("season-plaque-sub"), "2. kademe") << "what can't be taken is shown";
    const Vec2 all = Context.Root->Find("season-claimall")->WorldRect().Center();
    Tap(all);
    Tap(all);
    Frames(5);
    EXPECT_EQ(State().Coins, 36 + 39 + 42);
    EXPECT_EQ(Text("season-claimall-count"), "");
}

TEST_F(RewardsTest, TheSeasonShowsAsManyPlacesOfADayAsTheBackendAllowsAndAsFit)
{
    auto& sheet = Context.Nav.Add<EventsSheet>(Context);
    for (const auto& [races, places] : {std::pair(100000, 10), std::pair(2, 2), std::pair(0, 0)})
    {
        ASSERT_TRUE(LiveConfigService::Store(Format("{{\"DailyBonusRaces\":{0}}}", races)));
        LiveConfigService::ApplyPending();
        sheet.Open();
        Frames(5);
        EXPECT_EQ(Context.Root->Find("daily-slots")->Count(), places);
        EXPECT_EQ(Context.Root->Find("season-today")->HasClass("hidden"), places == 0);
    }
}

TEST_F(RewardsTest, TheSeasonAndTheLeagueTellWhenTheNewWeekComesWhereThePlayerIs)
{
    auto& league = Context.Nav.Add<LeagueSheet>(Context);
    Context.Nav.Add<EventsSheet>(Context).Open();
    for (const auto& [zone, goals, stars] :
         {std::tuple{"<+14>-14", "Yenilenme: günün yarışları her gün 14:00, hedefler pazartesi 14:00.",
                     "PZT YENİLENİR"},
          {"<-08>8", "Yenilenme: günün yarışları her gün 16:00, hedefler pazar 16:00.", "PAZ YENİLENİR"}})
    {
        setenv("TZ", zone, 1);
        Seconds(0.5);
        Press("season-info");
        PlaceOf(goals);
        Context.Nav.Back();
        league.Open(false);
        PlaceOf(stars);
        league.Hide();
    }
    unsetenv("TZ");
}

TEST_F(RewardsTest, ASeasonThatEndsBeforeTheOpenSheetPaysAndMakesWayForTheNext)
{
    SetDay(28);
    auto& sheet = Context.Nav.Add<EventsSheet>(Context);
    MetaProgress::SyncLiveOps();
    State().SeasonPoints = 4 * 80 + 20;
    sheet.Open();
    Frames(30);
    EXPECT_TRUE(Text("events-title").starts_with("Sezon 2"));
    SetDay(29);
    Seconds(1.5);
    EXPECT_TRUE(Text("events-title").starts_with("Sezon 3")) << Text("events-title");
    EXPECT_EQ(Text("season-tier"), "0");
    EXPECT_EQ(Text("season-claimall-count"), "");
    EXPECT_EQ(State().Coins, 36 + 39 + 42) << "what was left lying";
}

TEST_F(RewardsTest, ADoubleTapBuysOneTier)
{
    SetDay(26);
    auto& sheet = Context.Nav.Add<EventsSheet>(Context);
    MetaProgress::SyncLiveOps();
    State().Gems = 1000;
    sheet.Open();
    Frames(30);
    const Vec2 place = Context.Root->Find("season-tier-buy")->WorldRect().Center();
    Tap(place);
    Frames(9);
    Tap(place);
    Frames(9);
    EXPECT_EQ(Text("season-tier"), "1");
    EXPECT_EQ(State().Gems, 1000 - SeasonPremium::TierBuyGems);
}

TEST_F(RewardsTest, BackLeavesOneLayerOfTheSeasonAtATime)
{
    auto& sheet = Context.Nav.Add<EventsSheet>(Context);
    sheet.Open();
    Frames(30);
    Press("season-goals-open");
    Frames(30);
    EXPECT_TRUE(sheet.TeachingBusy());
    Context.Nav.Back();
    Seconds(0.5);
    EXPECT_FALSE(sheet.TeachingBusy());
    EXPECT_TRUE(sheet.IsOpen());
    Context.Nav.Back();
    Seconds(0.5);
    EXPECT_FALSE(sheet.IsOpen());
}

TEST_F(RewardsTest, BackTakesNoteOfEachSeasonThatEndedAndGoesOn)
{
    auto& sheet = Context.Nav.Add<SeasonEndSheet>(Context);
    State().PassRecapSeason = 0; // never seen, as the player was called into a race
    State().PassRecapTier = 3;
    State().NoticeSeason = 1;
    ASSERT_TRUE(sheet.OpenIfPending());
    Frames(30);
    EXPECT_EQ(Text("send-title"), "Sezon 1 bitti");
    EXPECT_EQ(Text("send-pass-tier"), "Geçitte 3. kademeye ulaştın.");
    EXPECT_EQ(Text("send-best"), "");
    Context.Nav.Back();
    Frames(9);
    Context.Nav.Back();
    Frames(30);
    EXPECT_EQ(Text("send-title"), "Sezon 2 bitti") << "who presses twice has read one of them";
    Context.Nav.Back();
    Frames(30);
    EXPECT_FALSE(sheet.IsOpen());
    EXPECT_FALSE(sheet.OpenIfPending());
}

TEST_F(RewardsTest, ADoubleTapOnTheSeasonsEndLeavesTheCupsResult)
{
    auto& season = Context.Nav.Add<SeasonEndSheet>(Context);
    auto& cup = Context.Nav.Add<CupEndSheet>(Context);
    State().NoticeSeason = 1;
    State().CupLive.Past.emplace_back().Week = MetaProgress::Week() - 1;
    const auto home = Context.Sight.Whenever(
        [&]
        {
            if (!season.OpenIfPending())
                cup.OpenIfPending();
        });
    Context.Root->Every(1, [this] { Context.Sight.Look(false); });
    Frames(30);
    const Vec2 go = Context.Root->Find("send-go")->WorldRect().Center();
    for (const int pause : {15, 30}) // so that the cup's button has come under the finger
    {
        Tap(go);
        Frames(pause);
    }
    EXPECT_TRUE(cup.IsOpen());
    Press("cend-go");
    Frames(30);
    EXPECT_FALSE(cup.IsOpen());
}
}

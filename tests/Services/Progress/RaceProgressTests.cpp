#include <set>

#include "Base/Text.h"
#include "Core/Meta/Cups/CupGroups.h"
#include "Core/Meta/Shop/Flyers.h"
#include "Core/Meta/Wallet/WalletSync.h"
#include "Services/Backend/Economy.h"
#include "Services/Backend/IAccountService.h"
#include "Services/Backend/ICupService.h"
#include "Services/Backend/IEliteService.h"
#include "Services/Backend/LocalWalletService.h"
#include "Services/PlayerSettings.h"

namespace Tornik::Services
{
using namespace Core::Meta;

namespace
{
class ProgressTest : public Tests::EconomyTest
{
protected:
    static std::vector<std::string> Claims()
    {
        std::vector<std::string> claims;
        for (const PendingClaim& claim : State().PendingClaims)
            claims.push_back(claim.Kind + " " + claim.Ref + " " + std::to_string(claim.Coins));
        return claims;
    }
    static RaceGains Race(const RaceSummary& race) { return MetaProgress::OnRaceFinished(race, 5); }
};

TEST_F(ProgressTest, EachKindOfRacePaysByItsOwnClaims)
{
    struct Case
    {
        const char* Name;
        RaceSummary Race;
        std::vector<std::string> Claims;
        std::int64_t Coins;
        std::int64_t Payout = 0; // by the backend itself
    };
    for (const Case& c :
         {Case{"practice", {.Rank = 2, .Finished = true, .PerfectLandings = 3}, {"practice 2.1.3 18"}, 18},
          Case{"unfinished", {.Rank = 4}, {"practice 4.0.0 5"}, 5},
          Case{"story",
               {.Rank = 1,
               .Finished = true,
               .WorldIndex = 1,
               .LevelIndex = 4,
               .IsStory = true,
               .Stars = 3,
               .PreviousStars = 1},
               {"story_star 1.4.1.3 20"},
               20},
          Case{"cup",
               {.Rank = 3, .Finished = true, .IsCup = true, .FinishTicks = 4000},
               {"cup_race 3.1.0 13", "cup " + std::to_string(MetaProgress::Week()) + ".p 100", "goal 3.1 125"},
               238},
          Case{"rated",
               {.Rank = 1, .Finished = true, .IsRated = true, .HumanRank = 1, .Humans = 4, .Rid = "r"},
               {},
               55,
               55},
          Case{"live cup",
               {.Rank = 1, .Finished = true, .IsCup = true, .IsLiveCup = true, .HumanRank = 4, .Humans = 8, .Rid = "c"},
               {"goal 3.1 125"},
               125}})
    {
        SCOPED_TRACE(c.Name);
        SaveService::WipeLocal();
        Race(c.Race);
        EXPECT_EQ(Claims(), c.Claims);
        EXPECT_EQ(State().Coins, c.Coins);
        ASSERT_EQ(State().PendingLeagues.size(), c.Race.Rid.empty() ? 0u : 1u);
        for (const PendingLeague& payout : State().PendingLeagues)
            EXPECT_EQ(payout.Coins, c.Payout);
    }
}

TEST_F(ProgressTest, AWeeksSecondCupRacePaysOnlyForABetterTime)
{
    RaceSummary race{.Rank = 1, .Finished = true, .IsCup = true, .FinishTicks = 4000};
    EXPECT_TRUE(Race(race).Cup.Participation);
    EXPECT_EQ(Race(race).Cup.Coins, 0);
    race.FinishTicks = 3999;
    EXPECT_EQ(Race(race).Cup, (CupResult{.NewBest = true, .Coins = 50}));
}

TEST_F(ProgressTest, RatedRacesPayHalfAfterTheDaysFullOnesAndSpareBeginners)
{
    const RaceSummary last{
        .Rank = 4, .Finished = true, .IsRated = true, .RatingDelta = -20, .HumanRank = 4, .Humans = 4, .Rid = "r"};
    for (int race = 1; race <= 16; ++race)
    {
        const RaceGains gains = Race(last);
        EXPECT_EQ(gains.Reward.Half, race > 15);
        EXPECT_EQ(gains.Reward.Total(), race > 15 ? 5 : 10);
        if (race == 1)
        {
            EXPECT_EQ(gains.Progress.LeagueDelta, 0);
            EXPECT_TRUE(gains.Progress.Protected());
        }
    }
    EXPECT_EQ(State().RatedRaces, 16);
    EXPECT_EQ(State().PendingLeagues.size(), 1u) << "one payout for one race, however often it is added to";
    SetDay(FirstDay + 1);
    EXPECT_FALSE(Race(last).Reward.Half);
}

TEST_F(ProgressTest, AFinishedSeasonIsClosedBeforeTheNextRaceCounts)
{
    const RaceSummary win{.Rank = 1, .Finished = true, .IsRated = true, .HumanRank = 1, .Humans = 4, .Rid = "r"};
    for (int race = 0; race < 19; ++race)
        Race(win);
    const std::int32_t tier = Race(win).Progress.PassTier;
    const std::int32_t old = State().SeasonIndex;
    ASSERT_GT(tier, 2);
    SetDay(FirstDay + 28);
    EXPECT_EQ(Race(win).Progress.PassGained, State().SeasonPoints);
    EXPECT_EQ(State().SeasonIndex, old + 1);
    EXPECT_EQ(State().PassRecapSeason, old);
    EXPECT_EQ(State().PassRecapTier, tier);
    EXPECT_THAT(Claims(), testing::Contains(testing::StartsWith("pass " + std::to_string(old) + ".2 ")));
    EXPECT_THAT(Events->Names, testing::Contains("pass_season_end"));
}

TEST_F(ProgressTest, InASeasonsLastWeekTooThePointsOfARaceAddUp)
{
    SetDay(FirstDay + 26);
    const RaceProgress progress = Race({.Rank = 1,
                                        .Finished = true,
                                        .PerfectLandings = 99,
                                        .AbilitiesUsed = 99,
                                        .IsRated = true,
                                        .HumanRank = 1,
                                        .Humans = 4,
                                        .Rid = "r"})
                                      .Progress;
    EXPECT_GT(progress.GoalPass, 0);
    EXPECT_EQ(progress.PassGained, 2 * (10 + 5) + progress.DailyPass + progress.GoalPass);
}

TEST_F(ProgressTest, TenRacesAGiftAPurchaseAndAGoalOutliveTheProgram)
{
    ServiceLocator::Register<Backend::IWalletService>(std::make_shared<Backend::LocalWalletService>());
    for (int race = 1; race <= 10; ++race)
        Race({.Rank = 1,
              .Finished = true,
              .PerfectLandings = 2,
              .LevelIndex = race,
              .IsStory = true,
              .Stars = 3,
              .Character = 1});
    for (int race = 0; race < 10; ++race)
        Race({.Rank = 1, .Finished = true, .IsCup = true, .FinishTicks = 4000 - race});
    EXPECT_THAT(Events->All, testing::Contains(testing::HasSubstr("weekly_goal")));
    const auto gift = MetaProgress::TryClaimLogin();
    ASSERT_TRUE(gift);
    EXPECT_TRUE(MetaProgress::TryClaimSeasonTier(1));
    EXPECT_FALSE(MetaProgress::TryClaimSeasonTier(1));
    Backend::BuyResult bought{};
    ServiceLocator::Get<Backend::IWalletService>().BuyItem({.Id = "Cap_Red", .Coins = 1000}, false,
                                                           [&](Backend::BuyResult result) { bought = result; });
    EXPECT_EQ(bought, Backend::BuyResult::Ok);
    const MetaState before = State();
    EXPECT_EQ(before.TotalWins, 20);
    EXPECT_TRUE(before.PendingClaims.empty()) << "there is nobody to claim from";
    Restart(false);
    EXPECT_EQ(State(), before);
}

// The groups of a cup, whose answers come when the test wants.
struct Groups final : Backend::ICupService
{
    void Join(std::int32_t, std::int32_t, std::function<void(std::int32_t)> done) override { done(7); }
    void Submit(std::int32_t, std::int32_t, std::int32_t, std::string, std::int32_t, std::int32_t ticks,
                std::function<void(bool)> done) override
    {
        Submitted.push_back(ticks);
        done(true);
    }
    void Board(std::int32_t, std::int32_t, std::int32_t, std::function<void(Rows)> done) override
    {
        Asked.push_back(std::move(done));
    }
    void Live(std::function<void(std::optional<CupLiveView>)> done) override { done({}); }

    std::vector<std::int32_t> Submitted;
    std::vector<std::function<void(Rows)>> Asked;
};
struct Account final : Backend::IAccountService
{
    [[nodiscard]] std::string Id() const override { return "me"; }
    [[nodiscard]] std::int32_t Provider() const override { return 0; }
    [[nodiscard]] bool SignedIn() const override { return true; }
    Event<>& Changed() override { return Changes; }
    void SignIn() override {}
    Event<> Changes;
};

TEST_F(ProgressTest, ACupRewardIsOwedUntilItsBoardWasRead)
{
    const auto groups = std::make_shared<Groups>();
    ServiceLocator::Register<Backend::ICupService>(groups);
    ServiceLocator::Register<Backend::IAccountService>(std::make_shared<Account>());
    PlayerProfile::SetNick("Runner");
    Race({.Rank = 1, .Finished = true, .IsCup = true, .FinishTicks = 4000});
    Race({.Rank = 1, .Finished = true, .IsCup = true, .FinishTicks = 5000});
    Race({.Rank = 1, .Finished = true, .IsCup = true, .FinishTicks = 3900});
    EXPECT_THAT(groups->Submitted, testing::ElementsAre(4000, 3900));

    const std::int32_t week = MetaProgress::Week();
    SetDay(FirstDay + 7);
    MetaProgress::SyncLiveOps();
    MetaProgress::SyncLiveOps();
    ASSERT_EQ(groups->Asked.size(), 1u) << "one request at a time";
    Frames(31 * 60);
    groups->Asked[0](std::vector<CupEntry>{{"me", "", 0, 4000}}); // nobody waits for it any more
    EXPECT_EQ(State().Gems, 0);
    MetaProgress::SyncCup();
    ASSERT_EQ(groups->Asked.size(), 2u);
    groups->Asked[1](std::nullopt);
    EXPECT_EQ(State().CupPendWeek, week) << "still owed";
    MetaProgress::SyncCup();
    ASSERT_EQ(groups->Asked.size(), 3u);
    int told = 0;
    const auto listening = MetaProgress::CupRewardGranted().Subscribe([&](const CupRankReward&) { ++told; });
    groups->Asked[2](std::vector<CupEntry>{{"other", "", 0, 3000}, {"me", "", 0, 4000}});
    EXPECT_EQ(State().Gems, 20);
    EXPECT_EQ(told, 1);
    EXPECT_THAT(Claims(), testing::Contains("cup_rank " + std::to_string(week) + ".0.7 0"));
    MetaProgress::SyncCup();
    EXPECT_EQ(groups->Asked.size(), 3u);
}

TEST_F(ProgressTest, AnEliteRankIsOwedUntilItsListWasRead)
{
    struct Best final : Backend::IEliteService
    {
        void Publish(std::int32_t, std::string, std::int32_t, std::int32_t, std::function<void(bool)>) override {}
        void Remove(std::int32_t, std::function<void(bool)>) override {}
        void Top(std::int32_t window, std::function<void(List)> done) override { Asked.emplace_back(window, done); }

        std::vector<std::pair<std::int32_t, std::function<void(List)>>> Asked;
    };
    const auto best = std::make_shared<Best>();
    ServiceLocator::Register<Backend::IEliteService>(best);
    ServiceLocator::Register<Backend::IAccountService>(std::make_shared<Account>());
    std::vector<std::int32_t> ranks;
    const auto listening =
        MetaProgress::EliteBadgeGranted().Subscribe([&](std::int32_t rank) { ranks.push_back(rank); });

    const std::int32_t window = MetaProgress::EliteWindow();
    State().ElitePublishedWindow = window;
    MetaProgress::SyncElite();
    EXPECT_TRUE(best->Asked.empty()) << "it still runs";
    SetDay(FirstDay + 28);
    MetaProgress::SyncElite();
    MetaProgress::SyncElite();
    ASSERT_EQ(best->Asked.size(), 1u) << "one request at a time";
    best->Asked[0].second(std::nullopt);
    MetaProgress::SyncElite();
    ASSERT_EQ(best->Asked.size(), 2u) << "still owed";
    EXPECT_EQ(best->Asked[1].first, window);
    best->Asked[1].second(std::vector<EliteEntry>{{"other", "", 0, 3000}, {"me", "", 0, 2900}});
    EXPECT_THAT(ranks, testing::ElementsAre(2));
    EXPECT_THAT(State().Owned, testing::ElementsAre(Flyers::EliteFlyer));
    EXPECT_THAT(Claims(), testing::Contains("elite " + std::to_string(window) + " 0"));
    MetaProgress::SyncElite();
    EXPECT_EQ(best->Asked.size(), 2u);
}

// The same with another number wherever there is one.
std::string WithNumbers(std::string_view json, const std::string& number)
{
    std::string changed;
    bool isText = false;
    while (!json.empty())
    {
        const std::size_t length = isText ? 0 : std::min(json.find_first_not_of("-.0123456789"), json.size());
        changed += length > 0 ? number : std::string(1, json[0]);
        isText ^= json[0] == '"';
        json.remove_prefix(std::max<std::size_t>(length, 1));
    }
    return changed;
}

TEST_F(ProgressTest, GoesOnFromSenselessNumbersInASave)
{
    MetaState plain;
    plain.SetStars(1, 3, 2);
    for (const std::string number : {"2147483647", "-2147483648"})
    {
        SCOPED_TRACE(number);
        const std::string save = Text::Replace(WithNumbers(ToJson(plain), number), "\"Version\":" + number,
                                               "\"Version\":" + std::to_string(MetaState::CurrentVersion));
        auto state = SaveService::ParseCloud(save);
        ASSERT_TRUE(state && SaveService::Replace(std::move(*state)));
        const std::int64_t wins = State().TotalWins;
        for (const bool isCup : {false, true})
            Race({.Rank = 1, .Finished = true, .PerfectLandings = 3, .IsCup = isCup, .FinishTicks = 4000});
        MetaProgress::TryClaimLogin();
        MetaProgress::ClaimAllSeason();
        EXPECT_EQ(State().TotalWins, wins + 2);
        EXPECT_GT(State().TotalPerfectLandings, 0);
        EXPECT_GE(State().Coins, 0);
    }
}

TEST_F(ProgressTest, AClockThatWasAheadCostsNothingAndPaysNothingTwice)
{
    std::set<std::string> paid;
    int gifts = 0;
    const auto play = [&](std::int32_t day)
    {
        SetDay(day);
        EXPECT_EQ(MetaProgress::Today(), day);
        MetaProgress::SyncLiveOps();
        State().SeasonPoints += 100;
        while (MetaProgress::TryClaimLogin())
            ++gifts;
        MetaProgress::ClaimAllSeason();
        for (const PendingClaim& claim : std::exchange(State().PendingClaims, {}))
            EXPECT_TRUE(paid.insert(claim.Kind + " " + claim.Ref).second) << claim.Kind << " " << claim.Ref;
        return State().SeasonPoints;
    };
    for (std::int32_t day = 0; day < 120; ++day)
    {
        const std::int32_t points = play(FirstDay + day);
        if (day == 10 || day == 11)
        {
            for (const std::int32_t ahead : {1000, 30, 60, 30, 60})
                play(FirstDay + day + ahead);
            EXPECT_EQ(play(FirstDay + day), points + 100);
        }
    }
    EXPECT_GT(gifts, 112) << "some of the season's days have no gift";
}

TEST_F(ProgressTest, TheDayNeverGoesBackAndSettingsWaitForTheMenu)
{
    EXPECT_EQ(MetaProgress::Today(), FirstDay);
    SetDay(FirstDay - 1);
    EXPECT_EQ(MetaProgress::Today(), FirstDay);
    SetDay(FirstDay + 2);
    EXPECT_EQ(MetaProgress::Today(), FirstDay + 2);

    const LiveConfig& config = LiveConfigService::Config();
    ASSERT_TRUE(LiveConfigService::Store(
        R"({"GoalCoins":7,"CupBestCoins":99999999999999,"LeagueStarHigh":0,"ClanWaitHours":-3,"SeasonWinPoints":"many",
            "HomeFirst":false,"_version":12})"));
    EXPECT_EQ(config.GoalCoins, 125);
    EXPECT_EQ(LiveConfigService::StoredVersion(), 12);
    LiveConfigService::ApplyPending();
    LiveConfig expected;
    expected.GoalCoins = 7;
    expected.HomeFirst = false;
    EXPECT_EQ(config, expected) << "a number that makes no sense is the game's own, and costs the others nothing";
    ASSERT_TRUE(LiveConfigService::Store("cut o"));
    LiveConfigService::ApplyPending();
    EXPECT_EQ(config, LiveConfig());
    EXPECT_EQ(LiveConfigService::StoredVersion(), 0) << "to be fetched again";
}
}
}

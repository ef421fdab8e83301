#include <filesystem>

#include "Base/Format.h"
#include "Core/Meta/Profile/ProfileBadges.h"
#include "Core/Meta/Save/Lists.h"
#include "Core/Meta/Shop/CharacterUnlocks.h"
#include "Core/Meta/Wallet/WalletSync.h"
#include "Engine/Scene/Scene.h"
#include "Services/Backend/Bank.h"
#include "Services/Backend/Economy.h"
#include "Services/Backend/FakeOps.h"
#include "Services/Backend/LocalWalletService.h"
#include "Services/Backend/NakamaWallet.h"
#include "Services/Progress/LateRace.h"
#include "Services/SceneFlow.h"

namespace Tornik::Services
{
using namespace Core::Meta;

namespace
{
class WalletTest : public Tests::EconomyTest
{
protected:
    void Earn(std::int64_t coins, std::string_view reference)
    {
        State().Coins += coins;
        WalletSync::Earn(State(), "practice", coins, 0, {}, reference);
        MetaProgress::Earned()();
    }
    Backend::BuyResult Buy(std::string id)
    {
        std::optional<Backend::BuyResult> answer;
        Wallet->BuyItem({.Id = std::move(id)}, false, [&](Backend::BuyResult result) { answer = result; });
        EXPECT_TRUE(RunUntil([&] { return answer.has_value(); }));
        return answer.value_or(Backend::BuyResult::Refused);
    }
    void Synchronise()
    {
        Wallet->Sync();
        Frames(30);
    }

    Tests::Bank Bank;
    std::shared_ptr<Backend::NakamaWallet> Wallet =
        std::make_shared<Backend::NakamaWallet>(std::make_shared<Tests::Line>(Bank, 1));
};

TEST_F(WalletTest, AnswersAPurchaseAsTheBackendDoes)
{
    State().Coins = 5000;
    EXPECT_EQ(Buy("Cap_Red"), Backend::BuyResult::Ok);
    EXPECT_EQ(State().Coins, 4000);
    EXPECT_THAT(State().Owned, testing::ElementsAre("Cap_Red"));
    EXPECT_EQ(Buy("Cap_Red"), Backend::BuyResult::Owned);
    EXPECT_EQ(Buy("TopHat_Ink"), Backend::BuyResult::Funds);
    struct Case
    {
        Backend::CallReply Reply;
        Backend::BuyResult Result;
    };
    for (const Case& c : {Case{{200, R"({"ok":false,"why":"season"})", {}}, Backend::BuyResult::Stale},
                          {{200, R"({"ok":false,"why":"mood"})", {}}, Backend::BuyResult::Refused},
                          {{200, R"({"ok":true})", {}}, Backend::BuyResult::Ok},
                          {{200, "nonsense", {}}, Backend::BuyResult::Refused},
                          {{500, {}, "down"}, Backend::BuyResult::Refused},
                          {{}, Backend::BuyResult::Offline}})
    {
        Bank.Scripted["shop_buy"] = c.Reply;
        EXPECT_EQ(Buy("Cap_Sky"), c.Result) << c.Reply.Payload;
        EXPECT_EQ(State().Coins, 4000);
    }
    Bank.Scripted["league_get"] = {};
    Bank.Calls.clear();
    EXPECT_EQ(Buy("Cap_Sky"), Backend::BuyResult::Offline);
    EXPECT_EQ(Bank.Calls["shop_buy"], 0) << "bought with balances that nobody knows";
}

TEST_F(WalletTest, WhatAnotherDeviceSpentIsNoProgressOfThisOne)
{
    Synchronise();
    Bank.Wallet.Coins = 700;
    const std::int32_t saves = SaveService::SaveCounter();
    Synchronise();
    EXPECT_EQ(SaveService::SaveCounter(), saves) << "the player would be asked which save to keep";
    Restart(false);
    EXPECT_EQ(State().Coins, 700);
}

TEST_F(WalletTest, AsksAgainByItselfUntilItIsAnswered)
{
    Synchronise();
    Bank.Wallet.Crowns = 50; // won while the game was closed
    for (const char* const lost : {"league_get", "reward_claim"})
    {
        Bank.Scripted[lost] = {};
        Earn(10, lost);
        Synchronise();
        Frames(60 * 60);
        const int calls = Bank.Calls[lost];
        EXPECT_GT(calls, 2);
        EXPECT_LT(calls, 10) << "more and more rarely";
        Bank.Scripted.clear();
        Frames(90 * 60);
        EXPECT_TRUE(State().PendingClaims.empty()) << lost;
        EXPECT_EQ(State().Crowns, 50);
    }
}

// Whoever looks at a shelf that didn't come asks for it again then.
TEST_F(WalletTest, TellsWhenTheLineIsBackOnWhichTheShopWasAskedFor)
{
    Synchronise();
    int told = 0;
    const auto changed = Wallet->Changed().Subscribe([&] { ++told; });
    for (const char* const lost : {"shop_get", "league_get"})
        Bank.Scripted[lost] = {};
    Wallet->ShopToday([](const auto&) {});
    Frames(20 * 60);
    EXPECT_EQ(told, 0);
    Bank.Scripted.clear();
    Frames(60 * 60);
    EXPECT_GT(told, 0);
}

TEST_F(WalletTest, APayoutIsAskedForMoreRarelyWhileTheBackendRefuses)
{
    Synchronise();
    const auto race = [](const std::string& id)
    {
        MetaProgress::OnRaceFinished(
            {.Rank = 1, .Finished = true, .IsRated = true, .HumanRank = 1, .Humans = 4, .Rid = id}, 5);
    };
    Bank.Scripted["league_get"] = {429, {}, "too many"};
    Bank.Calls.clear();
    race("r");
    Frames(10 * 60 * 60);
    EXPECT_GT(Bank.Calls["league_get"], 4);
    EXPECT_LT(Bank.Calls["league_get"], 12);
    Bank.Scripted.clear();
    Synchronise();
    Bank.Calls.clear();
    race("s"); // of which the backend will hear later
    Frames(60 * 60);
    EXPECT_GT(Bank.Calls["league_get"], 9) << "it answers";
}

TEST_F(WalletTest, ANewDeviceShowsWhatTheAccountHasThoughItsClaimsAreRefused)
{
    Bank.Wallet = {.Coins = 500, .Crowns = 20, .Items = {}, .Adopted = true};
    Bank.Scripted["reward_claim"] = {500, {}, "down"};
    Earn(10, "a");
    Synchronise();
    EXPECT_EQ(State().Coins, 510);
    EXPECT_EQ(State().Crowns, 20);
}

TEST_F(WalletTest, ManyEarningsAreOneCallAfterTheRace)
{
    Synchronise();
    Scenes::Define("Race", [](Scene&) {});
    Scenes::Define("Results", [](Scene&) {});
    const auto flow = std::make_shared<SceneFlow>();
    ServiceLocator::Register(flow);
    flow->LoadAsync(GameScene::Race).Forget();
    Frames(5);
    for (int i = 0; i < 3; ++i)
        Earn(10, std::to_string(i));
    Wallet->Sync();
    Frames(10 * 60);
    EXPECT_EQ(Bank.Calls["reward_claim"], 0);
    flow->LoadAsync(GameScene::Results).Forget();
    Frames(3 * 60);
    EXPECT_EQ(Bank.Calls["reward_claim"], 1);
    EXPECT_EQ(Bank.Wallet.Coins, 30);
    EXPECT_TRUE(State().PendingClaims.empty());
}

TEST_F(WalletTest, KeepsWhatIsHeldAndLetsGoOfWhatIsRefused)
{
    Synchronise();
    Bank.RefusedKind = "practice";
    for (const auto& [why, stays] : {std::pair{"cap", true}, {"later", true}, {"amount", false}})
    {
        Bank.RefusedWhy = why;
        Earn(10, why);
        Frames(3 * 60);
        EXPECT_EQ(!State().PendingClaims.empty(), stays) << why;
        EXPECT_EQ(State().Coins, stays ? 10 : 0) << why;
        const int calls = Bank.Calls["reward_claim"];
        Synchronise();
        EXPECT_EQ(Bank.Calls["reward_claim"], calls) << why << ": asked again too early";
        State().PendingClaims.clear();
        WalletSync::RecomputeView(State());
    }
}

TEST_F(WalletTest, BeginsAnewWithAnAccountThatHasNoWallet)
{
    State().Coins = 70;
    Synchronise();
    EXPECT_EQ(Bank.Wallet.Coins, 70);
    Bank.Wallet = {}; // another account
    Earn(30, "a");
    Frames(3 * 60);
    EXPECT_EQ(Bank.Wallet.Coins, 100);
    EXPECT_EQ(State().Coins, 100);

    Bank.Scripted["reward_claim"] = {400, {}, "not_adopted"};
    Bank.Calls.clear();
    Earn(5, "b");
    Frames(3 * 60);
    EXPECT_EQ(Bank.Calls["reward_claim"], 2) << "tried again once";
    EXPECT_EQ(State().Coins, 105);
}

TEST_F(WalletTest, OpensAWheelUnderTheSameIdUntilItWasAnswered)
{
    State().Wheels = {{"w1", "stars", "1", 1, 5}};
    Bank.Extra = R"(,"wheels":{"pending":[{"id":"w1","src":"stars","ref":"1","tier":1,"at":5}]})";
    Synchronise();
    const auto open = [this]
    {
        std::optional<Backend::WheelOpenStatus> answer;
        Wallet->OpenWheel(State().WheelOpening.Id.empty() ? State().Wheels.at(0) : State().WheelOpening,
                          [&](Backend::WheelOpenStatus status, const std::optional<WheelOpenReply>&)
                          { answer = status; });
        EXPECT_TRUE(RunUntil([&] { return answer.has_value(); }));
        return *answer;
    };
    Bank.Scripted["wheel_open"] = {};
    EXPECT_EQ(open(), Backend::WheelOpenStatus::Offline);
    Restart(false);
    EXPECT_EQ(State().WheelOpening.Id, "w1");
    Bank.Scripted["wheel_open"] = {404, {}, "no such wheel"};
    Bank.Extra = R"(,"wheels":{"pending":[]})";
    EXPECT_EQ(open(), Backend::WheelOpenStatus::Gone);
    EXPECT_TRUE(State().Wheels.empty());
    EXPECT_TRUE(State().WheelOpening.Id.empty());
}

TEST_F(WalletTest, GivesTheTierThatALostAnswerHadPaid)
{
    ServiceLocator::Register<Backend::IWalletService>(Wallet);
    State().Gems = 500;
    SetDay(FirstDay + 24); // the season's last week
    MetaProgress::SyncLiveOps();
    Synchronise();
    const auto buy = []
    {
        auto answer = std::make_shared<Backend::BuyResult>(Backend::BuyResult::Refused);
        MetaProgress::BuyPassTier([answer](Backend::BuyResult result) { *answer = result; });
        return answer;
    };
    const std::string obstacle = SaveService::FilePath() + ".tmp";
    Files::CreateFolder(obstacle);
    buy();
    Frames(20);
    EXPECT_EQ(Bank.SpentGems, 0) << "paid for, and no disk knows";
    std::filesystem::remove(obstacle);
    Bank.Scripted["pass_tier_buy"] = {};
    const auto offline = buy();
    Frames(20);
    EXPECT_EQ(*offline, Backend::BuyResult::Offline);
    Bank.Scripted.clear();
    Bank.Tiers[State().SeasonIndex] = 1; // it had arrived
    Bank.Wallet.Gems = 350;
    const auto stale = buy();
    Frames(20);
    EXPECT_EQ(*stale, Backend::BuyResult::Stale);
    EXPECT_EQ(State().TiersBought, 1);
    EXPECT_EQ(State().SeasonPoints, LiveConfig().SeasonTierPoints);
    const auto bought = buy();
    Frames(20);
    EXPECT_EQ(*bought, Backend::BuyResult::Ok);
    EXPECT_EQ(State().TiersBought, 2);
    EXPECT_EQ(State().Gems, 200);

    const int calls = Bank.Calls["pass_tier_buy"];
    Bank.Scripted["pass_tier_buy"] = {};
    buy();
    ASSERT_TRUE(RunUntil([&] { return Bank.Calls["pass_tier_buy"] > calls; }));
    Bank.Scripted.clear();
    Bank.Tiers[State().SeasonIndex] = 3;
    Bank.Wallet.Gems = 50;
    Frames(20);
    EXPECT_EQ(State().TiersBought, 3) << "the player is still at the pass, and their gems are gone";

    auto other = State(); // of a device that knows of no purchase
    other.TiersBought = other.SeasonPoints = 0;
    ASSERT_TRUE(SaveService::Replace(std::move(other)));
    MetaProgress::SyncLiveOps();
    Frames(20);
    EXPECT_EQ(State().TiersBought, 3);
    EXPECT_EQ(State().Gems, 50);
}

TEST_F(WalletTest, TakesBackAPayoutThatTheBackendVoids)
{
    Synchronise();
    Bank.Races["r"] = {25, 0, true};
    MetaProgress::OnRaceFinished(
        {.Rank = 1, .Finished = true, .IsRated = true, .HumanRank = 1, .Humans = 4, .Rid = "r"}, 5);
    EXPECT_GE(State().Coins, 25);
    Frames(10 * 60);
    EXPECT_EQ(State().Coins, 0);
}

TEST_F(WalletTest, BooksOnceALeagueRaceWhoseEndOnlyTheBackendSaw)
{
    Synchronise();
    std::int32_t stars = 0;                           // of the week
    Bank.Core = [&stars, week = MetaProgress::Week()] // the first of them, +20
    { return Format(R"("rating":1020,"rated":1,"recent":[15020],"starWeek":{0},"stars":{1})", week, stars); };
    const std::int32_t won = 10 + 5 + 10; // season points of a race, of a win and of the daily bonus
    const Tests::Bank::Race first = {.Coins = 55, .Told = R"(,"at":9,"delta":20)"};
    const struct
    {
        const char* Race;
        Tests::Bank::Race Told;
        std::int32_t Points;
        bool IsToldBefore = false; // the game was closed, and looked at the league when it opened
    } cases[] = {{"won", first, won},
                 {"left", {.Told = R"(,"at":10,"delta":-20,"left":true,"penalty":true)"}, won},
                 {"void", {.Coins = 55, .IsVoid = true}, won},
                 {"told", first, 2 * won, true}};
    for (const auto& c : cases)
    {
        if (c.IsToldBefore)
        {
            Bank.Races[c.Race] = c.Told;
            stars = LiveConfig().LeagueStarLow - 1; // with its own: one more would bring season points
        }
        Synchronise();
        Progress::LateRace::Remember(c.Race);
        if (!c.IsToldBefore)
            Synchronise(); // the others still race
        Restart();
        Bank.Races.insert({c.Race, c.Told});
        Synchronise();
        Restart();
        Synchronise();
        EXPECT_EQ(State().SeasonPoints, c.Points) << c.Race;
        EXPECT_EQ(State().Coins, Bank.Wallet.Coins) << c.Race;
        EXPECT_EQ(State().Rating, 1020);
        EXPECT_TRUE(State().PendingLeagues.empty());
    }
    EXPECT_EQ(State().RacesPlayed, 2);

    MetaState ofAnotherDevice = State(); // which has been told already
    Progress::LateRace::Remember("told there");
    EXPECT_TRUE(SaveService::Replace(std::move(ofAnotherDevice)));
    Bank.Races["told there"] = first;
    Synchronise();
    EXPECT_EQ(State().SeasonPoints, 2 * won);

    Progress::LateRace::Remember("seen after all");
    for (const char* const race : {"seen after all", "next"}) // before anybody tells of either
        EXPECT_TRUE(MetaProgress::TryBookOnline(race));
    Bank.Races["seen after all"] = first;
    Synchronise();
    EXPECT_EQ(State().SeasonPoints, 2 * won) << "the race scene has booked it";
}

TEST_F(WalletTest, BooksACupRaceWhoseEndOnlyTheBackendSawForThePlaceThatItsPointsTell)
{
    Synchronise();
    std::int32_t sum = 0;
    for (const std::int32_t points : {10, 6, 3, 1, 0}) // none for who hasn't finished
    {
        const std::string race = Format("for {0}", points);
        Progress::LateRace::Remember(race);
        Bank.Races[race] = {.Told = Format(R"(,"at":9,"cup":true,"points":{0})", points)};
        sum += points;
    }
    Synchronise(); // it tells of all at once
    EXPECT_EQ(State().CupLive.Points, sum);
    EXPECT_EQ(State().CupLive.Races, 5);
    EXPECT_GE(State().SeasonPoints, 5 * 10 + 5 + 2 * 10); // races, the win and the daily bonus; and goals
    EXPECT_EQ(State().TotalWins, 1);
    EXPECT_EQ(State().RatedRaces, 0);
    EXPECT_TRUE(State().PendingLeagues.empty());
}

TEST_F(WalletTest, WithoutABackendTheSavePays)
{
    Backend::LocalWalletService local;
    State().Gems = 150;
    std::vector<Backend::BuyResult> results;
    const auto tier = [&]
    {
        local.BuyPassTier(3, 1,
                          [&](Backend::BuyResult result, std::int32_t)
                          {
                              results.push_back(result);
                              SaveService::Save(); // with the tier
                          });
    };
    const std::int32_t saves = SaveService::SaveCounter();
    tier();
    EXPECT_EQ(State().Gems, 0);
    EXPECT_EQ(SaveService::SaveCounter(), saves + 1) << "the gems could go without what they bought";
    tier();
    local.BuyCharacter(5, [&](Backend::BuyResult result) { results.push_back(result); });
    State().Coins = Core::Meta::CharacterUnlocks::Price;
    local.BuyCharacter(5, [&](Backend::BuyResult result) { results.push_back(result); });
    local.BuyCharacter(5, [&](Backend::BuyResult result) { results.push_back(result); });
    local.BuyCharacter(5, {});
    local.BuySet(1, [&](Backend::BuyResult result) { results.push_back(result); });
    EXPECT_THAT(results,
                testing::ElementsAre(Backend::BuyResult::Ok, Backend::BuyResult::Funds, Backend::BuyResult::Funds,
                                     Backend::BuyResult::Ok, Backend::BuyResult::Owned, Backend::BuyResult::Offline));
    EXPECT_EQ(State().Coins, 0);
}

TEST_F(WalletTest, ATierThatWasPaidIsGivenHoweverLateThePlayerComesBack)
{
    ServiceLocator::Register<Backend::IWalletService>(Wallet);
    const std::int32_t next = FirstDay + 27; // a season's first day
    for (const bool hasArrived : {true, false})
        for (const std::int32_t before : {1, 3, 6})
            for (const std::int32_t away : {0, 1, 2, 6, 20})
            {
                SCOPED_TRACE(
                    Format("arrived {0}, bought {1} days before the end, back after {2}", hasArrived, before, away));
                State() = {};
                State().Gems = 500;
                Bank.Wallet = {};
                Bank.Tiers.clear();
                SetDay(next - before);
                MetaProgress::SyncLiveOps();
                Synchronise();
                const std::int32_t season = State().SeasonIndex;
                using Backend::CallReply;
                for (const CallReply& lostThenRefused :
                     {CallReply{}, CallReply{429, {}, "too many"}, CallReply{200, R"({"ok":false,"why":"funds"})", {}}})
                {
                    Bank.Scripted["pass_tier_buy"] = lostThenRefused;
                    MetaProgress::BuyPassTier({});
                    Frames(20);
                }
                Bank.Scripted.clear();
                if (hasArrived)
                {
                    Bank.Tiers[season] = 1;
                    Bank.Wallet.Gems -= SeasonPremium::TierBuyGems;
                }
                SetDay(next - before + away);
                for (int visit = 0; visit < 2; ++visit)
                {
                    MetaProgress::SyncLiveOps();
                    Frames(30);
                }
                EXPECT_EQ(Bank.Tiers[season], hasArrived) << "asked, not bought";
                EXPECT_EQ(State().Gems, hasArrived ? 350 : 500);
                const bool isOver = away >= before;
                EXPECT_EQ(State().SeasonIndex, season + isOver);
                EXPECT_EQ(isOver ? State().PassRecapTier : SeasonPass::Tier(State(), {}), hasArrived);
                EXPECT_EQ(Lists::Contains(State().Badges, ProfileBadges::SeasonPassBadge(season)),
                          isOver && hasArrived);
            }
}

TEST_F(WalletTest, AnOlderAnswerKnowsNothingOfATierThatIsJustPaid)
{
    const auto line = std::make_shared<Tests::Line>(Bank, 1);
    const auto wallet = std::make_shared<Backend::NakamaWallet>(line);
    ServiceLocator::Register<Backend::IWalletService>(wallet);
    State().Gems = 500;
    SetDay(FirstDay + 24);
    MetaProgress::SyncLiveOps();
    wallet->Sync();
    Frames(30);
    State().TierAsked = true;
    MetaProgress::SyncLiveOps(); // asks how many there are
    MetaProgress::BuyPassTier({});
    ASSERT_TRUE(RunUntil([&] { return Bank.Tiers[State().SeasonIndex] == 1; }));
    line->Cut(); // and the game ends
    Restart(false);
    ServiceLocator::Register<Backend::IWalletService>(Wallet);
    MetaProgress::SyncLiveOps();
    Frames(30);
    EXPECT_EQ(State().TiersBought, 1);
}

TEST_F(WalletTest, TheDayIsTheBackendsWhereItIsKnown)
{
    const auto ops = std::make_shared<Tests::FakeOps>();
    ops->ClockOffMs = -DayMs;
    ServiceLocator::Register<Backend::IOpsService>(ops);
    SetDay(FirstDay + 5); // of a device that is a day ahead
    EXPECT_EQ(MetaProgress::Today(), FirstDay + 5);
    ops->Known.emplace();
    EXPECT_EQ(MetaProgress::Today(), FirstDay + 4);
    ops->Known.reset();
    SetDay(FirstDay + 3);
    EXPECT_EQ(MetaProgress::Today(), FirstDay + 4) << "nobody goes back to fetch a gift";
}
}
}

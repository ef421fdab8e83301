#include <algorithm>
#include <bit>

#include "Core/Meta/Season/SeasonPremium.h"
#include "Core/Meta/Season/SeasonRollover.h"
#include "Core/Meta/Shop/CosmeticColors.h"
#include "Core/Meta/Shop/Shop.h"
#include "Core/Meta/Story/ItemAlbum.h"
#include "Core/Meta/Story/PlayerMastery.h"
#include "Core/Meta/Wallet/WalletSync.h"
#include "Services/Backend/Bank.h"
#include "Services/Backend/Economy.h"
#include "Services/Backend/LocalWalletService.h"
#include "Services/Backend/NakamaWallet.h"
#include "Services/Cosmetics/CosmeticCatalog.h"

namespace Tornik::Services
{
using namespace Core::Meta;

namespace
{
// A player who does whatever comes to mind, and counts the money that the game says it pays.
class MoneyTest : public Tests::EconomyTest
{
protected:
    struct Money
    {
        std::int64_t Coins = 0;
        std::int64_t Gems = 0;

        bool operator==(const Money&) const = default;
    };
    static Money Shown() { return {State().Coins, State().Gems}; }

    void Begin(std::uint32_t seed)
    {
        _random = Core::DeterministicRandom(seed);
        _day = FirstDay;
        _races = 0;
        Told = Spent = {};
        _recap = {};
        SetDay(_day);
        ServiceLocator::Clear();
        SaveService::WipeLocal();
        SaveService::Load();
    }

    std::int32_t Chance(std::int32_t below) { return _random.NextInt(below); }

    // A season that has ended pays what it owed, also what comes late, and tells in its recap.
    void HearRecap()
    {
        const Recap now = {State().PassRecapSeason, {State().PassRecapCoins, State().PassRecapGems}};
        const Money known = now.Season == _recap.Season ? _recap.Paid : Money();
        Tell(now.Paid.Coins - known.Coins, now.Paid.Gems - known.Gems);
        _recap = now;
    }
    void ComeHome()
    {
        std::map<std::int32_t, std::int32_t> goals; // by season
        for (const LeftSeason& left : State().LeftSeasons)
            goals[left.Season] = left.GoalClaimed;
        goals[State().GoalSeason] = State().GoalClaimed;
        MetaProgress::SyncLiveOps();
        HearRecap();
        const std::int32_t before = goals[State().GoalSeason];
        Tell(125 * (std::popcount(static_cast<std::uint32_t>(State().GoalClaimed)) -
                    std::popcount(static_cast<std::uint32_t>(before))),
             0);
    }
    [[nodiscard]] static std::int32_t TiersBoughtIn(std::int32_t season)
    {
        const auto left = std::ranges::find(State().LeftSeasons, season, &LeftSeason::Season);
        return season == State().SeasonIndex       ? State().TiersBought
               : left == State().LeftSeasons.end() ? 0
                                                   : left->TiersBought;
    }

    void Race()
    {
        const std::int32_t kind = Chance(IsOnline ? 4 : 3);
        RaceSummary race{.Rank = Chance(4) + 1,
                         .Finished = Chance(5) > 0,
                         .PerfectLandings = Chance(9),
                         .AbilitiesUsed = Chance(4),
                         .FinishTicks = 4000 + Chance(900),
                         .Character = Chance(4)};
        if (kind == 1)
        {
            race.IsStory = true;
            race.WorldIndex = Chance(5);
            race.LevelIndex = Chance(10) + 1;
            race.PreviousStars = State().StarsAt(race.WorldIndex, race.LevelIndex);
            race.Stars = std::max(race.PreviousStars, race.Finished ? std::max(1, 4 - race.Rank) : 0);
            State().SetStars(race.WorldIndex, race.LevelIndex, race.Stars);
        }
        else if (kind == 2)
            race.IsCup = true;
        else if (kind == 3)
        {
            race.IsRated = true;
            race.HumanRank = race.Rank;
            race.Humans = 4;
            race.RatingDelta = 20 - 10 * race.Rank;
            race.Rid = "race" + std::to_string(++_races);
        }
        PlayerMastery::Record(State(), MoveKind::Slam); // a newcomer's goal is to do so three times
        const RaceGains gains = MetaProgress::OnRaceFinished(race, 5);
        HearRecap();
        Told.Coins += gains.Coins();
        Told.Gems += gains.Progress.StarGems;
        if (race.IsRated)
            for (const PendingLeague& payout : State().PendingLeagues)
                if (payout.Rid == race.Rid)
                    Booked[race.Rid] = {payout.Coins, payout.Gems};
        if (race.IsStory)
            MetaProgress::TryAwardTrophy(race.WorldIndex);
    }

    void Claim()
    {
        switch (Chance(7))
        {
        case 0:
            if (const auto gift = MetaProgress::TryClaimLogin())
                Tell(gift->Coins, gift->Gems);
            break;
        case 1:
            if (const auto tier = MetaProgress::TryClaimSeasonTier(Chance(31)))
                Tell(tier->Coins, tier->Gems);
            break;
        case 2:
        {
            const MetaProgress::PassClaim all = MetaProgress::ClaimAllSeason();
            Tell(all.Coins, all.Gems);
            break;
        }
        case 3:
            State().RacesPlayed += 1;
            Tell(MetaProgress::GrantFirstSteps(), 0);
            break;
        case 4:
            Tell(MetaProgress::GrantCampStep(static_cast<CampStep>(Chance(11))), 0);
            break;
        case 5:
            for (const Core::ItemKind item : ItemAlbum::Items())
            {
                ItemAlbum::RecordRaceUse(State(), item);
                Tell(MetaProgress::TryWorldItemReward(item) ? ItemAlbum::WorldItemCoins : 0, 0);
            }
            Tell(MetaProgress::TryAlbumReward() ? ItemAlbum::RewardCoins : 0, 0);
            break;
        default:
            ComeHome();
        }
    }

    void Buy(Backend::IWalletService& wallet)
    {
        const CosmeticCatalog& catalog = CosmeticCatalog::OfTheGame();
        const CosmeticDefinition& row = catalog.Items()[static_cast<std::size_t>(Chance(60))];
        switch (Chance(8))
        {
        case 0:
            return wallet.BuyCharacter(4 + Chance(6), Counting({7500}));
        case 1:
            return MetaProgress::BuyPassTier(Counting({0, 150}));
        case 2:
            return wallet.BuySet(
                MetaProgress::Week(),
                Counting({0, Shop::SetPrice(Shop::SetFor(MetaProgress::Week()), catalog.Rules(), State()).Gems}));
        case 3:
            for (const std::string& item : State().Owned)
                if (const auto tints = CosmeticColors::For(item); !tints.empty())
                    return wallet.BuyColor(catalog.Get(item)->Item(), tints[static_cast<std::size_t>(Chance(3))],
                                           Counting({CosmeticColors::PriceFor(catalog.Get(item)->Rarity)}));
            [[fallthrough]];
        case 4:
            if (Shop::ForSale(row.Item()))
                return wallet.BuyItem(row.Item(), true, Counting({0, Shop::GemPrice(row.Item())}));
            break;
        default:
            if (row.Coins > 0)
                wallet.BuyItem(row.Item(), false, Counting({row.Coins}));
        }
    }

    void ChangeClock()
    {
        _day += Chance(8) == 0 ? 20 + Chance(20) : Chance(4) - 1;
        SetDay(_day, Chance(86'400'000));
    }

    bool IsOnline = false;
    Money Told;                          // as paid
    Money Spent;                         // as bought
    std::map<std::string, Money> Booked; // rated races

private:
    struct Recap
    {
        std::int32_t Season = -1;
        Money Paid;
    };
    void Tell(std::int64_t coins, std::int64_t gems)
    {
        Told.Coins += coins;
        Told.Gems += gems;
    }
    Backend::IWalletService::Bought Counting(Money price)
    {
        return [this, price](Backend::BuyResult result)
        {
            if (result != Backend::BuyResult::Ok)
                return;
            Spent.Coins += price.Coins;
            Spent.Gems += price.Gems;
        };
    }

    Core::DeterministicRandom _random{1};
    Recap _recap; // as heard last
    std::int32_t _day = 0;
    std::int32_t _races = 0;
};

TEST_F(MoneyTest, NoCoinAppearsOrVanishesOffline)
{
    for (std::uint32_t seed = 1; seed <= 10'000; ++seed)
    {
        Begin(seed);
        auto wallet = std::make_shared<Backend::LocalWalletService>();
        ServiceLocator::Register<Backend::IWalletService>(wallet);
        auto together = std::make_unique<SaveTogether>(); // the disk is tested elsewhere
        const std::int32_t steps = 10 + Chance(50);
        for (std::int32_t step = 0; step < steps; ++step)
        {
            const std::int32_t choice = Chance(20);
            if (choice < 11)
                Race();
            else if (choice < 15)
                Claim();
            else if (choice < 17)
                Buy(*wallet);
            else if (choice < 19)
                ChangeClock();
            else if (Chance(6) == 0)
            {
                together.reset();
                Restart();
                together = std::make_unique<SaveTogether>();
            }
            ASSERT_EQ(Shown().Coins, Told.Coins - Spent.Coins) << "seed " << seed << " step " << step << "." << choice;
            ASSERT_EQ(Shown().Gems, Told.Gems - Spent.Gems) << "seed " << seed << " step " << step << "." << choice;
        }
    }
}

// Every third answer is late or lost, or the call arrives twice; the clock moves, the game ends in the middle.
TEST_F(MoneyTest, TheBalancesAgreeInTheEndWhateverHappensToTheAnswers)
{
    IsOnline = true;
    for (std::uint32_t seed = 1; seed <= 300; ++seed)
    {
        SCOPED_TRACE(seed);
        Begin(seed);
        Tests::Bank bank;
        bank.FaultPercent = 35;
        std::shared_ptr<Tests::Line> line;
        std::shared_ptr<Backend::NakamaWallet> wallet;
        const auto start = [&]
        {
            line = std::make_shared<Tests::Line>(bank, static_cast<std::uint32_t>(Chance(1 << 30)));
            wallet = std::make_shared<Backend::NakamaWallet>(line);
            ServiceLocator::Register<Backend::IWalletService>(wallet);
            wallet->Sync();
        };
        start();
        auto together = std::make_unique<SaveTogether>();
        Booked.clear();
        const std::int32_t steps = 10 + Chance(30);
        for (std::int32_t step = 0; step < steps; ++step)
        {
            const std::int32_t choice = Chance(20);
            if (choice < 9)
                Race();
            else if (choice < 13)
                Claim();
            else if (choice < 16)
                Buy(*wallet);
            else if (choice < 17)
                ChangeClock();
            else if (choice == 19 && Chance(3) == 0)
            {
                line->Cut();
                together.reset();
                Restart();
                together = std::make_unique<SaveTogether>();
                start();
            }
            for (const auto& [race, money] : std::exchange(Booked, {}))
                bank.Races[race] = {money.Coins, money.Gems};
            Frames(Chance(2) == 0 ? 0 : Chance(400));
            HearRecap();
            ASSERT_LE(Shown().Coins, Told.Coins - Spent.Coins) << "more than was won, step " << step << "." << choice;
            ASSERT_LE(Shown().Gems, Told.Gems - Spent.Gems) << "more than was won, step " << step << "." << choice;
        }
        bank.FaultPercent = 0;
        for (int round = 0; round < 100; ++round)
        {
            Frames(60);
            if (round % 10 == 9)
                wallet->Sync();
            if (round % 10 == 4)
                ComeHome();
            HearRecap();
        }
        for (const auto& [season, tiers] : bank.Tiers)
            EXPECT_EQ(TiersBoughtIn(season), tiers) << "paid for in season " << season;
        EXPECT_TRUE(State().PendingClaims.empty());
        EXPECT_TRUE(State().PendingLeagues.empty());
        EXPECT_EQ(Shown(), (Money{bank.Wallet.Coins, bank.Wallet.Gems}));
        EXPECT_EQ(bank.Wallet.Coins, Told.Coins - bank.Spent);
        EXPECT_EQ(bank.Wallet.Gems, Told.Gems - bank.SpentGems);
        if (HasFailure())
            return;
        line->Cut();
    }
}
}
}

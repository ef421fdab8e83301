/*
 * Tries the wallet from end to end and compares the save's own sums with those of the server. Pay
 * leads through it: it syncs, earns exactly the price of the cheapest item, buys that item twice
 * and then books a made-up race. What the service changes shows up in the shared save state, so
 * each stage notes the server's coins first, asks for a sync and polls until no claim is pending.
 * A stage that gets no answer in time becomes a fault, and most later stages depend on the ones
 * before.
 */
#include "Trials/Tours/WalletTour.h"

#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Base/Format.h"
#include "Core/Meta/Profile/RaceSummary.h"
#include "Core/Meta/Shop/Shop.h"
#include "Core/Meta/Wallet/WalletSync.h"
#include "Engine/Clock.h"
#include "Services/Backend/IWalletService.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "Services/Net/NetLog.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "Track/Story/StoryCatalog.h"
#include "Trials/Tours/After.h"
#include "Trials/Tours/TourEnd.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI::WalletTour
{
using namespace Services;
using Backend::BuyResult;
using Core::Meta::CosmeticItem;

namespace
{
constexpr double WaitSeconds = 30; // for each step
constexpr std::int64_t PollMs = 250;

// Read only, for comparing. Earn goes to SaveService itself where it has to change something.
const Core::Meta::MetaState& State()
{
    return SaveService::State();
}

class Tour
{
public:
    Tour(MenuContext& menu, Backend::IWalletService& wallet) : _menu(menu), _wallet(wallet) {}

    // Static, with the pointer by value: the coroutine's frame owns the tour, so it outlives Run
    // and all the waits.
    static Task<TourEnd::Faults> Walk(std::shared_ptr<Tour> tour)
    {
        co_await tour->Pay();
        co_return tour->_faults;
    }

private:
    Task<> Pay()
    {
        _wallet.Sync();
        // Nothing can be compared before the server's sums are known, so without a sync the tour
        // ends here.
        const bool isSynced = co_await Until([] { return Core::Meta::WalletSync::Synced(State()); });
        if (!isSynced)
        {
            Fail("esitlenmedi");
            co_return;
        }
        Tell(Format("esitlendi {0} coin {1} esya", State().ServerCoins, State().ServerItems.size()));
        const std::optional<CosmeticItem> item = Cheapest();
        // A player who owns everything is no fault, but the tour ends here, without the race.
        if (!item)
        {
            Tell("alinacak esya kalmadi");
            co_return;
        }
        // Exactly the price is earned, so the purchase doesn't depend on what the player had
        // before.
        const bool hasEarned = co_await Earn(item->Coins);
        if (!hasEarned)
            co_return;
        co_await BuyTwice(*item);
        co_await Race();
    }

    // Books coins as the game does, on the player's sum and as a claim for the server, then waits
    // until the claim has gone. False only means that it didn't go.
    Task<bool> Earn(std::int32_t coins)
    {
        // Taken before the sync, since only the difference counts: from 1000 to 1300 is 300 paid.
        const std::int64_t before = State().ServerCoins;
        SaveService::State().Coins += coins;
        Core::Meta::WalletSync::Earn(SaveService::State(), "camp", coins, 0, {}, {});
        _wallet.Sync();
        const bool hasGone = co_await Until([] { return State().PendingClaims.empty(); });
        if (!hasGone)
        {
            Fail("kazanc gitmedi");
            co_return false;
        }
        const std::int64_t paid = State().ServerCoins - before;
        Tell(Format("kazanc gitti +{0} coin", paid));
        // A wrong sum is a fault, yet the purchase is still tried.
        if (paid != coins)
            Fail(Format("{0} coin yerine {1}", coins, paid));
        co_return true;
    }

    // The second purchase is the real question: it must come back as Owned and not go through
    // again. The item is a copy, so it stays valid over the waits.
    Task<> BuyTwice(CosmeticItem item)
    {
        const BuyResult first = co_await Buy(item);
        const BuyResult second = co_await Buy(item);
        const bool isOwned = Core::Meta::Shop::Owns(State(), item);
        Tell(Format("alim {0} {1} sonra {2} · {3} coin, sahip {4}, ekran {5}", item.Id, NameOf(first), NameOf(second),
                    State().ServerCoins, isOwned ? "True" : "False", State().Coins));
        if (first != BuyResult::Ok || second != BuyResult::Owned || !isOwned)
            Fail(Format("alim {0} {1} sonra {2}", item.Id, NameOf(first), NameOf(second)));
    }

    // OnRaceFinished foretells the reward at once; after the sync the server must have paid the
    // same sum.
    Task<> Race()
    {
        const std::int64_t before = State().ServerCoins;
        const auto worlds = static_cast<std::int32_t>(Track::StoryCatalog::OfTheGame().Worlds().size());
        Core::Meta::RaceSummary race;
        race.Rank = 2;
        race.Finished = true;
        race.PerfectLandings = 3;
        race.WorldIndex = -1;
        const std::int64_t foretold = MetaProgress::OnRaceFinished(race, worlds).Reward.Total();
        _wallet.Sync();
        const bool hasGone = co_await Until([] { return State().PendingClaims.empty(); });
        if (!hasGone)
        {
            Fail("anahtarli kazanc gitmedi");
            co_return;
        }
        const std::int64_t paid = State().ServerCoins - before;
        Tell(Format("anahtarli pratik tahmin {0} sunucu +{1}", foretold, paid));
        if (paid != foretold)
            Fail(Format("tahmin {0} sunucu +{1}", foretold, paid));
    }

    // ---- How

    Task<bool> Until(std::function<bool()> isTrue)
    {
        // Counted in real time from the current frame.
        const double end = Clock::Frame().Real + WaitSeconds;
        while (!isTrue() && Clock::Frame().Real < end)
            co_await After(*_menu.Root, PollMs);
        // Asks once more, so what came true during the last wait still counts.
        co_return isTrue();
    }

    // Without an answer nobody has answered.
    Task<BuyResult> Buy(CosmeticItem item)
    {
        // Shared with the callback, because an answer may come after the 30 seconds, when this
        // coroutine and its locals are gone.
        const auto answer = std::make_shared<std::optional<BuyResult>>();
        _wallet.BuyItem(item, false, [answer](BuyResult result) { *answer = result; });
        const std::function<bool()> isAnswered = [answer] { return answer->has_value(); };
        co_await Until(isAnswered);
        // No answer counts as Offline, which BuyTwice then reports as a fault.
        co_return answer->value_or(BuyResult::Offline);
    }

    // Looks only at items that cost at least 1 coin, are for sale and aren't owned. Of prices 300,
    // 200 and 200 the first 200 wins, as only a lower price replaces it.
    static std::optional<CosmeticItem> Cheapest()
    {
        std::optional<CosmeticItem> cheapest;
        for (const CosmeticItem& item : CosmeticCatalog::OfTheShop().Rules())
            if (item.Coins >= 1 && Core::Meta::Shop::ForSale(item) && !Core::Meta::Shop::Owns(State(), item) &&
                (!cheapest || item.Coins < cheapest->Coins))
                cheapest = item;
        return cheapest;
    }

    static void Tell(const std::string& line) { Net::NetLog::Write("cuzdan: " + line); }
    // Goes into the log like any other line and also into the list that Walk returns.
    void Fail(const std::string& line)
    {
        Tell(line);
        _faults.push_back("cuzdan: " + line);
    }

    MenuContext& _menu;
    Backend::IWalletService& _wallet;
    TourEnd::Faults _faults;
};
}

void Run(MenuContext& menu)
{
    // Without a wallet service nothing starts and nothing is reported.
    if (auto* const wallet = ServiceLocator::TryGet<Backend::IWalletService>())
        TourEnd::Of(Tour::Walk(std::make_shared<Tour>(menu, *wallet)));
}
}

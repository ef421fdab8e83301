#pragma once

#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "Base/Task.h"
#include "Core/Meta/Cups/LeagueReply.h"
#include "Core/Meta/Wallet/WalletState.h"
#include "Services/Ads/IAdsBackend.h"
#include "Services/Answer.h"
#include "Services/Backend/IWalletService.h"
#include "Services/Backend/PlatformSession.h"
#include "Services/GameLog.h"

namespace Tornik::Services::Backend
{
// The wallet of a player with an account: the backend has the last word on money, ownership and prizes, the device
// shows at once what it expects. Whatever is asked of the backend is a job, one at a time in the order of asking. What
// wasn't answered is asked again by the next one, so a lost answer costs nothing. Lives in a shared pointer.
class NakamaWallet final : public IWalletService, public IAdsBackend, public std::enable_shared_from_this<NakamaWallet>
{
public:
    explicit NakamaWallet(std::shared_ptr<PlatformSession> session);

    void Sync() override; // after the race, if there is one
    void BuyItem(Core::Meta::CosmeticItem item, bool gems, Bought done) override;
    void BuySet(std::int32_t week, Bought done) override;
    void BuyColor(Core::Meta::CosmeticItem item, std::int32_t tint, Bought done) override;
    void BuyCharacter(std::int32_t character, Bought done) override;
    void BuyCrown(std::string id, Bought done) override;
    void BuyPassTier(std::int32_t season, std::int32_t tier,
                     std::function<void(BuyResult, std::int32_t bought)> done) override;
    void PassTiersBought(std::int32_t season, std::function<void(std::int32_t bought)> done) override;
    void ShopToday(std::function<void(std::optional<Core::Meta::ShopView>)> done) override;
    void CrownShop(std::function<void(std::optional<Core::Meta::CrownShopView>)> done) override;
    void OpenWheel(Core::Meta::PendingWheel wheel,
                   std::function<void(WheelOpenStatus, std::optional<Core::Meta::WheelOpenReply>)> done) override;
    Event<>& Changed() override { return _changed; }

    void AdGet(std::function<void(std::optional<Core::Meta::AdView>)> done) override;
    void AdOffer(Core::Meta::AdKind kind, std::string reference,
                 std::function<void(std::optional<Core::Meta::AdOfferReply>)> done) override;
    void AdStatus(std::string ticket, std::function<void(std::optional<Core::Meta::AdStatusReply>)> done) override;
    void AdTest(std::string ticket, std::function<void(std::optional<Core::Meta::AdStatusReply>)> done) override;

private:
    struct Purchase
    {
        BuyResult Result = BuyResult::Offline;
        std::int32_t Bought = -1; // pass tiers
    };
    struct Opening
    {
        WheelOpenStatus Status = WheelOpenStatus::Offline;
        std::optional<Core::Meta::WheelOpenReply> Reply;
    };

    // Runs the job in its turn and answers with what came of it, or with nothing's own value when it failed.
    template <typename Result>
    Task<> Run(std::string name, std::function<Task<Result>()> job, std::function<void(Result)> done)
    {
        const auto self = shared_from_this();
        Result result{};
        {
            const auto turn = co_await _jobs.Enter();
            try
            {
                const Task<Result> running = job();
                result = co_await running;
            }
            catch (const std::exception& error)
            {
                GameLog::Warn(name + " olmadi: " + error.what());
            }
        }
        Answer(done, std::move(result));
    }
    // Of an answer that never comes nothing is left but the status 0.
    Task<CallReply> Call(std::string id, std::string payload);

    // ---- Keeping in step: NakamaWallet.cpp. All but the first three run inside jobs.
    Task<> SyncSoon();
    Task<> SyncNow();
    Task<> KeepAsking();
    Task<bool> SyncOnce(bool retried); // true when no claim is left to send
    Task<bool> Fetch();
    Task<bool> Adopt();
    Task<bool> SendClaims(bool retried);
    void ApplyLeague(const Core::Meta::LeagueReply& reply);
    void Mirror(const Core::Meta::WalletState& server);
    void Apply(const Core::Meta::WalletState& server, const std::set<std::string>& resolved = {},
               const std::map<std::string, std::string>& held = {});
    static bool NotAdopted(const CallReply& reply); // and from then on the save knows

    // ---- Buying, shops and wheels: NakamaWallet.Shop.cpp
    void Buy(std::string id, std::string payload, std::function<void(Purchase)> done);
    void Buy(std::string id, std::string payload, Bought done);
    Task<Purchase> BuyJob(std::string id, std::string payload);
    Task<CallReply> AskShop(std::string id);
    Task<std::optional<Core::Meta::ShopView>> ShopJob();
    Task<std::optional<Core::Meta::CrownShopView>> CrownShopJob();
    Task<Opening> OpenJob(Core::Meta::PendingWheel wheel);
    void ForgetWheel(const std::string& id);

    // ---- Ads: NakamaWallet.Ads.cpp
    template <typename Reply>
    using Parser = std::function<std::optional<Reply>(const std::string&)>;
    template <typename Reply>
    void AskAds(std::string id, std::string payload, Parser<Reply> parse,
                std::function<void(std::optional<Reply>)> done);
    template <typename Reply>
    Task<std::optional<Reply>> AdJob(std::string id, std::string payload, Parser<Reply> parse);

    std::shared_ptr<PlatformSession> _session;
    TaskGate _jobs;
    bool _isSyncDue = false;
    bool _isAsking = false;                    // again and again
    bool _isBehind = false;                    // the last time that it asked, not all was answered
    std::optional<Core::Meta::AdView> _adView; // the last that came as an answer of its own
    Event<> _changed;
    std::vector<Subscription> _subscriptions;
};
}

#include "Services/Backend/NakamaWallet.h"

#include "Base/Format.h"
#include "Core/Meta/Save/JsonBody.h"
#include "Core/Meta/Save/MiniJson.h"
#include "Core/Meta/Shop/RewardWheel.h"
#include "Core/Meta/Wallet/WalletCodec.h"
#include "Core/Meta/Wallet/WalletSync.h"
#include "Services/SaveService.h"

namespace Tornik::Services::Backend
{
using namespace Core::Meta;
using MiniJson::Body;

namespace
{
BuyResult ResultOf(const BuyReply& reply)
{
    static const std::map<std::string, BuyResult, std::less<>> reasons = {
        {"funds", BuyResult::Funds}, {"owned", BuyResult::Owned},  {"not_today", BuyResult::Stale},
        {"week", BuyResult::Stale},  {"season", BuyResult::Stale}, {"not_yet", BuyResult::Stale},
        {"stale", BuyResult::Stale}};
    if (reply.Ok)
        return BuyResult::Ok;
    const auto reason = reasons.find(reply.Why);
    return reason == reasons.end() ? BuyResult::Refused : reason->second;
}
}

void NakamaWallet::BuyItem(CosmeticItem item, bool gems, Bought done)
{
    Buy("shop_buy", Body().Add("item", item.Id).AddIfAny("pay", gems ? "gems" : ""), std::move(done));
}
void NakamaWallet::BuySet(std::int32_t week, Bought done)
{
    Buy("shop_buy_set", Body().Add("week", week), std::move(done));
}
void NakamaWallet::BuyColor(CosmeticItem item, std::int32_t tint, Bought done)
{
    Buy("color_buy", Body().Add("item", item.Id).Add("tint", tint), std::move(done));
}
void NakamaWallet::BuyCharacter(std::int32_t character, Bought done)
{
    Buy("char_buy", Body().Add("character", character), std::move(done));
}
void NakamaWallet::BuyCrown(std::string id, Bought done)
{
    Buy("crown_buy", Body().Add("item", id), std::move(done));
}
void NakamaWallet::BuyPassTier(std::int32_t season, std::int32_t tier,
                               std::function<void(BuyResult, std::int32_t)> done)
{
    Buy("pass_tier_buy", Body().Add("season", season).Add("n", tier),
        std::function<void(Purchase)>([done = std::move(done)](const Purchase& purchase)
                                      { Answer(done, purchase.Result, purchase.Bought); }));
}

// The backend sells the tier that follows those it counts, and tells how many there are. No tier is the 0th, so this
// can't buy.
void NakamaWallet::PassTiersBought(std::int32_t season, std::function<void(std::int32_t)> done)
{
    BuyPassTier(season, 0, [done = std::move(done)](BuyResult, std::int32_t bought) { done(bought); });
}

void NakamaWallet::Buy(std::string id, std::string payload, Bought done)
{
    Buy(std::move(id), std::move(payload),
        std::function<void(Purchase)>([done = std::move(done)](const Purchase& purchase)
                                      { Answer(done, purchase.Result); }));
}
void NakamaWallet::Buy(std::string id, std::string payload, std::function<void(Purchase)> done)
{
    Run<Purchase>(
        "Wallet: " + id, [this, id, payload] { return BuyJob(id, payload); }, std::move(done))
        .Forget();
}

Task<NakamaWallet::Purchase> NakamaWallet::BuyJob(std::string id, std::string payload)
{
    for (bool retried = false;; retried = true)
    {
        const bool isSynced = co_await SyncOnce(retried);
        if (!isSynced || !WalletSync::Synced(SaveService::State()))
            co_return Purchase{};
        const CallReply reply = co_await Call(id, payload);
        if (reply.Ok())
        {
            const BuyReply bought = WalletCodec::ParseBuyReply(reply.Payload);
            if (bought.State)
                Apply(*bought.State);
            co_return Purchase{ResultOf(bought), MiniJson::Int(MiniJson::ParseObject(reply.Payload), "bought", -1)};
        }
        constexpr int brokenOnTheWay = 500; // and above
        if (reply.Status == 0 || reply.Status >= brokenOnTheWay)
            SyncSoon().Forget(); // it may have been paid for
        if (reply.Status == 0)
            co_return Purchase{};
        if (retried || !NotAdopted(reply))
            co_return Purchase{BuyResult::Refused, -1};
    }
}

void NakamaWallet::ShopToday(std::function<void(std::optional<ShopView>)> done)
{
    Run<std::optional<ShopView>>(
        "Wallet: shop_get", [this] { return ShopJob(); }, std::move(done))
        .Forget();
}
void NakamaWallet::CrownShop(std::function<void(std::optional<CrownShopView>)> done)
{
    Run<std::optional<CrownShopView>>(
        "Wallet: crown_shop", [this] { return CrownShopJob(); }, std::move(done))
        .Forget();
}

Task<CallReply> NakamaWallet::AskShop(std::string id)
{
    if (!WalletSync::Synced(SaveService::State()))
    {
        const bool isSynced = co_await SyncOnce(false);
        if (!isSynced)
            co_return CallReply{};
    }
    CallReply reply = co_await Call(id, "{}");
    if (reply.Status == 0)
        SyncSoon().Forget(); // and on, until the line is back: then whoever listens asks again
    else if (!reply.Ok())
        GameLog::Warn(Format("Wallet: {0} {1}: {2}", id, reply.Status, reply.Error));
    co_return reply;
}

Task<std::optional<ShopView>> NakamaWallet::ShopJob()
{
    const CallReply reply = co_await AskShop("shop_get");
    const auto view = reply.Ok() ? ShopView::Parse(reply.Payload) : std::nullopt;
    if (view && view->State)
        Apply(*view->State);
    if (view)
    {
        ShopView::Mirror(SaveService::State(), *view);
        SaveService::MarkDirty();
    }
    co_return view;
}

Task<std::optional<CrownShopView>> NakamaWallet::CrownShopJob()
{
    const CallReply reply = co_await AskShop("crown_shop");
    const auto view = reply.Ok() ? Core::Meta::CrownShop::Parse(reply.Payload) : std::nullopt;
    if (view && view->State)
        Apply(*view->State);
    co_return view;
}

void NakamaWallet::OpenWheel(PendingWheel wheel,
                             std::function<void(WheelOpenStatus, std::optional<WheelOpenReply>)> done)
{
    Run<Opening>(
        "Wallet: wheel_open", [this, wheel = std::move(wheel)] { return OpenJob(wheel); },
        [done = std::move(done)](Opening opening) { Answer(done, opening.Status, std::move(opening.Reply)); })
        .Forget();
}

Task<NakamaWallet::Opening> NakamaWallet::OpenJob(PendingWheel wheel)
{
    if (wheel.Id.empty())
        co_return Opening{WheelOpenStatus::Refused, {}};
    RewardWheel::BeginOpen(SaveService::State(), wheel);
    SaveService::Save();
    for (bool retried = false;; retried = true)
    {
        if (!WalletSync::Synced(SaveService::State()))
        {
            const bool isSynced = co_await SyncOnce(retried);
            if (!isSynced)
                co_return Opening{};
        }
        const CallReply reply = co_await Call("wheel_open", Body().Add("id", wheel.Id));
        if (reply.Status == 0)
            co_return Opening{};
        if (reply.Ok())
        {
            auto opened = WheelCodec::ParseOpen(reply.Payload);
            if (!opened)
                co_return Opening{WheelOpenStatus::Refused, {}};
            RewardWheel::EndOpen(SaveService::State(), wheel.Id);
            if (opened->Pending)
                RewardWheel::Mirror(SaveService::State(), *opened->Pending, {});
            else
                std::erase_if(SaveService::State().Wheels,
                              [&](const PendingWheel& each) { return each.Id == wheel.Id; });
            GameLog::Info(Format("Wallet: cark {0} ({1}) → {2} {3} {4}{5}", wheel.Id, opened->Tier, opened->Reward.Kind,
                                 opened->Reward.Amount, opened->Reward.Item, opened->Replay ? " (yeniden)" : ""));
            if (opened->State)
                Apply(*opened->State);
            else
            {
                SaveService::Save();
                _changed();
            }
            co_return Opening{WheelOpenStatus::Ok, std::move(opened)};
        }
        if (!retried && NotAdopted(reply))
            continue;
        if (reply.Status == 404 && reply.Error.find("no such wheel") != std::string::npos)
        {
            ForgetWheel(wheel.Id);
            co_return Opening{WheelOpenStatus::Gone, {}};
        }
        GameLog::Warn(Format("Wallet: cark acilmadi ({0}): {1}", reply.Status, reply.Error));
        co_return Opening{WheelOpenStatus::Refused, {}};
    }
}

void NakamaWallet::ForgetWheel(const std::string& id)
{
    MetaState& state = SaveService::State();
    RewardWheel::EndOpen(state, id);
    std::erase_if(state.Wheels, [&](const PendingWheel& wheel) { return wheel.Id == id; });
    SaveService::Save();
    _changed();
    Sync();
}
}

#include "Services/Backend/LocalWalletService.h"

#include "Core/Meta/Season/SeasonPremium.h"
#include "Core/Meta/Shop/CharacterUnlocks.h"
#include "Core/Meta/Shop/CosmeticColors.h"
#include "Core/Meta/Shop/Shop.h"
#include "Core/Meta/Wallet/Wallet.h"
#include "Services/Answer.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"

namespace Tornik::Services::Backend
{
using namespace Core::Meta;

LocalWalletService::LocalWalletService() : _earned(MetaProgress::Earned().Subscribe([this] { Sync(); })) {}

void LocalWalletService::Sync()
{
    MetaState& state = SaveService::State();
    if (state.PendingClaims.empty())
        return;
    state.PendingClaims.clear();
    SaveService::MarkDirty();
}

// The rule takes the price out of the purse and gives what it buys, or refuses.
template <typename Rule>
BuyResult LocalWalletService::Buy(bool isOwned, Rule rule)
{
    if (isOwned)
        return BuyResult::Owned;
    MetaState& state = SaveService::State();
    Wallet purse(state.Coins, state.Gems);
    if (!rule(state, purse))
        return BuyResult::Funds;
    state.Coins = purse.Coins();
    state.Gems = purse.Gems();
    SaveService::Save();
    _changed();
    return BuyResult::Ok;
}

void LocalWalletService::BuyItem(CosmeticItem item, bool gems, Bought done)
{
    Answer(done, Buy(Shop::Owns(SaveService::State(), item),
                     [&](MetaState& state, Wallet& purse) { return Shop::TryBuy(state, purse, item, gems); }));
}
void LocalWalletService::BuyColor(CosmeticItem item, std::int32_t tint, Bought done)
{
    Answer(done, Buy(CosmeticColors::Owns(SaveService::State(), item.Id, tint), [&](MetaState& state, Wallet& purse)
                     { return CosmeticColors::TryBuy(state, purse, item, tint); }));
}
void LocalWalletService::BuyCharacter(std::int32_t character, Bought done)
{
    Answer(done, Buy(CharacterUnlocks::IsOwned(SaveService::State(), character), [&](MetaState& state, Wallet& purse)
                     { return CharacterUnlocks::TryBuy(state, purse, character); }));
}
void LocalWalletService::BuyPassTier(std::int32_t, std::int32_t, std::function<void(BuyResult, std::int32_t)> done)
{
    const SaveTogether together; // the gems and what they buy
    const BuyResult result =
        Buy(false, [](MetaState&, Wallet& purse) { return purse.TrySpendGems(SeasonPremium::TierBuyGems); });
    Answer(done, result, -1);
}

void LocalWalletService::PassTiersBought(std::int32_t, std::function<void(std::int32_t)> done)
{
    Answer(done, -1);
}
void LocalWalletService::BuySet(std::int32_t, Bought done)
{
    Answer(done, BuyResult::Offline);
}
void LocalWalletService::BuyCrown(std::string, Bought done)
{
    Answer(done, BuyResult::Offline);
}
void LocalWalletService::ShopToday(std::function<void(std::optional<ShopView>)> done)
{
    Answer(done, std::nullopt);
}
void LocalWalletService::CrownShop(std::function<void(std::optional<CrownShopView>)> done)
{
    Answer(done, std::nullopt);
}
void LocalWalletService::OpenWheel(PendingWheel,
                                   std::function<void(WheelOpenStatus, std::optional<WheelOpenReply>)> done)
{
    Answer(done, WheelOpenStatus::Offline, std::nullopt);
}
}

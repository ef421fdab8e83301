#pragma once

#include "Services/Backend/IWalletService.h"

namespace Tornik::Services::Backend
{
// Without a backend the save is the authority: what is earned is there already, and things are bought from its
// balances. What only a backend can sell or open isn't to be had.
class LocalWalletService : public IWalletService
{
public:
    LocalWalletService();

    void Sync() override;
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

private:
    template <typename Rule>
    BuyResult Buy(bool isOwned, Rule rule);

    Event<> _changed;
    Subscription _earned;
};
}

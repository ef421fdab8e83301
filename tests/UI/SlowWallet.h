#pragma once

#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Shop/CosmeticColors.h"
#include "Core/Meta/Shop/Cosmetics.h"
#include "Services/Backend/IWalletService.h"
#include "Services/SaveService.h"

namespace Tornik::Tests
{
// A backend that takes every order and answers when the test says so, as often as it says. What it sells is the
// player's from the first good answer on.
class SlowWallet final : public Services::Backend::IWalletService
{
    using Result = Services::Backend::BuyResult;

public:
    struct Order
    {
        std::string Thing;
        std::int32_t Price = 0;
        bool InGems = false;
        Bought Done;
        bool IsPaid = false;
    };
    std::vector<Order> Orders;
    int Syncs = 0;
    std::optional<Core::Meta::ShopView> Today;
    bool IsTodaySlow = false; // then the test answers
    std::function<void(std::optional<Core::Meta::ShopView>)> AskedForToday;
    std::optional<Core::Meta::CrownShopView> Shelf;

    void Answer(std::size_t order, Result result = Result::Ok)
    {
        Order& one = Orders.at(order);
        auto& state = Services::SaveService::State();
        if (result == Result::Ok && !std::exchange(one.IsPaid, true))
        {
            (one.InGems ? state.Gems : state.Coins) -= one.Price;
            if (one.Thing.starts_with("character "))
                state.UnlockedCharacters |= 1 << std::stoi(one.Thing.substr(10));
            else
                Core::Meta::Cosmetics::Grant(state, one.Thing);
            _changed();
        }
        const Bought done = one.Done; // which may bring another order
        done(result);
    }

    void Sync() override { ++Syncs; }
    void BuyItem(Core::Meta::CosmeticItem item, bool gems, Bought done) override
    {
        Orders.push_back({item.Id, gems ? item.Gems : item.Coins, gems, std::move(done)});
    }
    void BuySet(std::int32_t, Bought done) override { Orders.push_back({"set", 0, true, std::move(done)}); }
    void BuyColor(Core::Meta::CosmeticItem item, std::int32_t tint, Bought done) override
    {
        namespace Colors = Core::Meta::CosmeticColors;
        Orders.push_back({Colors::IdOf(item.Id, tint), Colors::PriceFor(item.Rarity), false, std::move(done)});
    }
    void BuyCharacter(std::int32_t character, Bought done) override
    {
        Orders.push_back({"character " + std::to_string(character), 7500, false, std::move(done)});
    }
    void BuyCrown(std::string id, Bought done) override
    {
        Orders.push_back({std::move(id), 0, false, std::move(done)});
    }
    void BuyPassTier(std::int32_t, std::int32_t, std::function<void(Result, std::int32_t)>) override {}
    void PassTiersBought(std::int32_t, std::function<void(std::int32_t)>) override {}
    void ShopToday(std::function<void(std::optional<Core::Meta::ShopView>)> done) override
    {
        if (IsTodaySlow)
            AskedForToday = std::move(done);
        else
            done(Today);
    }
    void CrownShop(std::function<void(std::optional<Core::Meta::CrownShopView>)> done) override { done(Shelf); }
    void OpenWheel(
        Core::Meta::PendingWheel,
        std::function<void(Services::Backend::WheelOpenStatus, std::optional<Core::Meta::WheelOpenReply>)>) override
    {
    }
    Event<>& Changed() override { return _changed; }

private:
    Event<> _changed;
};
}

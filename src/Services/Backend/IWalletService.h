#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "Base/Event.h"
#include "Core/Meta/Shop/CosmeticItem.h"
#include "Core/Meta/Shop/CrownShop.h"
#include "Core/Meta/Shop/PendingWheel.h"
#include "Core/Meta/Shop/ShopView.h"
#include "Core/Meta/Shop/WheelCodec.h"

namespace Tornik::Services::Backend
{
enum class BuyResult : std::uint8_t
{
    Ok = 0,      // bought; balances and what is owned are up to date
    Funds = 1,   // not enough of the currency
    Owned = 2,   // the player has it
    Offline = 3, // nobody answered, or it takes the backend
    Refused = 4,
    Stale = 5 // the offer is over or hasn't begun
};
[[nodiscard]] constexpr std::string_view NameOf(BuyResult result)
{
    constexpr std::array<std::string_view, 6> Names = {"Ok", "Funds", "Owned", "Offline", "Refused", "Stale"};
    return Names[static_cast<std::size_t>(result)];
}

enum class WheelOpenStatus : std::uint8_t
{
    Ok = 0,
    Offline = 1,
    Gone = 2, // the backend doesn't know the wheel any more
    Refused = 3
};

// Keeps the player's money in step with its authority, and buys with it: against the backend where there is one,
// against the save otherwise. Calls return at once. `done` may be empty; it is called once, on the main thread, perhaps
// before the call returns.
class IWalletService
{
public:
    using Bought = std::function<void(BuyResult)>;

    virtual ~IWalletService() = default;

    virtual void Sync() = 0;
    virtual void BuyItem(Core::Meta::CosmeticItem item, bool gems, Bought done) = 0;
    virtual void BuySet(std::int32_t week, Bought done) = 0;
    virtual void BuyColor(Core::Meta::CosmeticItem item, std::int32_t tint, Bought done) = 0;
    virtual void BuyCharacter(std::int32_t character, Bought done) = 0;
    virtual void BuyCrown(std::string id, Bought done) = 0;
    // `bought` is how many tiers the backend counts in the season; -1 when it didn't say.
    virtual void BuyPassTier(std::int32_t season, std::int32_t tier,
                             std::function<void(BuyResult, std::int32_t bought)> done) = 0;
    virtual void PassTiersBought(std::int32_t season, std::function<void(std::int32_t bought)> done) = 0;
    virtual void ShopToday(std::function<void(std::optional<Core::Meta::ShopView>)> done) = 0;
    virtual void CrownShop(std::function<void(std::optional<Core::Meta::CrownShopView>)> done) = 0;
    virtual void OpenWheel(Core::Meta::PendingWheel wheel,
                           std::function<void(WheelOpenStatus, std::optional<Core::Meta::WheelOpenReply>)> done) = 0;

    virtual Event<>& Changed() = 0; // balances, what is owned, or wheels
};
}

#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "Core/Meta/Shop/CollectionOrder.h"
#include "Core/Meta/Shop/CosmeticItem.h"

namespace Tornik::Core::Meta
{
struct MetaState;
struct ShopView;

// What lies on the shop's shelves, and how the player comes by each thing.
namespace ShopShelf
{
struct Price
{
    bool InGems = false;
    std::int32_t Amount = 0; // 0: it isn't sold

    bool operator==(const Price&) const = default;
};
[[nodiscard]] Price PriceOf(const CosmeticItem& item); // in gems only where coins don't buy it

// Past seasons' things are no longer shown, nor is what nobody can get any more. `calendar` is this season's item of
// the login calendar.
[[nodiscard]] bool IsListed(const MetaState& state, const CosmeticItem& item, std::string_view calendar);
[[nodiscard]] bool OnSale(const CosmeticItem& item, const ShopView& today);
// How it stands between a character and the thing.
[[nodiscard]] CollectionOrder::Group GroupOf(const MetaState& state, const CosmeticItem& item, std::int32_t character,
                                             const ShopView& today);

// Where things come from that aren't sold, in the order in which they are listed.
enum class Source : std::uint8_t
{
    Pass,
    Cup,
    Story,
    Calendar,
    Elite,
    Invite
};
[[nodiscard]] Source SourceOf(std::string_view id);

[[nodiscard]] bool IsNew(const MetaState& state, const CosmeticItem& item); // not looked at, and not owned
bool MarkSeen(MetaState& state, std::string_view id);                       // false when it was already
}
}

#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "Core/Meta/Shop/ShopView.h"

// Whether the shop has something that the player hasn't seen. Days are day numbers; -1 for never.
namespace Tornik::Core::Meta::ShopNews
{
[[nodiscard]] bool ShowcaseFresh(std::int32_t seenDay, std::int32_t today);
[[nodiscard]] bool SetFresh(std::int32_t seenDay, std::int32_t today);
[[nodiscard]] bool Badge(const MetaState& state, std::int32_t today, const ShopView& view, CosmeticCatalog catalog);
[[nodiscard]] bool AnyUnowned(const MetaState& state, std::span<const std::string> ids, CosmeticCatalog catalog);
}

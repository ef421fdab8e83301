#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "Core/Meta/Shop/CosmeticItem.h"
#include "Core/Race/Element.h"

namespace Tornik::Core::Meta
{
struct MetaState;

// What the player owns and what the characters wear. Whatever is owned and no currency is an id in one flat list:
// items, their tints, cup colours, rewards and markers. No id is empty.
namespace Cosmetics
{
constexpr std::int32_t SlotCount = 4; // worn on the body
constexpr std::int32_t CharacterCount = ElementNames.size();
constexpr std::int32_t TintCount = 11; // 0 is the item's own colour

[[nodiscard]] bool Owns(const MetaState& state, std::string_view id);
void Grant(MetaState& state, std::string_view id);

// Where the saved lists keep what a character wears in a slot; -1 where nothing is worn.
[[nodiscard]] std::int32_t Index(std::int32_t character, CosmeticSlot slot);
[[nodiscard]] std::string Equipped(const MetaState& state, std::int32_t character, CosmeticSlot slot);
[[nodiscard]] std::int32_t Tint(const MetaState& state, std::int32_t character, CosmeticSlot slot);
[[nodiscard]] std::int32_t Find(CosmeticCatalog catalog, std::string_view id); // -1 without it

// An empty id bares the slot. Another item than the one worn comes in its own colour.
bool Equip(MetaState& state, std::int32_t character, CosmeticSlot slot, std::string_view id, CosmeticCatalog catalog);
bool SetTint(MetaState& state, std::int32_t character, CosmeticSlot slot, std::int32_t tint);
}
}

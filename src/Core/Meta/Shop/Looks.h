#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Meta/Shop/Look.h"

namespace Tornik::Core
{
class DeterministicRandom;
}

namespace Tornik::Core::Meta
{
struct MetaState;

// Dresses characters in whole looks, always and only in what the player owns.
namespace Looks
{
constexpr std::int32_t NoneChance = 5;  // one random slot in so many stays empty
constexpr std::int32_t PaintChance = 5; // of so many items …
constexpr std::int32_t PaintedOf = 2;   // … these may be painted

// What a character wears, rides or flies with; empty where nothing is worn.
[[nodiscard]] std::string Chosen(const MetaState& state, std::int32_t character, CosmeticSlot slot);
// An empty id bares a slot of the body. False, and nothing changes, for what the player lacks or belongs elsewhere.
bool Choose(MetaState& state, std::int32_t character, CosmeticSlot slot, std::string_view id, CosmeticCatalog catalog);

[[nodiscard]] bool CanCustomize(const MetaState& state, std::int32_t character);
[[nodiscard]] Look Of(const MetaState& state, std::int32_t character);
void Apply(MetaState& state, std::int32_t character, const Look& look, CosmeticCatalog catalog);
// Bit n of the mask is character n. Returns how many were dressed.
std::int32_t CopyTo(MetaState& state, std::int32_t from, std::int32_t targetMask, CosmeticCatalog catalog);
// Returns the look before. The same seed draws the same look: the order of the draws must stay.
Look Randomize(MetaState& state, std::int32_t character, CosmeticCatalog catalog, DeterministicRandom& random);

[[nodiscard]] std::vector<std::string> Owned(const MetaState& state, CosmeticCatalog catalog, CosmeticSlot slot);
[[nodiscard]] std::int32_t OwnedTint(const MetaState& state, std::string_view id, DeterministicRandom& random);

[[nodiscard]] bool IsNew(const MetaState& state, std::string_view id); // owned and not yet looked at
bool MarkSeen(MetaState& state, std::string_view id);

void MigrateV8(MetaState& state); // before, all characters shared one vehicle
}
}

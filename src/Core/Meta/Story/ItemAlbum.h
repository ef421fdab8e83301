#pragma once

#include <array>
#include <cstdint>

#include "Core/Items/ItemKind.h"

namespace Tornik::Core::Meta
{
struct MetaState;
class Wallet;

// The items that the player has met, used in races and dodged, and what that pays.
namespace ItemAlbum
{
constexpr std::int32_t SeedRaces = 7;     // by then a player has met them all
constexpr std::int32_t RewardCoins = 300; // once every item that boxes give was used in a race
constexpr std::int32_t WorldItemCoins = 50;
constexpr std::int32_t MasteryUses = 3;
inline constexpr std::array WorldItems = {ItemKind::Sled, ItemKind::Snowman, ItemKind::BeachBall, ItemKind::AshCloud,
                                          ItemKind::Seagull}; // by world
inline constexpr std::int32_t ItemCount = 24;

[[nodiscard]] std::array<ItemKind, ItemCount> Items(); // in the album's order

[[nodiscard]] bool Seen(const MetaState& state, ItemKind item);
[[nodiscard]] std::int32_t SeenCount(const MetaState& state);
[[nodiscard]] std::int32_t RaceUses(const MetaState& state, ItemKind item);
[[nodiscard]] bool Mastered(const MetaState& state, ItemKind item);
[[nodiscard]] bool Dodged(const MetaState& state, ItemKind item);
[[nodiscard]] std::int32_t UsedPoolCount(const MetaState& state);
[[nodiscard]] bool Complete(const MetaState& state);

bool RecordRaceUse(MetaState& state, ItemKind item); // true for the first
void RecordDodge(MetaState& state, ItemKind item);
bool TryReward(MetaState& state, Wallet& wallet);
bool TryWorldReward(MetaState& state, ItemKind item, Wallet& wallet); // once for each world's own item

void MigrateV14(MetaState& state);
}
}

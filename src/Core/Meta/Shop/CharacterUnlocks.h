#pragma once

#include <cstdint>
#include <functional>

#include "Core/Meta/Shop/Cosmetics.h"

namespace Tornik::Core::Meta
{
struct MetaState;
class Wallet;

// Ten characters: four free, four that a finished world brings, two that only coins bring. Coins also buy the four
// early.
namespace CharacterUnlocks
{
constexpr std::int32_t FreeCount = 4;
constexpr std::int32_t WorldUnlockCount = 4;
constexpr std::int32_t Price = 7500; // coins
constexpr std::int32_t CoinOnly = -2;
constexpr std::int32_t CoinMask = (1 << Cosmetics::CharacterCount) - (1 << FreeCount); // what coins can buy

// Opens every character for play, though not as owned, while it answers true. Set by the live configuration.
inline std::function<bool()> TestOpen;

[[nodiscard]] bool IsOwned(const MetaState& state, std::int32_t character);
[[nodiscard]] bool IsUnlocked(const MetaState& state, std::int32_t character);
[[nodiscard]] std::int32_t RequiredWorld(std::int32_t character); // -1 for the free ones, or CoinOnly
[[nodiscard]] bool WorldComplete(const MetaState& state, std::int32_t world);
[[nodiscard]] std::int32_t ProgressMask(const MetaState& state); // what finished worlds have earned
bool SyncFromProgress(MetaState& state);
bool TryBuy(MetaState& state, Wallet& wallet, std::int32_t character);
}
}

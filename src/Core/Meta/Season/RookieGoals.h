#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "Core/Meta/Wallet/RewardGrant.h"

namespace Tornik::Core::Meta
{
struct MetaState;
class Wallet;

enum class RookieKind : std::uint8_t
{
    Slams = 0,
    SawHit = 1,
    ShieldBlock = 2,
    Dodge = 3
};

// Four goals for a new player. They are shown for three days but paid whenever they are reached.
namespace RookieGoals
{
constexpr std::int32_t Count = 4;
constexpr std::int32_t Days = 3;
constexpr std::int32_t Coins = 60;

[[nodiscard]] RookieKind Kind(std::int32_t goal);
[[nodiscard]] std::int32_t Target(std::int32_t goal);
[[nodiscard]] std::string_view Text(std::int32_t goal); // as shown
[[nodiscard]] std::string_view Icon(std::int32_t goal); // style class

[[nodiscard]] std::int32_t Progress(const MetaState& state, std::int32_t goal);
[[nodiscard]] bool Complete(const MetaState& state, std::int32_t goal);
[[nodiscard]] bool Claimed(const MetaState& state, std::int32_t goal);
[[nodiscard]] bool AllClaimed(const MetaState& state);
[[nodiscard]] bool Active(const MetaState& state, std::int64_t nowUnix);
[[nodiscard]] std::int32_t DaysLeft(const MetaState& state, std::int64_t nowUnix);

std::int32_t GrantCompleted(MetaState& state, Wallet& wallet, std::vector<RewardGrant>& grants); // coins
}
}

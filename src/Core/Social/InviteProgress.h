#pragma once

#include <cstdint>

#include "Base/Dates.h"
#include "Core/Social/InviteState.h"

namespace Tornik::Core::Social
{
enum class InviteNext : std::uint8_t
{
    None = 0,
    FirstRace = 1,
    TenthRace = 2,
    Ladder = 3,
    Pal = 4
};

// How far a friend has come, and what that brought.
namespace InviteProgress
{
constexpr std::int32_t RowFirst = 1; // paid for the first race
constexpr std::int32_t RowTen = 2;
using Dates::DayMs;

[[nodiscard]] std::int32_t Earned(const InviteRow& row, std::int32_t firstCoins, std::int32_t tenCoins);
[[nodiscard]] std::int32_t Earned(const InviteState& state, std::int32_t firstCoins, std::int32_t tenCoins);
[[nodiscard]] InviteNext NextFor(const InviteRow& row);
[[nodiscard]] InviteNext GuestNext(const InviteState& state);  // of the player who was brought
[[nodiscard]] std::int32_t DaysLeft(const InviteState& state); // to enter a code, begun ones too
}
}

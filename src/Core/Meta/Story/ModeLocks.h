#pragma once

#include <cstdint>

namespace Tornik::Core::Meta
{
struct MetaState;
struct LiveConfig;

enum class UnlockedMode : std::uint8_t
{
    None = 0,
    Cup = 1,
    League = 2
};

// The league opens after a few races, the weekly live cup with the league stars of that week.
namespace ModeLocks
{
constexpr std::int32_t LeagueAfter = 3; // races
constexpr std::int32_t QuietRaces = 3;  // so long the home screen doesn't call a new player anywhere

[[nodiscard]] std::int32_t Until(const MetaState& state, std::int32_t after); // races left
[[nodiscard]] bool LeagueOpen(const MetaState& state);
[[nodiscard]] std::int32_t RacesUntilLeague(const MetaState& state);
[[nodiscard]] std::int32_t CupStars(const MetaState& state, std::int32_t week);
[[nodiscard]] bool CupOpen(const MetaState& state, std::int32_t week, const LiveConfig& config);
[[nodiscard]] bool QuietBadges(const MetaState& state);
[[nodiscard]] UnlockedMode NewlyOpen(const MetaState& state, std::int32_t week,
                                     const LiveConfig& config); // not yet announced
}
}

#pragma once

#include <cstdint>
#include <span>
#include <string_view>

namespace Tornik::Core::Meta
{
struct MetaState;

enum class ScreenCard : std::uint8_t
{
    Play = 0,
    Map = 1,
    Characters = 2,
    Album = 3,
    Shop = 4,
    Season = 5,
    Friends = 6,
    Profile = 7,
    Cup = 8,
    Count
};

// A few words that a screen says about itself on the first visit.
namespace ScreenCards
{
[[nodiscard]] constexpr std::int32_t Bit(ScreenCard card)
{
    return 1 << static_cast<std::int32_t>(card);
}
constexpr std::int32_t All = Bit(ScreenCard::Count) - 1;

[[nodiscard]] bool Seen(const MetaState& state, ScreenCard card);
void Mark(MetaState& state, ScreenCard card);
void MarkAll(MetaState& state);
void ResetAll(MetaState& state); // all are shown once more
[[nodiscard]] std::span<const std::string_view> Lines(ScreenCard card, bool leagueOpen);
}
}

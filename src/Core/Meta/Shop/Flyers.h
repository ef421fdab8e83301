#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

namespace Tornik::Core::Meta
{
struct MetaState;

// What carries a character through the air.
namespace Flyers
{
constexpr std::string_view Default = "Balloons"; // everyone's
constexpr std::string_view EliteFlyer = "Blimp";

// A flyer travels as its position here: the order stays, new ones go to the end.
constexpr std::array<std::string_view, 18> Ids = {
    "Balloons",          // 0
    "StarBalloon",       // 1
    "Umbrella",          // 2
    "Kite",              // 3
    "Paraglider",        // 4
    "HangGlider",        // 5
    "Heli",              // 6
    "HotAir",            // 7
    "Stork",             // 8
    "Eagle",             // 9
    "SnowParaglider",    // 10
    "Flamingo",          // 11
    "Lantern",           // 12
    "Gull",              // 13
    "Blimp",             // 14
    "LighthouseBalloon", // 15
    "SmokeBalloon",      // 16
    "Dragon",            // 17
};
constexpr std::array<std::string_view, 5> WorldFlyers = {"Eagle", "SnowParaglider", "Flamingo", "Lantern", "Gull"};

[[nodiscard]] std::string_view ForWorld(std::int32_t world);  // the trophy of a world; empty without one
[[nodiscard]] std::int32_t WorldOf(std::string_view id);      // -1 when it is no trophy
[[nodiscard]] bool RewardOnly(std::string_view id);           // never sold
[[nodiscard]] std::int32_t IndexOf(std::string_view id);      // -1 without it
[[nodiscard]] std::string_view FromIndex(std::int32_t index); // the default outside the list
[[nodiscard]] inline bool Known(std::string_view id)
{
    return IndexOf(id) >= 0;
}

[[nodiscard]] bool Owns(const MetaState& state, std::string_view id);
[[nodiscard]] std::string Selected(const MetaState& state, std::int32_t character);
bool Select(MetaState& state, std::int32_t character, std::string_view id);
}
}

#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

namespace Tornik::Track
{
class LevelDefinition;

enum class HourKind : std::int32_t
{
    Dawn,
    Morning,
    MidMorning,
    Noon,
    Day,
    Afternoon,
    LateAfternoon,
    Evening,
    Sunset,
    Storm,
    Blizzard,
    Eruption,
    Night
};

// The time of day of a story level, as the name of its own look tells it.
namespace LevelHours
{
[[nodiscard]] HourKind Of(const LevelDefinition* level, int number); // numbers from 1
[[nodiscard]] std::optional<HourKind> FromBiomeName(std::string_view name, int number);

[[nodiscard]] std::string_view Label(HourKind hour); // Turkish
[[nodiscard]] std::string_view Icon(HourKind hour);
[[nodiscard]] std::uint32_t Tint(HourKind hour); // 0xRRGGBB
}
}

#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <cstdint>
#include <string_view>

namespace Tornik::Services::Perf
{
// How much is drawn.
enum class QualityTier : std::int32_t
{
    Saver = 0,
    Balanced = 1,
    High = 2
};

// What the player asks for.
enum class GraphicsChoice : std::int32_t
{
    Auto = 0,
    Saver = 1,
    Balanced = 2,
    High = 3
};

[[nodiscard]] constexpr std::string_view NameOf(QualityTier tier)
{
    constexpr std::array<std::string_view, 3> names = {"Saver", "Balanced", "High"};
    return names[static_cast<std::size_t>(tier)];
}
[[nodiscard]] constexpr std::string_view NameOf(GraphicsChoice choice)
{
    return choice == GraphicsChoice::Auto ? "Auto"
                                          : NameOf(static_cast<QualityTier>(static_cast<std::int32_t>(choice) - 1));
}

// From a number of a file or a server.
[[nodiscard]] constexpr QualityTier TierOf(std::int32_t number)
{
    return static_cast<QualityTier>(std::clamp(number, 0, 2));
}
[[nodiscard]] constexpr QualityTier TierFor(GraphicsChoice choice, QualityTier automatic)
{
    return choice == GraphicsChoice::Auto ? automatic : TierOf(static_cast<std::int32_t>(choice) - 1);
}
}

#pragma once

#include <cstdint>

namespace Tornik::Services::Perf
{
enum class FrameContext : std::uint8_t
{
    Menu = 0,
    Race = 1
};

// How many frames a second the game asks for.
namespace FramePolicy
{
constexpr std::int32_t Usual = 60;

// A rate that the panel shows evenly: each frame for as long as the next.
[[nodiscard]] constexpr std::int32_t Reduced(std::int32_t panelHz)
{
    return panelHz > 118 ? 40 : panelHz > 88 ? 45 : 30;
}
[[nodiscard]] constexpr std::int32_t For(FrameContext context, bool isReduced, std::int32_t panelHz)
{
    return context == FrameContext::Race && isReduced ? Reduced(panelHz) : Usual;
}
}
}

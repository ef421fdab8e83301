#pragma once

#include <cstdint>

#include "Core/Lessons/CampStrip.h"

// When a gate's move is due: places along the course, in metres, -1 where there is none.
namespace Tornik::Core::Lessons::CampTiming
{
constexpr std::int32_t WindowTicks = 24; // from "now" on
constexpr std::int32_t FullHoldTicks = 13;
constexpr float GapAirMeters = 0.9f;
constexpr float SeenMeters = 8;

[[nodiscard]] float ObstacleX(const CampStrip& strip, const CampGate& gate);
[[nodiscard]] float Crest(const CampStrip& strip, const CampGate& gate);
[[nodiscard]] bool NeedsHold(const CampStrip& strip, const CampGate& gate);  // a wall too high for a tap
[[nodiscard]] float NowX(const CampStrip& strip, const CampGate& gate);      // where an early press is let go
[[nodiscard]] float CoachNowX(const CampStrip& strip, const CampGate& gate); // where the coach says so
// How early a press may come, for the timed gate number `order` of `count`.
[[nodiscard]] std::int32_t BufferTicks(CampStep step, std::int32_t order, std::int32_t count);
}

#pragma once

#include <algorithm>
#include <cstdint>

#include "Core/Track/Cycle.h"

namespace Tornik::Core
{
// A snow plough that drives along a stretch, is gone for the rest of its cycle and comes again. Runners behind it are
// out of the wind.
struct PloughSpan
{
    static constexpr float Speed = 9.8f; // metres per second
    static constexpr float Length = 6;
    static constexpr float DraftLength = 18;
    static constexpr float Away = -1000; // where it is while it's gone, from Start

    constexpr PloughSpan() = default;
    constexpr PloughSpan(float start, float end, std::int32_t periodTicks, std::int32_t phaseTicks)
        : Start(start), End(end), PeriodTicks(std::max(1, periodTicks)), PhaseTicks(phaseTicks)
    {
    }

    float Start = 0;
    float End = 0;
    std::int32_t PeriodTicks = 1;
    std::int32_t PhaseTicks = 0;

    [[nodiscard]] static constexpr std::int32_t RunTicksFor(float travel) { return WholeTicks(travel / Speed); }
    [[nodiscard]] constexpr std::int32_t RunTicks() const { return RunTicksFor(End - Start); }

    [[nodiscard]] constexpr std::int32_t Local(std::int32_t tick) const
    {
        return CycleTick(tick, PhaseTicks, PeriodTicks);
    }
    [[nodiscard]] constexpr bool Present(std::int32_t tick) const { return Local(tick) <= RunTicks(); }
    [[nodiscard]] constexpr float FrontAt(std::int32_t tick) const
    {
        return Present(tick) ? Start + static_cast<float>(Local(tick)) * TickSeconds * Speed : Start + Away;
    }
    [[nodiscard]] constexpr float RearAt(std::int32_t tick) const { return FrontAt(tick) - Length; }
    [[nodiscard]] constexpr bool Shelters(float x, std::int32_t tick) const
    {
        const float rear = RearAt(tick);
        return Present(tick) && rear - DraftLength <= x && x <= rear;
    }
};
}

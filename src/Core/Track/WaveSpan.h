#pragma once

#include <algorithm>
#include <cstdint>

#include "Core/Track/Cycle.h"

namespace Tornik::Core
{
// A strip that water, lava or a gust of wind covers for the first WetTicks of every cycle.
struct WaveSpan
{
    constexpr WaveSpan() = default;
    constexpr WaveSpan(float start, float end, std::int32_t periodTicks, std::int32_t phaseTicks, std::int32_t wetTicks,
                       bool onDeck = false, float deckY = 0, bool lava = false)
        : Start(start), End(end), PeriodTicks(std::max(1, periodTicks)), PhaseTicks(phaseTicks), WetTicks(wetTicks),
          OnDeck(onDeck), DeckY(deckY), Lava(lava)
    {
    }
    // Covered at every tick.
    [[nodiscard]] static constexpr WaveSpan Always(float start, float end, bool lava = false)
    {
        return {start, end, 1, 0, 1, false, 0, lava};
    }

    float Start = 0;
    float End = 0;
    std::int32_t PeriodTicks = 1; // 1 = the strip never dries
    std::int32_t PhaseTicks = 0;
    std::int32_t WetTicks = 0;
    bool OnDeck = false; // washes over a deck in place of the ground
    float DeckY = 0;
    bool Lava = false;

    [[nodiscard]] constexpr bool Contains(float x) const { return Start <= x && x <= End; }
    [[nodiscard]] constexpr bool Permanent() const { return PeriodTicks < 2; }
    [[nodiscard]] constexpr bool Covered(std::int32_t tick) const { return Local(tick) < WetTicks; }
    // Ticks until it is covered, 0 while it is.
    [[nodiscard]] constexpr std::int32_t Until(std::int32_t tick) const
    {
        return Covered(tick) ? 0 : PeriodTicks - Local(tick);
    }
    // How high it stands, 0 to 1: it rises faster than it drains.
    [[nodiscard]] constexpr float Level(std::int32_t tick) const
    {
        constexpr float RiseTicks = 15;
        constexpr float DrainTicks = 24;
        if (Permanent())
            return 1;
        const std::int32_t local = Local(tick);
        if (local < WetTicks)
            return std::min(1.0f, static_cast<float>(local) / RiseTicks);
        return std::max(0.0f, 1 - static_cast<float>(local - WetTicks) / DrainTicks);
    }

private:
    [[nodiscard]] constexpr std::int32_t Local(std::int32_t tick) const
    {
        return CycleTick(tick, PhaseTicks, PeriodTicks);
    }
};
}

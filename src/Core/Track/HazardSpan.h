#pragma once

#include <cmath>
#include <cstdint>
#include <limits>

#include "Core/Track/Cycle.h"

namespace Tornik::Core
{
enum class HazardKind : std::int32_t
{
    Saw,
    Icicle,
    Crab,
    Boulder,
    Avalanche,
    Coconut,
    Geyser,
    LavaBomb,
    Tram,
    TramOncoming,
    SulfurVent,
    LavaFall
};

// Something at one point of the course that hurts now and then. Where it is and whether it hurts follow from the tick.
struct HazardSpan
{
    static constexpr float OnGround = std::numeric_limits<float>::quiet_NaN();

    float X = 0;
    float Radius = 0;
    float LowY = 0; // lowest and highest point of its motion above the ground or deck
    float HighY = 0;
    std::int32_t PeriodTicks = 1;
    std::int32_t PhaseTicks = 0;
    HazardKind Kind = HazardKind::Saw;
    float Range = 0;        // how far it moves along the course
    float DeckY = OnGround; // height of the deck it stands on

    [[nodiscard]] bool OnDeck() const { return !std::isnan(DeckY); }
    // No part of it is ever further from X along the course.
    [[nodiscard]] float Reach() const { return Radius + std::abs(Range); }
    [[nodiscard]] bool Horizontal() const { return Kind == HazardKind::Crab || Kind == HazardKind::Avalanche; }

    // The part of the cycle that is over, from 0 up to 1.
    [[nodiscard]] float Phase(std::int32_t tick) const
    {
        return static_cast<float>(CycleTick(tick, PhaseTicks, PeriodTicks)) / static_cast<float>(PeriodTicks);
    }
    [[nodiscard]] bool Active(std::int32_t tick) const; // can hurt now
    // How much of the present eruption or sweep is over, 0 to 1; -1 outside of it and for kinds without.
    [[nodiscard]] float ActiveProgress(std::int32_t tick) const;
    // Rises from 0 to 1 before it strikes, and is 0 otherwise.
    [[nodiscard]] float Warning(std::int32_t tick) const;
    [[nodiscard]] float CenterOffset(std::int32_t tick) const; // height of its centre
    [[nodiscard]] float XOffset(std::int32_t tick) const;      // of its centre from X
};
}

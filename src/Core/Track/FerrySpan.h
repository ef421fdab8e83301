#pragma once

#include <cstdint>
#include <limits>

#include "Core/Track/Cycle.h"

namespace Tornik::Core
{
// What a runner's early boarding makes of one cycle of a lift.
struct LiftBoarding
{
    static constexpr std::int32_t NoSkip = std::numeric_limits<std::int32_t>::min();

    std::int32_t SkipCycle = NoSkip; // index of the cycle
    float BoardT = 0;                // seconds into it at which the lift leaves

    bool operator==(const LiftBoarding&) const = default;
};

// A moving platform of any kind: a deck that lives on a stretch of the course. Where it is, how fast and whether at all
// follow from the tick alone. The flags say which kind it is; without any it's a plain ferry that goes to and fro.
struct FerrySpan
{
    static constexpr std::int32_t DrawPeriodTicks = 288;
    static constexpr std::int32_t DrawDownTicks = 198;
    static constexpr std::int32_t DrawWarnTicks = 24;
    static constexpr std::int32_t ChaseDwellTicks = 48;
    static constexpr std::int32_t NoSkip = LiftBoarding::NoSkip;
    static constexpr float LiftDwellA = 1.7f;     // seconds at the lower station
    static constexpr float LiftLeaveDelay = 0.8f; // seconds from boarding to leaving
    static constexpr float RaftSpeed = 14;        // metres per second
    static constexpr float Away = -1000;          // where a deck is while it's gone, from Start

    float Start = 0;
    float End = 0; // of the whole stretch; the deck itself starts DeckLength before it at most
    float DeckLength = 0;
    float TopY = 0; // of the deck at Start
    float Rise = 0; // gained over the whole travel; a shuttle with a rise is a lift or a rack railway car
    float Bob = 0;  // sway of a floating deck that doesn't travel
    std::int32_t PeriodTicks = 1;
    std::int32_t PhaseTicks = 0;
    bool Surf = false;    // carries its deck along once and is gone
    bool Raft = false;    // drifts along without a stop
    bool Tram = false;    // glides in, waits, leaves; chase trams have this set too
    bool Chase = false;   // a tram that runs through without a stop
    bool Rack = false;    // rack railway car
    bool Draw = false;    // drawbridge
    bool Shuttle = false; // waits, travels out, waits and comes back

    // Cycles that fit a travel of so many metres.
    [[nodiscard]] static std::int32_t RaftPeriod(float travel);
    [[nodiscard]] static std::int32_t ShuttlePeriod(float travel);
    [[nodiscard]] static std::int32_t LiftPeriod(float travel);
    [[nodiscard]] static std::int32_t RackPeriod(float travel);
    [[nodiscard]] static std::int32_t TramPeriod(float travel);

    [[nodiscard]] constexpr std::int32_t Local(std::int32_t tick) const
    {
        return CycleTick(tick, PhaseTicks, PeriodTicks);
    }
    [[nodiscard]] constexpr std::int32_t CycleIndex(std::int32_t tick) const
    {
        return FloorDivide(tick + PhaseTicks, PeriodTicks);
    }
    [[nodiscard]] constexpr float Phase(std::int32_t tick) const
    {
        return static_cast<float>(Local(tick)) / static_cast<float>(PeriodTicks);
    }
    [[nodiscard]] constexpr float SecondsIntoCycle(std::int32_t tick) const
    {
        return Phase(tick) * static_cast<float>(PeriodTicks) * TickSeconds;
    }

    [[nodiscard]] constexpr float Travel() const { return End - Start - DeckLength; }
    [[nodiscard]] constexpr bool Lift() const { return Shuttle && Rise != 0; }
    [[nodiscard]] std::int32_t RunTicks() const; // of surf and chase trams, from Start to the far end

    [[nodiscard]] bool Present(std::int32_t tick) const;
    [[nodiscard]] float DeckStart(std::int32_t tick, const LiftBoarding& lift = {}) const;
    // Metres per second, above 0 towards End.
    [[nodiscard]] float Velocity(std::int32_t tick, const LiftBoarding& lift = {}) const;
    // Whether the deck carries a runner at x. A lift on its way down takes nobody.
    [[nodiscard]] bool OnDeck(float x, std::int32_t tick, const LiftBoarding& lift = {}) const;
    // A floating deck sways where it is shown, and stays level in the race.
    [[nodiscard]] float TopYAt(std::int32_t tick) const;
    [[nodiscard]] float TopYAt(std::int32_t tick, const LiftBoarding& lift) const;

private:
    struct Motion
    {
        float DeckStart;
        float Velocity;
    };
    [[nodiscard]] Motion MotionAt(std::int32_t tick, const LiftBoarding& lift) const;
    [[nodiscard]] Motion DriftAt(std::int32_t tick) const;
    [[nodiscard]] Motion ShuttleAt(std::int32_t tick, const LiftBoarding& lift) const;
    [[nodiscard]] Motion TramAt(std::int32_t tick) const;
    [[nodiscard]] Motion ToAndFroAt(std::int32_t tick) const;
    [[nodiscard]] float TramRun() const;
};
}

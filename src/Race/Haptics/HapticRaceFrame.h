#pragma once

#include <array>
#include <cstdint>
#include <limits>
#include <span>

#include "Core/Race/Element.h"
#include "Core/Race/RaceSim.h"
#include "Core/Race/RunnerState.h"

namespace Tornik::Core
{
class IConfirmedView;
class RaceEvents;
}

namespace Tornik::Race
{
// What a race is at one moment, for the hand of one of its runners. It points into the race: for this frame only.
struct HapticRaceFrame
{
    using States = std::array<const Core::RunnerState*, Core::RaceSim::MaxEntrants>; // by entrant

    std::int32_t RaceTick = 0;
    std::int32_t Runner = 0; // whose hand it is
    std::int32_t RunnerCount = 0;
    States Runners{};   // as shown, which online is a guess
    States Confirmed{}; // what can't be taken back; the same as Runners offline
    std::int32_t ConfirmedLagTicks = 0;
    std::span<const Core::Element> Elements;  // by entrant
    const Core::RaceEvents* Events = nullptr; // none: nothing that strikes from outside is felt

    bool Live = false;           // the runner races, and is felt
    bool Audible = false;        // what isn't of the runner itself is felt
    std::int32_t Countdown = -1; // seconds, rounded up; -1 while the course is shown
    std::int32_t Rank = 0;       // once finished

    float LightningFrontStun = 0; // seconds
    float LightningBehindStun = 0;
    float GeyserImpulse = 0;
    float Slope = 0;
    float MissileImpactIn = -1;        // seconds to the nearest threat; -1 = none
    std::int32_t MissileKey = -1;      // tells threats apart
    std::int32_t UltimateHitTick = -1; // of the first skill that is on its way to the runner
    float AvalancheAhead = std::numeric_limits<float>::quiet_NaN(); // metres to its front; no number without one

    // `confirmed` is null where nothing is ever taken back.
    [[nodiscard]] static HapticRaceFrame Of(const Core::RaceSim& race, std::int32_t runner,
                                            std::span<const Core::Element> elements, bool muted,
                                            const Core::IConfirmedView* confirmed);
};
}

#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "Core/Race/EventGate.h"
#include "Core/Race/RunnerState.h"

namespace Tornik::Core
{
class IConfirmedView;
class RaceSim;

struct RaceEvent
{
    enum class Kind : std::uint8_t
    {
        SetBack, // the race went on from another moment: whatever was counted or still shows belongs to the past
        Hit,
        Rewind,
        Pull, // by a magnet
        Swap,
        Dodge,
        Skill, // used
        Gull,  // sent
        Wind,  // has carried somebody, whose state still names the target
        Mirror,
        Door // taken
    };
    Kind What = Kind::SetBack;
    std::int32_t Runner = -1; // whom it befell, or who did it
    RunnerState State;        // that shows it
    float Lag = 0;            // seconds that it was over when it became certain
};

// What has just happened in a race, in one list: whoever shows, plays or tells something of it reads on from where they
// stopped, and gets each event once, whatever the order of frames and however often the same ticks are run anew.
class RaceEvents
{
public:
    // After every step, and whenever more of the race may have become certain. The first look finds nothing new.
    void Look(const RaceSim& race, const IConfirmedView& certain);
    // The same for one runner, as the player `me` sees it.
    void Look(std::int32_t runner, std::int32_t me, const RunnerState& live, const RunnerState& certain, float lag = 0);
    void SetBack(); // the next look is the first again

    // All since the last call with the same `heard`, which begins at 0. Valid until the next look.
    [[nodiscard]] std::span<const RaceEvent> Since(std::uint32_t& heard) const;

private:
    struct Other // runners that the state names for a while only
    {
        std::int32_t PulledBy = -1;
        std::int32_t PulledByForSure = -1;
        std::int32_t WindTarget = -1;
    };
    struct Gates
    {
        EventGate Hits{EventGate::TickTolerance};
        EventGate Rewinds{EventGate::TickTolerance};
        EventGate Swaps{EventGate::TickTolerance};
        EventGate Dodges{EventGate::TickTolerance};
        EventGate Skills{EventGate::TickTolerance};
        EventGate Gulls{0};
        EventGate Winds{0};
        EventGate Mirrors{0};
        EventGate Doors{0};
        std::vector<Other> Others; // by runner
    };
    void Tell(RaceEvent::Kind what, std::int32_t runner, const RunnerState* state, float lag);

    Gates _gates;
    std::vector<RaceEvent> _events; // the latest
    std::uint32_t _forgotten = 0;   // events before them
};
}

#pragma once

#include <cstdint>
#include <vector>

namespace Tornik::Core
{
struct RunnerState;
}

namespace Tornik::Core
{
// Lets every event of a race through once, for a sound, a flash or a shake. Online the race on the screen is a guess
// that is taken back now and then: what the local player causes plays at once, what others cause as soon as it's
// confirmed, and nothing plays again when the same ticks are run anew.
//
// An event is known by the tick at which it happened (negative: none yet) and by how many there were. Use one gate for
// each kind of event. Nothing that is there at the first look is played.
class EventGate
{
public:
    static constexpr std::int32_t TickTolerance = 12; // by which an event may move when it's run anew

    explicit EventGate(std::int32_t tolerance);

    struct Stamp
    {
        std::int32_t Tick = -1;
        std::int32_t Source = -1;
    };
    enum class Play : std::uint8_t
    {
        No,
        Live,
        Confirmed
    };
    // `confirmed` is null while there is no confirmed state.
    Play Poll(std::int32_t runner, std::int32_t me, Stamp live, std::int32_t liveCount, const Stamp* confirmed);

    // The state from which the event is to be shown; null when there is nothing to show. Offline both states are one.
    const Core::RunnerState* Pick(std::int32_t runner, std::int32_t me, const Core::RunnerState& live,
                                  const Core::RunnerState* confirmed, Stamp liveStamp, std::int32_t liveCount,
                                  Stamp confirmedStamp);
    const Core::RunnerState* PollHit(std::int32_t runner, std::int32_t me, const Core::RunnerState& live,
                                     const Core::RunnerState* confirmed);
    const Core::RunnerState* PollSwap(std::int32_t runner, std::int32_t me, const Core::RunnerState& live,
                                      const Core::RunnerState* confirmed);
    const Core::RunnerState* PollRewind(std::int32_t runner, std::int32_t me, const Core::RunnerState& live,
                                        const Core::RunnerState* confirmed);

private:
    struct Seen
    {
        std::int32_t Played = 0; // the last tick that was played, or there from the start
        std::int32_t PlayedCount = 0;
        std::int32_t Confirmed = 0;
        bool LivePrimed = false;
        bool ConfirmedPrimed = false;
    };
    static bool PlaysLive(Seen& seen, std::int32_t me, Stamp live, std::int32_t count, std::int32_t tolerance);
    static bool PlaysConfirmed(Seen& seen, std::int32_t me, Stamp confirmed);

    std::int32_t _tolerance;
    std::vector<Seen> _seen; // by runner
};
}

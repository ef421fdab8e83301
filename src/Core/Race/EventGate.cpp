#include "Core/Race/EventGate.h"

#include <algorithm>
#include <cstddef>
#include <utility>

#include "Core/Race/EffectSource.h"
#include "Core/Race/RunnerState.h"

namespace Tornik::Core
{
namespace
{
constexpr std::int32_t None = -1'073'741'824; // no event yet, with room to add the tolerance
}

EventGate::EventGate(std::int32_t tolerance) : _tolerance(std::max(0, tolerance)) {}

EventGate::Play EventGate::Poll(std::int32_t runner, std::int32_t me, Stamp live, std::int32_t liveCount,
                                const Stamp* confirmed)
{
    if (static_cast<std::size_t>(runner) >= _seen.size())
        _seen.resize(static_cast<std::size_t>(std::max(runner + 1, 4)));
    Seen& seen = _seen[static_cast<std::size_t>(runner)];
    const bool playsLive = PlaysLive(seen, me, live, liveCount, _tolerance);
    if (confirmed && !seen.ConfirmedPrimed)
    {
        seen.ConfirmedPrimed = true;
        seen.Confirmed = confirmed->Tick;
    }
    else if (confirmed && !playsLive && PlaysConfirmed(seen, me, *confirmed))
        return Play::Confirmed;
    return playsLive ? Play::Live : Play::No;
}

bool EventGate::PlaysLive(Seen& seen, std::int32_t me, Stamp live, std::int32_t count, std::int32_t tolerance)
{
    if (!std::exchange(seen.LivePrimed, true))
    {
        seen.Played = live.Tick < 0 ? None : live.Tick;
        seen.PlayedCount = count;
        return false;
    }
    const bool isSameMoved = live.Tick <= seen.Played + tolerance && count <= seen.PlayedCount;
    if (live.Tick < 0 || live.Source != me || live.Tick <= seen.Played || isSameMoved)
        return false;
    seen.Played = live.Tick;
    seen.PlayedCount = count;
    return true;
}

bool EventGate::PlaysConfirmed(Seen& seen, std::int32_t me, Stamp confirmed)
{
    const std::int32_t before = std::exchange(seen.Confirmed, confirmed.Tick);
    return confirmed.Tick > before && confirmed.Tick >= 0 && confirmed.Source != me && confirmed.Tick != seen.Played;
}

const Core::RunnerState* EventGate::Pick(std::int32_t runner, std::int32_t me, const Core::RunnerState& live,
                                         const Core::RunnerState* confirmed, Stamp liveStamp, std::int32_t liveCount,
                                         Stamp confirmedStamp)
{
    switch (Poll(runner, me, liveStamp, liveCount, confirmed ? &confirmedStamp : nullptr))
    {
    case Play::Live:
        return &live;
    case Play::Confirmed:
        return confirmed;
    default:
        return nullptr;
    }
}

const Core::RunnerState* EventGate::PollHit(std::int32_t runner, std::int32_t me, const Core::RunnerState& live,
                                            const Core::RunnerState* confirmed)
{
    const auto stamp = [&](const Core::RunnerState& s) {
        return Stamp{s.LastHitTick, EffectSource::OfHit(s.LastHitBy, s.LastHitFrom, runner, me)};
    };
    return Pick(runner, me, live, confirmed, stamp(live), live.HitsTaken, confirmed ? stamp(*confirmed) : Stamp{});
}

const Core::RunnerState* EventGate::PollSwap(std::int32_t runner, std::int32_t me, const Core::RunnerState& live,
                                             const Core::RunnerState* confirmed)
{
    const auto stamp = [&](const Core::RunnerState& s) {
        return Stamp{s.LastSwapTick, EffectSource::Of(s.SwappedBy, runner)};
    };
    return Pick(runner, me, live, confirmed, stamp(live), live.SwapsDone, confirmed ? stamp(*confirmed) : Stamp{});
}

const Core::RunnerState* EventGate::PollRewind(std::int32_t runner, std::int32_t me, const Core::RunnerState& live,
                                               const Core::RunnerState* confirmed)
{
    const auto stamp = [&](const Core::RunnerState& s) {
        return Stamp{s.RewindTick, EffectSource::OfHit(s.RewindBy, s.RewindFrom, runner, me)};
    };
    return Pick(runner, me, live, confirmed, stamp(live), live.RewindCount, confirmed ? stamp(*confirmed) : Stamp{});
}
}

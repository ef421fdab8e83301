#include "Core/Race/RaceEvents.h"

#include <algorithm>
#include <cstddef>
#include <utility>

#include "Core/Race/IConfirmedView.h"
#include "Core/Race/RaceSim.h"

namespace Tornik::Core
{
using Kind = RaceEvent::Kind;

void RaceEvents::Look(const RaceSim& race, const IConfirmedView& certain)
{
    const float lag = certain.ConfirmedLagSeconds();
    for (std::int32_t runner = 0; runner < std::ssize(race.Entrants()); ++runner)
        Look(runner, certain.PlayerIndex(), race.StateOf(runner), certain.ConfirmedRunner(runner), lag);
}

void RaceEvents::Look(std::int32_t runner, std::int32_t me, const RunnerState& live, const RunnerState& certain,
                      float lag)
{
    const auto tell = [&](Kind what, const RunnerState* state) { Tell(what, runner, state, state == &live ? 0 : lag); };
    const auto pick = [&](EventGate& gate, auto tickOf, auto countOf) {
        return gate.Pick(runner, me, live, &certain, {tickOf(live), runner}, countOf(live), {tickOf(certain), runner});
    };
    const auto rises = [&](EventGate& gate, std::int32_t RunnerState::*count)
    {
        const auto of = [count](const RunnerState& state) { return state.*count; };
        return pick(gate, of, of);
    };
    if (std::ssize(_gates.Others) <= runner)
        _gates.Others.resize(static_cast<std::size_t>(runner) + 1);
    Other& other = _gates.Others[static_cast<std::size_t>(runner)];

    tell(Kind::Hit, _gates.Hits.PollHit(runner, me, live, &certain));
    tell(Kind::Rewind, _gates.Rewinds.PollRewind(runner, me, live, &certain));
    // The player's magnet is told when it catches somebody, those of others when that is certain.
    if (std::exchange(other.PulledBy, live.PulledBy) < 0 && live.PulledBy >= 0 && live.PulledBy == me)
        tell(Kind::Pull, &live);
    if (std::exchange(other.PulledByForSure, certain.PulledBy) < 0 && certain.PulledBy >= 0 && certain.PulledBy != me)
        tell(Kind::Pull, &certain);
    tell(Kind::Swap, _gates.Swaps.PollSwap(runner, me, live, &certain));
    tell(Kind::Dodge, pick(
                          _gates.Dodges, [](const RunnerState& state) { return state.LastDodgeTick; },
                          [](const RunnerState& state) { return state.Dodges; }));
    // Seen at once, whoever uses it: nobody's press is guessed.
    tell(Kind::Skill,
         _gates.Skills.Pick(runner, me, live, nullptr, {live.AbilitiesUsed > 0 ? live.LastAbilityTick : -1, me},
                            live.AbilitiesUsed, {}));
    tell(Kind::Gull, rises(_gates.Gulls, &RunnerState::GullsSent));
    if (const std::int32_t target = live.WindTarget >= 0 ? live.WindTarget : certain.WindTarget; target >= 0)
        other.WindTarget = target;
    if (const RunnerState* const landed = rises(_gates.Winds, &RunnerState::WindsUsed))
    {
        tell(Kind::Wind, landed);
        _events.back().State.WindTarget = other.WindTarget;
    }
    tell(Kind::Mirror, rises(_gates.Mirrors, &RunnerState::MirrorsCopied));
    tell(Kind::Door, rises(_gates.Doors, &RunnerState::DoorsTaken));
}

void RaceEvents::SetBack()
{
    _gates = {};
    static constexpr RunnerState Nobody;
    Tell(Kind::SetBack, -1, &Nobody, 0);
}

void RaceEvents::Tell(Kind what, std::int32_t runner, const RunnerState* state, float lag)
{
    constexpr std::size_t Kept = 64; // far more than happen between two frames
    if (!state)
        return;
    if (_events.size() == Kept)
    {
        _events.erase(_events.begin(), _events.begin() + Kept / 2);
        _forgotten += Kept / 2;
    }
    _events.reserve(Kept);
    _events.push_back({what, runner, *state, lag});
}

std::span<const RaceEvent> RaceEvents::Since(std::uint32_t& heard) const
{
    const std::size_t known = std::exchange(heard, _forgotten + static_cast<std::uint32_t>(_events.size()));
    return std::span(_events).subspan(known > _forgotten ? std::min(known - _forgotten, _events.size()) : 0);
}
}

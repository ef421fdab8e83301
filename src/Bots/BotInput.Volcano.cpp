/*
 * Plays the volcano's set pieces, with DecideVolkan handing each nearby deck to the method for its
 * kind. Those methods return a bool to settle the tick, where false also ends the search, or
 * nothing, so that the next deck is asked. The will for a piece is rolled on the approach and kept
 * with the deck's start, and in the air the same memory tells whether a rising runner is riding a
 * geyser.
 */
#include <algorithm>
#include <cmath>
#include <limits>

#include "Bots/BotInput.Rules.h"

// The set pieces of the volcano: basalt arches, lava rivers, geysers and thermals.
namespace Tornik::Bots
{
using namespace Core;

namespace
{
constexpr std::int32_t UpdraftHoldTicks = 120;
constexpr float RiverBank = 10; // metres at both ends of a lava river without rafts

// The height of the first raft stands for the others too. Without rafts it's minus infinity.
float RaftTop(const TrackProfile& profile)
{
    const auto& ferries = profile.Ferries();
    const auto raft = std::find_if(ferries.begin(), ferries.end(), [](const FerrySpan& ferry) { return ferry.Raft; });
    return raft == ferries.end() ? -std::numeric_limits<float>::infinity() : raft->TopY;
}

// Of a jump that comes down on a raft.
float RaftFlightSeconds(const MovementParams& p, float fromY, float raftTop)
{
    // Time up and down again under constant gravity. With an impulse of 10, gravity 20 and a raft
    // 1.1 metres lower, q is 144 and the flight lasts (10 + 12) / 20 = 1.1 seconds. If the raft is
    // too high to reach, q isn't positive and the time to the top of the jump is used, which
    // avoids the root of a negative number.
    const float v = p.JumpImpulse;
    const float q = v * v + (fromY - raftTop) * (p.Gravity * 2);
    return (q <= 0 ? v : v + std::sqrt(q)) / p.Gravity;
}
}

bool BotInput::DecideVolkan(const RunnerState& s, const TrackQuery& track, std::int32_t tick, RunnerInputFrame& frame)
{
    if (s.StunRemaining > 0)
        return false;
    if (!s.Grounded)
    {
        // GeyserHandled is the start of the geyser's deck. Rising on the first jump, from 6 metres
        // before it to 3 behind, counts as being lifted.
        const bool onGeyser =
            _m.GeyserWill && s.JumpsUsed == 1 && s.VelY > 0 && _m.GeyserHandled - 6 < s.X && s.X < _m.GeyserHandled + 3;
        // In an updraft the jump stays held until the runner falls faster than 4.
        frame.JumpHeld = onGeyser || (track.IsUpdraftAt(s.X) && s.VelY > -4);
        return frame.JumpHeld;
    }
    // On a deck the search below is skipped. What's left is the first gap in the obsidian, jumped
    // at 1.5 metres when running at 10.
    if (const LedgeSpan* const deck = DeckUnder(s, track))
        return deck->Kind == DeckKind::Obsidian && deck->HasGaps() && JustAhead(deck->Gap0Start - s.X, s) &&
               HeldJump(frame);

    for (const LedgeSpan& deck : track.Ledges())
    {
        if (deck.Start - s.X > 60 || s.X > deck.End + 2)
            continue;
        std::optional<bool> decided;
        if (deck.Kind == DeckKind::BasaltArch)
            decided = DecideArch(s, deck, frame);
        else if (deck.Kind == DeckKind::AshPath)
            decided = DecideRiver(s, track, deck, tick, frame);
        else if (deck.Kind == DeckKind::Obsidian)
            decided = deck.HasGaps() ? DecideGeyser(s, deck, frame) : DecideThermal(s, track, deck, frame);
        // Tests whether there's an answer, not whether it's yes: a false one is returned as well.
        if (decided)
            return *decided;
    }
    return false;
}

std::optional<bool> BotInput::DecideArch(const RunnerState& s, const LedgeSpan& arch, RunnerInputFrame& frame)
{
    const float ahead = arch.Start - s.X;
    // Rolled from 30 metres away, long before the jump, so ArchWill is about this arch by then.
    if (ahead < 30)
        DecideOnce(_m.ArchHandled, _m.ArchWill, arch.Start, _profile.ItemSmartChance);
    if (ahead > 0 && _m.ArchWill && Within(ahead, s, LedgeJumpLead, 0.3f))
        return HeldJump(frame);
    return {};
}

// The ash path leads around the lava; on the river itself one jumps from raft to raft.
std::optional<bool> BotInput::DecideRiver(const RunnerState& s, const TrackQuery& track, const LedgeSpan& path,
                                          std::int32_t tick, RunnerInputFrame& frame)
{
    const float ahead = path.Start - s.X;
    if (ahead < 40)
        DecideOnce(_m.RiverHandled, _m.RiverWill, path.Start, _profile.ItemSmartChance);
    // The slide leads onto the ash path. An unwilling bot answers false here and stays on the
    // course to the lava.
    if (ahead > 0 && Within(ahead, s, 0.15f, 0.5f))
        return _m.RiverWill && !s.Sliding && Slide(frame);
    // The banks are solid, so the raft rules apply from 11 metres behind the start to 10 before
    // the end.
    if (s.X <= path.Start + RiverBank + 1 || s.X >= path.End - RiverBank)
        return {};
    if (s.FerryIndex < 0)
    {
        const float flight = RaftFlightSeconds(MovementOf(s, track), s.Y, RaftTop(track.Profile()));
        // Jumps when a raft will be below at the moment the flight ends. Until then, and while on
        // a raft, true keeps the bot from jumping for another reason.
        if (track.RaftUnderAfter(s.X, s.Speed, tick, flight, -1))
            Tap(frame);
    }
    return true;
}

// A willing bot waits for the geyser to lift it, the others slide on below.
std::optional<bool> BotInput::DecideGeyser(const RunnerState& s, const LedgeSpan& deck, RunnerInputFrame& frame)
{
    const float ahead = deck.Start - s.X;
    if (ahead < 30)
        DecideOnce(_m.GeyserHandled, _m.GeyserWill, deck.Start, _profile.ItemSmartChance);
    // From 8 metres before the deck to 2 behind its start, pressing nothing is the plan.
    if (_m.GeyserWill && ahead > -2 && ahead <= 8)
        return true;
    if (!_m.GeyserWill && ahead > 0 && ahead <= 5.6f && !s.Sliding)
        return Slide(frame);
    return {};
}

std::optional<bool> BotInput::DecideThermal(const RunnerState& s, const TrackQuery& track, const LedgeSpan& deck,
                                            RunnerInputFrame& frame)
{
    if (deck.Start - s.X < 40)
        DecideOnce(_m.ThermalHandled, _m.ThermalWill, deck.Start, _profile.ItemSmartChance);
    const auto& updrafts = track.Profile().Updrafts();
    if (!_m.ThermalWill || updrafts.empty())
        return {};
    // Looks for the updraft that begins before the deck and reaches to within a metre of it: for a
    // deck at 300, one from 290 to 299.5 fits. The first in the list is used if none does.
    float thermal = updrafts[0].Start;
    for (const UpdraftSpan& updraft : updrafts)
        if (updraft.End >= deck.Start - 1 && updraft.Start < deck.Start)
            thermal = updraft.Start;
    // The jump has to start at the foot of the updraft, or there's too little of it left to climb.
    if (s.X < thermal - 0.5f || s.X > thermal + 3)
        return {};
    frame.JumpHeld = true;
    // Held for 120 ticks, two seconds, to use the lift for as long as possible.
    return Jump(frame, UpdraftHoldTicks);
}
}

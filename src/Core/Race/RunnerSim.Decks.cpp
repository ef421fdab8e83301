#include <algorithm>
#include <cmath>

#include "Core/Race/RunnerSim.h"
#include "Core/Track/DeckRules.h"
#include "Core/Track/TrackQuery.h"

namespace Tornik::Core
{
namespace
{
// An ice fall is climbed step by step.
bool IceFallLandable(const TrackQuery& track, const RunnerState& state, int deck)
{
    const auto& decks = track.Ledges();
    if (!TrackProfile::IsIceFallDeck(decks[deck].Kind))
        return true;
    if (state.StunRemaining > 0)
        return false;
    if (deck == state.LastLedge)
        return true;
    if (deck > 0 && decks[deck - 1].Kind == DeckKind::IceStep)
        return deck == state.LastLedge + 1;
    return decks[deck].Kind == DeckKind::IceStep;
}
}

const LedgeSpan* RunnerSim::Deck() const
{
    return _state.LedgeIndex < 0 ? nullptr : &_track->Ledges()[_state.LedgeIndex];
}

const LedgeSpan* RunnerSim::EnclosedDeck() const
{
    const LedgeSpan* const deck = Deck();
    return deck && deck->Enclosed() && deck->Contains(_state.X) ? deck : nullptr;
}

void RunnerSim::EnterDeck(RunnerState& state, std::int32_t index)
{
    state.LedgeIndex = index;
    if (index != state.LastLedge)
    {
        state.LastLedge = index;
        ++state.LedgesTaken;
    }
}

float RunnerSim::GroundYAt(const TrackQuery& track, const RunnerState& state, float x)
{
    if (state.LedgeIndex >= 0 && track.Ledges()[state.LedgeIndex].Contains(x))
        return track.Ledges()[state.LedgeIndex].TopY;
    return state.FerryIndex >= 0 ? state.FerryY : track.HeightAt(x);
}

// Whether there is something to stand on at x. Steps off decks and onto platforms on the way.
bool RunnerSim::HasFooting(float x, std::int32_t tick)
{
    RunnerState& s = _state;
    if (const LedgeSpan* const deck = Deck())
    {
        if (deck->Contains(x))
        {
            s.FerryIndex = -1;
            return deck->HasFloor(x);
        }
        if (deck->Kind == DeckKind::IceStep)
        {
            s.FerryIndex = -1;
            return false;
        }
        s.LedgeIndex = -1;
    }
    if (StandsOnFerry(x, tick))
        return true;
    s.FerryIndex = -1;
    return _track->HasGround(x);
}

bool RunnerSim::StandsOnFerry(float x, std::int32_t tick)
{
    constexpr float BankSlack = 0.02f;
    constexpr float BobSlack = 0.45f;
    RunnerState& s = _state;
    const auto& ferries = _track->Profile().Ferries();
    for (int i = 0; i < static_cast<int>(ferries.size()); ++i)
    {
        const FerrySpan& ferry = ferries[i];
        const bool own = i == s.FerryIndex;
        if (x <= ferry.Start || x >= ferry.End || (ferry.Raft && !own) ||
            (ferry.Rack && !own && !RackAtStation(*_track, i, tick)))
            continue;
        const float top = _track->FerryTopY(i, tick);
        if (ferry.Raft && _track->HasGround(x) && _track->HeightAt(x) > top + BankSlack)
            continue;
        const float below = ferry.Bob > 0 ? BobSlack : 0.05f;
        const float above = ferry.Bob > 0 ? BobSlack : 0.3f;
        if (s.Y < top - below || s.Y > top + above || !_track->FerryOnDeck(i, x, tick))
            continue;
        if (!own)
            _track->BoardLift(i, tick);
        s.FerryIndex = i;
        s.FerryY = top;
        return true;
    }
    return false;
}

bool RunnerSim::SlipsOffIce() const
{
    const LedgeSpan* const deck = Deck();
    return _state.Grounded && _state.StunRemaining > 0 && deck && deck->Kind == DeckKind::IceStep;
}

bool RunnerSim::CanLandOnDeck(const TrackQuery& track, const RunnerState& state, int deck, float x)
{
    constexpr float SideHeight = 0.6f;
    constexpr float WayIn = 10; // metres from its start on which a deck takes whom it doesn't know
    const LedgeSpan& span = track.Ledges()[deck];
    if (span.Enclosed() || !IceFallLandable(track, state, deck) || !span.HasFloor(x))
        return false;

    const DeckRules rules = DeckRules::Of(span.Kind);
    if (rules.HasSolidSide && state.Y < span.TopY - SideHeight)
        return false;
    if (rules.TakesAtStart && deck != state.LastLedge && x > span.Start + WayIn &&
        x - state.Speed * state.AirTime > span.Start + 2)
        return false;
    return !(state.Sliding && rules.HasForkStep);
}

// The decks that a step on the ground leads into. Answers whether it made the runner hop onto one.
bool RunnerSim::TryEnterGate(float nextX, std::int32_t tick)
{
    constexpr float ForkStep = 1.2f; // before the deck
    RunnerState& s = _state;
    if (s.LedgeIndex >= 0)
        return false;
    const auto crosses = [&](float line) { return s.X < line && line <= nextX; };
    const auto& decks = _track->Ledges();
    for (int i = 0; i < static_cast<int>(decks.size()); ++i)
    {
        const LedgeSpan& deck = decks[i];
        if (deck.Start <= s.X || deck.Start - ForkStep > nextX)
            continue; // nearly every one, so ask no more of it
        if (DeckRules::Of(deck.Kind).HasForkStep)
        {
            if (!crosses(deck.Start - ForkStep) && !crosses(deck.Start))
                continue;
            if (!NeedsStepHop(deck, tick))
                return false;
            StepHop(deck);
            return true;
        }
        if (!crosses(deck.Start))
            continue;
        if (deck.Kind == DeckKind::SnowTunnel)
        {
            EnterDeck(s, i);
            s.Sliding = true;
            s.SlideRemaining = std::max(s.SlideRemaining, 0.08f);
            return false;
        }
        if (deck.EnteredByGate())
        {
            PassGate(i, tick);
            return false;
        }
    }
    return false;
}

// Those who can jump take a fork's step by a jump, or stay below. Those who can't are lifted onto it, and so is
// everyone at a quay without a ferry.
bool RunnerSim::NeedsStepHop(const LedgeSpan& deck, std::int32_t tick) const
{
    return !ModsFor(_state).CanJump || (deck.Kind == DeckKind::Quay && !FerryAtQuay(deck, tick));
}

bool RunnerSim::FerryAtQuay(const LedgeSpan& deck, std::int32_t tick) const
{
    constexpr std::int32_t Stay = 24;
    const auto& ferries = _track->Profile().Ferries();
    for (int i = 0; i < static_cast<int>(ferries.size()); ++i)
    {
        if (ferries[i].Start == deck.Start && _track->FerryOnDeck(i, deck.Start + 1, tick) &&
            _track->FerryOnDeck(i, deck.Start + 1, tick + Stay))
            return true;
    }
    return false;
}

void RunnerSim::StepHop(const LedgeSpan& deck)
{
    RunnerState& s = _state;
    const float height = std::max(0.1f, deck.TopY + 0.35f - s.Y);
    LeaveGround(2);
    s.HoldTime = _p.HoldTimeMax; // nothing left to hold
    EndSlide();
    s.CrestJump = false;
    s.VelY = std::sqrt(height * _p.Gravity * 2);
}

// Through an open gate, through a closed one by force, or over it.
void RunnerSim::PassGate(int deck, std::int32_t tick)
{
    constexpr float Flight = 4.8f; // metres to the far side
    RunnerState& s = _state;
    const LedgeSpan& span = _track->Ledges()[deck];
    const bool open = _track->IsGateOpen(span.Gate, tick);
    const bool breaks = s.Transformation == ItemKind::Rock || s.BoostRemaining > 0;
    if (open || breaks)
    {
        if (!open)
        {
            _track->BreakGate(span.Gate, tick);
            ++s.GatesBroken;
        }
        EnterDeck(s, deck);
        return;
    }
    const float seconds = Flight / _p.CaveLaunchSpeed;
    const float rise = (span.OtherY + _p.CaveLaunchClearance - s.Y) / seconds + seconds * (_p.Gravity * 0.5f);
    LeaveGround(2);
    s.HoldTime = _p.HoldTimeMax;
    s.VelY = std::max(rise, s.VelY);
    s.Speed = _p.CaveLaunchSpeed;
    EndSlide();
    s.CrestJump = false;
    ++s.CaveLaunches;
}

void RunnerSim::CrossGateAirborne(float prevX, std::int32_t tick)
{
    const RunnerState& s = _state;
    if (s.LedgeIndex >= 0)
        return;
    const auto& decks = _track->Ledges();
    const auto crossed = std::find_if(decks.begin(), decks.end(),
                                      [&](const LedgeSpan& deck)
                                      { return deck.EnteredByGate() && prevX < deck.Start && deck.Start <= s.X; });
    if (crossed != decks.end() && s.Y < crossed->OtherY)
        PassGate(static_cast<int>(crossed - decks.begin()), tick);
}
}

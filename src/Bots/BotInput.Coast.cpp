/*
 * Picks the jumps, slides and dives of a bot at the set pieces of two kinds of track.
 * DecideIzlanda and DecideSahil are the ways in: each goes through its checks in a fixed order,
 * and the first one that settles the tick ends it. A true result means that the tick is decided,
 * which may be a wait with no button pressed. Signal waves, vents and surf boards are judged at
 * the ticks when the runner would get there. Whether a bot bothers comes mostly from dice, whose
 * answers are kept in _m between calls.
 */
#include <algorithm>

#include "Bots/BotInput.Rules.h"
#include "Bots/BotSenses.h"

// The set pieces of Iceland and of the Mediterranean coast.
namespace Tornik::Bots
{
using namespace Core;

namespace
{
constexpr std::int32_t SurfLandTicks = 40;
constexpr float SurfWait = 49;   // metres that a board may still be behind
constexpr float EdgeRoom = 0.6f; // metres below a floor from where one still gets onto it

// Where the next hole of a deck's floor starts; none behind the last one.
std::optional<float> NextHole(const LedgeSpan& deck, float x)
{
    // A pair whose start isn't below its end is no hole. The pairs are tried in order, so the
    // second must lie behind the first. With holes at 10 to 14 and 20 to 24, x = 12 gives 20,
    // because a hole already begun doesn't count.
    for (const auto& [start, end] : {std::pair{deck.Gap0Start, deck.Gap0End}, std::pair{deck.Gap1Start, deck.Gap1End}})
        if (start < end && x < start)
            return start;
    return {};
}

bool IsPoolOf(const WaveSpan& wave, const LedgeSpan& cave)
{
    return wave.Permanent() && cave.Start <= wave.Start && wave.End <= cave.End;
}

const WaveSpan* PoolAt(const TrackProfile& profile, const LedgeSpan& cave, float x)
{
    const auto& waves = profile.Waves();
    const auto pool = std::find_if(waves.begin(), waves.end(),
                                   [&](const WaveSpan& wave) { return IsPoolOf(wave, cave) && wave.Contains(x); });
    return pool == waves.end() ? nullptr : &*pool;
}

// As TicksTo, but multiplied out, which now and then makes a tick's difference.
std::int32_t TicksUntil(float distance, const RunnerState& s)
{
    // The floor of 1 keeps a standing runner from dividing by zero. At speed 8, 5 metres are 37.5
    // ticks, cut to 37. A negative distance gives negative ticks, so a window may start before the
    // present tick.
    return TruncateToInt(distance / std::max(s.Speed, 1.0f) * 60);
}

bool StrikesWithin(const HazardSpan& hazard, std::int32_t first, std::int32_t last)
{
    for (std::int32_t tick = first; tick <= last; ++tick)
        if (hazard.Active(tick))
            return true;
    return false;
}

// Whether no signal wave washes over the steps while the runner is on them.
bool BeachClear(const TrackQuery& track, const LedgeSpan& steps, const RunnerState& s, std::int32_t tick)
{
    constexpr std::int32_t Slack = 6;
    const auto& hazards = track.Hazards();
    for (int i = 0; i < static_cast<int>(hazards.size()); ++i)
    {
        const HazardSpan& wave = hazards[i];
        // From reaching the near edge to leaving the far one, with the slack on both sides. At
        // speed 10 and 10 metres before a wave of radius 2 that's 48 to 72 ticks, so ticks 42 to
        // 78 from now must be quiet.
        if (track.Profile().IsSignalWave(i) && steps.Contains(wave.X) &&
            StrikesWithin(wave, tick - Slack + TicksUntil(wave.X - wave.Radius - s.X, s),
                          tick + Slack + TicksUntil(wave.X + wave.Radius - s.X, s)))
            return false;
    }
    return true;
}

bool OverPierHole(const TrackQuery& track, const RunnerState& s)
{
    return std::any_of(track.Ledges().begin(), track.Ledges().end(),
                       [&](const LedgeSpan& pier)
                       {
                           // Only the second hole counts, without its last two metres. With a hole
                           // from 30 to 36 and the floor at 4, X must be between 29.5 and 34 and Y
                           // above 3.4.
                           return pier.Kind == DeckKind::Pier && pier.Gap1End > pier.Gap1Start &&
                                  pier.Gap1Start - 0.5f < s.X && s.X < pier.Gap1End - 2 && s.Y > pier.TopY - EdgeRoom;
                       });
}

// A second jump, out of a pool or over the second hole of a rift.
bool NeedsSecondJump(const TrackQuery& track, const RunnerState& s)
{
    for (const LedgeSpan& deck : track.Ledges())
    {
        if (deck.Kind == DeckKind::CaveLedge && s.Y < deck.TopY - EdgeRoom)
        {
            const WaveSpan* const pool = PoolAt(track.Profile(), deck, s.X);
            if (pool && pool->End - s.X > s.Speed * 0.25f)
                return true;
        }
        if (deck.Kind == DeckKind::RiftRim && deck.Gap1Start - 1 < s.X && s.X < deck.Gap1End - 1 &&
            s.Y > deck.TopY - EdgeRoom)
            return true;
    }
    return false;
}
}

bool BotInput::DecideIzlanda(const RunnerState& s, const TrackQuery& track, std::int32_t tick, RunnerInputFrame& frame)
{
    if (s.StunRemaining > 0)
        return false;
    // Tap stands last because it writes to the frame: nothing is pressed unless the runner has
    // used exactly one jump and is already falling.
    if (!s.Grounded)
        return s.JumpsUsed == 1 && s.VelY < 0 && NeedsSecondJump(track, s) && Tap(frame);
    if (DecideCreek(s, track, tick, frame) || DecideScree(s, track, frame))
        return true;
    if (const LedgeSpan* const deck = DeckUnder(s, track))
    {
        const std::optional<float> hole = NextHole(*deck, s.X);
        // On any deck the decision ends here, so the decks further on aren't looked at until the
        // runner is off it.
        return deck->Kind == DeckKind::RiftRim && hole && JustAhead(*hole - s.X, s) && JumpAtOnce(frame);
    }

    for (const LedgeSpan& deck : track.Ledges())
    {
        if (deck.Kind == DeckKind::CaveLedge && deck.Start < s.X && s.X < deck.End)
            return DecidePools(s, track, deck, frame);
        const float ahead = deck.Start - s.X;
        // The first deck close enough has the last word, even if the answer is no.
        if (TrackProfile::IzlandaWalkIn(deck.Kind) && ahead >= 0 && Within(ahead, s, 0.35f, 1))
            return DecideWalkIn(s, track, deck, tick, frame);
    }
    return false;
}

// Below a cave ledge one jumps into the pools.
bool BotInput::DecidePools(const RunnerState& s, const TrackQuery& track, const LedgeSpan& cave,
                           RunnerInputFrame& frame)
{
    const auto& waves = track.Profile().Waves();
    const bool poolAhead =
        std::any_of(waves.begin(), waves.end(),
                    [&](const WaveSpan& wave) { return IsPoolOf(wave, cave) && JustAhead(wave.Start - s.X, s); });
    // With no pool just ahead, being in one still returns true, with the frame left alone.
    return poolAhead ? JumpAtOnce(frame) : PoolAt(track.Profile(), cave, s.X) != nullptr;
}

bool BotInput::DecideWalkIn(const RunnerState& s, const TrackQuery& track, const LedgeSpan& deck, std::int32_t tick,
                            RunnerInputFrame& frame)
{
    const bool steps = deck.Kind == DeckKind::BasaltSteps;
    const float chanceForBoxes = s.HeldItem == ItemKind::None ? 0.35f : 0.1f;
    const float chance = steps || deck.Kind == DeckKind::CaveLedge ? _profile.ItemSmartChance : chanceForBoxes;
    // The roll comes first and is tied to the deck's start. The waves are looked at anew on each
    // call, so a washed beach only puts the dive off.
    return DecideOnce(_m.IzDeckHandled, _m.IzDive, deck.Start, chance) &&
           (!steps || BeachClear(track, deck, s, tick)) && Dive(deck.Start - s.X, s, frame);
}

// Over a sulfur vent that will blow.
bool BotInput::DecideCreek(const RunnerState& s, const TrackQuery& track, std::int32_t tick, RunnerInputFrame& frame)
{
    constexpr float Room = 0.3f;
    if (track.Profile().Screes().empty())
        return false;
    const auto& hazards = track.Hazards();
    const auto vent = std::find_if(hazards.begin(), hazards.end(),
                                   [&](const HazardSpan& hazard)
                                   {
                                       return hazard.Kind == HazardKind::SulfurVent && !hazard.OnDeck() &&
                                              hazard.X > s.X && Within(hazard.X - s.X, s, 0.3f, hazard.Radius);
                                   });
    if (vent == hazards.end() || !DecideOnce(_m.CreekHandled, _m.CreekWill, vent->X, Dodge(s)))
        return false;
    const float ahead = vent->X - s.X;
    // From 0.3 metres before the vent's near edge to as much past the far one. With 5 metres to
    // go, radius 1 and speed 10 that's 22 to 37 ticks from now. A quiet vent leaves the will as it
    // is, for another look later.
    if (!StrikesWithin(*vent, tick + TicksUntil(ahead - vent->Radius - Room, s),
                       tick + TicksUntil(ahead + vent->Radius + Room, s)))
        return false;
    // Used up by the jump, so that the same vent doesn't cause another one.
    _m.CreekWill = false;
    return HeldJump(frame);
}

bool BotInput::DecideScree(const RunnerState& s, const TrackQuery& track, RunnerInputFrame& frame)
{
    for (const ScreeSpan& scree : track.Profile().Screes())
    {
        const float ahead = scree.Start - s.X;
        if (!s.Sliding && ahead > 0 && Within(ahead, s, 0.1f, 0.3f) &&
            DecideOnce(_m.ScreeHandled, _m.ScreeWill, scree.Start, _profile.ItemSmartChance))
            return Slide(frame);
    }
    return false;
}

bool BotInput::DecideSahil(const RunnerState& s, const TrackQuery& track, std::int32_t tick, RunnerInputFrame& frame)
{
    if (DecideBeachBallDodge(s, track, tick, frame))
        return true;
    if (s.StunRemaining > 0)
        return false;
    const LedgeSpan* const deck = DeckUnder(s, track);
    if (!s.Grounded)
        return s.JumpsUsed == 1 && s.VelY < 0 && !deck && OverPierHole(track, s) && Tap(frame);
    // A deck with holes settles the tick here; one without lets the harbor and surf checks follow.
    if (deck && deck->HasGaps())
    {
        const std::optional<float> hole = NextHole(*deck, s.X);
        return hole && JustAhead(*hole - s.X, s) && HeldJump(frame);
    }
    // Three answers: an empty one goes on to the surf, while false is a decision to press nothing
    // and ends here.
    if (const std::optional<bool> decided = DecideHarbor(s, track, frame))
        return *decided;
    return DecideSurf(s, track, tick, frame);
}

// Onto a wharf, or from the water beside it over the boats.
std::optional<bool> BotInput::DecideHarbor(const RunnerState& s, const TrackQuery& track, RunnerInputFrame& frame)
{
    const auto& boats = track.Profile().Ferries();
    // The first boat stands for them all: if it doesn't bob, there's no harbor to decide on. The
    // test for empty must come before boats[0].
    if (s.LedgeIndex >= 0 || boats.empty() || boats[0].Bob <= 0)
        return {};
    for (const LedgeSpan& wharf : track.Ledges())
    {
        if (wharf.Kind != DeckKind::Wharf)
            continue;
        const float ahead = wharf.Start - s.X;
        if (ahead > 0 && Within(ahead, s, 0.35f, 1))
            return DecideOnce(_m.HarborHandled, _m.HarborWill, wharf.Start, _profile.ItemSmartChance) &&
                   Dive(ahead, s, frame);
        if (ahead >= 0 || s.X >= wharf.End)
            continue;
        if (s.FerryIndex >= 0)
        {
            const float toBow = boats[s.FerryIndex].End - s.X;
            return toBow > 0 && Within(toBow, s, 0.1f, 0.3f) && HeldJump(frame);
        }
        if (s.InWave && ClimbBoat(s, boats, frame))
            return true;
    }
    return {};
}

// Up from below a boat, or onto one just ahead.
bool BotInput::ClimbBoat(const RunnerState& s, std::span<const FerrySpan> boats, RunnerInputFrame& frame)
{
    for (const FerrySpan& boat : boats)
    {
        const float ahead = boat.Start - s.X;
        if (ahead < 0 && s.X < boat.End - 2)
            return Tap(frame);
        if (ahead > -1 && Within(ahead, s, 0.12f, 0.3f))
            return HeldJump(frame);
    }
    return false;
}

bool BotInput::DecideSurf(const RunnerState& s, const TrackQuery& track, std::int32_t tick, RunnerInputFrame& frame)
{
    const auto& boards = track.Profile().Ferries();
    bool comesUp = false;
    for (std::int32_t i = 0; i < static_cast<std::int32_t>(boards.size()); ++i)
    {
        const FerrySpan& board = boards[i];
        if (!board.Surf || s.FerryIndex >= 0 || s.X < board.Start - 6 || s.X > board.End - 12)
            continue;
        // A refused board ends the search and drops a comesUp found earlier.
        if (!DecideOnce(_m.SurfHandled, _m.SurfWill, board.Start, _profile.ItemSmartChance))
            return false;
        // Where a jump made now comes down: at speed 12, 40 ticks carry 8 metres.
        const float landing = s.X + s.Speed * static_cast<float>(SurfLandTicks) / 60;
        const float deck = track.FerryDeckStart(i, tick + SurfLandTicks);
        // The board is taken at the landing tick and must reach half a metre beyond the landing
        // both ways. For a landing at 108 it has to cover 107.5 to 108.5.
        if (board.Present(tick + SurfLandTicks) && deck <= landing - 0.5f && deck + board.DeckLength >= landing + 0.5f)
            return HeldJump(frame);
        const float behind = s.X - track.FerryDeckStart(i, tick);
        // A board less than 49 metres behind makes the result true with nothing pressed, so the
        // bot waits for it.
        comesUp = comesUp || (board.Present(tick) && behind > 0 && behind < SurfWait);
    }
    return comesUp;
}

// Over a low ball, under a high one.
bool BotInput::DecideBeachBallDodge(const RunnerState& s, const TrackQuery& track, std::int32_t tick,
                                    RunnerInputFrame& frame)
{
    constexpr float ReactSeconds = 0.35f;
    constexpr std::int32_t PauseTicks = 60;
    if (!s.Grounded || IsUntouchable(s))
        return false;
    const BotSenses::BallCrossing ball = BotSenses::BeachBallCrossing(s, track);
    if (ball.Seconds > ReactSeconds)
        return false;
    // One roll serves for a while, or a bot that asks at each tick would sooner or later always
    // dodge. A roll at tick 100 holds to tick 160; from 161 on a new one is made.
    if (tick - _m.BallDodgeTick > PauseTicks)
    {
        _m.BallDodgeTick = tick;
        _m.BallDodgeWill = Chance(Dodge(s));
    }
    if (!_m.BallDodgeWill)
        return false;
    if (ball.Low)
        return HeldJump(frame);
    return s.Sliding || Slide(frame);
}
}

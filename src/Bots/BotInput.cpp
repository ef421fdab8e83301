/*
 * Turns what a bot sees into one frame of buttons per tick. Next lets NextMove walk the decisions
 * by rank, then adds the step up to a fork deck and the timed duck, which run whichever decision
 * took charge. Plans that outlast a tick, such as a jump to come or a button still held, live in
 * _m along with the dice. SaveState and LoadState copy just that memory, so a restored bot must
 * have been built with the same profile and seed. The small helpers at the end are shared by the
 * decisions.
 */
#include "Bots/BotInput.h"

#include <algorithm>
#include <bit>
#include <utility>

#include "Bots/BotInput.Rules.h"
#include "Core/Race/RunnerSim.h"

namespace Tornik::Bots
{
using namespace Core;

namespace
{
// For a runner with an ash cloud before its eyes.
constexpr float AshLookFactor = 0.5f;
constexpr float AshDodgeFactor = 0.5f;
// Timed ducks that go wrong: pressed so many ticks before contact.
constexpr std::int32_t SavusEarlyMin = 22;
constexpr std::int32_t SavusEarlySpan = 24;
constexpr std::int32_t SavusSpreadDraws = 4;
}

BotInput::BotInput(BotProfile profile, std::uint32_t seed) : _profile(std::move(profile)), _forkSeed(seed), _m(seed) {}

RunnerInputFrame BotInput::Next(const RunnerState& s, const TrackQuery& track, std::int32_t tick)
{
    if (s.Finished)
        return {};
    Frame frame = NextMove(s, track, tick);
    // Must follow NextMove, since it holds back when a jump or slide is already in the frame.
    JumpForkStep(s, track, frame);
    DecideSavus(s, tick, frame);
    return frame;
}

// The order says what matters more when two things come at once.
RunnerInputFrame BotInput::NextMove(const RunnerState& s, const TrackQuery& track, std::int32_t tick)
{
    Frame frame;
    const auto any = [&](std::initializer_list<Decision> decisions)
    {
        // Stops at the first decision that answers true. Those behind it aren't called and throw
        // no dice, so reordering a list changes the race.
        return std::any_of(decisions.begin(), decisions.end(),
                           [&](Decision decide) { return (this->*decide)(s, track, tick, frame); });
    };

    // Runs ahead of the list and can't end the tick.
    if (track.Items())
        DecideBoxV5(s, track, tick, frame);
    if (s.Transformation == ItemKind::Balloon)
    {
        DecideBalloon(s, track, frame);
        return frame;
    }
    if (any({&BotInput::DecideKuzey, &BotInput::DecideVolkan, &BotInput::DecideIzlanda, &BotInput::DecideSahil}))
        return frame;
    if (s.Grounded && any({&BotInput::DecideKis, &BotInput::DecideFerry}))
        return frame;
    if (DecideDeckChain(s, track, tick, frame))
        return frame;

    if (s.Grounded)
    {
        if (any({&BotInput::DecideLedge, &BotInput::DecideSkiJump}))
            return frame;
        // Reached only on the ground, once no earlier decision has claimed the tick.
        _m.SlammedThisAir = false;
        if (any({&BotInput::DecideDodge, &BotInput::HandleHazard, &BotInput::HandleWave, &BotInput::HandleObstacle}))
            return frame;
        PlanGroundJump(s, track, tick);
    }
    else
    {
        if (any({&BotInput::DecideSkiAir, &BotInput::DecideFerryAir}))
            return frame;
        DecideAirborne(s, track, tick, frame);
    }
    // A tick that returned further up neither presses the planned jump nor counts down the hold.
    PressPlannedJump(s, tick, frame);
    return frame;
}

void BotInput::PressPlannedJump(const RunnerState& s, std::int32_t tick, RunnerInputFrame& frame)
{
    // A jump that falls due in the air stays planned until the runner is down again.
    if (_m.PendingJumpAt >= 0 && tick >= _m.PendingJumpAt && s.Grounded)
    {
        Jump(frame, _m.PendingJumpIsGap ? HoldTicks : HopHoldTicks);
        _m.PendingJumpAt = -1;
    }
    // Also runs in the tick of the press, so a planned gap jump is held for 13 ticks with that one
    // included.
    if (_m.HoldRemaining > 0)
    {
        --_m.HoldRemaining;
        frame.JumpHeld = true;
    }
}

// Up the low step onto a deck that branches off the road.
void BotInput::JumpForkStep(const RunnerState& s, const TrackQuery& track, RunnerInputFrame& frame) const
{
    if (!s.Grounded || s.LedgeIndex >= 0 || s.FerryIndex >= 0 || s.Sliding || frame.SlidePressed || frame.JumpPressed)
        return;
    const auto isStep = [&](const LedgeSpan& deck)
    {
        const float ahead = deck.Start - s.X;
        return (TrackProfile::ForkStepDeck(deck.Kind) || deck.Kind == DeckKind::SnowTunnel) && ahead > 0 &&
               Within(ahead, s, 0.15f, 0.3f);
    };
    frame.JumpPressed = std::any_of(track.Ledges().begin(), track.Ledges().end(), isStep);
}

// A timed duck dodges an attack. How well the bot times it is settled when it first notices the attack.
void BotInput::DecideSavus(const RunnerState& s, std::int32_t tick, RunnerInputFrame& frame)
{
    static const std::int32_t aimBefore = ItemSystem::DodgeAimBeforeTicks(ItemTuning());
    if (s.ThreatContactTick < 0)
        return;
    const auto kind = static_cast<std::int32_t>(s.ThreatKind);
    // Trigger tick, sender and kind together tell one attack from another. A change in any of them
    // throws new dice.
    if (s.ThreatTriggerTick != _m.SavusTrigger || s.ThreatFrom != _m.SavusFrom || kind != _m.SavusKind)
    {
        _m.SavusTrigger = s.ThreatTriggerTick;
        _m.SavusFrom = s.ThreatFrom;
        _m.SavusKind = kind;
        _m.SavusDone = false;
        // A duck that succeeds here is aimed near the best moment. Otherwise half the bots don't
        // duck at all, and the rest do so at least SavusEarlyMin ticks ahead.
        if (Chance(_profile.SavusChance))
        {
            _m.SavusOffset = aimBefore;
            // Several small draws add up, so most ducks land near the aim. With a spread of 2 each
            // shifts it by -2 to 2, the four together by 8 at most.
            for (int i = 0; i < SavusSpreadDraws; ++i)
                _m.SavusOffset -= _m.Rng.NextInt(2 * _profile.SavusSpreadTicks + 1) - _profile.SavusSpreadTicks;
        }
        else
            _m.SavusOffset = Chance(0.5f) ? BotMemory::Never : SavusEarlyMin + _m.Rng.NextInt(SavusEarlySpan);
    }
    // Never is tested before the subtraction, which would overflow with it. A duck whose tick has
    // already gone by is pressed at once.
    if (_m.SavusDone || _m.SavusOffset == BotMemory::Never || tick < s.ThreatContactTick - _m.SavusOffset)
        return;
    _m.SavusDone = true;
    frame.SlamPressed = true;
    frame.SlidePressed = true;
}

std::int32_t BotInput::StateSize() const
{
    return std::tuple_size_v<BotMemory::Words>;
}

// The caller provides room for StateSize() words.
void BotInput::SaveState(std::uint32_t* words) const
{
    std::ranges::copy(std::bit_cast<BotMemory::Words>(_m), words);
}

void BotInput::LoadState(const std::uint32_t* words)
{
    BotMemory::Words saved;
    std::copy_n(words, saved.size(), saved.begin());
    _m = std::bit_cast<BotMemory>(saved);
}

float BotInput::Lookahead(const RunnerState& s) const
{
    // At speed 10 and 0.8 seconds the bot sees 8 metres ahead, in the ash 4.
    return s.Speed * _profile.LookaheadSeconds * (s.AshBlindTicks < 1 ? 1 : AshLookFactor);
}

float BotInput::Dodge(const RunnerState& s) const
{
    return _profile.DodgeChance * (s.AshBlindTicks < 1 ? 1 : AshDodgeFactor);
}

const MovementParams& BotInput::MovementOf(const RunnerState& s, const TrackQuery& track)
{
    static const MovementParams usual;
    if (track.Items())
        for (const RunnerSim* const runner : track.Items()->Runners())
            if (&runner->State() == &s)
                return runner->Params();
    return usual;
}

std::int32_t BotInput::TicksTo(float distance, const RunnerState& s)
{
    // The floor of 1 avoids dividing by zero: for a standing runner, 5 metres count as 5 seconds.
    return WholeTicks(distance / std::max(s.Speed, 1.0f));
}

bool BotInput::Jump(RunnerInputFrame& frame, std::int32_t holdTicks)
{
    frame.JumpPressed = true;
    _m.HoldRemaining = holdTicks;
    return true;
}

bool BotInput::HeldJump(RunnerInputFrame& frame)
{
    frame.JumpHeld = true;
    return Jump(frame, HoldTicks);
}

// Drops the planned jump, which would otherwise follow as a second one after landing.
bool BotInput::JumpAtOnce(RunnerInputFrame& frame)
{
    _m.PendingJumpAt = -1;
    return HeldJump(frame);
}

// The hold of 0 also cuts short whatever an earlier jump left in HoldRemaining.
bool BotInput::Hop(RunnerInputFrame& frame)
{
    _m.PendingJumpAt = -1;
    return Jump(frame, 0);
}

bool BotInput::Tap(RunnerInputFrame& frame)
{
    frame.JumpPressed = true;
    return true;
}

bool BotInput::Slide(RunnerInputFrame& frame)
{
    frame.SlidePressed = true;
    return true;
}

// Answers false while the deck is still too far off, so the caller asks again next tick.
bool BotInput::Dive(float ahead, const RunnerState& s, RunnerInputFrame& frame)
{
    return !s.Sliding && Within(ahead, s, 0.15f, 0.5f) && Slide(frame);
}
}

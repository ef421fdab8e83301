#include <algorithm>
#include <cmath>

#include "Core/Race/DMath.h"
#include "Core/Race/RunnerSim.h"
#include "Core/Race/Timers.h"
#include "Core/Track/DeckRules.h"
#include "Core/Track/TrackQuery.h"

namespace Tornik::Core
{
namespace
{
constexpr float DeckDepth = 0.6f; // from where a deck is stood on to its underside
constexpr float TopSlack = 0.05f;

// Coming up the step of a fork, whose deck a runner must not bump its head on.
bool FromForkStep(const LedgeSpan& deck, const RunnerState& state)
{
    return DeckRules::Of(deck.Kind).HasForkStep && state.X <= deck.Start + 2 && state.Y >= deck.TopY - 0.8f - 0.25f;
}
}

void RunnerSim::StepAirborne(const RunnerInputFrame& input, std::int32_t tick)
{
    RunnerState& s = _state;
    const Mods& mods = ModsFor(s);
    s.InWave = false;
    s.AirTime += FixedDeltaTime;

    if (input.JumpPressed && mods.CanJump && s.JumpsUsed <= 1 && !s.Slamming)
    {
        s.CrestJump = false;
        s.JumpsUsed = 2;
        s.HoldTime = 0;
        s.VelY = _p.DoubleJumpImpulse;
    }
    if (input.SlamPressed && !s.Slamming)
    {
        if (TuckOverGap(tick))
            s.TuckTick = tick;
        else if (s.Y - SlamFloorY(*_track, s, tick) >= _p.SlamMinHeight)
        {
            s.Slamming = true;
            s.VelY = -_p.SlamSpeed;
        }
    }

    const bool held = input.JumpHeld || s.AutoHoldRemaining > 0;
    CountDown(s.AutoHoldRemaining);
    float gravity = 1;
    if (!s.Slamming)
    {
        if (held && s.JumpsUsed >= 1 && s.HoldTime < _p.HoldTimeMax && s.VelY > 0)
        {
            gravity = _p.JumpHoldGravityScale;
            s.HoldTime += FixedDeltaTime;
        }
        else if (s.CrestJump)
            gravity = _p.CrestJumpGravityScale;
    }
    if (s.GlideRemaining > 0)
    {
        CountDown(s.GlideRemaining);
        if (s.VelY < 0)
            gravity = std::min(gravity, _p.GlideGravityScale);
    }

    const float prevX = s.X;
    const float prevY = s.Y;
    s.X += s.Speed * FixedDeltaTime * Pull();
    const bool updraft = _track->IsUpdraftAt(s.X);
    s.VelY -= (updraft ? _p.UpdraftGravityFactor : 1) * (gravity * _p.Gravity * mods.GravityScale) * FixedDeltaTime;
    if (updraft && held)
        s.VelY += _p.UpdraftLift * FixedDeltaTime;
    s.Y += s.VelY * FixedDeltaTime;

    CrossGateAirborne(prevX, tick);
    if (const LedgeSpan* const tunnel = EnclosedDeck())
        StepTunnelAir(*tunnel);
    else if (!TryLandOnFerry(prevY, tick) && !TryLandOnLedge(prevY))
        LandOrFall(prevX, prevY);
}

void RunnerSim::LandOrFall(float prevX, float prevY)
{
    constexpr float Surface = 0.5f;
    RunnerState& s = _state;
    const float ground = _track->HeightAt(s.X);
    if (!_track->HasGround(s.X))
    {
        if (s.Y < ground - _p.FallDepth)
            Fall();
        return;
    }
    if (s.Y > ground)
        return;
    const bool cameDown = s.VelY <= 0 && prevY >= ground - Surface;
    const bool ranIntoRise = _track->HasGround(prevX);
    const bool caughtEdge = s.Y >= ground - _p.EdgeCatch;
    if (cameDown || ranIntoRise || caughtEdge)
        Land(ground, false);
    else
        Fall(); // against the wall of the gap
}

// Grades the landing and pays for it with speed and combo.
void RunnerSim::Land(float ground, bool onDeck)
{
    RunnerState& s = _state;
    const float slope = onDeck ? 0 : _track->SlopeAt(s.X);
    const float groundAngle = DMath::Atan(slope) / DegToRad;
    const float flightAngle = DMath::Atan2(s.VelY, std::max(s.Speed, 0.01f));
    const Mods& mods = ModsFor(s);

    s.Grounded = true;
    s.Y = ground;
    s.JumpsUsed = 0;
    s.CrestJump = false;
    s.Vaulting = false;
    ++s.LandingCount;

    if (s.Slamming && mods.SlamBonus)
    {
        const float downhill = std::clamp(-slope / std::sqrt(slope * slope + 1) * 2, 0.0f, 1.0f);
        const float bonus = _p.SlamBonusMin + downhill * (_p.SlamBonusMax - _p.SlamBonusMin);
        s.Speed = std::min(s.Speed + bonus, std::max(s.Speed, _p.BaseSpeed + _p.SlamSpeedBand));
    }

    if (groundAngle >= _p.BadUphillAngleDeg && !_track->Profile().InDrawExitGap(s.X))
    {
        s.LastLanding = LandingQuality::Bad;
        s.Combo = 0;
        s.Speed *= 1 - _p.BadLandingPenalty;
    }
    else if (mods.PerfectBonus && groundAngle <= -_p.PerfectDownhillAngleDeg &&
             std::abs(flightAngle / DegToRad - groundAngle) <= _p.PerfectLandingAngleDeg)
    {
        s.LastLanding = LandingQuality::Perfect;
        ++s.PerfectLandings;
        s.Combo = std::min(s.Combo + 1, _p.ComboMax);
        s.Speed *= 1 + _p.PerfectLandingBonus;
    }
    else
        s.LastLanding = LandingQuality::Neutral;
    if (_track->OnCollapsedBridge(s.X))
        s.LastLanding = LandingQuality::Neutral;

    s.Slamming = false;
    s.VelY = 0;
    s.Speed = std::clamp(s.Speed, _p.MinSpeed, _p.MaxSpeed);
}

bool RunnerSim::TryLandOnLedge(float prevY)
{
    RunnerState& s = _state;
    const int index = _track->LedgeAt(s.X);
    if (index < 0 || !CanLandOnDeck(*_track, s, index, s.X))
        return false;
    const LedgeSpan& deck = _track->Ledges()[index];
    if (s.VelY > 0)
    {
        const float underside = deck.TopY - DeckDepth;
        const float highest = underside - LedgeHeadRoom - BodyHeight();
        const bool open = DeckRules::Of(deck.Kind).IsOpenBelow || FromForkStep(deck, s);
        if (!open && s.Y < underside && s.Y > highest)
        {
            if (s.Vaulting)
                s.Y = highest; // and on below the deck: a vault cut short would end in its bar
            else
                s.VelY = 0;
        }
        return false;
    }
    if (prevY < deck.TopY - TopSlack || s.Y > deck.TopY + LedgeLandTolerance || s.Y < deck.TopY - LedgeLandTolerance)
        return false;
    EnterDeck(s, index);
    Land(deck.TopY, true);
    return true;
}

// Inside a closed deck there's no way out upwards.
void RunnerSim::StepTunnelAir(const LedgeSpan& deck)
{
    RunnerState& s = _state;
    const float ceiling = deck.TopY + deck.Ceiling - BodyHeight();
    if (s.Y > ceiling)
    {
        s.Y = ceiling;
        s.VelY = std::min(s.VelY, 0.0f);
    }
    if (s.Y <= deck.TopY && s.VelY <= 0)
        Land(deck.TopY, true);
}

float RunnerSim::SlamFloorY(const TrackQuery& track, const RunnerState& state, std::int32_t tick)
{
    if (state.LedgeIndex >= 0)
    {
        const LedgeSpan& deck = track.Ledges()[state.LedgeIndex];
        if (deck.Enclosed() && deck.Contains(state.X))
            return deck.TopY;
    }
    const float ground = track.HeightAt(state.X);
    const std::optional<float> deck = TryDeckBelow(track, state, state.X, tick, true);
    if (!deck || (track.HasGround(state.X) && ground >= *deck))
        return ground;
    return *deck;
}

std::optional<float> RunnerSim::TryDeckBelow(const TrackQuery& track, const RunnerState& state, float x,
                                             std::int32_t tick, bool landableOnly)
{
    std::optional<float> top;
    const int ledge = track.LedgeAt(x);
    if (ledge >= 0 && CanLandOnDeck(track, state, ledge, x) && state.Y >= track.Ledges()[ledge].TopY - TopSlack)
        top = track.Ledges()[ledge].TopY;

    const auto& ferries = track.Profile().Ferries();
    for (int i = 0; i < static_cast<int>(ferries.size()); ++i)
    {
        const FerrySpan& ferry = ferries[i];
        if (x <= ferry.Start || x >= ferry.End || !track.FerryOnDeck(i, x, tick))
            continue;
        if (landableOnly && ferry.Rack && !RackAtStation(track, i, tick))
            continue;
        const float ferryTop = track.FerryTopY(i, tick);
        if (state.Y >= ferryTop - TopSlack && (!top || ferryTop > *top))
            top = ferryTop;
    }
    return top;
}

// With an attack under way, ducking over a gap only dodges: a slam would end in the gap.
bool RunnerSim::TuckOverGap(std::int32_t tick) const
{
    return _state.ThreatContactTick >= 0 &&
           (GapBelow(_state.X, tick) || GapBelow(_state.X + _state.Speed * TuckLookSeconds, tick));
}

bool RunnerSim::GapBelow(float x, std::int32_t tick) const
{
    return !_track->HasGround(x) && !TryDeckBelow(*_track, _state, x, tick, false);
}
}

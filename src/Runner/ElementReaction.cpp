#include "Runner/ElementReaction.h"

#include <array>
#include <cmath>
#include <utility>

#include "Engine/Math/Vectors.h"

namespace Tornik::Runner
{
using Core::Element;

namespace
{
using Kind = ElementReaction::Kind;

constexpr float MinSeconds = 0.35f;
constexpr float CrushIn = 0.08f; // seconds until flat
constexpr float SpinTurnsPerSecond = 2.5f;
constexpr float SpinSettle = 720; // degrees a second
constexpr float FirstCue = 0.15f; // seconds
constexpr float TripBack = 62;    // degrees
constexpr float TripFront = 30;
constexpr float TripIn = 0.12f; // seconds
constexpr float BonkDepth = 0.45f;
constexpr float BonkSeconds = 0.14f;
constexpr float OuchSeconds = 0.42f;
constexpr float OuchHeight = 0.55f; // metres
constexpr float OuchStretch = 0.22f;
constexpr float OuchLanding = 0.3f;
constexpr float MaxSubstep = 1.0f / 60;

// What comes off the runner while it lasts, and how often.
struct Trickle
{
    float Every = 0; // seconds; 0: nothing
    ReactionCue Cue = ReactionCue::Gust;
};
Trickle TrickleOf(Kind kind)
{
    switch (kind)
    {
    case Kind::Soak:
        return {0.11f, ReactionCue::Drip};
    case Kind::Sick:
        return {0.15f, ReactionCue::Bubble};
    case Kind::Spin:
        return {0.1f, ReactionCue::Gust};
    case Kind::Shadow:
        return {0.13f, ReactionCue::Wisp};
    case Kind::Metal:
        return {0.22f, ReactionCue::Bolt};
    case Kind::Leaves:
        return {0.12f, ReactionCue::Leaf};
    default:
        return {};
    }
}

bool DrivesCrush(Kind kind)
{
    return kind == Kind::Crush || kind == Kind::Bonk || kind == Kind::Ouch;
}
}

ElementReaction::Kind ElementReaction::For(Element element)
{
    constexpr std::array kinds = {Kind::Soak,  Kind::None, Kind::Sick,   Kind::None,  Kind::Ice,
                                  Kind::Crush, Kind::Spin, Kind::Shadow, Kind::Metal, Kind::Leaves};
    const auto index = static_cast<std::size_t>(element);
    return index < kinds.size() ? kinds[index] : Kind::None;
}

bool ElementReaction::Begin(Kind kind, float seconds, float side)
{
    if (!(seconds > 0) || kind == Kind::None)
        return false;
    if (_kind != Kind::None)
        End(false);
    _kind = kind;
    _time = 0;
    _sawStun = false;
    _nextCue = FirstCue;
    _end = std::max(MinSeconds, seconds);
    if (kind == Kind::Ice)
        _body.SetIce(true);
    if (DrivesCrush(kind))
        _crush.IsLoose = false;
    if (kind == Kind::Spin)
        _isSettling = false;
    if (kind == Kind::Trip)
    {
        _tip.IsLoose = false;
        _tipTarget = side >= 0 ? TripBack : -TripFront;
        _body.SetTripPose(side >= 0 ? 1 : -1);
    }
    return true;
}

void ElementReaction::Step(float dt, bool isStunned)
{
    if (_kind != Kind::None)
    {
        _sawStun = _sawStun || isStunned;
        _time += dt;
        Drive(dt);
        const Trickle trickle = TrickleOf(_kind);
        _nextCue -= dt;
        if (trickle.Every > 0 && _nextCue <= 0)
        {
            _nextCue += trickle.Every;
            _body.PlayCue(trickle.Cue);
        }
        const bool isShort =
            (_kind == Kind::Bonk && _time >= BonkSeconds) || (_kind == Kind::Ouch && _time >= OuchSeconds);
        if (isShort || (_sawStun && !isStunned) || _time >= _end)
            End(true);
    }
    if (_crush.IsLoose && !DrivesCrush(_kind))
    {
        _crush.Step(dt, 260, 11, 0.002f, 0.02f);
        _body.SetCrush(_crush.Value);
    }
    if (_isSettling && _kind != Kind::Spin)
    {
        const float spin = MoveTowards(_spin, _spinTarget, SpinSettle * dt);
        _isSettling = spin != _spinTarget;
        SetSpin(_isSettling ? spin : 0);
    }
    if (_tip.IsLoose && _kind != Kind::Trip)
    {
        _tip.Step(dt, 150, 13, 0.2f, 2);
        _body.SetTip(_tip.Value);
    }
}

void ElementReaction::Drive(float dt)
{
    switch (_kind)
    {
    case Kind::Crush:
        SetCrush(MoveTowards(_crush.Value, 1, dt / CrushIn));
        break;
    case Kind::Bonk:
        SetCrush(MoveTowards(_crush.Value, BonkDepth, dt / (0.4f * BonkSeconds)));
        break;
    case Kind::Ouch:
    {
        const float part = Clamp01(_time / OuchSeconds);
        SetLift(4 * OuchHeight * part * (1 - part));
        SetCrush(-OuchStretch * std::sin(Pi * part));
        break;
    }
    case Kind::Spin:
    {
        const float left = 1 - Clamp01(_time / _end);
        SetSpin(_spin + dt * SpinTurnsPerSecond * 360 * (0.35f + 0.65f * left * left));
        break;
    }
    case Kind::Trip:
        SetTip(MoveTowards(_tip.Value, _tipTarget, std::abs(_tipTarget) * dt / TripIn));
        break;
    default:
        break;
    }
}

// What it was goes first: what follows may ask.
void ElementReaction::End(bool withCue)
{
    const Kind ended = std::exchange(_kind, Kind::None);
    switch (ended)
    {
    case Kind::Ice:
        _body.SetIce(false);
        if (withCue)
            _body.PlayCue(ReactionCue::Shatter);
        break;
    case Kind::Crush:
        _crush.Let();
        if (withCue)
            _body.PlayCue(ReactionCue::PopBack);
        break;
    case Kind::Spin:
        _isSettling = true;
        _spinTarget = std::ceil(_spin / 360 - 0.0001f) * 360;
        break;
    case Kind::Ouch:
        SetLift(0);
        SetCrush(OuchLanding);
        _crush.Let();
        break;
    case Kind::Bonk:
        _crush.Let();
        break;
    case Kind::Trip:
        _tip.Let();
        _body.SetTripPose(0);
        break;
    default:
        break;
    }
}

void ElementReaction::Reset()
{
    const Kind ended = std::exchange(_kind, Kind::None);
    if (ended == Kind::Ice)
        _body.SetIce(false);
    if (ended == Kind::Trip)
        _body.SetTripPose(0);
    _crush.IsLoose = _tip.IsLoose = _isSettling = false;
    _crush.Speed = _tip.Speed = 0;
    if (_crush.Value != 0)
        SetCrush(0);
    if (_spin != 0)
        SetSpin(0);
    if (_lift != 0)
        SetLift(0);
    if (_tip.Value != 0)
        SetTip(0);
}

void ElementReaction::Spring::Let()
{
    Speed = 0;
    IsLoose = true;
}

void ElementReaction::Spring::Step(float dt, float stiffness, float damping, float stillValue, float stillSpeed)
{
    for (float left = dt; left > 0; left -= MaxSubstep)
    {
        const float step = std::min(left, MaxSubstep);
        Speed += step * (-stiffness * Value - damping * Speed);
        Value += step * Speed;
    }
    if (std::abs(Value) < stillValue && std::abs(Speed) < stillSpeed)
        *this = {};
}

void ElementReaction::SetCrush(float amount)
{
    _crush.Value = amount;
    _body.SetCrush(amount);
}
void ElementReaction::SetSpin(float degrees)
{
    _spin = degrees;
    _body.SetSpin(degrees);
}
void ElementReaction::SetLift(float meters)
{
    _lift = meters;
    _body.SetLift(meters);
}
void ElementReaction::SetTip(float degrees)
{
    _tip.Value = degrees;
    _body.SetTip(degrees);
}
}

/*
 * Runs a runner's vehicle as a small state machine and keeps the rider seated on it. In a race,
 * Step lets Decide choose the state, then Ride, Leave or FlyOff moves and resizes the vehicle.
 * They share _lift, the rider's height in world metres, from which the rider is placed in every
 * state. Set must have placed a vehicle before anything shows. Preview poses vehicle and rider
 * without the state machine, and ClearPreview puts both back.
 */
#include "Runner/RunnerRide.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "Core/Meta/Shop/Vehicles.h"
#include "Core/Race/RunnerSim.h"
#include "Core/Track/TrackQuery.h"
#include "Engine/Render/Renderer.h"
#include "Runner/AboutDepth.h"
#include "Runner/Rig/CastRig.h"
#include "Runner/Rig/Costumes.h"
#include "Runner/RunnerView.h"
#include "Runner/VehicleRide.h"
#include "Services/Cosmetics/CosmeticTints.h"

namespace Tornik::Runner
{
namespace
{
constexpr float PopSeconds = 0.18f;
constexpr float LeaveSeconds = 0.22f;
constexpr float CrashSeconds = 0.6f;
// The reason to ride must be missing this long before the vehicle leaves, so a gap of a frame or
// two doesn't end the ride.
constexpr float OffGrace = 0.15f;
constexpr float FlipAfterAir = 0.22f;
constexpr float FlipSeconds = 0.45f;
constexpr float Gravity = 9.81f;
constexpr float PreviewSpeed = 7; // metres a second, of a vehicle of size 1
constexpr float SinkSpeed = 4;    // metres a second
constexpr std::array<std::string_view, 4> Unpainted = {"Foam", "Smoke", "Flame", "Glow"};

// Grows out of nothing and a little too far.
float PopIn(float part)
{
    // The second factor makes the overshoot: at 0.8 the result is 0.951 * 1.088, about 1.035, and
    // at 1 it is exactly 1.
    return part >= 1 ? 1 : std::sin(part * Pi / 2) * (1 + 0.15f * std::sin(part * Pi));
}
}

void RunnerRide::Set(std::string_view id)
{
    using Core::Meta::Vehicles::BaseOf;
    const bool isPatterned = Core::Meta::Vehicles::IsPatterned(id);
    const std::string base(BaseOf(id));
    // An id whose vehicle has gone is built again; an empty id has nothing to build and counts as
    // unchanged.
    if (base == _id && isPatterned == _isPatterned && (base.empty() || _vehicle))
        return;
    _id = base;
    _isPatterned = isPatterned;
    if (VehicleRig* old = _vehicle.Get())
        old->Owner().Destroy();
    _vehicle = nullptr;
    _state = State::Off;
    Object* root = _view.Body.RigRoot.Get();
    const TemplatePtr made = root ? Costumes::Vehicle(base) : nullptr;
    if (!made)
        return;
    Object& vehicle = made->Place(*root);
    _vehicle = vehicle.Get<VehicleRig>();
    // Taken before the yaw is applied. Later frames yaw this rotation afresh, so the yaw can't add
    // up.
    _rest = vehicle.LocalRotation();
    vehicle.SetLocalRotation(_view.Yawed(_rest));
    vehicle.SetActive(false);
    if (isPatterned)
        for (Renderer* renderer : vehicle.GetAllBelow<Renderer>(Object::Which::All))
            if (std::ranges::find(Unpainted, renderer->Owner().Name) == Unpainted.end())
            {
                renderer->Properties.Set("_CosTint", Services::CosmeticTints::Pattern.Main);
                renderer->Properties.Set("_CosTintDark", Services::CosmeticTints::Pattern.Dark);
            }
}

float RunnerRide::RootScale() const
{
    // Callers divide by this, so a root scaled down to nothing must not give zero.
    return std::max(_view.Body.RigRoot->WorldScale().Y, 0.001f);
}

// To a part of what suits its rider.
void RunnerRide::Resize(float part)
{
    _vehicle->Owner().SetLocalScale(part * _view.Rig()->Is().RideScale);
}

// ---- In a race

void RunnerRide::Step(const Core::RunnerState& state, float dt)
{
    // The steps below use the vehicle, the rig and the sim without asking again.
    if (!_vehicle || !_view.Rig() || !_view.Sim())
        return;
    // Comes before the time moves on: a state entered here starts at 0 and gets this frame's dt,
    // so a new vehicle doesn't begin at size zero.
    Decide(state, dt);
    _time += dt;
    if (_state == State::On)
        return Ride(state, dt);
    _view.Rig()->RideStance = VehicleStance::None;
    if (_state == State::Leaving)
        Leave(dt);
    else if (_state == State::Crashing)
        FlyOff(dt);
    else
        _lift = std::max(0.0f, _lift - SinkSpeed * dt);
    // Also resets the rider's rotation, so a trick that the end of a ride cuts short leaves no
    // tilt.
    SeatRider();
}

void RunnerRide::Decide(const Core::RunnerState& state, float dt)
{
    const Core::TrackQuery& track = _view.Sim()->Track();
    // A leaving vehicle may be mounted again at once, but a crashing one must first fly off and
    // reach Off.
    if (_state == State::Off || _state == State::Leaving)
    {
        if (VehicleRide::ShouldMount(state, &track))
            Mount();
        return;
    }
    if (_state != State::On)
        return;
    if (!VehicleRide::CanRide(state))
    {
        if (state.StunRemaining > 0)
            return Crash();
        // Fills the grace in one go, so the check below ends the ride in this same frame.
        _offFor = OffGrace;
    }
    else if (VehicleRide::KeepRiding(VehicleRide::SpeedMomentRemaining(state, &track), state,
                                     _view.Sim()->Params().BaseSpeed, _glideFor, dt))
        _offFor = 0;
    else
        _offFor += dt;
    if (_offFor >= OffGrace)
    {
        _state = State::Leaving;
        _time = 0;
    }
}

void RunnerRide::Mount()
{
    _state = State::On;
    _time = _flip = _pitch = _offFor = _glideFor = 0;
    Object& vehicle = _vehicle->Owner();
    // _lift is left alone: who mounts again while the last ride shrinks away rises from the
    // present height.
    vehicle.SetLocalPosition({});
    vehicle.SetActive(true);
    Mounted(vehicle.Position());
}

void RunnerRide::Crash()
{
    _state = State::Crashing;
    _time = 0;
    Object& vehicle = _vehicle->Owner();
    // Backwards and up, in proportion to the vehicle's size. Must be read before FlyOff starts to
    // shrink it.
    _crashSpeed = Vec3{-3, 4.5f, 0} * vehicle.WorldScale().Y;
    Crashed(vehicle.Position());
}

void RunnerRide::Hide()
{
    _state = State::Off;
    Object& vehicle = _vehicle->Owner();
    vehicle.SetLocalPosition({});
    vehicle.SetActive(false);
}

void RunnerRide::Ride(const Core::RunnerState& state, float dt)
{
    VehicleRig& vehicle = *_vehicle;
    // Must come before the world scale is read: the seat height and the wheels follow the size of
    // this frame, so the rider rises as the vehicle pops up.
    Resize(PopIn(_time / PopSeconds));
    _airFor = state.Grounded ? 0 : _airFor + dt;
    const float scale = vehicle.Owner().WorldScale().Y;
    _lift = MoveTowards(_lift, SeatLift(scale), 3 * dt);
    PlaceBoth(StepTrick(state, dt));
    vehicle.Spin(state.Grounded ? state.Speed : 0, scale, dt);
    _view.Rig()->RideStance = vehicle.Is.Stance;
}

void RunnerRide::Leave(float dt)
{
    const float part = Clamp01(_time / LeaveSeconds);
    Resize(1 - part);
    _lift = std::max(0.0f, _lift - SinkSpeed * dt) + 0.012f * std::sin(part * Pi);
    if (part >= 1)
        Hide();
}

void RunnerRide::FlyOff(float dt)
{
    const float part = Clamp01(_time / CrashSeconds);
    Object& vehicle = _vehicle->Owner();
    vehicle.SetPosition(vehicle.Position() + _crashSpeed * dt);
    _crashSpeed.Y -= Gravity * 0.6f * dt;
    vehicle.Turn(AboutDepth(-900 * dt));
    // Keeps most of its size at first and vanishes quickly at the end: halfway through it is still
    // at 0.75.
    Resize(1 - part * part);
    _lift = std::max(0.0f, _lift - 5 * dt);
    if (part >= 1)
        Hide();
}

// ---- Vehicle and rider in the air

RunnerRide::Turn RunnerRide::StepTrick(const Core::RunnerState& state, float dt)
{
    const VehicleTrick trick = _vehicle->Is.Trick;
    if (trick == VehicleTrick::Pitch)
    {
        // A VelY of 5 tilts by 11 degrees; from 10 on it stays at 22. On the ground the target is
        // level, reached at 120 degrees a second.
        const float target = state.Grounded ? 0 : std::clamp(state.VelY * 2.2f, -22.0f, 22.0f);
        _pitch = MoveTowards(_pitch, target, 120 * dt);
        return {_pitch, Vec3::Forward()};
    }
    if (state.Grounded)
        _hasFlipped = false;
    else if (_airFor > FlipAfterAir && _flip <= 0 && !std::exchange(_hasFlipped, true))
    {
        _flip = FlipSeconds;
        TrickStarted(_vehicle->Owner().Position());
    }
    _flip = std::max(_flip - dt, 0.0f);
    // With 0.225 s left the part is 0.5 and the turn 180 degrees. It ends near 360, so the drop to
    // 0 doesn't show.
    const float degrees = _flip > 0 ? 360 * SmoothStep(1 - _flip / FlipSeconds) : 0;
    return {degrees, trick == VehicleTrick::Kickflip ? Vec3::Right()
                     : trick == VehicleTrick::Spin   ? Vec3::Up()
                                                     : Vec3::Forward()};
}

void RunnerRide::PlaceBoth(Turn turn)
{
    // _lift is in world metres, the seat in those of the root: 0.5 m below a root of scale 2 is
    // 0.25.
    const Vec3 seat = Vec3::Up() * (_lift / RootScale());
    const Quaternion by = Quaternion::AngleAxis(turn.Degrees, turn.Axis);
    const Quaternion base = _view.Yawed(_rest);
    Object& vehicle = _vehicle->Owner();
    if (_vehicle->Is.Trick == VehicleTrick::Kickflip)
    {
        // Only the board turns here. With `by` on the right the axis is the board's own; below it
        // stands on the left and the axis is the root's.
        vehicle.SetLocal({}, base * by, vehicle.LocalScale());
        _view.Rig()->Owner().SetLocalPosition(seat);
        _view.Rig()->Owner().SetLocalRotation(_view.RiderBase());
        return;
    }
    // Both turn together, about a point a little below the seat.
    const Vec3 pivot = seat * 0.6f;
    // Keeps the pivot in place. With the seat at 0.5 the pivot is at 0.3, and half a turn forward
    // puts the vehicle at 0.6 and the rider at 0.1.
    vehicle.SetLocal(pivot - by * pivot, by * base, vehicle.LocalScale());
    _view.Rig()->Owner().SetLocalPosition(pivot + by * (seat - pivot));
    _view.Rig()->Owner().SetLocalRotation(by * _view.RiderBase());
}

void RunnerRide::SeatRider()
{
    Object& rig = _view.Rig()->Owner();
    rig.SetLocalPosition({0, _lift / RootScale(), 0});
    rig.SetLocalRotation(_view.RiderBase());
}

// How far the rider must rise for its seat, or its feet, to rest on the vehicle's.
float RunnerRide::SeatLift(float worldScale) const
{
    const float height = _vehicle->Is.SeatHeight * worldScale;
    if (_vehicle->Is.Stance == VehicleStance::Stand)
        return height;
    const Object* seat = _view.Rig()->Socket(CastSocket::Seat);
    // The socket already stands _lift too high, so that is taken off, or the result would feed on
    // itself. A vehicle seat at 0.8, a socket at 0.7 and a lift of 0.2 give 0.8 - 0.5 = 0.3.
    return seat ? std::max(0.0f, height - (seat->Position().Y - _view.Body.RigRoot->Position().Y - _lift)) : 0;
}

// ---- In menus

void RunnerRide::Preview(std::string_view id, float normalizedTime, float spinDt)
{
    Set(id);
    CastRig* rig = _view.Rig();
    if (!_vehicle || !rig)
        return;
    Object& vehicle = _vehicle->Owner();
    vehicle.SetActive(true);
    Resize(1);
    vehicle.SetLocalRotation(_view.Yawed(_rest));
    rig->RideStance = _vehicle->Is.Stance;
    rig->PreviewPose(rig->RideStance == VehicleStance::Stand ? RigClip::Board : RigClip::Ride, normalizedTime,
                     CastRig::Face::Win);
    // The rider goes to the ground first, in the pose just set, so that SeatLift measures that
    // pose; the second SeatRider then lifts it.
    _lift = 0;
    SeatRider();
    const float scale = vehicle.WorldScale().Y;
    _lift = SeatLift(scale);
    SeatRider();
    if (spinDt > 0)
        _vehicle->Spin(PreviewSpeed * scale, scale, spinDt);
}

void RunnerRide::ClearPreview()
{
    _state = State::Off;
    _lift = 0;
    if (VehicleRig* vehicle = _vehicle.Get())
        vehicle->Owner().SetActive(false);
    if (CastRig* rig = _view.Rig())
    {
        rig->RideStance = VehicleStance::None;
        // With _lift at 0 this sets the rider back on the ground and upright.
        SeatRider();
    }
}
}

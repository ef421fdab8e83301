#include "Runner/RunnerView.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Core/Items/ItemKinds.h"
#include "Core/Race/IConfirmedView.h"
#include "Core/Race/RunnerSim.h"
#include "Core/Track/TrackQuery.h"
#include "Engine/Clock.h"
#include "Runner/AboutDepth.h"
#include "Runner/CorrectionSmoothing.h"
#include "Runner/VaultPose.h"
#include "Track/Lanes.h"

namespace Tornik::Runner
{
namespace
{
constexpr float ThrowSeconds = 0.35f;

constexpr float DoorSuckSeconds = 0.12f; // into the door
constexpr float DoorPopSeconds = 0.22f;  // out of it
constexpr float DoorPanSeconds = 0.36f;  // of the camera, and so of the whole
constexpr float DoorOvershoot = 1.7f;

constexpr float DepthSpeed = 10; // metres a second
constexpr float RunOutSpeedMin = 6;

constexpr float WindLean = -14; // degrees
constexpr float WindFlutter = 2.5f;
constexpr float WindFlutterRate = 21; // radians a second
constexpr float WindLeanIn = 0.12f;   // seconds
constexpr float WindFlipSeconds = 0.34f;

constexpr float RigSlopeShare = 0.45f;
constexpr float RigTiltMax = 18; // degrees

constexpr float MarkLag = 0.12f; // seconds
constexpr float MarkSag = 0.04f; // metres that the mark may hang behind a rising head

std::int32_t ThrowsOf(const Core::RunnerState& state)
{
    return state.RewindCount + state.ObstacleHits;
}
}

void RunnerView::Bind(std::shared_ptr<const Core::RunnerSim> sim)
{
    _sim = std::move(sim);
    _laneZ = Owner().LocalPosition().Z;
    _seenDoors = State().DoorsTaken;
    _seenThrows = ThrowsOf(State());
    _throwLeft = 0;
    _correction = {};
    EndDoor();
    Snap();
    Owner().SetPosition(_current);
    SetBaseColor(_baseColor);
    if (Object* shield = Body.Shield.Get())
        shield->SetActive(false);
    _isShieldShown = false;
}

void RunnerView::SetPoseSource(const Core::IConfirmedView* confirmed, std::int32_t index)
{
    _confirmed = confirmed;
    _confirmedIndex = index;
}

const Core::RunnerState& RunnerView::State() const
{
    return _sim->State();
}

Vec3 RunnerView::Position(const Core::RunnerState& state) const
{
    constexpr float Drowned = 4; // metres below where the race keeps who fell in: no hat shows above the water
    const float up = HalfHeightWorld() + _floorAbove;
    if (state.RespawnRemaining > 0 && _sim)
    {
        const float x = std::min(state.X, state.RespawnX); // a swap takes nobody out of the pit
        return {x, _sim->Track().HeightAt(x) - _sim->Params().FallSinkDepth - Drowned + up, _laneZ};
    }
    return {state.X, state.Y + (_sim ? VaultPose::Lift(_sim->Track().Profile(), state) : 0) + up, _laneZ};
}

// A slime lies on the slope; who has legs leans into it a little.
float RunnerView::Tilt(const Core::RunnerSim& sim) const
{
    const Core::RunnerState& state = sim.State();
    const bool isGrounded = state.Grounded || state.Finished;
    const float degrees = isGrounded ? SlopeDegreesAt(sim.Track(), state, state.X)
                                     : std::atan2(state.VelY, std::max(state.Speed, 0.01f)) * Degrees;
    if (isGrounded && Ride().IsOn()) // all wheels on the ground
        return degrees;
    if (HasRig())
        return std::clamp((isGrounded ? RigSlopeShare : 0.2f) * degrees, -RigTiltMax, RigTiltMax);
    return isGrounded ? degrees : 0.35f * degrees;
}

void RunnerView::Snap()
{
    _previous = _current = Position(State());
    _previousTilt = _currentTilt = Tilt(*_sim);
    _cadence.Clear();
}

// Decks and platforms are level, whatever the ground below them does.
float RunnerView::SlopeDegreesAt(const Core::TrackQuery& track, const Core::RunnerState& state, float x)
{
    const bool isOnGround = state.LedgeIndex < 0 && state.FerryIndex < 0;
    return isOnGround ? std::atan(track.SlopeAt(x)) * Degrees : 0;
}

// ---- After the race's steps

void RunnerView::SetPlatform(float metresPerSecond, float floorAbove)
{
    constexpr float Share = 0.2f; // a step: whoever gets on or off doesn't jump to the other height
    _platformSpeed = metresPerSecond;
    _floorAbove = Lerp(_floorAbove, floorAbove, Share);
}

void RunnerView::OnSimStepped(int steps)
{
    if (!_sim)
        return;
    const Vec3 next = Position(State());
    if (steps > 0)
        _stepSpeed = (next.X - _current.X) / (static_cast<float>(steps) * Clock::FixedStep);
    if (ThrowsOf(State()) == _seenThrows && State().DoorsTaken == _seenDoors)
        _previous = _cadence.Rebase(steps, _current, next, CorrectionSnap);
    else
    {
        _cadence.Clear();
        _previous = _current;
    }
    _current = next;
    _previousTilt = std::exchange(_currentTilt, Tilt(*_sim));
    NoticeThrow();
    NoticeDoor();
}

// Fewer than before: the race has begun anew.
void RunnerView::NoticeThrow()
{
    const std::int32_t throws = ThrowsOf(State());
    const std::int32_t seen = std::exchange(_seenThrows, throws);
    if (throws < seen)
        _throwLeft = 0;
    if (throws <= seen)
        return;
    _throwOffset = _previous - _current;
    _previous = _current;
    _throwLeft = ThrowSeconds;
}

void RunnerView::NoticeDoor()
{
    const std::int32_t doors = State().DoorsTaken;
    const std::int32_t seen = std::exchange(_seenDoors, doors);
    if (doors < seen)
        EndDoor();
    if (doors <= seen)
        return;
    const Vec3 shift = _previous - _current;
    _previous = _current;
    BeginDoor({shift.X, shift.Y, 0}, State());
}

void RunnerView::AddCorrection(float dx, float dy)
{
    if (!_sim)
        return;
    const Core::RunnerState& state = State();
    const std::int32_t doorsBefore = std::exchange(_seenDoors, state.DoorsTaken);
    if (state.DoorsTaken > doorsBefore)
    {
        Snap();
        _correction = {};
        BeginDoor({-dx, -dy, 0}, state);
        return;
    }
    if (state.DoorsTaken < doorsBefore)
        EndDoor();

    const std::int32_t throwsBefore = std::exchange(_seenThrows, ThrowsOf(state));
    if (ThrowsOf(state) > throwsBefore)
    {
        _throwOffset = {-dx, -dy, 0};
        _throwLeft = ThrowSeconds;
        Snap();
        return;
    }
    if (std::abs(dx) > CorrectionSnap || std::abs(dy) > CorrectionSnap)
    {
        _correction = {};
        Snap();
        return;
    }
    // The next steps start from the corrected place; on the screen the difference is still there.
    _current += {dx, dy, 0};
    _correction -= {dx, dy, 0};
}

// ---- In every frame

void RunnerView::Frame()
{
    if (!_sim)
        return;
    if (_staging)
        StandOnStage();
    else
        FollowRace(Clock::Frame().GameDelta);
}

void RunnerView::FollowRace(float dt)
{
    const float alpha = Clock::StepFraction();
    const Vec3 drawn = Lerp(_previous, _current, alpha) + ThrowOffset(dt) + CorrectionOffset(dt) + _cadence.Offset(dt) +
                       DoorOffset(dt) + RunOutOffset(dt) + Vec3{0, 0, ShownDepth(dt) - _laneZ};
    const float turn = std::remainder(_currentTilt - _previousTilt, 360.0f); // the short way
    Owner().SetPosition(drawn);
    Owner().SetRotation(AboutDepth(_previousTilt + alpha * turn + WindRoll(dt)));
    const Core::RunnerState& pose = PoseState();
    UpdateLook(pose);
    DriveRig(pose, dt);
    UpdateShadow(State(), drawn);
    AdvanceMark(dt);
}

Vec3 RunnerView::CorrectionOffset(float dt)
{
    return _correction = CorrectionSmoothing::Step(_correction, dt);
}

Vec3 RunnerView::ThrowOffset(float dt)
{
    if (_throwLeft <= 0)
        return {};
    _throwLeft = std::max(0.0f, _throwLeft - dt);
    const float part = _throwLeft / ThrowSeconds;
    return _throwOffset * (part * part);
}

void RunnerView::BeginDoor(Vec3 shift, const Core::RunnerState& state)
{
    _doorShift = shift;
    _doorTime = 0;
    _throwLeft = 0;
    _doorPullX = state.DoorFromX - _current.X;
}

void RunnerView::EndDoor()
{
    _doorTime = -1;
    _doorScale = 1;
    _cameraShift = {};
    Owner().SetLocalScale(Body.VisualScale);
}

// First the runner is still at its old place, where the door draws it in. Then it grows out of the other end.
Vec3 RunnerView::DoorOffset(float dt)
{
    if (_doorTime < 0)
        return {};
    _doorTime += dt;
    if (_doorTime >= DoorPanSeconds)
    {
        EndDoor();
        return {};
    }
    Vec3 offset;
    float scale = 0;
    if (_doorTime < DoorSuckSeconds)
    {
        const float pulled = _doorTime / DoorSuckSeconds * (_doorTime / DoorSuckSeconds);
        offset = {Lerp(_doorShift.X, _doorPullX, pulled), _doorShift.Y * (1 - 0.35f * pulled), 0};
        scale = 1 - pulled;
    }
    else
    {
        const float left = Clamp01((_doorTime - DoorSuckSeconds) / DoorPopSeconds) - 1;
        scale = 1 + left * left * ((DoorOvershoot + 1) * left + DoorOvershoot);
    }
    _doorScale = std::max(scale, 0.02f);
    Owner().SetLocalScale(Body.VisualScale * _doorScale);
    // What the runner jumps, the camera takes back, so that it glides from one end to the other.
    _cameraShift = _doorShift * (1 - SmootherStep(_doorTime / DoorPanSeconds)) - offset;
    return offset;
}

float RunnerView::ShownDepth(float dt)
{
    const float target = Track::Lanes::DepthOf(_laneZ, State(), _sim->Track().Profile());
    return _depth = std::isnan(_depth) ? target : MoveTowards(_depth, target, DepthSpeed * dt);
}

// A runner in a wind tunnel leans back, fluttering, and turns over as it hops out.
float RunnerView::WindRoll(float dt)
{
    const std::int32_t phase = State().WindTarget < 0 ? 0 : State().WindPhase;
    if (std::exchange(_windPhase, phase) != phase)
        _windTime = 0;
    _windTime += dt;
    const float lean = phase == 1 ? std::sin(WindFlutterRate * _windTime) * WindFlutter + WindLean : 0;
    _windLean = MoveTowards(_windLean, lean, -WindLean / WindLeanIn * dt);
    if (phase != 2)
        return _windLean;
    const float part = Clamp01(_windTime / WindFlipSeconds);
    return _windLean * (1 - part) - 360 * SmoothStep(part);
}

// The race stops whoever finishes at the line, in a jump even up there: it comes down and runs out.
Vec3 RunnerView::RunOutOffset(float dt)
{
    const Core::RunnerState& state = State();
    if (!state.Finished)
    {
        _finishTime = 0;
        return {};
    }
    _finishTime += dt;
    const float speed = std::max(state.Speed, RunOutSpeedMin);
    const float left = std::max(0.0f, 1 - _finishTime * speed / (2 * RunOut)); // of its speed: it brakes evenly
    _runOutSpeed = left * speed;
    const float x = RunOut * (1 - left * left);
    _isDownAfterFinish = state.Grounded;
    if (state.Grounded)
        return {x, 0, 0};
    const float way = (state.VelY - _sim->Params().Gravity / 2 * _finishTime) * _finishTime;
    const float ground = Core::RunnerSim::GroundYAt(_sim->Track(), state, state.X) - state.Y;
    _isDownAfterFinish = way <= ground;
    return {x, std::max(way, ground), 0};
}

Core::ItemKind RunnerView::FormOf(const Core::RunnerState& state)
{
    return state.Finished && !state.Grounded ? Core::ItemKind::None : state.Transformation;
}

const Core::RunnerState& RunnerView::PoseState()
{
    const Core::RunnerState& live = State();
    if (live.Finished) // it cheers when it stands
    {
        _pose = live;
        _pose.Speed = _runOutSpeed;
        _pose.StunImmune = 0;
        _pose.Grounded = _isDownAfterFinish;
        _pose.Finished = _isDownAfterFinish && _runOutSpeed <= 0;
        _pose.Transformation = FormOf(live);
        return _pose;
    }
    // A rival may still dodge what seems to have hit it: its stun shows when it's certain.
    const bool mayDodge = _confirmed && _confirmedIndex >= 0 && _confirmedIndex != _confirmed->PlayerIndex() &&
                          live.StunRemaining > 0 && Core::ItemKinds::IsDodgeable(live.LastHitBy) &&
                          _confirmed->ConfirmedRunner(_confirmedIndex).HitsTaken < live.HitsTaken;
    if (!mayDodge && live.FerryIndex < 0)
        return live;
    _pose = live;
    _pose.Speed = ShownSpeed();
    if (mayDodge)
        _pose.StunRemaining = _pose.StunImmune = 0;
    return _pose;
}

// ---- On the stage

void RunnerView::SetStaging(float x, float z, float yaw, RigClip clip, float speed01)
{
    _staging = {x, z, clip, speed01};
    if (yaw != _rigYaw)
        SetRigYaw(yaw);
}

float RunnerView::ShownSpeed() const
{
    if (_staging)
        return _staging->Speed * CastRig::MaxSpeed;
    if (!_sim)
        return 0;
    return State().FerryIndex < 0 ? State().Speed : std::max(0.0f, _stepSpeed - _platformSpeed);
}

void RunnerView::ClearStaging()
{
    if (!std::exchange(_staging, std::nullopt))
        return;
    SetRigYaw(0);
    if (_sim)
        Snap();
}

void RunnerView::StandOnStage()
{
    const Core::TrackQuery& track = _sim->Track();
    const Vec3 drawn{_staging->X, track.HeightAt(_staging->X) + HalfHeightWorld(), _staging->Z};
    const float slope = std::atan(track.SlopeAt(_staging->X)) * Degrees;
    Owner().SetPosition(drawn);
    Owner().SetRotation(AboutDepth(HasRig() ? std::clamp(RigSlopeShare * slope, -RigTiltMax, RigTiltMax) : slope));
    UpdateLook(State());
    const float dt = Clock::Frame().GameDelta;
    if (CastRig* rig = Rig())
    {
        rig->SlopeDegrees = slope;
        rig->ApplyStaged(_staging->Clip, _staging->Speed, dt);
    }
    UpdateShadow(State(), drawn);
    AdvanceMark(dt);
}

// ---- Points on the runner

// It never hangs far below a head that rises, but doesn't bob with every step either.
void RunnerView::AdvanceMark(float dt)
{
    CastRig* rig = Rig();
    if (!rig)
    {
        _markRig = nullptr;
        return;
    }
    const Vec3 mark = Owner().ToLocal(rig->MarkWorld());
    if (!(_markRig == rig))
    {
        _markRig = rig;
        _mark = mark;
    }
    else if (dt > 0)
    {
        _mark = Lerp(_mark, mark, 1 - std::exp(-dt / MarkLag));
        _mark.Y = std::max(_mark.Y, mark.Y - MarkSag);
    }
}

Vec3 RunnerView::MarkWorld() const
{
    CastRig* rig = Rig();
    if (!rig)
        return HeadWorld();
    return _markRig == rig ? Owner().ToWorld(_mark) : rig->MarkWorld();
}
Vec3 RunnerView::HeadWorld() const
{
    const CastRig* rig = Rig();
    return rig ? rig->HeadWorld() : Owner().Position() + Vec3::Up() * HalfHeightWorld();
}
float RunnerView::HeadTopY() const
{
    const CastRig* rig = Rig();
    return rig ? rig->Owner().Position().Y + rig->Is().HeadTop * rig->Owner().WorldScale().Y : HeadWorld().Y;
}
}

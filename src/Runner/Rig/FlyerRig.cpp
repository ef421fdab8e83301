#include "Runner/Rig/FlyerRig.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "Engine/Clock.h"
#include "Engine/Math/Random.h"
#include "Engine/Render/Renderer.h"
#include "Runner/Elastic.h"
#include "Runner/Rig/CastRig.h"

namespace Tornik::Runner
{
namespace
{
constexpr float ReleaseSeconds = 1.3f;
constexpr float BreakSeconds = 1;
constexpr float GrowSeconds = 0.24f;
constexpr float LateBreak = 0.15f; // seconds after letting go in which a hit still counts
constexpr float LowIn = 0.12f;
constexpr float LowOut = 0.22f;
constexpr float LiftIn = 0.18f;

constexpr float LeanPerSpeed = 0.9f; // degrees for each m/s
constexpr float LeanMax = 18;
constexpr float Stiffness = 38;
constexpr float Damping = 7;
constexpr float Kick = 0.5f;
constexpr float TeleportJump = 2; // metres

constexpr std::array<const char*, 10> PartNames = {"Body",  "Canopy", "Spin", "Flame",  "WingL",
                                                   "WingR", "Tail",   "Neck", "Banner", "Broken"};

Quaternion About(Vec3 axis, float degrees)
{
    return Quaternion::AngleAxis(degrees, axis);
}
}

void FlyerRig::Created()
{
    static_assert(PartNames.size() == PartCount);
    for (std::size_t i = 0; i < _parts.size(); ++i)
        if (Object* part = Owner().FindChild(PartNames[i]))
            _parts[i] = {part, part->LocalPosition(), part->LocalRotation(), part->LocalScale()};
    ShowBroken(false);
}

void FlyerRig::ShowBroken(bool isBroken)
{
    if (isBroken && !_parts[Broken].Is)
        return;
    for (std::size_t i = 0; i < _parts.size(); ++i)
        if (Object* part = _parts[i].Is.Get())
            part->SetActive((i == Broken) == isBroken);
}

// ---- Where it hangs

void FlyerRig::FindAnchors()
{
    const auto& rig = *_rig;
    const auto& [left, right] = rig.Arms();
    _anchorA = _anchorB = nullptr;
    switch (_build.Pose)
    {
    case FlyerPose::Hand:
        if (const auto* arm = rig.NearArm())
            _anchorA = arm->Hand;
        break;
    case FlyerPose::Bar:
    case FlyerPose::Sling:
        _anchorA = left.Hand;
        _anchorB = right.Hand;
        break;
    case FlyerPose::Back:
        _anchorA = rig.Socket(CastSocket::Back);
        break;
    case FlyerPose::Carry:
        _anchorA = left.Upper;
        _anchorB = right.Upper;
        if (!_anchorA || !_anchorB)
        {
            _anchorA = rig.Socket(CastSocket::Neck);
            _anchorB = nullptr;
        }
        break;
    }
}

Vec3 FlyerRig::AnchorPlace() const
{
    const Object* a = _anchorA.Get();
    const Object* b = _anchorB.Get();
    if (a && b)
        return (a->Position() + b->Position()) * 0.5f;
    return a ? a->Position() : b ? b->Position() : Owner().Position();
}

float FlyerRig::ParentScale() const
{
    return Owner().Parent() ? Owner().Parent()->WorldScale().Y : 1;
}

Vec3 FlyerRig::Center() const
{
    return Owner().Position() + Owner().Up() * (0.95f * WorldScale());
}

float FlyerRig::TopY() const
{
    return _mode == Mode::Held ? WorldBoundsOf(Owner()).Max.Y : -std::numeric_limits<float>::infinity();
}

// ---- What happens to it

void FlyerRig::Attach(CastRig& rig, Quaternion localBase)
{
    _rig = &rig;
    _base = localBase;
    FindAnchors();
    _place = AnchorPlace();
    _speed = {};
    _lean = _leanSpeed = _time = _lift = _liftTarget = _low = _lowTarget = 0;
    _clock = 10 * Random::Value();
    for (const Part& part : _parts)
        if (Object* object = part.Is.Get())
            object->SetLocal(part.Place, part.Turn, part.Size);
    ShowBroken(false);
    _mode = Mode::Held;
    Owner().SetActive(true);
    Step(0);
}

void FlyerRig::SetState(float lift01, float low01)
{
    _liftTarget = Clamp01(lift01);
    _lowTarget = Clamp01(low01);
}

void FlyerRig::Release()
{
    if (_mode != Mode::Held)
        return;
    _mode = Mode::Released;
    _time = 0;
    _flySpeed = _speed * 0.6f + Vec3{0, 0.4f, 0};
}

bool FlyerRig::Break()
{
    const bool isTooLate = _mode == Mode::Released && _time > LateBreak;
    if (_mode == Mode::Off || _mode == Mode::Breaking || isTooLate)
        return false;
    _time = 0;
    _mode = Mode::Breaking;
    const float size = WorldScale();
    _flySpeed = {-2.2f * size, (_build.Break == FlyerBreak::FlyAway ? 3.2f : 1.4f) * size, 0};
    if (_build.Break == FlyerBreak::Pop || _build.Break == FlyerBreak::Swap)
        ShowBroken(true);
    return true;
}

void FlyerRig::Clear()
{
    _mode = Mode::Off;
    Owner().SetActive(false);
}

// ---- In every frame

void FlyerRig::LateFrame()
{
    Step(Clock::Frame().GameDelta);
}

void FlyerRig::Step(float dt)
{
    if (_mode == Mode::Off)
        return;
    const CastRig* rig = _rig.Get();
    if (!rig) // another character has taken its place
        return Clear();
    _lift = MoveTowards(_lift, _liftTarget, dt / LiftIn);
    _low = MoveTowards(_low, _lowTarget, dt / (_lowTarget > _low ? LowIn : LowOut));
    _time += dt;
    _clock += dt;
    _scale = rig->Is().HeadTop * rig->Owner().WorldScale().Y / std::max(_build.RefHeight, 0.1f) /
             std::max(ParentScale(), 0.001f);
    if (_mode == Mode::Held)
        Hang(dt);
    else if (_mode == Mode::Released)
        FlyOff(dt, ReleaseSeconds, false);
    else
        FlyOff(dt, BreakSeconds, true);
    MoveParts(dt);
}

float FlyerRig::DiveShrink() const
{
    return _build.Pose == FlyerPose::Carry ? 0.18f : _build.Pose == FlyerPose::Hand ? 0.32f : 0.26f;
}

void FlyerRig::Hang(float dt)
{
    // Who is thrown to another place doesn't jerk it along.
    const Vec3 place = AnchorPlace();
    const bool isMove = dt > 0 && Length(place - _place) <= TeleportJump;
    const Vec3 speed = isMove ? (place - _place) * (1 / dt) : Vec3{};
    const float push = isMove ? (speed.X - _speed.X) / dt : 0;
    _place = place;
    _speed = speed;

    const bool isLoose = _build.Pose == FlyerPose::Hand;
    const float target = std::clamp(LeanPerSpeed * speed.X, -LeanMax, LeanMax) * (isLoose ? 1 : 0.35f);
    _leanSpeed += ((target - _lean) * Stiffness - Damping * _leanSpeed + Kick * push * (isLoose ? 1 : 0.3f)) * dt;
    _lean = std::clamp(_lean + _leanSpeed * dt, -1.5f * LeanMax, 1.5f * LeanMax);

    const Object* parent = Owner().Parent();
    const float yaw = parent ? parent->Rotation().EulerAngles().Y : 0;
    Owner().SetPosition(_place);
    Owner().SetRotation(About(Vec3::Forward(), _lean) * About(Vec3::Up(), yaw) * _base);
    const float grown = std::max(Elastic(_time / GrowSeconds), 0.0f);
    Owner().SetLocalScale((1 - DiveShrink() * SmoothStep(_low)) * grown * _scale);
}

void FlyerRig::FlyOff(float dt, float seconds, bool isBroken)
{
    const float size = WorldScale();
    const float done = Clamp01(_time / seconds);
    const bool falls = isBroken && (_build.Break == FlyerBreak::Swap || _build.Break == FlyerBreak::Shed);
    _flySpeed.Y =
        falls ? _flySpeed.Y - 7 * size * dt : MoveTowards(_flySpeed.Y, (isBroken ? 4.5f : 3.2f) * size, 10 * size * dt);
    _flySpeed.X *= std::exp(-1.5f * dt);
    const bool flutters = isBroken && _build.Break == FlyerBreak::Pop;
    const float sway = flutters ? 2.6f * size * std::sin(26 * _time) : 0;
    Owner().SetPosition(Owner().Position() + (_flySpeed + Vec3{sway, 0, 0}) * dt);

    const float rate = !isBroken ? 40 : _build.Break == FlyerBreak::FlyAway ? 120 : 480; // degrees a second
    Owner().Turn(About(Vec3::Forward(), rate * dt));
    const float fade = done < 0.7f ? 1 : 1 - (done - 0.7f) / 0.3f;
    Owner().SetLocalScale(_scale * fade * (flutters ? 1 - 0.5f * done : 1));
    if (Object* rotor = _parts[Spin].Is.Get(); rotor && isBroken && _build.Break == FlyerBreak::Shed)
        rotor->SetLocalPosition(rotor->LocalPosition() + rotor->LocalRotation() * Vec3::Up() * (1.8f * dt));
    if (done >= 1)
        Clear();
}

void FlyerRig::TurnPart(PartName part, Quaternion turn)
{
    if (Object* object = _parts[part].Is.Get())
        object->SetLocalRotation(_parts[part].Turn * turn);
}

// `lift` and `dive` are 0..1: climbing all moves faster and wider, diving it folds.
void FlyerRig::MoveParts(float dt)
{
    const bool isHeld = _mode == Mode::Held;
    const float lift = SmoothStep(_lift);
    const float dive = SmoothStep(_low);
    const float c = _clock;

    const bool races = !isHeld && _build.Break == FlyerBreak::Shed;
    _spin = std::fmod(_spin + (races ? 2400 : Lerp(900 + 800 * lift, 500, dive)) * dt, 360.0f);
    TurnPart(Spin, About(Vec3::Up(), _spin));

    if (Object* flame = _parts[Flame].Is.Get(); flame && (isHeld || _build.Break == FlyerBreak::FlyAway))
    {
        const float height =
            (1 + 0.12f * std::sin(31 * c) + 0.07f * std::sin(17.3f * c)) * Lerp(0.85f + 0.85f * lift, 0.5f, dive);
        const float width = 0.9f + 0.1f * height;
        flame->SetLocalScale(_parts[Flame].Size * Vec3{width, height, width});
    }

    const float hertz = isHeld ? 2.2f + 1.6f * lift : 4.2f;
    const float beat = Lerp(isHeld ? 26 + 8 * lift : 38, 10, dive) * std::sin(2 * Pi * hertz * c) - 30 * dive;
    TurnPart(WingL, About(Vec3::Up(), beat));
    TurnPart(WingR, About(Vec3::Up(), -beat));
    TurnPart(Tail, About(Vec3::Forward(), 14 * std::sin(5.5f * c)) * About(Vec3::Right(), 8 * std::sin(3.1f * c)));
    TurnPart(Neck, About(Vec3::Right(), 6 * std::sin(2.6f * c) - 18 * dive));
    TurnPart(Banner, About(Vec3::Right(), 10 * std::sin(6.2f * c)) * About(Vec3::Forward(), 6 * std::sin(4.1f * c)));

    if (Object* canopy = _parts[Canopy].Is.Get(); canopy && isHeld)
    {
        const float across = Lerp(1 + 0.025f * std::sin(3.3f * c) + 0.05f * lift, 0.55f, dive);
        canopy->SetLocalScale(_parts[Canopy].Size * Vec3{across, 1 + 0.2f * dive, across});
    }
}
}

#include <algorithm>
#include <cmath>
#include <utility>

#include "Engine/Clock.h"
#include "Runner/AboutDepth.h"
#include "Runner/Rig/CastRig.h"
#include "Runner/Rig/Costumes.h"
#include "Services/Cosmetics/CosmeticCatalog.h"

// What is bent on top of the clip. Turns are in the world's axes: about z a runner tips back and forth.
namespace Tornik::Runner
{
namespace
{
constexpr Vec3 BarAim = {-0.49980012f, 0.81967217f, 0.27988806f}; // the far arm; the near one has it mirrored
constexpr Vec3 CarryAim = {0.30028543f, -0.45042813f, 0.84079915f};
constexpr Vec3 ReachAim = {0.9061831f, 0.42288545f, 0};
constexpr Vec3 ThighTuck = {0.8f, 0.6f, 0};
constexpr Vec3 ShinTuck = {-0.7507135f, -0.6606279f, 0};

constexpr float FlyerArmIn = 0.15f; // seconds each
constexpr float FlyerArmOut = 0.2f;
constexpr float ReachIn = 0.12f;
constexpr float ReachOut = 0.18f;
constexpr float SwayIn = 0.25f;
constexpr float SwayOut = 0.2f;

constexpr float SwaySpine = 7; // degrees each
constexpr float SwayHead = 11;
constexpr float SwayHeadYaw = 6;
constexpr float SwayHz = 1.4f;

constexpr float SpringStiffness = 70;
constexpr float SpringDamping = 9;
constexpr float CalmDamping = 16.7332f; // without a swing back
constexpr float SpringMax = 30;         // degrees
constexpr float AccelGain = 0.9f;       // degrees for each m/s²
constexpr float VelYGain = 1.6f;        // degrees for each m/s
constexpr float SpringStep = 1.0f / 120;
constexpr float SpringMaxLag = 0.1f;
constexpr float CalmTargetSeconds = 0.05f;

constexpr float FootSlope = 0.55f;

Vec3 Mirrored(Vec3 aim)
{
    return {aim.X, aim.Y, -aim.Z};
}

// Turns `upper` so that `lower` lies in the direction, by a weight.
void Aim(Object& upper, const Object& lower, Vec3 direction, float weight)
{
    const Vec3 now = lower.Position() - upper.Position();
    if (Dot(now, now) < 1e-6f)
        return;
    upper.Turn(Slerp({}, Quaternion::FromTo(now, direction * Length(now)), weight));
}

float Eased(float weight, bool isWanted, float in, float out, float dt)
{
    return isWanted ? MoveTowards(weight, 1, dt / in) : MoveTowards(weight, 0, dt / out);
}
}

void CastRig::FindBones()
{
    const auto find = [this](const char* name) { return Ref<Object>(Owner().Find(name)); };
    _arms = {{{find("upperarm.L"), _build.Sockets[static_cast<std::size_t>(CastSocket::HandL)]},
              {find("upperarm.R"), _build.Sockets[static_cast<std::size_t>(CastSocket::HandR)]}}};
    _legs = {{{find("thigh.L"), find("shin.L"), find("foot.L")}, {find("thigh.R"), find("shin.R"), find("foot.R")}}};
    _spine = find("spine");
    _ears = {find("ear.L"), find("ear.R")};
}

void CastRig::ApplyLate()
{
    StepForm();
    if (const Animator* player = _build.Player.Get(); player && player->IsPosed())
    {
        TurnHead();
        Sway();
        Reach();
        HoldFlyer();
        TuckLegs(VaultTuck);
        Swing(Clock::Frame().GameDelta);
        MakeTailRoom();
        PlantFeet();
        Gaze(Clock::Frame().GameDelta);
    }
    else
        _springs.clear(); // nobody sees it: it starts anew at rest
    StepFlash();
    if (const Object* hat = Socket(CastSocket::Hat))
    {
        constexpr float reach = 0.3f; // metres
        _markX = std::clamp(Owner().ToLocal(hat->Position()).X, -reach, reach);
    }
}

void CastRig::TurnHead()
{
    if (Object* head = _build.Head.Get(); head && HeadTurn + LookYaw != 0)
        head->Turn(Quaternion::AngleAxis(HeadTurn + LookYaw, Vec3::Up()));
}

void CastRig::Sway()
{
    if (!Held())
    {
        _sway = Eased(_sway, _isStunned, SwayIn, SwayOut, _viewDt);
        _swayClock = _sway > 0 ? _swayClock + _viewDt : 0;
    }
    if (_sway <= 0)
        return;
    const float weight = SmoothStep(_sway);
    const float phase = _swayClock * 2 * Pi * SwayHz;
    if (Object* spine = _spine.Get())
        spine->Turn(AboutDepth(SwaySpine * weight * std::sin(phase)));
    if (Object* head = _build.Head.Get())
        head->Turn(AboutDepth(SwayHead * weight * std::sin(phase - 1.2f)) *
                   Quaternion::AngleAxis(SwayHeadYaw * weight * std::sin(phase / 2), Vec3::Up()));
}

void CastRig::Arm::Aim(Vec3 direction, float weight) const
{
    if (Upper && Hand)
        Runner::Aim(*Upper, *Hand, direction, weight);
}

const CastRig::Arm* CastRig::NearArm() const
{
    const Object* left = _arms[0].Hand.Get();
    const Object* right = _arms[1].Hand.Get();
    if (!left || !right)
        return left ? &_arms[0] : right ? &_arms[1] : nullptr;
    return left->Position().Z < right->Position().Z ? &_arms[0] : &_arms[1];
}

void CastRig::Reach()
{
    _reach = Eased(_reach, _isHanging, ReachIn, ReachOut, _viewDt);
    if (_reach <= 0)
        return;
    if (!_reachArm)
        _reachArm = NearArm();
    if (_reachArm)
        _reachArm->Aim(ReachAim, SmoothStep(_reach));
}

void CastRig::HoldFlyer()
{
    _flyerPose = FlyerArms.value_or(_flyerPose);
    TakeHatOff();
    _flyerArm = Eased(_flyerArm, FlyerArms.has_value(), FlyerArmIn, FlyerArmOut, _viewDt);
    const bool hasArms = std::all_of(_arms.begin(), _arms.end(), [](const Arm& arm) { return arm.Upper && arm.Hand; });
    if (_flyerArm <= 0 || _flyerPose == FlyerPose::Back || !hasArms)
        return;
    const float weight = SmoothStep(_flyerArm);
    const Arm& near = *NearArm();
    const Arm& far = &near == &_arms[0] ? _arms[1] : _arms[0];
    if (_flyerPose == FlyerPose::Hand)
    {
        near.Aim(StringAim, weight);
        return;
    }
    const Vec3 aim = _flyerPose == FlyerPose::Carry ? CarryAim : BarAim;
    near.Aim(Mirrored(aim), weight);
    far.Aim(aim, weight);
}

// A tall one would go through what flies above the head. It comes back with the ground.
void CastRig::TakeHatOff()
{
    constexpr float belowRotor = 0.3f; // metres each
    constexpr float belowWings = 0.45f;
    const bool isFree = !FlyerArms || FlyerArms == FlyerPose::Carry;
    const auto* hat = isFree || _worn.empty() ? nullptr : Costumes::Row(_worn.front());
    const bool isOff = hat && hat->Top > (FlyerArms == FlyerPose::Back ? belowRotor : belowWings);
    if (std::exchange(_isHatOff, isOff) != isOff)
        ShowPieces();
}

void CastRig::TuckLegs(float weight)
{
    if (weight <= 0)
        return;
    weight = SmoothStep(weight);
    for (const Leg& leg : _legs)
        if (leg.Thigh && leg.Shin && leg.Foot)
        {
            Aim(*leg.Thigh, *leg.Shin, ThighTuck, weight);
            Aim(*leg.Shin, *leg.Foot, ShinTuck, weight);
        }
}

// Tails, ears and tufts follow the body late. The clips know how it moves within itself, not how it flies and stops.
void CastRig::Swing(float dt)
{
    if (_build.SpringBones.empty() || dt <= 0)
        return;
    const Vec3 place = Owner().Position();
    if (_springs.empty())
    {
        _springs.resize(_build.SpringBones.size());
        _lastPlace = place;
        _lastSpeed = {};
        return;
    }
    const Vec3 speed = (place - _lastPlace) * (1 / dt);
    const float push = (speed.X - _lastSpeed.X) / dt;
    _lastPlace = place;
    _lastSpeed = speed;

    float target = std::clamp((VelYGain * speed.Y + AccelGain * push) * FormSpringGain(), -SpringMax, SpringMax);
    if (_isCalm)
        target = Lerp(_springTarget, target, 1 - std::exp(-dt / CalmTargetSeconds));
    _springTarget = target;
    const float damping = _isCalm ? CalmDamping : SpringDamping;
    if (!Held())
        _springTime = std::min(_springTime + dt, SpringMaxLag);
    for (; !Held() && _springTime >= SpringStep; _springTime -= SpringStep)
        for (std::size_t i = 0; i < _springs.size(); ++i)
        {
            Spring& spring = _springs[i];
            const float share = i == 1 ? 0.6f : 1; // the middle of a tail
            spring.Speed += ((share * target - spring.Angle) * SpringStiffness - damping * spring.Speed) * SpringStep;
            spring.Angle += spring.Speed * SpringStep;
        }
    for (std::size_t i = 0; i < _springs.size(); ++i)
        if (Object* bone = _build.SpringBones[i].Get(); bone && bone->IsActiveInScene())
            bone->Turn(AboutDepth(_springs[i].Angle));
}

// The tail gives way to what is worn on the back.
void CastRig::MakeTailRoom()
{
    Object* tail = _build.SpringBones.empty() ? nullptr : _build.SpringBones.front().Get();
    const Object* neck = Socket(CastSocket::Neck);
    const Object* back = Socket(CastSocket::Back);
    if (!_isBackWorn || _build.Is.TailRoom <= 0 || !tail || tail->Name != "tail.1" || !neck || !back)
        return;
    const Vec3 up = Owner().Up();
    Vec3 away = back->Position() - neck->Position();
    away -= up * Dot(away, up);
    if (Dot(away, away) >= 1e-6f)
        tail->Turn(Quaternion::AngleAxis(_build.Is.TailRoom, Cross(up, Normalized(away))));
}

void CastRig::PlantFeet()
{
    const float tilt = _wasGrounded ? SlopeDegrees * FootSlope : 0;
    for (std::size_t i = 0; i < FootCount; ++i)
    {
        Object* foot = _build.Feet[i].Get();
        if (!foot)
            continue;
        if (tilt != 0)
            foot->Turn(AboutDepth(tilt));
        const float height = foot->Position().Y - Owner().Position().Y;
        const float change = height - _steps[i].Height;
        if (_isRunning && change >= 0 && _steps[i].Change < 0 && Footfall)
            Footfall();
        _steps[i] = {height, change};
    }
}

// The eyes look where the head is about to turn, up in a jump and down in a fall.
void CastRig::Gaze(float dt)
{
    constexpr float reach = 8; // degrees
    constexpr float seconds = 0.08f;
    const float aside = std::clamp(LookYaw / 20, -1.0f, 1.0f);
    const float up = std::clamp(_lastSpeed.Y / 10, -1.0f, 1.0f);
    _gaze = Lerp(_gaze, {0, aside * reach, up * reach}, 1 - std::exp(-dt / seconds));
    const Quaternion turn = Quaternion::Euler(_gaze.X, _gaze.Y, _gaze.Z);
    for (const auto& pupils : _build.Pupils)
        if (Object* object = pupils.Get(); object && object->IsActiveInScene())
            object->SetLocalRotation(turn);
}

// ---- Shown at once

void CastRig::PreviewFlyerArms(FlyerPose pose)
{
    FlyerArms = pose;
    _flyerArm = 1;
    HoldFlyer();
}
void CastRig::DropFlyerArms()
{
    FlyerArms.reset();
    _flyerArm = 0;
}
void CastRig::PreviewHang()
{
    _isHanging = true;
    _reach = 1;
    Reach();
}
void CastRig::PreviewVaultTuck(float weight)
{
    VaultTuck = weight;
    TuckLegs(weight);
}
void CastRig::PreviewForm()
{
    _popX = _popV = 0;
    ApplyLate();
}
}

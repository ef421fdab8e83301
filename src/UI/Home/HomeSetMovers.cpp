/*
 * Moves scenery by formulas of the frame's game time instead of adding up steps, so a place
 * follows from the clock and from where the object stood in Started(), and no error builds up.
 * Both movers take that start once, write place and rotation anew in each Frame(), and leave them
 * as they are under reduced motion. DefineHomeSetMovers() ties them to tags of object files.
 */
#include "UI/Home/HomeSetMovers.h"

#include <algorithm>
#include <cmath>

#include "Engine/Clock.h"
#include "Engine/Scene/Object.h"
#include "Engine/Scene/ObjectFile.h"
#include "Services/PlayerSettings.h"

namespace Tornik::UI
{
namespace
{
constexpr float Circle = 2 * Pi;

float Seconds()
{
    return static_cast<float>(Clock::Frame().Game);
}
}

void HomeSetDrift::Started()
{
    _base = Owner().LocalPosition();
    _rotation = Owner().LocalRotation();
}

void HomeSetDrift::Frame()
{
    if (Services::MotionSettings::Reduced())
        return;
    const float t = Seconds();
    float x = _base.X + t * Speed;
    // Wraps x into MinX..MaxX. With -260..260, an x of 300 gives floor(560 / 520) = 1 and comes
    // out at -220; floor also brings -300 back, to 220. Without a span there is nothing to divide
    // by, and x runs on unbounded.
    if (const float span = MaxX - MinX; span > 0)
        x = MinX + std::clamp(x - MinX - span * std::floor((x - MinX) / span), 0.0f, span);
    // The start's x shifts the wave, so that neighbours don't bob together.
    const float wave = std::sin(Circle * (t * BobHz + std::abs(_base.X) * 0.13f));
    Owner().SetLocalPosition({x, _base.Y + wave * Bob, _base.Z});
    Owner().SetLocalRotation(_rotation * Quaternion::AngleAxis(wave * RollDegrees, Vec3::Right()));
}

void HomeSetOrbit::Started()
{
    _center = Owner().LocalPosition();
    // Keeps the fraction as the phase: X = 9 and Z = 4 give 3.77, thus 0.77. floor keeps it in
    // 0..1 for negative sums too.
    const float start = _center.X * 0.37f + _center.Z * 0.11f;
    _phase = start - std::floor(start); // birds of one set don't fly in step
}

void HomeSetOrbit::Frame()
{
    // A period close to 0 would blow up the division below.
    if (std::abs(Period) < 0.01f || Services::MotionSettings::Reduced())
        return;
    const float angle = Circle * (Seconds() / Period + _phase);
    // The height runs at twice the angle, so it rises and falls twice in a round.
    Owner().SetLocalPosition(_center +
                             Vec3{RadiusX * std::cos(angle), Rise * std::sin(2 * angle), RadiusZ * std::sin(angle)});
    const float side = Period >= 0 ? 1.0f : -1.0f;
    // The slope of the ellipse at this angle, without the height. A negative period runs the angle
    // backwards, so `side` turns the heading and the bank round with it.
    const Vec3 heading{-std::sin(angle) * RadiusX * side, 0, std::cos(angle) * RadiusZ * side};
    // Without a heading, as with both radii 0, there is no way to look, and the rotation stays.
    if (Dot(heading, heading) > 0.0001f)
        Owner().SetLocalRotation(Quaternion::LookRotation(heading) *
                                 Quaternion::AngleAxis(side * BankDegrees, Vec3::Forward()));
}

void DefineHomeSetMovers()
{
    ObjectFile::Define("drift",
                       [](const ObjectFile::Attributes& a)
                       {
                           // The values are captured here, so the function can dress an object
                           // without the attributes. It writes each public field, so the defaults
                           // in the class don't count for objects from files.
                           return [speed = a.Number("speed", -1.6f), reach = a.Number("reach", 260),
                                   bob = a.Number("bob"), hz = a.Number("hz"), roll = a.Number("roll")](Object& object)
                           {
                               auto& drift = object.Add<HomeSetDrift>();
                               drift.Speed = speed;
                               drift.MinX = -reach;
                               drift.MaxX = reach;
                               drift.Bob = bob;
                               drift.BobHz = hz;
                               drift.RollDegrees = roll;
                           };
                       });
    ObjectFile::Define("orbit",
                       [](const ObjectFile::Attributes& a)
                       {
                           return [radii = a.Vector("radii", {9, 0, 4}), period = a.Number("period", 14),
                                   rise = a.Number("rise", 0.8f), bank = a.Number("bank", 18)](Object& object)
                           {
                               auto& orbit = object.Add<HomeSetOrbit>();
                               orbit.RadiusX = radii.X;
                               orbit.RadiusZ = radii.Z;
                               orbit.Period = period;
                               orbit.Rise = rise;
                               orbit.BankDegrees = bank;
                           };
                       });
}
}

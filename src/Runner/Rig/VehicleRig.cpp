#include "Runner/Rig/VehicleRig.h"

#include <algorithm>
#include <cmath>

#include "Base/Format.h"

namespace Tornik::Runner
{
void VehicleRig::Created()
{
    for (const char* name : {"Wheel{0}", "Leg{0}"})
        for (int i = 1;; ++i)
        {
            Object* part = Owner().Find(Format(name, i));
            if (!part)
                break;
            _wheels.push_back({part, part->LocalRotation()});
        }
}

void VehicleRig::Spin(float metersPerSecond, float worldScale, float dt)
{
    constexpr float stride = 38; // degrees
    const float turn = metersPerSecond * dt / std::max(Is.WheelRadius * worldScale, 0.01f) * Degrees;
    _angle = std::fmod(_angle + turn, 360.0f);
    for (std::size_t i = 0; i < _wheels.size(); ++i)
        if (Object* part = _wheels[i].Part.Get())
        {
            // Legs next to each other take turns.
            const float half = i % 2 == 0 ? 0.0f : 180.0f;
            const float angle = Is.HasLegs ? stride * std::sin((half + _angle) * Radians) : _angle;
            part->SetLocalRotation(_wheels[i].Rest * Quaternion::AngleAxis(angle, Vec3::Up()));
        }
}
}

#include "UI/Menu/MenuCameraBreath.h"

#include <algorithm>
#include <cmath>

#include "Engine/Clock.h"
#include "Engine/Scene/Object.h"
#include "Services/PlayerSettings.h"

namespace Tornik::UI
{
namespace
{
constexpr float MovedSquared = 0.000001f; // metres
constexpr float MovedDegrees = 0.01f;
}

MenuCameraBreath::Pose MenuCameraBreath::Current() const
{
    return {Owner().Position(), Owner().Rotation()};
}

void MenuCameraBreath::CaptureRest()
{
    _rest = Current();
}

void MenuCameraBreath::SnapToRest()
{
    _weight = 0;
    _written.reset();
    if (!_rest)
        return;
    Owner().SetPosition(_rest->Position);
    Owner().SetRotation(_rest->Rotation);
}

void MenuCameraBreath::HandOver()
{
    Active = false;
    SnapToRest();
}

bool MenuCameraBreath::WasMoved() const
{
    if (!_written)
        return false;
    const Pose now = Current();
    const Vec3 moved = now.Position - _written->Position;
    return Dot(moved, moved) > MovedSquared || Angle(now.Rotation, _written->Rotation) > MovedDegrees;
}

void MenuCameraBreath::LateFrame()
{
    const bool isWanted = Active && !Services::MotionSettings::Reduced();
    if (!_rest)
    {
        if (!isWanted)
            return;
        CaptureRest();
    }
    if (WasMoved())
    {
        _weight = 0;
        _written.reset();
        _hasYielded = true;
    }
    if (_hasYielded)
    {
        if (Active)
            return;
        _hasYielded = false;
    }
    const float dt = Clock::Frame().GameDelta;
    _weight = MoveTowards(_weight, isWanted ? 1.0f : 0.0f, dt / std::max(Fade, 0.05f));
    if (_weight <= 0)
    {
        _written.reset();
        return;
    }
    _seconds += dt;
    Write(SmoothStep(_weight));
}

void MenuCameraBreath::Write(float weight)
{
    const float phase = 2 * Pi * _seconds / Period;
    const Vec3 offset{0, std::sin(1.7f * phase + 1.3f) * Bob, std::sin(phase) * Dolly};
    const float yaw = weight * std::sin(0.5f * phase + 0.7f) * YawDegrees;
    Owner().SetPosition(_rest->Position + _rest->Rotation * offset * weight);
    Owner().SetRotation(_rest->Rotation * Quaternion::AngleAxis(yaw, Vec3::Up()));
    _written = Current();
}
}

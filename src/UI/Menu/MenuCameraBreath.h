#pragma once

#include <optional>

#include "Engine/Math/Transforms.h"
#include "Engine/Scene/Component.h"

namespace Tornik::UI
{
// Lets the menu's camera sway a little around its place while nothing else happens. Whoever else moves the camera has
// it at once; the sway comes back after Active has been off.
class MenuCameraBreath final : public Component
{
public:
    float Period = 14;   // seconds
    float Dolly = 0.12f; // metres, along the view
    float YawDegrees = 0.35f;
    float Bob = 0.035f; // metres
    float Fade = 0.8f;  // seconds
    bool Active = false;

    void CaptureRest();
    void SnapToRest();
    void HandOver();
    void LateFrame() override;

private:
    struct Pose
    {
        Vec3 Position;
        Quaternion Rotation;
    };
    [[nodiscard]] Pose Current() const;
    [[nodiscard]] bool WasMoved() const; // by somebody else, since it was last written
    void Write(float weight);

    std::optional<Pose> _rest;
    std::optional<Pose> _written;
    float _seconds = 0;
    float _weight = 0; // 0..1
    bool _hasYielded = false;
};
}

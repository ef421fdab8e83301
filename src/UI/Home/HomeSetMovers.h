#pragma once

#include "Engine/Math/Transforms.h"
#include "Engine/Scene/Component.h"

// What moves behind the menus while nobody touches anything. Object files have them as <drift speed="-0.4"
// reach="260"/> and <orbit radii="9 0 4" period="14"/>. They stand still with reduced motion.
namespace Tornik::UI
{
// Goes on and on along x and comes in again at the other end, on its waves.
class HomeSetDrift final : public Component
{
public:
    float Speed = -1.6f; // metres a second
    float MinX = -260;
    float MaxX = 260;
    float Bob = 0.12f; // metres
    float BobHz = 0.18f;
    float RollDegrees = 1.2f;

    void Started() override;
    void Frame() override;

private:
    Vec3 _base;
    Quaternion _rotation;
};

// Flies around an ellipse and looks where it flies.
class HomeSetOrbit final : public Component
{
public:
    float RadiusX = 9;
    float RadiusZ = 4;
    float Period = 14; // seconds; below 0 the other way round
    float Rise = 0.8f;
    float BankDegrees = 18;

    void Started() override;
    void Frame() override;

private:
    Vec3 _center;
    float _phase = 0; // 0..1
};

void DefineHomeSetMovers(); // before the first set is read
}

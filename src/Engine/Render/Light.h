#pragma once

#include <cstdint>

#include "Engine/Scene/Object.h"

namespace Tornik
{
// The sun shines along its object's forward and casts the shadows; a point light shines around its object, without any.
class Light final : public Component
{
public:
    enum class Kind : std::uint8_t
    {
        Sun,
        Point
    };

    Light() = default;
    explicit Light(Kind kind, Tornik::Color color = Tornik::Color::White(), float intensity = 1, float range = 10)
        : Is(kind), Color(color), Intensity(intensity), Range(range)
    {
    }

    Kind Is = Kind::Sun;
    Tornik::Color Color = Tornik::Color::White();
    float Intensity = 1;
    float Range = 10;         // of a point light, metres
    float ShadowStrength = 1; // of the sun; 0 casts none

    void Created() override;
    void Enabled() override;
    void Disabled() override;
};
}

#pragma once

#include <cstdint>
#include <optional>

#include "Engine/Render/Texture.h"
#include "Engine/Scene/Object.h"

namespace Tornik
{
// Looks along its object's forward. Every enabled camera draws in each frame: those with a target first, then the main
// one to the window.
class Camera final : public Component
{
public:
    float FieldOfView = 60; // vertical, degrees
    bool IsOrthographic = false;
    float OrthographicSize = 5; // half the height, metres
    float Near = 0.2f;
    float Far = 600;

    enum class Clear : std::uint8_t
    {
        Sky,
        Color
    };
    Clear ClearsTo = Clear::Sky;
    Color Background = Color::Black(); // for Clear::Color, with its alpha

    bool IsMain = false;
    std::uint32_t Layers = ~0u;
    RenderTexturePtr Target; // none: the window
    float TargetAspect = 0;  // width by height; 0 takes that of the target
    bool HasPasses = true;   // ink and post-processing, where the quality allows them

    // The enabled camera marked as main; none when there isn't any.
    [[nodiscard]] static Camera* Main();

    [[nodiscard]] float Aspect() const;
    [[nodiscard]] Matrix View() const;
    [[nodiscard]] Matrix Projection() const;
    [[nodiscard]] Matrix ViewProjection() const { return Projection() * View(); }

    // 0..1 across the picture, y up; none for a point behind the camera.
    [[nodiscard]] std::optional<Vec2> ToViewport(Vec3 point) const;
    [[nodiscard]] Vec3 FromViewport(Vec2 place, float depth) const; // depth in metres along the view

    void Render(); // now, whether it is enabled or not

    void Enabled() override;
    void Disabled() override;
};
}

#pragma once

#include <memory>
#include <vector>

#include "Engine/Render/Curves.h"
#include "Engine/Render/Renderer.h"

namespace Tornik
{
// A band through points that always shows its broad side. The texture stretches from the first to the last of them.
class LineRenderer : public Renderer
{
public:
    LineRenderer() = default;
    explicit LineRenderer(MaterialPtr material);

    std::vector<Vec3> Points;
    bool InWorld = true; // false: in the object's place
    Curve WidthOver;     // along the line
    float Width = 0.1f;  // metres, times WidthOver
    Gradient ColorOver;  // along the line
    int CapPoints = 0;   // round ends

    void SetWidth(float start, float end);
    void SetColor(Color start, Color end);

    [[nodiscard]] Kind GetKind() const override { return Kind::Line; }
    [[nodiscard]] Bounds WorldBounds() const override;
    void Draw(DrawList& list) override;

private:
    std::unique_ptr<Mesh> _band;
};

// The band that an object leaves behind it.
class TrailRenderer final : public LineRenderer
{
public:
    using LineRenderer::LineRenderer;

    float Seconds = 0.5f;       // that a point stays
    float PointDistance = 0.1f; // metres between points
    bool IsEmitting = true;

    void Clear();
    void LateFrame() override;
    [[nodiscard]] int Order() const override { return 1000; } // after all that moves

private:
    std::vector<double> _times; // game time of each point, the newest first
};
}

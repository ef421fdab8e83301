#pragma once

#include <vector>

#include "Engine/Render/Renderer.h"
#include "Runner/MeshSlicer.h"

namespace Tornik
{
class Camera;
}

namespace Tornik::Runner
{
class CastRig;

// A runner cut in two: the legs stay, the upper half slides off, lies about and comes back. Shown in place of the
// runner, in the pose that it had.
class SliceHalves final : public Component
{
public:
    static SliceHalves& Create(Object& parent); // hidden

    // Before the runner itself is hidden. The sign of `direction` says to which side it falls.
    void Show(CastRig& rig, float direction, float seconds);
    void Hide();
    void Prewarm(CastRig& rig, Camera* camera); // cuts and draws once, unseen: the first time takes a moment
    void Step(float dt);
    [[nodiscard]] std::size_t LastVertexCount() const { return _vertices; } // of what was cut last

    void LateFrame() override;
    [[nodiscard]] int Order() const override { return 1; } // after the rig

private:
    struct Half
    {
        MeshRenderer* Is = nullptr; // below this object
        MeshPtr Shape;
    };
    struct Part
    {
        Ref<Renderer> Source;
        Half Top;
        Half Bottom;
    };
    struct Plane
    {
        Vec3 Normal;
        float Height; // along it, from this object
        Quaternion Lie;
    };

    bool Fits(CastRig& rig);
    void Build(CastRig& rig);
    static Half NewHalf(Object& parent, const Renderer& source);
    std::size_t Cut(Part& part, const Plane& plane);
    void Report(double milliseconds);
    static void Fill(Half& half, const Renderer& source, const MeshData& vertices,
                     std::vector<MeshSlicer::Triangles>& triangles);

    Object* _top = nullptr; // below this object
    Object* _bottom = nullptr;
    Ref<CastRig> _rig; // for which the parts were made
    std::vector<Part> _parts;
    std::vector<Renderer*> _found; // on the rig, just now
    std::size_t _vertices = 0;
    bool _isReported = false;
    bool _isPrewarming = false;
    bool _isShown = false;
    float _time = 0;
    float _seconds = 0;
    float _side = 1;
    Vec3 _land; // where the upper half comes to rest

    // Of the cut, used again and again.
    MeshData _pose;
    std::vector<float> _distances;
    std::vector<MeshSlicer::Triangles> _above;
    std::vector<MeshSlicer::Triangles> _below;
    float _foot = 0; // heights of the lowest points: standing, and of the upper half lying
    float _low = 0;
};
}

#pragma once

#include <cstdint>
#include <vector>

#include "Engine/Render/Material.h"
#include "Engine/Render/Mesh.h"
#include "Engine/Scene/Object.h"

namespace Tornik
{
class DrawList;

// What an object looks like. One that is disabled, or whose object isn't active, isn't drawn.
class Renderer : public Component
{
public:
    enum class Kind : std::uint8_t
    {
        Mesh,
        Skinned,
        Particles,
        Line,
        Text
    };

    // One for each submesh; the last one serves those beyond. Without any nothing is drawn.
    std::vector<MaterialPtr> Materials;
    PropertyBlock Properties; // go over the materials' values
    bool CastsShadows = true;
    bool ReceivesShadows = true;

    void SetMaterial(MaterialPtr material) { Materials.assign(1, std::move(material)); }
    [[nodiscard]] MaterialPtr GetMaterial() const { return Materials.empty() ? nullptr : Materials.front(); }

    [[nodiscard]] virtual Kind GetKind() const = 0;
    [[nodiscard]] virtual Bounds WorldBounds() const = 0; // as it stands now
    [[nodiscard]] bool WasVisible() const;                // some camera saw it in the last frame

    // What a camera or the sun draws of it.
    virtual void Draw(DrawList& list) = 0;

    void Enabled() override;
    void Disabled() override;

private:
    friend class WorldRenderer;
    std::int64_t _seenInFrame = -2;
    int _place = -1; // in the list of those to draw
};

class MeshRenderer : public Renderer
{
public:
    MeshRenderer() = default;
    MeshRenderer(MeshPtr mesh, MaterialPtr material);

    MeshPtr Mesh;
    bool IsMerged = false; // a StaticBatch draws it

    [[nodiscard]] Kind GetKind() const override { return Kind::Mesh; }
    [[nodiscard]] Bounds WorldBounds() const override;
    void Draw(DrawList& list) override;

private:
    mutable Bounds _bounds;
    mutable const Tornik::Mesh* _boundsOf = nullptr;
    mutable std::uint32_t _boundsVersion = 0;
    mutable std::uint32_t _boundsStamp = 0;
};

// A mesh that follows bones, which are ordinary objects: turn one after the animator, in LateFrame, and the skin
// follows.
class SkinnedRenderer final : public Renderer
{
public:
    SkinnedRenderer() = default;
    SkinnedRenderer(MeshPtr mesh, MaterialPtr material, std::vector<Ref<Object>> bones);

    MeshPtr Mesh;
    std::vector<Ref<Object>> Bones; // by the mesh's bone numbers

    [[nodiscard]] Kind GetKind() const override { return Kind::Skinned; }
    [[nodiscard]] Bounds WorldBounds() const override; // around the pose
    void Draw(DrawList& list) override;

    // The current pose as a mesh in this object's place, its scale applied: to be shown with the object's position and
    // rotation alone.
    void BakePose(MeshData& into) const;

private:
    void Pose(std::vector<Matrix>& matrices) const; // from the mesh to the world
    void MeasureBones() const;

    mutable std::vector<Bounds> _boxes; // of each bone's vertices, in the mesh
    mutable const Tornik::Mesh* _boxesOf = nullptr;
    mutable std::uint32_t _boxesVersion = 0;
};

// Around each vertex, not around a turned box. For what is measured now and then.
[[nodiscard]] Bounds TightBounds(const Renderer& renderer);

// The sum of what is seen of an object: the boxes of all renderers on it and below it but particles. Size 1 at its
// place when there are none.
[[nodiscard]] Bounds WorldBoundsOf(Object& object, Object::Which which = Object::Which::Active);
}

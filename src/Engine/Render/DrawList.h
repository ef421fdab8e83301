#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <optional>
#include <span>
#include <unordered_map>
#include <vector>

#include "Engine/Render/FrameValues.h"
#include "Engine/Render/Frustum.h"
#include "Engine/Render/GpuMesh.h"
#include "Engine/Render/Material.h"
#include "Engine/Render/Rendering.h"
#include "Engine/Render/Shader.h"
#include "Engine/Render/UniformStream.h"

namespace Tornik
{
class Renderer;

// Everything that one picture is made of. Renderers add themselves; then those with the same mesh, shader and values
// are drawn in one go.
class DrawList
{
public:
    // What turns towards the viewer asks here.
    Vec3 Eye;
    Vec3 Right;
    Vec3 Up;
    Vec3 Forward;
    bool IsForShadows = false;

    void Begin(const Matrix& view, Vec3 eye, ShaderPass pass, const Frustum& seen);
    // `bones` lead from the mesh straight to the world; then `place` is not used.
    void Add(const Renderer& renderer, const Mesh& mesh, const Matrix& place, std::span<const Matrix> bones = {});

    // Puts all in order and writes what the shaders need. Then the stream is uploaded, and the parts can be drawn.
    void Finish(UniformStream& stream);
    // In the middle of a load frames may go by. `aim` then binds again what is drawn onto.
    void DrawSolid(const UniformStream& stream, Rendering::Statistics& statistics,
                   const std::function<void()>& aim) const
    {
        Draw(stream, _solid, statistics, aim);
    }
    void DrawSeeThrough(const UniformStream& stream, Rendering::Statistics& statistics,
                        const std::function<void()>& aim) const
    {
        Draw(stream, _seeThrough, statistics, aim);
    }

    static void BindTextures(const Material& material, const PropertyBlock* overrides);
    static void SetBlending(const Material& material);

private:
    struct Instance // InstanceOf of assets/shaders/Common.glsl
    {
        Vec4 Rows[3];
        Vec4 BaseColor;
        Vec4 Emission; // w: 1 takes shadows
    };
    // A material as this picture needs it.
    struct Surface
    {
        const Material* Of;
        const PropertyBlock* Overrides; // none when a renderer overrides only what travels with its instance
        const ShaderProgram* Program;
        const ShaderProgram* Ink; // none without an outline
        std::uint32_t Values;     // in the stream
        Vec4 BaseColor;
        Vec4 Emission;
        int Queue;
    };
    struct Item
    {
        GpuMesh* Gpu;
        const ShaderProgram* Program;
        std::uint32_t Surface;
        std::uint32_t Instance;
        std::int32_t Bones; // the first of them, -1 without
        GpuMesh::Stretches Seen;
        std::uint16_t Submesh;
        bool IsMirrored;
        bool IsInk;
        float Depth;

        [[nodiscard]] bool GoesWith(const Item& other) const;
    };
    struct Batch
    {
        Item First;
        std::uint32_t Instances; // these three in the stream
        std::uint32_t Values;
        std::uint32_t Bones;
        int Count;
        int Queue;
        float Depth;
    };

    std::uint32_t SurfaceFor(const Material& material, const PropertyBlock& overrides, bool isSkinned);
    std::uint32_t MakeSurface(const Material& material, const PropertyBlock* overrides, bool isSkinned);
    void MakeBatches(const std::vector<Item>& items, std::vector<Batch>& batches, UniformStream& stream);
    std::uint32_t AddBones(std::size_t first, UniformStream& stream) const;
    void Draw(const UniformStream& stream, const std::vector<Batch>& batches, Rendering::Statistics& statistics,
              const std::function<void()>& aim) const;

    struct Known
    {
        std::int32_t Surfaces[2] = {-1, -1}; // for skins: the second
        std::int32_t& operator[](int i) { return Surfaces[i]; }
    };

    [[nodiscard]] GpuMesh::Stretches SeenOf(const Mesh& mesh, const Matrix& place) const;

    ShaderPass _pass = ShaderPass::Color;
    std::optional<Frustum> _seen;
    std::vector<Surface> _surfaces;
    std::unordered_map<const Material*, Known> _surfaceOf;
    std::vector<Instance> _instances;
    std::vector<Matrix> _bones;
    std::vector<Item> _solidItems;
    std::vector<Item> _seeThroughItems;
    std::vector<Batch> _solid;
    std::vector<Batch> _seeThrough;
    std::vector<Instance> _together; // both used again and again
    std::vector<Vec4> _values;
};
}

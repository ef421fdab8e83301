#pragma once

#include <compare>
#include <vector>

#include "Engine/Render/Gpu.h"
#include "Engine/Render/Mesh.h"

namespace Tornik
{
// The graphics card's copy of a mesh, brought up to date when it is drawn.
class GpuMesh
{
public:
    static GpuMesh& Of(const Mesh& mesh);

    // What a vertex has where its mesh says nothing.
    static void SetDefaults();

    // A long mesh, such as that of a course, has its triangles in stretches along its x, so that only those in sight
    // are drawn. Others are a single one.
    static constexpr float StretchLength = 20; // metres of the mesh
    struct Stretches
    {
        int First = 0;
        int Last = 0;
        friend auto operator<=>(const Stretches&, const Stretches&) = default;
    };
    [[nodiscard]] static Stretches AllOf(const Mesh& mesh);

    // Ready to draw: glDrawElements of the submesh. An outline needs more of the mesh than the rest.
    void Bind(bool forOutline = false);
    // The same, ahead of the picture and in steps: while a scene is built, a large mesh takes longer than a frame has.
    void Prepare(bool forOutline);
    struct Part
    {
        int Count = 0;
        std::uintptr_t Offset = 0; // bytes
    };
    [[nodiscard]] Part GetPart(int submesh, Stretches seen) const;
    [[nodiscard]] unsigned IndexType() const { return _indexType; }
    [[nodiscard]] std::uint32_t Number() const { return _number; } // its own, for sorting

private:
    explicit GpuMesh(const Mesh& mesh);
    void Upload(bool inSteps);
    void UploadVertices(bool inSteps);
    void UploadTriangles();
    [[nodiscard]] std::vector<std::vector<std::uint32_t>> Sorted(const std::vector<std::uint32_t>& triangles);
    [[nodiscard]] bool IsCurrent() const { return _array.IsMade() && _version == _mesh.Version(); }
    void UploadInkNormals(const std::vector<struct PackedNormal>& normals);

    const Mesh& _mesh;
    std::uint32_t _number;
    std::uint32_t _version = 0;
    std::uint32_t _inkVersion = 0;
    Gpu::Name _array{Gpu::Kind::VertexArray};
    Gpu::Name _vertices{Gpu::Kind::Buffer};
    Gpu::Name _inkNormals{Gpu::Kind::Buffer};
    Gpu::Name _indices{Gpu::Kind::Buffer};
    unsigned _indexType = 0;
    int _stretches = 1;                  // of each submesh
    std::vector<std::uintptr_t> _starts; // of all of them in turn, in indices, and the end of the last
    int _reach = 0;                      // stretches into which a triangle reaches beyond its own
};
}

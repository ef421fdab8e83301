#pragma once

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

    // Ready to draw: glDrawElements of the submesh. An outline needs more of the mesh than the rest.
    void Bind(bool forOutline = false);
    struct Part
    {
        int Count = 0;
        std::uintptr_t Offset = 0; // bytes
    };
    [[nodiscard]] Part GetPart(int submesh) const { return _parts[static_cast<std::size_t>(submesh)]; }
    [[nodiscard]] unsigned IndexType() const { return _indexType; }
    [[nodiscard]] std::uint32_t Number() const { return _number; } // its own, for sorting

private:
    explicit GpuMesh(const Mesh& mesh);
    void Upload();
    void UploadVertices();
    void UploadTriangles();
    void UploadInkNormals();

    const Mesh& _mesh;
    std::uint32_t _number;
    std::uint32_t _version = 0;
    std::uint32_t _inkVersion = 0;
    Gpu::Name _array{Gpu::Kind::VertexArray};
    Gpu::Name _vertices{Gpu::Kind::Buffer};
    Gpu::Name _inkNormals{Gpu::Kind::Buffer};
    Gpu::Name _indices{Gpu::Kind::Buffer};
    unsigned _indexType = 0;
    std::vector<Part> _parts;
};
}

#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "Engine/Math/Transforms.h"

namespace Tornik
{
class GpuMesh;

// The four bones that move a vertex; the weights add up to 1.
struct BoneWeights
{
    std::array<std::uint8_t, 4> Bones = {0, 0, 0, 0};
    std::array<float, 4> Weights = {1, 0, 0, 0};
};

// Every list but Positions is either empty or as long as it. Faces run clockwise as seen from outside.
struct MeshData
{
    std::vector<Vec3> Positions = {};
    std::vector<Vec3> Normals = {};
    std::vector<Vec4> Tangents = {};
    std::vector<Color32> Colors = {}; // as written in a style sheet (sRGB); white without a list
    std::vector<Vec4> Uv = {};        // most use two of the four
    std::vector<Vec4> Uv1 = {};
    std::vector<std::vector<std::uint32_t>>
        Submeshes; // corners of triangles, three by three; each has its own material

    std::vector<BoneWeights> Bones = {};
    std::vector<Matrix> BindPoses = {}; // from the mesh to each bone, as they stood when it was bound

    // The first submesh, made when there is none.
    [[nodiscard]] std::vector<std::uint32_t>& Triangles();

    // Each vertex takes the average of its triangles, larger ones counting more. Corners that share a vertex are
    // smooth, others sharp; a triangle without an area has no say.
    void RecalculateNormals();
    [[nodiscard]] Bounds MeasureBounds() const; // empty at the origin without positions

    void AddTriangle(std::uint32_t a, std::uint32_t b, std::uint32_t c);
    // Adds the other mesh at its place; its submeshes go to those of the same number. A mirroring place keeps the faces
    // turned outwards.
    void Append(const MeshData& other, const Matrix& place);
    // Makes one vertex of those that are alike in everything. What has been put together from parts gets much smaller.
    void Weld();
    // These triangles alone, such as a submesh or a stretch of one. It keeps no more vertices than they use, however
    // many there are.
    [[nodiscard]] MeshData Only(const std::vector<std::uint32_t>& triangles) const;
};

// A shape that renderers share. Its data stays readable; the graphics card gets a copy when it is next drawn.
class Mesh
{
public:
    Mesh();
    explicit Mesh(std::string name, MeshData data = {});
    ~Mesh();
    Mesh(const Mesh&) = delete;
    Mesh& operator=(const Mesh&) = delete;

    std::string Name;

    [[nodiscard]] const MeshData& Data() const { return _data; }
    // Ask anew for each change: the mesh takes it that its data is different afterwards.
    [[nodiscard]] MeshData& Edit();

    // Measured after a change, unless set by hand.
    [[nodiscard]] const Bounds& GetBounds() const;
    void SetBounds(const Bounds& bounds);

    [[nodiscard]] std::uint32_t Version() const { return _version; }

private:
    friend class GpuMesh;

    MeshData _data;
    mutable Bounds _bounds;
    mutable bool _isMeasured = false;
    bool _hasOwnBounds = false;
    std::uint32_t _version = 1;
    mutable std::unique_ptr<GpuMesh> _gpu;
};
using MeshPtr = std::shared_ptr<Mesh>;
}

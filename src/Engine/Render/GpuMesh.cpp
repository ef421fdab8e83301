#include "Engine/Render/GpuMesh.h"

#include <algorithm>
#include <cstring>
#include <epoxy/gl.h>
#include <unordered_map>

namespace Tornik
{
namespace
{
// Places of the vertex attributes, as assets/shaders/Common.glsl has them.
enum Attribute : unsigned
{
    Position,
    Normal,
    ColorOf,
    Uv,
    Uv1,
    Tangent,
    Bones,
    Weights,
    InkNormal
};

// Lists one behind the other in a single buffer: each is what a change most often rewrites as a whole.
class Layout
{
public:
    void Add(Attribute attribute, const void* data, std::size_t count, std::size_t size, int parts, unsigned type,
             bool isNormalized)
    {
        _lists.push_back({attribute, data, count * size, _size, parts, type, isNormalized, static_cast<int>(size)});
        _size += (count * size + 3) / 4 * 4;
    }
    void Upload() const
    {
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(_size), nullptr, GL_STATIC_DRAW);
        for (const List& list : _lists)
        {
            glBufferSubData(GL_ARRAY_BUFFER, static_cast<GLintptr>(list.Offset), static_cast<GLsizeiptr>(list.Bytes),
                            list.Data);
            glEnableVertexAttribArray(list.Place);
            glVertexAttribPointer(list.Place, list.Parts, list.Type, list.IsNormalized, list.Stride,
                                  reinterpret_cast<const void*>(list.Offset));
        }
    }

private:
    struct List
    {
        Attribute Place;
        const void* Data;
        std::size_t Bytes;
        std::size_t Offset;
        int Parts;
        unsigned Type;
        bool IsNormalized;
        int Stride;
    };
    std::vector<List> _lists;
    std::size_t _size = 0;
};

struct PackedNormal
{
    std::int8_t X, Y, Z, W;
};
PackedNormal Pack(Vec3 normal)
{
    const auto byte = [](float v)
    { return static_cast<std::int8_t>(RoundHalfEvenToInt(static_cast<double>(v * 127))); };
    normal = Normalized(normal);
    return {byte(normal.X), byte(normal.Y), byte(normal.Z), 0};
}

// An outline grows outwards along these. Vertices at one place share theirs, or the ink would gape at sharp edges.
std::vector<PackedNormal> InkNormals(const MeshData& data)
{
    struct Hash
    {
        std::size_t operator()(Vec3 p) const
        {
            std::uint32_t bits[3];
            std::memcpy(bits, &p, sizeof bits);
            return (bits[0] * 73856093u) ^ (bits[1] * 19349663u) ^ (bits[2] * 83492791u);
        }
    };
    std::unordered_map<Vec3, Vec3, Hash> sums;
    sums.reserve(data.Positions.size());
    for (std::size_t i = 0; i < data.Positions.size(); ++i)
        sums[data.Positions[i]] += data.Normals[i];
    std::vector<PackedNormal> normals;
    normals.reserve(data.Positions.size());
    for (const Vec3 position : data.Positions)
        normals.push_back(Pack(sums[position]));
    return normals;
}
}

GpuMesh& GpuMesh::Of(const Mesh& mesh)
{
    if (!mesh._gpu)
        mesh._gpu.reset(new GpuMesh(mesh));
    return *mesh._gpu;
}

GpuMesh::GpuMesh(const Mesh& mesh) : _mesh(mesh)
{
    static std::uint32_t s_number = 0;
    _number = ++s_number;
}

void GpuMesh::SetDefaults()
{
    glVertexAttrib4f(ColorOf, 1, 1, 1, 1);
    glVertexAttrib4f(Normal, 0, 1, 0, 0);
}

void GpuMesh::Bind(bool forOutline)
{
    const bool isNew = _array.Make();
    glBindVertexArray(_array.Id());
    if (isNew || _version != _mesh.Version())
        Upload();
    if (forOutline && (isNew || _inkVersion != _version))
        UploadInkNormals();
}

void GpuMesh::Upload()
{
    _version = _mesh.Version();
    _vertices.Make();
    glBindBuffer(GL_ARRAY_BUFFER, _vertices.Id());
    for (unsigned place = Position; place < InkNormal; ++place)
        glDisableVertexAttribArray(place);
    UploadVertices();
    _indices.Make();
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indices.Id());
    UploadTriangles();
}

void GpuMesh::UploadVertices()
{
    const MeshData& data = _mesh.Data();
    const std::size_t count = data.Positions.size();
    Layout layout;
    layout.Add(Position, data.Positions.data(), count, sizeof(Vec3), 3, GL_FLOAT, false);

    std::vector<PackedNormal> normals;
    if (data.Normals.size() == count)
    {
        normals.resize(count);
        std::transform(data.Normals.begin(), data.Normals.end(), normals.begin(), Pack);
        layout.Add(Normal, normals.data(), count, sizeof(PackedNormal), 4, GL_BYTE, true);
    }
    if (data.Colors.size() == count)
        layout.Add(ColorOf, data.Colors.data(), count, sizeof(Color32), 4, GL_UNSIGNED_BYTE, true);
    if (data.Uv.size() == count)
        layout.Add(Uv, data.Uv.data(), count, sizeof(Vec4), 4, GL_FLOAT, false);
    if (data.Uv1.size() == count)
        layout.Add(Uv1, data.Uv1.data(), count, sizeof(Vec4), 4, GL_FLOAT, false);
    if (data.Tangents.size() == count)
        layout.Add(Tangent, data.Tangents.data(), count, sizeof(Vec4), 4, GL_FLOAT, false);

    std::vector<std::array<std::uint8_t, 4>> bones;
    std::vector<Vec4> weights;
    if (data.Bones.size() == count)
    {
        for (const BoneWeights& one : data.Bones)
        {
            bones.push_back(one.Bones);
            weights.push_back({one.Weights[0], one.Weights[1], one.Weights[2], one.Weights[3]});
        }
        layout.Add(Bones, bones.data(), count, sizeof bones[0], 4, GL_UNSIGNED_BYTE, false);
        layout.Add(Weights, weights.data(), count, sizeof(Vec4), 4, GL_FLOAT, false);
    }
    layout.Upload();
}

void GpuMesh::UploadInkNormals()
{
    _inkVersion = _version;
    if (_mesh.Data().Normals.size() != _mesh.Data().Positions.size())
        return;
    const auto normals = InkNormals(_mesh.Data());
    _inkNormals.Make();
    glBindBuffer(GL_ARRAY_BUFFER, _inkNormals.Id());
    Layout layout;
    layout.Add(InkNormal, normals.data(), normals.size(), sizeof(PackedNormal), 4, GL_BYTE, true);
    layout.Upload();
}

void GpuMesh::UploadTriangles()
{
    const MeshData& data = _mesh.Data();
    const bool isSmall = data.Positions.size() <= 65535;
    _indexType = isSmall ? GL_UNSIGNED_SHORT : GL_UNSIGNED_INT;
    const std::size_t size = isSmall ? 2 : 4;
    std::vector<std::uint16_t> small;
    std::vector<std::uint32_t> large;
    _parts.clear();
    for (const auto& triangles : data.Submeshes)
    {
        _parts.push_back({static_cast<int>(triangles.size()), (isSmall ? small.size() : large.size()) * size});
        if (isSmall)
            small.insert(small.end(), triangles.begin(), triangles.end());
        else
            large.insert(large.end(), triangles.begin(), triangles.end());
    }
    const void* indices = isSmall ? static_cast<const void*>(small.data()) : large.data();
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>((isSmall ? small.size() : large.size()) * size),
                 indices, GL_STATIC_DRAW);
}
}

#include "Engine/Render/GpuMesh.h"

#include <algorithm>
#include <cstring>
#include <epoxy/gl.h>
#include <functional>
#include <unordered_map>

#include "Engine/Scene/Loading.h"

namespace Tornik
{
struct PackedNormal
{
    std::int8_t X, Y, Z, W;
};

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

// What is sent of a mesh, one vertex behind the other. Lists behind each other would lie further apart in a larger
// mesh, and software renderers compile a shader anew for each distance.
class Vertices
{
public:
    explicit Vertices(std::size_t count) : _count(count) {}

    // A list that isn't as long as the others is none. `pack` makes of one of its values what is sent.
    template <typename T, typename Pack>
    void Add(Attribute attribute, const std::vector<T>& list, int parts, unsigned type, bool isNormalized, Pack pack)
    {
        if (list.size() != _count)
            return;
        _lists.push_back({attribute, parts, type, isNormalized, _size,
                          [&list, pack](std::uint8_t* to, std::size_t step)
                          {
                              for (const T& value : list)
                              {
                                  const auto packed = pack(value);
                                  std::memcpy(to, &packed, sizeof packed);
                                  to += step;
                              }
                          }});
        _size += sizeof(pack(list[0]));
    }
    [[nodiscard]] std::vector<std::uint8_t> Pack(bool inSteps) const
    {
        std::vector<std::uint8_t> all(_count * _size);
        for (const List& list : _lists)
        {
            list.Write(all.data() + list.Offset, _size);
            if (inSteps)
                Loading::Pause();
        }
        return all;
    }
    void Upload(const std::vector<std::uint8_t>& packed) const
    {
        for (const List& list : _lists)
        {
            glEnableVertexAttribArray(list.Place);
            glVertexAttribPointer(list.Place, list.Parts, list.Type, list.IsNormalized, static_cast<int>(_size),
                                  reinterpret_cast<const void*>(list.Offset));
        }
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(packed.size()), packed.data(), GL_STATIC_DRAW);
    }

private:
    struct List
    {
        Attribute Place;
        int Parts;
        unsigned Type;
        bool IsNormalized;
        std::size_t Offset; // bytes within a vertex
        std::function<void(std::uint8_t* to, std::size_t step)> Write;
    };
    std::vector<List> _lists;
    std::size_t _count;
    std::size_t _size = 0; // of a vertex, bytes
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
    if (data.Normals.size() != data.Positions.size())
        return {};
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
    if (!IsCurrent())
        Upload(false);
    else
        glBindVertexArray(_array.Id());
    if (forOutline && _inkVersion != _version)
        UploadInkNormals(InkNormals(_mesh.Data()));
}

void GpuMesh::Prepare(bool forOutline)
{
    constexpr std::size_t manyVertices = 10'000;
    if (!IsCurrent())
        Upload(true);
    if (!forOutline || _inkVersion == _version || _mesh.Data().Positions.size() < manyVertices)
        return;
    const auto normals = Loading::Start([&data = _mesh.Data()] { return InkNormals(data); }).Take();
    Bind(); // other things were drawn meanwhile
    UploadInkNormals(normals);
}

void GpuMesh::Upload(bool inSteps)
{
    UploadVertices(inSteps);
    if (inSteps && Loading::Pause())
        glBindVertexArray(_array.Id());
    _indices.Make();
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indices.Id());
    UploadTriangles();
    if (inSteps)
        Loading::Pause();
}

void GpuMesh::UploadVertices(bool inSteps)
{
    const MeshData& data = _mesh.Data();
    const auto bones = [](const BoneWeights& one) { return one.Bones; };
    const auto weights = [](const BoneWeights& one) { return one.Weights; };
    Vertices vertices(data.Positions.size());
    vertices.Add(Position, data.Positions, 3, GL_FLOAT, false, std::identity());
    vertices.Add(Normal, data.Normals, 4, GL_BYTE, true, Pack);
    vertices.Add(ColorOf, data.Colors, 4, GL_UNSIGNED_BYTE, true, std::identity());
    vertices.Add(Uv, data.Uv, 4, GL_FLOAT, false, std::identity());
    vertices.Add(Uv1, data.Uv1, 4, GL_FLOAT, false, std::identity());
    vertices.Add(Tangent, data.Tangents, 4, GL_FLOAT, false, std::identity());
    vertices.Add(Bones, data.Bones, 4, GL_UNSIGNED_BYTE, false, bones);
    vertices.Add(Weights, data.Bones, 4, GL_FLOAT, false, weights);
    const std::vector<std::uint8_t> packed = vertices.Pack(inSteps);

    _array.Make();
    glBindVertexArray(_array.Id());
    _version = _mesh.Version();
    _inkVersion = 0; // those of a lost device are gone, too
    _vertices.Make();
    glBindBuffer(GL_ARRAY_BUFFER, _vertices.Id());
    for (unsigned place = Position; place < InkNormal; ++place)
        glDisableVertexAttribArray(place);
    vertices.Upload(packed);
}

void GpuMesh::UploadInkNormals(const std::vector<PackedNormal>& normals)
{
    _inkVersion = _version;
    if (normals.empty())
        return;
    _inkNormals.Make();
    glBindBuffer(GL_ARRAY_BUFFER, _inkNormals.Id());
    Vertices vertices(normals.size());
    vertices.Add(InkNormal, normals, 4, GL_BYTE, true, std::identity());
    vertices.Upload(vertices.Pack(false));
}

void GpuMesh::UploadTriangles()
{
    const MeshData& data = _mesh.Data();
    const bool isSmall = data.Positions.size() <= 65535;
    _indexType = isSmall ? GL_UNSIGNED_SHORT : GL_UNSIGNED_INT;
    std::vector<std::uint16_t> small;
    std::vector<std::uint32_t> large;
    _stretches = AllOf(_mesh).Last + 1;
    _starts.clear();
    _reach = 0;
    const auto add = [&](const std::vector<std::uint32_t>& stretch)
    {
        _starts.push_back(small.size() + large.size()); // one of them is empty
        if (isSmall)
            small.insert(small.end(), stretch.begin(), stretch.end());
        else
            large.insert(large.end(), stretch.begin(), stretch.end());
    };
    for (const auto& triangles : data.Submeshes)
        if (_stretches == 1)
            add(triangles);
        else
            std::ranges::for_each(Sorted(triangles), add);
    _starts.push_back(small.size() + large.size());
    const void* indices = isSmall ? static_cast<const void*>(small.data()) : large.data();
    glBufferData(GL_ELEMENT_ARRAY_BUFFER,
                 static_cast<GLsizeiptr>(small.size() * sizeof small[0] + large.size() * sizeof large[0]), indices,
                 GL_STATIC_DRAW);
}

// Each triangle lies in the stretch where it begins, in the order in which they came.
std::vector<std::vector<std::uint32_t>> GpuMesh::Sorted(const std::vector<std::uint32_t>& triangles)
{
    const MeshData& data = _mesh.Data();
    const float start = _mesh.GetBounds().Min.X;
    const auto stretchAt = [&](float x)
    { return std::clamp(FloorToInt((x - start) / StretchLength), 0, _stretches - 1); };
    std::vector<std::vector<std::uint32_t>> sorted(static_cast<std::size_t>(_stretches));
    for (std::size_t i = 0; i + 2 < triangles.size(); i += 3)
    {
        const auto [low, high] = std::minmax(
            {data.Positions[triangles[i]].X, data.Positions[triangles[i + 1]].X, data.Positions[triangles[i + 2]].X});
        const int first = stretchAt(low);
        _reach = std::max(_reach, stretchAt(high) - first);
        auto& stretch = sorted[static_cast<std::size_t>(first)];
        stretch.insert(stretch.end(), {triangles[i], triangles[i + 1], triangles[i + 2]});
    }
    return sorted;
}

GpuMesh::Stretches GpuMesh::AllOf(const Mesh& mesh)
{
    constexpr int Fewest = 4;
    if (mesh._hasOwnBounds) // its shader moves it about
        return {};
    const int count = CeilToInt(mesh.GetBounds().Size().X / StretchLength);
    return {0, count < Fewest ? 0 : count - 1};
}

GpuMesh::Part GpuMesh::GetPart(int submesh, Stretches seen) const
{
    const int own = submesh * _stretches;
    const std::uintptr_t start = _starts[static_cast<std::size_t>(own + std::max(seen.First - _reach, 0))];
    const std::uintptr_t end = _starts[static_cast<std::size_t>(own + seen.Last + 1)];
    return {static_cast<int>(end - start), start * (_indexType == GL_UNSIGNED_SHORT ? 2 : 4)};
}
}

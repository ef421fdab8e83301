#include "Engine/Render/Mesh.h"

#include <atomic>
#include <limits>
#include <string>
#include <unordered_map>

#include "Engine/Render/GpuMesh.h"

namespace Tornik
{
std::vector<std::uint32_t>& MeshData::Triangles()
{
    if (Submeshes.empty())
        Submeshes.emplace_back();
    return Submeshes.front();
}

void MeshData::AddTriangle(std::uint32_t a, std::uint32_t b, std::uint32_t c)
{
    auto& triangles = Triangles();
    triangles.insert(triangles.end(), {a, b, c});
}

void MeshData::RecalculateNormals()
{
    Normals.assign(Positions.size(), Vec3{});
    for (const auto& triangles : Submeshes)
        for (std::size_t i = 0; i + 2 < triangles.size(); i += 3)
        {
            const std::uint32_t a = triangles[i], b = triangles[i + 1], c = triangles[i + 2];
            // Twice the area long, which is its weight.
            const Vec3 normal = Cross(Positions[b] - Positions[a], Positions[c] - Positions[a]);
            Normals[a] += normal;
            Normals[b] += normal;
            Normals[c] += normal;
        }
    for (Vec3& normal : Normals)
    {
        const float length = Length(normal);
        normal = length > 1e-12f ? normal * (1 / length) : Vec3::Up();
    }
}

Bounds MeshData::MeasureBounds() const
{
    if (Positions.empty())
        return {};
    Bounds bounds{Positions.front(), Positions.front()};
    for (const Vec3 position : Positions)
        bounds.Include(position);
    return bounds;
}

namespace
{
// A list that only one of the two meshes has is filled up with what its absence means.
template <typename T>
void AppendList(std::vector<T>& to, std::size_t before, const std::vector<T>& from, std::size_t added, T unset)
{
    if (to.empty() && from.empty())
        return;
    to.resize(before, unset);
    if (from.empty())
        to.resize(before + added, unset);
    else
        to.insert(to.end(), from.begin(), from.end());
}
}

void MeshData::Append(const MeshData& other, const Matrix& place)
{
    const std::size_t before = Positions.size();
    const std::size_t added = other.Positions.size();
    const bool isMirrored = place.Determinant3() < 0;
    const Matrix turned = place.Inverse();

    for (const Vec3 position : other.Positions)
        Positions.push_back(place.Point(position));
    AppendList(Normals, before, other.Normals, added, Vec3::Up());
    if (!other.Normals.empty())
        for (std::size_t i = before; i < Normals.size(); ++i)
        {
            // By the transposed inverse, so that they stay upright on stretched surfaces.
            const Vec3 n = Normals[i];
            const auto& m = turned.M;
            Normals[i] = Normalized({m[0] * n.X + m[1] * n.Y + m[2] * n.Z, m[4] * n.X + m[5] * n.Y + m[6] * n.Z,
                                     m[8] * n.X + m[9] * n.Y + m[10] * n.Z});
        }
    AppendList(Tangents, before, other.Tangents, added, Vec4{});
    AppendList(Colors, before, other.Colors, added, Color32{});
    AppendList(Uv, before, other.Uv, added, Vec4{});
    AppendList(Uv1, before, other.Uv1, added, Vec4{});
    AppendList(Bones, before, other.Bones, added, BoneWeights{});

    Submeshes.resize(std::max(Submeshes.size(), other.Submeshes.size()));
    for (std::size_t s = 0; s < other.Submeshes.size(); ++s)
    {
        const auto& triangles = other.Submeshes[s];
        const auto corner = [&](std::size_t i) { return static_cast<std::uint32_t>(before) + triangles[i]; };
        for (std::size_t i = 0; i + 2 < triangles.size(); i += 3)
            Submeshes[s].insert(Submeshes[s].end(),
                                {corner(i), corner(i + (isMirrored ? 2 : 1)), corner(i + (isMirrored ? 1 : 2))});
    }
}

namespace
{
// Calls for each list of the two meshes that has anything in it.
template <typename Call>
void ForEachList(MeshData& to, const MeshData& from, Call&& call)
{
    const auto list = [&](auto& a, const auto& b)
    {
        if (!b.empty())
            call(a, b);
    };
    list(to.Positions, from.Positions);
    list(to.Normals, from.Normals);
    list(to.Tangents, from.Tangents);
    list(to.Colors, from.Colors);
    list(to.Uv, from.Uv);
    list(to.Uv1, from.Uv1);
    list(to.Bones, from.Bones);
}

void CopyVertex(MeshData& to, const MeshData& from, std::size_t i)
{
    ForEachList(to, from, [&](auto& a, const auto& b) { a.push_back(b[i]); });
}

// All that a vertex has, as one piece of text.
std::string KeyOf(const MeshData& data, std::size_t i)
{
    std::string key;
    MeshData none;
    ForEachList(none, data,
                [&](auto&, const auto& list) { key.append(reinterpret_cast<const char*>(&list[i]), sizeof list[i]); });
    return key;
}
}

void MeshData::Weld()
{
    MeshData welded;
    std::vector<std::uint32_t> places;
    std::unordered_map<std::string, std::uint32_t> known;
    for (std::size_t i = 0; i < Positions.size(); ++i)
    {
        const auto [place, isNew] = known.try_emplace(KeyOf(*this, i), static_cast<std::uint32_t>(known.size()));
        if (isNew)
            CopyVertex(welded, *this, i);
        places.push_back(place->second);
    }
    welded.Submeshes = std::move(Submeshes);
    for (auto& triangles : welded.Submeshes)
        for (std::uint32_t& corner : triangles)
            corner = places[corner];
    welded.BindPoses = std::move(BindPoses);
    *this = std::move(welded);
}

MeshData MeshData::Only(const std::vector<std::uint32_t>& triangles) const
{
    MeshData only;
    constexpr auto unused = std::numeric_limits<std::uint32_t>::max();
    std::vector<std::uint32_t> places(Positions.size(), unused);
    for (const std::uint32_t corner : triangles)
    {
        if (places[corner] == unused)
        {
            places[corner] = static_cast<std::uint32_t>(only.Positions.size());
            CopyVertex(only, *this, corner);
        }
        only.Triangles().push_back(places[corner]);
    }
    only.BindPoses = BindPoses;
    return only;
}

namespace
{
// No two meshes share one: who keeps something of a mesh may find another in its place.
std::uint32_t NewVersion()
{
    static std::atomic<std::uint32_t> s_last = 0; // meshes are made on other threads, too
    return ++s_last;
}
}

Mesh::Mesh() : _version(NewVersion()) {}
Mesh::Mesh(std::string name, MeshData data) : Name(std::move(name)), _data(std::move(data)), _version(NewVersion()) {}
Mesh::~Mesh() = default;

MeshData& Mesh::Edit()
{
    _version = NewVersion();
    _isMeasured = false;
    return _data;
}

const Bounds& Mesh::GetBounds() const
{
    if (!_isMeasured && !_hasOwnBounds)
    {
        _bounds = _data.MeasureBounds();
        _isMeasured = true;
    }
    return _bounds;
}

void Mesh::SetBounds(const Bounds& bounds)
{
    _bounds = bounds;
    _hasOwnBounds = true;
}
}

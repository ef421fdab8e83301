#include "Runner/MeshSlicer.h"

#include <algorithm>
#include <array>

namespace Tornik::Runner::MeshSlicer
{
namespace
{
Vec4 Mixed(Vec4 a, Vec4 b, float share)
{
    return a * (1 - share) + b * share;
}
Color32 Mixed(Color32 a, Color32 b, float share)
{
    const auto byte = [share](std::uint8_t from, std::uint8_t to)
    { return static_cast<std::uint8_t>(Lerp(static_cast<float>(from), static_cast<float>(to), share) + 0.5f); };
    return {byte(a.R, b.R), byte(a.G, b.G), byte(a.B, b.B), byte(a.A, b.A)};
}

// The new vertex between two others; each list stays either empty or whole.
std::uint32_t Between(MeshData& mesh, std::uint32_t a, std::uint32_t b, float share)
{
    const auto add = [&](auto& list, auto mix)
    {
        if (!list.empty())
            list.push_back(mix(list[a], list[b]));
    };
    const auto mixed = [share](auto from, auto to) { return Mixed(from, to, share); };
    mesh.Positions.push_back(Lerp(mesh.Positions[a], mesh.Positions[b], share));
    add(mesh.Normals, [share](Vec3 from, Vec3 to) { return Normalized(Lerp(from, to, share)); });
    add(mesh.Tangents,
        [share](Vec4 from, Vec4 to)
        {
            const Vec3 way = Normalized(Lerp(Vec3{from.X, from.Y, from.Z}, Vec3{to.X, to.Y, to.Z}, share));
            return Vec4{way.X, way.Y, way.Z, from.W};
        });
    add(mesh.Colors, mixed);
    add(mesh.Uv, mixed);
    add(mesh.Uv1, mixed);
    return static_cast<std::uint32_t>(mesh.Positions.size() - 1);
}
}

void Split(MeshData& mesh, std::vector<float>& distances, const Triangles& triangles, Triangles& above,
           Triangles& below)
{
    const auto isAbove = [&](std::uint32_t vertex) { return distances[vertex] >= 0; };
    const auto add = [](Triangles& to, std::uint32_t a, std::uint32_t b, std::uint32_t c) {
        to.insert(to.end(), {a, b, c});
    };
    for (std::size_t i = 0; i + 2 < triangles.size(); i += 3)
    {
        std::array<std::uint32_t, 3> t = {triangles[i], triangles[i + 1], triangles[i + 2]};
        const auto count = std::count_if(t.begin(), t.end(), isAbove);
        if (count == 0 || count == 3)
        {
            add(count ? above : below, t[0], t[1], t[2]);
            continue;
        }
        // The corner that is alone on its side comes first.
        const auto lone = std::find_if(t.begin(), t.end(), [&](std::uint32_t v) { return isAbove(v) == (count == 1); });
        std::rotate(t.begin(), lone, t.end());
        const auto cut = [&](std::uint32_t to)
        {
            const float from = distances[t[0]];
            const std::uint32_t vertex = Between(mesh, t[0], to, from / (from - distances[to]));
            distances.push_back(0);
            return vertex;
        };
        const std::uint32_t h = cut(t[1]);
        const std::uint32_t k = cut(t[2]);
        add(count == 1 ? above : below, t[0], h, k);
        Triangles& others = count == 1 ? below : above;
        add(others, h, t[1], t[2]);
        add(others, h, t[2], k);
    }
}
}

#include "Track/Routes/StreetLights.h"

#include <array>

#include "Track/Course/BoxSight.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CoursePalette.h"
#include "Track/Scenery/DecorLook.h"
#include "Track/Shapes/PropMesh.h"

namespace Tornik::Track::StreetLights
{
using CoursePalette::Iron;
using CoursePalette::LampGlow;
using TrackMesh::AddBox;

namespace
{
void AddPost(MeshLists& to, Vec3 foot, float half, Extent up, Color32 color)
{
    AddBox(to, {foot.X - half, foot.X + half}, {foot.Y + up.From, foot.Y + up.To}, {foot.Z - half, foot.Z + half},
           color);
}

// Calls with neighbouring corners of a hexagon; seen from outside, the first one is on the left.
template <typename Add>
void ForHexagon(Vec3 center, float radius, Add&& add)
{
    const auto corner = [&](int k)
    {
        const float angle = static_cast<float>(k) * Pi / 3;
        return center + Vec3{radius * std::cos(angle), 0, radius * std::sin(angle)};
    };
    for (int k = 0; k < 6; ++k)
        add(corner(k), corner(k + 1));
}
}

bool HidesBox(const RouteSite& site, Vec3 foot)
{
    constexpr float Half = 0.26f;
    return site.Look.Decor->ClearBoxWindows &&
           BoxSight::Blocking(site.Profile, {foot - Vec3{Half, 0, Half}, foot + Vec3{Half, LampHeight, Half}},
                              BoxSight::NearDepth) >= 0;
}

void AddLamp(MeshLists& to, Vec3 foot)
{
    AddPost(to, foot, 0.16f, {0, 0.45f}, Iron);
    AddPost(to, foot, 0.07f, {0.45f, 3.9f}, Iron);
    AddPost(to, foot, 0.18f, {3.9f, 3.98f}, Iron);
    const Vec3 glass{0, 0.44f, 0};
    ForHexagon(foot + Vec3{0, 3.98f, 0}, 0.19f,
               [&](Vec3 a, Vec3 b) { TrackMesh::Face(to, a + glass, b + glass, b, a, LampGlow); });
    const Vec3 tip = foot + Vec3{0, LampHeight, 0};
    ForHexagon(foot + Vec3{0, 4.42f, 0}, 0.26f, [&](Vec3 a, Vec3 b) { AddTriangle(to, a, tip, b, Iron); });
}

void AddLantern(MeshLists& to, Vec3 bottom)
{
    AddPost(to, bottom, 0.16f, {0, 0.08f}, Iron);
    AddPost(to, bottom, 0.13f, {0.08f, 0.46f}, LampGlow);
    for (const float x : {-0.14f, 0.12f})
        for (const float z : {-0.14f, 0.12f})
            AddBox(to, {bottom.X + x, bottom.X + x + 0.02f}, {bottom.Y + 0.08f, bottom.Y + 0.46f},
                   {bottom.Z + z, bottom.Z + z + 0.02f}, Iron);
    const Vec3 tip = bottom + Vec3{0, 0.66f, 0};
    constexpr std::array Eaves = {Vec2{-0.2f, -0.2f}, Vec2{0.2f, -0.2f}, Vec2{0.2f, 0.2f}, Vec2{-0.2f, 0.2f}};
    const auto eave = [&](std::size_t i) { return bottom + Vec3{Eaves[i % 4].X, 0.46f, Eaves[i % 4].Y}; };
    for (std::size_t i = 0; i < Eaves.size(); ++i)
        AddTriangle(to, eave(i), tip, eave(i + 1), Iron);
    AddPost(to, bottom, 0.025f, {0.66f, 0.8f}, Iron);
}

void AddAwning(MeshLists& to, Extent along, float top, float wallZ, Color32 color)
{
    constexpr float StripeWidth = 0.32f;
    constexpr Color32 Cream{246, 240, 228, 255};
    const int nearest = RoundHalfEvenToInt(static_cast<double>((along.To - along.From) / StripeWidth));
    const int count = nearest < 3 ? 2 : nearest;
    const auto edge = [&](int i)
    { return Lerp(along.From, along.To, static_cast<float>(i) / static_cast<float>(count)); };
    const float back = wallZ - 0.02f, front = wallZ - 0.75f, low = top - 0.32f;
    for (int i = 0; i < count; ++i)
    {
        const float a = edge(i), b = edge(i + 1);
        const Color32 stripe = i % 2 == 0 ? color : Cream;
        TrackMesh::Sheet(to, {{a, low, front}, {a, top, back}, {b, top, back}, {b, low, front}}, stripe);
        TrackMesh::Face(to, {a, top - 0.5f, wallZ - 0.76f}, {a, low, wallZ - 0.76f}, {b, low, wallZ - 0.76f},
                        {b, top - 0.5f, wallZ - 0.76f}, stripe);
    }
}
}

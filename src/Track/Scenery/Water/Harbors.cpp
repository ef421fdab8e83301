#include "Core/Track/TrackProfile.h"
#include "Track/Course/CourseLook.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Scenery/BoxClearance.h"
#include "Track/Scenery/Water/WaterLook.h"
#include "Track/Scenery/Water/WaterScenery.h"
#include "Track/Scenery/Water/WaterShapes.h"
#include "Track/Shapes/TrackMesh.h"

// Basins behind the course: water between quays, with bollards and moored boats.
namespace Tornik::Track::WaterScenery
{
using namespace WaterShapes;

namespace
{
constexpr float QuayThick = 0.7f;

struct Basin
{
    float From;
    float To;
    float NearZ;
    float Level;
};

bool HasHarbors(const Scenery& s)
{
    return !s.Look.Waters->Harbors.empty() && s.Track;
}

// Below the median height of the course along it.
float LevelOf(const Scenery& s, const Vec4& harbor)
{
    constexpr float Drop = 0.45f;
    constexpr float Step = 2;
    std::vector<float> heights;
    for (float x = harbor.X * s.LevelLength; x <= harbor.Y * s.LevelLength; x += Step)
        heights.push_back(s.CourseHeight(std::clamp(x, 0.0f, s.Track->Length())));
    if (heights.empty())
        return -Drop;
    const auto middle = heights.begin() + static_cast<std::ptrdiff_t>(heights.size() / 2);
    std::ranges::nth_element(heights, middle);
    return *middle - Drop;
}

// A bay is deepest in its middle.
float FarEdge(const Scenery& s, const Vec4& harbor, float x)
{
    if (!s.Look.Waters->HarborBay)
        return harbor.W;
    const float length = (harbor.Y - harbor.X) * s.LevelLength;
    const float part = length > 0 ? Clamp01((x - harbor.X * s.LevelLength) / length) : 0;
    return harbor.Z + (harbor.W - harbor.Z) * (0.35f + 0.65f * std::sin(Pi * part));
}

void PlaceBollards(Scenery& s, const Basin& basin)
{
    if (!s.Look.Waters->HarborBollard)
        return;
    const float scale = s.Look.Waters->HarborBollardScale > 0 ? s.Look.Waters->HarborBollardScale : 1;
    for (float x = basin.From + 3; x < basin.To - 2; x += 13)
    {
        const float y = std::min(s.CourseHeight(x - 0.4f), s.CourseHeight(x + 0.4f)) - 0.06f;
        Object& bollard = s.Place(*s.Look.Waters->HarborBollard, {x, y, basin.NearZ - 0.35f}, 0, scale);
        bollard.Name = "HarborBollard_" + s.Look.Waters->HarborBollard->Name;
        if (s.Boxes->BoxClearOn() &&
            BoxWindow::Blocking(s.Track.get(), Scenery::WorldBounds(bollard), {.MaxDepth = BoxSight::NearDepth}) >= 0)
            bollard.Destroy();
        else
            Scenery::NoShadows(bollard);
    }
}

void PlaceBoats(Scenery& s, const Vec4& harbor, const Basin& basin, std::size_t slot)
{
    const std::vector<TemplatePtr>& boats = s.Look.Waters->HarborBoats;
    const float spacing = std::max(s.Look.Waters->HarborBoatSpacing, 8.0f);
    for (float x = basin.From + spacing / 2; x < basin.To - 3 && !boats.empty(); x += spacing, ++slot)
    {
        const TemplatePtr& boat = boats[slot % boats.size()];
        if (!boat)
            continue;
        const float near = basin.NearZ + 1.5f, far = FarEdge(s, harbor, x) - 1.5f;
        const Vec3 at{x + spacing * (SeaHash(0.37f * x) - 0.5f) * 0.3f, basin.Level - 0.06f,
                      Lerp(near, far, 0.4f * SeaHash(0.91f * x) + 0.3f)};
        const float turn = (SeaHash(2.17f * x) < 0.5f ? 180.0f : 0.0f) +
                           (SeaHash(0.71f * x) - 0.5f) * (s.Look.Waters->HarborBay ? 70 : 20);
        Object& placed = s.Place(*boat, at, turn, s.Look.Waters->HarborBoatScale);
        placed.Name = "HarborBoat_" + boat->Name;
        Scenery::NoShadows(placed);
    }
}
}

bool InHarbor(const Scenery& s, float x)
{
    constexpr float Slack = 0.004f;
    const float part = x / s.LevelLength;
    return HasHarbors(s) && std::ranges::any_of(s.Look.Waters->Harbors, [part](const Vec4& harbor)
                                                { return part >= harbor.X - Slack && part <= harbor.Y + Slack; });
}

float HarborApron(const Scenery& s, float x, float z, float y)
{
    constexpr float Floor = 1.1f;
    constexpr float Edge = 4;
    const float inset = s.Look.Waters->HarborInset ? Edge : 0;
    for (std::size_t i = 0; i < s.Water.HarborLevels.size(); ++i)
    {
        const Vec4& harbor = s.Look.Waters->Harbors[i];
        const float from = harbor.X * s.LevelLength, to = harbor.Y * s.LevelLength;
        const float outX = std::max({0.0f, from + inset - x, x - to + inset});
        const float outZ = std::max({0.0f, harbor.Z - z, z - FarEdge(s, harbor, x) + inset});
        if (outX < Edge && outZ < Edge)
            y = Lerp(std::min(y, s.Water.HarborLevels[i] - Floor), y, SmoothStep(std::max(outX, outZ) / Edge));
    }
    return y;
}

void CollectHarbors(Scenery& s)
{
    if (HasHarbors(s))
        for (const Vec4& harbor : s.Look.Waters->Harbors)
            s.Water.HarborLevels.push_back(LevelOf(s, harbor));
}

void BuildHarbors(Scenery& s)
{
    constexpr float Step = 4;
    const Color32 near = ColorOr(s.Look.Waters->BackdropA, {63, 142, 140, 255}),
                  far = ColorOr(s.Look.Waters->BackdropB, {33, 86, 107, 255}),
                  side = Mix(ToColor32(s.Look.Course->Wall), {70, 64, 56, 255}, 0.25f),
                  top = ToColor32(s.Look.Course->WallTop), wet = Mix(side, far, 0.5f);
    MeshData water;
    MeshLists quays;
    for (std::size_t i = 0; i < s.Water.HarborLevels.size(); ++i)
    {
        const Vec4& harbor = s.Look.Waters->Harbors[i];
        const Basin basin{harbor.X * s.LevelLength, harbor.Y * s.LevelLength, harbor.Z, s.Water.HarborLevels[i]};
        const float z = basin.NearZ, level = basin.Level, foot = level - 0.6f;
        const auto farZ = [&](float x) { return FarEdge(s, harbor, x); };
        Sweep(water, {basin.From, basin.To}, Step, {near, far},
              [&](float x, std::size_t row) {
                  return Vec3{x, level, row == 0 ? z : farZ(x)};
              });
        for (float x0 = basin.From; x0 < basin.To; x0 += Step)
        {
            const float x1 = std::min(x0 + Step, basin.To);
            const float ground = std::min(s.CourseHeight(x0), s.CourseHeight(x1)) - 0.06f;
            TrackMesh::AddBox(quays, {x0, x1}, {foot, std::max(level + 0.5f, ground)},
                              {std::min(z - QuayThick, 2.9f), z}, side, top);
            TrackMesh::AddBox(quays, {x0, x1}, {foot, level + 0.12f}, {z - 0.05f, z + 0.05f}, wet);
            TrackMesh::AddBox(quays, {x0, x1}, {foot, level + 0.55f},
                              {std::min(farZ(x0), farZ(x1)), std::max(farZ(x0), farZ(x1)) + QuayThick}, side, top);
        }
        for (const float x : {basin.From, basin.To})
            TrackMesh::AddBox(quays, {x - 0.35f, x + 0.35f}, {foot, level + 0.55f},
                              {z - QuayThick, farZ(x) + QuayThick}, side, top);
        s.HeroClear.push_back({basin.From - 2, basin.To + 2, false}); // or trees would stand in it
        PlaceBollards(s, basin);
        PlaceBoats(s, harbor, basin, i);
    }
    if (!water.Positions.empty())
        s.MakeMeshObject("HarborWater", std::move(water), s.Look.Materials->WaterMaterial);
    if (!quays.IsEmpty())
        s.MakeMeshObject("HarborQuay", quays.ToMesh("HarborQuay"), s.Look.Materials->RockMaterial);
}
}

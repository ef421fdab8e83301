#include "Track/BiomeView.h"

#include <array>

#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Noise.h"
#include "Engine/Render/Renderer.h"
#include "Track/CourseShades.h"
#include "Track/TrackMesh.h"

namespace Tornik::Track
{
namespace
{
constexpr float BehindCourse = 3.06f;
constexpr float LandEnd = 70; // metres behind the course; hills and peaks beyond

// A hill's shape: none at the course, higher and wider further away.
float HillAt(float x, float z)
{
    const float grown = SmoothStep((z - 12) / 45);
    return grown * (2 + 9 * Noise(x * 0.021f + 3.1f, z * 0.03f)) +
           SmoothStep((z - 5) / 10) * Noise(x * 0.07f, z * 0.11f);
}

void AddObject(Object& parent, const char* name, const MeshLists& lists, const MaterialPtr& material, bool castsShadows)
{
    auto& renderer = parent.AddChild(name).Add<MeshRenderer>(lists.ToMesh(name), material);
    renderer.CastsShadows = castsShadows;
}
}

float BiomeView::LandAt(float x) const
{
    const float place = std::clamp((x + Lead) / Step, 0.0f, static_cast<float>(_land.size() - 1));
    const auto i = static_cast<std::size_t>(place);
    return Lerp(_land[i], _land[std::min(i + 1, _land.size() - 1)], place - std::floor(place));
}

float BiomeView::GroundAt(float x, float z) const
{
    // A shore falls off to its sea, anything else rises to its hills.
    return LandAt(x) + (_hasSea ? 0.5f * Noise(x * 0.07f, z * 0.11f) - 5 * SmoothStep((z - 25) / 10) : HillAt(x, z));
}

void BiomeView::Build(const Core::TrackProfile& profile)
{
    constexpr int Around = 3; // steps to each side: the land is smoother than the course, and always below it
    constexpr float Below = 0.9f;
    const int count = CeilToInt((profile.Length() + 2 * Lead) / Step) + 1;
    const auto heightOf = [&](int i) { return profile.HeightAt(static_cast<float>(i) * Step - Lead); };
    _land.clear();
    for (int i = 0; i < count; ++i)
    {
        float lowest = heightOf(i);
        for (int k = -Around; k <= Around; ++k)
            lowest = std::min(lowest, heightOf(i + k));
        _land.push_back(lowest - Below);
    }
    for (int pass = 0; pass < 2; ++pass) // no step sideways
        for (std::size_t i = 1; i + 1 < _land.size(); ++i)
            _land[i] = std::min(_land[i], (_land[i - 1] + _land[i] + _land[i + 1]) / 3);
    BuildAll(false);
}

void BiomeView::BuildBackdrop(float length, bool farOnly)
{
    _land.assign(static_cast<std::size_t>(CeilToInt((length + 2 * Lead) / Step) + 1), -0.5f);
    BuildAll(farOnly);
}

void BiomeView::SetBuiltVisible(bool visible)
{
    if (_built)
        _built->SetActive(visible);
}

void BiomeView::BuildAll(bool farOnly)
{
    if (_built)
        _built->Destroy();
    _built = &Owner().AddChild("Scenery");
    if (!_look)
        return;
    _hasSea = _look->Backdrop == BackdropKind::Sea || _look->Backdrop == BackdropKind::City;
    BuildLand();
    if (_hasSea)
        BuildSea();
    else
        BuildRidge(78, 15, 1.7f, _look->HillMidA, _look->HillMidB);
    BuildRidge(_hasSea ? 165 : 108, _hasSea ? 17 : 26, 5.3f, _look->HillFarA, _look->HillFarB);
    BuildPeaks();
    BuildClouds();
    if (farOnly)
        return;
    // The largest first: the others go around them.
    _taken.clear();
    Scatter(_look->Landmarks, {170, 38, 52, 17.9f, 12});
    Scatter(_look->Village, {27, 17, 38, 13.1f, 4});
    Scatter(_look->Trees, {6.5f, 10, 24, 7.9f, 1.4f});
    Scatter(_look->Pines, {6, 24, 62, 11.3f, 1.4f});
    Scatter(_look->Rocks, {17, 5, 14, 4.7f, 1});
    Scatter(_look->Bushes, {9, 4.6f, 8, 2.1f, 0.8f});
}

void BiomeView::BuildLand()
{
    constexpr std::array<float, 9> depths = {BehindCourse, 5, 8, 12, 18, 27, 38, 52, LandEnd};
    const float end = static_cast<float>(_land.size() - 1) * Step - Lead;
    MeshLists land;
    const auto colorAt = [&](float x, float z)
    {
        const float patch = SmoothStep((Noise(x * 0.05f + 8, z * 0.09f) - 0.45f) * 5);
        const Color near = Lerp(_look->Apron, _look->ApronAlt, patch * _look->ApronAlt.A);
        return ToColor32(Lerp(near, _look->HillMidA, SmoothStep((z - 10) / 50)).WithAlpha(1));
    };
    for (float x = -Lead; x < end; x += Step)
        for (std::size_t row = 0; row + 1 < depths.size(); ++row)
        {
            const float z0 = depths[row], z1 = depths[row + 1];
            const auto point = [&](float px, float z) { return Vec3{px, GroundAt(px, z), z}; };
            TrackMesh::Quad(land, {point(x, z0), point(x, z1), point(x + Step, z1), point(x + Step, z0)},
                            {colorAt(x, z0), colorAt(x, z1), colorAt(x + Step, z1), colorAt(x + Step, z0)}, true);
        }
    AddObject(*_built, "Land", land, _look->ApronMaterial, false);
}

void BiomeView::BuildSea()
{
    constexpr float Far = 420;
    const float end = static_cast<float>(_land.size() - 1) * Step - Lead;
    const Color32 near = ToColor32(_look->BackdropA), far = ToColor32(_look->BackdropB);
    MeshLists sea;
    for (float x = -Lead * 4; x < end + Lead * 4; x += 4 * Step)
    {
        const auto point = [&](float px, float z) { return Vec3{px, LandAt(px) - 1, z}; };
        const float next = x + 4 * Step;
        TrackMesh::Quad(sea, {point(x, 30), point(x, Far), point(next, Far), point(next, 30)}, {near, far, far, near},
                        true);
    }
    AddObject(*_built, "Sea", sea, _look->WaterMaterial, false);
}

// A row of hills as a silhouette that the fog takes back.
void BiomeView::BuildRidge(float z, float height, float seed, Color low, Color high)
{
    constexpr float Width = 9;
    const float end = static_cast<float>(_land.size() - 1) * Step - Lead;
    const auto top = [&](float x)
    {
        const float shape = Noise(x * 0.013f + seed, seed) * 0.75f + Noise(x * 0.045f, seed * 3) * 0.25f;
        return LandAt(x) + height * (0.25f + shape);
    };
    MeshLists ridge;
    const Color32 below = ToColor32(low), above = ToColor32(high);
    for (float x = -3 * Lead; x < end + 3 * Lead; x += Width)
    {
        const float next = x + Width;
        TrackMesh::Quad(ridge,
                        {{x, LandAt(x) - 12, z - height},
                         {x, top(x), z},
                         {next, top(next), z},
                         {next, LandAt(next) - 12, z - height}},
                        {below, above, above, below}, true);
    }
    AddObject(*_built, "Ridge", ridge, _look->HillMaterial, false);
}

// Faceted, with a light and a dark side, and snow from a line upwards.
void BiomeView::BuildPeaks()
{
    if (!_look->Peaks)
        return;
    constexpr float Spacing = 62;
    const float end = static_cast<float>(_land.size() - 1) * Step - Lead;
    MeshLists peaks;
    const Color32 light = ToColor32(_look->PeakA), dark = ToColor32(_look->PeakB), snow = ToColor32(_look->PeakSnow);
    for (float x = -3 * Lead; x < end + 4 * Lead; x += Spacing)
    {
        const float seed = x * 0.37f;
        const float height = 52 + 46 * Hash(seed), half = height * (0.62f + 0.2f * Hash(seed + 1));
        const Vec3 summit{x + 20 * Hash(seed + 2), LandAt(x) + height, 190 + 30 * Hash(seed + 3)};
        const float base = LandAt(x) - 10;
        const Vec3 left{summit.X - half, base, summit.Z}, right{summit.X + half, base, summit.Z};
        const Vec3 front{summit.X + half * (Hash(seed + 4) - 0.5f) * 0.7f, base, summit.Z - half};
        const auto facet = [&](Vec3 a, Vec3 b, Vec3 c, Color32 color)
        {
            const std::uint32_t s = peaks.Next();
            for (const Vec3 corner : {a, b, c})
                peaks.Add(corner, color);
            peaks.AddTriangle(s, s + 1, s + 2);
        };
        facet(left, summit, front, light);
        facet(front, summit, right, dark);
        // The cap lies just before the rock; its hem is uneven.
        const auto on = [&](Vec3 foot, float part) { return summit + (foot - summit) * part + Vec3{0, 0, -0.4f}; };
        const float line = 0.34f + 0.14f * Hash(seed + 5);
        const Vec3 tip = summit + Vec3{0, 0.3f, -0.4f};
        const Vec3 hem = on((left + front) * 0.5f, line * 0.72f), hem2 = on((front + right) * 0.5f, line * 1.15f);
        facet(on(left, line), tip, hem, snow);
        facet(hem, tip, on(front, line * 1.2f), snow);
        facet(on(front, line * 1.2f), tip, hem2, Mix(snow, dark, 0.3f));
        facet(hem2, tip, on(right, line * 0.8f), Mix(snow, dark, 0.3f));
    }
    AddObject(*_built, "Peaks", peaks, _look->PeakMaterial, false);
}

void BiomeView::BuildClouds()
{
    if (_look->Clouds.empty())
        return;
    const float end = static_cast<float>(_land.size() - 1) * Step - Lead;
    int i = 0;
    for (float x = -Lead; x < end + Lead; x += 44, ++i)
    {
        const float seed = static_cast<float>(i) * 3.7f;
        const TemplatePtr& cloud = _look->Clouds[static_cast<std::size_t>(i) % _look->Clouds.size()];
        if (!cloud)
            continue;
        Object& placed = cloud->Place(*_built);
        placed.SetLocalPosition({x + 20 * Hash(seed), LandAt(x) + 34 + 26 * Hash(seed + 1), 130 + 40 * Hash(seed + 2)});
        placed.SetLocalScale(1.3f + Hash(seed + 3));
    }
}

void BiomeView::Scatter(const std::vector<TemplatePtr>& things, const Rows& rows)
{
    if (things.empty())
        return;
    const float end = static_cast<float>(_land.size() - 1) * Step - Lead;
    int i = 0;
    for (float at = -Lead * 0.6f; at < end; at += rows.Spacing, ++i)
    {
        const float seed = static_cast<float>(i) * 1.31f + rows.Seed;
        const float x = at + rows.Spacing * 0.8f * Hash(seed);
        const float z = Lerp(rows.FromZ, rows.ToZ, Hash(seed + 0.37f));
        const auto number = static_cast<std::size_t>(Hash(seed + 0.71f) * static_cast<float>(things.size()));
        const TemplatePtr& thing = things[std::min(number, things.size() - 1)];
        const float y = std::max(GroundAt(x, z), LandAt(x) - 1.4f); // at sea on a rock of its own
        const bool isTaken = std::ranges::any_of(_taken,
                                                 [&](Vec3 t) {
                                                     return Length(Vec2{t.X - x, t.Y - z}) < t.Z + rows.Room;
                                                 });
        if (!thing || isTaken || ClearZone.Contains({x, y}))
            continue;
        _taken.push_back({x, z, rows.Room});
        Object& placed = thing->Place(*_built);
        placed.SetLocal({x, y - 0.15f, z},
                        Quaternion::Euler(0, 50 * (Hash(seed + 0.53f) - 0.5f), 0) * placed.LocalRotation(),
                        placed.LocalScale() * (0.85f + 0.35f * Hash(seed + 0.91f)));
    }
}
}

#include "Track/Scenery/Water/FrontPieces.h"

#include "Engine/Math/Noise.h"
#include "Track/Course/CourseLook.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CourseShades.h"
#include "Track/Scenery/SceneryShapes.h"
#include "Track/Scenery/Water/WaterLook.h"
#include "Track/Shapes/TrackMesh.h"

namespace Tornik::Track::FrontPieces
{
namespace
{
constexpr float NearCourse = -3.1f, NearCamera = -10.6f;
constexpr Color32 StoneShade{46, 44, 40, 255};

// Rings of points, one above the other, closed at the top. `at` gives the place and colour of a point of a ring.
struct Corner
{
    Vec3 Position;
    Color32 Color;
};
template <typename At>
void AddLump(MeshLists& to, std::uint32_t rings, std::uint32_t points, At at)
{
    const std::uint32_t first = to.Next();
    for (std::uint32_t ring = 0; ring < rings; ++ring)
        for (std::uint32_t k = 0; k < points; ++k)
        {
            const Corner corner = at(ring, k);
            to.Add(corner.Position, corner.Color);
        }
    for (std::uint32_t ring = 0; ring + 1 < rings; ++ring)
        for (std::uint32_t k = 0; k < points; ++k)
        {
            const std::uint32_t a = first + points * ring + k, b = first + points * ring + (k + 1) % points;
            to.AddTriangle(a, a + points, b);
            to.AddTriangle(b, a + points, b + points);
        }
    const std::uint32_t top = first + points * (rings - 1);
    for (std::uint32_t k = 0; k + 2 < points; ++k)
        to.AddTriangle(top, top + 2 + k, top + 1 + k);
}

// Rocks from the course into the water, each smaller and lower than the one before.
struct Spit
{
    int Fewest, Most;
    float Apart;       // metres along the course
    float Back, Reach; // depth of the first, and to the last
    float Radius, Less;
    float Lift, End; // above the upper and the lower water
    float Points, Wide, Deep;
    Color32 Cover, Light, Rock, Dark;
};
constexpr Spit Snowy = {.Fewest = 3,
                        .Most = 5,
                        .Apart = 1.4f,
                        .Back = -3.05f,
                        .Reach = 3.55f,
                        .Radius = 1.5f,
                        .Less = 0.95f,
                        .Lift = 0.1f,
                        .End = 0.5f,
                        .Points = 8,
                        .Wide = 1.25f,
                        .Deep = 0.8f,
                        .Cover = {236, 242, 248, 255},
                        .Light = {92, 98, 108, 255},
                        .Rock = {92, 98, 108, 255},
                        .Dark = {40, 44, 52, 255}};
constexpr Spit Mossy = {.Fewest = 5,
                        .Most = 5,
                        .Apart = 2.2f,
                        .Back = -2.95f,
                        .Reach = 6.45f,
                        .Radius = 1.6f,
                        .Less = 0.9f,
                        .Lift = 0.15f,
                        .End = 0.45f,
                        .Points = 9,
                        .Wide = 1.3f,
                        .Deep = 0.85f,
                        .Cover = {96, 118, 70, 255},
                        .Light = {170, 166, 156, 255},
                        .Rock = {132, 130, 124, 255},
                        .Dark = {52, 54, 56, 255}};
}

void AddCushion(MeshLists& to, Vec3 foot, Vec3 half, float seed, const TrackMesh::RockColors& colors)
{
    constexpr std::uint32_t Rings = 5, Points = 9;
    AddLump(to, Rings, Points,
            [&](std::uint32_t ring, std::uint32_t point)
            {
                const auto k = static_cast<float>(point);
                const float up = static_cast<float>(ring) / Rings * Pi / 2,
                            angle = (k + Fraction(seed)) / Points * 2 * Pi;
                const float out = std::cos(up) * (0.84f + 0.32f * Hash(1.9f * k + seed));
                return Corner{
                    foot + Vec3{half.X * out * std::cos(angle), half.Y * std::sin(up), half.Z * out * std::sin(angle)},
                    ring == 0  ? colors.Dark
                    : ring < 3 ? colors.Side
                               : colors.Top};
            });
}

void AddRocks(MeshLists& to, float x, Levels y, bool isSnowy)
{
    constexpr std::uint32_t Rings = 5;
    const Spit& spit = isSnowy ? Snowy : Mossy;
    const int count =
        spit.Fewest + static_cast<int>((static_cast<float>(spit.Most - spit.Fewest) + 0.99f) * Noise(0.13f * x, 1.1f));
    for (int i = 0; i < count; ++i)
    {
        const float m = static_cast<float>(i), out = m / static_cast<float>(count - 1);
        const float cx = x + (Noise(0.7f * x + 1.9f * m, 2.2f) - 0.5f) * spit.Apart;
        const float cz = spit.Back - spit.Reach * out + (Noise(m + x, 4.4f) - 0.5f) * 0.3f;
        const float foot = y.Bottom - 0.4f, rise = Lerp(y.Top + spit.Lift, y.Bottom + spit.End, out * out) - foot;
        AddLump(to, Rings, static_cast<std::uint32_t>(spit.Points),
                [&](std::uint32_t ring, std::uint32_t point)
                {
                    const float k = static_cast<float>(point), up = static_cast<float>(ring) / (Rings - 1);
                    const float angle = 2 * Pi * k / spit.Points;
                    const float wild = (1 - up / 2) *
                                       (Noise(1.9f * cx + 0.77f * k, 1.3f * static_cast<float>(ring) + m) - 0.5f) *
                                       0.7f;
                    const float radius = (spit.Radius - spit.Less * out) * (1 - up * up) *
                                             (0.85f + 0.3f * Noise(cx + 1.3f * k, 2.1f * m)) +
                                         0.4f * wild;
                    const Vec3 at{cx + spit.Wide * radius * std::cos(angle),
                                  foot + rise * std::sin(up * Pi / 2) + 0.3f * wild,
                                  cz + spit.Deep * radius * std::sin(angle)};
                    if (up > 0.65f + 0.17f * Noise(2.3f * cx + k, 3.1f * m) && at.Y > y.Bottom + spit.End)
                        return Corner{at, spit.Cover};
                    const bool isLight = (static_cast<std::uint32_t>(i) + point) % 3 == 0;
                    return Corner{at, up <= 0.3f + 0.1f * Noise(cx + 0.5f * k, 9) ? spit.Dark
                                      : isLight                                   ? spit.Light
                                                                                  : spit.Rock};
                });
    }
}

void AddShoreRocks(MeshLists& to, Vec2 along, float water)
{
    constexpr float Every = 0.7f;
    constexpr std::uint32_t Rings = 4, Points = 7;
    constexpr Color32 Wet{56, 60, 60, 255}, Moss{92, 112, 66, 255}, Light{160, 156, 146, 255}, Grey{128, 126, 120, 255};
    for (float x = std::ceil(along.X / Every) * Every; x < along.Y; x += Every)
    {
        const float size = Hash(1.37f * x), chance = Hash(4.17f * x + 0.7f);
        if (size < 0.3f)
            continue;
        const float rise = 0.23f + 0.3f * size * chance, radius = 0.22f + 0.5f * size * Hash(2.91f * x + 0.3f);
        const float z = -3.25f - 1.1f * Hash(5.3f * x);
        AddLump(to, Rings, Points,
                [&](std::uint32_t ring, std::uint32_t point)
                {
                    const auto k = static_cast<float>(ring), j = static_cast<float>(point);
                    const float up = k / (Rings - 1) * Pi / 2, angle = (0.3f * size + j) / Points * 2 * Pi;
                    const float out = radius * std::cos(up) * (0.85f + 0.3f * Hash(x + 1.7f * j + k));
                    const Vec3 at{x + 1.3f * out * std::cos(angle), water - 0.15f + rise * std::sin(up),
                                  z + 0.9f * out * std::sin(angle)};
                    if (ring == 0)
                        return Corner{at, Wet};
                    if (ring == Rings - 1 && chance > 0.6f)
                        return Corner{at, Moss};
                    return Corner{at, ring == Rings - 1 || (ring + point) % 3 == 0 ? Light : Grey};
                });
    }
}

void AddSeaRocks(MeshLists& to, const BiomeProfile& look, float x, Levels y)
{
    constexpr std::uint32_t Rings = 4, Points = 9;
    const Color32 rock = ToColor32(look.Waters->SeaSpitRock), light = Lighten(rock, 0.22f),
                  dark = Mix(rock, {20, 24, 26, 255}, 0.55f);
    const float top = std::max(0.05f, look.Waters->SeaSpitMaxRise) + y.Top;
    const float reach = look.Waters->SeaSpitReach > 0 ? look.Waters->SeaSpitReach : 7.4f;
    for (int i = 0; i < 6; ++i)
    {
        const float m = static_cast<float>(i), out = m / 5;
        const float size = std::min(1.0f, reach / 7.4f + 0.25f) * (1 - 0.5f * out);
        const float cx = x + (SeaHash(0.7f * x + 1.9f * m) - 0.5f) * 0.8f;
        const float cz = -3.05f + (3.05f - reach) * out + (SeaHash(0.3f * x + m) - 0.5f) * 0.3f;
        const float foot = y.Bottom - 0.3f, rise = Lerp(top, y.Top + 0.04f, out) - foot;
        AddLump(to, Rings, Points,
                [&](std::uint32_t ring, std::uint32_t point)
                {
                    const float k = static_cast<float>(point), up = static_cast<float>(ring) / (Rings - 1);
                    const float angle = 2 * Pi * k / Points;
                    const float wild =
                        (SeaHash(1.3f * static_cast<float>(ring) + 1.9f * cx + 0.77f * k) - 0.5f) * 0.25f;
                    const float radius =
                        0.3f * wild + size * (1 - 0.85f * up * up) * (0.3f * SeaHash(cx + 1.3f * k + m) + 0.85f);
                    const Vec3 at{cx + 1.45f * radius * std::cos(angle), foot + rise * std::sqrt(up) + 0.15f * wild,
                                  cz + 0.8f * radius * std::sin(angle)};
                    if (at.Y < y.Top - 0.25f)
                        return Corner{at, dark};
                    return Corner{at, (static_cast<std::uint32_t>(i) + point) % 3 == 0 ? light : rock};
                });
    }
}

void AddStoneSteps(MeshLists& to, const BiomeProfile& look, float x, Levels y, bool isRock)
{
    constexpr int Steps = 5;
    constexpr float From = -2.85f, Depth = 7.95f / Steps;
    const Color32 stone = ColorOr(look.Course->Soil, {196, 186, 168, 255});
    const Color32 top = Lighten(stone, 0.22f), deep = Mix(stone, StoneShade, 0.6f),
                  side = Mix(stone, StoneShade, 0.22f), cap = Mix(top, StoneShade, 0.2f);
    for (int i = 0; i < Steps; ++i)
    {
        const float n = static_cast<float>(i), down = 0.25f * n;
        const float half = isRock ? 0.9f + 0.9f * SeaHash(0.53f * x + 2.3f * n) : 0.95f + 0.25f * SeaHash(0.37f * x);
        const float rough = isRock ? (SeaHash(1.3f * x + n) - 0.5f) * 0.12f : 0;
        const float high = Lerp(y.Top + 0.12f, y.Bottom + 0.5f, isRock ? std::sqrt(down) : down) + rough;
        const float low = std::min(y.Bottom + 0.54f, high - 0.08f);
        const Extent across{x - half, x + half}, out{From - Depth * (n + 1), From - Depth * n};
        TrackMesh::AddBox(to, across, {y.Bottom - 0.3f, low}, out, deep);
        if (high - 0.08f > low + 0.01f)
            TrackMesh::AddBox(to, across, {low, high - 0.08f}, out, side);
        TrackMesh::AddBox(to, across.Wider(0.04f), {high - 0.08f, high}, out.Wider(0.04f), cap, top);
        if (isRock)
            continue;
        const float joint = across.From + 2 * half * (0.35f + 0.3f * SeaHash(x + 1.7f * n));
        TrackMesh::AddBox(to, {joint - 0.02f, joint + 0.02f}, {high - 0.004f, high + 0.004f},
                          {out.From - 0.04f, out.To}, StoneShade);
    }
}

namespace
{
// Boulders heaped over a core of stone. It parts basins of a harbour whose water stands higher here and lower there.
void AddMole(MeshLists& to, float x, Levels y)
{
    constexpr Color32 Core{118, 102, 92, 255};
    constexpr std::array<TrackMesh::RockColors, 2> Stones = {
        {{{186, 166, 142, 255}, {152, 132, 114, 255}, Core}, {{170, 154, 138, 255}, {138, 122, 110, 255}, Core}}};
    constexpr float Half = 0.8f, Step = 0.85f; // metres
    TrackMesh::AddBox(to, Around(x, Half), {y.Bottom, y.Top - 0.15f}, {NearCamera, NearCourse}, Core);
    int i = 0;
    for (float z = NearCourse - 0.3f; z > NearCamera; z -= Step)
        for (const float aside : {-0.62f, 0.05f, 0.66f})
        {
            const float chance = SeaHash(x + 3.1f * static_cast<float>(++i)), size = 0.42f + 0.2f * chance;
            const float low = aside == 0.05f ? 0 : 0.22f; // it slopes to both sides
            TrackMesh::RockLump(to, {x + aside, y.Top - low - 0.2f + 0.12f * chance, z + 0.3f * (chance - 0.5f)},
                                {size, 0.36f, 0.95f * size}, x + static_cast<float>(i),
                                Stones[static_cast<std::size_t>(i % 2)]);
        }
}
}

void AddJetty(MeshLists& to, float x, Levels y)
{
    AddMole(to, x, {y.Top - 0.3f, y.Bottom - 0.6f});
    AddPier(to, Around(x, 1.1f), NearCourse, -5.7f, y);
}

void AddPier(MeshLists& to, Extent along, float shore, float free, Levels y)
{
    constexpr Color32 Plank{150, 112, 78, 255}, PlankDark{98, 70, 50, 255}, Pile{84, 66, 52, 255},
        Iron{46, 48, 56, 255};
    const auto [a, b] = along;
    const Extent out = Between(shore, free);
    const float top = y.Top, x = along.Middle(), in = shore > free ? 1.0f : -1.0f; // from the free end to the shore
    TrackMesh::AddBox(to, along, {top - 0.12f, top}, out, PlankDark, Plank);
    for (float z = out.From + 0.3f; z < out.To; z += 0.3f)
        TrackMesh::AddBox(to, along, {top, top + 0.005f}, {z, z + 0.025f}, PlankDark);
    for (const float at : {a, b - 0.12f})
        TrackMesh::AddBox(to, {at, at + 0.12f}, {top - 0.36f, top - 0.1f}, out, PlankDark);
    for (float z = out.From + 0.15f; z < out.To; z += 1.6f)
        for (const float at : {a + 0.05f, b - 0.27f}) // those at the free end are for boats
            TrackMesh::AddBox(to, {at, at + 0.22f},
                              {y.Bottom - 0.6f, top + (std::abs(z - free) < 0.5f ? 0.35f : -0.12f)}, {z, z + 0.22f},
                              Pile);
    for (const float at : {a + 0.35f, b - 0.35f})
    {
        const float z = free + 0.62f * in;
        TrackMesh::AddBox(to, Around(at, 0.12f), {top, top + 0.32f}, Around(z, 0.12f), Iron);
        TrackMesh::AddBox(to, Around(at, 0.17f), {top + 0.32f, top + 0.4f}, Around(z, 0.17f), Iron);
    }
    const Extent ladder = Around(free - 0.04f * in, 0.02f);
    for (const float at : {x - 0.25f, x + 0.21f})
        TrackMesh::AddBox(to, {at, at + 0.04f}, {y.Bottom, top + 0.6f}, ladder, Iron);
    for (float rung = top - 0.3f; rung > y.Bottom; rung -= 0.3f)
        TrackMesh::AddBox(to, Around(x, 0.25f), {rung, rung + 0.03f}, ladder, Iron);
}

void AddQuayArm(MeshLists& to, float x, float lean, Levels y, Color32 stone)
{
    const std::size_t first = to.Positions.size();
    constexpr float Half = 0.55f, Coping = 0.2f, Wet = 0.7f, Block = 1.9f, Course = 0.55f;
    const Color32 wet = Mix(stone, {52, 58, 62, 255}, 0.5f);
    const Extent out{NearCamera, NearCourse};
    const float foot = y.Bottom + 0.4f + Wet; // as high as waves reach
    TrackMesh::AddBox(to, Around(x, Half), {y.Bottom - 0.3f, foot}, out, wet);
    TrackMesh::AddBox(to, Around(x, Half), {foot, y.Top - Coping}, out, stone);
    int row = 0;
    for (float top = y.Top - Coping - 0.1f; top - Course > foot; top -= Course, ++row) // a few of its blocks show
        for (float z = NearCourse - 0.3f - 0.4f * Block * static_cast<float>(row % 2); z - Block > NearCamera;
             z -= Block)
            if (const float chance = Hash(x + z, row); chance < 0.4f)
                TrackMesh::AddBox(to, Around(x, Half + 0.02f), {top - Course + 0.06f, top}, {z - 0.8f * Block, z},
                                  chance < 0.15f ? Darken(stone, 0.1f) : Lighten(stone, 0.07f));
    TrackMesh::AddBox(to, Around(x, Half + 0.12f), {y.Top - Coping, y.Top}, out, Lighten(stone, 0.12f),
                      Lighten(stone, 0.3f));
    for (std::size_t i = first; i < to.Positions.size(); ++i)
        to.Positions[i].X += lean * (NearCourse - to.Positions[i].Z) / (NearCourse - NearCamera);
}

void AddSnowHeap(MeshLists& to, float x, float y, Color32 snow, Color32 shade)
{
    constexpr std::uint32_t Columns = 11, Rows = 7;
    const std::uint32_t first = to.Next();
    for (std::uint32_t i = 0; i < Columns; ++i)
        for (std::uint32_t j = 0; j < Rows; ++j)
        {
            const float u = 2 * static_cast<float>(i) / (Columns - 1) - 1, v = static_cast<float>(j) / (Rows - 1);
            const float high = Clamp01(1 - u * u) * (0.75f + 0.25f * Noise(2 * u + x, 4 * v));
            to.Add({x + u * (2.6f + 0.6f * Noise(0.3f * x, 3.1f * v)), y - 0.35f + 0.65f * high, -2.85f - 8.35f * v},
                   Mix(shade, snow, high));
        }
    for (std::uint32_t i = 0; i + 1 < Columns; ++i)
        for (std::uint32_t j = 0; j + 1 < Rows; ++j)
        {
            const std::uint32_t q = first + Rows * i + j;
            to.AddTriangle(q, q + Rows + 1, q + 1);
            to.AddTriangle(q, q + Rows, q + Rows + 1);
        }
}

void AddQuay(MeshLists& to, float x, float y, bool isStart, Color32 side, Color32 top)
{
    const float way = isStart ? 1.0f : -1.0f;
    const Extent wall = Between(x - 1.2f * way, x + 0.25f * way);
    TrackMesh::AddBox(to, wall, {y - 3, y + 0.55f}, {NearCamera, NearCourse}, side);
    TrackMesh::AddBox(to, wall.Wider(0.03f), {y - 0.6f, y + 0.25f}, {NearCamera - 0.02f, NearCourse + 0.01f},
                      Mix(side, {70, 80, 84, 255}, 0.55f));
    TrackMesh::AddBox(to, wall.Wider(0.12f), {y + 0.55f, y + 0.72f}, {NearCamera - 0.1f, NearCourse + 0.03f}, top);

    // A slipway down into the water.
    const float x0 = x + 0.25f * way, x1 = x + 2.6f * way, near = -4.85f, far = -3.3f;
    const Vec3 a{x0, y + 0.5f, far}, b{x1, y - 0.3f, far}, c{x1, y - 0.3f, near}, d{x0, y + 0.5f, near};
    TrackMesh::Sheet(to, {a, b, c, d}, top);
    const Vec3 e{x1, y - 0.6f, near}, f{x0, y - 0.6f, near};
    if (isStart)
        TrackMesh::Face(to, d, c, e, f, side);
    else
        TrackMesh::Face(to, c, d, f, e, side);
}
}

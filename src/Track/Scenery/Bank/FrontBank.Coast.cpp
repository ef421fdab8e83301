#include "Track/Scenery/Bank/FrontBank.h"
#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Noise.h"
#include "Engine/Scene/Loading.h"
#include "Track/Course/CourseLayout.h"
#include "Track/Course/CourseLook.h"
#include "Track/Look/CourseShades.h"
#include "Track/Scenery/SceneryShapes.h"
#include "Track/Scenery/Water/FrontPieces.h"
#include "Track/Scenery/Water/WaterLook.h"

namespace Tornik::Track
{
namespace
{
constexpr float RowHeight = 0.19f; // of the stones in a terrace's wall
}

Color32 FrontBank::BeachTone(float over, Color32 sand, Color32 dry)
{
    constexpr float Wet = 0.16f, Grown = 0.55f, Fade = 0.25f; // metres over the water
    return over < Wet ? Darken(sand, 0.2f) : Mix(Lighten(sand, 0.08f), dry, SmoothStep((over - Grown) / Fade));
}

// One metre of the bank where the sea runs up to it: fine enough for a smooth edge, with foam along it.
void FrontBank::AddBeach(MeshData& to, float x) const
{
    constexpr int Along = 2;
    constexpr std::array<int, Rows.size() - 1> Across = {1, 1, 1, 2, 3, 3, 2}; // so many pieces for each row
    // Beside plain ground it has that one's few corners.
    const auto height = [&](float column, std::size_t row, float part)
    {
        const float back = BackZ - Depth * Rows[row], front = BackZ - Depth * Rows[row + 1];
        return ShoreAt(column - 1) && ShoreAt(column + 1)
                   ? PointAt(column, Lerp(back, front, part)).Y
                   : Lerp(PointAt(column, back).Y, PointAt(column, front).Y, part);
    };
    const Shore shore = *ShoreAt(x);
    const float seawards = ShoreAt(x + 1)->In > shore.In ? 1.0f : -1.0f;
    for (std::size_t row = 0; row + 1 < Rows.size(); ++row)
        for (int piece = 0; piece < Across[row]; ++piece)
            for (int step = 0; step < Along; ++step)
            {
                const auto at = [&](int dx, int dz)
                {
                    const float along = static_cast<float>(step + dx) / Along,
                                part = static_cast<float>(piece + dz) / static_cast<float>(Across[row]);
                    return Vec3{x + along, Lerp(height(x, row, part), height(x + 1, row, part), along),
                                BackZ - Depth * Lerp(Rows[row], Rows[row + 1], part)};
                };
                const Vec3 front = at(0, 1), back = at(0, 0), nextBack = at(1, 0), nextFront = at(1, 1);
                AddQuad(to, {front, back, nextBack, nextFront},
                        {ToneAt(front), ToneAt(back), ToneAt(nextBack), ToneAt(nextFront)},
                        Normalized(UpNormal(back - front, nextBack - front) + Vec3::Up())); // sand has soft shades
                AddTideEdge(to, {front, back, nextBack}, shore.Water, seawards);
                AddTideEdge(to, {front, nextBack, nextFront}, shore.Water, seawards);
            }
}

// Foam on the water where that triangle of the ground dips into it, over the foam that lies along the course.
void FrontBank::AddTideEdge(MeshData& to, const std::array<Vec3, 3>& ground, float water, float seawards) const
{
    constexpr float Over = 0.01f;
    const auto edge = CutAt(ground, water + CourseLayout::FoamRise + Over);
    if (!edge)
        return;
    const Color32 foam = ColorOr(_look.Waters->BackdropC, {232, 244, 242, 255});
    const auto out = [=](Vec3 from) {
        return from + Vec3{seawards * (0.12f + 0.5f * Noise(1.7f * from.X, 0.9f * from.Z)), 0, 0};
    };
    AddQuad(to, {(*edge)[0], (*edge)[1], out((*edge)[1]), out((*edge)[0])}, foam);
}

// Dry stone walls where the course stands high over a coast, with earth behind each. Here and there one has fallen.
void FrontBank::AddTerraces(MeshData& to) const
{
    constexpr std::ptrdiff_t Shortest = 4; // stones; fewer look like splinters
    for (const float z : {-4.2f, -5.3f, -6.3f})
    {
        Loading::Pause();
        std::vector<Terrace> wall;
        float width = 0;
        for (float x = 0; x < _s.Track->Length(); x += width)
        {
            width = 0.4f + 0.45f * Hash(3.1f * x + z);
            const std::optional<Terrace> next = TerraceAt(x + width, z);
            if (next && next->Height > 0)
            {
                wall.push_back(*next);
                continue;
            }
            for (std::ptrdiff_t i = 0; std::ssize(wall) > Shortest && i + 1 < std::ssize(wall); ++i)
                AddTerrace(to, wall[static_cast<std::size_t>(i)], wall[static_cast<std::size_t>(i) + 1], z,
                           {i == 0 ? 0.0f : 1.0f, i + 2 == std::ssize(wall) ? 0.0f : 1.0f});
            wall.clear();
        }
    }
}

// Low bushes that the wind has rounded.
void FrontBank::AddScrub(MeshLists& to, float x) const
{
    constexpr TrackMesh::RockColors Olive{{172, 180, 96, 255}, {122, 144, 80, 255}, {78, 102, 68, 255}},
        Sage{{206, 190, 116, 255}, {160, 156, 98, 255}, {108, 116, 82, 255}};
    AddCushions(to, x, Hash(x, 7) < 0.33f ? Sage : Olive);
    for (const float aside : {-1.7f, 1.9f})
        AddPine(to, x + aside);
}

// Where the slope is high enough one looks down on its crown.
void FrontBank::AddPine(MeshLists& to, float x) const
{
    constexpr TrackMesh::RockColors Crown{{146, 168, 90, 255}, {106, 134, 76, 255}, {72, 98, 66, 255}};
    constexpr Color32 Bark{176, 142, 110, 255};
    constexpr float Least = 1.2f, Reach = 1.2f;
    const float chance = Hash(x, 5), z = -5.3f - 1.3f * chance;
    float height = 1.7f + 0.7f * chance;
    const auto foot = Footing(x, z, height);
    if (!foot)
        return;
    for (const float by : {-Reach, Reach}) // the course may fall beside it
        height = std::min(height, HighestAt(x + by, z) - foot->Y);
    if (height < Least)
        return;
    TrackMesh::AddBox(to, Around(x, 0.07f), {foot->Y - 0.2f, foot->Y + 0.75f * height}, Around(z, 0.07f), Bark);
    for (const auto& [aside, low, size] : {std::tuple{-0.4f, 0.6f, 0.6f}, {0.42f, 0.64f, 0.56f}, {0.0f, 0.7f, 0.7f}})
        FrontPieces::AddCushion(to, {x + aside, foot->Y + low * height, z - 0.2f * aside},
                                {size, (1 - low) * height, 0.7f * size}, x + aside, Crown);
}

std::optional<FrontBank::Terrace> FrontBank::TerraceAt(float x, float z) const
{
    constexpr float Steep = 1.2f;   // metres of slope
    constexpr float Deep = 1.1f;    // metres of earth behind a wall
    constexpr float Fallen = 0.38f; // of the noise
    const float line = z + 0.6f * (Noise(0.13f * x, z) - 0.5f);
    const auto foot = OnGround(x, line), back = OnGround(x, std::min(line + Deep, BackZ));
    if (!foot || !back)
        return std::nullopt;
    const auto shore = ShoreAt(x);
    const bool hasFallen =
        (shore && shore->In > -1) || LipAt(x) - FloorAt(x) < Steep || Noise(0.11f * x + 2 * z, 7.7f) < Fallen;
    const float height = std::min({2 * RowHeight, back->Y - foot->Y, HighestAt(x, line) - foot->Y - 0.06f});
    return Terrace{*foot, *back, hasFallen || height <= RowHeight ? 0 : height};
}

// Rows of stones before a dark joint, and the earth behind them. At the ends of a wall there is one row, and the earth
// runs down to the ground.
void FrontBank::AddTerrace(MeshData& to, const Terrace& a, const Terrace& b, float z, Vec2 earth) const
{
    constexpr float Joint = 0.035f;
    const int rows = earth.X < 1 || earth.Y < 1 ? 1 : 2;
    const Vec3 outwards{0, 0.4f, -0.92f}, seam{Joint, 0, 0};
    const Color32 light = Mix(ToColor32(_look.Course->Stone), ToColor32(_look.Course->StoneDark), 0.4f),
                  dark = Mix(ToColor32(_look.Course->StoneDark), ToColor32(_look.Course->SoilDeep), 0.35f);
    const Vec3 row0{0, a.Height / 2, 0}, row1{0, b.Height / 2, 0};
    const Vec3 top0 = a.Foot + row0 * (2 * earth.X), top1 = b.Foot + row1 * (2 * earth.Y);
    const Color32 tone0 = Lighten(ToneAt(a.Foot), 0.05f), tone1 = Lighten(ToneAt(b.Foot), 0.05f);
    AddQuad(to, {top0, Lerp(a.Foot, a.Back, earth.X), Lerp(b.Foot, b.Back, earth.Y), top1},
            {tone0, ToneAt(a.Back), ToneAt(b.Back), tone1});
    if (rows == 2)
        AddQuad(to, {a.Foot, top0, top1, b.Foot}, dark, outwards);
    else
        AddQuad(to, {a.Foot, top0, top1, b.Foot}, {tone0, tone0, tone1, tone1});
    for (int row = 0; row < rows; ++row)
    {
        const bool isTop = row + 1 == rows;
        const float x = a.Foot.X, n = static_cast<float>(row);
        const float over = isTop ? 0.05f * Hash(9.7f * x) : -Joint, out = 0.03f + 0.05f * Hash(2.7f * x + n);
        const Vec3 shift = (b.Foot - a.Foot) * (isTop ? 0.0f : 0.4f); // not joint over joint
        const Vec3 low = shift + Vec3{0, 0, -out}, high = low + Vec3{0, over, 0};
        const Color32 stone = Mix(light, dark, 0.6f * Hash(7.9f * x + z + 3 * n)), shade = Darken(stone, 0.2f);
        AddQuad(to,
                {a.Foot + row0 * n + low + seam, a.Foot + row0 * (n + 1) + high + seam,
                 b.Foot + row1 * (n + 1) + high - seam, b.Foot + row1 * n + low - seam},
                {shade, stone, stone, shade}, outwards);
    }
}
}

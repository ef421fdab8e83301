#include "Track/Scenery/Bank/FrontBank.h"
#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Noise.h"
#include "Engine/Scene/Loading.h"
#include "Track/Look/CourseShades.h"
#include "Track/Scenery/SceneryShapes.h"
#include "Track/Scenery/Water/FrontPieces.h"

namespace Tornik::Track
{
namespace
{
constexpr float RowHeight = 0.19f; // of the stones in a terrace's wall
}

// Dry stone walls where the course stands high over a coast, with earth behind each. Here and there one has fallen.
void FrontBank::AddTerraces(MeshData& to) const
{
    for (const float z : {-4.2f, -5.3f, -6.3f})
    {
        Loading::Pause();
        float x = 0;
        for (std::optional<Terrace> a; x < _s.Track->Length();)
        {
            const float width = 0.4f + 0.45f * Hash(3.1f * x + z);
            const std::optional<Terrace> b = TerraceAt(x + width, z);
            if (a && b && a->Height + b->Height > 0) // at its ends a wall runs down to the ground
                AddTerrace(to, *a, *b, z);
            a = b;
            x += width;
        }
    }
}

// Low bushes that the wind has rounded.
void FrontBank::AddScrub(MeshLists& to, float x) const
{
    constexpr TrackMesh::RockColors Olive{{166, 166, 116, 255}, {140, 146, 102, 255}, {112, 116, 90, 255}},
        Sage{{184, 178, 138, 255}, {160, 160, 122, 255}, {126, 126, 100, 255}};
    AddCushions(to, x, Hash(x, 7) < 0.33f ? Sage : Olive);
    for (const float aside : {-1.7f, 1.9f})
        AddPine(to, x + aside);
}

// Where the slope is high enough one looks down on its crown.
void FrontBank::AddPine(MeshLists& to, float x) const
{
    constexpr TrackMesh::RockColors Crown{{176, 176, 128, 255}, {152, 156, 112, 255}, {120, 126, 98, 255}};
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
    TrackMesh::AddBox(to, TrackMesh::Around(x, 0.07f), {foot->Y - 0.2f, foot->Y + 0.75f * height},
                      TrackMesh::Around(z, 0.07f), Bark);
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

// Two rows of stones before a dark joint, and the earth behind them.
void FrontBank::AddTerrace(MeshData& to, const Terrace& a, const Terrace& b, float z) const
{
    constexpr float Joint = 0.035f;
    const Vec3 outwards{0, 0.4f, -0.92f}, seam{Joint, 0, 0};
    const Color32 light = Mix(ToColor32(_look.Stone), ToColor32(_look.StoneDark), 0.4f),
                  dark = Mix(ToColor32(_look.StoneDark), ToColor32(_look.SoilDeep), 0.35f);
    const Vec3 up0{0, a.Height, 0}, up1{0, b.Height, 0};
    AddQuad(to, {a.Foot, a.Foot + up0, b.Foot + up1, b.Foot}, dark, outwards);
    AddQuad(to, {a.Foot + up0, a.Back, b.Back, b.Foot + up1},
            {Lighten(ToneAt(a.Foot), 0.1f), ToneAt(a.Back), ToneAt(b.Back), Lighten(ToneAt(b.Foot), 0.1f)});
    for (const int row : {0, 1})
    {
        const float x = a.Foot.X, n = static_cast<float>(row);
        const float over = row == 1 ? 0.05f * Hash(9.7f * x) : -Joint, out = 0.03f + 0.05f * Hash(2.7f * x + n);
        const Vec3 shift = (b.Foot - a.Foot) * (row == 1 ? 0.0f : 0.4f); // not joint over joint
        const Vec3 low = shift + Vec3{0, 0, -out}, high = low + Vec3{0, over, 0};
        const Color32 stone = Mix(light, dark, 0.6f * Hash(7.9f * x + z + 3 * n)), shade = Darken(stone, 0.2f);
        AddQuad(to,
                {a.Foot + up0 * (n / 2) + low + seam, a.Foot + up0 * ((n + 1) / 2) + high + seam,
                 b.Foot + up1 * ((n + 1) / 2) + high - seam, b.Foot + up1 * (n / 2) + low - seam},
                {shade, stone, stone, shade}, outwards);
    }
}
}

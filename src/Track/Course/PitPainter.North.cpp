/*
 * Paints water channels through frozen land: rock clefts under snow, and holes in lake ice. Both
 * entry methods lower the pit column by WaterDepth to find the water, then draw the back, the
 * ends, the floor and finally the front. Irregular shapes come from Hash and Noise of positions
 * and band numbers, not from stored state, so pieces that evaluate the same point agree on it.
 */
#include "Track/Course/PitPainter.h"
#include "Engine/Math/Noise.h"
#include "Track/Course/CourseLook.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/TrackColors.h"
#include "Track/Look/TrackSurface.h"

namespace Tornik::Track
{
namespace
{
constexpr int CleftBands = 7; // of an end wall
constexpr int BackBands = 5;
constexpr Color32 CleftRock{104, 112, 160, 255}, CleftRockDark{46, 52, 100, 255}, CleftFoot{30, 36, 74, 255};
constexpr Color32 CleftIce{176, 214, 234, 255}, CleftSnow{240, 245, 250, 255};
constexpr Color32 HoleIceTop{214, 236, 246, 255}, HoleIceDeep{96, 150, 190, 255}, HoleDark{26, 44, 74, 255};
constexpr Color32 HoleWater{20, 36, 62, 255}, HoleWaterFar{34, 58, 92, 255}, HoleSlush{196, 214, 228, 255};
}

// ---- Clefts: violet rock under thick snow

void PitPainter::AddCleft(const PitColumn& pit)
{
    // EndsOf below takes the same WaterDepth, so the end walls reach down to this water level.
    // Change both together.
    const PitColumn water = pit.Lowered(WaterDepth);
    CleftBackWall(pit, water);
    for (const End& end : EndsOf(pit, WaterDepth))
        CleftWall(end);
    if (_paint.Look.Course->CleftIce)
        CleftIceFloor(water);
    else
        AddWaterSurface(water, _across, true);
    Front(pit, water, ToColor32(_colors.Water));
}

void PitPainter::CleftBackWall(const PitColumn& pit, const PitColumn& water)
{
    // Bands run from 0.08 below the rim to 0.35 above the water; a negative Lowered raises the
    // column. The offset depends on x and the band alone, so neighbouring columns shift a shared
    // edge equally.
    const auto edge = [&](int band)
    {
        const auto k = static_cast<float>(band);
        return BandEdge(pit.Lowered(0.08f), water.Lowered(-0.35f), band, BackBands,
                        [k](float x) { return (Noise(0.45f * x + 3.1f * k, 1.7f * k) - 0.5f) * 0.7f; });
    };
    const float back = _across.To - 0.35f; // before the edge of the land behind
    // Takes no x, so a band keeps one depth through all columns and shows no step where they meet.
    const auto depth = [back](int band) { return back + (Hash(5.3f * static_cast<float>(band) + 0.7f) - 0.5f) * 0.7f; };

    for (int i = 0; i < BackBands; ++i)
    {
        const auto n = static_cast<float>(i);
        const float tone = Hash(2.9f * n + 1.3f);
        const Color32 rock = Mix(CleftRock, CleftRockDark, tone < 0.35f ? 0.25f : tone < 0.8f ? 0.6f : 1);
        const PitColumn top = edge(i);
        Gradient(top, edge(i + 1), depth(i), rock, Mix(rock, CleftRockDark, 0.45f));
        // The first band has no band above it to form a step with, and depth(i - 1) would ask for
        // band -1.
        if (i == 0)
            continue;
        // Snow thickness is zero up to a noise of 0.5 and full from 0.75: noise 0.6 gives 0.14 *
        // 0.4 = 0.056.
        const auto snow = [&](float x) { return 0.14f * Clamp01((Noise(0.7f * x + 4.3f * n, 2.2f) - 0.5f) * 4); };
        // Spans both band depths with a margin, so the step is covered whichever of the two stands
        // further forward.
        Ledge(top, {snow(pit.X0), snow(pit.X1)},
              {std::min(depth(i), depth(i - 1)) - 0.1f, std::max(depth(i), depth(i - 1)) + 0.05f}, CleftSnow,
              Mix(CleftSnow, CleftRock, 0.35f));
    }
    Gradient(water.Lowered(-0.38f), water.Lowered(0.05f), back - 0.25f, Mix(CleftRockDark, CleftFoot, 0.5f), CleftFoot);
    Gradient(water.Lowered(-0.06f), water.Lowered(0.02f), back - 0.3f, CleftSnow, CleftIce);

    // Cells are 1 / 0.8 = 1.25 wide, and the seed picks which carry icicles. The second test lets
    // only the column that starts first in a cell draw them. With columns 0.5 wide the limit is
    // 0.4: X0 = 1.3 gives 0.04 and draws, X0 = 1.8 gives 0.44 and does not.
    const float k = std::floor(0.8f * pit.X0), seed = Hash(3.7f * k + 0.4f);
    if (seed < 0.3f && Clamp01(0.8f * pit.X0 - k) < 0.8f * (pit.X1 - pit.X0))
        CleftIcicles({k / 0.8f + 0.6f, pit.Y0 - 0.12f, back - 0.3f}, seed);
}

void PitPainter::CleftIcicles(Vec3 at, float seed)
{
    for (int i = 0; i < 4; ++i)
    {
        const auto n = static_cast<float>(i);
        const float x = at.X + 0.16f * (n - 1.5f) + 0.05f * Hash(7 * seed + n);
        TrackMesh::AddIcicle(_to, {x, at.Y, at.Z}, 0.03f * Hash(3 * seed + n) + 0.05f,
                             0.65f * Hash(11 * seed + 1.7f * n) + 0.25f, CleftIce, CleftSnow);
    }
}

void PitPainter::CleftWall(const End& end)
{
    constexpr int Slices = 6; // of the snow on its edge
    const float x = end.X;
    const auto rock = [](int i) { return Mix(CleftRock, CleftRockDark, static_cast<float>(i) / CleftBands); };
    // Depends only on the edge number and x, so the bottom of one band and the top of the next
    // meet exactly. Edge 0 is fixed because it lies beneath the snow.
    const auto out = [&](int j)
    { return j == 0 ? 0.32f : 0.42f * Hash(1.93f * static_cast<float>(j) + 0.71f * x) + 0.08f; };
    const auto height = [&](int i) { return Lerp(end.Top - 0.18f, end.Bottom, static_cast<float>(i) / CleftBands); };
    for (int i = 0; i < CleftBands; ++i)
        Band(end, end.At(out(i), height(i)), end.At(out(i + 1), height(i + 1)), rock(i), rock(i + 1));

    const float front = _across.From - 0.05f;
    const auto overhang = [&](float z) { return 0.3f * Noise(0.9f * x + 1.1f * z, 4.2f) + 0.3f; };
    for (int i = 0; i < Slices; ++i)
    {
        const Extent z{Lerp(front, _across.To, static_cast<float>(i) / Slices),
                       Lerp(front, _across.To, static_cast<float>(i + 1) / Slices)};
        // Neighbouring slices share their overhang at the border, so the top joins up. The lip
        // below uses the middle, as a Band takes one profile for its whole z range: 0.4 and 0.5
        // give 0.45.
        const float a = overhang(z.From), b = overhang(z.To), middle = (a + b) / 2;
        const Vec2 root = end.At(-0.35f, end.Top + 0.05f), near = end.At(a, end.Top + 0.03f),
                   far = end.At(b, end.Top + 0.03f);
        TrackMesh::Quad(
            _to, {{root.X, root.Y, z.From}, {root.X, root.Y, z.To}, {far.X, far.Y, z.To}, {near.X, near.Y, z.From}},
            {CleftSnow, CleftSnow, CleftSnow, CleftSnow}, end.IsLeft());
        // The lip first bulges 0.09 beyond the overhang, then recedes to 0.55 of it at 0.42 below
        // the top, towards the rock.
        const Vec2 edge = end.At(middle + 0.09f, end.Top - 0.12f);
        Band(end, end.At(middle, end.Top + 0.04f), edge, z, CleftSnow, CleftSnow);
        Band(end, edge, end.At(0.55f * middle, end.Top - 0.42f), z, CleftSnow, Mix(CleftSnow, CleftRock, 0.45f));
    }
    PitFront(
        end, CleftBands, end.Top - 0.08f, _across.From - 0.12f,
        [&](int i)
        {
            const auto k = static_cast<float>(i);
            return Vec2{0.3f * Hash(1.31f * k + 0.93f * x) + 0.8f,
                        i == 0 ? 0.05f : 0.2f * Hash(2.71f * k + 1.37f * x) + 0.12f};
        },
        rock);
}

// A crust of snow, with a band of clear ice that winds along its middle.
void PitPainter::CleftIceFloor(const PitColumn& water)
{
    constexpr int Strips = 6;
    const Color32 crust = Mix(CleftSnow, CleftRock, 0.22f);
    const Color32 ice = Mix(ToColor32(_colors.Ice), CleftSnow, 0.2f);
    const auto tone = [&](float x, float v)
    {
        // Centre line of the clear ice as a share of the depth, winding around 0.5 as x changes.
        const float middle = 0.5f + 0.32f * (Noise(0.55f * x + 1.7f, 3.3f) - 0.5f);
        // Full ice near the centre line, fading to crust over 0.06. With a noise of 0, a point 0.1
        // away gets 0.03 / 0.06 = 0.5; from 0.13 on there is none.
        const float clear = Clamp01((0.07f * Noise(0.9f * x, 7.1f) + 0.13f - std::abs(v - middle)) / 0.06f);
        const float snow = Clamp01((Noise(0.8f * x + 4.4f, 5 * v) - 0.62f) * 5);
        return Mix(Mix(crust, CleftSnow, std::min(1.0f, std::abs(2 * v - 1))), Mix(ice, CleftSnow, snow), clear);
    };
    const auto point = [&](float x, float v)
    {
        // A shallow trough: the middle lies 0.03 below the water level, the near and far edges
        // 0.24 - 0.03 = 0.21 above it.
        const float rise = 2 * v - 1;
        return Vec3{x, water.HeightAt(x) + 0.24f * rise * rise - 0.03f, Lerp(_across.From, _across.To, v)};
    };
    // Keeps cells at most 1 wide so the tones sampled at corners can follow the noise; a width of
    // 2.3 gives 3 cells. The minimum of 1 still draws a floor if the width rounds to nothing.
    const int cells = std::max(1, CeilToInt(water.X1 - water.X0));
    for (int i = 0; i < cells; ++i)
        for (int j = 0; j < Strips; ++j)
        {
            const float x0 = Lerp(water.X0, water.X1, static_cast<float>(i) / static_cast<float>(cells));
            const float x1 = Lerp(water.X0, water.X1, static_cast<float>(i + 1) / static_cast<float>(cells));
            const float v0 = static_cast<float>(j) / Strips, v1 = static_cast<float>(j + 1) / Strips;
            TrackMesh::Quad(_to, {point(x0, v0), point(x0, v1), point(x1, v1), point(x1, v0)},
                            {tone(x0, v0), tone(x0, v1), tone(x1, v1), tone(x1, v0)}, true);
        }
    Gradient(water.Lowered(-0.2f), water.Lowered(0.45f), _across.From, CleftRockDark, CleftRockDark);
}

// ---- Holes in the ice of a lake

void PitPainter::AddIceHole(const PitColumn& pit)
{
    const PitColumn water = pit.Lowered(WaterDepth);
    // The two back gradients share the edge 1 below the rim and the colour there, so no seam
    // shows.
    Gradient(pit.Lowered(0.04f), pit.Lowered(1), _across.To, HoleIceTop, HoleIceDeep);
    Gradient(pit.Lowered(1), water, _across.To, HoleIceDeep, HoleDark);
    for (const End& end : EndsOf(pit, WaterDepth))
        IceHoleWall(end);
    CleftQuad(water, _across, HoleWater, HoleWaterFar);
    SlushFloe(water);
    Front(pit, water, HoleWater);
}

void PitPainter::IceHoleWall(const End& end)
{
    // Edges 0 to 4 go down in steps of 0.25, from 0.02 to 1.02 below the top. The tone reaches
    // HoleIceDeep at edge 4, where the last band takes over down to the water.
    const auto at = [&](int j)
    {
        const auto k = static_cast<float>(j);
        return end.At(0.22f * Hash(2.17f * k + 0.83f * end.X) + 0.04f, end.Top - 0.02f - 0.25f * k);
    };
    const auto ice = [](int j) { return Mix(HoleIceTop, HoleIceDeep, 0.25f * static_cast<float>(j)); };
    for (int i = 0; i < 4; ++i)
        Band(end, at(i), at(i + 1), ice(i), ice(i + 1));
    Band(end, at(4), end.At(0.08f, end.Bottom), HoleIceDeep, HoleDark);
}

void PitPainter::SlushFloe(const PitColumn& water)
{
    constexpr int Sides = 5;
    // One value decides both whether there is a floe and where it lies, so only values below 0.45
    // reach the placement: d = 0.3 puts it at 0.38 of the column's width.
    const float x0 = water.X0, d = Hash(1.7f * std::floor(2.1f * x0) + 0.3f);
    if (d >= 0.45f)
        return;
    const Vec3 center{Lerp(x0, water.X1, Clamp01(0.6f * d + 0.2f)), (water.Y0 + water.Y1) / 2 + 0.025f,
                      Lerp(_across.From + 0.6f, _across.To - 0.6f, Clamp01(Hash(3.3f * x0 + 1.1f)))};
    const float radius = 0.3f * Hash(5.1f * x0) + 0.18f;
    // Must be read before the first Add: it is the index of the centre vertex, and the rim follows
    // as s + 1 to s + 5.
    const std::uint32_t s = _to.Next();
    _to.Add(center + Vec3{0, 0.01f, 0}, HoleSlush);
    for (int i = 0; i < Sides; ++i)
    {
        const auto n = static_cast<float>(i);
        const float angle = 3 * d + 2 * Pi * n / Sides, r = radius * (0.5f * Hash(n + x0) + 0.7f);
        _to.Add(center + Vec3{r * std::cos(angle), 0, 0.7f * r * std::sin(angle)}, HoleIceTop);
    }
    // The modulo closes the fan: for i = 4 the next rim vertex is s + 1 again. Swapping the last
    // two indices would turn the floe's face over.
    for (std::uint32_t i = 0; i < Sides; ++i)
        _to.AddTriangle(s, s + 1 + (i + 1) % Sides, s + 1 + i);
}
}

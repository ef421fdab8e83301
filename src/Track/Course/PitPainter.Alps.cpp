/*
 * Builds rocky pits with water and the rock front of a bridge. AddGorge and RivieraPit lower the
 * pit's column to the water level and pass both on, so walls, outcrops and bank agree on top and
 * foot. Each piece is painted column by column from hashes of x. Carved end walls step back under
 * the land and need a recess behind them, while plain ones stand out into the pit; AddAlpsFall
 * uses the plain kind for the drop at a bridge. The ranges given below take Hash and Noise to lie
 * within 0 to 1.
 */
#include "Track/Course/PitPainter.h"
#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Noise.h"
#include "Track/Course/CourseLayout.h"
#include "Track/Course/CourseLook.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/TrackColors.h"
#include "Track/Look/TrackSurface.h"

namespace Tornik::Track
{
namespace
{
constexpr int AlpsPitBands = 6; // of the back wall
// How far the back wall goes on under the land beyond a carved end. The carved wall steps back by
// up to 0.65, so a smaller value would come close to leaving it without a back.
constexpr float RecessDepth = 0.95f;
}

// From the light top of a wall through the wall to its dark foot.
Color32 PitPainter::AlpsPitRock(float shade) const
{
    // Shade 0 is the light colour, 0.5 the wall and 1 the deep one; 0.75 lies half way between
    // wall and deep. Callers may pass more than 1, which the clamps hold at deep.
    const bool hasStrata = _paint.Look.Course->PitStrata;
    const Color32 light = hasStrata ? _surface.Soil : ToColor32(_colors.WallTop);
    const Color32 wall = hasStrata ? _surface.Stone : ToColor32(_colors.Wall);
    const Color32 deep = hasStrata ? Darken(_surface.SoilDeep, 0.3f) : ToColor32(Darken(_colors.Wall, 0.5f));
    return Mix(Mix(light, wall, Clamp01(2 * shade)), deep, Clamp01(2 * shade - 1));
}

void PitPainter::Lump(Vec3 center, Vec3 half, float seed, Color32 top, Color32 side, Color32 dark)
{
    TrackMesh::RockLump(_to, center, half, seed, {top, side, dark});
}

void PitPainter::AddGorge(const PitColumn& pit)
{
    const PitColumn water = pit.Lowered(WaterDepth);
    AlpsPitLip(pit);
    AlpsPitBackWall(pit, water);
    // Each carved end gets its recess along with it, since the hollow below the edge would
    // otherwise be open at the back.
    for (const End& end : EndsOf(pit, WaterDepth))
    {
        AlpsPitWall(end, RockWall::Carved);
        AlpsPitRecess(end);
    }
    AlpsPitOutcrops(pit, water, RockWall::Carved);
    AddWaterSurface(water, _across, true);
    AlpsPitBank(water, RockWall::Carved);
    Front(pit, water, ToColor32(_colors.Water));
}

// A cove between rocks, with walls in the land's own beds.
void PitPainter::RivieraPit(const PitColumn& pit)
{
    const PitColumn water = pit.Lowered(WaterDepth);
    AlpsPitLip(pit);
    // The face starts 0.12 below the edge, where the grass lip reaches down to 0.16, and ends 0.2
    // below the water, so neither border leaves a gap.
    _faces.RoughBedFace({pit.X0, pit.Y0 - 0.12f, pit.X1, pit.Y1 - 0.12f, water.Y0 - 0.2f, water.Y1 - 0.2f, _across.To});
    for (const End& end : EndsOf(pit, WaterDepth))
        AlpsPitWall(end, RockWall::Plain);
    AlpsPitOutcrops(pit, water, RockWall::Plain);
    AddWaterSurface(water, _across, true);
    AlpsPitBank(water, RockWall::Plain);
    Front(pit, water, ToColor32(_colors.Water));
}

void PitPainter::AlpsPitLip(const PitColumn& pit)
{
    // Reaches from 0.02 above the ground to 0.16 below it and lies nearer to the viewer than the
    // edge of the land, so it covers the upper border of the back wall in RivieraPit.
    Gradient(pit.Lowered(-0.02f), pit.Lowered(0.16f), _across.To - 0.06f, _surface.Grass, _surface.GrassDark);
}

void PitPainter::AlpsPitBackWall(const PitColumn& pit, const PitColumn& water)
{
    // Line `band` of the wall, counted from the top. The wall starts 0.1 below the ground, behind
    // the lip, and goes 0.3 under the water; the wave follows x, so columns join.
    const auto edge = [&](int band)
    {
        const auto k = static_cast<float>(band);
        return BandEdge(pit.Lowered(0.1f), water.Lowered(-0.3f), band, AlpsPitBands,
                        [k](float x) { return (Noise(0.5f * x + 2.7f * k, 1.3f * k) - 0.5f) * 0.75f; });
    };
    // Each band has one depth along the whole pit, 0.02 to 0.52 before the land, which turns the
    // wall into steps.
    const auto depth = [&](int band) // before the edge of the land behind
    { return _across.To - 0.52f + Hash(4.3f * static_cast<float>(band) + 0.9f) * 0.5f; };

    const Color32 grass = _surface.GrassDark;
    for (int i = 0; i < AlpsPitBands; ++i)
    {
        const auto c = static_cast<float>(i);
        // Bands darken on their way down, by 0.7 over all six, and each strays by up to 0.175 so
        // that the steps stand apart.
        const float shade = Clamp01(c / AlpsPitBands * 0.7f + (Hash(3.1f * c + 2.2f) - 0.5f) * 0.35f);
        const PitColumn top = edge(i);
        Gradient(top, edge(i + 1), depth(i), AlpsPitRock(shade), AlpsPitRock(shade + 0.18f));
        // A smaller depth is nearer, so this band stands out from the one above it. Without this
        // quad one could see through the step between them.
        if (i > 0 && depth(i) < depth(i - 1)) // one looks down on it
            CleftQuad(top, {depth(i), depth(i - 1)}, AlpsPitRock(shade), AlpsPitRock(shade + 0.3f));
        if (i < 1 || i > 3)
            continue;
        // Grass grows only where the noise exceeds 0.55, and reaches its full height of 0.1 at
        // 0.8.
        const auto tuft = [&](float x) { return 0.1f * Clamp01((Noise(0.8f * x + 3.9f * c, 5.1f) - 0.55f) * 4); };
        // Runs from in front of the nearer band to behind the further one, so the grass covers the
        // step whichever of the two stands out.
        Ledge(top, {tuft(pit.X0), tuft(pit.X1)},
              {std::min(depth(i), depth(i - 1)) - 0.08f, std::max(depth(i), depth(i - 1)) + 0.05f}, grass,
              Mix(grass, ToColor32(_colors.Wall), 0.4f));
    }
}

void PitPainter::AlpsPitWall(const End& end, RockWall wall)
{
    const bool isCarved = wall == RockWall::Carved;
    const float x = end.X;
    const auto out = [&](int j) // into the pit
    {
        const auto k = static_cast<float>(j);
        const float chance = Hash(0.67f * x + 1.79f * k);
        if (j == 0) // where the grass ends
            return 0.05f;
        return isCarved ? -(chance * 0.3f + 0.35f) : 0.1f * k + 0.06f + 0.4f * chance;
    };
    Band(end, end.At(-0.02f, end.Top + 0.02f), end.At(0.05f, end.Top - 0.16f), _surface.Grass, _surface.GrassDark);
    float top = end.Top - 0.16f;
    if (isCarved) // an overhang first
    {
        Band(end, end.At(0.05f, top), end.At(out(1), top - 0.22f), AlpsPitRock(0.25f), AlpsPitRock(0.6f));
        top -= 0.22f;
    }
    const int first = isCarved ? 1 : 0;
    const auto height = [&](int i)
    { return Lerp(top, end.Bottom, static_cast<float>(i - first) / static_cast<float>(6 - first)); };
    for (int i = first; i < 6; ++i)
    {
        const auto k = static_cast<float>(i);
        // One random share serves both edges of a band, so each band has its own tone while the
        // wall as a whole darkens downwards.
        const float shade = 0.2f * Hash(1.9f * x + k);
        Band(end, end.At(out(i), height(i)), end.At(out(i + 1), height(i + 1)), AlpsPitRock(0.8f * k / 6 + shade),
             AlpsPitRock(0.8f * (k + 1) / 6 + shade));
    }
    PitFront(
        end, 6, end.Top - 0.06f, _across.From - 0.1f,
        [&](int i)
        {
            const auto k = static_cast<float>(i);
            return Vec2{0.7f * Hash(1.47f * k + 0.87f * x) + 0.5f,
                        i == 0 ? 0.05f : 0.36f * Hash(2.53f * k + 1.21f * x) + 0.1f};
        },
        [&](int i) { return AlpsPitRock(0.15f + 0.1f * static_cast<float>(i)); });
}

// The dark below the ground's edge.
void PitPainter::AlpsPitRecess(const End& end)
{
    // The recess lies on the land's side: left of a left end, right of a right one. Both of its
    // ends take the height of this end, so it is level.
    const float from = end.IsLeft() ? end.X - RecessDepth : end.X;
    const PitColumn top{from, end.Top, from + RecessDepth, end.Top};
    const PitColumn water{from, end.Bottom, from + RecessDepth, end.Bottom};
    // The wall takes its waves from x and its depths from the band, so the steps in the recess
    // carry on those of the pit.
    AlpsPitBackWall(top, water);
    Gradient(water.Lowered(-0.45f), water, _across.To - 0.012f, _surface.SoilDeep,
             MixExactly(_surface.SoilDeep, {0, 0, 0, 255}, 0.35f));
    AddWaterSurface(water, _across, false);
}

void PitPainter::AlpsPitOutcrops(const PitColumn& pit, const PitColumn& water, RockWall wall)
{
    // The pit's own drop gives the ends the same foot as the water column.
    for (const End& end : EndsOf(pit, pit.Y0 - water.Y0))
        AlpsWallLumps(end, wall);

    const Color32 dark = ToColor32(Darken(_colors.Wall, 0.35f));
    ForPlaces({pit.X0, pit.X1}, 1.1f, 0.4f,
              [&](float x, int)
              {
                  // The drop is negative, as the water lies below. With the ground at 0, water at
                  // -3 and l = 0.5, the rock sits at -0.3 - 2.7 * 0.35 = -1.245.
                  const float top = pit.HeightAt(x) - 0.3f, drop = water.HeightAt(x) - top;
                  if (const float l = Hash(2.7f * x); l > 0.2f)
                      Lump({x + 0.3f * (l - 0.5f), top + drop * Clamp01(0.2f * l + 0.25f), _across.To - 0.37f},
                           {0.3f * l + 0.35f, 0.12f * l + 0.22f, 0.3f}, 5.9f * x, AlpsPitRock(0.2f), AlpsPitRock(0.45f),
                           dark);
                  // A second row further down, 0.67 to 0.77 of the way against 0.29 to 0.45 above.
                  // Each row leaves out places by a hash of its own, so gaps in the two don't
                  // coincide by rule.
                  if (const float r = Hash(4.1f * x + 1.3f); r > 0.35f)
                      Lump({x + 0.4f * (r - 0.5f), top + drop * Clamp01(0.15f * r + 0.62f), _across.To - 0.4f},
                           {0.35f * r + 0.3f, 0.12f * r + 0.2f, 0.32f}, 8.3f * x, AlpsPitRock(0.4f), AlpsPitRock(0.6f),
                           dark);
              });
}

// Rocks that stand out of an end wall, in three columns across it, and grass on its edge.
void PitPainter::AlpsWallLumps(const End& end, RockWall wall)
{
    const float x = end.X, top = end.Top - 0.35f;
    const Color32 dark = ToColor32(Darken(_colors.Wall, 0.35f));
    for (int j = 0; j < 4; ++j)
        for (int k = 0; k < 3; ++k)
        {
            const auto row = static_cast<float>(j), column = static_cast<float>(k);
            // A quarter of the grid stays empty, and the same number sets the rock's width, so
            // those left are never the smallest.
            const float q = Hash(1.37f * x + 2.9f * row + 5.3f * column);
            if (q < 0.25f)
                continue;
            const Vec3 half{0.22f * q + 0.22f, 0.16f * Hash(2.1f * x + row + 7 * column) + 0.18f,
                            0.35f * Hash(3.3f * x + 1.1f * row + column) + 0.35f};
            // Before a carved wall the centre moves back by more than the rock's own half width,
            // so a rock that swells by a quarter still keeps 0.35 away from the edge. On a plain
            // wall it stands 0.12 to 0.42 out into the pit.
            const float out = wall == RockWall::Carved ? -(1.25f * half.X + 0.35f) : 0.1f * row + 0.12f;
            // Each rock stays in the middle part of its third: column 1 lies between 0.4 and 0.6
            // of the way across.
            const float across = Clamp01((column + 0.2f + 0.6f * Hash(x + 3.1f * row + column)) / 3);
            Lump({x + end.Into * out, Lerp(top, end.Bottom + 0.25f, Clamp01((row + 0.5f) * 0.25f)),
                  Lerp(_across.From + 0.5f, _across.To - 0.4f, across)},
                 half, 7.1f * x + 3 * row + column, AlpsPitRock(0.15f * row + 0.1f), AlpsPitRock(0.15f * row + 0.3f),
                 dark);
        }
    const Color32 side = MixExactly(_surface.GrassDark, ToColor32(_colors.Wall), 0.25f);
    for (int j = 0; j < 4; ++j)
    {
        // Four tufts at 1/8, 3/8, 5/8 and 7/8 of the way across, set slightly into the pit so that
        // they break the straight edge.
        const auto n = static_cast<float>(j);
        Lump({x + 0.08f * end.Into, end.Top - 0.12f,
              Lerp(_across.From + 0.3f, _across.To - 0.3f, Clamp01((n + 0.5f) * 0.25f))},
             {0.22f, 0.12f, 0.2f * Hash(x + n) + 0.4f}, 3.3f * x + n, _surface.Grass, side, _surface.GrassDark);
    }
}

void PitPainter::AlpsPitBank(const PitColumn& water, RockWall wall)
{
    const bool isCarved = wall == RockWall::Carved;
    Gradient(water.Lowered(-0.45f), water, _across.To - 0.012f, _surface.SoilDeep,
             MixExactly(_surface.SoilDeep, {0, 0, 0, 255}, 0.35f));
    AlpsBankStones(water);

    const Color32 rock = ToColor32(_colors.Wall);
    const Color32 mossy = MixExactly(_surface.GrassDark, _surface.SoilDeep, 0.35f);
    const Color32 side = MixExactly(rock, _surface.SoilDeep, 0.3f);
    const Color32 top = ToColor32(Lerp(_colors.WallTop, _colors.Wall, 0.35f));
    const Color32 dark = MixExactly(side, {0, 0, 0, 255}, 0.35f);
    ForPlaces({water.X0, water.X1}, 0.55f, 0,
              [&](float x, int)
              {
                  // One number decides whether a rock lies here and also its size, its depth and,
                  // above 0.8, its moss, so the largest are the mossy ones.
                  const float e = Hash(3.7f * x);
                  if (e < 0.35f)
                      return;
                  const float y = water.HeightAt(x), half = 0.3f * e + 0.3f;
                  float front = _across.From + 0.4f + 0.3f * e, back = _across.To - 0.3f - 0.6f * e * e;
                  if (isCarved) // clear of all lanes
                  {
                      // Only pushes outwards: front rocks to -2.45 or less, back ones to a
                      // distance that grows with their half depth. With e = 0.8 that half is 0.54
                      // and the back is at least 0.675 + 2.15 = 2.825.
                      front = std::min(front, -2.45f);
                      back = std::max(back, 1.25f * half + 2.15f);
                  }
                  Lump({x + 0.2f * (Hash(1.1f * x) - 0.5f), y + 0.06f, back},
                       {0.2f * e + 0.26f, 0.2f * Hash(5.3f * x) + 0.2f, half}, 9.1f * x, e > 0.8f ? mossy : top, side,
                       dark);
                  if (Hash(6.9f * x) < 0.2f)
                      Lump({x, y + 0.04f, front}, {0.22f, 0.16f, 0.24f}, 4.4f * x, top, side, dark);
              });
    for (const End& end : EndsOf(water, 0))
        for (int i = 0; i < 3; ++i)
        {
            const auto n = static_cast<float>(i);
            // With a depth of 0 the top of an end is the water level itself. Before carved walls
            // the stones are smaller and lie back under the land by 1.25 of their half width and
            // 0.35 more; before plain ones they lie in the pit.
            const float half = isCarved ? 0.15f * Hash(2 * end.X + n) + 0.3f : 0.3f * Hash(2 * end.X + n) + 0.45f;
            const float out = isCarved ? -(0.35f + 1.25f * half) : 0.3f + 0.5f * Hash(n + end.X);
            // One stone to each third of the width, moved by a different amount at the left and
            // right end so that the two don't mirror each other.
            const float z =
                Lerp(_across.From + 0.6f, _across.To - 0.6f, Clamp01((n + (end.IsLeft() ? 0.3f : 0.6f)) / 3));
            Lump({end.X + end.Into * out, end.Top + 0.05f, z}, {half, 0.28f, 0.55f}, 3 * end.X + n,
                 i == 1 ? mossy : top, side, dark);
        }
}

// One lies loose in every second stretch of 0.9 m; some always at the foot of an end.
void PitPainter::AlpsBankStones(const PitColumn& water)
{
    constexpr float Cell = 0.9f;
    const auto stone = [&](float x, float y, float size, float z, float seed) {
        TrackMesh::Stone(_to, {x, y, z}, size, seed, _surface.Stone, _surface.StoneDark);
    };
    const float k = std::floor(water.X0 / Cell);
    // True for one column per stretch: it must lie wholly in the stretch and be the first to do
    // so, with its start less than its own width from the stretch's start. For columns of 0.5, the
    // one from 1.0 to 1.5 qualifies in stretch 1; that from 1.5 to 2.0 runs over the end. The
    // 0.0001 admits a column that ends right on the border.
    const bool isIn =
        std::floor(water.X1 / Cell - 0.0001f) == k && std::clamp(water.X0 - Cell * k, 0.0f, Cell) < water.X1 - water.X0;
    if (isIn && Hash(4.7f * k) < 0.45f)
    {
        // The product of two hashes favours small stones; sizes run from 0.14 to 0.48.
        const float size = 0.34f * Hash(6.1f * k) * Hash(2.2f * k + 1) + 0.14f;
        const float y = (water.Y0 + water.Y1) / 2 + 0.25f * size - 0.04f + 0.25f * Hash(3.9f * k) * Hash(7.7f * k);
        stone(Cell * k + 0.1f + 0.7f * Hash(1.9f * k), y, size, _across.To - 0.03f, Hash(8.3f * k));
    }
    const float front = _across.From, back = _across.To;
    // Only the column at the pit's left end has this wall, so the group is placed once; the right
    // end has its own below.
    if (const float x = water.X0, y = water.Y0; water.LeftWall)
    {
        stone(x + 0.45f, y + 0.12f, 0.55f, front + 0.7f, Hash(x));
        stone(x + 0.3f, y + 0.05f, 0.3f, front + 1.6f, Hash(1.7f * x));
        stone(x + 0.35f, y + 0.08f, 0.38f, back - 0.5f, Hash(2.3f * x));
    }
    if (const float x = water.X1, y = water.Y1; water.RightWall)
    {
        stone(x - 0.5f, y + 0.1f, 0.5f, front + 0.9f, Hash(x));
        stone(x - 0.32f, y + 0.05f, 0.28f, back - 0.9f, Hash(1.3f * x));
    }
}

void PitPainter::AddAlpsFall(const Core::BridgeSpan& bridge, const Core::TrackProfile& profile)
{
    // The drop at the start of the bridge is treated as the left end of a pit: its top is the
    // upper level, its foot the lower one, and the rocks stand out towards larger x.
    const End edge{bridge.Start, bridge.UpperY, bridge.LowerY, 1};
    AlpsPitWall(edge, RockWall::Plain);
    AlpsWallLumps(edge, RockWall::Plain);
    AlpsRampFront(bridge, profile);
}

// Rock in front of a bridge, of the ramp that leads up to it, and of the next few metres.
void PitPainter::AlpsRampFront(const Core::BridgeSpan& bridge, const Core::TrackProfile& profile)
{
    const float end = std::min(bridge.End + 14, profile.Length());
    const float z = _across.From - 0.03f;
    // Follows a straight ramp up to the bridge's end, then the ground itself, 0.18 lower. With a
    // ramp from 10 to 14 that climbs from 0 to 2, x = 13 gives 1.5 - 0.18 = 1.32. A ramp without
    // length stays at the lower level.
    const auto top = [&](float x)
    {
        const float way = bridge.End - bridge.RampStart;
        const float t = way > 0 ? Clamp01((x - bridge.RampStart) / way) : 0;
        return (x > bridge.End ? profile.HeightAt(x) : Lerp(bridge.LowerY, bridge.UpperY, t)) - 0.18f;
    };
    // Goes 3.2 below the lower of this top and the bridge's lower level, so the rock has a foot
    // even where the ground falls away after the bridge.
    const auto bottom = [&](float y) { return std::min(y, bridge.LowerY) - 3.2f; };
    const Color32 dark = ToColor32(Darken(_colors.Wall, 0.35f));
    // Steps of one metre, the last one shortened. The 0.01 avoids a sliver at the end.
    for (float x = bridge.Start; x < end - 0.01f; x += 1)
    {
        const float x1 = std::min(x + 1, end);
        const float y0 = top(x), y1 = top(x1);
        const auto height = [&](float at, float y, int i)
        {
            const auto k = static_cast<float>(i);
            // A wave of up to 0.3 of a band can't make lines cross. The last line has none and
            // meets the bottom exactly, and the clamp keeps the first from rising above the top.
            const float wave = i == 4 ? 0 : (Noise(0.6f * at + 2.1f * k, 1.7f) - 0.5f) * 0.6f;
            return Lerp(y, bottom(y), Clamp01((wave + k) * 0.25f));
        };
        for (int i = 0; i < 4; ++i)
        {
            const float shade = 0.25f * static_cast<float>(i);
            Gradient({x, height(x, y0, i), x1, height(x1, y1, i)}, {x, height(x, y0, i + 1), x1, height(x1, y1, i + 1)},
                     z, AlpsPitRock(shade + 0.05f), AlpsPitRock(shade + 0.2f));
        }
        // Rocks all the way down, since one sees the upper part of it most.
        for (float down = 0.5f + 0.5f * Hash(1.9f * x); down < y0 - bottom(y0) - 0.3f; down += 0.95f)
        {
            // Rocks darken by 0.12 per metre of depth, and from 7.5 m down even their tops have
            // the deepest colour. About a third of the places stay empty.
            const float u = Hash(3.3f * x + 5.1f * down), shade = 0.12f * down;
            if (u > 0.35f)
                Lump({x + 0.8f * Hash(7.7f * x + down), y0 - down, z - 0.05f},
                     {0.3f * u + 0.35f, 0.15f * u + 0.22f, 0.22f}, 6.1f * x + down, AlpsPitRock(shade + 0.1f),
                     AlpsPitRock(shade + 0.35f), dark);
        }
    }
}
}

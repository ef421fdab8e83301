/*
 * Paints basins with masonry walls in two ways. The plain one lays thin strips for joints over
 * flat walls; the one chosen by QuayPitR4 builds solid blocks, copings and single stones into
 * _quay, and city basins reuse its rows of stones. Rows along the back and along the ends step
 * down by the same QuayRow from the same 0.2 below the top, so courses meet in the corners. Both
 * kinds of row get their colours from QuayStoneTone, which needs the water level to place wet
 * stones and weed.
 */
#include "Track/Course/PitPainter.h"
#include "Track/Course/CourseLook.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/TrackColors.h"
#include "Track/Scenery/Water/WaterLook.h"

namespace Tornik::Track
{
namespace
{
constexpr float QuayRow = 0.46f; // the height of a course of stones
constexpr float RowGap = 0.045f;
constexpr Color32 PileWet{58, 48, 44, 255};
constexpr Color32 Black{0, 0, 0, 255}, White{255, 255, 255, 255};
}

// ---- A basin with joints drawn on its walls

float PitPainter::BasinDrop() const
{
    return PitWater::DepthOf(_paint.Look);
}

// Where its water meets that sea.
float PitPainter::WaterFrontZ() const
{
    // With a FrontLake the surface reaches 0.1 beyond the near edge, so it overlaps there instead
    // of ending flush.
    const bool hasSea = _paint.Look.Waters->FrontLake;
    return _across.From - (hasSea ? 0.1f : 0);
}

void PitPainter::AddQuayPit(const PitColumn& pit)
{
    if (_paint.Look.Course->QuayPitR4)
        return AddQuayPitR4(pit);
    const float drop = BasinDrop();
    const PitColumn water = pit.Lowered(drop);
    const float back = _across.To;
    const Color32 wall = ToColor32(_colors.Wall);
    const Color32 coping = ToColor32(Lighten(_colors.WallTop, 0.15f));
    const Color32 dark = ToColor32(Darken(_colors.Wall, 0.4f));
    const Color32 joint = ToColor32(Darken(_colors.Wall, 0.5f));
    const Color32 wet = ToColor32(Lerp(_colors.Wall, {0.15f, 0.3f, 0.32f, 1}, 0.55f));
    // Runs 0.4 below the water so that the surface hides its lower edge. The layers that follow
    // lie slightly nearer to keep them from fighting with the wall for the same depth: joints by
    // 0.015, the wet strip by 0.02, the coping by 0.06.
    Gradient(pit.Lowered(-0.02f), water.Lowered(0.4f), back, wall, dark);
    Gradient(pit.Lowered(-0.03f), pit.Lowered(0.2f), back - 0.06f, coping, MixExactly(coping, wall, 0.5f));
    Gradient(water.Lowered(-0.25f), water.Lowered(0.05f), back - 0.02f, wet, wet);
    for (int i = 0; i < 3; ++i)
    {
        constexpr float Bond = 1.1f;
        // Joint rows at 0.5, 0.95 and 1.4 below the rim; the middle one is shifted by half a Bond,
        // 0.55, so upright joints are staggered.
        const float down = 0.5f + 0.45f * static_cast<float>(i), shift = i == 1 ? Bond / 2 : 0;
        Gradient(pit.Lowered(down - 0.02f), pit.Lowered(down + 0.02f), back - 0.015f, joint, joint);
        ForPlaces({pit.X0, pit.X1}, Bond, shift,
                  [&](float x, int)
                  {
                      const float y = pit.HeightAt(x) - down;
                      // Reaches 0.45 up, the spacing of the rows, and so ends at the joint above.
                      // In the first row it ends behind the coping.
                      Gradient({x - 0.02f, y + 0.45f, x + 0.02f, y + 0.45f}, {x - 0.02f, y, x + 0.02f, y},
                               back - 0.015f, joint, joint);
                  });
    }
    for (const End& end : EndsOf(pit, drop))
    {
        Band(end, end.At(0, end.Top + 0.02f), end.At(0, end.Bottom - 0.4f), wall, dark);
        // The same depths as the rows on the back wall, so the joints carry on round the corner.
        // Change them together.
        for (const float down : {0.5f, 0.95f, 1.4f})
            Band(end, end.At(0.01f, end.Top - down + 0.02f), end.At(0.01f, end.Top - down - 0.02f), joint, joint);
        if (end.IsLeft())
            QuayLadder(end);
    }
    AddWaterSurface(water, {WaterFrontZ(), back}, true);
    Front(pit, water, ToColor32(_colors.Water));
}

// ---- A basin of blocks

void PitPainter::AddQuayPitR4(const PitColumn& pit)
{
    // Its top is level in each column.
    const float top = std::min(pit.Y0, pit.Y1), drop = BasinDrop(), water = top - drop;
    // The lower of the two rims sets the level, so boxes with flat tops fit: rims of 2 and 1.5
    // give 1.5. The wall flags are kept for EndsOf.
    const PitColumn level{pit.X0, top, pit.X1, top, pit.LeftWall, pit.RightWall};
    const Color32 block = Darken(ToColor32(_colors.Wall), 0.5f);
    const Color32 light = Mix(ToColor32(_colors.WallTop), White, 0.15f), side = Mix(light, block, 0.25f);
    const float back = _across.To;
    // A dark core behind the stones; it shows through the gaps between them as joints. Its top,
    // 0.1 below the rim, ends inside the coping.
    TrackMesh::AddBox(_quay, {pit.X0, pit.X1}, {water - 0.6f, top - 0.1f}, {back, back + 0.25f}, block);
    QuayRows({pit.X0, pit.X1}, top, water, back);
    TrackMesh::AddBox(_quay, {pit.X0, pit.X1}, {top - 0.2f, top + 0.035f}, {back - 0.3f, back + 0.08f}, side, light);
    for (const End& end : EndsOf(level, drop))
        QuayEnd(end, block, side, light);
    const PitColumn surface = level.Lowered(drop);
    AddWaterSurface(surface, {WaterFrontZ(), back}, true);
    Front(pit, surface, ToColor32(_colors.Water));
}

// In a city the ground goes on behind, so its basins have stones and a kerb only.
void PitPainter::CityPitStones(const PitColumn& pit, const PitColumn& water, bool hasBack)
{
    // Kerb equals the 0.2 at which QuayRows and QuaySide start their first course, so the kerb
    // sits right on the stones.
    constexpr float Kerb = 0.2f, Out = 0.16f, Rise = 0.035f, Ashore = 0.08f, Seen = 2.8f;
    const float back = _across.To, top = std::min(pit.Y0, pit.Y1);
    const Color32 light = ToColor32(_colors.WallTop), side = Darken(light, 0.2f);
    if (hasBack)
    {
        QuayRows({pit.X0, pit.X1}, top, water.Y0, back);
        TrackMesh::AddBox(_quay, {pit.X0, pit.X1}, {top - Kerb, top + Rise}, {back - Out, back + Ashore}, side, light);
    }
    if (!_paint.Look.Waters->FrontLake) // one sees the wall that holds the water
    {
        const Color32 joint = ToColor32(_colors.Fill);
        Gradient(water.Lowered(FoamFront), pit.Lowered(_paint.Depth), _across.From, joint, joint);
        // Here the water level acts as the top of the wall, and the level passed as water lies
        // Seen below it. Courses start 0.2 under the surface and go on to 3.25 under it, which
        // makes 7 rows.
        QuayRows({pit.X0, pit.X1}, water.Y0, water.Y0 - Seen, _across.From);
    }
    for (const End& end : EndsOf(pit, water))
    {
        QuaySide(end);
        // Into points into the basin and so changes sign between the ends; Between takes the two x
        // values in either order.
        TrackMesh::AddBox(_quay, Between(end.X - Ashore * end.Into, end.X + Out * end.Into),
                          {end.Top - Kerb, end.Top + Rise}, _across, side, light);
    }
}

void PitPainter::QuayEnd(const End& end, Color32 block, Color32 side, Color32 top)
{
    const float back = _across.To;
    const auto along = [&](float from, float to) { return Between(end.X + end.Into * from, end.X + end.Into * to); };
    TrackMesh::AddBox(_quay, along(-0.25f, 0), {end.Bottom - 0.6f, end.Top - 0.1f}, {_across.From, back + 0.25f},
                      block);
    QuaySide(end);
    TrackMesh::AddBox(_quay, along(-0.08f, 0.28f), {end.Top - 0.2f, end.Top + 0.035f}, {_across.From, back + 0.08f},
                      side, top);
    // The bollard stands on the land behind the back wall, 0.9 along from the end. Its cap is 0.05
    // wider on each side and starts 0.04 below the post's top, so no gap shows.
    const float bollard = end.X + 0.9f * end.Into;
    TrackMesh::AddBox(_quay, {bollard - 0.14f, bollard + 0.14f}, {end.Top, end.Top + 0.38f},
                      {back + 0.25f, back + 0.53f}, PileWet);
    TrackMesh::AddBox(_quay, {bollard - 0.19f, bollard + 0.19f}, {end.Top + 0.34f, end.Top + 0.44f},
                      {back + 0.2f, back + 0.58f}, PileWet);
    if (end.IsLeft())
        QuayLadder(end);
}

void PitPainter::QuayLadder(const End& end)
{
    // The x offsets below are added without Into, so the ladder fits a left end only, and both
    // callers test for that.
    const Extent z{_across.To - 0.16f, _across.To - 0.12f};
    // The ladder goes into the same list as the walls of the chosen kind of basin.
    MeshLists& to = _paint.Look.Course->QuayPitR4 ? _quay : _to;
    for (const float x : {end.X + 0.35f, end.X + 0.77f})
        TrackMesh::AddBox(to, {x, x + 0.04f}, {end.Bottom - 0.1f, end.Top + 0.4f}, z, PileWet);
    // Rungs span the outer sides of the rails, 0.35 to 0.77 + 0.04. A drop of 1.5 gives 5 rungs,
    // from 0.1 to 1.38 below the top.
    for (float y = end.Top - 0.1f; y > end.Bottom; y -= 0.32f)
        TrackMesh::AddBox(to, {end.X + 0.35f, end.X + 0.81f}, {y - 0.02f, y + 0.02f}, z, PileWet);
}

void PitPainter::QuayRows(Extent along, float top, float water, float z)
{
    const auto [x0, x1] = along;
    for (int row = 0;; ++row)
    {
        const auto n = static_cast<float>(row);
        const float y = top - 0.2f - QuayRow * n;
        // The only way out of the loop; the extra 0.45 carries the stones below the surface, so no
        // bare wall shows at the waterline.
        if (y < water - 0.45f)
            return;
        // Length and offset come from the row alone, so every column cuts its piece out of one
        // continuous pattern.
        const float length = 1 + 0.5f * Hash(3.17f * n + 0.4f), offset = length * Hash(1.91f * n + 2.2f);
        // Visits the stones that may touch the column. For x 2 to 4, length 1.25 and offset 0.5, k
        // is 1 and 2: the stones start at 1.75 and 3, and show from 2 to 2.95 and from 3 to 4.
        for (int k = FloorToInt((x0 - offset) / length); k <= FloorToInt((x1 - offset) / length); ++k)
        {
            const auto i = static_cast<float>(k);
            const float start = offset + length * i;
            const float from = std::max(x0, start), to = std::min(x1, start + length - 0.05f);
            // Also skips a column that begins in the gap after a stone, where to is less than
            // from.
            if (to - from < 0.01f)
                continue;
            // Of a stone that goes on in the next column, only what one sees.
            const Color32 tone = QuayStoneTone(start, row, y, water), side = Mix(tone, Black, 0.12f);
            // Uses the stone's own number, not the cut edge, so both parts of a stone split
            // between columns stand out equally far.
            const float low = y - QuayRow + RowGap, front = z - (0.08f + 0.05f * Hash(1.7f * n + 2.3f * i));
            TrackMesh::Face(_quay, {from, low, front}, {from, y, front}, {to, y, front}, {to, low, front}, side);
            TrackMesh::Face(_quay, {from, y, front}, {from, y, z}, {to, y, z}, {to, y, front}, tone);
            // Exact comparison works because std::max returns start itself when the stone is not
            // cut; a cut stone needs no side there.
            if (from == start)
                TrackMesh::Face(_quay, {from, low, z}, {from, y, z}, {from, y, front}, {from, low, front}, side);
            if (to < x1)
                TrackMesh::Face(_quay, {to, low, front}, {to, y, front}, {to, y, z}, {to, low, z}, side);
        }
    }
}

void PitPainter::QuaySide(const End& end)
{
    for (int row = 0;; ++row)
    {
        const auto n = static_cast<float>(row);
        const float y = end.Top - 0.2f - QuayRow * n;
        if (y < end.Bottom - 0.45f)
            return;
        const float length = 0.9f + 0.4f * Hash(0.13f * end.X + 2.71f * n);
        // Starts up to one length before the near edge, so the rows do not line up there. With
        // length 1 and a hash of 0.3 the first stone begins 0.7 early and shows 0.25 after its
        // gap.
        for (float z = _across.From - length * (1 - Hash(1.37f * n + 0.9f)); z < _across.To; z += length)
        {
            const float from = std::max(z, _across.From), to = std::min(_across.To, z + length - 0.05f);
            if (to - from < 0.01f)
                continue;
            const Color32 tone = QuayStoneTone(3.1f * z + end.X, row, y, end.Bottom);
            const float out = 0.08f + 0.05f * Hash(1.7f * n + 2.3f * z);
            // Begins 0.02 behind the wall's face, so no slit opens between stone and wall.
            TrackMesh::AddBox(_quay, Between(end.X - 0.02f * end.Into, end.X + out * end.Into),
                              {y - QuayRow + RowGap, y}, {from, to}, Mix(tone, Black, 0.12f), tone);
        }
    }
}

// Wet at the water, with weed above it, and dry stones of three tones.
Color32 PitPainter::QuayStoneTone(float x, int row, float top, float water) const
{
    const auto n = static_cast<float>(row);
    const Color32 wall = ToColor32(_colors.Wall);
    if (top < water + 0.22f)
        return Mix(wall, {34, 56, 58, 255}, 0.6f);
    // The weed's upper limit varies by stone, which makes its edge ragged. A stone whose top is
    // 0.6 above the water has weed only if its hash exceeds 0.5.
    if (top < water + 0.5f + 0.2f * Hash(0.7f * x + n))
        return Mix(wall, {72, 96, 54, 255}, 0.45f);
    const float tone = Hash(1.31f * x + 7.7f * n);
    return tone < 0.34f ? Mix(wall, ToColor32(_colors.WallTop), 0.45f) : tone < 0.7f ? wall : Mix(wall, Black, 0.18f);
}
}

/*
 * Paints a gap in the course column by column, as quads in the mesh lists that its CoursePaint
 * refers to. Add picks one kind of pit from the look; a plain pit is made of a back wall, end
 * walls, a water surface and the cut through the water in front. The wall flags of a column say
 * where ground begins, and EndsOf turns them into the ends on which side walls are hung. Water
 * goes into the main list first and moves to the water's list if the surface has a water material,
 * so the place where it starts must be noted before drawing.
 */
#include "Track/Course/PitPainter.h"

#include "Track/Course/CityWall.h"
#include "Track/Course/CourseLayout.h"
#include "Track/Course/CourseLook.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/TrackColors.h"
#include "Track/Look/TrackSurface.h"
#include "Track/Routes/GalataBridge.h"

namespace Tornik::Track
{
// _paint is a copy, but its lists, surface, colours and look are references, as are the members
// beside it. What they refer to must outlive the painter.
PitPainter::PitPainter(const CoursePaint& paint, MeshLists& quay)
    : _paint(paint), _to(paint.To), _quay(quay), _surface(paint.Surface), _colors(paint.Colors),
      _faces(paint.To, paint.Surface, paint.Look, paint.Length), _across{CourseLayout::TunnelFrontZ(paint.HalfWidth),
                                                                         paint.HalfWidth}
{
}

void PitPainter::Add(const PitColumn& pit)
{
    const BiomeProfile& look = _paint.Look;
    // The order of these tests decides. In a look with SnowCleft, columns from CleftFrom on become
    // clefts and earlier ones fall through to ice holes: 0.5 of a 200 m course puts the border at
    // x = 100. PitStrata without AlpsRoutes or RockPits still ends in a plain pit.
    if (look.Course->SnowCleft && pit.X0 >= look.Course->CleftFrom * _paint.Length)
        AddCleft(pit);
    else if (look.Course->SnowCleft || look.Course->IceHole)
        AddIceHole(pit);
    else if (look.Course->QuayPits)
        AddQuayPit(pit);
    else if (look.Course->PitStrata && (look.AlpsRoutes || look.Course->RockPits))
        RivieraPit(pit);
    else if (look.AlpsRoutes || look.Course->RockPits)
        AddGorge(pit);
    else
        AddPlainPit(pit);
}

std::vector<PitPainter::End> PitPainter::EndsOf(const PitColumn& pit, const PitColumn& water)
{
    // A column amid a wide pit gives no ends, and a pit of a single column gives two. Into points
    // from the ground to the gap, so At() works alike for both.
    std::vector<End> ends;
    if (pit.LeftWall)
        ends.push_back({pit.X0, pit.Y0, water.Y0, 1});
    if (pit.RightWall)
        ends.push_back({pit.X1, pit.Y1, water.Y1, -1});
    return ends;
}

void PitPainter::AddPlainPit(const PitColumn& pit)
{
    const Color32 wall =
        _surface.Style == SurfaceStyle::Meadow ? _surface.SoilDeep : ToColor32(Darken(_colors.SkirtB, 0.25f));
    const Color32 side = ToColor32(_colors.SkirtB);
    const float middle = (pit.X0 + pit.X1) / 2;
    // IsOpenDeep takes a share of the course, not metres: middle 50 on a course of 200 m is 0.25.
    const bool isOpen = _surface.IsCityWall && CityWall::IsOpenDeep(_paint.Look, middle / _paint.Length);
    PitColumn water = pit.Lowered(WaterDepth);
    // A basin is level even where the course slopes, so both ends get one height. It is read from
    // pit, because Lowered() does not carry Quay over and water.Quay is 0 here.
    if (_surface.IsCityWall && !isOpen)
        water.Y0 = water.Y1 = pit.Quay - BasinDrop();
    if (!isOpen)
        Gradient(pit.Lowered(0.08f), water, _across.To, wall, wall);
    for (const End& end : EndsOf(pit, water))
        Band(end, end.At(0, end.Top), end.At(0, end.Bottom), side, side);
    AddWaterSurface(water, {WaterFrontZ(), _across.To + (isOpen ? 0.05f : 0)}, true);
    if (GalataBridge::Bears(_paint.Look, _paint.Length, middle)) // one sees the water below it
        return;
    if (_surface.IsCityWall)
    {
        CityPitWater(water, !isOpen);
        CityPitStones(pit, water, !isOpen);
    }
    else
        Front(pit, water, ToColor32(_colors.Water));
}

// A high picture shows the cut through the water.
void PitPainter::Front(const PitColumn& pit, const PitColumn& water, Color32 color)
{
    constexpr float Light = 2; // metres that light falls into it
    const Color32 dark = Darken(color, 0.75f);
    // Starts under the foam, which covers the first 0.04 m. In a plain pit outside the city the
    // water lies 2.6 m down, so the gradient ends 4.6 m below the course; the even dark band goes
    // on from there to Depth, which is measured from the course and not from the water.
    Gradient(water.Lowered(FoamFront), water.Lowered(Light), _across.From, Darken(color, 0.25f), dark);
    Gradient(water.Lowered(Light), pit.Lowered(_paint.Depth), _across.From, dark, dark);
}

void PitPainter::AddCanyon(const PitColumn& column, float lowerY)
{
    const PitColumn top = column.Lowered(0.08f);
    // A flat bottom under a course that may slope. Its wall flags and Quay keep their defaults.
    const auto level = [&](float y) { return PitColumn{column.X0, y, column.X1, y}; };
    if (_paint.Look.AlpsRoutes)
    {
        AlpsPitLip(top);
        AlpsPitBackWall(top, level(lowerY - 0.4f)); // it ends over water, and here there is a road
        AlpsPitOutcrops(column, level(lowerY), RockWall::Plain);
        return;
    }
    const Color32 wall = ToColor32(Darken(_colors.SkirtB, 0.25f));
    Gradient(top, level(lowerY - 0.05f), _across.To, wall, wall);
}

// Still water: its top, the cut through it that the camera sees, and foam along that edge.
void PitPainter::AddWaterSurface(const PitColumn& w, Extent z, bool hasFoam)
{
    const Color32 water = ToColor32(_colors.Water);
    // A WaterDeep with no alpha means that the look sets none; the surface then has one colour
    // from front to back.
    const Color32 deep = _surface.WaterDeep.A > 0 ? ToColor32(_surface.WaterDeep) : water;
    const std::size_t start = _to.Triangles.size();
    TrackMesh::Quad(_to, {{w.X0, w.Y0, z.From}, {w.X0, w.Y0, z.To}, {w.X1, w.Y1, z.To}, {w.X1, w.Y1, z.From}},
                    {water, deep, deep, water}, true);
    // Must come before the foam is added: what was added since start moves, and the foam stays in
    // the main list.
    if (_surface.Water)
        TrackMesh::MoveTriangles(_to, start, _paint.Water);
    if (!hasFoam)
        return;
    // Lowering by a negative amount raises the foam off the water.
    const PitColumn crest = w.Lowered(-CourseLayout::FoamRise);
    const Color32 foam = ToColor32(_colors.WaterFoam);
    CleftQuad(crest, {z.From, z.From + 0.16f}, foam, foam);
    Gradient(crest, w.Lowered(FoamFront), z.From, foam, foam);
}

// Foam along the walls of a harbour's basin, and patches of it.
void PitPainter::CityPitWater(const PitColumn& w, bool hasBack)
{
    const std::size_t start = _to.Triangles.size();
    const Color32 foam = ToColor32(_colors.WaterFoam);
    // Heights come from the column at both ends of a strip, so foam follows its slope. The lifts
    // of 0.01, 0.012 and 0.014 differ so that strips which overlap do not share a plane and
    // flicker.
    const auto flat = [&](float from, float to, Extent z, float lift, Color32 color) {
        CleftQuad({from, w.HeightAt(from) + lift, to, w.HeightAt(to) + lift}, z, color, color);
    };
    if (hasBack)
        flat(w.X0, w.X1, {_across.To - 0.45f, _across.To}, 0.012f, foam);
    // Half a metre wide, or the whole column where that is narrower.
    if (w.LeftWall)
        flat(w.X0, std::min(w.X1, w.X0 + 0.5f), _across, 0.014f, foam);
    if (w.RightWall)
        flat(std::max(w.X0, w.X1 - 0.5f), w.X1, _across, 0.014f, foam);
    for (int i = 0; i < 3; ++i)
    {
        const auto n = static_cast<float>(i);
        // A hash of 0.5 gives 0.28 of the column's width: 0.56 m in a column of 2 m, but 0.28 m in
        // one of 1 m, which is too short and skipped. Hashing x gives a column the same patches
        // when it is built again.
        const float length = (w.X1 - w.X0) * (0.18f + 0.2f * Hash(w.X0 + n));
        if (length <= 0.3f)
            continue;
        const float x = Lerp(w.X0 + 0.6f, w.X1 - 0.6f - length, Clamp01(Hash(1.7f * n + 0.37f * w.X0)));
        const float z = Lerp(_across.From + 0.6f, _across.To - 1.2f, Clamp01((n + 0.5f) / 3));
        flat(x, x + length, {z, z + 0.1f}, 0.01f, ToColor32(Lerp(_colors.WaterFoam, _colors.Water, 0.45f)));
    }
    if (_surface.Water)
        TrackMesh::MoveTriangles(_to, start, _paint.Water);
}

// ---- Shapes

void PitPainter::Gradient(const PitColumn& top, const PitColumn& bottom, float z, Color32 above, Color32 below)
{
    TrackMesh::Facing(_to,
                      {{top.X0, top.Y0, z}, {bottom.X0, bottom.Y0, z}, {top.X1, top.Y1, z}, {bottom.X1, bottom.Y1, z}},
                      above, below);
}

void PitPainter::Band(const End& end, Vec2 upper, Vec2 lower, Color32 above, Color32 below)
{
    Band(end, upper, lower, _across, above, below);
}
void PitPainter::Band(const End& end, Vec2 upper, Vec2 lower, Extent across, Color32 above, Color32 below)
{
    TrackMesh::SideBand(_to, upper, lower, across, end.IsLeft(), above, below);
}

void PitPainter::CleftQuad(const PitColumn& at, Extent z, Color32 near, Color32 far)
{
    TrackMesh::Quad(_to, {{at.X0, at.Y0, z.From}, {at.X0, at.Y0, z.To}, {at.X1, at.Y1, z.To}, {at.X1, at.Y1, z.From}},
                    {near, far, far, near}, true);
}

void PitPainter::Ledge(const PitColumn& edge, Vec2 height, Extent across, Color32 color, Color32 foot)
{
    // The sum is tested, so a ledge that tapers to nothing at one end is still drawn as a wedge.
    if (height.X + height.Y < 0.01f)
        return;
    const PitColumn top{edge.X0, edge.Y0 + height.X, edge.X1, edge.Y1 + height.Y};
    // The front reaches 0.02 below the edge, which leaves no slit between the ledge and its band.
    Gradient(top, edge.Lowered(0.02f), across.From, color, foot);
    CleftQuad(top, across, color, color);
}

// The side of an end wall that the camera sees: pieces that reach into the ground and, unevenly, into the pit.
void PitPainter::PitFront(const End& end, int pieces, float top, float z, const std::function<Vec2(int)>& reach,
                          const std::function<Color32(int)>& color)
{
    const float bottom = end.Bottom - 0.3f;
    const auto edge = [&](int i)
    {
        const Vec2 r = reach(i); // x: back into the ground, y: out into the pit
        // At a right end Into is -1 and the ground lies at the larger x: X = 10 with a reach of
        // (0.2, 0.5) gives 10.2 and 9.5, in falling order.
        return Between(end.X - end.Into * r.X, end.X + end.Into * r.Y);
    };
    // Neighbouring pieces share an edge, so reach and color are asked for 0 up to and including
    // pieces. With top 0, bottom -2.9 and four pieces the cuts lie 0.725 apart.
    for (int i = 0; i < pieces; ++i)
    {
        const float high = Lerp(top, bottom, static_cast<float>(i) / static_cast<float>(pieces));
        const float low = Lerp(top, bottom, static_cast<float>(i + 1) / static_cast<float>(pieces));
        const auto [a0, a1] = edge(i);
        const auto [b0, b1] = edge(i + 1);
        TrackMesh::Facing(_to, {{a0, high, z}, {b0, low, z}, {a1, high, z}, {b1, low, z}}, color(i), color(i + 1));
    }
    constexpr float Below = 3; // the water, beside the cut through it
    const auto [x0, x1] = edge(pieces);
    TrackMesh::Facing(_to, {{x0, bottom, z}, {x0, bottom - Below, z}, {x1, bottom, z}, {x1, bottom - Below, z}},
                      color(pieces), color(pieces));
}
}

/*
 * Appends shapes to the caller's lists. A shape that numbers its own vertices asks Next() before
 * its first Add and counts its corners from there. Boxes, slabs and ground marks are put together
 * from Face, which gives each quad four vertices of its own, while fans such as Dome and Stone
 * share their middle and rim. Variation comes from Hash of a seed or a place, so the shapes keep
 * no state between calls. ExtrudePolygon alone takes a free outline, which Ears first cuts into
 * triangles.
 */
#include "Track/Shapes/TrackMesh.h"

#include <array>
#include <numeric>

#include "Core/Track/TrackProfile.h"
#include "Track/Look/CourseShades.h"
#include "Track/Shapes/PropMesh.h"

namespace Tornik::Track::TrackMesh
{
namespace
{
// Bounds the work on long outlines. With 1003 corners, 1000 ears leave three corners, which make
// the last triangle; with more, clipping stops before the outline is full.
constexpr int MostEars = 1000;

// Ear clipping: the triangles that fill an outline, as numbers of its corners.
class Ears
{
public:
    // IsEar takes a left turn for a convex corner, so a clockwise outline is walked backwards. The
    // numbers still refer to the outline as it was given.
    Ears(std::span<const Vec2> outline, bool isCounterClockwise) : _outline(outline), _left(outline.size())
    {
        std::iota(_left.begin(), _left.end(), 0u);
        if (!isCounterClockwise)
            std::reverse(_left.begin(), _left.end());
    }

    // Each ear takes away one corner, so n corners give n - 2 triangles, all counterclockwise. If
    // no ear is found, the triangles cut so far are returned; fewer than three corners give none.
    // The result is moved out, so call this once for each object.
    std::vector<std::array<std::uint32_t, 3>> Clip()
    {
        while (_left.size() > 3 && _ears.size() < MostEars)
            if (!ClipOne())
                return std::move(_ears);
        if (_left.size() == 3)
            _ears.push_back({_left[0], _left[1], _left[2]});
        return std::move(_ears);
    }

private:
    // Cuts off the first corner that forms an ear with its two neighbours. For a counterclockwise
    // square 0, 1, 2, 3 that is {3, 0, 1}; corner 0 goes, and 1, 2, 3 remain as the last triangle.
    bool ClipOne()
    {
        const std::size_t count = _left.size();
        for (std::size_t p = 0; p < count; ++p)
        {
            // Adding count before taking one away keeps the unsigned index from wrapping at p = 0.
            const std::array ear = {_left[(p + count - 1) % count], _left[p], _left[(p + 1) % count]};
            if (!IsEar(ear))
                continue;
            _ears.push_back(ear);
            // This shifts the corners behind p and makes count stale, so the search has to end
            // here and start afresh in the next call.
            _left.erase(_left.begin() + static_cast<std::ptrdiff_t>(p));
            return true;
        }
        return false;
    }

    // An ear must turn left, which also rules out three corners in a line, and no other remaining
    // corner may lie in it or on its edges. Otherwise the cut would run outside the outline.
    [[nodiscard]] bool IsEar(const std::array<std::uint32_t, 3>& ear) const
    {
        const Vec2 a = _outline[ear[0]], b = _outline[ear[1]], c = _outline[ear[2]];
        if ((b.X - a.X) * (c.Y - a.Y) - (b.Y - a.Y) * (c.X - a.X) <= 0)
            return false;
        return std::ranges::none_of(
            _left, [&](std::uint32_t corner)
            { return std::ranges::find(ear, corner) == ear.end() && PointInTri(_outline[corner], a, b, c); });
    }

    // Only a view: the caller's corners must outlive this object.
    std::span<const Vec2> _outline;
    // Corners not yet cut off, in counterclockwise order.
    std::vector<std::uint32_t> _left;
    std::vector<std::array<std::uint32_t, 3>> _ears;
};
}

void Face(MeshLists& to, Vec3 a, Vec3 b, Vec3 c, Vec3 d, Color32 color)
{
    Quad(to, {a, b, c, d}, {color, color, color, color}, true);
}

// The second face has the corners in reverse and vertices of its own, because a shared vertex
// could hold only one of the two opposite normals.
void Sheet(MeshLists& to, const Vec3 (&corners)[4], Color32 color)
{
    Face(to, corners[0], corners[1], corners[2], corners[3], color);
    Face(to, corners[3], corners[2], corners[1], corners[0], color);
}

// Both windings split the quad along the line from corner 0 to corner 2. Flipped, the triangles
// are 0, 1, 2 and 0, 2, 3; otherwise 0, 2, 1 and 0, 3, 2. For corners that don't lie in one plane,
// the choice of this diagonal shapes the surface.
void Quad(MeshLists& to, const Vec3 (&corners)[4], const Color32 (&colors)[4], bool flip)
{
    const std::uint32_t s = to.Next();
    for (std::size_t i = 0; i < 4; ++i)
        to.Add(corners[i], colors[i]);
    to.AddTriangle(s, flip ? s + 1 : s + 2, flip ? s + 2 : s + 1);
    to.AddTriangle(s, flip ? s + 2 : s + 3, flip ? s + 3 : s + 2);
}

// The corners zigzag here, upper left, lower left, upper right, lower right, and don't run around
// as in Quad. Even ones are therefore the upper ones and get the colour `above`.
void Facing(MeshLists& to, const Vec3 (&corners)[4], Color32 above, Color32 below)
{
    const std::uint32_t s = to.Next();
    for (std::size_t i = 0; i < 4; ++i)
        to.Add(corners[i], i % 2 == 0 ? above : below);
    to.AddTriangle(s, s + 2, s + 1);
    to.AddTriangle(s + 1, s + 2, s + 3);
}

// `start` is the size that from.Triangles had earlier, so it counts corners and not triangles.
// Positions stay where they are and the moved numbers still point to them, so both parts must
// belong to the same mesh. `to` must be another list than from.Triangles.
void MoveTriangles(MeshLists& from, std::size_t start, std::vector<std::uint32_t>& to)
{
    const auto first = from.Triangles.begin() + static_cast<std::ptrdiff_t>(start);
    to.insert(to.end(), first, from.Triangles.end());
    from.Triangles.erase(first, from.Triangles.end());
}

// Swapping the two z ends reverses the winding and so turns the band around: forward it is seen
// from +x, otherwise from -x. The upper and lower line may differ in x, which gives a slope.
void SideBand(MeshLists& to, Vec2 upper, Vec2 lower, Extent across, bool facesForward, Color32 above, Color32 below)
{
    const float near = facesForward ? across.From : across.To, far = facesForward ? across.To : across.From;
    Quad(to, {{upper.X, upper.Y, near}, {upper.X, upper.Y, far}, {lower.X, lower.Y, far}, {lower.X, lower.Y, near}},
         {above, above, below, below}, true);
}

// A beam along a level line at height 0, so that y holds plain heights.
void AddBox(MeshLists& to, Extent x, Extent y, Extent z, Color32 side, Color32 top)
{
    AddBeam(to, {x.From, 0}, {x.To, 0}, y, z, side, top);
}

// Each end adds `over` to its own height: from {0, 1} until {4, 3} with `over` 0 to 2, the floor
// climbs from 1 to 3 and the roof from 3 to 5. The ends stay upright. The line must run towards +x
// and both extents upwards; turning just one of the three around would make all faces look
// inwards.
void AddBeam(MeshLists& to, Vec2 from, Vec2 until, Extent over, Extent z, Color32 side, Color32 top)
{
    const auto corner = [&](int i, int j, int k)
    {
        const Vec2 line = i == 0 ? from : until;
        return Vec3{line.X, line.Y + (j == 0 ? over.From : over.To), k == 0 ? z.From : z.To};
    };
    // In turn these face -z, +z, up, down, +x and -x.
    Face(to, corner(0, 0, 0), corner(0, 1, 0), corner(1, 1, 0), corner(1, 0, 0), side);
    Face(to, corner(0, 0, 1), corner(1, 0, 1), corner(1, 1, 1), corner(0, 1, 1), side);
    Face(to, corner(0, 1, 0), corner(0, 1, 1), corner(1, 1, 1), corner(1, 1, 0), top);
    Face(to, corner(0, 0, 0), corner(1, 0, 0), corner(1, 0, 1), corner(0, 0, 1), side);
    Face(to, corner(1, 0, 0), corner(1, 1, 0), corner(1, 1, 1), corner(1, 0, 1), side);
    Face(to, corner(0, 0, 0), corner(0, 0, 1), corner(0, 1, 1), corner(0, 1, 0), side);
}

void ChamferSlab(MeshLists& to, Extent x, Extent y, Extent z, float bevel, const SlabColors& colors)
{
    // At most 0.45 of each measure, so that the two bevels across it never meet. With a bevel of
    // 0.2, a slab 0.3 wide gets 0.135 on each side and keeps a face 0.03 wide.
    const float c = std::min({bevel, 0.45f * (x.To - x.From), 0.45f * (y.To - y.From), 0.45f * (z.To - z.From)});
    const Color32 side = Mix(colors.Face, colors.Dark, 0.35f);
    // Corners of the face, and of the block behind it, by whether they are right and up.
    const auto face = [&](bool isRight, bool isUp) {
        return Vec3{isRight ? x.To - c : x.From + c, isUp ? y.To - c : y.From + c, z.From};
    };
    const auto block = [&](bool isRight, bool isUp) {
        return Vec3{isRight ? x.To : x.From, isUp ? y.To : y.From, z.From + c};
    };
    Face(to, face(false, false), face(false, true), face(true, true), face(true, false), colors.Face);
    Face(to, face(false, true), block(false, true), block(true, true), face(true, true), colors.Light);
    Face(to, face(false, false), face(true, false), block(true, false), block(false, false), colors.Dark);
    Face(to, face(true, false), face(true, true), block(true, true), block(true, false), side);
    Face(to, face(false, false), block(false, false), block(false, true), face(false, true), side);
    // The block starts where the bevels end. Its own front lies hidden behind them and the face.
    AddBox(to, x, y, {z.From + c, z.To}, side, colors.Light);
}

// Point j of column i has the number first + rows * i + j, so the points must have been added in
// just that order. With first = 0 and three rows, the cell at i = 1, j = 0 gives 3, 4, 7 and 3, 7,
// 6. Fewer than two columns or rows give nothing.
void JoinGrid(MeshLists& to, std::uint32_t first, std::uint32_t columns, std::uint32_t rows)
{
    for (std::uint32_t i = 0; i + 1 < columns; ++i)
        for (std::uint32_t j = 0; j + 1 < rows; ++j)
        {
            const std::uint32_t v = first + rows * i + j;
            to.AddTriangle(v, v + 1, v + rows + 1);
            to.AddTriangle(v, v + rows + 1, v + rows);
        }
}

// Each facet has three vertices of its own, so the two colours meet in a sharp line. As the number
// of sides is odd, the last facet and the first, which touch, are both `even`. The cone has no
// lid, so its top should sit against something.
void AddIcicle(MeshLists& to, Vec3 from, float radius, float length, Color32 even, Color32 odd)
{
    constexpr int Sides = 5;
    const auto rim = [&](int j)
    {
        const float angle = 2 * Pi * static_cast<float>(j) / Sides;
        return from + Vec3{radius * std::cos(angle), 0, radius * std::sin(angle)};
    };
    for (int j = 0; j < Sides; ++j)
        AddTriangle(to, rim(j), rim(j + 1), from - Vec3{0, length, 0}, j % 2 == 0 ? even : odd);
}

void Creeper(MeshLists& to, Extent along, float top, float longest, float z, const CreeperColors& colors)
{
    constexpr int Sides = 8, Layers = 3;
    constexpr float Spacing = 0.5f, LayerDepth = 0.012f;
    const float reach = (along.To - along.From) / 2, middle = along.From + reach;
    // At least two, as `part` divides by this number. An extent 4 long gives 8, hence nine leaves,
    // since both ends count.
    const int strands = std::max(FloorToInt(2 * reach / Spacing), 2);
    for (int i = 0; i <= strands; ++i)
    {
        // Runs from -1 at one end to 1 at the other, with 0 in the middle.
        const float part = 2 * static_cast<float>(i) / static_cast<float>(strands) - 1, chance = Hash(middle, i);
        // Neighbours hang at three depths, so that overlapping leaves don't lie in the same plane
        // and flicker.
        const float half = 0.3f + 0.25f * chance, front = z - LayerDepth * static_cast<float>(i % Layers);
        // The last factor falls from 1.1 in the middle to 0.1 at the ends.
        const float length = longest * (0.3f + 0.7f * Hash(middle, i + 30)) * (1.1f - std::abs(part));
        const Color32 color =
            i % 4 == 1 ? colors.Bloom : Mix(colors.Dark, colors.Light, static_cast<float>(i % Layers) / (Layers - 1));
        // Drawn in by half the leaf's width, so that the outermost leaves end where the extent
        // does.
        const Vec3 root{middle + part * (reach - half), top, front};
        // Half a circle below the root, from +x at k = 0 to -x at k = 8, stretched to the leaf's
        // length and frayed by a factor for each tip.
        const auto tip = [&](int k)
        {
            const float angle = static_cast<float>(k) * Pi / Sides;
            const float ragged = 0.75f + 0.5f * Hash(chance, k);
            return root + Vec3{half * std::cos(angle), -length * std::sin(angle) * ragged, 0};
        };
        const std::uint32_t first = to.Next();
        to.Add(root, color);
        for (int k = 0; k <= Sides; ++k)
            to.Add(tip(k), color);
        // Nine tips make eight triangles, so the fan isn't closed into a ring.
        for (std::uint32_t k = 1; k <= Sides; ++k)
            to.AddTriangle(first, first + k, first + k + 1);
    }
}

// A fan around the apex without a floor. The rim is squeezed to 0.7 in z.
void Dome(MeshLists& to, Vec3 foot, float radius, float height, Color32 crown, Color32 rim)
{
    constexpr int Sides = 8;
    const std::uint32_t apex = to.Next();
    to.Add(foot + Vec3{0, height, 0}, crown);
    for (int i = 0; i < Sides; ++i)
    {
        const float angle = static_cast<float>(i) * 2 * Pi / Sides;
        to.Add(foot + Vec3{std::cos(angle) * radius, 0, std::sin(angle) * radius * 0.7f}, rim);
    }
    // The later rim corner comes first, so that the triangles face up and outwards; the remainder
    // leads the last one back to the first rim corner.
    for (std::uint32_t i = 0; i < Sides; ++i)
        to.AddTriangle(apex, apex + 1 + (i + 1) % Sides, apex + 1 + i);
}

// Only whole marks are painted: from 0 to 6 they start at 0, 2.2 and 4.4, the last ending at 5.65.
// Each is two arms that meet at z = 0 with the tip towards +x. Every corner takes the height of
// the ground at its own x, lifted a little so that it doesn't flicker against it.
void Chevrons(MeshLists& to, const Core::TrackProfile& profile, float start, float end, float halfWidth, Color32 even,
              Color32 odd)
{
    constexpr float Spacing = 2.2f;
    constexpr float Length = 1.25f;
    const float arm = 0.55f * halfWidth;
    const auto point = [&](float x, float z) { return Vec3{x, profile.HeightAt(x) + 0.03f, z}; };
    for (int k = 0; start + Spacing * static_cast<float>(k) + Length <= end; ++k)
    {
        const float s = start + Spacing * static_cast<float>(k);
        const Color32 color = k % 2 == 0 ? even : odd;
        Face(to, point(s, arm), point(s + 0.35f, arm), point(s + Length, 0), point(s + 0.9f, 0), color);
        Face(to, point(s + 0.9f, 0), point(s + Length, 0), point(s + 0.35f, -arm), point(s, -arm), color);
    }
}

void IceSheet(MeshLists& to, const Core::TrackProfile& profile, float start, float end, float halfWidth, Color32 ice,
              Color32 sheen)
{
    const float edge = 0.92f * halfWidth;
    const auto point = [&](float x, float z, float lift) { return Vec3{x, profile.HeightAt(x) + 0.02f + lift, z}; };
    // Short strips let the sheet follow the ground. The last is cut at the end: from 0 to 1.2 they
    // are 0.5, 0.5 and 0.2 long.
    for (float x = start; x < end; x += 0.5f)
    {
        const float next = std::min(x + 0.5f, end);
        Face(to, point(x, edge, 0), point(next, edge, 0), point(next, -edge, 0), point(x, -edge, 0), ice);
    }
    int k = 0;
    // Slanting streaks, in turn at three places across the course, since k % 3 - 1 gives -1, 0 and
    // 1. They lie a little above the ice. A sheet no longer than 1.7 gets none.
    for (float x = start + 0.6f; x + 1.1f < end; x += 1.6f, ++k)
    {
        constexpr float Lift = 0.005f;
        const float from = edge * 0.5f * static_cast<float>(k % 3 - 1);
        const float to_ = from + 0.18f * edge;
        Face(to, point(x, from + 0.09f, Lift), point(x + 1.1f, to_ + 0.09f, Lift), point(x + 1.1f, to_ - 0.09f, Lift),
             point(x, from - 0.09f, Lift), sheen);
    }
}

// Goes over a grid of cells whose every other row is shifted in z. One hash of the place decides
// whether a cell stays empty and gives the stone's offset, size, shape and colour, so the same
// course gets the same stones. `size` must be above zero for the loops to advance, and `colors`
// must not be empty, as its size is a divisor.
void LooseStones(MeshLists& to, const Core::TrackProfile& profile, Extent along, float halfWidth, float size,
                 std::span<const Color32> colors)
{
    constexpr int Corners = 6;
    const auto isBare = [&](float x)
    {
        const auto covers = [x](const auto& span) { return span.Start <= x && x <= span.End; };
        return profile.HasGround(x) && !profile.IsIceAt(x) && !profile.IsAshAt(x) &&
               std::ranges::none_of(profile.Waves(), covers) && std::ranges::none_of(profile.Stairs(), covers);
    };
    const auto addStone = [&](Vec2 center, float radius, float seed, float lift, Color32 color)
    {
        const std::uint32_t first = to.Next();
        for (int i = 0; i < Corners; ++i)
        {
            // The minus makes the corners run clockwise seen from above, so that the fan below
            // faces up.
            const float angle = -2 * Pi * (static_cast<float>(i) + seed) / Corners;
            const float out = radius * (0.8f + 0.35f * Hash(seed * 31 + static_cast<float>(i)));
            const float x = center.X + out * std::cos(angle);
            to.Add({x, profile.HeightAt(x) + lift, center.Y + 0.8f * out * std::sin(angle)}, color);
        }
        for (std::uint32_t i = 2; i < Corners; ++i)
            to.AddTriangle(first, first + i - 1, first + i);
    };
    int row = 0;
    for (float x = along.From + size / 2; x < along.To - size / 2; x += size, ++row)
        for (float z = size * (row % 2 == 0 ? 0.75f : 0.35f) - halfWidth; z < halfWidth - 0.4f * size; z += 1.1f * size)
        {
            const float seed = Hash(12.7f * x + 5.3f * z);
            const Vec2 center{x + (seed - 0.5f) * 0.4f * size, z};
            // Both ends of the cell are tested, so that a stone doesn't reach over an edge of the
            // bare ground.
            if (seed < 0.25f || !isBare(center.X - size / 2) || !isBare(center.X + size / 2))
                continue;
            const Color32 color = colors[static_cast<std::size_t>(seed * 997) % colors.size()];
            const float radius = size * (0.26f + 0.2f * seed);
            // A darker, wider stone first and the proper one above it: with the same seed both
            // have nearly the same outline, and the lower one shows as a rim.
            addStone(center, radius + 0.05f, seed, 0.028f, Darken(color, 0.4f));
            addStone(center + Vec2{0, 0.03f}, radius, seed, 0.036f, color);
        }
}

// Makes the two ends from shared vertices, then a quad with its own four for each side, which
// keeps the edge between end and side sharp. The outline may run either way. `paint` is asked four
// times for each corner, so it must give the same answer each time or the colours won't match at
// the edges.
void ExtrudePolygon(MeshLists& to, std::span<const Vec2> outline, float halfDepth, const PaintCorner& paint)
{
    const std::size_t count = outline.size();
    float area = 0;
    for (std::size_t i = 0; i < count; ++i)
    {
        const Vec2 a = outline[i], b = outline[(i + 1) % count];
        // Adds up to twice the area, positive if the outline runs counterclockwise: 2 for a unit
        // square. Only the sign matters.
        area += a.X * b.Y - a.Y * b.X;
    }
    const auto colorOf = [&](std::size_t i) { return paint(static_cast<int>(i), outline[i].X, outline[i].Y); };

    const std::uint32_t front = to.Next();
    for (std::size_t i = 0; i < count; ++i)
        to.Add({outline[i].X, outline[i].Y, -halfDepth}, colorOf(i));
    const std::uint32_t back = to.Next();
    for (std::size_t i = 0; i < count; ++i)
        to.Add({outline[i].X, outline[i].Y, halfDepth}, colorOf(i));
    // Ears come counterclockwise as seen from the front, so the front end swaps two corners and
    // the back end takes them as they are.
    for (const auto& [a, b, c] : Ears(outline, area > 0).Clip())
    {
        to.AddTriangle(front + a, front + c, front + b);
        to.AddTriangle(back + a, back + b, back + c);
    }

    for (std::size_t i = 0; i < count; ++i)
    {
        const std::size_t j = (i + 1) % count;
        const Vec2 a = outline[i], b = outline[j];
        const Color32 atA = colorOf(i), atB = colorOf(j);
        Quad(to, {{a.X, a.Y, -halfDepth}, {a.X, a.Y, halfDepth}, {b.X, b.Y, halfDepth}, {b.X, b.Y, -halfDepth}},
             {atA, atA, atB, atB}, !(area > 0));
    }
}

// The point is inside if it isn't on different sides of two edges; this works for both windings.
// For (0, 0), (4, 0), (0, 4), the point (1, 1) gives 4, 8 and 4. On an edge one value is 0, which
// counts for neither side.
bool PointInTri(Vec2 p, Vec2 a, Vec2 b, Vec2 c)
{
    const auto side = [](Vec2 u, Vec2 v, Vec2 w) { return (u.X - w.X) * (v.Y - w.Y) - (v.X - w.X) * (u.Y - w.Y); };
    const std::array sides = {side(p, a, b), side(p, b, c), side(p, c, a)};
    const bool anyBelow = std::ranges::any_of(sides, [](float s) { return s < 0; });
    const bool anyAbove = std::ranges::any_of(sides, [](float s) { return s > 0; });
    return !(anyBelow && anyAbove);
}

// A fan in the plane of the centre, seen from -z. A rim corner's colour depends on how far up it
// points, and the colours blend across the triangles.
void Stone(MeshLists& to, Vec3 center, float size, float seed, Color32 light, Color32 dark)
{
    constexpr int Sides = 7;
    const std::uint32_t first = to.Next();
    to.Add(center, Mix(light, dark, 0.25f));
    for (int i = 0; i < Sides; ++i)
    {
        const float angle = (seed * 0.3f + static_cast<float>(i) / Sides) * 2 * Pi;
        const float out = (Hash(seed * 13 + static_cast<float>(i)) * 0.3f + 0.78f) * size;
        const float up = std::sin(angle);
        to.Add(center + Vec3{std::cos(angle) * out * 1.25f, up * out * 0.8f, 0}, up > 0.2f ? light
                                                                                 : up < -0.4f
                                                                                     ? dark
                                                                                     : MixExactly(light, dark, 0.45f));
    }
    for (std::uint32_t i = 0; i < Sides; ++i)
        to.AddTriangle(first, first + 1 + (i + 1) % Sides, first + 1 + i);
}

// Three uneven rings, closed by an apex and a base point: six facets for each of seven sectors, 42
// in all. LumpTri turns each outwards, so the order of corners here doesn't matter.
void RockLump(MeshLists& to, Vec3 center, Vec3 half, float seed, const RockColors& colors)
{
    constexpr int Sectors = 7;
    const float turn = Hash(seed * 1.7f) * 2 * Pi;
    const auto point = [&](int k, float height, float radius)
    {
        // The remainder makes corner 7 the very same point as corner 0, so no gap opens where the
        // ring closes.
        const auto corner = static_cast<float>(k % Sectors);
        const float angle = corner * 2 * Pi / Sectors + turn;
        const float out = (Hash(height * 5.3f + corner * 1.9f + seed * 3.1f) * 0.36f + 0.82f) * radius;
        const float lift = (Hash(corner * 4.3f + seed + height) - 0.5f) * 0.12f;
        return center + Vec3{out * std::cos(angle) * half.X, half.Y * (height + lift), out * std::sin(angle) * half.Z};
    };
    const auto low = [&](int k) { return point(k, -0.95f, 0.9f); };
    const auto middle = [&](int k) { return point(k, 0.1f, 1.05f); };
    const auto high = [&](int k) { return point(k, 0.75f, 0.72f); };
    const Vec3 apex =
        center + Vec3{half.X * (Hash(seed * 2.3f) - 0.5f) * 0.3f, half.Y, half.Z * (Hash(seed * 4.1f) - 0.5f) * 0.3f};
    const Vec3 base = center - Vec3{0, half.Y, 0};
    for (int i = 0; i < Sectors; ++i)
    {
        LumpTri(to, center, low(i), low(i + 1), middle(i + 1), colors);
        LumpTri(to, center, low(i), middle(i + 1), middle(i), colors);
        LumpTri(to, center, middle(i), middle(i + 1), high(i + 1), colors);
        LumpTri(to, center, middle(i), high(i + 1), high(i), colors);
        LumpTri(to, center, high(i), high(i + 1), apex, colors);
        LumpTri(to, center, low(i + 1), low(i), base, colors);
    }
}

void LumpTri(MeshLists& to, Vec3 center, Vec3 a, Vec3 b, Vec3 d, const RockColors& colors)
{
    Vec3 normal = Cross(b - a, d - a);
    // A normal that points towards the centre means a facet wound the wrong way. Two corners are
    // swapped and the normal is negated with them, since the colour depends on it.
    if (Dot(normal, (a + b + d) * (1.0f / 3) - center) < 0)
    {
        std::swap(b, d);
        normal = -normal;
    }
    normal = Normalized(normal);
    // The first match wins: a normal of (0, 0.6, -0.8) gets the top's colour although it also
    // faces the front. 0.55 is reached about 57 degrees from straight up.
    const Color32 color = normal.Y > 0.55f    ? colors.Top
                          : normal.Y < -0.35f ? colors.Dark
                          : normal.Z < -0.3f  ? colors.Side
                                              : MixExactly(colors.Side, colors.Dark, 0.3f);
    AddTriangle(to, a, b, d, color);
}
}

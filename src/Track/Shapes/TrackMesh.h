#pragma once

#include <functional>
#include <span>

#include "Track/Shapes/Extent.h"
#include "Track/Shapes/MeshLists.h"

namespace Tornik::Core
{
class TrackProfile;
}

// Shapes that all painters of the course share. The order of positions, colours and corners is relied upon.
namespace Tornik::Track::TrackMesh
{
// Seen from where a, b, c, d run clockwise.
void Face(MeshLists& to, Vec3 a, Vec3 b, Vec3 c, Vec3 d, Color32 color);
// A thin sheet, seen from both sides.
void Sheet(MeshLists& to, const Vec3 (&corners)[4], Color32 color);
// One colour for each corner; flipped it is seen like a Face, otherwise from behind.
void Quad(MeshLists& to, const Vec3 (&corners)[4], const Color32 (&colors)[4], bool flip);
// Two corners on the left, two on the right, the upper one first: faces the camera.
void Facing(MeshLists& to, const Vec3 (&corners)[4], Color32 above, Color32 below);
// Moves the triangles added since `start` to a part of the mesh that has another material.
void MoveTriangles(MeshLists& from, std::size_t start, std::vector<std::uint32_t>& to);
// The end of a wall or pit, from an upper to a lower line across the course. It faces along the course or back.
void SideBand(MeshLists& to, Vec2 upper, Vec2 lower, Extent across, bool facesForward, Color32 above, Color32 below);
void AddBox(MeshLists& to, Extent x, Extent y, Extent z, Color32 side, Color32 top);
inline void AddBox(MeshLists& to, Extent x, Extent y, Extent z, Color32 all)
{
    AddBox(to, x, y, z, all, all);
}
// A box whose floor and roof follow the line between two points of the course, over which its heights are measured.
void AddBeam(MeshLists& to, Vec2 from, Vec2 until, Extent over, Extent z, Color32 side, Color32 top);

// A block of hewn stone: the edges towards the camera are bevelled, by less where it's thin.
struct SlabColors
{
    Color32 Face;
    Color32 Light; // what looks up
    Color32 Dark;  // and down
};
void ChamferSlab(MeshLists& to, Extent x, Extent y, Extent z, float bevel, const SlabColors& colors);

// Leaves that hang down a wall from this height, the longest in the middle.
struct CreeperColors
{
    Color32 Dark, Light, Bloom;
};
void Creeper(MeshLists& to, Extent along, float top, float longest, float z, const CreeperColors& colors);

// A low mound with eight sides.
void Dome(MeshLists& to, Vec3 foot, float radius, float height, Color32 crown, Color32 rim);

// Triangles between points that were added column by column: one smooth surface.
void JoinGrid(MeshLists& to, std::uint32_t first, std::uint32_t columns, std::uint32_t rows);

// A cone of ice that hangs from a point, with facets of two colours in turn.
void AddIcicle(MeshLists& to, Vec3 from, float radius, float length, Color32 even, Color32 odd);

// Marks on the course's top, which follow its ground.
void Chevrons(MeshLists& to, const Core::TrackProfile& profile, float start, float end, float halfWidth, Color32 even,
              Color32 odd);
void IceSheet(MeshLists& to, const Core::TrackProfile& profile, float start, float end, float halfWidth, Color32 ice,
              Color32 sheen);
// Flat stones, so large, that lie loosely over the whole width. None where something else covers
// the ground, or where there is none.
void LooseStones(MeshLists& to, const Core::TrackProfile& profile, Extent along, float halfWidth, float size,
                 std::span<const Color32> colors);

// A body with this outline, from z = -halfDepth to +halfDepth. The ends of one with more than 1003 corners, or
// that crosses itself, may stay partly open.
using PaintCorner = std::function<Color32(int corner, float x, float y)>;
void ExtrudePolygon(MeshLists& to, std::span<const Vec2> outline, float halfDepth, const PaintCorner& paint);
[[nodiscard]] bool PointInTri(Vec2 p, Vec2 a, Vec2 b, Vec2 c); // with its edges

// A flat stone that lies on a front face, lit from above.
void Stone(MeshLists& to, Vec3 center, float size, float seed, Color32 light, Color32 dark);

// A faceted boulder around the centre.
struct RockColors
{
    Color32 Top;
    Color32 Side;
    Color32 Dark;
};
void RockLump(MeshLists& to, Vec3 center, Vec3 half, float seed, const RockColors& colors);
// One facet of a rock: faces away from its centre and is coloured by where it faces.
void LumpTri(MeshLists& to, Vec3 center, Vec3 a, Vec3 b, Vec3 d, const RockColors& colors);
}

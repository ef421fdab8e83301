/*
 * Builds the course column by column: ground with its front, pits, and tunnels. AddGround lays the
 * top and then chooses one front by the surface; AddTunnelColumn draws and returns true if an
 * enclosed ledge holds the column's middle, and otherwise draws nothing and returns false. Most
 * shapes go into _main, but the stones of a quay pit gather in _quayPit over several calls of
 * AddPit and become one object when the pit ends. Stripes, cross pieces and posts are placed by x,
 * so a pattern runs on from column to column.
 */
#include "Track/Course/TrackView.h"

#include "Core/Track/TrackProfile.h"
#include "Track/Course/CityWall.h"
#include "Track/Course/CourseLayout.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CourseShades.h"
#include "Track/Routes/GalataBridge.h"
#include "Track/Routes/Quays.h"
#include "Track/Routes/RouteLook.h"
#include "Track/Routes/SnowTunnel.h"
#include "Track/Shapes/TrackMesh.h"

namespace Tornik::Track
{
namespace
{
// Whether the column is the one in which a pattern of this length starts anew.
bool StartsEvery(float x0, float x1, float length)
{
    // True for the column that starts on a multiple of length or less than its own width after it.
    // With length 3 and columns of 0.5, x0 = 3 gives 0 < 0.5 and hits, while 3.5 gives 0.5 < 0.5
    // and does not. Columns of equal width hit once per length.
    return x0 - std::floor(x0 / length) * length < x1 - x0;
}
}

template <typename ColorAt>
void TrackView::AddTop(const Column& c, float lift, Extent across, ColorAt&& colorAt)
{
    // Taken before the corners are added, since the triangles count from it. Corners come as near
    // and far at X0, then near and far at X1. colorAt is asked per corner, so a colour that
    // depends on x and z alone meets its neighbour without a seam.
    const std::uint32_t s = _main.Next();
    for (const auto& [x, y] : {Vec2{c.X0, c.Y0}, Vec2{c.X1, c.Y1}})
        for (const float z : {across.From, across.To})
            _main.Add({x, y + lift, z}, colorAt(x, z));
    _main.AddTriangle(s, s + 1, s + 2);
    _main.AddTriangle(s + 2, s + 1, s + 3);
}

void TrackView::AddGround(const Column& c)
{
    const float h = HalfWidth();
    // Bands of two metres tell how fast one runs.
    const bool isDarker = FloorToInt(c.X0 * 0.5f) % 2 != 0;
    // Compared with 0 and not with 1, because the remainder of a negative number is negative: X0 =
    // -1 gives -1 % 2 = -1, which is a darker band too.
    const Color32 top = ToColor32(isDarker ? Lerp(_colors.Top, _colors.Ink, 0.07f) : _colors.Top);
    AddTop(c, 0, {-h, h}, [&](float x, float z) { return Mottle(top, x, z); });

    const Color32 edge =
        _surface.Style == SurfaceStyle::Meadow ? _surface.Grass : ToColor32(Lighten(_colors.Top, 0.32f));
    // A bright strip 0.14 wide along the near edge, lifted a little so that it does not flicker
    // against the top.
    AddTop(c, 0.004f, {-h, 0.14f - h}, [&](float, float) { return edge; });

    if (AddSpanFace(c))
        return;
    if (_surface.Style == SurfaceStyle::Meadow)
        AddMeadowFace(c);
    else if (_surface.IsCityWall)
    {
        if (!GalataBridge::Bears(*_look, _profile->Length(), c.Middle())) // which has a front of its own
            AddCityWall(c);
    }
    else
        AddLayeredFace(c);
}

void TrackView::AddLayeredFace(const Column& c)
{
    const float z = CourseLayout::TunnelFrontZ(HalfWidth());
    const auto band = [&](float from, float to, Color color) {
        FrontQuad({c.X0, c.Y0 - from, c.X1, c.Y1 - from}, c.Y0 - to, c.Y1 - to, z, z, ToColor32(color));
    };
    // Slants from the near edge of the top to the plane of the front over the first 0.1 m. The
    // bands below start where the last one ended, so a changed depth must be changed in both
    // neighbours.
    FrontQuad(c, c.Y0 - 0.1f, c.Y1 - 0.1f, -HalfWidth(), z, ToColor32(_colors.Ink));
    band(0.1f, 1.15f, _colors.SkirtA);
    band(1.15f, 1.31f, _colors.Top);
    band(1.31f, SkirtDepth, _colors.SkirtB);
    if (FillDepth > 0)
        band(SkirtDepth, SkirtDepth + FillDepth, _colors.Fill);
}

void TrackView::AddCityWall(const Column& c)
{
    const float depth = SkirtDepth + FillDepth;
    // The lower edge runs parallel to the course. Without quays the wall gets a null pointer.
    CityWall(Paint(), _paintTriangles, *_profile, _quays ? &*_quays : nullptr)
        .Add({c.X0, c.Y0, c.X1, c.Y1, c.Y0 - depth, c.Y1 - depth, CourseLayout::TunnelFrontZ(HalfWidth())});
}

CoursePaint TrackView::Paint()
{
    // Refers to members of the view, so it must not outlive it. The length is 0 while there is no
    // profile.
    return {_main,
            _waterTriangles,
            _surface,
            _colors,
            *_look,
            HalfWidth(),
            SkirtDepth + FillDepth,
            _profile ? _profile->Length() : 0};
}

void TrackView::AddPit(const PitColumn& pit)
{
    // A left wall begins a new pit. Stones still waiting from an earlier one become their own
    // object before this column adds to the list.
    if (pit.LeftWall)
        FlushQuayPit();
    PitColumn column = pit;
    const float middle = (pit.X0 + pit.X1) / 2;
    // Without _quays the height is worked out from the profile, which must then be set.
    column.Quay = _quays ? _quays->GroundAt(middle) : Quays::LowerQuay(*_profile, middle);
    PitPainter(Paint(), _quayPit).Add(column);
    // After Add, or the stones of the last column would be left out of the object.
    if (pit.RightWall)
        FlushQuayPit();
}

void TrackView::FlushQuayPit()
{
    // A pit without stones spawns nothing and uses up no number.
    if (_quayPit.IsEmpty())
        return;
    Spawn("Route_QuayPit_" + std::to_string(_pitCount++), _quayPit, StairFaceMat());
    // The list is used again for the next pit, which would otherwise repeat these stones.
    _quayPit.Clear();
}

// ---- Tunnels

bool TrackView::AddTunnelColumn(const Profile& profile, float x0, float x1)
{
    const Column c{x0, profile.HeightAt(x0), x1, profile.HeightAt(x1)};
    const auto found = std::ranges::find_if(profile.Ledges(), [&](const Core::LedgeSpan& ledge)
                                            { return ledge.Enclosed() && ledge.Contains(c.Middle()); });
    if (found == profile.Ledges().end())
        return false;
    const float roof = found->TopY + found->Ceiling;
    const bool isMine = IsMine(*found), isSnow = found->Kind == Core::DeckKind::SnowTunnel;
    const bool isBored = isSnow && _look->Routes->SnowMoundPrefab;
    // With a floor at 2 and a ceiling of 3 the roof is at 5. Land up to 5.3 is too low to cover it
    // and the tunnel is drawn open; higher land goes to AddTunnelUnderHill. Mines and bored snow
    // tunnels come here at whatever height.
    if (isMine || isBored || c.Highest() <= roof + 0.3f) // or an open cut
    {
        // Ground at the height of the tunnel's floor, not of the land above.
        AddGround({x0, found->TopY, x1, found->TopY});
        if (isBored)
            AddSnowTunnelColumn(Site(), *found, {x0, x1});
        else if (!isSnow)
            AddTunnelFloorMarks(*found, c);
        if (isMine)
            MoveToLip(_mine.Add(Site(), *found, {x0, c.Y0, x1, c.Y1}));
    }
    else
        AddTunnelUnderHill(*found, c);
    return true;
}

void TrackView::AddTunnelFloorMarks(const Core::LedgeSpan& tunnel, const Column& c)
{
    const float floor = tunnel.TopY;
    const Color32 stripe = ToColor32(_colors.GatePost);
    TrackMesh::AddBox(_main, {c.X0, c.X1}, {floor, floor + 0.09f}, {-0.75f, -0.6f}, stripe);
    TrackMesh::AddBox(_main, {c.X0, c.X1}, {floor, floor + 0.09f}, {0.6f, 0.75f}, stripe);
    // One cross piece per metre. It is 0.05 high against 0.09 for the stripes, so they stand out
    // above it.
    if (StartsEvery(c.X0, c.X1, 1))
        TrackMesh::AddBox(_main, {c.X0, c.X0 + 0.25f}, {floor, floor + 0.05f}, {-1.1f, 1.1f},
                          ToColor32(_colors.DeckSide));
}

void TrackView::AddTunnelUnderHill(const Core::LedgeSpan& tunnel, const Column& c)
{
    const float h = HalfWidth();
    const float z = CourseLayout::TunnelFrontZ(h);
    const float floor = tunnel.TopY;
    const float roof = floor + tunnel.Ceiling;
    const bool isMeadow = _surface.Style == SurfaceStyle::Meadow, isIce = tunnel.Kind == Core::DeckKind::SnowTunnel;
    const Color& body = isIce ? _colors.Ice : _colors.SkirtB;
    const Color32 wall = ToColor32(Darken(body, 0.55f));
    const Extent along{c.X0, c.X1};

    TrackMesh::AddBox(_main, along, {floor - 0.02f, floor}, {-h, h}, ToColor32(body),
                      ToColor32(isIce ? _colors.IceAlt : Darken(_colors.Top, 0.25f)));
    if (!isIce)
        AddTunnelFloorMarks(tunnel, c);

    const Column front{c.X0, floor, c.X1, floor};
    const float skirt = floor - SkirtDepth, depth = skirt - FillDepth;
    if (isMeadow)
    {
        GradientQuad(front, skirt, skirt, z, _surface.Soil, _surface.SoilDeep);
        FrontQuad({c.X0, skirt, c.X1, skirt}, depth, depth, z, z, _surface.SoilDeep);
    }
    else
        FrontQuad(front, depth, depth, z, z, ToColor32(_colors.SkirtB));
    // The back wall stops at the roof, or at the land where that is lower.
    FrontQuad({c.X0, std::min(c.Y0, roof), c.X1, std::min(c.Y1, roof)}, floor, floor, h, h, wall);

    // The hill over the roof, and the lintel that carries it.
    const float lintel = roof + 0.35f;
    // Only the higher end of the column is known to rise above roof + 0.3. With the roof at 5 the
    // lintel ends at 5.35, and an end at 5.1 is lifted to 5.4 so that the hill does not turn over.
    const Column hill{c.X0, std::max(c.Y0, lintel + 0.05f), c.X1, std::max(c.Y1, lintel + 0.05f)};
    if (isMeadow)
        MeadowMountainFace(hill, lintel, z);
    else
        MountainFace(hill, lintel, z);
    FrontQuad({c.X0, lintel, c.X1, lintel}, roof, roof, z, z, ToColor32(isIce ? _colors.IceAlt : _colors.DeckSide));
    TrackMesh::AddBox(_main, along, {roof, roof + 0.25f}, {-h, h}, wall, ToColor32(_colors.Top));
    TopStrip(hill);
    if (!isIce && StartsEvery(c.X0, c.X1, 3))
        TrackMesh::AddBox(_main, {c.X0, c.X0 + 0.35f}, {floor, roof}, {h - 0.45f, h - 0.05f},
                          ToColor32(_colors.DeckSide), ToColor32(_colors.DeckTop));
}

void TrackView::MountainFace(const Column& c, float bottom, float z)
{
    // Clamped to bottom, so bands shrink on a low hill. A level hill at 6.4 over a bottom of 5.35
    // has u = 5.35 instead of 5.25, and the two lower bands are left out.
    const float u0 = std::max(c.Y0 - 1.15f, bottom), u1 = std::max(c.Y1 - 1.15f, bottom);
    const float v0 = std::max(u0 - 0.16f, bottom), v1 = std::max(u1 - 0.16f, bottom);
    FrontQuad(c, c.Y0 - 0.1f, c.Y1 - 0.1f, -HalfWidth(), z, ToColor32(_colors.Ink));
    FrontQuad({c.X0, c.Y0 - 0.1f, c.X1, c.Y1 - 0.1f}, u0, u1, z, z, ToColor32(_colors.SkirtA));
    if (c.Lowest() - 1.15f > bottom)
        FrontQuad({c.X0, u0, c.X1, u1}, v0, v1, z, z, ToColor32(_colors.Top));
    if (std::min(u0, u1) - 0.16f > bottom)
        FrontQuad({c.X0, v0, c.X1, v1}, bottom, bottom, z, z, ToColor32(_colors.SkirtB));
}

void TrackView::MeadowMountainFace(const Column& c, float bottom, float z)
{
    const float u0 = std::max(c.Y0 - 0.32f, bottom), u1 = std::max(c.Y1 - 0.32f, bottom);
    const std::size_t lip = _main.Triangles.size();
    FrontQuad(c, c.Y0 - 0.1f, c.Y1 - 0.1f, -HalfWidth(), z, _surface.GrassDark);
    FrontQuad({c.X0, c.Y0 - 0.1f, c.X1, c.Y1 - 0.1f}, u0, u1, z, z, _surface.Grass);
    // Moves the two grass quads just added. The soil comes later and stays in _main.
    MoveToLip(lip);
    // Tests the higher end, so soil that shows at one end only is still drawn, as a wedge.
    if (c.Highest() - 0.32f > bottom)
        GradientQuad({c.X0, u0, c.X1, u1}, bottom, bottom, z, _surface.Soil, _surface.SoilDeep);

    const float cell = std::floor(c.X0 / 2);
    // Less than a metre of soil gets no stone. The centre keeps 0.4 from both edges: with 2 m of
    // soil it lies 0.4 to 1.6 above the bottom. It sits slightly in front of the face to stay
    // visible.
    if (StartsEvery(c.X0, c.X1, 2) && Hash(cell * 4.9f) < 0.4f && u0 - bottom > 1)
        TrackMesh::Stone(
            _main, {2 * cell + 0.5f + Hash(cell), bottom + 0.4f + (u0 - bottom - 0.8f) * Hash(cell * 2.7f), z - 0.008f},
            0.25f + 0.3f * Hash(cell * 8.1f), Hash(cell * 9.9f), _surface.Stone, _surface.StoneDark);
}

void TrackView::TopStrip(const Column& c)
{
    const Color32 top = ToColor32(_colors.Top);
    AddTop(c, 0, {-HalfWidth(), HalfWidth()}, [=](float, float) { return top; });
}
}

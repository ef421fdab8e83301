/*
 * Builds the rock, timbers and dark back wall of cut-away tunnels, one ground column at a time.
 * Each column is turned into two cross sections, and the surfaces between them go into three mesh
 * lists kept by the object, while the walkable top goes straight into the site's ground mesh.
 * Columns have to be added before the flush, which spawns one object per list that has content and
 * empties it. The closing heap of stones stands apart from this: it is built on its own and handed
 * back to the caller.
 */
#include "Track/Routes/AlpsMine.h"

#include <array>

#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Noise.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CourseShades.h"
#include "Track/Shapes/PropMesh.h"

namespace Tornik::Track
{
using TrackMesh::AddBox;

namespace
{
constexpr float Headroom = 3.2f; // as shown, metres; the race's roof may be lower
// Together with the headroom this sets the limit for a roof: over a floor at 0, ground must rise
// above 3.5 to be tunnelled.
constexpr float LeastRock = 0.3f;
constexpr float FrontZ = CourseLayout::TunnelLipZ;
constexpr float PostSpacing = 3;

float BackZ(const RouteSite& site)
{
    return site.HalfWidth - 0.03f;
}
Color32 Shade(const RouteSite& site, float t)
{
    return ToColor32(Darken(site.Colors.Wall, t));
}
}

// The result follows from x, the mountain's height and the mine alone. Two neighbouring columns
// that pass the same x and height at their shared end therefore get the same section, and their
// surfaces meet without a gap.
AlpsMine::Section AlpsMine::SectionAt(float x, float top, const Core::LedgeSpan& mine)
{
    constexpr float Head = 1.6f; // of whoever runs inside: down to there the rock may hang
    const float roof = CourseLayout::TunnelRoof(top, mine.TopY, mine.TopY + mine.Ceiling, Headroom);
    // The noise is added to the sight height only, and the smaller value wins below, so it can
    // never lift the lip above what TunnelLip gives. The mine's start shifts the noise, which
    // gives each mine its own edge.
    const float ragged = 0.45f * Noise(0.5f * x + 0.7f * mine.Start, 3.1f);
    return {x, top, roof,
            std::min(CourseLayout::TunnelLip(top, roof),
                     CourseLayout::SightHeight(top, mine.TopY + Head, FrontZ) + ragged)};
}

// The member pointers choose which two heights of the sections bound the wall. One function so
// draws both the rock above the roof at the back and the cut face down to the lip at the front.
void AlpsMine::Wall(MeshLists& to, const Section& a, const Section& b, float Section::*above, float Section::*below,
                    float z, Color32 upper, Color32 lower)
{
    TrackMesh::Facing(to, {{a.X, a.*above, z}, {a.X, a.*below, z}, {b.X, b.*above, z}, {b.X, b.*below, z}}, upper,
                      lower);
}

std::size_t AlpsMine::Add(const RouteSite& site, const Core::LedgeSpan& mine, const Column& column)
{
    const float floor = mine.TopY;
    const float least = floor + Headroom + LeastRock;
    // The lower end decides: over a floor at 0, tops of 3.4 and 6 make an open cut. Nothing is
    // added then, not even the mountain's top, and the returned index is the end of the list, so
    // the range of grass is empty.
    if (std::min(column.Top0, column.Top1) <= least)
        return site.Ground.Triangles.size();
    const Section a = SectionAt(column.X0, column.Top0, mine), b = SectionAt(column.X1, column.Top1, mine);
    // Rises from 0 at either end of the mine to 1 at nine metres inside, and shifts the back
    // wall's shades. In a mine from 0 to 30, a column from 3 to 4 gets min(3, 26) / 9 = 0.33.
    const float inside = Clamp01(std::min(a.X - mine.Start, mine.End - b.X) / 9);
    // The ceiling is flat at the lower of both roofs. The back wall still reaches up to each end's
    // own roof, so no slit opens above the ceiling at the higher end.
    const float back = BackZ(site), ceiling = std::min(a.Roof, b.Roof);
    const Color32 wall = ToColor32(site.Colors.Wall), wallTop = ToColor32(site.Colors.WallTop);
    const Color32 shade = Shade(site, 0.5f);

    TrackMesh::Facing(_back, {{a.X, a.Roof, back}, {a.X, floor, back}, {b.X, b.Roof, back}, {b.X, floor, back}},
                      Shade(site, 0.48f + 0.17f * inside), Shade(site, 0.3f + 0.2f * inside));
    Wall(_rock, a, b, &Section::Top, &Section::Roof, back, wallTop, wall);
    TrackMesh::Face(_rock, {a.X, ceiling, FrontZ}, {b.X, ceiling, FrontZ}, {b.X, ceiling, back}, {a.X, ceiling, back},
                    shade);
    Wall(_rock, a, b, &Section::Top, &Section::Lip, FrontZ, wallTop, wall);
    TrackMesh::Face(_rock, {a.X, a.Lip, FrontZ}, {b.X, b.Lip, FrontZ}, {b.X, b.Lip + 0.16f, -0.2f},
                    {a.X, a.Lip + 0.16f, -0.2f}, shade);

    // The mountain's top, with grass along its edge.
    const auto level = [&](Extent z, float lift, Color32 color)
    {
        TrackMesh::Face(site.Ground, {a.X, a.Top + lift, z.From}, {a.X, a.Top + lift, z.To}, {b.X, b.Top + lift, z.To},
                        {b.X, b.Top + lift, z.From}, color);
    };
    level({FrontZ, site.HalfWidth}, 0, ToColor32(site.Colors.Top));
    // Taken between the top and its grass strip. Anything added to the ground after the strip
    // would break the promise that the grass comes last; the calls below write to the rock and
    // timber lists only.
    const std::size_t grass = site.Ground.Triangles.size();
    // Raised by 0.006 and moved forward by 0.02, so that it doesn't share a plane with the top and
    // flicker.
    level({FrontZ - 0.02f, FrontZ + 0.26f}, 0.006f, site.Surface.Grass);

    AddFrame(site, mine, a, b.X, ceiling);
    // One number decides whether there is a lump, how high it sits and how big it is. At 0.2 it
    // sits 0.25 + 0.18 = 0.43 of the way from lip to top, with sizes 0.66 and 0.3; from 0.45 on
    // there is none.
    if (const float chance = Hash(1.31f * a.X); chance < 0.45f) // what stands out of the face
        TrackMesh::RockLump(_rock, {a.X, Lerp(a.Lip, a.Top, 0.25f + 0.9f * chance), FrontZ + 0.12f},
                            {0.4f + 1.3f * chance, 0.2f + 0.5f * chance, 0.3f}, 2.3f * a.X,
                            {wallTop, wall, Shade(site, 0.25f)});
    // Looks one column's width past each end, which takes neighbours to be equally wide. The
    // shared end has passed the height test already, so the neighbour's far end tells whether it
    // is an open cut. The mine's own start and end get no portal here.
    const float width = b.X - a.X;
    if (a.X > mine.Start && site.Profile.HeightAt(a.X - width) <= least)
        AddPortal(site, a, floor, false);
    if (b.X < mine.End && site.Profile.HeightAt(b.X + width) <= least)
        AddPortal(site, b, floor, true);
    return grass;
}

void AlpsMine::AddFrame(const RouteSite& site, const Core::LedgeSpan& mine, const Section& a, float until,
                        float ceiling)
{
    const Color32 side = ToColor32(site.Colors.DeckSide), top = ToColor32(site.Colors.DeckTop);
    const float back = site.HalfWidth, x = a.X;
    const float frame = std::floor(x / PostSpacing);
    // True for the column that starts first at or after a multiple of the spacing. With columns of
    // 0.5, x = 6.4 is 0.4 past 6 and gets a post, while 6.9 is 0.9 past it and gets none.
    if (x - PostSpacing * frame < until - x)
    {
        AddBox(_timber, {x, x + 0.3f}, {mine.TopY, ceiling}, {back - 0.45f, back - 0.08f}, side, top);
        if (Hash(frame * 2.3f + mine.Start) > 0.45f)
        {
            AddBox(_timber, {x + 0.32f, x + 0.62f}, {ceiling - 0.95f, ceiling - 0.55f}, {back - 0.62f, back - 0.4f},
                   ToColor32(site.Colors.GateBar));
            // The thin piece fills the space between the coloured box and the beam, whose
            // underside is 0.2 below the ceiling.
            AddBox(_timber, {x + 0.44f, x + 0.5f}, {ceiling - 0.55f, ceiling - 0.2f}, {back - 0.53f, back - 0.47f},
                   side);
        }
    }
    // Outside the condition, so each column adds its own piece and the beam runs on between the
    // posts.
    AddBox(_timber, {x, until}, {ceiling - 0.2f, ceiling}, {BackZ(site) - 0.26f, BackZ(site)}, side);
}

// Closes the rock where a tunnel meets an open cut. `out` points along x away from the tunnel:
// lumps are pushed that way, posts the other way.
void AlpsMine::AddPortal(const RouteSite& site, const Section& at, float floor, bool facesForward)
{
    const float back = BackZ(site), out = facesForward ? 1.0f : -1.0f, x = at.X;
    const Color32 wall = ToColor32(site.Colors.Wall), wallTop = ToColor32(site.Colors.WallTop);
    TrackMesh::SideBand(_rock, {x, at.Top}, {x, at.Roof}, {FrontZ, back}, facesForward, wallTop, wall);
    for (const float i : {0.0f, 1.0f, 2.0f})
    {
        const float chance = Hash(0.71f * x + 3.7f * i);
        const float y = Lerp(at.Roof + 0.2f, at.Top - 0.25f, 0.35f + 0.4f * Hash(1.9f * x + i));
        // Gives each lump its own third of the depth: i = 1 with a chance of 0.5 lands at 1.5 / 3,
        // the middle.
        const float z = Lerp(FrontZ + 0.5f, back - 0.4f, (i + 0.3f + 0.4f * chance) / 3);
        TrackMesh::RockLump(_rock, {x + 0.18f * out, y, z},
                            {0.35f + 0.25f * chance, std::max(0.22f * (at.Top - at.Roof), 0.2f), 0.5f + 0.3f * chance},
                            1.3f * x + i, {wallTop, wall, Shade(site, 0.35f)});
    }
    const Color32 side = ToColor32(site.Colors.DeckSide), top = ToColor32(site.Colors.DeckTop);
    // The second end is the smaller one when facing forward and the greater one otherwise, so the
    // two have to be put in order.
    const Extent post = Between(x, x - 0.4f * out);
    AddBox(_timber, post, {floor, at.Roof}, {site.HalfWidth - 0.5f, back}, side, top);
    AddBox(_timber, post, {at.Lip, at.Top - 0.04f}, {FrontZ - 0.07f, FrontZ + 0.12f}, side, top);
}

void AlpsMine::Flush(const RouteSite& site)
{
    const auto show = [&](const char* name, MeshLists& lists, const MaterialPtr& material)
    {
        if (lists.IsEmpty())
            return;
        // The address tells which list this is, so the lists must come in by reference. The object
        // has to be spawned before the list is cleared.
        site.Spawn(name, lists, material).Get<MeshRenderer>()->ReceivesShadows = &lists != &_back;
        lists.Clear();
    };
    show("Route_MineRock", _rock, site.Surface.Rock);
    show("Route_MineWood", _timber, site.Surface.Wood);
    show("Route_MineBack", _back, site.Surface.Rock);
}

MeshLists AlpsMine::Rubble(const RouteSite& site, const Core::LedgeSpan& mine)
{
    struct Rock
    {
        Vec3 At; // z as a part of the course's half width
        Vec3 Half;
    };
    static constexpr std::array Rocks = {
        Rock{{-0.85f, 0, -0.5f}, {0.62f, 0.5f, 0.9f}},       Rock{{0.1f, 0, 0.15f}, {0.7f, 0.58f, 1.1f}},
        Rock{{0.95f, 0, -0.25f}, {0.55f, 0.45f, 0.9f}},      Rock{{-0.2f, 0, -0.8f}, {0.6f, 0.42f, 0.6f}},
        Rock{{-0.45f, 0.85f, -0.3f}, {0.55f, 0.45f, 0.85f}}, Rock{{0.45f, 0.95f, 0.2f}, {0.52f, 0.42f, 0.9f}},
        Rock{{0, 0.7f, -0.75f}, {0.4f, 0.32f, 0.5f}},        Rock{{-0.1f, 1.65f, -0.1f}, {0.45f, 0.38f, 0.75f}},
        Rock{{0.35f, 1.9f, 0.25f}, {0.32f, 0.3f, 0.5f}},     Rock{{-1.25f, 0, -0.9f}, {0.28f, 0.2f, 0.3f}},
        Rock{{1.3f, 0, -0.6f}, {0.25f, 0.18f, 0.3f}},        Rock{{0.7f, 0, -0.95f}, {0.22f, 0.16f, 0.25f}}};
    const Color light = Lerp(site.Colors.WallTop, site.Colors.Top, 0.4f);
    const std::array tops = {ToColor32(light), ToColor32(site.Colors.WallTop),
                             MixExactly(ToColor32(light), ToColor32(site.Colors.WallTop), 0.5f)};
    const Color32 side = ToColor32(Lerp(light, site.Colors.Wall, 0.45f)), dark = Shade(site, 0.3f);
    MeshLists rubble;
    for (std::size_t i = 0; i < Rocks.size(); ++i)
    {
        const auto& [at, half] = Rocks[i];
        const auto number = static_cast<float>(i);
        // At most 0.06 either way. It follows from the stone's number and the mine's start, so a
        // mine gets the same heap each time it is built.
        const float jitter = (Hash(5.3f * number + 0.37f * mine.Start) - 0.5f) * 0.12f;
        // The centre is lifted by only 0.9 of the half height, which sinks the lowest stones a
        // little: a half height of 0.5 puts the centre 0.45 above the floor.
        TrackMesh::RockLump(
            rubble, {mine.Start + RubbleAt + at.X + jitter, mine.TopY + at.Y + 0.9f * half.Y, at.Z * site.HalfWidth},
            half, 3.3f * number + 0.21f * mine.Start, {tops[i % tops.size()], side, dark});
    }
    return rubble;
}
}

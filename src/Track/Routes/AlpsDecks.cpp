#include "Track/Routes/AlpsDecks.h"

#include <optional>

#include "Core/Track/TrackProfile.h"
#include "Track/Course/CourseLayout.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CoursePalette.h"
#include "Track/Look/CourseShades.h"
#include "Track/Shapes/PropMesh.h"

namespace Tornik::Track::AlpsDecks
{
using CoursePalette::PlankDark;
using CoursePalette::PlankEdge;
using CoursePalette::PlankLight;
using TrackMesh::AddBox;

namespace
{
void AddBeam(MeshLists& to, Extent x, Extent y, Extent z)
{
    AddBox(to, x, y, z, PlankEdge, PlankDark);
}
void AddRail(MeshLists& to, Extent x, Extent y, Extent z)
{
    AddBox(to, x, y, z, PlankDark, PlankLight);
}
void AddBoard(MeshLists& to, Extent x, Extent y, Extent z)
{
    AddBox(to, x, y, z, PlankDark);
}

// Every third plank is darker.
Color32 PlankTop(const RouteSite& site, float from)
{
    return site.Worn(TruncateToInt(from / 0.6f) % 3 == 0 ? PlankEdge : PlankLight);
}

void AddBrace(MeshLists& to, Vec2 a, Vec2 b, float z)
{
    const Vec2 way = b - a;
    const float length = Length(way);
    if (length <= 0)
        return;
    const Vec2 aside = Vec2{-way.Y, way.X} * (0.08f / length);
    const auto at = [z](Vec2 p) { return Vec3{p.X, p.Y, z}; };
    TrackMesh::Face(to, at(a - aside), at(a + aside), at(b + aside), at(b - aside), PlankDark);
}

// At the far side of a deck: posts this far apart, a hand rail and one between.
struct Railing
{
    Extent Posts;
    float Spacing;
    Extent Rails;
    float BackZ;
};
void AddRailing(MeshLists& to, float top, const Railing& railing)
{
    const float z = railing.BackZ;
    for (float x = railing.Posts.From; x <= railing.Posts.To; x += railing.Spacing)
        AddBeam(to, {x, x + 0.12f}, {top, top + 1.05f}, {z - 0.16f, z - 0.04f});
    AddRail(to, railing.Rails, {top + 0.95f, top + 1.08f}, {z - 0.2f, z});
    AddBoard(to, railing.Rails, {top + 0.5f, top + 0.58f}, {z - 0.18f, z - 0.02f});
}
}

bool BuildFootbridge(const RouteSite& site, int index, const Core::LedgeSpan& deck)
{
    constexpr float FrontZ = Core::TrackProfile::FootbridgeFrontZ, BackZ = Core::TrackProfile::FootbridgeBackZ;
    constexpr float BeamDrop = 0.55f;
    const float top = deck.TopY, start = deck.Start, end = deck.End;
    MeshLists bridge;
    for (float x = start; x < end - 0.05f; x += 0.6f)
        AddBox(bridge, {x, std::min(x + 0.54f, end)}, {top - 0.16f, top}, {FrontZ, BackZ}, PlankDark,
               PlankTop(site, x));
    for (const Extent z : {Extent{FrontZ, FrontZ + 0.18f}, Extent{BackZ - 0.18f, BackZ}})
        AddBeam(bridge, {start, end}, {top - BeamDrop, top - 0.16f}, z);
    AddRailing(bridge, top, {{start + 0.2f, end}, 2.4f, {start, end}, BackZ});

    // Trestles.
    for (float x = start + 4; x < end - 2; x += 7)
    {
        const float foot = site.Profile.HeightAt(x) - 0.3f;
        const float brace = foot + (top - foot) * 0.45f;
        for (const float z : {2.3f, 4.1f})
        {
            AddBeam(bridge, {x - 0.16f, x + 0.16f}, {foot, top - BeamDrop}, {z, z + 0.32f});
            AddBoard(bridge, {x - 1.4f, x + 1.4f}, {brace, brace + 0.14f}, {z + 0.04f, z + 0.2f});
        }
    }
    site.Spawn("Route_Footbridge_" + std::to_string(index), bridge, site.Timber());
    return true;
}

// ---- Landings

namespace
{
constexpr float LandingLip = 0.12f; // thickness of the planks
constexpr float LandingStringer = 0.38f;
constexpr float LandingPostZ = 2.15f; // behind all lanes

// Close over the ground a deck draws back, or it would hide who runs before it.
float LandingFrontZ(const RouteSite& site, float top, float x)
{
    constexpr float MergeGap = 2.25f;
    constexpr float MergeZ = 0.45f;
    return Lerp(site.DeckFrontZ(), MergeZ, (site.Profile.HeightAt(x) - top + MergeGap + 0.5f) * 2);
}

void AddLandingPlanks(MeshLists& to, const RouteSite& site, int index, const Core::LedgeSpan& deck, float start)
{
    const float top = deck.TopY;
    for (float x = start; x < deck.End - 0.02f; x += 0.6f)
    {
        const float end = std::min(x + 0.55f, deck.End);
        const float jitter = (Hash(x * 3.3f + static_cast<float>(index)) - 0.5f) * 0.08f;
        AddBox(to, {x, end}, {top - LandingLip, top},
               {LandingFrontZ(site, top, (x + end) / 2) + jitter, site.HalfWidth}, PlankDark,
               PlankTop(site, x - start));
    }
}

// What bears it, with braces from each frame to the next.
void AddLandingBents(MeshLists& to, const RouteSite& site, const Core::LedgeSpan& deck, float start, float bottom)
{
    constexpr float Spacing = 7;
    const float back = site.HalfWidth;
    const int count = std::max(1, RoundHalfEvenToInt(static_cast<double>((deck.End - start - 0.6f) / Spacing)));
    std::optional<Vec2> previous; // foot
    for (int i = 0; i <= count; ++i)
    {
        const float x = Lerp(start + 0.4f, deck.End - 0.6f, static_cast<float>(i) / static_cast<float>(count));
        const float foot = site.Profile.HeightAt(x) - 0.25f;
        if (bottom - foot < 0.5f)
            continue;
        for (const float z : {LandingPostZ + 0.02f, back - 0.28f})
            AddBeam(to, {x - 0.14f, x + 0.14f}, {foot, bottom}, {z, z + 0.26f});
        AddBoard(to, {x - 0.22f, x + 0.22f}, {bottom - 0.2f, bottom}, {LandingPostZ, back});
        if (previous)
        {
            const float low = std::max(foot, previous->Y) + 0.4f;
            if (bottom - low > 1)
            {
                AddBrace(to, {previous->X, low}, {x, bottom - 0.2f}, LandingPostZ + 0.1f);
                AddBrace(to, {previous->X, bottom - 0.2f}, {x, low}, LandingPostZ + 0.18f);
                AddBoard(to, {previous->X, x}, {low - 0.1f, low + 0.04f}, {LandingPostZ + 0.1f, LandingPostZ + 0.26f});
            }
        }
        previous = Vec2{x, foot};
    }
}
}

bool BuildLanding(const RouteSite& site, int index, const Core::LedgeSpan& deck)
{
    if (!site.Look.AlpsRoutes)
        return false;
    const float top = deck.TopY, start = deck.Start - 0.3f, end = deck.End, back = site.HalfWidth;
    const float under = top - LandingLip, bottom = under - LandingStringer;
    MeshLists landing;
    AddLandingPlanks(landing, site, index, deck, start);
    for (const float z : {LandingPostZ, back - 0.3f})
        AddBeam(landing, {start, end}, {bottom, under}, {z, z + 0.3f});
    AddBeam(landing, {start - 0.05f, start + 0.3f}, {under - 0.22f, under}, {LandingPostZ, back});
    AddRailing(landing, top, {{deck.Start + 0.25f, end - 0.3f}, 2.4f, {deck.Start + 0.25f, end - 0.2f}, back});
    AddLandingBents(landing, site, deck, start, bottom);

    // Arrows along the edge, where it reaches out.
    const float edge = site.DeckFrontZ();
    int count = 0;
    for (float x = deck.Start + 0.8f; x + 0.45f <= end - 1; x += 2.2f, ++count)
        if (LandingFrontZ(site, top, x + 0.2f) <= edge + 0.01f)
            AddTriangle(landing, {x, top - 0.015f, edge - 0.06f}, {x + 0.45f, top - 0.06f, edge - 0.06f},
                        {x, top - 0.105f, edge - 0.06f},
                        ToColor32(count % 2 == 0 ? site.Colors.Boost : site.Colors.BoostAlt));
    site.Spawn("Route_Landing_" + std::to_string(index), landing, site.Timber());
    return true;
}

bool BuildLamp(const RouteSite& site, const Core::LedgeSpan& landing)
{
    using CoursePalette::AlpsLampHousing;
    using CoursePalette::AlpsLampTrim;
    constexpr float Height = 2.6f;
    if (!site.Look.AlpsRoutes)
        return false;
    const float x = landing.Start - CourseLayout::LampBeforeLanding, z = site.HalfWidth + 0.22f;
    const float ground = site.Profile.HeightAt(x), top = ground + Height;
    const auto around = [x](float half) { return Around(x, half); };
    MeshLists post;
    AddBeam(post, around(0.11f), {ground - 0.2f, top}, {z, z + 0.22f});
    AddBox(post, around(0.2f), {ground - 0.1f, ground + 0.2f}, {z - 0.08f, z + 0.3f}, AlpsLampTrim);
    AddBox(post, around(0.32f), {top, top + 0.62f}, {z - 0.3f, z + 0.3f}, AlpsLampHousing);
    AddBox(post, around(0.4f), {top + 0.62f, top + 0.7f}, {z - 0.48f, z + 0.34f}, AlpsLampTrim, AlpsLampHousing);
    AddBox(post, around(0.36f), {top - 0.06f, top + 0.02f}, {z - 0.34f, z + 0.34f}, AlpsLampTrim);
    site.Spawn("SkiLampPost", post, site.Surface.Metal);
    MeshLists glass;
    AddBox(glass, around(0.24f), {top + 0.08f, top + 0.54f}, {z - 0.36f, z - 0.3f}, {255, 255, 255, 255});
    site.Objects.Lamps.push_back({site.Spawn("SkiLamp", glass).Get<MeshRenderer>(), landing});
    return true;
}

// ---- Bridges that fall

void AddBridge(MeshLists& to, const RouteSite& site, const Core::BridgeSpan& bridge, int index)
{
    const float start = bridge.Start, end = bridge.End, top = bridge.UpperY, back = site.HalfWidth;
    for (float x = start; x < end - 0.05f; x += 0.45f)
    {
        const float chance = Hash(x * 2.7f + static_cast<float>(index));
        AddBox(to, {x + 0.02f, std::min(x + 0.41f, end)}, {top - 0.14f, top}, {-back, back}, PlankDark,
               site.Worn(chance < 0.3f    ? PlankEdge
                         : chance < 0.75f ? PlankLight
                                          : PlankDark));
    }
    for (const float z : {0.05f - back, back - 0.35f})
        AddBeam(to, {start, end}, {top - 0.48f, top - 0.14f}, {z, z + 0.3f});
    AddRailing(to, top, {{start + 0.3f, end - 0.1f}, 1.6f, {start, end}, back - 0.02f});

    // A truss along the front, as high as who runs below leaves room for.
    const float height = std::clamp(top - bridge.LowerY - 1.9f, 0.3f, 0.85f);
    const float upper = top - 0.48f, lower = upper - height;
    const Extent plane{-back - 0.02f, 0.14f - back};
    AddBeam(to, {start, end}, {lower, lower + 0.14f}, plane);
    const int nearest = RoundHalfEvenToInt(static_cast<double>((end - start) / 2));
    const int panels = nearest >= 3 ? nearest : 2;
    const auto post = [&](int i)
    { return Lerp(start + 0.1f, end - 0.1f, static_cast<float>(i) / static_cast<float>(panels)); };
    for (int i = 0; i <= panels; ++i)
    {
        const float x = post(i);
        AddBeam(to, {x - 0.07f, x + 0.07f}, {lower, upper}, plane);
        if (i == panels)
            break;
        const float next = post(i + 1), z = -back - 0.03f;
        const float from = i % 2 == 0 ? lower + 0.07f : upper, until = i % 2 == 0 ? upper : lower + 0.07f;
        TrackMesh::Face(to, {x, from, z}, {x, from + 0.12f, z}, {next, until + 0.12f, z}, {next, until, z}, PlankDark);
    }
}
}

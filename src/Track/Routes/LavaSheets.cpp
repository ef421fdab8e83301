/*
 * Lays thin sheets a few centimetres above the ground: ash with dunes, which joins the ground mesh
 * of the site, and pools of lava, which become objects of their own. Both advance along the course
 * in half-metre pieces and cut the last one to fit. Sheets that overlap are kept at different
 * heights, so that they don't flicker through one another; a change to one lift has to keep that
 * order.
 */
#include "Track/Routes/LavaSheets.h"

#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Noise.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CoursePalette.h"
#include "Track/Look/CourseShades.h"
#include "Track/Shapes/PropMesh.h"

namespace Tornik::Track::LavaSheets
{
using namespace CoursePalette;

namespace
{
constexpr float Step = 0.5f;
}

void AddAsh(const RouteSite& site, Extent along)
{
    constexpr float FadesOver = 1.6f;
    const Color32 ash = ToColor32(site.Colors.Ash), dune = ToColor32(site.Colors.AshAlt);
    const Color32 way = ToColor32(site.Colors.Top);
    const float edge = 0.92f * site.HalfWidth, inner = 0.7f * edge;
    MeshLists& to = site.Ground;
    const auto at = [&](float x, float z, float lift) { return Vec3{x, site.Profile.HeightAt(x) + lift, z}; };
    // The share of ash is 0 at either end, where the way shows its own colour, a quarter at 0.4 m
    // and full at 1.6 m.
    const auto color = [&](float x, float share)
    { return Mix(way, ash, share * std::min(x - along.From, along.To - x) / FadesOver); };
    for (float x = along.From; x < along.To; x += Step)
    {
        const float next = std::min(x + Step, along.To);
        const Color32 a = color(x, 1), b = color(next, 1), thinA = color(x, 0.6f), thinB = color(next, 0.6f);
        // A middle band and two margins. They use the same heights and colours where they meet, so
        // no seam shows, while the outer edge lies lower and has 0.6 of the ash.
        AddQuad(to, {at(x, inner, 0.02f), at(next, inner, 0.02f), at(next, -inner, 0.02f), at(x, -inner, 0.02f)},
                {a, b, b, a});
        AddQuad(to, {at(x, edge, 0.015f), at(next, edge, 0.015f), at(next, inner, 0.02f), at(x, inner, 0.02f)},
                {thinA, thinB, b, a});
        AddQuad(to, {at(x, -inner, 0.02f), at(next, -inner, 0.02f), at(next, -edge, 0.015f), at(x, -edge, 0.015f)},
                {a, b, thinB, thinA});
    }
    // Each with a lit slope and a dark one behind it, wide enough to be seen from as low as the race is.
    const Color32 lee = Darken(ash, 0.3f);
    // A dune is 1 m long and up to 1.2 m more with the noise, so a start 2.4 m before the end
    // keeps it on the ash.
    for (float x = along.From + 1.2f; x + 2.4f < along.To; x += 0.5f * Noise(0.3f * x, 4.2f) + 0.7f)
    {
        const float until = x + 1.2f * Noise(0.5f * x, 2.9f) + 1, middle = (x + until) / 2;
        const float z = (2 * Hash(x) - 1) * 0.75f * edge;
        const auto slope = [&](float far, float near, Color32 tone)
        {
            // Above the 0.02 of the ash. Both slopes share the ridge at z + 0.06, and their tips
            // have the colour of the ash, so that a dune runs out without an edge.
            constexpr float Lift = 0.026f;
            AddQuad(to, {at(x, z, Lift), at(middle, z + far, Lift), at(until, z, Lift), at(middle, z + near, Lift)},
                    {ash, tone, ash, tone});
        };
        slope(0.42f, 0.06f, lee);
        slope(0.06f, -0.3f, dune);
    }
}

void BuildPool(const RouteSite& site, const Core::BridgeSpan& bridge, int index, const MaterialPtr& material)
{
    // The pool reaches one metre past the start of the ramp, so that no gap opens before it.
    const float y = bridge.LowerY + 0.03f, width = 0.96f * site.HalfWidth, end = bridge.RampStart + 1;
    // Half the width of the lava at x. Each side has a seed of its own, so the two shores don't
    // mirror each other.
    const auto shore = [&](float x, float seed)
    {
        const float sway = Noise(0.7f * x, seed);
        return width * (site.Look.IzlandaR2Views ? 0.74f + 0.14f * sway + 0.1f * Noise(2.3f * x, seed + 5)
                                                 : 0.82f + 0.12f * sway);
    };
    const auto back = [&](float x) { return shore(x, 3.1f); };
    const auto front = [&](float x) { return -shore(x, 8.3f); };
    MeshLists lava, crust;
    // The small margin keeps rounding from adding a sliver at the end.
    for (float x = bridge.Start; x < end - 0.01f; x += Step)
    {
        const float next = std::min(x + Step, end);
        TrackMesh::Face(lava, {x, y, back(x)}, {next, y, back(next)}, {next, y, front(next)}, {x, y, front(x)},
                        {255, 255, 255, 255});
        // The crust reaches 0.25 m in over the lava and rises outwards from 5 to 9 cm above it, so
        // that the wavy shore stays covered.
        AddQuad(crust,
                {{x, y + 0.05f, front(x) + 0.25f},
                 {next, y + 0.05f, front(next) + 0.25f},
                 {next, y + 0.09f, -1.02f * width},
                 {x, y + 0.09f, -1.02f * width}},
                {CrustMid, CrustMid, CrustDark, CrustDark});
        AddQuad(crust,
                {{x, y + 0.09f, 1.02f * width},
                 {next, y + 0.09f, 1.02f * width},
                 {next, y + 0.05f, back(next) - 0.25f},
                 {x, y + 0.05f, back(x) - 0.25f}},
                {CrustDark, CrustDark, CrustMid, CrustMid});
    }
    for (float x = bridge.Start + 0.8f; x < end - 0.8f; x += 1.1f * Noise(0.4f * x, 6.6f) + 1.3f)
    {
        constexpr int Sides = 5;
        const float radius = 0.2f * Noise(0.9f * x, 5.5f) + 0.22f;
        // The plates float at 4 cm, between the lava and the edge of the crust.
        const Vec3 center{x, y + 0.04f, width * (Noise(0.33f * x, 2.2f) - 0.5f) * 1.1f};
        const auto rim = [&](int i)
        {
            // Starting the turn at x gives each plate another angle.
            const float angle = x + 2 * Pi * static_cast<float>(i) / Sides;
            return center + Vec3{1.3f * radius * std::cos(angle), 0, radius * std::sin(angle)};
        };
        for (int i = 0; i < Sides; ++i)
            AddTriangle(crust, center, rim(i + 1), rim(i), i % 2 == 0 ? CrustDark : CrustMid);
    }
    const std::string number = std::to_string(index);
    // Switched off for the lava; the crust keeps what Spawn gives it.
    site.Spawn("LavaLower_" + number, lava, material).Get<MeshRenderer>()->CastsShadows = false;
    site.Spawn("LavaCrust_" + number, crust, site.Ledge);
}
}

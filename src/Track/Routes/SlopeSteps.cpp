/*
 * Lays ridges of snow or rows of stones across a sloping flight, without touching the slope
 * beneath. KindOf reads the kind from the biome and Add turns that kind into geometry, which goes
 * into the ground mesh of the site. Heights are sampled from the track profile, so the pieces
 * follow the slope. Sizes and places vary with hashes and noise of the flight's position and the
 * piece's number, not with a running random state.
 */
#include "Track/Routes/SlopeSteps.h"

#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Noise.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CourseShades.h"
#include "Track/Shapes/PropMesh.h"

namespace Tornik::Track::SlopeSteps
{
namespace
{
// A ridge is a strip of six segments across the track, with a lit face up to the crest and a
// shaded one down behind it.
void AddRidges(const RouteSite& site, const Core::StairSpan& flight)
{
    constexpr int Segments = 6;
    const Color top = site.Colors.Top;
    const Color32 lit = ToColor32(Lighten(top, 0.5f)), shade = ToColor32(Lerp(top, site.Colors.Ink, 0.3f));
    const float length = flight.End - flight.Start;
    const int count = length > 6 ? 3 : 2;
    for (int j = 0; j < count; ++j)
    {
        const auto n = static_cast<float>(j);
        // The divisor leaves nearly equal room at both ends. A flight of 6.8 m has three ridges,
        // and before the noise shifts them they lie 1.2, 3.2 and 5.2 m from its start.
        const float middle = flight.Start + length * (n + 0.6f) / (static_cast<float>(count) + 0.4f) +
                             (Noise(flight.Start, 3.1f * n) - 0.5f) * 0.4f;
        const float half = 0.35f + 0.2f * Noise(n, 0.3f * flight.Start);
        // A point of the ridge at a depth, so far along the course from its crest.
        const auto point = [&](float z, float along, float lift)
        {
            // The height is read at the bent x, not at the middle, so that the foot of the ridge
            // stays on the slope as it winds.
            const float x = middle + 0.25f * std::sin(0.9f * z + n) + along;
            return Vec3{x, site.Profile.HeightAt(x) + 0.01f + lift, z};
        };
        const auto depth = [&](int s) { return Lerp(-0.85f, 0.9f, static_cast<float>(s) / Segments) * site.HalfWidth; };
        for (int s = 0; s < Segments; ++s)
        {
            const float a = depth(s), b = depth(s + 1);
            // The crest height depends on depth and ridge alone, so the far end of one segment
            // equals the near end of the next and no gap opens.
            const float upA = 0.05f + 0.03f * Noise(a, n), upB = 0.05f + 0.03f * Noise(b, n);
            TrackMesh::Face(site.Ground, point(b, -half, 0), point(b, 0.2f * half, upB), point(a, 0.2f * half, upA),
                            point(a, -half, 0), lit);
            TrackMesh::Face(site.Ground, point(b, 0.2f * half, upB), point(b, half, 0), point(a, half, 0),
                            point(a, 0.2f * half, upA), shade);
        }
    }
}

void AddStones(const RouteSite& site, const Core::StairSpan& flight, bool isBasalt)
{
    const Color32 soil = site.Surface.Soil, deep = site.Surface.SoilDeep;
    const Color32 wall = ToColor32(site.Colors.Wall), wallTop = ToColor32(site.Colors.WallTop);
    const Color32 light =
        isBasalt ? Lighten(soil, 0.18f) : ToColor32(Lerp(site.Colors.WallTop, site.Colors.Top, 0.25f));
    const Color32 dark = isBasalt ? Darken(deep, 0.2f) : ToColor32(Darken(site.Colors.Wall, 0.3f));
    const float depth = isBasalt ? 0.32f : 0.22f, bevel = isBasalt ? 0.1f : 0.07f;

    const float rise = std::abs(flight.ToY - flight.FromY);
    const int nearest = RoundHalfEvenToInt(static_cast<double>(rise / CourseLayout::StepRise));
    // At least two rows, which also keeps the pitch from a division by zero on a level flight. A
    // rise of 2.5 steps rounds to 2, one of 3.5 to 4.
    const int count = nearest < 3 ? 2 : nearest;
    const float pitch = (flight.End - flight.Start) / static_cast<float>(count);
    for (int step = 0; step < count; ++step)
    {
        const auto o = static_cast<float>(step);
        const int across = Hash(1.3f * flight.Start + 2.1f * o) > 0.5f ? 3 : 2;
        for (int j = 0; j < across; ++j)
        {
            const auto n = static_cast<float>(j);
            const float chance = Hash(0.7f * flight.Start + 3.7f * o + 5.1f * n);
            const float x = flight.Start + pitch * (o + 0.5f + (chance - 0.5f) * 0.2f);
            const float half = pitch * (0.62f + 0.22f * Hash(flight.End + 1.9f * o + 4.3f * n)) / 2;
            const float top = site.Profile.HeightAt(x) + 0.04f + 0.04f * chance;
            // Two stones across take -0.92 to 0 and 0 to 0.92 of the half width. The 0.12 taken
            // off each side below leaves 0.24 between neighbours.
            const auto edge = [&](float part)
            { return site.HalfWidth * (1.84f * (n + part) / static_cast<float>(across) - 0.92f); };
            const float worn = Hash(6.1f * o + n);
            const Color32 face =
                isBasalt ? Mix(soil, deep, 0.1f + 0.4f * worn) : Mix(wallTop, wall, 0.25f + 0.45f * worn);
            const bool isMossy = isBasalt && Hash(flight.Start + 2.7f * o + 9.1f * n) < 0.3f;
            // The slab is level while the ground slopes, so its height is taken at its middle and
            // its depth reaches below the ground there.
            TrackMesh::ChamferSlab(site.Ground, {x - half, x + half}, {top - depth, top},
                                   {edge(0) + 0.12f, edge(1) - 0.12f}, bevel,
                                   {face, isMossy ? site.Surface.GrassDark : light, dark});
        }
    }
}
}

// The order decides when a biome has several of these flags: snow wins over stone, and stone over
// basalt.
Kind KindOf(const BiomeProfile& look)
{
    return look.SnowSeat                             ? Kind::Snow
           : look.AlpsRoutes                         ? Kind::Stone
           : look.TrackR2 || look.BasaltStepsColumns ? Kind::Basalt
                                                     : Kind::None;
}

void Add(const RouteSite& site, const Core::StairSpan& flight, Kind kind)
{
    if (kind == Kind::Snow)
        AddRidges(site, flight);
    else if (kind != Kind::None)
        AddStones(site, flight, kind == Kind::Basalt);
}
}

/*
 * Paints three bands across the course and down its front edge into the site's ground mesh, so no
 * object is spawned here. The place comes from the look as a share of the course's length; zero or
 * less means no line.
 */
#include "Track/Routes/CircleLine.h"

#include <array>

#include "Core/Track/TrackProfile.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CoursePalette.h"
#include "Track/Routes/RouteLook.h"

namespace Tornik::Track
{
void AddCircleLine(const RouteSite& site)
{
    // The lift of 12 mm keeps the paint from flickering against the ground; the strip in front
    // ends 0.108 m below the ground.
    constexpr float Lift = 0.012f, Below = 0.12f;
    struct Band
    {
        Extent Along;
        Color32 Color;
    };
    // On snow one broad dark band would be a slot in the ground.
    constexpr std::array<Band, 3> Bands = {{{{-0.6f, -0.25f}, CoursePalette::LineBlue},
                                            {{-0.25f, 0.25f}, CoursePalette::LineWhite},
                                            {{0.25f, 0.6f}, CoursePalette::LineBlue}}};
    if (site.Look.Routes->TrackLineAt <= 0)
        return;
    // A share of 0.5 on 400 m puts the white band from 199.75 to 200.25 m.
    const float middle = site.Look.Routes->TrackLineAt * site.Profile.Length(), half = site.HalfWidth;
    const float front = CourseLayout::TunnelFrontZ(half) - 0.006f;
    for (const auto& [along, color] : Bands)
    {
        const float a = middle + along.From, b = middle + along.To;
        const float ya = site.Profile.HeightAt(a) + Lift, yb = site.Profile.HeightAt(b) + Lift;
        TrackMesh::Face(site.Ground, {a, ya, -half}, {a, ya, half}, {b, yb, half}, {b, yb, -half}, color);
        TrackMesh::Facing(site.Ground, {{a, ya, front}, {a, ya - Below, front}, {b, yb, front}, {b, yb - Below, front}},
                          color, color);
    }
}
}

/*
 * Lays water and ice on the viewer's side of the course, and sea around a landmark that stands in
 * it. Lakes and ice come from the look as stretches, are turned into sheets and handed to
 * FrontWater, which builds them. The sea around a landmark is swept here into one mesh, sized by
 * the landmark's bounds, so the landmark must already stand in its final place.
 */
#include "Track/Scenery/Water/WaterScenery.h"

#include "Engine/Math/Noise.h"
#include "Track/Course/CourseLook.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Scenery/GroundLook.h"
#include "Track/Scenery/Water/FrontWater.h"
#include "Track/Scenery/Water/WaterLook.h"

namespace Tornik::Track::WaterScenery
{
using namespace WaterShapes;

void BuildFrontLakes(Scenery& s)
{
    if (s.Look.Waters->FrontLake && s.Track)
        for (FrontWater::Sheet& lake : FrontWater::LakesOf(s))
            FrontWater(s, std::move(lake)).Build();
}

void BuildFrontIce(Scenery& s)
{
    // Metres that the ice runs on past the course's end when the look lets it reach that end.
    constexpr float Beyond = 50;
    constexpr float Drop = 0.45f;
    const BiomeProfile& look = s.Look;
    // Equal ends, as in the look's defaults of 0 and 0, mean that there is no such ice.
    if (look.Waters->FrontIce2To <= look.Waters->FrontIce2From || !s.Track)
        return;
    // The look gives parts of the course, the sheet wants metres. On a course of 800, a To of 0.9
    // ends at 720, while 1 ends at 850.
    const float end =
        look.Waters->FrontIce2To >= 0.999f ? s.LevelLength + Beyond : look.Waters->FrontIce2To * s.LevelLength;
    FrontWater ice(s, {.Along = {look.Waters->FrontIce2From * s.LevelLength, end},
                       .Drop = Drop,
                       .IsIce = true,
                       .Material = FrontWater::IceOf(look),
                       .Near = ToColor32(look.Course->IceAlt),
                       .Far = ToColor32(look.Course->Ice),
                       .Shallow = ToColor32(look.Ground->Apron)});
    ice.Build();
    if (look.Waters->IceRink)
        ice.BuildRink(s.LevelLength - 6);
}

void WaterAround(Scenery& s, Object& landmark)
{
    const Bounds b = Scenery::WorldBounds(landmark);
    const Color32 near = ToColor32(s.Look.Waters->BackdropA), far = ToColor32(s.Look.Waters->BackdropB),
                  foam = ToColor32(s.Look.Waters->BackdropC);
    MeshData water;
    if (s.Look.Waters->SeaPatchFollowsBeach)
        Sweep(water, {b.Min.X - 6, b.Max.X + 6}, 3, {near, foam},
              [&](float x, std::size_t row)
              {
                  // The outer edge wavers with x alone, so neighbouring quads meet in the same
                  // points. The foam row lies 0.4 inside the landmark's bounds, which leaves no
                  // gap at its foot.
                  const float ragged = 1.1f + 1.4f * Noise(0.21f * x, 4.4f);
                  return Vec3{x, SeaLevel(s, x) + 0.05f, b.Min.Z + (row == 0 ? -0.8f - ragged : 0.4f)};
              });
    else
    {
        const auto patch = [&](Extent x, float lift, float z0, float z1, Color32 from, Color32 to)
        {
            // A step as long as the patch makes it a single quad, flat at the sea's height below
            // the landmark's centre.
            Sweep(water, x, x.To - x.From, {from, to},
                  [&](float at, std::size_t row) {
                      return Vec3{at, SeaLevel(s, b.Center().X) + lift, row == 0 ? z0 : z1};
                  });
        };
        // The water begins at least 12 in front of the landmark, even where the sea itself begins
        // farther back: with the sea from 40 and the landmark at 45, it begins at 33.
        const float shore = std::min(SeaNearZ(s), landmark.Position().Z - 12);
        const Extent around{b.Min.X - 40, b.Max.X + 40};
        // The three patches overlap, so they lie 0.02, 0.04 and 0.05 above the sea; at equal
        // heights they would flicker through each other.
        patch(around, 0.02f, shore, b.Max.Z + 60, near, far);
        patch(around, 0.04f, shore, shore + 1.6f, foam, near);
        patch({b.Min.X - 1.5f, b.Max.X + 1.5f}, 0.05f, b.Min.Z - 1.5f, b.Min.Z - 0.3f, foam, near);
    }
    s.MakeMeshObject("SeaAround_" + landmark.Name, std::move(water), s.Look.Materials->WaterMaterial);
}
}

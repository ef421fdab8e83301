#include "Engine/Math/Noise.h"
#include "Track/Scenery/GroundLook.h"
#include "Track/Scenery/Water/WaterLook.h"
#include "Track/Scenery/Water/WaterScenery.h"
#include "Track/Scenery/Water/WaterShapes.h"

namespace Tornik::Track
{
using namespace WaterShapes;

// A wall of ice behind the hills, with snow on its rim and clefts that lean.
void WaterScenery::BuildGlacier(Scenery& s)
{
    constexpr float Z = 58;
    constexpr float Step = 6;
    constexpr float Face = 6;   // of clear ice below the rim
    constexpr float Foot = -25; // below the course at large
    const Extent along{s.From - 100, s.To + 100};
    const Color32 light = ToColor32(s.Look.Waters->BackdropA), dark = ToColor32(s.Look.Waters->BackdropB),
                  cleft = ToColor32(s.Look.Waters->BackdropC), snow = ToColor32(s.Look.Ground->PeakSnow);
    const Color32 ice = Mix(light, dark, 0.8f);
    const auto top = [&s](float x)
    {
        const float crest =
            s.WideHeight(x) + 11 + 11 * (Noise(0.021f * x + 5.5f, 2.1f) - 0.5f) + 2 * (Noise(0.11f * x, 7.7f) - 0.5f);
        return s.MarkDipY(x, Z, crest);
    };
    MeshData wall;
    // Broken into pillars that turn this way and that: each takes the light differently.
    for (float x = along.From; x < along.To; x += Step)
    {
        const float next = std::min(x + Step, along.To), wild = Noise(0.37f * x, 3.9f);
        const Color32 high = Mix(light, ice, 0.3f + 0.9f * wild), low = Mix(ice, dark, 0.4f + wild);
        const Vec3 normal = Normalized(Vec3{wild < 0.5f ? -0.7f : 0.5f, 0.25f, -1});
        const auto at = [&](float of, float below) { return Vec3{of, top(of) - below, Z}; };
        const auto foot = [&](float of) { return Vec3{of, s.WideHeight(of) + Foot, Z}; };
        AddQuad(wall, {at(x, 0), at(next, 0), at(next, Face), at(x, Face)}, {high, high, low, low}, normal);
        AddQuad(wall, {at(x, Face), at(next, Face), foot(next), foot(x)}, {low, low, dark, dark}, normal);
    }
    Sweep(wall, along, Step, {snow, light},
          [&](float x, std::size_t row) {
              return Vec3{x, top(x) + (row == 0 ? 0.9f : -0.4f), Z - 0.05f};
          });
    for (float x = along.From + 4 + 6 * s.Next01(); x < along.To; x += 8 + 6 * s.Next01())
    {
        const float y = top(x), width = 0.6f + 1.2f * s.Next01(), depth = 4 + 6 * s.Next01(),
                    lean = (s.Next01() - 0.5f) * 2.2f, z = Z - 0.1f;
        AddQuad(
            wall,
            {{x, y - 0.6f, z}, {x + width, y - 0.6f, z}, {x + width + lean, y - depth, z}, {x + lean, y - depth, z}},
            {cleft, cleft, dark, dark});
    }
    s.MakeMeshObject("Glacier", std::move(wall));
}
}

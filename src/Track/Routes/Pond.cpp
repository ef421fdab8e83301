#include "Track/Routes/Pond.h"

#include <array>

#include "Core/Track/TrackProfile.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CoursePalette.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Routes/LedgeShelf.h"

namespace Tornik::Track
{
using namespace CoursePalette;

bool IsPondAt(const RouteSite& site, float x)
{
    return std::ranges::any_of(
        site.Profile.Ledges(),
        [&](const Core::LedgeSpan& deck)
        {
            return deck.Contains(x) && (deck.Kind == Core::DeckKind::Footbridge ||
                                        (deck.Kind == Core::DeckKind::CaveLedge && site.Look.Materials->FallMaterial));
        });
}

MeshLists PaintPond(const RouteSite& site, Extent along, int index)
{
    constexpr float Lift = 0.07f; // over the ground
    const float half = site.HalfWidth, from = along.From - 0.5f, until = along.To + 0.5f;
    const Color32 edge = ToColor32(Lerp(site.Colors.Water, site.Colors.WaterFoam, 0.55f));
    const Color32 middle = ToColor32(Darken(site.Colors.Water, 0.25f));
    const int count = std::max(2, CeilToInt(2 * (until - from)));
    MeshLists water, stones;
    for (int j = 0; j <= count; ++j)
    {
        const float part = static_cast<float>(j) / static_cast<float>(count), x = Lerp(from, until, part);
        const float y = site.Profile.HeightAt(x) + Lift;
        const float wide = std::sqrt(Clamp01(1.6f * std::sin(Pi * part))); // it narrows towards both ends
        const float near = wide * (0.3f * Hash(j + 31 * index, 50) - 0.92f * half - 0.2f) + 0.2f;
        const float far = wide * (0.9f * half - 0.35f * Hash(j + 17 * index, 51) - 0.3f) + 0.3f;
        water.Add({x, y, near}, edge);
        water.Add({x, y, (near + far) / 2}, middle);
        water.Add({x, y, far}, edge);
        if (wide <= 0.2f || Hash(j + 7 * index, 52) >= 0.55f)
            continue;
        const float radius = 0.16f * Hash(j, 53) + 0.12f;
        TrackMesh::Dome(stones, {x + 0.3f * Hash(j, 54), y - 0.06f, near - 0.05f}, radius, 0.6f * radius,
                        Hash(j, 55) < 0.4f ? Moss : Gravel, WetBasalt);
        if (Hash(j, 56) < 0.5f)
            TrackMesh::Dome(stones, {x, y - 0.06f, far + 0.08f}, 1.2f * radius, 0.7f * radius,
                            Hash(j, 57) < 0.5f ? MossDeep : GravelDark, WetBasalt);
    }
    TrackMesh::JoinGrid(water, 0, static_cast<std::uint32_t>(count + 1), 3);
    if (!stones.IsEmpty())
        site.Spawn("Route_PondRim_" + std::to_string(index), stones, site.StairFace);
    return water;
}
}

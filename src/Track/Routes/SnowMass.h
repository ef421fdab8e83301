#pragma once

#include "Track/Routes/RouteSite.h"
#include "Track/Routes/SnowRelief.h"

namespace Tornik::Track
{
// A body of snow or ice that bears a deck: it rises behind all lanes, and its cornice hangs over them.
struct SnowMass
{
    static constexpr float PlainBodyZ = 2.3f;

    SnowStyle Style;
    float Slab; // thickness of the cornice, metres
    float BodyZ = PlainBodyZ;
    Extent Arch{1, 0}; // a passage through the body; the other way round there is none

    [[nodiscard]] SnowRelief FaceOf(int index) const { return {Style, BodyZ, 2.3f * static_cast<float>(index) + 0.7f}; }
    void Build(const RouteSite& site, int index, const Core::LedgeSpan& deck) const;
};
}

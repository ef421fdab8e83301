#include "Track/CaveCurtain.h"

#include "Core/Track/TrackProfile.h"

namespace Tornik::Track::CaveCurtain
{
int OrdinalOf(const Core::TrackProfile& profile, int ledge)
{
    const auto& ledges = profile.Ledges();
    return static_cast<int>(std::count_if(ledges.begin(), ledges.begin() + ledge,
                                          [](const Core::LedgeSpan& l)
                                          { return l.Kind == Core::DeckKind::CaveLedge; }));
}

// Behind the cave's first pool.
TrackMesh::Extent Along(const Core::TrackProfile& profile, const Core::LedgeSpan& cave, int ordinal)
{
    const auto pool =
        std::ranges::find_if(profile.Waves(), [&](const Core::WaveSpan& w)
                             { return w.Permanent() && !w.Lava && w.Start >= cave.Start && w.End <= cave.End; });
    const float middle = (pool == profile.Waves().end() ? cave.Start + 10 : pool->End) + 2.8f;
    const float half = ordinal < NarrowFrom ? 1.6f : 1.0f;
    return {middle - half, middle + half};
}
}

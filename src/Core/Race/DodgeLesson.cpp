#include "Core/Race/DodgeLesson.h"

#include <algorithm>
#include <cmath>

#include "Core/Track/TrackProfile.h"

namespace Tornik::Core
{
bool DodgeLesson::Calm(const TrackProfile& track, float x)
{
    const float end = x + Clear;
    for (float at = x; at <= end; at += 2.5f)
    {
        if (!track.HasGround(at) || std::abs(track.SlopeAt(at)) > MaxSlope)
            return false;
    }
    const auto overlaps = [&](const auto& span) { return x <= span.End && end >= span.Start; };
    return std::none_of(track.Obstacles().begin(), track.Obstacles().end(), overlaps) &&
           std::none_of(track.Ledges().begin(), track.Ledges().end(), overlaps) &&
           std::none_of(track.Hazards().begin(), track.Hazards().end(),
                        [&](const HazardSpan& hazard)
                        { return x <= hazard.X + hazard.Radius && end >= hazard.X - hazard.Radius; }) &&
           std::none_of(track.BouncePads().begin(), track.BouncePads().end(),
                        [&](float pad) { return x <= pad && pad <= end; });
}

float DodgeLesson::CalmX(const TrackProfile& track)
{
    for (float x = track.Length() * SearchFrom; x <= track.Length() * SearchTo; x += Step)
    {
        if (Calm(track, x))
            return x;
    }
    return track.Length() * 0.4f;
}
}

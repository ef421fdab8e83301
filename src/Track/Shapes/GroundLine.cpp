/*
 * Samples the course's height once per metre, so that later lookups blend two stored heights
 * without asking the profile.
 */
#include "Track/Shapes/GroundLine.h"

#include <algorithm>

#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Vectors.h"

namespace Tornik::Track
{
GroundLine::GroundLine(const Core::TrackProfile& profile, float start, float end) : _start(start)
{
    // Goes on past the end, so that a last part of a metre has a sample on both sides.
    for (float x = start; x <= end + 1; x += 1)
        _heights.push_back(profile.HeightAt(x));
}

float GroundLine::At(float x) const
{
    const float along = std::clamp(x - _start, 0.0f, static_cast<float>(_heights.size() - 1));
    const auto cell = static_cast<std::size_t>(along);
    const float next = _heights[std::min(cell + 1, _heights.size() - 1)];
    return Lerp(_heights[cell], next, along - static_cast<float>(cell));
}
}

#pragma once

#include <vector>

namespace Tornik::Core
{
class TrackProfile;
}

namespace Tornik::Track
{
// The ground under a stretch, for what moves along it during a race: views don't keep the profile they were built from.
class GroundLine
{
public:
    GroundLine(const Core::TrackProfile& profile, float start, float end);

    [[nodiscard]] float At(float x) const; // beyond an end as high as there

private:
    float _start;
    std::vector<float> _heights; // every metre
};
}

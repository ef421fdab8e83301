#include "UI/Film/BeatWarp.h"

#include <algorithm>
#include <cmath>

namespace Tornik::UI
{
namespace
{
// Straight from point to point; beyond the last one as the film was written.
float Along(const std::vector<float>& from, const std::vector<float>& to, float at)
{
    const auto after = std::ranges::upper_bound(from, at);
    if (after == from.end())
        return to.back() + at - from.back();
    const auto i = static_cast<std::size_t>(std::max<std::ptrdiff_t>(after - from.begin(), 1));
    return to[i - 1] + (to[i] - to[i - 1]) * (at - from[i - 1]) / (from[i] - from[i - 1]);
}
}

BeatWarp::BeatWarp(const IntroPlan& plan, float firstBeat, float beat)
{
    const float grid = beat / 2; // what lies between two beats is felt as well
    for (const IntroShot& shot : plan.Shots)
    {
        const float nearest = grid > 0 ? firstBeat + std::round((shot.End - firstBeat) / grid) * grid : shot.End;
        _written.push_back(shot.End);
        _played.push_back(std::max(nearest, _played.back() + 0.1f));
    }
}

float BeatWarp::ToScript(float seconds) const
{
    return Along(_played, _written, seconds);
}

float BeatWarp::FromScript(float time) const
{
    return Along(_written, _played, time);
}
}

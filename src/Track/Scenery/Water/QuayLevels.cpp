#include "Track/Scenery/Water/QuayLevels.h"

#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Vectors.h"
#include "Track/Routes/Quays.h"

namespace Tornik::Track
{
namespace
{
constexpr float Step = 0.5f;     // metres between two samples
constexpr float SameQuay = 0.5f; // between their heights

struct Quay // a stretch of level ground, by its samples
{
    std::size_t From, To;
    float Low;
};

std::vector<Quay> FindQuays(const std::vector<float>& ground)
{
    constexpr std::size_t Beside = 4; // samples
    constexpr float Level = 0.25f;    // between those
    constexpr float MostDrift = 1.5f;
    std::vector<Quay> quays;
    bool isOn = false;
    for (std::size_t i = 0; i < ground.size(); ++i)
    {
        const float before = ground[i < Beside ? 0 : i - Beside],
                    behind = ground[std::min(i + Beside, ground.size() - 1)];
        const bool isLevel = std::abs(behind - before) < Level;
        if (isLevel && (!isOn || std::abs(ground[i] - ground[quays.back().From]) > MostDrift))
            quays.push_back({i, i, ground[i]});
        else if (isLevel)
            quays.back() = {quays.back().From, i, std::min(quays.back().Low, ground[i])};
        isOn = isLevel;
    }
    return quays;
}

// The top of a hump is no quay, and two that differ by a step are one.
std::vector<Quay> Join(const std::vector<Quay>& quays)
{
    constexpr std::size_t Shortest = 16; // samples
    std::vector<Quay> joined;
    for (std::size_t i = 0; i < quays.size(); ++i)
    {
        const bool isHump = i > 0 && i + 1 < quays.size() && quays[i].To - quays[i].From < Shortest &&
                            quays[i].Low > std::max(quays[i - 1].Low, quays[i + 1].Low) + SameQuay;
        if (isHump)
            continue;
        if (!joined.empty() && std::abs(joined.back().Low - quays[i].Low) < SameQuay)
            joined.back() = {joined.back().From, quays[i].To, std::min(joined.back().Low, quays[i].Low)};
        else
            joined.push_back(quays[i]);
    }
    return joined;
}

// The edge between their waters, moved along the higher one, but no further than to its middle.
float EndOfLower(float edge, const Quay& here, const Quay& next)
{
    constexpr float LeastStep = 1.5f; // metres; a lower one shows little of a wall
    const auto middle = [](const Quay& quay) { return static_cast<float>(quay.From + quay.To) / 2 * Step; };
    if (std::abs(next.Low - here.Low) < LeastStep)
        return edge;
    return next.Low > here.Low ? std::max(edge, std::min(edge + QuayLevels::RunsOn, middle(next)))
                               : std::min(edge, std::max(edge - QuayLevels::RunsOn, middle(here)));
}
}

QuayLevels::QuayLevels(const Core::TrackProfile& track, float drop)
{
    constexpr float Clear = 0.3f; // that the ground lies over the higher water where it begins
    constexpr float Endless = std::numeric_limits<float>::max();
    std::vector<float> ground;
    for (float x = 0; x <= track.Length(); x += Step)
        ground.push_back(Quays::LowerQuay(track, x));
    const std::vector<Quay> quays = Join(FindQuays(ground));
    float from = -Endless;
    for (std::size_t i = 0; i + 1 < quays.size(); ++i)
    {
        const Quay &here = quays[i], &next = quays[i + 1];
        const float edge = std::max(here.Low, next.Low) - drop + Clear;
        const bool climbs = next.Low > here.Low;
        std::size_t at = here.To;
        while (at < next.From && (ground[at] < edge) == climbs)
            ++at;
        const float x = EndOfLower(static_cast<float>(at) * Step, here, next);
        _reaches.push_back({{from, x}, here.Low});
        from = x;
    }
    _reaches.push_back({{from, Endless}, quays.empty() ? ground.front() : quays.back().Low});
}

std::size_t QuayLevels::At(float x) const
{
    const auto after = std::ranges::upper_bound(_reaches, x, {}, [](const Reach& reach) { return reach.Along.From; });
    return static_cast<std::size_t>(after - _reaches.begin()) - 1;
}
}

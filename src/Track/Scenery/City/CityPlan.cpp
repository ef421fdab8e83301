/*
 * Answers questions about what the city's steps have noted along the course: remembered buildings,
 * house fronts, gaps, quays and terraces. The lists are searched anew on each call and nothing is
 * changed, so an answer covers just what has been noted by then.
 */
#include "Track/Scenery/City/CityPlan.h"

#include <algorithm>
#include <cmath>

namespace Tornik::Track
{
bool CityPlan::InHeroFront(float a, float b) const
{
    // Spans that merely touch don't overlap.
    return std::ranges::any_of(HeroFronts, [&](const Extent& s) { return b > s.From && a < s.To; });
}

bool CityPlan::FrontNear(float x, float reach) const
{
    return std::ranges::any_of(FrontSpans, [&](const Extent& s) { return x - reach < s.To && x + reach > s.From; });
}

std::optional<float> CityPlan::GapNear(float x, float reach) const
{
    constexpr float Narrow = 2.5f;
    std::optional<float> best;
    for (const Extent& gap : StreetGaps)
    {
        const float middle = gap.Middle();
        // Once a gap is found its distance replaces reach as the limit, so the nearest one wins
        // and of two equally near the first.
        if (gap.To - gap.From > Narrow && std::abs(middle - x) < (best ? std::abs(*best - x) : reach))
            best = middle;
    }
    return best;
}

bool CityPlan::InQuaySpan(float x) const
{
    return std::ranges::any_of(QuaySpans, [x](const Quay& q) { return x >= q.From && x <= q.To; });
}

bool CityPlan::NearQuayCorner(float x, float reach) const
{
    return std::abs(x - QuayOpenX) < reach ||
           std::ranges::any_of(QuaySpans, [&](const Quay& q)
                               { return std::abs(x - q.From) < reach || std::abs(x - q.To) < reach; });
}

const CityPlan::Quay* CityPlan::QuayAt(float x) const
{
    // Lets a position that rounding has pushed just past an end still find its quay.
    constexpr float Slack = 0.01f;
    const auto found =
        std::ranges::find_if(QuaySpans, [x](const Quay& q) { return x >= q.From - Slack && x <= q.To + Slack; });
    return found == QuaySpans.end() ? nullptr : &*found;
}

float CityPlan::QuayWaterAt(float x) const
{
    const Quay* const quay = QuayAt(x);
    return quay ? quay->WaterY : QuayWaterY;
}

float CityPlan::QuayEdgeAt(float x) const
{
    const Quay* const quay = QuayAt(x);
    return quay ? quay->EdgeZ : Quay{}.EdgeZ;
}

float CityPlan::TerraceLevel(float x) const
{
    // A level ends before its To: with levels up to 10 and 20, x = 10 is on the second. Beyond the
    // last one its height goes on. An empty list would leave back() without an element.
    const auto next = std::ranges::upper_bound(Terraces, x, {}, &Level::To);
    return (next == Terraces.end() ? Terraces.back() : *next).Y;
}
}

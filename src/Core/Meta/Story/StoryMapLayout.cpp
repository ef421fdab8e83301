/*
 * Works out where a world's road runs on the map and how high it lies at a given x. Points lays
 * out the road from left to right: the left edge, the levels with a crest or dip between
 * neighbours, the gate and the right edge. The heights come from one shared profile, which each
 * world stretches and tops with its own final. Controls turns neighbouring points into curve
 * handles, and RidgeAt follows the same curves to find a height.
 */
#include "Core/Meta/Story/StoryMapLayout.h"

#include <algorithm>

#include "Core/Levels/LevelRef.h"

namespace Tornik::Core::Meta::StoryMapLayout
{
namespace
{
// Slots 20 and 21 in Points and the test for level 9 in BetweenY are written for ten levels and
// must change along with this.
constexpr std::int32_t Levels = LevelRef::LevelsPerWorld;
constexpr std::array<float, Levels - 1> Base = {700, 648, 676, 620, 652, 596, 628, 572, 598}; // y of levels 1 to 9

// How one world stands on the shared profile.
struct Relief
{
    float Amp;    // stretches the heights about the middle line
    float Summit; // y of the final
};
constexpr std::array<Relief, 5> Worlds = {{{1.0f, 500}, {1.0f, 500}, {0.6f, 520}, {1.2f, 490}, {0.8f, 510}}};

const Relief& ReliefOf(std::int32_t world)
{
    // The clamp lets every height function take any world number: -1 reads as world 0, and 7 as
    // world 4.
    return Worlds[static_cast<std::size_t>(Clamp(world))];
}

// The road rises to a crest behind levels 1, 3, 5 and 7 and dips behind the others.
float BetweenY(std::int32_t world, std::int32_t level)
{
    const float amp = ReliefOf(world).Amp;
    const float before = NodeY(world, level);
    const float after = NodeY(world, level + 1);
    // Level 9 is odd yet gets a dip: in world 0 the road goes from 598 down to 616 and then up to
    // the final at 500.
    const bool crest = level % 2 == 1 && level != 9;
    return crest ? std::min(before, after) - 36 * amp : std::max(before, after) + 18 * amp;
}

// A sixth of the way between two points, laid off from a third.
Point Handle(const Point& origin, const Point& from, const Point& to)
{
    return {origin.X + (to.X - from.X) / 6, origin.Y + (to.Y - from.Y) / 6};
}
}

float NodeX(std::int32_t level)
{
    return static_cast<float>(level - 1) * NodeGap + NodeStart;
}

std::int32_t Clamp(std::int32_t world)
{
    return std::clamp(world, 0, static_cast<std::int32_t>(Worlds.size()) - 1);
}

float NodeY(std::int32_t world, std::int32_t level)
{
    const Relief& relief = ReliefOf(world);
    if (level >= Levels)
        return relief.Summit;
    // Level 1 of world 2 lies at (700 - 620) * 0.6 + 620 = 668. Levels below 1 count as 1.
    return (Base[static_cast<std::size_t>(std::max(level, 1) - 1)] - Mid) * relief.Amp + Mid;
}

float SizeOf(std::int32_t level, bool current)
{
    if (level >= Levels)
        return FinalSize;
    return current ? CurrentSize : NodeSize;
}

Road Points(std::int32_t world)
{
    Road road;
    road.front() = {0, Mid + 110 * ReliefOf(world).Amp};
    for (std::int32_t level = 1; level <= Levels; ++level)
    {
        // Levels take the odd slots from 1 to 19, the points between them the even ones from 2 to
        // 18.
        const auto node = static_cast<std::size_t>(2 * level - 1);
        road[node] = {NodeX(level), NodeY(world, level)};
        if (level < Levels)
            road[node + 1] = {(NodeX(level) + NodeX(level + 1)) / 2, BetweenY(world, level)};
    }
    road[20] = {GateX, 548};
    road[21] = {Width, Mid};
    return road;
}

ControlPair Controls(std::span<const Point> points, std::int32_t i)
{
    const auto at = [&](std::int32_t index)
    { return points[static_cast<std::size_t>(std::clamp(index, 0, static_cast<std::int32_t>(points.size()) - 1))]; };
    // Past either end the end point stands in for its missing neighbour. Inside the road, the
    // handles on both sides of a point lie on one line, so the curve has no kink there.
    return {Handle(at(i), at(i - 1), at(i + 1)), Handle(at(i + 1), at(i + 2), at(i))};
}

float RidgeAt(std::span<const Point> points, float x)
{
    if (x <= points.front().X)
        return points.front().Y;
    if (x >= points.back().X)
        return points.back().Y;

    std::int32_t segment = 0;
    // The points must be sorted by X. The search ends in time because x is less than the last X
    // here.
    while (points[static_cast<std::size_t>(segment + 1)].X < x)
        ++segment;
    const Point& from = points[static_cast<std::size_t>(segment)];
    const Point& to = points[static_cast<std::size_t>(segment + 1)];
    const auto [first, second] = Controls(points, segment);

    float low = 0;
    float high = 1;
    for (int i = 0; i < 24; ++i)
    {
        // Bisection for the t at which the curve reaches x, which works only while X rises along
        // the segment.
        const float middle = (low + high) / 2;
        (Bez(from.X, first.X, second.X, to.X, middle) < x ? low : high) = middle;
    }
    return Bez(from.Y, first.Y, second.Y, to.Y, (low + high) / 2);
}

float Bez(float a, float b, float c, float d, float t)
{
    const float s = 1 - t;
    return s * s * s * a + 3 * s * s * t * b + 3 * s * t * t * c + t * t * t * d;
}
}

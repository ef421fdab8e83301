#include "Services/Input/SpatialNav.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace Tornik::Services::SpatialNav
{
namespace
{
// A rectangle as one sees it who looks in a direction: from the near to the far edge, and across.
struct Ahead
{
    float Near;
    float Far;
    float Left;
    float Right;

    [[nodiscard]] float Middle() const { return (Left + Right) / 2; }
};

Ahead Seen(const Rect& r, NavDir direction)
{
    switch (direction)
    {
    case NavDir::Up:
        return {-r.Bottom(), -r.Y, r.X, r.Right()};
    case NavDir::Left:
        return {-r.Right(), -r.X, r.Y, r.Bottom()};
    case NavDir::Right:
        return {r.X, r.Right(), r.Y, r.Bottom()};
    default:
        return {r.Y, r.Bottom(), r.X, r.Right()};
    }
}

// False for what isn't a number as well.
bool IsCandidate(const Ahead& source, const Ahead& other)
{
    return source.Far < other.Far && (source.Far <= other.Near || source.Near < other.Near);
}
bool IsStraight(const Ahead& source, const Ahead& other)
{
    return source.Left < other.Right && other.Left < source.Right;
}
float Gap(const Ahead& source, const Ahead& other)
{
    return std::max(other.Near - source.Far, 0.0f);
}

// Whether lying straight ahead decides for `a`. Up and down, something aside may still win when it ends before `a`
// begins.
bool WinsStraight(const Ahead& source, const Ahead& a, const Ahead& b, bool isSideways)
{
    if (IsStraight(source, b) || !IsStraight(source, a))
        return false;
    return isSideways || b.Near < source.Far || Gap(source, a) < std::max(b.Far - source.Far, 1.0f);
}

float Distance(const Ahead& source, const Ahead& other)
{
    const float gap = Gap(source, other), aside = source.Middle() - other.Middle();
    return 13 * gap * gap + aside * aside;
}
}

int Find(const Rect& source, NavDir direction, std::span<const Rect> candidates, int skip)
{
    if (direction == NavDir::None)
        return -1;
    const bool isSideways = direction == NavDir::Left || direction == NavDir::Right;
    const Ahead from = Seen(source, direction);
    int best = -1;
    Ahead bestSeen{};
    for (int i = 0; i < static_cast<int>(candidates.size()); ++i)
    {
        const Ahead seen = Seen(candidates[static_cast<std::size_t>(i)], direction);
        if (i == skip || !IsCandidate(from, seen))
            continue;
        const bool isBetter =
            best < 0 || WinsStraight(from, seen, bestSeen, isSideways) ||
            (!WinsStraight(from, bestSeen, seen, isSideways) && Distance(from, seen) < Distance(from, bestSeen));
        if (isBetter)
        {
            best = i;
            bestSeen = seen;
        }
    }
    return best;
}
}

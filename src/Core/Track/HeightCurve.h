#pragma once

#include <cstddef>
#include <span>
#include <vector>

#include "Core/Track/RouteBuild.h"

namespace Tornik::Core
{
// A smooth line through the key points of the ground that never overshoots them (a monotone cubic Hermite spline): what
// is drawn level stays level, and a hill is no higher than its top.
class HeightCurve
{
public:
    struct Point
    {
        float Y;
        float Slope;
    };

    // Raises an ArgumentError unless there are two keys at least, each further along than the one before.
    explicit HeightCurve(std::span<const RouteBuild::Key> keys);

    // Must be asked from left to right. Past the last key the last piece goes on.
    [[nodiscard]] Point Next(float x);

private:
    [[nodiscard]] static std::vector<float> MonotoneTangents(std::span<const RouteBuild::Key> keys);
    [[nodiscard]] static Point Hermite(const RouteBuild::Key& from, float fromTangent, const RouteBuild::Key& to,
                                       float toTangent, float x);

    std::span<const RouteBuild::Key> _keys;
    std::vector<float> _tangents;
    std::size_t _piece = 0;
};
}

#pragma once

#include <array>
#include <cmath>

#include "Engine/Math/Transforms.h"

namespace Tornik
{
// What a projection shows, to leave out the rest.
class Frustum
{
public:
    // `origin`: the point from which the matrix counts places.
    Frustum(const Matrix& projection, Vec3 origin) : _origin(origin)
    {
        const auto& m = projection.M;
        const Vec4 rows[] = {{m[0], m[4], m[8], m[12]}, {m[1], m[5], m[9], m[13]}, {m[2], m[6], m[10], m[14]}};
        const Vec4 w{m[3], m[7], m[11], m[15]};
        for (std::size_t i = 0; i < 3; ++i)
        {
            _planes[2 * i] = w + rows[i];
            _planes[2 * i + 1] = w + rows[i] * -1.0f;
        }
    }

    [[nodiscard]] bool Shows(const Bounds& bounds) const
    {
        const Vec3 center = bounds.Center() - _origin;
        const Vec3 half = bounds.Size() * 0.5f;
        for (const Vec4& plane : _planes)
        {
            const float reach = std::abs(plane.X) * half.X + std::abs(plane.Y) * half.Y + std::abs(plane.Z) * half.Z;
            if (plane.X * center.X + plane.Y * center.Y + plane.Z * center.Z + plane.W < -reach)
                return false;
        }
        return true;
    }

private:
    std::array<Vec4, 6> _planes;
    Vec3 _origin;
};
}

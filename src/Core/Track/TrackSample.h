#pragma once

namespace Tornik::Core
{
// The ground at one point of the course.
struct TrackSample
{
    float Height = 0;
    float Slope = 0;   // dy/dx
    float GapEnd = -1; // where the gap ends that this lies in; -1 on ground

    [[nodiscard]] constexpr bool HasGround() const { return GapEnd < 0; }
};
}

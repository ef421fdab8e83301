#pragma once

#include <cstdint>

namespace Tornik::Core
{
class TrackProfile;

// A tutorial fires one missile at the player, where nothing else asks for attention.
struct DodgeLesson
{
    static constexpr float SearchFrom = 0.3f; // of the course
    static constexpr float SearchTo = 0.75f;
    static constexpr float Step = 5;
    static constexpr float Clear = 50; // metres of calm
    static constexpr float MaxSlope = 0.1f;

    std::int32_t Target = 0; // runner
    float AtX = 0;

    [[nodiscard]] static float CalmX(const TrackProfile& track); // 40 % of a course that is never calm
    [[nodiscard]] static bool Calm(const TrackProfile& track, float x);
};
}

#pragma once

#include <cstddef>
#include <vector>

#include "Engine/Math/Vectors.h"

namespace Tornik::Items
{
// Draws things of the race between its last two steps. What jumps far was put there anew and is drawn there at once.
class StepLerp
{
public:
    static constexpr float SnapMeters = 4;

    explicit StepLerp(std::size_t size) : _items(size) {}

    [[nodiscard]] static float Alpha(); // 0..1 of the way from the last step to the next

    void Capture(std::size_t item, bool isActive, float x, float y); // after the steps of a frame
    // `simulated` is where it is drawn before its first step.
    [[nodiscard]] Vec2 At(std::size_t item, float alpha, Vec2 simulated) const;

private:
    struct Item
    {
        Vec2 Previous;
        Vec2 Current;
        bool IsLive = false;
    };
    std::vector<Item> _items;
};
}

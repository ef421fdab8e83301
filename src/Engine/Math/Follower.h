/*
 * Smooths a value towards a target like a critically damped spring, with the speed carried over
 * from call to call.
 */
#pragma once

#include <algorithm>

namespace Tornik
{
// Draws a value after its target without overshooting, by its own speed.
struct Follower
{
    float Value = 0;
    float Speed = 0;

    void Follow(float target, float smoothSeconds, float dt)
    {
        const float omega = 2 / std::max(0.0001f, smoothSeconds);
        const float x = omega * dt;
        const float fade = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
        const float change = Value - target;
        const float step = (Speed + omega * change) * dt;
        const float from = Value;
        Speed = (Speed - omega * step) * fade;
        Value = target + (change + step) * fade;
        // Past the target as seen from the start: rising from 0 to 10 and landing on 10.2 gives 10
        // at rest.
        if ((target - from > 0) == (Value > target))
        {
            Value = target;
            Speed = 0;
        }
    }
    void Set(float value)
    {
        Value = value;
        Speed = 0;
    }
};
}

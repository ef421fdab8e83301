#pragma once

#include <functional>
#include <utility>

#include "Engine/Clock.h"

namespace Tornik::UI
{
// For a list whose rows and buttons go once they are pressed: the second of two quick taps isn't meant for what has
// come into their place.
class QuickTaps
{
public:
    static constexpr double Seconds = 0.35;

    void Begin() { _pressedAt = Clock::Frame().Real; } // the list has just come under the finger
    [[nodiscard]] std::function<void()> Once(std::function<void()> act)
    {
        return [this, act = std::move(act)]
        {
            if (Clock::Frame().Real - _pressedAt < Seconds)
                return;
            Begin();
            act();
        };
    }

private:
    double _pressedAt = -Seconds; // real time
};
}

#pragma once

#include <functional>
#include <utility>

#include "Engine/Clock.h"

namespace Tornik::UI
{
// The second of two quick taps isn't meant for what the first one has brought: the row that came into the place of the
// one pressed, or the question that a button asks before it does what it says.
class QuickTaps
{
public:
    static constexpr double Seconds = 0.35;

    void Begin() { _pressedAt = Clock::Frame().Real; } // the list has just come under the finger
    // The tap came at some time since the frame before, which may have been long ago.
    [[nodiscard]] bool IsSecond() const
    {
        const FrameTime& now = Clock::Frame();
        return now.Real - static_cast<double>(now.RealDelta) - _pressedAt < Seconds;
    }
    [[nodiscard]] std::function<void()> Once(std::function<void()> act)
    {
        return [this, act = std::move(act)]
        {
            if (IsSecond())
                return;
            Begin();
            act();
        };
    }

private:
    double _pressedAt = -Seconds; // real time
};
}

#pragma once

#include <utility>

#include "Services/Input/Pad.h"

namespace Tornik::Services
{
// Makes steps of a held direction: one at once, the next after a while, then one after the other.
class NavRepeat
{
public:
    static constexpr double FirstDelay = 0.38; // seconds
    static constexpr double Interval = 0.11;

    // The step that is due now, in real time; none is common.
    NavDir Tick(NavDir held, double now)
    {
        if (std::exchange(_held, held) != held)
        {
            _next = now + FirstDelay;
            return held;
        }
        if (held == NavDir::None || now < _next)
            return NavDir::None;
        _next = now + Interval;
        return held;
    }
    // Begins the wait anew, without a step.
    void Hold(NavDir held, double now)
    {
        _held = held;
        _next = now + FirstDelay;
    }

private:
    NavDir _held = NavDir::None;
    double _next = 0;
};
}

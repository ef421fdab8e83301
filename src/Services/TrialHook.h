#pragma once

#include <functional>

namespace Tornik::Services
{
// Where a screen that has begun lets a development build's trials take part: whoever wants to look over its shoulder
// puts a function here, once, and the screen asks with Taken. The released game has no trials, so nothing ever is.
template <typename Screen>
struct TrialHook
{
    static inline std::function<bool(Screen&)> Take; // true: the screen leaves everything to the trial

    [[nodiscard]] static bool Taken(Screen& screen) { return Take && Take(screen); }
    static void Join(Screen& screen) { static_cast<void>(Taken(screen)); } // it goes on, whatever they say
};
}

#pragma once

#include <cstdint>
#include <span>

#include "Engine/Input/InputEvent.h"

namespace Tornik
{
// Three clocks that never mix: game time slows and stops with the time scale, real time does neither, race ticks are
// counted by the race. Seconds since the start; doubles, so that a long session stays exact.
struct FrameTime
{
    std::int64_t Number = 0; // frames since the start
    double Game = 0;
    float GameDelta = 0;
    double Real = 0;
    float RealDelta = 0;
};

// What the main loop asks of a part of the engine that has work in every frame: input devices, the user interface,
// sound. The order within a frame is Input, finished tasks, UiEvents, fixed steps, Frame of all components, Schedules,
// LateFrame, drawing of the world, Draw, EndOfFrame.
class IFramePart
{
public:
    virtual ~IFramePart() = default;

    virtual void Input(std::span<const InputEvent>, const FrameTime&) {}
    virtual void UiEvents(const FrameTime&) {}
    virtual void Schedules(const FrameTime&) {}
    virtual void Draw(int /*width*/, int /*height*/) {} // pixels; over the finished world, into the bound target
    virtual void EndOfFrame() {}
};
}

#pragma once

#include "Engine/FrameParts.h"

// The clocks of the main loop. Game time slows and stops with the time scale, real time does neither. In an unattended
// run both advance by exact frames, so whatever waits or moves does the same every time.
namespace Tornik::Clock
{
constexpr float FixedStep = 1.0f / 60;

[[nodiscard]] const FrameTime& Frame(); // the same from the start of a frame to its end
[[nodiscard]] double RealNow();         // seconds since the start, read now, not at the start of the frame
[[nodiscard]] bool IsExact();           // frames are of 1/60 s, however long they take

[[nodiscard]] float TimeScale();
void SetTimeScale(float scale); // from the next frame on; 0 stops game time and the fixed steps

[[nodiscard]] double FixedTime();   // game time at which the last fixed step was due
[[nodiscard]] float StepFraction(); // 0..1 of the way from the last fixed step to the next: views blend by it
}

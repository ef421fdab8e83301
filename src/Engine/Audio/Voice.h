#pragma once

#include <atomic>
#include <cstdint>
#include <limits>
#include <memory>
#include <span>

#include "Engine/Audio/ClipSamples.h"

namespace Tornik
{
// One clip that sounds or waits to. The main thread makes it, hands it to the mixer and keeps it until the mixer is
// done with it; between them lie atomics alone.
struct Voice
{
    static constexpr std::int64_t AtOnce = -1;

    // Set before the mixer gets it.
    std::shared_ptr<const ClipSamples> Samples;
    double Step = 1;             // samples of the clip in one frame of the mix, at pitch 1
    std::int64_t Begin = AtOnce; // frame of the audio clock
    float Scale = 1;             // of the volume
    bool SoundsInPause = false;  // of the mixer

    // The main thread changes these.
    std::atomic<std::int64_t> End = std::numeric_limits<std::int64_t>::max();
    std::atomic<float> Volume = 1;
    std::atomic<float> Pitch = 1;
    std::atomic<bool> IsLooping = false;
    std::atomic<bool> IsPaused = false;
    std::atomic<bool> IsStopped = false;

    // The mixer tells.
    std::atomic<std::int64_t> Position = 0; // sample of the clip; where it starts, at first
    std::atomic<bool> IsDone = false;       // the mixer never looks at it again

    // The mixer's own.
    Voice* Next = nullptr;
    double At = 0;
    float Gain = 0; // of the last frame
    bool HasStarted = false;

    // Adds its part to the mix, which begins at a frame of the clock. False once there is nothing more to come.
    bool Mix(std::span<float> stereo, std::int64_t clock, bool isHeld);

private:
    [[nodiscard]] bool HasBegun(std::int64_t clock, std::int64_t end);
    [[nodiscard]] double CurrentStep() const;
    [[nodiscard]] bool AddFrame(float* stereo, double step);
    [[nodiscard]] float Sample(int channel) const;
    [[nodiscard]] float Value(std::int64_t sample, int channel) const;
};
}

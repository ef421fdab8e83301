#pragma once

#include <atomic>

#include "Engine/Audio/AudioMixer.h"

namespace Tornik::Services::Audio
{
// All sound of the game passes a limiter just before it is heard. The mix outlives every scene, and so does its bus:
// attached once, it stays.
class MasterBus
{
public:
    // From the next AttachTo on.
    static void Configure(float gainDb, float ceilingDb, float lookaheadMs, float releaseMs);
    // With a new limiter, which begins with as much silence as it looks ahead.
    static void AttachTo(AudioMixer& mixer);

    static inline std::atomic<bool> Bypass = false; // the sound passes as it is
};
}

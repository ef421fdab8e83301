#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "Services/Haptics/HapticWord.h"

namespace Tornik::Services
{
// The part of a vibrating device that knows its system. Effects are registered once, by slot, and then played by
// numbers alone.
class IHapticPlugin
{
public:
    static constexpr std::int32_t Registered = 1; // any other answer is a failure

    virtual ~IHapticPlugin() = default;

    // With the strengths at which effects will be played. Answers what HapticAndroidCaps::FromReport reads; may raise.
    virtual std::vector<std::int32_t> Init(std::span<const float> steps) = 0;
    virtual std::int32_t RegisterPulse(std::int32_t slot, std::int64_t ms) = 0;
    virtual std::int32_t RegisterWaveform(std::int32_t slot, std::span<const std::int64_t> timings, // ms
                                          std::span<const std::int32_t> amplitudes) = 0;            // 0..255
    virtual std::int32_t RegisterComposition(std::int32_t slot, std::span<const HapticPrimitive> primitives,
                                             std::span<const float> scales,
                                             std::span<const std::int32_t> delays) = 0; // ms before each
    // Ramps, each from where the one before it ends; the first from silence.
    virtual std::int32_t RegisterEnvelope(std::int32_t slot, std::span<const float> intensities,
                                          std::span<const float> sharpness, std::span<const std::int64_t> durations,
                                          float initialSharpness) = 0;
    virtual void Play(std::int32_t slot, std::int32_t step) = 0;
    virtual void Stop() = 0;

    enum Measure : std::uint8_t // of Diag; times are nanoseconds
    {
        InitTime,
        RegisterTime,
        RegisteredCues,
        FailedCues,
        Plays, // since DiagBeginRace
        LongestPlayCall,
        LongestVibration,
        Measures
    };
    virtual void DiagBeginRace() = 0;
    [[nodiscard]] virtual std::vector<std::int64_t> Diag() const = 0; // fewer than all: it measures nothing
};
}

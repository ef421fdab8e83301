#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

#include "Services/Haptics/HapticWord.h"

namespace Tornik::Services
{
// How richly a vibrator plays a cue, the poorest first.
enum class HapticAndroidRung : std::int32_t
{
    Off,
    Pulse,       // on and off
    Waveform,    // strengths, one after the other
    Composition, // of the device's own primitives
    Envelope     // strength and sharpness in ramps
};
inline constexpr std::int32_t HapticAndroidRungs = 5;
[[nodiscard]] std::string_view NameOf(HapticAndroidRung rung);
[[nodiscard]] std::string_view NameOf(HapticPrimitive primitive);

// What a device can do.
struct HapticAndroidCaps
{
    std::int32_t Api = 0; // level of its system
    bool HasVibrator = false;
    bool AmplitudeControl = false;
    bool Envelope = false;
    std::int32_t EnvelopeMinMs = 0;                                  // of a ramp
    std::int32_t EnvelopeMaxMs = 0;                                  // 0 or less: any length
    std::int32_t EnvelopeMaxSize = 0;                                // points; 0 or less: any number
    std::uint32_t PrimitiveMask = 0;                                 // one bit for each that it knows
    std::array<std::int32_t, HapticPrimitiveCount> PrimitiveMs = {}; // how long each takes

    // As the device reports it: these fields in their order, without the length of no primitive. What is too short to
    // be a report is a device that can't do anything.
    [[nodiscard]] static HapticAndroidCaps FromReport(std::span<const std::int32_t> report);

    [[nodiscard]] bool SupportsAll(std::uint32_t mask) const { return mask != 0 && (PrimitiveMask & mask) == mask; }
    [[nodiscard]] bool Supports(HapticPrimitive primitive) const { return SupportsAll(MaskOf(primitive)); }
    [[nodiscard]] bool Weak() const { return !AmplitudeControl && PrimitiveMask == 0; }
    [[nodiscard]] std::int32_t DurationOf(HapticPrimitive primitive) const
    {
        const auto index = static_cast<std::size_t>(primitive);
        return index < PrimitiveMs.size() ? std::max(PrimitiveMs[index], 0) : 0;
    }
};

// A cue as one rung plays it. Only that rung's fields are filled.
struct HapticAndroidData
{
    HapticAndroidRung Rung = HapticAndroidRung::Off;

    std::int64_t PulseMs = 0;

    std::vector<std::int64_t> Timings = {};    // ms
    std::vector<std::int32_t> Amplitudes = {}; // 0..255

    std::vector<HapticPrimitive> Primitives = {};
    std::vector<float> Scales = {};
    std::vector<std::int32_t> Delays = {}; // ms before each

    std::vector<float> EnvIntensities = {}; // at the end of each ramp, as the sharpness
    std::vector<float> EnvSharpness = {};
    std::vector<std::int64_t> EnvDurations = {}; // ms
    float EnvInitialSharpness = 0;
};

struct HapticAndroidTuning
{
    std::int32_t MinGapMs = 50;                    // between two primitives that don't join
    std::array<float, 3> Levels = {1, 0.7f, 0.5f}; // strengths that are told apart, the strongest first
    std::int32_t TransientPulseMs = 12;            // of a tap in a waveform, 1 to 20
    std::int32_t PulseMs = 20;                     // of a lone pulse, 1 to 20
    std::int32_t WaveStepMs = 20;                  // in which a waveform follows an envelope
    std::int32_t EnvelopeMaxRampMs = 10;           // a device that needs longer ramps is too coarse for envelopes
    float DurationTolerance = 0.26f;               // by which a composition may be felt longer or shorter
    float WaveformMinGain = 0.13f;                 // by which a waveform must be nearer than the composition
    float DurationCheckMinMs = 60;                 // what is shorter is never compared
    float PerceivedFloor = 0.1f;                   // of the peak: weaker isn't felt
    std::int32_t FallChainMax = 3;                 // short falls in place of a long one
    float AccentJoinMs = 5;                        // a primitive that starts so near to the last one's end joins it
};
}

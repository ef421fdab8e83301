#pragma once

#include <span>
#include <vector>

#include "Services/Haptics/HapticAndroidData.h"
#include "Services/Haptics/HapticCue.h"

// What is felt, millisecond by millisecond: strengths from 0 to 1.
namespace Tornik::Services::HapticRaster
{
[[nodiscard]] std::vector<float> Flat(const HapticCue& cue); // as it was drawn
[[nodiscard]] std::vector<float> Composition(const HapticAndroidData& data, const HapticAndroidCaps& caps);
[[nodiscard]] std::vector<float> Waveform(const HapticAndroidData& data);

// From the first to the last that is at least `floor` of the peak, and what the motor goes on by itself.
[[nodiscard]] float FeltMs(std::span<const float> raster, float floor, float ringMs);
}

#pragma once

#include "Services/Haptics/HapticAndroidData.h"
#include "Services/Haptics/HapticCue.h"

// Finds for each cue the richest form in which a device plays it about as long as it was drawn.
namespace Tornik::Services::HapticAndroidLadder
{
// Only what is poorer than `below`, a rung's number.
[[nodiscard]] HapticAndroidRung Choose(const HapticCue& cue, const HapticAndroidCaps& caps,
                                       const HapticAndroidTuning& tuning, std::int32_t below = HapticAndroidRungs);
// Its rung is Off when there is nothing to play.
[[nodiscard]] HapticAndroidData Build(const HapticCue& cue, HapticAndroidRung rung, const HapticAndroidCaps& caps,
                                      const HapticAndroidTuning& tuning);
}

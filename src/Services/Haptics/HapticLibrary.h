#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Services/Haptics/HapticAndroidData.h"
#include "Services/Haptics/HapticCue.h"
#include "Services/Haptics/HapticDirectorTuning.h"
#include "Services/Haptics/HapticRaceTuning.h"

namespace Tornik::Services
{
// All words and the cues that are made of them.
struct HapticLibrary
{
    static constexpr std::size_t MaxCues = 128; // that a platform can hold

    std::vector<HapticWordDef> Words;
    std::vector<HapticCueDef> Cues;
    HapticDirectorTuning Director;
    HapticRaceTuning Race;
    HapticAndroidTuning Android;

    [[nodiscard]] const HapticWordDef* Word(HapticWord word) const; // null without it
    [[nodiscard]] std::vector<HapticCue> BuildCues(std::vector<std::string>* warnings) const;

    [[nodiscard]] static std::shared_ptr<const HapticLibrary> OfTheGame();
};
}

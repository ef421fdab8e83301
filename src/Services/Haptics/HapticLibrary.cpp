#include "Services/Haptics/HapticLibrary.h"

#include <algorithm>

namespace Tornik::Services
{
const HapticWordDef* HapticLibrary::Word(HapticWord word) const
{
    const auto found = std::ranges::find(Words, word, &HapticWordDef::Word);
    return found == Words.end() ? nullptr : &*found;
}

std::vector<HapticCue> HapticLibrary::BuildCues(std::vector<std::string>* warnings) const
{
    std::vector<HapticCue> cues;
    cues.reserve(Cues.size());
    for (const HapticCueDef& definition : Cues)
        cues.push_back(HapticCue::Build(definition, *this, Director.TransientMs, warnings));
    return cues;
}
}

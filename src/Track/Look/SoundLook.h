#pragma once

#include <vector>

#include "Engine/Audio/AudioClip.h"

namespace Tornik::Track
{
// What a world sounds like: the music of its races by stems, and sounds in place of the game's own.
struct SoundLook
{
    std::vector<ClipPtr> MusicIntroStems, MusicStems;
    std::vector<ClipPtr> Land;
    ClipPtr Slide, WaveHit;
};
}

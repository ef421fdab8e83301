#pragma once

#include "Services/Audio/SoundBank.h"

// A short tone for every kind of sound, made up when nobody has recorded one.
namespace Tornik::Services::Audio::ProceduralSfx
{
inline constexpr int SampleRate = 22050;

[[nodiscard]] ClipPtr Get(SfxKind kind); // the same one at every call
}

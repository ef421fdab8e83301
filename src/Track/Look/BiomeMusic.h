#pragma once

#include <string>
#include <vector>

#include "Engine/Audio/AudioClip.h"
#include "Track/Look/BiomeProfilePtr.h"

namespace Tornik::Track
{
// A race's music: four parts that play together, once as an intro and then over and over.
struct BiomeMusicSet
{
    std::vector<ClipPtr> IntroStems;
    std::vector<ClipPtr> Stems;

    [[nodiscard]] bool HasAny() const; // both are complete
    [[nodiscard]] std::string Name() const;
};

namespace BiomeMusic
{
inline constexpr int StemCount = 4;

[[nodiscard]] BiomeMusicSet Of(const BiomeProfile* look);
[[nodiscard]] bool HasStemSet(const std::vector<ClipPtr>& clips);
// The level's own when it is complete, else its world's.
[[nodiscard]] BiomeMusicSet Resolve(const BiomeProfile* level, const BiomeProfile* world);
}
}

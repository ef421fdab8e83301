#include "Track/Look/BiomeMusic.h"

#include "Track/Look/BiomeProfile.h"
#include "Track/Look/SoundLook.h"

namespace Tornik::Track
{
bool BiomeMusicSet::HasAny() const
{
    return BiomeMusic::HasStemSet(IntroStems) && BiomeMusic::HasStemSet(Stems);
}
std::string BiomeMusicSet::Name() const
{
    return HasAny() ? Stems.front()->Name() : "";
}

BiomeMusicSet BiomeMusic::Of(const BiomeProfile* look)
{
    return look ? BiomeMusicSet{look->Sounds->MusicIntroStems, look->Sounds->MusicStems} : BiomeMusicSet{};
}
bool BiomeMusic::HasStemSet(const std::vector<ClipPtr>& clips)
{
    return clips.size() == StemCount && std::ranges::find(clips, nullptr) == clips.end();
}
BiomeMusicSet BiomeMusic::Resolve(const BiomeProfile* level, const BiomeProfile* world)
{
    BiomeMusicSet own = Of(level);
    return own.HasAny() ? own : Of(world);
}
}

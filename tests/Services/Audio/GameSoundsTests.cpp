#include <gtest/gtest.h>
#include <set>

#include "Engine/Assets.h"
#include "Services/Audio/SfxPlayer.h"
#include "Track/BiomeMusic.h"

namespace Tornik::Services::Audio
{
namespace
{
TEST(GameSounds, EveryFileIsPlayedBySomething)
{
    const AudioMixer mixer;
    const auto bank = SoundBank::OfTheGame();
    SfxPlayer player(bank);
    std::set<std::string> played;
    for (std::size_t kind = 0; kind < SfxKindCount; ++kind)
        for (std::int32_t variant = 0; variant < 50; ++variant) // or one of several by chance
            played.insert(player.Clip(static_cast<SfxKind>(kind), variant)->Name() + ".ogg");
    for (const std::string& file : Assets::List("audio/effects"))
        EXPECT_TRUE(played.contains(file)) << file;

    for (const TraxList list : {TraxList::Album, TraxList::Race})
        for (const Song& song : bank->Album.List(list))
            EXPECT_TRUE(song.Clip && song.Clip->Seconds() > 30) << song.Id;
}

TEST(GameSounds, EveryWorldHasPartsThatStayTogether)
{
    for (const char* look : {"Biome_Alpler", "Biome_Kuzey", "Biome_Akdeniz", "Biome_Izlanda", "Biome_Istanbul_sabah"})
    {
        SCOPED_TRACE(look);
        const auto music = Track::BiomeMusic::Of(Track::BiomeProfile::Find(look).get());
        ASSERT_TRUE(music.HasAny());
        for (const ClipList& parts : {music.IntroStems, music.Stems})
            for (const ClipPtr& part : parts)
            {
                EXPECT_EQ(part->Samples(), parts.front()->Samples());
                EXPECT_EQ(part->Frequency(), parts.front()->Frequency());
            }
    }
}
}
}

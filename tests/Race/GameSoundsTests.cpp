#include <chrono>
#include <cmath>
#include <set>
#include <thread>

#include <gtest/gtest.h>

#include "Engine/Assets.h"
#include "Services/Audio/Listening.h"
#include "Services/Audio/RaceMusic.h"
#include "Services/Audio/SfxPlayer.h"
#include "Track/Look/BiomeMusic.h"
#include "Track/Look/BiomeProfile.h"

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
    for (const ClipList& clips : {bank->CoachVoice, bank->MenuVoice, bank->Riding})
        for (const ClipPtr& clip : clips)
            played.insert(clip->Name() + ".ogg");
    for (const std::string& file : Assets::List("audio/effects"))
        EXPECT_TRUE(played.contains(file)) << file << " needs a field in SoundBank and a row in SfxPlaces";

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

// Root mean square of what sounds, in dB.
float Loudness(AudioMixer& mixer, double seconds, const std::function<void()>& tick)
{
    double sum = 0;
    const std::vector<float> heard = Tests::Listen(mixer, seconds, tick);
    for (const float sample : heard)
        sum += static_cast<double>(sample) * static_cast<double>(sample);
    return static_cast<float>(10 * std::log10(sum / static_cast<double>(heard.size())));
}

ClipPtr Loaded(ClipPtr clip)
{
    clip->Load();
    while (clip->State() == AudioClip::LoadState::Loading)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    return clip;
}

TEST(GameSounds, NoRaceIsMuchSofterOrLouderThanTheMenus)
{
    AudioMixer mixer;
    const auto bank = SoundBank::OfTheGame();
    float menus = 0;
    for (const Song& song : bank->Album.Songs)
    {
        AudioSource source(mixer);
        source.SetClip(Loaded(AudioClip::FromFile(Assets::Path("audio/songs/" + song.Id + ".ogg"))));
        source.SetVolume(bank->AlbumVolume);
        source.Play();
        menus += Loudness(mixer, source.Clip()->Seconds(), [] {}) / static_cast<float>(bank->Album.Songs.size());
    }
    for (const char* look : {"Biome_Alpler", "Biome_Kuzey", "Biome_Akdeniz", "Biome_Izlanda", "Biome_Istanbul_sabah"})
    {
        const auto clips = Track::BiomeMusic::Of(Track::BiomeProfile::Find(look).get());
        for (const ClipPtr& clip : clips.Stems)
            Loaded(clip);
        for (int intensity = 0; intensity < 4; ++intensity)
        {
            RaceMusic music;
            music.SetIntensity(intensity);
            music.Play({}, clips.Stems, RaceMusic::LeadSeconds, false);
            const auto tick = [&] { music.Tick(1.0f / 60, bank->MusicVolume); };
            (void)Loudness(mixer, 1, tick);
            EXPECT_NEAR(Loudness(mixer, 15, tick), menus, 2) << look << " at " << intensity;
        }
    }
}
}
}

#include <algorithm>
#include <chrono>
#include <cmath>
#include <span>
#include <thread>

#include "Race/HeardRace.h"
#include "Race/RidingSound.h"
#include "Services/Audio/MasterBus.h"
#include "Services/Audio/RaceMusic.h"
#include "Services/Audio/SfxPlayer.h"
#include "Track/Look/BiomeMusic.h"
#include "Track/Look/BiomeProfile.h"

namespace Tornik::Race
{
namespace
{
using namespace Services::Audio;

// All that is heard of a race, with the sounds and the music of the game.
class RaceMix : public HeardRace
{
protected:
    RaceMix()
    {
        MasterBus::AttachTo(_mixer);
        const auto music = Track::BiomeMusic::Of(Track::BiomeProfile::Find("Biome_Alpler").get());
        _music.SetIntensity(2);
        _music.Play(music.IntroStems, music.Stems, RaceMusic::LeadSeconds, false);
        for (const ClipList& clips : {music.IntroStems, music.Stems, AllSounds()})
            for (const ClipPtr& clip : clips)
                while (clip->State() == AudioClip::LoadState::Loading)
                    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }

    // The next 1/60 s.
    std::vector<float> HearFrame()
    {
        Race->Step();
        _cues = Hear();
        for (const RaceCue& cue : _cues)
            _sounds.PlayVariant(cue.Kind, cue.Variant, cue.Volume, cue.Pitch);
        _music.Tick(1.0f / 60, _bank->MusicVolume);
        std::vector<float> samples(AudioMixer::Frequency / 60 * AudioMixer::Channels);
        _mixer.Render(samples);
        return samples;
    }
    [[nodiscard]] bool HasLoudCue() const
    {
        return std::ranges::any_of(_cues, [](const RaceCue& cue) { return cue.Volume >= 0.9f; });
    }

private:
    ClipList AllSounds()
    {
        ClipList all;
        for (std::size_t kind = 0; kind < SfxKindCount; ++kind)
            for (std::int32_t variant = 0; variant < 10; ++variant)
                all.push_back(_sounds.Clip(static_cast<SfxKind>(kind), variant));
        return all;
    }

    AudioMixer _mixer;
    const std::shared_ptr<const SoundBank> _bank = SoundBank::OfTheGame();
    SfxPlayer _sounds{_bank};
    RaceMusic _music;
    std::vector<RaceCue> _cues;
};

float LoudnessOf(const std::vector<float>& samples)
{
    float sum = 0;
    for (const float sample : samples)
        sum += sample * sample;
    return std::sqrt(sum / static_cast<float>(samples.size()));
}

TEST_F(RaceMix, IsNeverTooLoudNorSilentAndItsSoundsStandOut)
{
    std::vector<float> loudness; // by frame
    std::vector<std::size_t> cues;
    float peak = 0;
    while (!Race->Finished())
    {
        const auto frame = HearFrame();
        for (const float sample : frame)
            peak = std::max(peak, std::abs(sample));
        if (HasLoudCue())
            cues.push_back(loudness.size());
        loudness.push_back(LoudnessOf(frame));
    }
    const auto loudest = [&](std::size_t from, std::size_t frames)
    {
        const auto part = std::span(loudness).subspan(from);
        return std::ranges::max(part.first(std::min(frames, part.size())));
    };
    EXPECT_LE(peak, 0.8415f);
    for (std::size_t second = 1; second < loudness.size() / 60; ++second)
        EXPECT_GT(loudest(second * 60, 60), 0.02f) << "silent at " << second << " s";

    std::vector<float> sorted = loudness;
    std::ranges::sort(sorted);
    const float music = sorted[sorted.size() / 2];
    for (const std::size_t cue : cues)
        EXPECT_GT(loudest(cue, 6), 1.3f * music) << "drowned at frame " << cue;
}

TEST(RidingSound, GoesOnForAsLongAsTheRide)
{
    AudioMixer mixer;
    const auto bank = SoundBank::OfTheGame();
    RidingSound riding(*bank);
    const auto hear = [&](const char* vehicle, float seconds)
    {
        float last = 0;
        for (float time = 0; time < seconds; time += 1.0f / 60)
        {
            riding.Step(vehicle, 14, 1.0f / 60);
            std::vector<float> samples(AudioMixer::Frequency / 60 * AudioMixer::Channels);
            mixer.Render(samples);
            last = LoudnessOf(samples);
        }
        return last;
    };
    for (const ClipPtr& loop : bank->Riding)
        while (loop->State() == AudioClip::LoadState::Loading)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
    EXPECT_EQ(hear("", 0.1f), 0);
    EXPECT_GT(hear("Moto_Orange", 3), 0.01f) << "longer than the loop";
    EXPECT_GT(hear("JetSki", 0.5f), 0.005f);
    EXPECT_EQ(hear("", 0.5f), 0);
}
}
}

#include <cmath>
#include <gtest/gtest.h>

#include "Base/Errors.h"
#include "Engine/Audio/AudioSource.h"
#include "Services/Audio/MasterBus.h"
#include "Services/Audio/PeakLimiter.h"

using namespace Tornik;
using namespace Tornik::Services::Audio;

namespace
{
PeakLimiter Usual(int channels = 1)
{
    return {48000, channels, -1.5f, 1.5f, 80};
}
}

TEST(PeakLimiter, ComesDownBeforeAPeakAndRecovers)
{
    PeakLimiter limiter = Usual();
    const float ceiling = limiter.Ceiling();
    EXPECT_NEAR(ceiling, 0.8413951, 1e-7);
    // One full sample among quiet ones that show the gain.
    constexpr float quiet = 0.01f;
    std::vector<float> sound(8000, quiet);
    sound[1000] = 1;
    limiter.Process(sound, 1);
    const auto gain = [&](std::size_t frame) { return sound[frame + 72] / quiet; };

    EXPECT_EQ(sound[71], 0);
    EXPECT_EQ(gain(900), 1);
    EXPECT_NEAR(gain(1000 - 36), 1 - (1 - ceiling) * 37 / 72, 1e-3); // half-way down, in a straight line
    EXPECT_NEAR(sound[1000 + 72], ceiling, 1e-4);
    EXPECT_LE(sound[1000 + 72], ceiling);
    EXPECT_NEAR(limiter.LastMinGain, ceiling, 1e-4);
    const float later = 1 - (1 - ceiling) * std::exp(-1.0f); // after the 80 ms of release
    EXPECT_NEAR(gain(1000 + 36 + 3840), later, 2e-3);
    EXPECT_EQ(limiter.SafetyClips, 0);
}

TEST(PeakLimiter, NothingPassesTheCeiling)
{
    PeakLimiter limiter = Usual(2);
    limiter.InputGain = 3;
    std::uint32_t state = 1;
    for (int buffer = 0; buffer < 200; ++buffer)
    {
        std::vector<float> noise(2 * 333);
        for (float& sample : noise)
        {
            state = state * 1664525 + 1013904223;
            sample = (static_cast<float>(state >> 8) / 8388608 - 1) * static_cast<float>(buffer % 7) / 3;
        }
        limiter.Process(noise, 2);
        for (const float sample : noise)
            ASSERT_LE(std::abs(sample), limiter.Ceiling());
    }
    EXPECT_EQ(limiter.SafetyClips, 0); // turned down in time, never cut off
}

TEST(PeakLimiter, LeavesAloneWhatIsntItsOwn)
{
    PeakLimiter limiter = Usual(2);
    const std::vector<float> loud = {2, 2, 2, 2, 2, 2};
    std::vector<float> other = loud;
    limiter.Process(other, 6);
    EXPECT_EQ(other, loud);
    std::vector<float> odd = {2, 2, 2, 2, 2};
    limiter.Process(odd, 2); // two frames, and half of one that stays
    EXPECT_EQ(odd, (std::vector<float>{0, 0, 0, 0, 2}));
}

TEST(PeakLimiter, LooksAheadByTheRate)
{
    const std::pair<int, int> cases[] = {{48000, 72}, {44100, 66}, {24000, 36}, {22050, 33}, {100, 1}};
    for (const auto& [rate, frames] : cases)
        EXPECT_EQ(PeakLimiter(rate, 2, -1.5f, 1.5f, 80).LatencyFrames(), frames) << rate;

    const auto wrongParameter = [](int rate, int channels)
    {
        try
        {
            const PeakLimiter limiter(rate, channels, 0, 1, 1);
            return std::string();
        }
        catch (const ArgumentOutOfRangeError& error)
        {
            return error.ParameterName;
        }
    };
    EXPECT_EQ(wrongParameter(0, 2), "sampleRate");
    EXPECT_EQ(wrongParameter(48000, 0), "channels");
}

TEST(MasterBus, LimitsTheWholeMix)
{
    AudioMixer mixer;
    MasterBus::Configure(6, -6, 1.5f, 80);
    MasterBus::AttachTo(mixer);
    AudioSource first, second;
    for (AudioSource* source : {&first, &second})
    {
        source->SetClip(AudioClip::FromSamples("loud", std::vector<float>(48000, 0.7f), 1, 48000));
        source->Play();
    }
    std::vector<float> heard(4800);
    mixer.Render(heard);
    EXPECT_EQ(heard[2 * 71], 0);
    EXPECT_NEAR(heard.back(), PeakLimiter::DbToLinear(-6), 1e-4);
    MasterBus::Bypass = true;
    mixer.Render(heard);
    EXPECT_NEAR(heard.back(), 1.4f, 1e-3);
    MasterBus::Bypass = false;
}

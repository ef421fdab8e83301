#pragma once

#include <algorithm>
#include <cmath>
#include <functional>
#include <vector>

#include "Engine/Audio/AudioClip.h"
#include "Engine/Audio/AudioMixer.h"

namespace Tornik::Tests
{
// A clip of few samples a second whose sound is a function of its time.
inline std::shared_ptr<AudioClip> Sounding(double seconds, const std::function<double(double)>& sound,
                                           const char* name = "test")
{
    constexpr int Rate = 6000;
    std::vector<float> samples(static_cast<std::size_t>(seconds * Rate));
    for (std::size_t i = 0; i < samples.size(); ++i)
        samples[i] = static_cast<float>(sound(static_cast<double>(i) / Rate));
    return AudioClip::FromSamples(name, samples, 1, Rate);
}

// The left ear, frame by frame as in the game: `tick` comes before each of 1/60 s.
inline std::vector<float> Listen(AudioMixer& mixer, double seconds, const std::function<void()>& tick)
{
    constexpr std::size_t Frame = AudioMixer::Frequency / 60;
    std::vector<float> heard;
    for (int frame = 0; frame < static_cast<int>(std::lround(seconds * 60)); ++frame)
    {
        tick();
        std::vector<float> stereo(Frame * AudioMixer::Channels);
        mixer.Render(stereo);
        for (std::size_t i = 0; i < stereo.size(); i += 2)
            heard.push_back(stereo[i]);
    }
    return heard;
}

inline float Peak(const std::vector<float>& heard)
{
    float peak = 0;
    for (const float sample : heard)
        peak = std::max(peak, std::abs(sample));
    return peak;
}
}

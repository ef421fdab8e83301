#pragma once

#include <array>

#include "Engine/Audio/AudioSource.h"
#include "Services/Audio/SoundBank.h"

namespace Tornik::Services::Audio
{
// Music made of four parts that play together, once as an intro and then over and over. The more is at stake, the more
// of them are heard. All starts and ends are set ahead of time on the audio clock, so the parts never drift.
class RaceMusic
{
public:
    static constexpr std::size_t StemCount = 4;
    static constexpr double LeadSeconds = 0.15; // to the start

    RaceMusic();

    // A complete set, and a complete intro or none. When held, it waits at its beginning.
    void Play(const ClipList& intro, const ClipList& stems, double leadSeconds, bool isHeld);
    [[nodiscard]] static bool HasStemSet(const ClipList& stems);

    void SetIntensity(int level); // 0 to 3
    [[nodiscard]] int Intensity() const { return _intensity; }
    void FadeOut();
    void Stop();
    // Stops the parts where they are; they go on from there, together.
    void Hold();
    void Resume();
    void Tick(float seconds, float volume);

    [[nodiscard]] bool IsSetUp() const { return _isSetUp; } // plays, is held or fades out
    [[nodiscard]] bool Playing() const { return _isSetUp && !_isFadingOut; }

private:
    using Stems = std::array<AudioSource, StemCount>;

    void Schedule(double time);
    void StopSources();
    void ApplyVolumes();
    static void Load(Stems& sources, const ClipList& clips);

    AudioMixer& _mixer;
    Stems _intro;
    Stems _loop;
    std::array<float, StemCount> _levels{}; // as heard, on their way to those of the intensity
    int _intensity = 0;
    bool _isSetUp = false;
    bool _isFadingOut = false;
    float _fade = 1;   // 0..1
    float _volume = 0; // of the last frame

    // Where it goes on, while held.
    bool _isHeld = false;
    bool _isInIntro = false;
    std::int64_t _position = 0; // samples

    double _loopStart = 0; // on the audio clock, as what follows
    double _reentry = -1;  // in the middle of a sound, which mustn't click; below 0 from the beginning
};
}

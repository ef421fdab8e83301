#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "Engine/Audio/AudioClip.h"
#include "Engine/Audio/AudioMixer.h"

namespace Tornik
{
// Plays one clip at a time, and any number of one-shots over it. Main thread only. What sounds on it ends with it.
class AudioSource
{
public:
    explicit AudioSource(AudioMixer& mixer = AudioMixer::Current());
    ~AudioSource();
    AudioSource(const AudioSource&) = delete;
    AudioSource& operator=(const AudioSource&) = delete;

    void SetClip(std::shared_ptr<AudioClip> clip); // stops the one before
    [[nodiscard]] const std::shared_ptr<AudioClip>& Clip() const { return _clip; }

    // Changes are heard at once, on one-shots too, without a click.
    void SetVolume(float volume);
    [[nodiscard]] float Volume() const { return _volume; }
    void SetPitch(float pitch); // 2 is an octave up and twice as fast
    [[nodiscard]] float Pitch() const { return _pitch; }
    void SetLoop(bool loop);
    [[nodiscard]] bool IsLooping() const { return _isLooping; }

    void SetSoundsInPause(bool sounds) { _soundsInPause = sounds; } // of the mixer: what a menu over the game plays

    // From SamplePosition on. PlayAt starts at a time of the audio clock, exact to the sample, and EndAt ends what
    // plays or waits as exactly: what ends and what starts at the same time join without a gap. Who asks too late comes
    // in where the clip would be by then, so sources that were started together stay together.
    void Play();
    void PlayAt(double time);
    void EndAt(double time);
    void PlayOneShot(const std::shared_ptr<AudioClip>& clip, float volume = 1);

    void Stop(); // and back to the beginning; one-shots sound on
    void Pause();
    void Resume();
    [[nodiscard]] bool IsPlaying() const; // also while it waits for its time; not while paused

    [[nodiscard]] std::int64_t SamplePosition() const;
    void SetSamplePosition(std::int64_t position); // what plays or pauses does so from there

private:
    void ForEachVoice(const std::function<void(Voice&)>& change) const;
    void Start(std::int64_t frame, bool isPaused = false);
    std::shared_ptr<Voice> NewVoice(AudioClip& clip) const;
    [[nodiscard]] bool HasVoice() const; // sounding, waiting or paused

    AudioMixer& _mixer;
    std::shared_ptr<AudioClip> _clip;
    float _volume = 1;
    float _pitch = 1;
    bool _isLooping = false;
    bool _soundsInPause = false;
    std::int64_t _position = 0; // where the next Play starts
    std::shared_ptr<Voice> _voice;
    std::vector<std::shared_ptr<Voice>> _oneShots;
};
}

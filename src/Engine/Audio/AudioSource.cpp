/*
 * Turns what is asked of a source into voices for the mixer. Start replaces _voice, which plays
 * the clip, while one-shots gather in _oneShots beside it. The mixer holds a share of each voice,
 * so stopping one means to flag it and let go. _position is where the next Start begins, and Stop
 * sets it back to 0.
 */
#include "Engine/Audio/AudioSource.h"

#include <algorithm>
#include <cmath>

#include "Engine/Audio/Voice.h"

namespace Tornik
{
namespace
{
std::int64_t FrameAt(double time)
{
    // To the nearest frame, and never before the clock's start: 1.00001 seconds is frame 48000.
    return std::max<std::int64_t>(std::llround(time * AudioMixer::Frequency), 0);
}
}

AudioSource::AudioSource(AudioMixer& mixer) : _mixer(mixer) {}

AudioSource::~AudioSource()
{
    // The mixer keeps the voices alive beyond this source, so they have to be told to end.
    ForEachVoice([](Voice& voice) { voice.IsStopped = true; });
}

void AudioSource::SetClip(std::shared_ptr<AudioClip> clip)
{
    Stop();
    _clip = std::move(clip);
}

void AudioSource::SetVolume(float volume)
{
    _volume = volume;
    ForEachVoice([volume](Voice& voice) { voice.Volume = volume; });
}

void AudioSource::SetPitch(float pitch)
{
    _pitch = pitch;
    ForEachVoice([pitch](Voice& voice) { voice.Pitch = pitch; });
}

void AudioSource::ForEachVoice(const std::function<void(Voice&)>& change) const
{
    if (_voice)
        change(*_voice);
    for (const auto& voice : _oneShots)
        change(*voice);
}

void AudioSource::SetLoop(bool loop)
{
    _isLooping = loop;
    if (_voice)
        _voice->IsLooping = loop;
}

void AudioSource::Play()
{
    Start(Voice::AtOnce);
}
void AudioSource::PlayAt(double time)
{
    Start(FrameAt(time));
}

void AudioSource::EndAt(double time)
{
    // Reaches only the voice that is there now, so it has to follow Play or PlayAt, which make a
    // new one.
    if (_voice)
        _voice->End = FrameAt(time);
}

void AudioSource::Start(std::int64_t frame, bool isPaused)
{
    // Taken before Stop sets it to 0.
    const std::int64_t position = _position;
    Stop();
    // Checked after Stop: a failed clip still ends what played before.
    if (!_clip || _clip->State() == AudioClip::LoadState::Failed)
        return;
    _voice = NewVoice(*_clip);
    _voice->Begin = frame;
    _voice->Position = position;
    _voice->IsLooping = _isLooping;
    _voice->IsPaused = isPaused;
    // Added last, when all is set, since the rendering thread may read the voice from here on.
    _mixer.Add(_voice);
}

void AudioSource::PlayOneShot(const std::shared_ptr<AudioClip>& clip, float volume)
{
    if (!clip || clip->State() == AudioClip::LoadState::Failed || (_mixer.IsPaused() && !_soundsInPause))
        return;
    std::erase_if(_oneShots, [](const auto& voice) { return voice->IsDone.load(); });
    _oneShots.push_back(NewVoice(*clip));
    // Kept apart from Volume, which SetVolume overwrites on one-shots too.
    _oneShots.back()->Scale = volume;
    _mixer.Add(_oneShots.back());
}

std::shared_ptr<Voice> AudioSource::NewVoice(AudioClip& clip) const
{
    auto voice = std::make_shared<Voice>();
    // Starts the reading when need be. For a streamed clip, shares like this one are all that
    // keeps the samples.
    voice->Samples = clip.Data();
    // Clip samples to one frame of the mix: 44100 a second give 0.91875.
    voice->Step = static_cast<double>(clip.Frequency()) / AudioMixer::Frequency;
    voice->Volume = _volume;
    voice->Pitch = _pitch;
    // Copied here, so a later SetSoundsInPause counts for new voices only.
    voice->SoundsInPause = _soundsInPause;
    return voice;
}

void AudioSource::Stop()
{
    if (_voice)
        _voice->IsStopped = true;
    _voice.reset();
    _position = 0;
}

void AudioSource::Pause()
{
    if (_voice)
        _voice->IsPaused = true;
}
void AudioSource::Resume()
{
    if (_voice)
        _voice->IsPaused = false;
}

bool AudioSource::HasVoice() const
{
    // A voice that played to its end is still held here, so its presence alone says too little.
    return _voice && !_voice->IsDone;
}
bool AudioSource::IsPlaying() const
{
    return HasVoice() && !_voice->IsPaused;
}

std::int64_t AudioSource::SamplePosition() const
{
    return HasVoice() ? _voice->Position.load() : _position;
}

void AudioSource::SetSamplePosition(std::int64_t position)
{
    // Both are asked before Stop drops the voice.
    const bool hasVoice = HasVoice();
    const bool isPaused = hasVoice && _voice->IsPaused;
    Stop();
    // In a clip of 1000 samples, 5000 becomes 999; without a clip it is 0.
    _position = std::clamp<std::int64_t>(position, 0, _clip ? std::max<std::int64_t>(_clip->Samples() - 1, 0) : 0);
    if (hasVoice)
        Start(Voice::AtOnce, isPaused);
}
}

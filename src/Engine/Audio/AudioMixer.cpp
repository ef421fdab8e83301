/*
 * Mixes the voices into one stream and counts the frames made. The main thread owns voices and
 * filters, while the rendering thread follows plain pointers: a voice goes in through _new, moves
 * to _sounding with the next part and leaves when Mix returns false. IsDone and _renderings then
 * tell Collect what the rendering thread has finished with.
 */
#include "Engine/Audio/AudioMixer.h"

#include <algorithm>

#include "Base/Errors.h"
#include "Engine/Audio/Voice.h"

namespace Tornik
{
namespace
{
// Frames in which changed volumes arrive: 5 ms.
constexpr std::size_t PartFrames = 256;

AudioMixer* s_current = nullptr;

// An atomic that hides a lock could make the rendering thread wait.
static_assert(std::atomic<float>::is_always_lock_free && std::atomic<std::int64_t>::is_always_lock_free &&
              std::atomic<Voice*>::is_always_lock_free);
}

AudioMixer::AudioMixer()
{
    if (s_current)
        throw InvalidOperationError("there is a mixer already");
    s_current = this;
}

AudioMixer::~AudioMixer()
{
    s_current = nullptr;
}

AudioMixer& AudioMixer::Current()
{
    if (!s_current)
        throw InvalidOperationError("there is no mixer");
    return *s_current;
}

bool AudioMixer::IsRunning()
{
    return s_current != nullptr;
}

double AudioMixer::Time() const
{
    return static_cast<double>(_clock) / Frequency;
}

void AudioMixer::SetFilter(std::shared_ptr<IAudioFilter> filter)
{
    // Published before _renderings is read. The other way round, a rendering could end in between
    // and the next still take the old filter, which would then be let go too early.
    _filter = filter.get();
    // A rendering that runs now may still use the old one; every later one uses the new.
    _oldFilters.emplace_back(_renderings, std::exchange(_keptFilter, std::move(filter)));
    Collect();
}

void AudioMixer::Add(std::shared_ptr<Voice> voice)
{
    Collect();
    Voice* added = voice.get();
    // Owned before it is published, as the rendering thread may take it at once.
    _voices.push_back(std::move(voice));
    added->Next = _new;
    // A failed exchange writes the present head into added->Next, so the loop needs no body.
    while (!_new.compare_exchange_weak(added->Next, added))
    {
    }
}

void AudioMixer::Collect()
{
    std::erase_if(_voices, [](const auto& voice) { return voice->IsDone.load(); });
    // A filter replaced at count 7 goes once the count is 8, when the rendering that may have used
    // it is over.
    std::erase_if(_oldFilters, [&](const auto& old) { return old.first < _renderings; });
}

void AudioMixer::Render(std::span<float> samples)
{
    // 600 frames are mixed as 256, 256 and 88.
    for (std::size_t at = 0; at < samples.size(); at += PartFrames * Channels)
        RenderPart(samples.subspan(at, std::min(PartFrames * Channels, samples.size() - at)));
    if (IAudioFilter* filter = _filter)
        filter->Process(samples, Channels);

    const float volume = _volume;
    // The volume moves in equal steps over the whole rendering: from 1 to 0 in 1024 floats, each
    // step is -1/1024.
    const float change = (volume - _lastVolume) / static_cast<float>(std::max<std::size_t>(samples.size(), 1));
    for (float& sample : samples)
        sample *= _lastVolume += change;
    // Set exactly, so that rounding in the steps doesn't add up.
    _lastVolume = volume;
    // Counted last, when the filter is no longer in use.
    ++_renderings;
}

void AudioMixer::RenderPart(std::span<float> samples)
{
    std::fill(samples.begin(), samples.end(), 0.0f);
    TakeNewVoices();
    const bool isPaused = _isPaused;
    // Points at the pointer that leads to the voice, so the first and a middle one are unlinked
    // alike.
    for (Voice** link = &_sounding; *link;)
    {
        Voice& voice = **link;
        if (voice.Mix(samples, _clock, isPaused && !voice.SoundsInPause))
        {
            link = &voice.Next;
            continue;
        }
        *link = voice.Next;
        voice.IsDone = true; // the last touch: from here on it may be gone
    }
    _clock += static_cast<std::int64_t>(samples.size()) / Channels;
}

void AudioMixer::TakeNewVoices()
{
    for (Voice* voice = _new.exchange(nullptr); voice;)
    {
        // Read first, as the next line overwrites it.
        Voice* next = voice->Next;
        voice->Next = _sounding;
        _sounding = voice;
        voice = next;
    }
}
}

#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <span>
#include <utility>
#include <vector>

namespace Tornik
{
struct Voice;

// Works on the finished mix, in place, on the thread that plays it: takes no lock and no memory there.
class IAudioFilter
{
public:
    virtual ~IAudioFilter() = default;
    virtual void Process(std::span<float> samples, int channels) = 0; // of all channels in turn
};

// Brings together everything that sounds. What it makes never changes its form: the device behind it gets what it
// wants. The thread that renders and the main thread share atomics only, so neither ever waits for the other.
class AudioMixer
{
public:
    static constexpr int Frequency = 48000;
    static constexpr int Channels = 2;

    AudioMixer();
    ~AudioMixer(); // nobody may render any more
    AudioMixer(const AudioMixer&) = delete;
    AudioMixer& operator=(const AudioMixer&) = delete;

    [[nodiscard]] static AudioMixer& Current(); // raises InvalidOperationError when there is none
    [[nodiscard]] static bool IsRunning();      // no longer while the program ends

    // The audio clock: seconds of sound made since the start. Goes on during a pause.
    [[nodiscard]] double Time() const;

    // Holds everything that sounds where it is. A one-shot asked for meanwhile is left out.
    void SetPaused(bool paused) { _isPaused = paused; }
    [[nodiscard]] bool IsPaused() const { return _isPaused; }
    void SetVolume(float volume) { _volume = volume; } // of the whole, after the filter
    [[nodiscard]] float Volume() const { return _volume; }

    // The one before is let go once no rendering can still use it.
    void SetFilter(std::shared_ptr<IAudioFilter> filter);

    // The next part of the mix. On any thread, one at a time.
    void Render(std::span<float> samples);

private:
    friend class AudioSource;

    void Add(std::shared_ptr<Voice> voice);
    void Collect(); // lets go of what has ended
    void TakeNewVoices();
    void RenderPart(std::span<float> samples);

    // Main thread.
    std::vector<std::shared_ptr<Voice>> _voices;
    std::shared_ptr<IAudioFilter> _keptFilter;
    std::vector<std::pair<std::int64_t, std::shared_ptr<IAudioFilter>>> _oldFilters; // with the renderings until then

    // Shared.
    std::atomic<std::int64_t> _clock = 0; // frames
    std::atomic<std::int64_t> _renderings = 0;
    std::atomic<bool> _isPaused = false;
    std::atomic<float> _volume = 1;
    std::atomic<IAudioFilter*> _filter = nullptr;
    std::atomic<Voice*> _new = nullptr; // a list that grows at its head and is taken whole

    // The thread that renders.
    Voice* _sounding = nullptr;
    float _lastVolume = 1;
};
}

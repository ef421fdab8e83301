#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>

namespace Tornik
{
struct ClipSamples;

// A sound: from a file (Ogg Vorbis, FLAC, WAV) or from samples made by the game. Its length is known from the start;
// what it sounds like is read in the background, on Load or when it is first played, and is heard while the rest is
// still being read. For one thread at a time.
class AudioClip
{
public:
    enum class LoadState : std::uint8_t
    {
        Unloaded,
        Loading,
        Loaded,
        Failed
    };

    // Streamed is for long songs: their samples are there only while somebody plays them. A file that can't be read
    // gives a clip that has failed and plays nothing.
    static std::shared_ptr<AudioClip> FromFile(const std::string& path, bool isStreamed = false);
    // Samples of all channels in turn, -1..1.
    static std::shared_ptr<AudioClip> FromSamples(std::string name, std::span<const float> samples, int channels,
                                                  int frequency);

    [[nodiscard]] const std::string& Name() const { return _name; } // of a file without folder and extension
    [[nodiscard]] std::int64_t Samples() const { return _samples; } // of one channel
    [[nodiscard]] int Channels() const { return _channels; }
    [[nodiscard]] int Frequency() const { return _frequency; } // samples a second
    [[nodiscard]] double Seconds() const;

    [[nodiscard]] LoadState State() const;
    void Load();
    void Unload(); // what plays goes on to its end; a clip made from samples keeps them

private:
    friend class AudioSource;

    AudioClip() = default;
    std::shared_ptr<const ClipSamples> Data(); // starts to read when need be

    std::string _name;
    std::string _path;
    std::int64_t _samples = 0;
    int _channels = 0;
    int _frequency = 0;
    bool _isStreamed = false;
    std::shared_ptr<ClipSamples> _kept;
    std::weak_ptr<ClipSamples> _data; // kept or not, for as long as somebody plays them
};
using ClipPtr = std::shared_ptr<AudioClip>;
}

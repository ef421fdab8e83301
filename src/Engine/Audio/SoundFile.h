#pragma once

#include <memory>
#include <sndfile.h>
#include <string>

namespace Tornik
{
// An open sound file, read from front to back.
class SoundFile
{
public:
    explicit SoundFile(const std::string& path) : _file(sf_open(path.c_str(), SFM_READ, &_info), sf_close) {}

    [[nodiscard]] explicit operator bool() const
    {
        return _file && _info.frames > 0 && _info.frames < NoLength && _info.channels > 0 && _info.samplerate > 0;
    }
    [[nodiscard]] std::string Reason() const
    {
        return _file && _info.frames >= NoLength ? "its end is missing" : sf_strerror(_file.get());
    }
    [[nodiscard]] const SF_INFO& Info() const { return _info; }
    // Samples of one channel that were there.
    std::int64_t Read(float* into, std::int64_t samples) { return sf_readf_float(_file.get(), into, samples); }

private:
    // What the library says of a file whose end is missing is larger by far than any song.
    static constexpr std::int64_t NoLength = std::int64_t{1} << 40;

    SF_INFO _info{};
    std::unique_ptr<SNDFILE, decltype(&sf_close)> _file;
};
}

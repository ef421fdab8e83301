#pragma once

#include <memory>
#include <sndfile.h>
#include <span>
#include <string>

#include "Base/Errors.h"
#include "Engine/Audio/AudioMixer.h"

namespace Tornik
{
// A WAV file of the mix, complete once this is gone. Samples are floats: what is too loud shows.
class SoundRecording
{
public:
    explicit SoundRecording(const std::string& path) : _file(sf_open(path.c_str(), SFM_WRITE, &_info), sf_close)
    {
        if (!_file)
            throw FileError(path + ": " + sf_strerror(nullptr));
    }
    void Write(std::span<const float> samples)
    {
        sf_write_float(_file.get(), samples.data(), static_cast<sf_count_t>(samples.size()));
    }

private:
    SF_INFO _info{.frames = 0,
                  .samplerate = AudioMixer::Frequency,
                  .channels = AudioMixer::Channels,
                  .format = SF_FORMAT_WAV | SF_FORMAT_FLOAT,
                  .sections = 0,
                  .seekable = 0};
    std::unique_ptr<SNDFILE, decltype(&sf_close)> _file;
};
}

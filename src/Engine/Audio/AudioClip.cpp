/*
 * Makes clips and hands their samples to whoever plays them. A factory fills in length, channels
 * and frequency, and Data starts the background reading the first time samples are needed. _data
 * only watches the samples while _kept owns them, so an ordinary clip holds them until Unload and
 * a streamed one leaves that to its players.
 */
#include "Engine/Audio/AudioClip.h"

#include <filesystem>

#include "Base/Errors.h"
#include "Base/Format.h"
#include "Base/Log.h"
#include "Engine/Audio/ClipSamples.h"
#include "Engine/Audio/SoundFile.h"

namespace Tornik
{
std::shared_ptr<AudioClip> AudioClip::FromFile(const std::string& path, bool isStreamed)
{
    const std::shared_ptr<AudioClip> clip(new AudioClip);
    clip->_name = std::filesystem::path(path).stem();
    clip->_path = path;
    clip->_isStreamed = isStreamed;
    const SoundFile file(path);
    // On failure the length stays 0, which is what State reports as Failed.
    if (file)
    {
        clip->_samples = file.Info().frames;
        clip->_channels = file.Info().channels;
        clip->_frequency = file.Info().samplerate;
    }
    else
        Log::Warning(Format("{0} can't be played: {1}", path, file.Reason()));
    return clip;
}

std::shared_ptr<AudioClip> AudioClip::FromSamples(std::string name, std::span<const float> samples, int channels,
                                                  int frequency)
{
    if (channels < 1 || frequency < 1)
        throw ArgumentError("a clip has at least one channel and one sample a second", "channels");
    const std::shared_ptr<AudioClip> clip(new AudioClip);
    clip->_name = std::move(name);
    // Whole samples only: 7 floats in stereo make 3 samples, and the 7th float is left out below.
    clip->_samples = static_cast<std::int64_t>(samples.size()) / channels;
    clip->_channels = channels;
    clip->_frequency = frequency;
    clip->_kept = std::make_shared<ClipSamples>();
    clip->_kept->Channels = channels;
    clip->_kept->Count = clip->_samples;
    clip->_kept->Append(samples.first(static_cast<std::size_t>(clip->_samples * channels)));
    clip->_data = clip->_kept;
    return clip;
}

double AudioClip::Seconds() const
{
    return _frequency > 0 ? static_cast<double>(_samples) / _frequency : 0;
}

AudioClip::LoadState AudioClip::State() const
{
    const auto data = _data.lock();
    // Failure comes first: a clip without length never has data to ask.
    if (_samples == 0 || (data && data->HasFailed))
        return LoadState::Failed;
    return !data ? LoadState::Unloaded : data->Ready == data->Count ? LoadState::Loaded : LoadState::Loading;
}

void AudioClip::Load()
{
    if (!_isStreamed)
        Data();
}

void AudioClip::Unload()
{
    // Only a clip with a path can read its samples again.
    if (!_path.empty())
        _kept.reset();
}

std::shared_ptr<const ClipSamples> AudioClip::Data()
{
    auto data = _data.lock();
    // Samples that somebody still holds are shared, even when half read, so no second reading
    // starts.
    if (!data)
    {
        data = std::make_shared<ClipSamples>();
        data->Channels = _channels;
        data->Count = _samples;
        ReadInBackground(_path, data);
        _data = data;
    }
    if (!_isStreamed)
        _kept = data;
    return data;
}
}

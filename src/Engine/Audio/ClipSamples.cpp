#include "Engine/Audio/ClipSamples.h"

#include <algorithm>
#include <condition_variable>
#include <mutex>
#include <thread>

#include "Base/Format.h"
#include "Base/Log.h"
#include "Base/Numbers.h"
#include "Engine/Audio/SoundFile.h"

namespace Tornik
{
namespace
{
constexpr std::int64_t PartLength = 16384; // samples that one file advances before it is the next one's turn

struct Reading
{
    std::string Path;
    std::shared_ptr<ClipSamples> Into;
    std::unique_ptr<SoundFile> File;

    // False when there is nothing more to do.
    bool Advance()
    {
        if (Into.use_count() == 1)
            return false;
        if (!File && !Open())
            return false;
        std::vector<float> part(static_cast<std::size_t>(PartLength * Into->Channels));
        const std::int64_t left = Into->Count - Into->Ready;
        const std::int64_t read = File->Read(part.data(), std::min(left, PartLength));
        if (read > 0)
            Into->Append({part.data(), static_cast<std::size_t>(read * Into->Channels)});
        else
            Into->Ready = Into->Count; // cut short: silence to the end
        return Into->Ready < Into->Count;
    }

private:
    bool Open()
    {
        File = std::make_unique<SoundFile>(Path);
        if (*File && File->Info().channels == Into->Channels)
            return true;
        Log::Warning(Format("{0} can't be played: {1}", Path, File->Reason()));
        Into->HasFailed = true;
        return false;
    }
};

class Reader
{
public:
    void Add(Reading reading)
    {
        const std::lock_guard lock(_mutex);
        _new.push_back(std::move(reading));
        _wake.notify_one();
    }

private:
    void Run(const std::stop_token& stop)
    {
        std::vector<Reading> readings;
        while (!stop.stop_requested())
        {
            {
                std::unique_lock lock(_mutex);
                if (readings.empty())
                    _wake.wait(lock, stop, [&] { return !_new.empty(); });
                std::move(_new.begin(), _new.end(), std::back_inserter(readings));
                _new.clear();
            }
            std::erase_if(readings, [](Reading& reading) { return !reading.Advance(); });
        }
    }

    std::mutex _mutex;
    std::condition_variable_any _wake;
    std::vector<Reading> _new;
    std::jthread _thread{[this](const std::stop_token& stop) { Run(stop); }};
};
}

void ClipSamples::Append(std::span<const float> samples)
{
    if (Values.empty())
        Values.resize(static_cast<std::size_t>(Count * Channels));
    const auto into = Values.begin() + Ready * Channels;
    std::transform(samples.begin(), samples.end(), into,
                   [](float value) { return Saturate<std::int16_t>(RoundHalfEven(value * 32768)); });
    Ready += static_cast<std::int64_t>(samples.size()) / Channels;
}

void ReadInBackground(std::string path, std::shared_ptr<ClipSamples> into)
{
    static Reader reader;
    reader.Add({std::move(path), std::move(into), nullptr});
}
}

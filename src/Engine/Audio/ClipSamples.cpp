/*
 * Reads sound files on one background thread and stores them as 16-bit samples. ReadInBackground
 * queues a Reading, and the Reader's thread gives each file one part in turn until it is complete,
 * has failed or nobody holds its samples. Append writes the values before it raises Ready, so a
 * player that stays below Ready meets no unwritten sample.
 */
#include "Engine/Audio/ClipSamples.h"

#include <algorithm>
#include <condition_variable>
#include <mutex>
#include <thread>
#include <vector>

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
    std::weak_ptr<ClipSamples> Into; // whoever finds them alive can count on the rest
    std::unique_ptr<SoundFile> File;

    // False when there is nothing more to do. One file's trouble is no other's.
    bool Advance()
    {
        // Held for one part only. Between parts the weak pointer lets the samples go, which ends
        // the reading.
        const std::shared_ptr<ClipSamples> samples = Into.lock();
        try
        {
            // Without samples this is false and throws nothing, so the handler below can count on
            // having them.
            return samples && Read(*samples);
        }
        catch (const std::exception& error)
        {
            Log::Warning(Format("{0} can't be read: {1}", Path, error.what()));
            samples->HasFailed = true;
            return false;
        }
    }

private:
    bool Read(ClipSamples& samples)
    {
        // Opened at its first turn, on this thread, so whoever asked doesn't wait for the disk.
        if (!File && !OpenFor(samples))
            return false;
        // Filled with zeros, which are the silence used when the file gives nothing.
        std::vector<float> part(static_cast<std::size_t>(PartLength * samples.Channels));
        // 40000 samples come in parts of 16384, 16384 and 7232.
        const std::int64_t wanted = std::min(samples.Count - samples.Ready, PartLength);
        const std::int64_t read = File->Read(part.data(), wanted);
        const std::int64_t count = read > 0 ? read : wanted; // a file that was cut short is silent to its end
        samples.Append({part.data(), static_cast<std::size_t>(count * samples.Channels)});
        return samples.Ready < samples.Count;
    }
    bool OpenFor(ClipSamples& samples)
    {
        File = std::make_unique<SoundFile>(Path);
        // Values is laid out for the channels the clip was made with, so a file with another
        // number can't go in.
        if (*File && File->Info().channels == samples.Channels)
            return true;
        Log::Warning(Format("{0} can't be played: {1}", Path, File->Reason()));
        samples.HasFailed = true;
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
                // Sleeps only when no file is under way; otherwise it just picks up what is new.
                if (readings.empty())
                    _wake.wait(lock, stop, [&] { return !_new.empty(); });
                std::move(_new.begin(), _new.end(), std::back_inserter(readings));
                _new.clear();
            }
            // Runs without the lock, so Add never waits for a file to be read.
            std::erase_if(readings, [](Reading& reading) { return !reading.Advance(); });
        }
    }

    std::mutex _mutex;
    std::condition_variable_any _wake;
    std::vector<Reading> _new;
    // Declared last: the thread starts when the other members exist and is joined before they go.
    std::jthread _thread{[this](const std::stop_token& stop) { Run(stop); }};
};
}

void ClipSamples::Append(std::span<const float> samples)
{
    // Count and Channels must be set before the first Append, as they fix the size for good.
    if (!Values) // not cleared: that alone would hold up the first sound of a long song
        Values = std::make_unique_for_overwrite<std::int16_t[]>(static_cast<std::size_t>(Count * Channels));
    // 0.5 becomes 16384. 1 would become 32768, one more than 16 bits hold, hence Saturate.
    std::transform(samples.begin(), samples.end(), Values.get() + Ready * Channels,
                   [](float value) { return Saturate<std::int16_t>(RoundHalfEven(value * 32768)); });
    Ready += static_cast<std::int64_t>(samples.size()) / Channels;
}

void ReadInBackground(std::string path, const std::shared_ptr<ClipSamples>& into)
{
    // Made with its thread when the first file is asked for, then shared by all.
    static Reader reader;
    reader.Add({std::move(path), into, nullptr});
}
}

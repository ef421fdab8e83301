#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <span>
#include <string>

namespace Tornik
{
// What a clip sounds like. One thread fills it from the front while others play what is ready.
struct ClipSamples
{
    int Channels = 1;
    std::int64_t Count = 0;                 // of one channel
    std::unique_ptr<std::int16_t[]> Values; // all channels in turn; made before the first is ready
    std::atomic<std::int64_t> Ready = 0;
    std::atomic<bool> HasFailed = false;

    // Half the memory of floats, and nobody hears the difference.
    void Append(std::span<const float> samples);
};

// Fills the samples from a file, in the background. All files that are asked for advance together, so clips that start
// at the same time all have their beginning in time. Stops when nobody holds the samples any more.
void ReadInBackground(std::string path, const std::shared_ptr<ClipSamples>& into);
}

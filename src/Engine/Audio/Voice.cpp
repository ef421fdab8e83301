#include "Engine/Audio/Voice.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace Tornik
{
bool Voice::Mix(std::span<float> stereo, std::int64_t clock, bool isHeld)
{
    const auto length = static_cast<std::int64_t>(stereo.size() / 2);
    if (Samples->HasFailed)
        return false;
    if (!HasStarted && (isHeld || IsPaused || !HasBegun(clock, clock + length)))
        return !IsStopped && End > clock;

    const std::int64_t first = std::max(Begin - clock, std::int64_t{0});
    const std::int64_t last = std::min(End - clock, length);
    const bool isSilent = isHeld || IsPaused || IsStopped;
    const float target = isSilent ? 0.0f : Volume * Scale;
    if (!std::exchange(HasStarted, true))
        Gain = target;
    if (isSilent && Gain == 0)
        return !IsStopped && last > 0;

    // A changed volume is reached at the end of this part of the mix, in a straight line: no click.
    const float change = (target - Gain) / static_cast<float>(length);
    const double step = CurrentStep();
    bool goesOn = true;
    for (std::int64_t i = first; i < last && goesOn; ++i)
    {
        Gain += change;
        goesOn = AddFrame(&stereo[static_cast<std::size_t>(i * 2)], step);
    }
    Gain = target;
    Position = static_cast<std::int64_t>(At);
    return goesOn && last == length && !IsStopped;
}

// Whether it sounds in this part of the mix. A clip waits for its first samples; one that had to start at a certain
// time then comes in where it would be by now.
bool Voice::HasBegun(std::int64_t clock, std::int64_t end)
{
    if (Begin >= end || Samples->Ready == 0)
        return false;
    At = static_cast<double>(Position);
    if (Begin != AtOnce && Begin < clock)
        At += static_cast<double>(clock - Begin) * CurrentStep();
    return true;
}

double Voice::CurrentStep() const
{
    return Step * static_cast<double>(std::max(Pitch.load(), 0.0f));
}

bool Voice::AddFrame(float* stereo, double step)
{
    const auto count = static_cast<double>(Samples->Count);
    if (At >= count)
    {
        if (!IsLooping)
            return false;
        At = std::fmod(At, count);
    }
    stereo[0] += Sample(0) * Gain;
    stereo[1] += Sample(Samples->Channels > 1 ? 1 : 0) * Gain;
    At += step;
    return true;
}

// Between two samples a curve through them and their neighbours; on a sample that sample itself.
float Voice::Sample(int channel) const
{
    const auto sample = static_cast<std::int64_t>(At);
    const float part = static_cast<float>(At - static_cast<double>(sample));
    const float b = Value(sample, channel);
    if (part == 0)
        return b;
    const float a = Value(sample - 1, channel);
    const float c = Value(sample + 1, channel);
    const float d = Value(sample + 2, channel);
    const float slope = (c - a) * 0.5f;
    const float bend = a - b * 2.5f + c * 2 - d * 0.5f;
    const float twist = (d - a) * 0.5f + (b - c) * 1.5f;
    return ((twist * part + bend) * part + slope) * part + b;
}

// Beyond the ends a loop goes on at the other one, and anything else stays as it was. What isn't read yet is silent.
float Voice::Value(std::int64_t sample, int channel) const
{
    const std::int64_t count = Samples->Count;
    if (sample < 0 || sample >= count)
        sample = IsLooping ? (sample + count) % count : std::clamp<std::int64_t>(sample, 0, count - 1);
    if (sample >= Samples->Ready)
        return 0;
    const auto index = static_cast<std::size_t>(sample * Samples->Channels + channel);
    return static_cast<float>(Samples->Values[index]) / 32768;
}
}

#include "Services/Audio/PeakLimiter.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Base/Errors.h"
#include "Base/Numbers.h"

namespace Tornik::Services::Audio
{
namespace
{
int AtLeastOne(int value, const char* name)
{
    if (value < 1)
        throw ArgumentOutOfRangeError("a limiter needs at least one", name, std::to_string(value));
    return value;
}

int LengthOf(int sampleRate, float lookaheadMs)
{
    const float product = static_cast<float>(sampleRate) * lookaheadMs;
    return std::max(RoundHalfEvenToInt(static_cast<double>(product) / 1000), 1);
}

float ReleaseOf(int sampleRate, float releaseMs)
{
    const float frames = static_cast<float>(sampleRate) * releaseMs / 1000;
    return 1 - std::exp(-1 / std::max(frames, 1.0f));
}
}

PeakLimiter::PeakLimiter(int sampleRate, int channels, float ceilingDb, float lookaheadMs, float releaseMs)
    : _length(LengthOf(AtLeastOne(sampleRate, "sampleRate"), lookaheadMs)), _channels(AtLeastOne(channels, "channels")),
      _ceiling(DbToLinear(ceilingDb)), _releaseCoefficient(ReleaseOf(sampleRate, releaseMs)),
      _delay(static_cast<std::size_t>(_length) * static_cast<std::size_t>(_channels)),
      _needs(static_cast<std::size_t>(_length) + 1), _lowest(static_cast<std::size_t>(_length) + 2),
      _envelopes(static_cast<std::size_t>(_length), 1.0f), _envelopeSum(_length)
{
}

float PeakLimiter::DbToLinear(float db)
{
    return static_cast<float>(std::pow(10.0, static_cast<double>(db) / 20));
}

void PeakLimiter::Process(std::span<float> data, int channels)
{
    if (channels != _channels)
        return;
    const auto width = static_cast<std::size_t>(channels);
    float lowestGain = 1;
    for (std::size_t at = 0; at + width <= data.size(); at += width)
    {
        const auto frame = data.subspan(at, width);
        const float peak = Amplify(frame);
        const float gain = Smooth(LowestNeed(peak > _ceiling ? _ceiling / peak : 1.0f));
        lowestGain = std::min(lowestGain, gain);
        Delay(frame, gain);
        ++_frame;
    }
    LastMinGain = lowestGain;
}

float PeakLimiter::Amplify(std::span<float> frame) const
{
    float peak = 0;
    for (float& sample : frame)
    {
        sample *= InputGain;
        peak = std::max(peak, std::abs(sample));
    }
    return peak;
}

// The lowest need of this frame and of those that are still in the delay.
float PeakLimiter::LowestNeed(float need)
{
    const auto needOf = [&](std::int64_t frame) -> float&
    { return _needs[static_cast<std::size_t>(frame) % _needs.size()]; };
    const auto place = [&](std::size_t index) -> std::int64_t&
    { return _lowest[(_lowestHead + index) % _lowest.size()]; };
    while (_lowestCount > 0 && place(0) < _frame - _length)
    {
        _lowestHead = (_lowestHead + 1) % _lowest.size();
        --_lowestCount;
    }
    needOf(_frame) = need;
    while (_lowestCount > 0 && needOf(place(_lowestCount - 1)) >= need)
        --_lowestCount;
    place(_lowestCount++) = _frame;
    return needOf(place(0));
}

// Down at once and slowly up again, and the mean of that over the time that the limiter looks ahead: it has come down
// by the time the peak is there.
float PeakLimiter::Smooth(float target)
{
    _envelope = target < _envelope ? target : _envelope + (target - _envelope) * _releaseCoefficient;
    float& oldest = _envelopes[static_cast<std::size_t>(_frame % _length)];
    _envelopeSum += static_cast<double>(_envelope - oldest);
    oldest = _envelope;
    return std::min(static_cast<float>(_envelopeSum / _length), 1.0f);
}

void PeakLimiter::Delay(std::span<float> frame, float gain)
{
    float* delayed = &_delay[static_cast<std::size_t>(_frame % _length) * frame.size()];
    for (float& sample : frame)
    {
        float out = gain * std::exchange(*delayed++, sample);
        if (std::abs(out) > _ceiling)
        {
            if (std::abs(out) > _ceiling * 1.0001f)
                ++SafetyClips;
            out = std::copysign(_ceiling, out);
        }
        sample = out;
    }
}
}

/*
 * Measures how good a connection is and how smoothly the game runs on it. RttTracker keeps recent
 * round trips in a ring, and NetTiming turns a round trip into a lead in ticks. SmoothnessStats
 * counts catch-up steps and corrections for a log text, and TuningHash condenses the tuning values
 * into a number that two sides can compare.
 */
#include "Core/Net/LinkQuality.h"

#include <algorithm>
#include <cmath>

#include "Base/Format.h"
#include "Base/Numbers.h"
#include "Base/Records.h"
#include "Base/Text.h"
#include "Core/Race/MovementParams.h"

namespace Tornik::Core::Net
{
void RttTracker::AddSample(std::int64_t rttMs)
{
    if (rttMs < 0)
        return;
    // Counted before the pause check, so an answer that comes very late isn't taken for a loss.
    ++_received;
    if (rttMs > PauseMs)
    {
        ++_paused;
        return;
    }
    _samples[static_cast<std::size_t>(_next)] = static_cast<std::int32_t>(rttMs);
    _next = (_next + 1) % Capacity;
    _count = std::min(_count + 1, Capacity);
}

std::int32_t RttTracker::Percentile(std::int32_t p) const
{
    if (_count == 0)
        return -1;
    // Sorting a copy keeps the ring in order of arrival. Until the ring is full, only the first
    // _count entries hold samples. With 5 of them, p = 90 gives 3.6 and so index 4.
    auto sorted = _samples;
    std::sort(sorted.begin(), sorted.begin() + _count);
    return sorted[static_cast<std::size_t>(RoundAwayFromZeroToInt(std::clamp(p, 0, 100) * (_count - 1) / 100.0))];
}

std::int32_t RttTracker::Jitter() const
{
    // Leaving out both ends keeps single outliers from setting the value.
    return _count < 2 ? 0 : Percentile(90) - Percentile(10);
}

std::int32_t RttTracker::LossPercent() const
{
    // More answers than requests count as no loss. 1 missing of 40 is 2.5 and rounds to the even
    // 2.
    return _sent == 0 ? 0 : RoundHalfEvenToInt(std::max(0, _sent - _received) * 100.0 / _sent);
}

std::int32_t NetTiming::ServerLeadTicks(std::int32_t rttMs)
{
    // The fixed 3 also covers the -1 that Percentile gives without samples.
    return rttMs < 1 ? 3 : std::max(2, CeilToInt((rttMs + MarginMs) / TickMs) + 1);
}

std::int32_t NetTiming::LeadFloorForRtt(std::int32_t rttMs)
{
    return ServerLeadTicks(rttMs) + LeadMarginTicks;
}

void SmoothnessStats::Tick(double now, bool scaled)
{
    if (scaled)
    {
        // Only the change to scaled counts as an event, but each scaled tick pushes the end of the
        // window further out.
        ScaleEvents += _wasScaled ? 0 : 1;
        _windowEnd = now + EventWindowSeconds;
    }
    _wasScaled = scaled;
}

void SmoothnessStats::OnStep(double now, std::int32_t deficit, std::int32_t steps)
{
    ++Frames;
    MaxBurst = std::max(MaxBurst, steps);
    DeepBursts += steps > 2 ? 1 : 0;
    if (now > _windowEnd)
        return;
    // The first step of a frame is the normal one: 4 steps are 3 catch-ups, and a frame without a
    // step adds none.
    EventCatchUps += std::max(0, steps - 1);
    EventMaxBurst = std::max(EventMaxBurst, steps);
    EventMaxDeficit = std::max(EventMaxDeficit, deficit);
}

void SmoothnessStats::OnCorrection(float dx, float dy)
{
    const float distance = std::sqrt(dx * dx + dy * dy);
    ++Corrections;
    CorrectionSumX += static_cast<double>(std::abs(dx));
    Visible += distance > VisibleMeters ? 1 : 0;
    MaxCorrection = std::max(MaxCorrection, distance);
    // Once full, the list takes no more, so the percentiles describe the first corrections while
    // the counters and the maximum go on.
    if (_samples.size() < SampleCapacity)
        _samples.push_back(distance);
}

// The values must be sorted upwards. The rank is rounded up: 50 values at 0.99 give 49.5, so the
// 50th, at index 49.
float SmoothnessStats::Percentile(std::span<const float> sorted, double q)
{
    if (sorted.empty())
        return 0;
    const auto count = static_cast<std::int32_t>(sorted.size());
    return sorted[static_cast<std::size_t>(std::clamp(CeilToInt(count * q) - 1, 0, count - 1))];
}

void SmoothnessStats::AppendTo(std::string& text, double minutes) const
{
    std::vector<float> sorted = _samples;
    std::ranges::sort(sorted);
    text += Format(" smooth corr {0:0.000} m/kare max {1:0.00} vis03 {2} ({3:0.0}/dk) p95 {4:0.00} p99 {5:0.00}",
                   MetersPerFrame(), MaxCorrection, Visible, minutes > 0 ? Visible / minutes : 0.0,
                   Percentile(sorted, 0.95), Percentile(sorted, 0.99));
    text += Format(" events {0} eventCatchups {1} eventBurst {2} eventDeficit {3} maxBurst {4} deep {5}", ScaleEvents,
                   EventCatchUps, EventMaxBurst, EventMaxDeficit, MaxBurst, DeepBursts);
}

namespace TuningHash
{
namespace
{
// FNV-1a, but over UTF-16 units instead of bytes. Passing the hash in lets several texts be
// chained.
std::uint32_t Feed(std::uint32_t hash, std::string_view text)
{
    for (const char16_t unit : Text::ToUtf16(text))
        hash = (hash ^ unit) * 16777619u;
    return hash;
}

std::string ValueText(float value)
{
    return ToText(value);
}
// Without this overload a bool would be promoted to the integer one and print as 1 or 0.
std::string ValueText(bool value)
{
    return value ? "true" : "false";
}
std::string ValueText(std::int32_t value)
{
    return ToText(std::int64_t{value});
}
}

std::uint32_t Fields(const MovementParams& params)
{
    std::uint32_t hash = 2166136261u;
    // Names, values and their order all enter the hash, so renaming or moving a field changes it
    // as well.
    Records::ForEachField<MovementParams>([&](std::string_view name, auto member)
                                          { hash = Feed(hash, std::string(name) + "=" + ValueText(params.*member)); });
    return hash;
}

std::uint32_t Of(const MovementParams& params, std::string_view levelsJson, std::int32_t layoutVersion)
{
    // The levels are hashed as plain text, so even different spacing in the JSON gives another
    // number.
    return Feed(Feed(Fields(params), Format("LayoutVersion={0}", layoutVersion)), levelsJson);
}

bool Compatible(std::uint32_t client, std::uint32_t server)
{
    // A 0 on either side matches everything, so only two nonzero hashes can disagree.
    return client == 0 || server == 0 || client == server;
}
}
}

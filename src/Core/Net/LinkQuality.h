#pragma once

#include <array>
#include <cstdint>
#include <limits>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Tornik::Core
{
struct MovementParams;
}

namespace Tornik::Core::Net
{
// The last 32 round-trip times of pings or probes.
class RttTracker
{
public:
    static constexpr std::int32_t Capacity = 32;
    static constexpr std::int32_t PauseMs = 800; // a slower answer tells of a paused app, not of the line

    void OnPingSent() { ++_sent; }
    void AddSample(std::int64_t rttMs); // from the difference of two times, one of which came from the network

    [[nodiscard]] std::int32_t Percentile(std::int32_t p) const; // -1 without samples
    [[nodiscard]] std::int32_t P50() const { return Percentile(50); }
    [[nodiscard]] std::int32_t P90() const { return Percentile(90); }
    [[nodiscard]] std::int32_t Jitter() const;
    [[nodiscard]] std::int32_t LossPercent() const;

    [[nodiscard]] std::int32_t Samples() const { return _count; }
    [[nodiscard]] std::int32_t Sent() const { return _sent; }
    [[nodiscard]] std::int32_t Received() const { return _received; }
    [[nodiscard]] std::int32_t Paused() const { return _paused; }

private:
    std::array<std::int32_t, Capacity> _samples{};
    std::int32_t _count = 0;
    std::int32_t _next = 0;
    std::int32_t _sent = 0;
    std::int32_t _received = 0;
    std::int32_t _paused = 0;
};

// How many ticks the local race must lead the relay by, so that inputs arrive before their tick closes.
namespace NetTiming
{
constexpr double TickMs = 1000.0 / 60.0;
constexpr double MarginMs = 8;
constexpr std::int32_t LeadMarginTicks = 2;
constexpr std::int32_t MinFloorSamples = 10;

[[nodiscard]] std::int32_t ServerLeadTicks(std::int32_t rttMs);
[[nodiscard]] std::int32_t LeadFloorForRtt(std::int32_t rttMs);
}

// How smoothly an online race ran on this device, for the one line that the log keeps of it.
class SmoothnessStats
{
public:
    static constexpr float VisibleMeters = 0.3f;
    static constexpr double EventWindowSeconds = 1.0;
    static constexpr std::size_t SampleCapacity = 4096;

    std::int32_t Frames = 0;
    std::int32_t Corrections = 0;
    double CorrectionSumX = 0; // metres
    std::int32_t Visible = 0;
    float MaxCorrection = 0; // metres
    std::int32_t ScaleEvents = 0;
    std::int32_t EventCatchUps = 0;
    std::int32_t EventMaxBurst = 0;
    std::int32_t EventMaxDeficit = 0;
    std::int32_t MaxBurst = 0;
    std::int32_t DeepBursts = 0;

    SmoothnessStats() { _samples.reserve(SampleCapacity); }

    void Tick(double now, bool scaled); // unscaled seconds; scaled: a moment of slow motion
    void OnStep(double now, std::int32_t deficit, std::int32_t steps);
    void OnCorrection(float dx, float dy);
    void AppendTo(std::string& text, double minutes) const;
    [[nodiscard]] double MetersPerFrame() const { return Frames > 0 ? CorrectionSumX / Frames : 0; }
    [[nodiscard]] static float Percentile(std::span<const float> sorted, double q);

private:
    std::vector<float> _samples;
    bool _wasScaled = false;
    double _windowEnd = -std::numeric_limits<double>::infinity();
};

// The fingerprint of the rules that a race is run by: only builds with the same one may race each other.
namespace TuningHash
{
constexpr std::int32_t LayoutVersion = 6;

[[nodiscard]] std::uint32_t Fields(const MovementParams& params);
[[nodiscard]] std::uint32_t Of(const MovementParams& params, std::string_view levelsJson,
                               std::int32_t layoutVersion = LayoutVersion);
[[nodiscard]] bool Compatible(std::uint32_t client, std::uint32_t server); // 0 is compatible with all
}
}

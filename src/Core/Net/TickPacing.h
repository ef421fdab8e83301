#pragma once

#include <array>
#include <cstdint>

namespace Tornik::Core::Net
{
// Chooses the lead: how many ticks the local race runs ahead of the confirmed inputs. Late own inputs raise it at once,
// only a long calm lowers it again.
class DelayGovernor
{
public:
    static constexpr std::int32_t Window = 120;
    static constexpr std::int32_t MaxCalmWindows = 40;
    static constexpr std::int32_t MaxRaisePerWindow = 3;

    struct Settings
    {
        std::int32_t Min = 1;
        std::int32_t Max = 30;
        std::int32_t RaiseStalls = 4; // late ticks in a window that raise the lead
        std::int32_t RaiseStreak = 3; // late ticks in a row that do; 0 never
        std::int32_t CalmWindows = 8; // in a row, before it is lowered
    };

    DelayGovernor(std::int32_t initial, const Settings& settings);

    bool Observe(bool stepped);        // false: the own input of this tick came too late. Whether the lead changed
    bool SetFloor(std::int32_t floor); // whether that raised the lead

    [[nodiscard]] std::int32_t Delay() const { return _delay; }
    [[nodiscard]] std::int32_t Floor() const { return _floor; }
    [[nodiscard]] std::int32_t TotalStalls() const { return _totalStalls; }
    [[nodiscard]] std::int32_t Raises() const { return _raises; }
    [[nodiscard]] std::int32_t Reverts() const { return _reverts; }

private:
    bool EndWindow();

    Settings _settings;
    std::int32_t _delay;
    std::int32_t _floor = 0;
    std::int32_t _observed = 0;
    std::int32_t _stalls = 0;
    std::int32_t _streak = 0;
    std::int32_t _longestStreak = 0;
    std::int32_t _calmWindows = 0;
    std::int32_t _calmRequired;
    bool _trial = false; // the last window lowered the lead
    std::int32_t _totalStalls = 0;
    std::int32_t _raises = 0;
    std::int32_t _reverts = 0;
};

// Keeps the local race at its lead by skipping a frame or stepping two ticks now and then, spread so that nobody sees
// it.
class TimeSync
{
public:
    static constexpr std::int32_t WindowSize = 40;
    static constexpr std::int32_t RecommendationInterval = 240;
    static constexpr std::int32_t MinAdjust = 3;
    static constexpr std::int32_t MaxAdjust = 9;
    static constexpr std::int32_t LowBand = 2;
    static constexpr std::int32_t LowSpread = 10;
    static constexpr std::int32_t DeepDeficit = 12;
    static constexpr std::int32_t DeepCatchUpPerFrame = 30;

    std::int32_t Advance(std::int32_t lead, std::int32_t target, bool lateOwn); // ticks to step in this frame
    void Schedule(std::int32_t frames, std::int32_t spread); // below 0: frames to skip; above 0: extra ticks
    void Reset();

    [[nodiscard]] float Average() const
    {
        return _count == 0 ? 0 : static_cast<float>(_sum) / static_cast<float>(_count);
    }
    [[nodiscard]] std::int32_t Adjustments() const { return _adjustments; }
    [[nodiscard]] std::int32_t Skips() const { return _skips; }
    [[nodiscard]] std::int32_t Extras() const { return _extras; }
    [[nodiscard]] std::int32_t Reversals() const { return _reversals; }

private:
    void AddSample(std::int32_t lead);
    void Decide(float excess);
    std::int32_t NextStep();

    std::array<std::int32_t, WindowSize> _window{};
    std::int32_t _count = 0;
    std::int32_t _frame = 0;
    std::int32_t _sum = 0;
    std::int32_t _nextDecision = RecommendationInterval;
    std::int32_t _pending = 0;
    std::int32_t _spread = 0;
    std::int32_t _sinceLast = 0;
    std::int32_t _lastSign = 0;
    std::int32_t _adjustments = 0;
    std::int32_t _skips = 0;
    std::int32_t _extras = 0;
    std::int32_t _reversals = 0;
};
}

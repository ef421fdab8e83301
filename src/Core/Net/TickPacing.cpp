#include "Core/Net/TickPacing.h"

#include <algorithm>

#include "Base/Numbers.h"

namespace Tornik::Core::Net
{
DelayGovernor::DelayGovernor(std::int32_t initial, const Settings& settings)
    : _settings(settings), _delay(std::clamp(initial, settings.Min, settings.Max)), _calmRequired(settings.CalmWindows)
{
}

bool DelayGovernor::Observe(bool stepped)
{
    ++_observed;
    if (stepped)
        _streak = 0;
    else
    {
        ++_totalStalls;
        ++_stalls;
        ++_streak;
        _longestStreak = std::max(_longestStreak, _streak);
    }
    return _observed >= Window && EndWindow();
}

bool DelayGovernor::EndWindow()
{
    const std::int32_t before = _delay;
    const bool late =
        _stalls >= _settings.RaiseStalls || (_settings.RaiseStreak > 0 && _longestStreak >= _settings.RaiseStreak);
    if (late)
    {
        // A raise right after a lowering: the lower lead was a mistake, so the next try waits twice as long.
        if (_trial)
        {
            _calmRequired = std::min(_calmRequired * 2, MaxCalmWindows);
            ++_reverts;
        }
        else
            _calmRequired = _settings.CalmWindows;
        _delay = std::min(_settings.Max, _delay + std::clamp(_longestStreak, 1, MaxRaisePerWindow));
        _calmWindows = 0;
        _raises += _delay != before ? 1 : 0;
    }
    else if (++_calmWindows >= _calmRequired)
    {
        _delay = std::max({_settings.Min, _floor, _delay - 1});
        _calmWindows = 0;
    }
    _observed = 0;
    _stalls = 0;
    _longestStreak = 0;
    _trial = _delay < before;
    return _delay != before;
}

bool DelayGovernor::SetFloor(std::int32_t floor)
{
    _floor = std::clamp(floor, _settings.Min, _settings.Max);
    if (_delay >= _floor)
        return false;
    _delay = _floor;
    _calmWindows = 0;
    _trial = false;
    return true;
}

void TimeSync::AddSample(std::int32_t lead)
{
    std::int32_t& slot = _window[static_cast<std::size_t>(_frame % WindowSize)];
    _sum += lead - (_count == WindowSize ? slot : 0);
    slot = lead;
    _count = std::min(_count + 1, WindowSize);
    ++_frame;
}

std::int32_t TimeSync::Advance(std::int32_t lead, std::int32_t target, bool lateOwn)
{
    AddSample(lead);
    if (lead < target - DeepDeficit)
    {
        _pending = 0;
        return std::min(DeepCatchUpPerFrame, target - lead);
    }
    const float excess = Average() - static_cast<float>(target);
    if (excess < -0.5f && lateOwn && _pending <= 0)
        Schedule(CeilToInt(-excess), LowSpread);
    if (_frame >= _nextDecision && _count == WindowSize)
    {
        _nextDecision = _frame + RecommendationInterval;
        Decide(excess);
    }
    return NextStep();
}

void TimeSync::Decide(float excess)
{
    const std::int32_t half = RoundAwayFromZeroToInt(static_cast<double>(excess) / 2);
    if (half >= MinAdjust)
    {
        const std::int32_t frames = std::min(MaxAdjust, half);
        Schedule(-frames, std::max(LowSpread, RecommendationInterval / frames));
    }
    else if (excess <= -LowBand)
        Schedule(std::min(MaxAdjust, CeilToInt(-excess)), LowSpread);
    else
        _pending = 0;
}

std::int32_t TimeSync::NextStep()
{
    if (_pending == 0 || ++_sinceLast < _spread)
        return 1;
    _sinceLast = 0;
    if (_pending < 0)
    {
        ++_pending;
        ++_skips;
        return 0;
    }
    --_pending;
    ++_extras;
    return 2;
}

void TimeSync::Schedule(std::int32_t frames, std::int32_t spread)
{
    _pending = frames;
    if (frames == 0)
        return;
    const std::int32_t sign = frames < 0 ? -1 : 1;
    _reversals += _lastSign == -sign ? 1 : 0;
    _lastSign = sign;
    _spread = spread;
    _sinceLast = 0;
    ++_adjustments;
}

void TimeSync::Reset()
{
    _window = {};
    _count = 0;
    _frame = 0;
    _sum = 0;
    _pending = 0;
    _spread = 0;
    _sinceLast = 0;
    _nextDecision = RecommendationInterval;
}
}

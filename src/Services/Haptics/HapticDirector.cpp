/*
 * Answers each request with a chain of checks and passes on to the backend only what gets through.
 * The last starts, the end of the current cue and a ring of spent energy are the memory that these
 * checks read. Start writes all of it, and an escalation changes only the current step. Times are
 * in seconds, tunings in milliseconds.
 */
#include "Services/Haptics/HapticDirector.h"

#include <algorithm>
#include <cmath>

namespace Tornik::Services
{
namespace
{
double Seconds(float ms)
{
    return static_cast<double>(ms) / 1000;
}
}

std::int32_t HapticSteps::Nearest(std::span<const float> steps, float scale)
{
    if (scale >= steps.front())
        return 0;
    if (scale <= steps.back())
        return static_cast<std::int32_t>(steps.size()) - 1;
    const auto distance = [scale](float step) { return std::abs(std::log(step) - std::log(scale)); };
    return static_cast<std::int32_t>(std::ranges::min_element(steps, {}, distance) - steps.begin());
}

// The cues are only viewed, so they must outlive the director and keep their number, for which
// _lastStart is sized once.
HapticDirector::HapticDirector(std::span<const HapticCue> cues, const HapticDirectorTuning& tuning,
                               IHapticBackend* backend)
    : _cues(cues), _tuning(tuning), _backend(backend), _lastStart(cues.size(), Never)
{
}

HapticResult HapticDirector::Request(std::int32_t slot, float scale, double now, bool oneShot)
{
    if (slot < 0 || slot >= SlotCount() || !_backend || !_backend->Supported())
        return HapticResult::Unsupported;
    if (!Enabled)
        return HapticResult::Disabled;
    if (!Foreground)
        return HapticResult::Background;
    if (!_backend->CanPlay(slot))
        return HapticResult::Silent;
    const std::int32_t step = StepFor(slot, scale, now);
    // Comes before the guard and the ranks, because a cue that still plays may grow stronger
    // without starting again.
    if (IsRestart(slot, now))
        return Escalate(slot, step, now);

    const std::int32_t priority = Cue(slot).Priority;
    // Counts from the end of the first-rank cue, so it covers the cue itself and 200 ms more.
    // Before the first one the end is minus infinity and blocks nothing.
    if (priority > 0 && now < _firstRankEnd + Seconds(_tuning.P0GuardMs))
        return HapticResult::Guard;
    // A lower number matters more. Cues of equal rank may replace each other.
    if (const std::int32_t playing = Playing(now); playing >= 0 && Cue(playing).Priority < priority)
        return HapticResult::Priority;

    if (step < 0)
        return HapticResult::Silent;
    _backend->Play(slot, step, oneShot);
    Start(slot, step, now);
    return HapticResult::Played;
}

std::int32_t HapticDirector::StepFor(std::int32_t slot, float scale, double now) const
{
    float strength = Strength * scale;
    // Over budget, a strength of 1 becomes 0.7 and is played at step 1 instead of 0.
    if (Cue(slot).Priority >= 2 && EnergyInWindow(now) > _tuning.EnergyBudget)
        strength *= _tuning.StepDown;
    return strength > 0 ? HapticSteps::Nearest(_tuning.Steps, strength) : -1; // also for what is no number
}

bool HapticDirector::IsRestart(std::int32_t slot, double now) const
{
    const HapticCue& cue = Cue(slot);
    // A cue of 110 ms without a cooldown may start again after 160 ms. A cooldown of 500 would
    // make it 500.
    const float interval = std::max(cue.LengthMs + _tuning.RestartGapMs, cue.CooldownMs);
    return now - _lastStart[static_cast<std::size_t>(slot)] < Seconds(interval);
}

// Only who asks for more gets more: a cue that is offered in every frame stays as strong as it's meant.
HapticResult HapticDirector::Escalate(std::int32_t slot, std::int32_t step, double now)
{
    // A smaller step is a stronger one, so only a lower number passes.
    if (Playing(now) != slot || !_backend->SupportsEscalation() || step < 0 || step >= _currentStep)
        return HapticResult::Restart;
    _currentStep = step;
    _backend->Escalate(slot, step);
    return HapticResult::Escalated;
}

void HapticDirector::Start(std::int32_t slot, std::int32_t step, double now)
{
    const HapticCue& cue = Cue(slot);
    _current = slot;
    _currentStep = step;
    _currentEnd = now + Seconds(cue.LengthMs);
    _lastStart[static_cast<std::size_t>(slot)] = now;
    if (cue.Priority == 0)
        _firstRankEnd = _currentEnd;
    // Booked at the strength played: an energy of 0.2 at step 2 costs 0.1. After 32 starts the
    // oldest entry is overwritten.
    _spent[_nextSpend] = {now, cue.Energy * _tuning.Steps[static_cast<std::size_t>(step)]};
    _nextSpend = (_nextSpend + 1) % _spent.size();
}

float HapticDirector::EnergyInWindow(double now) const
{
    float sum = 0;
    for (const Spend& spend : _spent)
        if (spend.At > now - Seconds(_tuning.EnergyWindowMs) && spend.At <= now)
            sum += spend.Energy;
    return sum;
}

// Clears the guard and the spent energy but keeps _lastStart, so cooldowns go on. With no current
// slot, Playing gives -1 whatever _currentEnd says.
void HapticDirector::Reset()
{
    _current = -1;
    _firstRankEnd = Never;
    for (Spend& spend : _spent)
        spend.Energy = 0;
    if (_backend)
        _backend->Stop();
}
}

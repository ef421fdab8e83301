/*
 * Warns of what hasn't reached the runner yet. An ultimate is claimed in the ledger by the tick of
 * its hit, while missile and avalanche go straight to Offer, paced by real time or by the cue
 * itself. A missile gives way to an ultimate that is due.
 */
#include <algorithm>
#include <cmath>

#include "Engine/Math/Vectors.h"
#include "Race/Haptics/HapticRaceWatch.h"

namespace Tornik::Race
{
namespace
{
// Lets a lead that equals the tuned one pass in spite of float error.
constexpr float Rounding = 0.0001f; // seconds

float UltimateLead(const HapticRaceFrame& frame) // seconds
{
    // The current tick counts as well: from tick 61 to a hit at 120 there are 60 ticks.
    return static_cast<float>(frame.UltimateHitTick - frame.RaceTick + 1) / Core::RaceSim::TicksPerSecond;
}
}

void HapticRaceWatch::UltimateWarning(const HapticRaceFrame& frame)
{
    if (frame.UltimateHitTick < 0)
        return;
    const float lead = UltimateLead(frame);
    if (lead <= _tuning.UltimateWarnLead + Rounding && lead >= _tuning.UltimateWarnMinLead)
        Claim(Cue::UltimateWarning, static_cast<std::int32_t>(Cue::UltimateWarning), frame.UltimateHitTick, 0);
}

// Ticks that come faster and stronger the nearer it is.
void HapticRaceWatch::MissileWarning(const HapticRaceFrame& frame, double now)
{
    const bool isUltimateDue = frame.UltimateHitTick >= 0 && UltimateLead(frame) <= _tuning.UltimateWarnLead + Rounding;
    if (frame.MissileKey < 0 || isUltimateDue)
        return;
    // A new threat starts without urgency and may tick at once.
    if (frame.MissileKey != _warning.Key)
        _warning = {.Key = frame.MissileKey};
    const float left = frame.MissileImpactIn;
    if (left > _tuning.MissileWarnWindow || left < _tuning.MissileWarnStopBefore || now < _warning.Next)
        return;
    const float range = std::max(0.01f, _tuning.MissileWarnWindow - _tuning.MissileWarnStopBefore);
    // With a window of 3 s and a stop at 0.5 s, 1.75 s left gives 0.5. For the same missile it
    // never falls, even if the estimate grows again.
    const float urgency =
        std::max(_warning.Urgency, std::min(1.0f, 1 - (left - _tuning.MissileWarnStopBefore) / range));
    _warning.Urgency = urgency;
    Offer(Cue::MissileWarning, Lerp(_tuning.MissileWarnFarScale, 1.0f, urgency));
    _warning.Next =
        now + static_cast<double>(Lerp(_tuning.MissileWarnFarInterval, _tuning.MissileWarnNearInterval, urgency));
}

// Offered all the time: the cue's own length paces it.
void HapticRaceWatch::Avalanche(const HapticRaceFrame& frame)
{
    const float ahead = frame.AvalancheAhead;
    // Negated so that NaN, which stands for no avalanche, returns here too: every comparison with
    // it is false.
    if (!(ahead >= -_tuning.AvalancheRumbleBehind && ahead <= _tuning.AvalancheRumbleAhead))
        return;
    // Each side fades over its own range: with 40 ahead and 10 behind, 20 and -5 both give 0.5.
    const float range = ahead >= 0 ? _tuning.AvalancheRumbleAhead : _tuning.AvalancheRumbleBehind;
    const float closeness = Clamp01(1 - std::abs(ahead) / std::max(0.01f, range));
    Offer(Cue::AvalancheRumble, Lerp(_tuning.AvalancheFarScale, _tuning.AvalancheNearScale, closeness));
}
}

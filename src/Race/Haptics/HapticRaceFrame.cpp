/*
 * Gathers what the haptics need to know about one runner at one moment of the race. Of fills in
 * the plain facts first, then lets the finders add what is about to reach the runner. FindMissile
 * and FindThreat share the same two fields, so the nearer danger stays. The frame holds pointers
 * into the race and the confirmed view, and is valid no longer than they are.
 */
#include "Race/Haptics/HapticRaceFrame.h"

#include <algorithm>
#include <cmath>

#include "Base/Numbers.h"
#include "Core/Race/IConfirmedView.h"
#include "Core/Track/TrackQuery.h"

namespace Tornik::Race
{
namespace
{
float SecondsTo(std::int32_t contactTick, std::int32_t tick)
{
    // The tick of contact itself still lies ahead: contact at 110 seen from 100 is 11 ticks away.
    // One that is past gives 0.
    return static_cast<float>(std::max(0, contactTick - tick + 1)) / Core::RaceSim::TicksPerSecond;
}

void FindMissile(HapticRaceFrame& frame, const Core::ItemSystem& items)
{
    const auto missiles = items.Missiles();
    const auto count = static_cast<std::int32_t>(missiles.size());
    for (std::int32_t slot = 0; slot < count; ++slot)
    {
        const Core::MissileState& missile = missiles[static_cast<std::size_t>(slot)];
        if (!missile.Active || missile.Target != frame.Runner)
            continue;
        const float seconds = SecondsTo(items.MissileContactTick(slot), frame.RaceTick);
        // The soonest missile wins, and of two at the same time the lower slot.
        if (frame.MissileKey >= 0 && seconds >= frame.MissileImpactIn)
            continue;
        frame.MissileImpactIn = seconds;
        // Tells launches apart though slots are used again: with 4 slots, slot 2 launched at tick
        // 100 is 402.
        frame.MissileKey = slot + items.MissileLaunchTick(slot) * count;
    }
}

// Lightning and the like, which is known by the runner it's aimed at.
void FindThreat(HapticRaceFrame& frame, const Core::RunnerState& s)
{
    constexpr std::int32_t NoMissile = 1 << 30;
    if (s.ThreatContactTick < 0 || s.ThreatKind == Core::ItemKind::Missile)
        return;
    const float seconds = SecondsTo(s.ThreatContactTick, frame.RaceTick);
    // At the same time the missile keeps its place.
    if (frame.MissileKey >= 0 && frame.MissileImpactIn <= seconds)
        return;
    frame.MissileImpactIn = seconds;
    // Tick 100, kind 3 and runner 2 make 51200 + 48 + 2 = 51250. The high bit then keeps this
    // apart from the much smaller keys of missiles.
    frame.MissileKey =
        (s.ThreatTriggerTick * 512 + static_cast<std::int32_t>(s.ThreatKind) * 16 + std::max(0, s.ThreatFrom)) |
        NoMissile;
}

void FindUltimate(HapticRaceFrame& frame, const Core::ItemSystem& items)
{
    for (std::int32_t user = 0; user < frame.RunnerCount; ++user)
    {
        // Of the abilities that others have aimed at this runner, the earliest contact stays; a
        // negative tick means none.
        const std::int32_t contact = items.PendingAbilityContactTick(user);
        if (user != frame.Runner && contact >= 0 && items.IsPendingTarget(user, frame.Runner) &&
            (frame.UltimateHitTick < 0 || contact < frame.UltimateHitTick))
            frame.UltimateHitTick = contact;
    }
}

void FindAvalanche(HapticRaceFrame& frame, const Core::RaceSim& race, float x)
{
    for (const Core::HazardSpan& hazard : race.Track().Hazards())
    {
        if (hazard.Kind != Core::HazardKind::Avalanche || !hazard.Active(frame.RaceTick))
            continue;
        // Negative when it is behind. The nearest counts on either side, so -3 replaces 5.
        const float ahead = hazard.X + hazard.XOffset(frame.RaceTick) - x;
        if (!(std::abs(ahead) >= std::abs(frame.AvalancheAhead))) // also when there was none
            frame.AvalancheAhead = ahead;
    }
}
}

HapticRaceFrame HapticRaceFrame::Of(const Core::RaceSim& race, std::int32_t runner,
                                    std::span<const Core::Element> elements, bool muted,
                                    const Core::IConfirmedView* confirmed)
{
    HapticRaceFrame frame;
    frame.RaceTick = race.RaceTick();
    frame.Runner = runner;
    frame.RunnerCount = static_cast<std::int32_t>(race.Entrants().size());
    for (std::int32_t i = 0; i < frame.RunnerCount; ++i)
    {
        const auto index = static_cast<std::size_t>(i);
        frame.Runners[index] = &race.StateOf(index);
        // Without a confirmed view the race's own state stands in for it, with no lag and no
        // events.
        frame.Confirmed[index] = confirmed ? &confirmed->ConfirmedRunner(i) : frame.Runners[index];
    }
    frame.ConfirmedLagTicks = confirmed ? std::max(0, race.Tick() - confirmed->ConfirmedTick()) : 0;
    frame.Elements = elements;
    frame.Events = confirmed ? &confirmed->Events() : nullptr;

    const Core::RunnerState& s = *frame.Runners[static_cast<std::size_t>(runner)];
    frame.Live = race.Started() && !s.Finished && !muted;
    frame.Audible = !race.IsPreview() && !muted;
    // Rounded up, so 2.1 seconds left still count as 3; -1 during the preview.
    frame.Countdown = race.IsPreview() ? -1 : CeilToInt(race.CountdownRemaining());
    frame.Rank = s.Finished ? race.RankOf(runner) : 0;

    const Core::ItemTuning& tuning = race.Items().Tuning();
    frame.LightningFrontStun = tuning.LightningStunSeconds;
    frame.LightningBehindStun = tuning.LightningBehindStunSeconds * tuning.BalloonHitMultiplier;
    frame.GeyserImpulse = tuning.GeyserImpulse;
    frame.Slope = race.Query().SlopeAt(s.X);
    // Has to run before FindThreat, which compares its own time with the missile's.
    FindMissile(frame, race.Items());
    FindThreat(frame, s);
    FindUltimate(frame, race.Items());
    FindAvalanche(frame, race, s.X);
    return frame;
}
}

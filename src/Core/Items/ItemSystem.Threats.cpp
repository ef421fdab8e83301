#include <algorithm>
#include <cmath>
#include <limits>

#include "Base/Numbers.h"
#include "Core/Items/ItemSystem.Search.h"
#include "Core/Race/RunnerSim.h"
#include "Core/Track/TrackQuery.h"

namespace Tornik::Core
{
std::int32_t ItemSystem::DodgeAimBeforeTicks(const ItemTuning& tuning)
{
    return SecondsToTicks(tuning.DodgePerfectSeconds) / 2;
}

// Hammering the button doesn't dodge: a press counts only some time after the one before.
void ItemSystem::RecordDuck(RunnerState& s, std::int32_t tick) const
{
    s.DuckPressTick = tick;
    if (tick >= s.DuckLockUntil)
        s.DodgePressTick = tick;
    s.DuckLockUntil = tick + _dodge.Lock;
}

DodgeResult ItemSystem::TryDodge(std::int32_t runner, std::int32_t contactTick, ItemKind kind, std::int32_t from,
                                 std::int32_t tick)
{
    RunnerState& s = At(runner);
    const std::int32_t press = s.DodgePressTick;
    s.LastThreatTick = tick;
    s.LastThreatOffset = press < 0 ? std::numeric_limits<std::int32_t>::min() : press - contactTick;
    if (press < 0 || press < contactTick - _dodge.Window || press > contactTick + _dodge.Grace)
        return DodgeResult::None;

    ++s.Dodges;
    s.LastDodgeTick = tick;
    s.LastDodgeKind = kind;
    s.LastDodgeFrom = from;
    s.DuckLockUntil = -1;
    s.LastDodgePerfect = press > contactTick - _dodge.Perfect && press <= contactTick;
    if (!s.LastDodgePerfect)
        return DodgeResult::Graze;
    if (press != s.PerfectPressTick) // one press is paid once, however much it dodges
    {
        s.PerfectPressTick = press;
        PerfectDodge(runner);
    }
    return DodgeResult::Perfect;
}

void ItemSystem::PerfectDodge(std::int32_t runner)
{
    RunnerState& s = At(runner);
    const MovementParams& p = _runners[runner]->Params();
    ++s.PerfectDodges;
    s.Combo = std::min(s.Combo + 1, p.ComboMax);
    s.Speed = std::max(s.Speed, std::min(s.Speed * (1 + p.PerfectLandingBonus), p.MaxSpeed));
}

void ItemSystem::QueueThreat(ItemKind kind, std::int32_t owner, std::int32_t target, std::int32_t tick, float value)
{
    ThreatState threat = {.Active = true,
                          .Kind = kind,
                          .Owner = owner,
                          .Target = target,
                          .TriggerTick = tick,
                          .ContactTick = tick + _dodge.Lead,
                          .Value = value};
    if (ThreatState* const free = MakeIn(_state.Threats))
        *free = threat;
    else
    {
        threat.ContactTick = tick;
        ResolveThreat(threat, tick);
    }
}

void ItemSystem::StepThreats(std::int32_t tick)
{
    for (ThreatState& threat : _state.Threats)
    {
        if (threat.Active && tick >= threat.ContactTick + _dodge.Grace)
        {
            threat.Active = false;
            ResolveThreat(threat, tick);
        }
    }
}

void ItemSystem::ResolveThreat(const ThreatState& threat, std::int32_t tick)
{
    RunnerState& s = At(threat.Target);
    const bool hourglass = threat.Kind == ItemKind::Hourglass;
    if (s.Finished)
        return;
    if (s.Transformation == ItemKind::Ghost)
    {
        ++_ghostPasses;
        return;
    }
    if (Absorbs(s) || Immune(s) || (hourglass && RewindTicks(threat.Target, threat.Value, NoCap) < 1))
        return;

    switch (TryDodge(threat.Target, threat.ContactTick, threat.Kind, threat.Owner, tick))
    {
    case DodgeResult::Perfect:
        return;
    case DodgeResult::Graze:
        Graze(threat.Target, threat.Kind,
              hourglass ? std::min(threat.Value, _tuning.DodgeGrazeRewindSeconds) : _tuning.DodgeGrazeRewindSeconds,
              tick, threat.Owner);
        return;
    case DodgeResult::None:
        if (hourglass)
            Rewind(threat.Target, threat.Value, ItemKind::Hourglass, tick, threat.Owner);
        else
            Hit(threat.Target, threat.Kind, threat.Value * BalloonMultiplier(s), tick, threat.Owner);
    }
}

void ItemSystem::StrikeAll(std::int32_t user, std::int32_t tick)
{
    const float userX = At(user).X;
    for (std::int32_t i = 0; i < RacerCount(); ++i)
    {
        if (i != user && !At(i).Finished)
            QueueThreat(ItemKind::Lightning, user, i, tick,
                        At(i).X > userX ? _tuning.LightningStunSeconds : _tuning.LightningBehindStunSeconds);
    }
}

void ItemSystem::UseHourglass(std::int32_t user, std::int32_t tick)
{
    _lastHourglassTick = tick;
    for (std::int32_t i = 0; i < RacerCount(); ++i)
    {
        if (i != user && !At(i).Finished)
            QueueThreat(ItemKind::Hourglass, user, i, tick, _tuning.HourglassRewindSeconds);
    }
}

// At the first of the field; from there, at the next behind.
void ItemSystem::LaunchMissile(std::int32_t owner, std::int32_t tick)
{
    const float x = At(owner).X;
    const std::int32_t target =
        FindRival(owner, [x](const RunnerState& s) { return s.X > x ? std::optional(-s.X) : std::nullopt; });
    if (target < 0)
        FireMissileBack(owner, tick);
    else
        SpawnMissile(x + 1, owner, target, 1, 0, tick, false);
}

void ItemSystem::FireMissileBack(std::int32_t owner, std::int32_t tick)
{
    const float x = At(owner).X;
    const std::int32_t target =
        FindRival(owner, [x](const RunnerState& s) { return s.X < x ? std::optional(-s.X) : std::nullopt; });
    if (target >= 0)
        SpawnMissile(x - 1, owner, target, -1, _tuning.MissileBackStunSeconds, tick, false);
}

void ItemSystem::SpawnMissile(float x, std::int32_t owner, std::int32_t target, float dir, float stun,
                              std::int32_t tick, bool reflected)
{
    if (MissileState* const missile = MakeIn(_state.Missiles))
        *missile = {.Active = true,
                    .X = x,
                    .Owner = owner,
                    .Target = target,
                    .RemainingTicks = MissileLifetimeTicks,
                    .Dir = dir,
                    .Stun = stun,
                    .Reflected = reflected,
                    .ArmTick = tick + _dodge.Lead,
                    .ContactTick = -1};
}

// A missile flies to its target, waits behind it until it's armed, so that every one gives its full warning, and
// strikes.
void ItemSystem::StepMissiles(std::int32_t tick)
{
    for (MissileState& missile : _state.Missiles)
    {
        if (!missile.Active)
            continue;
        if (missile.ContactTick < 0)
            FlyMissile(missile, tick);
        if (!missile.Active || missile.ContactTick < 0)
            continue;
        const RunnerState& target = At(missile.Target);
        if (target.Finished)
        {
            missile.Active = false;
            continue;
        }
        const float gap = tick < missile.ContactTick ? MissileHitRadius + MissileHoldGap : MissileHitRadius;
        missile.X = target.X - missile.Dir * gap;
        if (tick < missile.ContactTick + _dodge.Grace)
            continue;
        missile.Active = false;
        const MissileState landed = missile; // its place is free for the reflection
        LandMissile(landed, tick);
    }
}

void ItemSystem::FlyMissile(MissileState& missile, std::int32_t tick)
{
    const RunnerState& target = At(missile.Target);
    missile.X += missile.Dir * MissileSpeed * TickSeconds;
    --missile.RemainingTicks;
    if (missile.RemainingTicks < 1 || target.Finished || missile.X >= _track.Length())
    {
        missile.Active = false;
        return;
    }
    const bool reached =
        missile.Dir > 0 ? missile.X >= target.X - MissileHitRadius : missile.X <= target.X + MissileHitRadius;
    if (reached)
        missile.ContactTick = std::max(tick, missile.ArmTick);
}

void ItemSystem::LandMissile(const MissileState& missile, std::int32_t tick)
{
    RunnerState& s = At(missile.Target);
    if (s.Transformation == ItemKind::Ghost || s.MagnetGuardRemaining > 0)
        return;
    if (Absorbs(s))
    {
        if (!missile.Reflected)
            ReflectMissile(missile, tick);
        return;
    }
    if (Immune(s))
        return;
    switch (TryDodge(missile.Target, missile.ContactTick, ItemKind::Missile, missile.Owner, tick))
    {
    case DodgeResult::Perfect:
        return;
    case DodgeResult::Graze:
        Graze(missile.Target, ItemKind::Missile, _tuning.DodgeGrazeRewindSeconds, tick, missile.Owner);
        return;
    case DodgeResult::None:
        Hit(missile.Target, ItemKind::Missile,
            (missile.Stun > 0 ? missile.Stun : _tuning.MissileStunSeconds) * BalloonMultiplier(s), tick, missile.Owner);
    }
}

void ItemSystem::ReflectMissile(const MissileState& missile, std::int32_t tick)
{
    ++At(missile.Target).Reflects;
    if (IsRunner(missile.Owner))
        SpawnMissile(missile.X, missile.Target, missile.Owner, At(missile.Owner).X >= missile.X ? 1 : -1, 0, tick,
                     true);
}

std::int32_t ItemSystem::MissileContactTick(std::int32_t slot) const
{
    const MissileState& missile = _state.Missiles[slot];
    if (!missile.Active)
        return -1;
    return missile.ContactTick >= 0 ? missile.ContactTick : EstimateMissileContact(missile, _state.Tick);
}

std::int32_t ItemSystem::EstimateMissileContact(const MissileState& missile, std::int32_t tick) const
{
    const RunnerState& target = At(missile.Target);
    const bool forward = missile.Dir > 0;
    const float closing = forward ? MissileSpeed - target.Speed : target.Speed + MissileSpeed;
    const float gap = forward ? target.X - MissileHitRadius - missile.X : missile.X - target.X - MissileHitRadius;
    const std::int32_t ticks = std::max(0, CeilToInt(gap / std::max(1.0f, closing) / TickSeconds));
    return std::max(tick + ticks, missile.ArmTick);
}

// Protected at its contact already, a runner isn't warned.
bool ItemSystem::ProtectedThrough(const RunnerState& s, ItemKind kind, std::int32_t contact, std::int32_t tick) const
{
    const float seconds = static_cast<float>(contact + _dodge.Grace - tick + 1) / 60;
    return (s.Transformation == ItemKind::Ghost && s.TransformRemaining > seconds) || s.ShieldRemaining > seconds ||
           s.StunRemaining > seconds || s.StunImmune > seconds ||
           (kind == ItemKind::Hourglass && s.RespawnRemaining > seconds);
}

// Names the one attack that each runner is warned of: the first to arrive. One that's shown already stays for as long
// as the other isn't clearly earlier, so that the warning doesn't flicker between two.
void ItemSystem::UpdateIncoming(std::int32_t tick)
{
    struct Shown
    {
        std::int32_t Trigger;
        std::int32_t From;
        ItemKind Kind;
        std::int32_t Contact;
    };
    std::array<Shown, ItemSnapshot::MaxRunners> shown;
    for (std::int32_t i = 0; i < RacerCount(); ++i)
    {
        RunnerState& s = At(i);
        shown[i] = {s.ThreatTriggerTick, s.ThreatFrom, s.ThreatKind, -1};
        s.ThreatContactTick = -1;
        s.ThreatTriggerTick = -1;
        s.ThreatKind = ItemKind::None;
        s.ThreatFrom = -1;
    }
    const auto announce =
        [](RunnerState& s, std::int32_t contact, std::int32_t trigger, ItemKind kind, std::int32_t from)
    {
        s.ThreatContactTick = contact;
        s.ThreatTriggerTick = trigger;
        s.ThreatKind = kind;
        s.ThreatFrom = from;
    };

    const auto incoming =
        [&](std::int32_t victim, std::int32_t contact, std::int32_t trigger, ItemKind kind, std::int32_t from)
    {
        RunnerState& s = At(victim);
        if (s.Finished || ProtectedThrough(s, kind, contact, tick))
            return;
        Shown& before = shown[victim];
        if (trigger == before.Trigger && from == before.From && kind == before.Kind)
            before.Contact = before.Contact < 0 ? contact : std::min(before.Contact, contact);
        if (s.ThreatContactTick < 0 || contact < s.ThreatContactTick)
            announce(s, contact, trigger, kind, from);
    };
    for (const ThreatState& threat : _state.Threats)
    {
        if (threat.Active)
            incoming(threat.Target, threat.ContactTick, threat.TriggerTick, threat.Kind, threat.Owner);
    }
    for (std::int32_t slot = 0; slot < PoolSize; ++slot)
    {
        const MissileState& missile = _state.Missiles[slot];
        if (missile.Active)
            incoming(missile.Target, MissileContactTick(slot), MissileLaunchTick(slot), ItemKind::Missile,
                     missile.Owner);
    }

    for (std::int32_t i = 0; i < RacerCount(); ++i)
    {
        const Shown& before = shown[i];
        if (before.Contact >= 0 && At(i).ThreatContactTick >= before.Contact - _dodge.Grace)
            announce(At(i), before.Contact, before.Trigger, before.Kind, before.From);
    }
}

void ItemSystem::StepDodgeLesson(std::int32_t tick)
{
    constexpr float Behind = 4;
    if (!DodgeLesson || _state.DodgeLessonFired || !IsRunner(DodgeLesson->Target))
        return;
    const RunnerState& target = At(DodgeLesson->Target);
    if (target.Finished || target.X < DodgeLesson->AtX)
        return;
    const std::int32_t owner = Nearest(DodgeLesson->Target, target.X);
    if (owner < 0)
        return;
    _state.DodgeLessonFired = true;
    SpawnMissile(target.X - Behind, owner, DodgeLesson->Target, 1, 0, tick, false);
}

// The nearest rival behind, else the nearest ahead.
std::int32_t ItemSystem::Nearest(std::int32_t target, float x) const
{
    const std::int32_t behind =
        FindRival(target, [x](const RunnerState& s) { return x - s.X >= 0 ? std::optional(x - s.X) : std::nullopt; });
    return behind >= 0 ? behind : FindRival(target, [x](const RunnerState& s) { return std::optional(s.X - x); });
}
}

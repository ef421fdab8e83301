#include <algorithm>
#include <cmath>
#include <utility>

#include "Core/Items/ItemSystem.Search.h"
#include "Core/Race/RunnerSim.h"
#include "Core/Race/Timers.h"

namespace Tornik::Core
{
void ItemSystem::UseMagnet(std::int32_t user)
{
    RunnerState& s = At(user);
    bool anyone = false;
    for (std::int32_t i = 0; i < RacerCount(); ++i)
    {
        RunnerState& rival = At(i);
        const float ahead = rival.X - s.X;
        if (i == user || rival.Finished || ahead <= _tuning.MagnetStopDistance || ahead > _tuning.MagnetRange ||
            rival.Transformation == ItemKind::Ghost)
            continue;
        anyone = true;
        if (Absorbs(rival) || rival.StunImmune > 0)
            continue;
        rival.PulledBy = user;
        rival.PulledRemaining = _tuning.MagnetSeconds;
    }
    if (anyone)
        s.MagnetRemaining = _tuning.MagnetSeconds;
    else
        s.MagnetGuardRemaining = _tuning.MagnetGuardSeconds;
}

void ItemSystem::StepMagnets()
{
    for (std::int32_t i = 0; i < RacerCount(); ++i)
    {
        RunnerState& s = At(i);
        CountDown(s.MagnetRemaining);
        if (s.StunRemaining > 0 || s.Finished)
            s.MagnetRemaining = 0;
    }
    for (std::int32_t i = 0; i < RacerCount(); ++i)
    {
        RunnerState& s = At(i);
        if (s.PulledRemaining <= 0)
            continue;
        CountDown(s.PulledRemaining);
        if (s.PulledBy < 0 || At(s.PulledBy).MagnetRemaining <= 0 || s.Finished ||
            s.Transformation == ItemKind::Ghost || s.X - At(s.PulledBy).X <= _tuning.MagnetStopDistance ||
            s.PulledRemaining <= 0)
        {
            s.PulledRemaining = 0;
            s.PulledBy = -1;
        }
    }
}

std::int32_t ItemSystem::SwapTarget(std::int32_t user) const
{
    const float x = At(user).X;
    return FindRival(user,
                     [&](const RunnerState& s)
                     {
                         const float ahead = s.X - x;
                         const bool inReach = ahead >= _tuning.SwapMinGap && ahead <= _tuning.SwapMaxGap;
                         return inReach && s.Transformation != ItemKind::Ghost && s.RespawnRemaining <= 0
                                    ? std::optional(s.X)
                                    : std::nullopt;
                     });
}

// Two runners change places. Speed, items and all that works on them stay with each.
void ItemSystem::UseSwap(std::int32_t user, std::int32_t tick)
{
    RunnerState& s = At(user);
    const std::int32_t target = SwapTarget(user);
    if (target < 0 || Absorbs(At(target)))
    {
        s.BoostRemaining = std::max(s.BoostRemaining, _tuning.SwapLeaderBoostSeconds);
        return;
    }
    RunnerState& other = At(target);
    _runners[user]->BreakWind();
    _runners[target]->BreakWind();
    const auto exchange = [&](auto RunnerState::*field) { std::swap(s.*field, other.*field); };
    exchange(&RunnerState::X);
    exchange(&RunnerState::Y);
    exchange(&RunnerState::VelY);
    exchange(&RunnerState::Grounded);
    exchange(&RunnerState::JumpsUsed);
    exchange(&RunnerState::HoldTime);
    exchange(&RunnerState::CrestJump);
    exchange(&RunnerState::Sliding);
    exchange(&RunnerState::SlideRemaining);
    exchange(&RunnerState::AirTime);
    exchange(&RunnerState::LedgeIndex);
    exchange(&RunnerState::LastLedge);
    exchange(&RunnerState::LastPadX);
    exchange(&RunnerState::VaultedBarStart);
    exchange(&RunnerState::FerryIndex);
    exchange(&RunnerState::FerryY);
    exchange(&RunnerState::HangFerry);
    exchange(&RunnerState::HangRemaining);
    for (RunnerState* const swapped : {&s, &other})
    {
        swapped->Slamming = false;
        swapped->Vaulting = false;
        ++swapped->SwapsDone;
        swapped->LastSwapTick = tick;
    }
    s.SwappedBy = -1;
    other.SwappedBy = user;
    // No rewind leads back to where the other one came from.
    ClearTrail(user);
    ClearTrail(target);
}

void ItemSystem::UseSeagull(std::int32_t user, std::int32_t tick)
{
    RunnerState& s = At(user);
    const auto rival = [&](bool ahead)
    {
        return FindRival(user,
                         [&](const RunnerState& other) -> std::optional<float>
                         {
                             if (other.Transformation == ItemKind::Ghost || (other.X > s.X) != ahead)
                                 return std::nullopt;
                             return ahead ? other.X : -other.X;
                         });
    };
    std::int32_t target = rival(true);
    const bool fliesAhead = target >= 0 && At(target).X - s.X <= _tuning.GullRange;
    if (!fliesAhead)
    {
        target = rival(false);
        if (target >= 0 && s.X - At(target).X > _tuning.GullRange)
            target = -1;
    }
    ++s.GullsSent;
    s.GullStole = ItemKind::None;
    s.GullTarget = target;
    if (target < 0 || Absorbs(At(target)))
        return;
    if (!StealV5(s, At(target), tick) && fliesAhead)
        Rewind(target, _tuning.GullRewindSeconds, ItemKind::Seagull, tick, user);
}

bool ItemSystem::StealV5(RunnerState& s, RunnerState& target, std::int32_t tick) const
{
    if (target.HeldAttack != ItemKind::None && s.HeldAttack == ItemKind::None)
    {
        s.GullStole = std::exchange(target.HeldAttack, ItemKind::None);
        target.HeldAttackTicks = 0;
    }
    else if (target.HeldItem != ItemKind::None && s.HeldItem == ItemKind::None)
    {
        s.GullStole = std::exchange(target.HeldItem, ItemKind::None);
        target.HeldItemTicks = 0;
        target.MirrorArmed = false;
    }
    else
        return false;
    GiveToSlot(s, s.GullStole, tick);
    return true;
}

// A mirror with nothing to copy waits for something.
void ItemSystem::PressMirror(std::int32_t runner, std::int32_t tick)
{
    RunnerState& s = At(runner);
    if (s.MirrorArmed || CopyMirror(runner, tick))
        return;
    const std::int32_t wait = SecondsToTicks(_tuning.MirrorWaitSeconds);
    s.MirrorArmed = true;
    s.HeldItemTicks = s.HeldItemTicks > 0 ? std::min(s.HeldItemTicks, wait) : wait;
}

void ItemSystem::StepMirror(std::int32_t tick)
{
    for (std::int32_t i = 0; i < RacerCount(); ++i)
    {
        RunnerState& s = At(i);
        if (!s.MirrorArmed)
            continue;
        if (s.HeldItem != ItemKind::Mirror)
            s.MirrorArmed = false;
        else if (!s.Finished)
            CopyMirror(i, tick);
    }
}

bool ItemSystem::CopyMirror(std::int32_t runner, std::int32_t tick)
{
    const std::int32_t target = MirrorTarget(runner);
    if (target < 0)
        return false;
    RunnerState& s = At(runner);
    const ItemKind kind = MirrorCopyOf(s, At(target));
    s.HeldItem = ItemKind::None;
    s.HeldItemTicks = 0;
    s.MirrorArmed = false;
    CountUse(s, tick);
    s.LastMirrored = kind;
    ++s.MirrorsCopied;
    GiveToSlot(s, kind, tick);
    return true;
}

std::int32_t ItemSystem::MirrorTarget(std::int32_t runner) const
{
    if (!IsRunner(runner))
        return -1;
    const RunnerState& s = At(runner);
    return FindRival(runner,
                     [&](const RunnerState& other)
                     {
                         const float distance = std::abs(other.X - s.X);
                         return distance <= _tuning.MirrorRange && MirrorCopyOf(s, other) != ItemKind::None
                                    ? std::optional(distance)
                                    : std::nullopt;
                     });
}

ItemKind ItemSystem::MirrorCopyOf(const RunnerState& me, const RunnerState& other) const
{
    if (other.HeldAttack != ItemKind::None && me.HeldAttack == ItemKind::None)
        return other.HeldAttack;
    return other.HeldItem != ItemKind::Mirror ? other.HeldItem : ItemKind::None;
}
}

#include <algorithm>
#include <bit>

#include "Core/Items/ItemSystem.Search.h"
#include "Core/Track/TrackQuery.h"

namespace Tornik::Core
{
bool ItemSystem::InFinishLock(const RunnerState& state) const
{
    return state.X >= _track.Length() - _finishLockMeters;
}

void ItemSystem::FireAbility(std::int32_t user, std::int32_t tier, std::int32_t tick)
{
    RunnerState& s = At(user);
    ++s.AbilitiesUsed;
    s.SupernovasUsed += tier == 2;
    s.AbilityCooldown = (tier == 2 ? _tuning.SupernovaHitDelaySeconds : _tuning.NovaHitDelaySeconds) + TickSeconds;
    s.LastAbilityTier = tier;
    s.LastAbilityTick = tick;
    _state.LastAbilityTick = tick;
    QueueAbility(user, tier, tick);
}

void ItemSystem::QueueAbility(std::int32_t user, std::int32_t tier, std::int32_t tick)
{
    const bool supernova = tier == 2;
    const std::uint32_t targets = SkillTargets(user, tier);
    if (targets == 0)
    {
        float& boost = At(user).BoostRemaining;
        boost = std::max(boost, supernova ? _tuning.SupernovaLeaderBoostSeconds : _tuning.NovaLeaderBoostSeconds);
        return;
    }
    _state.PendingTier[user] = tier;
    _state.PendingMask[user] = targets;
    _state.PendingTick[user] =
        tick + SecondsToTicks(supernova ? _tuning.SupernovaHitDelaySeconds : _tuning.NovaHitDelaySeconds);
}

std::uint32_t ItemSystem::SkillTargets(std::int32_t user, std::int32_t tier) const
{
    if (!IsRunner(user) || tier <= 0)
        return 0;
    if (tier == 1)
    {
        const std::int32_t target = SingleTarget(user);
        return target < 0 ? 0 : 1u << target;
    }
    std::uint32_t targets = 0;
    for (std::int32_t i = 0; i < RacerCount(); ++i)
        targets |= static_cast<std::uint32_t>(i != user && !At(i).Finished) << i;
    return targets;
}

// The nearest ahead, else the nearest behind.
std::int32_t ItemSystem::SingleTarget(std::int32_t user) const
{
    const float x = At(user).X;
    const std::int32_t ahead =
        FindRival(user, [x](const RunnerState& s) { return s.X - x >= 0 ? std::optional(s.X - x) : std::nullopt; });
    return ahead >= 0 ? ahead : FindRival(user, [x](const RunnerState& s) { return std::optional(x - s.X); });
}

void ItemSystem::StepPendingAbilities(std::int32_t tick)
{
    for (std::int32_t user = 0; user < RacerCount(); ++user)
    {
        if (_state.PendingTier[user] == 0 || tick < _state.PendingTick[user])
            continue;
        const bool supernova = std::exchange(_state.PendingTier[user], 0) == 2;
        const std::uint32_t targets = std::exchange(_state.PendingMask[user], 0);
        const float stun = supernova ? _tuning.SupernovaStunFor(std::popcount(targets)) : _tuning.NovaStunSeconds;
        bool struck = false;
        for (std::int32_t i = 0; i < RacerCount(); ++i)
        {
            if ((targets >> i & 1) != 0 && !At(i).Finished)
                struck |= Strike(i, supernova ? ItemKind::Supernova : ItemKind::Nova, stun, tick, user);
        }
        if (supernova && struck)
        {
            _state.GroundEffectElement = _elements[user];
            _state.GroundEffectUntil = tick + GroundBandTicks;
        }
    }
}

// Answers whether it reached the runner, even one that it can't hurt.
bool ItemSystem::Strike(std::int32_t runner, ItemKind by, float stunSeconds, std::int32_t tick, std::int32_t user)
{
    RunnerState& s = At(runner);
    if (s.Transformation == ItemKind::Ghost)
    {
        ++_ghostPasses;
        return false;
    }
    if (Absorbs(s))
        return false;
    Hit(runner, by, stunSeconds * BalloonMultiplier(s), tick, user);
    return true;
}
}

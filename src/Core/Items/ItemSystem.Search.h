#pragma once

#include <cstddef>
#include <optional>

#include "Core/Items/ItemSystem.h"
#include "Core/Race/RunnerState.h"

// What the files of ItemSystem share.
namespace Tornik::Core
{
template <typename Distance>
std::int32_t ItemSystem::FindRival(std::int32_t user, const Distance& distance) const
{
    std::int32_t best = -1;
    float least = 0;
    for (std::int32_t i = 0; i < RacerCount(); ++i)
    {
        const RunnerState& s = RunnerStateAt(i);
        if (i == user || s.Finished)
            continue;
        const std::optional<float> found = distance(s);
        if (found && (best < 0 || *found < least))
        {
            best = i;
            least = *found;
        }
    }
    return best;
}

// The first free entry of a pool, as new; null when all are taken, and then nothing is made.
template <typename Pool>
auto* MakeIn(Pool& pool)
{
    for (auto& entry : pool)
    {
        if (!entry.Active)
        {
            entry = {};
            entry.Active = true;
            return &entry;
        }
    }
    return static_cast<decltype(pool.data())>(nullptr);
}

inline bool Immune(const RunnerState& s)
{
    return s.StunImmune > 0 || s.StunRemaining > 0;
}

// Whether a shield takes it.
inline bool Absorbs(RunnerState& s)
{
    if (s.ShieldRemaining <= 0)
        return false;
    ++s.ShieldAbsorbs;
    return true;
}
}

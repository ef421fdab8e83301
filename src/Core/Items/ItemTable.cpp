#include "Core/Items/ItemTable.h"

#include <algorithm>
#include <cstddef>

namespace Tornik::Core::ItemTable
{
const ItemTuning& DefaultTuning()
{
    static const ItemTuning tuning;
    return tuning;
}

float Weight(const ItemTuning& tuning, int index, float t)
{
    const auto i = static_cast<std::size_t>(index);
    if (i >= tuning.LeaderWeights.size() || i >= tuning.LastWeights.size())
        return 0;
    return tuning.LeaderWeights[i] + (tuning.LastWeights[i] - tuning.LeaderWeights[i]) * t;
}

std::uint32_t DrawableMask(const ItemTuning& tuning)
{
    std::uint32_t mask = 0;
    for (int i = 0; i < ItemKinds::Count; ++i)
        mask |= static_cast<std::uint32_t>(Weight(tuning, i, 0) > 0 || Weight(tuning, i, 1) > 0) << i;
    return mask;
}

float CatchUp(bool isLeader, float distanceToLeader, const ItemTuning& tuning)
{
    if (isLeader)
        return 0;
    const float part = distanceToLeader <= 0                    ? 0
                       : distanceToLeader >= tuning.FarDistance ? 1
                                                                : distanceToLeader / tuning.FarDistance;
    return tuning.NearCatchUp + part * (1 - tuning.NearCatchUp);
}

ItemKind RollClass(DeterministicRandom& rng, float t, const ItemTuning& tuning, ItemKind exclude, bool defense,
                   std::uint32_t seen)
{
    t = std::clamp(t, 0.0f, 1.0f);
    const auto candidate = [&](int i) { return Kinds[i] != exclude && ItemKinds::IsDefense(Kinds[i]) == defense; };
    const auto isSeen = [&](int i) { return (seen >> i & 1) != 0; };

    float sum = 0;
    float unseen = 0;
    for (int i = 0; i < ItemKinds::Count; ++i)
    {
        if (!candidate(i))
            continue;
        const float weight = Weight(tuning, i, t);
        sum += weight;
        if (!isSeen(i))
            unseen += weight;
    }

    float target = (unseen > 0 ? unseen : sum) * rng.NextFloat();
    ItemKind answer = defense ? ItemKind::Shield : ItemKind::Saw;
    for (int i = 0; i < ItemKinds::Count; ++i)
    {
        const float weight = candidate(i) ? Weight(tuning, i, t) : 0;
        if (weight <= 0 || (unseen > 0 && isSeen(i)))
            continue;
        answer = Kinds[i];
        target -= weight;
        if (target < 0)
            break;
    }
    return answer;
}
}

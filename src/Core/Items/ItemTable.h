#pragma once

#include <array>
#include <cstdint>

#include "Core/Items/ItemKinds.h"
#include "Core/Items/ItemTuning.h"
#include "Core/Race/DeterministicRandom.h"

// What a box gives by chance. The chances shift from those of the leader to those of the last with the roll position,
// from 0 to 1. Masks hold one bit per kind, in the order of the table.
namespace Tornik::Core::ItemTable
{
inline constexpr std::array<ItemKind, ItemKinds::Count> Kinds = {
    ItemKind::Saw,       ItemKind::Trap,       ItemKind::Shield, ItemKind::Rock,      ItemKind::Balloon,
    ItemKind::Ghost,     ItemKind::Lightning,  ItemKind::Boost,  ItemKind::Missile,   ItemKind::Magnet,
    ItemKind::Swap,      ItemKind::Oil,        ItemKind::Spring, ItemKind::BirdFlock, ItemKind::GumRain,
    ItemKind::Hourglass, ItemKind::WindTunnel, ItemKind::Mirror, ItemKind::Door};
inline constexpr std::uint32_t EveryKind = 0xFFFFFFFF;

[[nodiscard]] const ItemTuning& DefaultTuning();

[[nodiscard]] constexpr int KindIndex(ItemKind kind) // -1 for a kind that no box gives by chance
{
    for (int i = 0; i < ItemKinds::Count; ++i)
    {
        if (Kinds[i] == kind)
            return i;
    }
    return -1;
}
[[nodiscard]] constexpr ItemKind KindAt(int index)
{
    return Kinds[index];
}
[[nodiscard]] constexpr int KindCount()
{
    return ItemKinds::Count;
}

[[nodiscard]] float Weight(const ItemTuning& tuning, int index, float t);
[[nodiscard]] inline float Weight(int index, float t)
{
    return Weight(DefaultTuning(), index, t);
}
[[nodiscard]] std::uint32_t DrawableMask(const ItemTuning& tuning);
[[nodiscard]] constexpr std::uint32_t ClassMask(bool defense)
{
    std::uint32_t mask = 0;
    for (int i = 0; i < ItemKinds::Count; ++i)
        mask |= static_cast<std::uint32_t>(ItemKinds::IsDefense(Kinds[i]) == defense) << i;
    return mask;
}

// The roll position of a runner so many metres behind the leader.
[[nodiscard]] float CatchUp(bool isLeader, float distanceToLeader, const ItemTuning& tuning);

// Draws one kind of a class, but never `exclude`, and none of `seen` while there is another. Takes one number.
[[nodiscard]] ItemKind RollClass(DeterministicRandom& rng, float t, const ItemTuning& tuning, ItemKind exclude,
                                 bool defense, std::uint32_t seen = EveryKind);
}

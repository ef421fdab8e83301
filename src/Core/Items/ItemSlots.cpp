/*
 * Works out what happened in a runner's two slots by comparing an earlier Snapshot with the
 * present state, which it leaves unchanged. Take the Snapshot, let the race step, then ask. The
 * slots alone are ambiguous, as a box may refill one that was just emptied, so counters and
 * remaining ticks help to settle the case.
 */
#include "Core/Items/ItemSlots.h"

#include "Core/Items/ItemKinds.h"
#include "Core/Race/RunnerState.h"

namespace Tornik::Core::ItemSlots
{
Snapshot Snapshot::Of(const RunnerState& state)
{
    return {state.HeldItem,    state.HeldAttack, state.HeldItemTicks, state.HeldAttackTicks,
            state.ItemsPicked, state.ItemsUsed,  state.AbilitiesUsed, state.ItemsExpired};
}

bool Boxed(const Snapshot& before, const RunnerState& now, ItemKind slot)
{
    return slot != ItemKind::None && now.ItemsPicked > before.Pickups && slot == now.LastItem;
}

ItemKind UsedItem(const Snapshot& before, const RunnerState& now)
{
    const bool hadPower = before.Power != ItemKind::None;
    const bool hadAttack = before.Attack != ItemKind::None;
    const bool boxedPower = Boxed(before, now, now.HeldItem);
    const bool boxedAttack = Boxed(before, now, now.HeldAttack);
    const bool powerExpired = now.HeldItem == ItemKind::None && before.PowerTicks == 1;
    // A changed slot means a use, unless a box filled it or its item ran out on its last tick.
    if (hadPower && now.HeldItem != before.Power && !powerExpired && !boxedPower)
        return before.Power;
    // The same kind with more ticks than before was given anew, so the old one has gone.
    if (hadAttack && !boxedAttack && (now.HeldAttack != before.Attack || now.HeldAttackTicks > before.AttackTicks))
        return before.Attack;
    if (hadPower && now.HeldItemTicks > before.PowerTicks && !boxedPower)
        return before.Power;
    return hadPower && !(boxedAttack && hadAttack) ? before.Power : before.Attack;
}

ItemKind SwappedOut(const Snapshot& before, const RunnerState& now)
{
    // A use or an expiry in the same span could have emptied the slot before the box filled it.
    if (now.ItemsPicked <= before.Pickups || now.ItemsUsed != before.Used || now.AbilitiesUsed != before.Skills ||
        now.ItemsExpired != before.Expired)
        return ItemKind::None;
    const bool defense = ItemKinds::IsDefense(now.LastItem);
    const ItemKind had = defense ? before.Power : before.Attack;
    const ItemKind has = defense ? now.HeldItem : now.HeldAttack;
    const bool wasExpiring = (defense ? before.PowerTicks : before.AttackTicks) == 1;
    return has == now.LastItem && had != has && !wasExpiring ? had : ItemKind::None;
}
}

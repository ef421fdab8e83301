#pragma once

#include <cstdint>

#include "Core/Items/ItemKind.h"

namespace Tornik::Core
{
struct RunnerState;

// Tells the screen, the speakers and the haptics what happened to a runner's two slots since they last looked.
namespace ItemSlots
{
struct Snapshot
{
    ItemKind Power = ItemKind::None; // the defence slot
    ItemKind Attack = ItemKind::None;
    std::int32_t PowerTicks = 0;
    std::int32_t AttackTicks = 0;
    std::int32_t Pickups = 0;
    std::int32_t Used = 0;
    std::int32_t Skills = 0;
    std::int32_t Expired = 0;

    [[nodiscard]] static Snapshot Of(const RunnerState& state);
};

// Whether a box has filled this slot.
[[nodiscard]] bool Boxed(const Snapshot& before, const RunnerState& now, ItemKind slot);
// Which item was used. Ask once Used has grown.
[[nodiscard]] ItemKind UsedItem(const Snapshot& before, const RunnerState& now);
// What a box has pushed out of a full slot; None without such a loss.
[[nodiscard]] ItemKind SwappedOut(const Snapshot& before, const RunnerState& now);
}
}

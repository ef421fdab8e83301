#include "Race/Hud/RaceHud.h"
#include "Core/Items/ItemKinds.h"
#include "Core/Items/ItemSlots.h"

namespace Tornik::Race
{
using Core::ItemKind;

// The screen flashes for what strikes the player, and for the player's own lightning.
void RaceHud::UpdateFlash(const Core::RunnerState& state)
{
    constexpr float TicksPerSecond = 60;
    const std::int32_t me = _race.PlayerIndex();
    const bool wasInAsh = std::exchange(_isInAsh, state.AshBlindTicks >= 1);
    if (_isInAsh && !wasInAsh)
        _screenFlash->Ash(static_cast<float>(state.AshBlindTicks) / TicksPerSecond);
    if (const Core::RunnerState* const hit = _hits.PollHit(me, me, state, &_race.ConfirmedRunner(me)))
        FlashHit(*hit, hit == &state ? 0 : _race.ConfirmedLagSeconds());
    const std::int32_t mishaps = state.ObstacleHits + state.FallCount;
    if (std::exchange(_seenMishaps, mishaps) < mishaps)
        _screenFlash->Hit();
    if (state.ItemsUsed != _slots.Used && Core::ItemSlots::UsedItem(_slots, state) == ItemKind::Lightning)
        _screenFlash->Lightning();
    _slots = Core::ItemSlots::Snapshot::Of(state);
}

void RaceHud::FlashHit(const Core::RunnerState& hit, float lag)
{
    constexpr float AfterStun = 0.5f; // seconds
    const auto from = static_cast<std::size_t>(hit.LastHitFrom);
    if (Core::ItemKinds::IsSkill(hit.LastHitBy) && from < _race.Elements().size())
        _screenFlash->Element(_race.Elements()[from], hit.StunRemaining + AfterStun - lag);
    else if (hit.LastHitBy == ItemKind::Lightning)
        _screenFlash->Lightning();
    else
        _screenFlash->Hit();
}
}

/*
 * Keeps a slot's button marked as unknown in a race that teaches, until a box cue is due or the
 * slot holds something. Update lets WatchBoxes note the cues first and then sets both classes, so
 * a button appears in the frame of its cue.
 */
#include "Race/Hud/SlotReveal.h"

#include <algorithm>

#include "Core/Items/ItemSystem.h"
#include "Core/Lessons/GuidedRace.h"

namespace Tornik::Race
{
using Core::ItemKind;

SlotReveal::SlotReveal(const RaceController& race, Ui::Element& root) : _race(race)
{
    const auto wrapOf = [&root](const char* name)
    {
        const Ui::Element* const button = root.Find(name);
        return button ? button->Parent() : nullptr;
    };
    if (!race.Teaching())
        return;
    _powerWrap = wrapOf("btn-item");
    _attackWrap = wrapOf("btn-skill");
}

void SlotReveal::Update(const Core::RunnerState& state)
{
    // Both stay null in a race that doesn't teach, so nothing is hidden there.
    if (!_powerWrap || !_attackWrap)
        return;
    WatchBoxes(state);
    _powerWrap->SetClass("control-wrap--unknown", !_isPowerKnown && state.HeldItem == ItemKind::None);
    _attackWrap->SetClass("control-wrap--unknown",
                          !_isAttackKnown && state.HeldAttack == ItemKind::None && state.AbilitiesUsed == 0);
}

void SlotReveal::WatchBoxes(const Core::RunnerState& state)
{
    constexpr float LeadSeconds = 2;
    const Core::ItemSystem& items = _race.Race()->Items();
    const auto& boxes = _race.Race()->Track().ItemBoxes();
    std::int32_t box = state.NextItemBox;
    // Boxes that the tutorial keeps closed are passed over, since they can't teach anything yet.
    while (box < std::ssize(boxes) && items.Tutorial && !items.Tutorial->IsOpen(box))
        ++box;
    if (box >= std::ssize(boxes) || box == _cuedBox)
        return;
    // A speed below 1 counts as 1, so a standing runner causes no division by zero. A box 30 ahead
    // at speed 15 is 2 seconds away, just near enough.
    const float seconds = (boxes[static_cast<std::size_t>(box)] - state.X) / std::max(state.Speed, 1.0f);
    const bool isAttack = items.BoxTypeAt(box) == Core::BoxType::Attack && !_race.Race()->Track().IsForkGround(box);
    if (isAttack && !_isAttackKnown && state.HeldAttack == ItemKind::None && seconds <= LeadSeconds)
        _isAttackKnown = true;
    else if (Core::Lessons::IsSlotCueDue(state.ItemsPicked, state.HeldItem == ItemKind::None, seconds))
        _isPowerKnown = true;
    else
        return;
    // Noted only once a cue was given, so a box that is still too far is tried again in the next
    // frame.
    _cuedBox = box;
    if (OnBoxNear)
        OnBoxNear(isAttack ? SlotButton::Holds::Attack : SlotButton::Holds::Power);
}

void SlotReveal::Forget()
{
    _isPowerKnown = _isAttackKnown = false;
    _cuedBox = -1;
}
}

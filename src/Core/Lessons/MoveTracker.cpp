#include "Core/Lessons/MoveTracker.h"

#include <utility>

#include "Core/Race/RunnerState.h"

namespace Tornik::Core::Lessons
{
namespace
{
constexpr std::int32_t PressWindowTicks = 4;
constexpr std::int32_t SlidePressWindowTicks = 8;

// A press may belong to a tick that is still to come.
bool IsRecent(std::int32_t press, std::int32_t tick, std::int32_t window)
{
    return press >= 0 && tick - press <= window;
}

ItemKind PickedItem(const ItemSlots::Snapshot& before, const RunnerState& now)
{
    if (now.HeldItem != ItemKind::None && now.HeldItem != before.Power)
        return now.HeldItem;
    return now.HeldAttack != ItemKind::None && now.HeldAttack != before.Attack ? now.HeldAttack : now.LastItem;
}
}

void MoveTracker::Reset(const RunnerState& s)
{
    _isPrimed = true;
    _jumpsUsed = s.JumpsUsed;
    _isSlamming = s.Slamming;
    _isSliding = s.Sliding;
    _perfect.Most = s.PerfectLandings;
    _vaults.Most = s.VaultCount;
    _dodges.Most = s.Dodges;
    _picks.Most = s.ItemsPicked;
    _uses.Most = s.ItemsUsed;
    _skills.Most = s.AbilitiesUsed;
    _crashes.Most = s.ObstacleHits;
    _falls.Most = s.FallCount;
    _shields.Most = s.ShieldAbsorbs;
    _slots = ItemSlots::Snapshot::Of(s);
}

void MoveTracker::Poll(const RunnerState& s, std::int32_t raceTick, std::int32_t lastJumpPress,
                       std::int32_t lastDuckPress, std::vector<MoveEvent>& output)
{
    if (!_isPrimed)
        return Reset(s);
    const auto add = [&output](bool isSo, MoveKind kind, ItemKind item = ItemKind::None, std::int32_t tier = 0)
    {
        if (isSo)
            output.push_back({kind, item, tier});
    };

    const std::int32_t jumps = std::exchange(_jumpsUsed, s.JumpsUsed);
    const bool hasPressedJump = IsRecent(lastJumpPress, raceTick, PressWindowTicks);
    add(hasPressedJump && jumps == 0 && s.JumpsUsed == 1, MoveKind::Jump);
    add(hasPressedJump && jumps == 1 && s.JumpsUsed == 2, MoveKind::DoubleJump);
    add(!std::exchange(_isSlamming, s.Slamming) && s.Slamming && !s.Grounded, MoveKind::Slam);
    add(!std::exchange(_isSliding, s.Sliding) && s.Sliding && s.Grounded &&
            IsRecent(lastDuckPress, raceTick, SlidePressWindowTicks),
        MoveKind::Slide);
    add(_perfect.Rose(s.PerfectLandings), MoveKind::PerfectLanding);
    add(_vaults.Rose(s.VaultCount) && s.LastVaultTimed, MoveKind::TimedVault);
    add(_dodges.Rose(s.Dodges), MoveKind::Dodge, s.LastDodgeKind);
    add(_picks.Rose(s.ItemsPicked), MoveKind::ItemPick, PickedItem(_slots, s));
    add(_uses.Rose(s.ItemsUsed), MoveKind::ItemUse, ItemSlots::UsedItem(_slots, s));
    add(_skills.Rose(s.AbilitiesUsed), MoveKind::Skill, ItemKind::None, std::max(1, s.LastAbilityTier));
    add(_crashes.Rose(s.ObstacleHits), MoveKind::Crash);
    add(_falls.Rose(s.FallCount), MoveKind::Fall);
    add(_shields.Rose(s.ShieldAbsorbs), MoveKind::ShieldBlock);
    _slots = ItemSlots::Snapshot::Of(s);
}
}

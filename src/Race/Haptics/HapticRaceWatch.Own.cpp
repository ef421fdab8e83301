/*
 * Finds what the player's runner does and deals out, by setting this frame's states against those
 * of the frame before. A counter that rose or a flag that flipped marks something new, which is
 * claimed under a kind and a tick so that the ledger can refuse a repeat. Race calls Landing first
 * and Moves last, so a balloon's end that Moves notes serves a landing in a later frame.
 */
#include <algorithm>
#include <iterator>
#include <optional>
#include <utility>

#include "Core/Items/ItemKinds.h"
#include "Core/Items/ItemSlots.h"
#include "Engine/Math/Vectors.h"
#include "Race/Haptics/HapticRaceWatch.h"

namespace Tornik::Race
{
using Core::ItemKind;
using Services::HapticCueIds::Combo;

namespace
{
using Cue = Services::HapticCueId;

Cue UseOf(ItemKind item)
{
    constexpr std::pair<ItemKind, Cue> Uses[] = {
        {ItemKind::Rock, Cue::RockForm},       {ItemKind::Balloon, Cue::BalloonForm}, {ItemKind::Ghost, Cue::GhostForm},
        {ItemKind::Boost, Cue::Boost},         {ItemKind::Spring, Cue::SpringLaunch}, {ItemKind::Sled, Cue::SledStart},
        {ItemKind::WindTunnel, Cue::WindPull}, {ItemKind::Mirror, Cue::MirrorCopy},
    };
    const auto* const found = std::ranges::find(Uses, item, &std::pair<ItemKind, Cue>::first);
    return found == std::end(Uses) ? Cue::ItemThrow : found->second;
}
}

void HapticRaceWatch::Landing(const Look& look)
{
    const State& s = look.S;
    const State& before = look.SBefore;
    // Whatever cue a landing gets, it is claimed under one kind, so the same landing can't pass
    // twice as two different cues.
    const auto claim = [&](Cue id, float scale = 1)
    { Claim(id, static_cast<std::int32_t>(Cue::Landing), look.Frame.RaceTick, _tuning.LandDedupeTicks, scale); };
    const bool isPerfect = s.LastLanding == Core::LandingQuality::Perfect;
    // Asked before the perfect landing, so that a perfect slam feels like a slam and not like a
    // combo.
    if (before.Slamming && !before.Grounded)
        return claim(isPerfect ? Cue::SlamPerfect : Cue::SlamLand);
    if (isPerfect)
        return claim(Combo(s.Combo));

    // The speed comes from the frame before, as the landing may have changed it by now: VelY -8
    // gives 8, while rising or standing gives 0.
    const float impact = before.Grounded ? 0 : std::max(0.0f, -before.VelY);
    if (impact < _tuning.LandingMinImpact)
        return;
    const float range = std::max(0.01f, _tuning.LandingHardImpact - _tuning.LandingSoftImpact);
    // Half strength up to the soft impact, full from the hard one: with 4 and 12, an impact of 8
    // gives 0.5 + 0.5 * 0.5 = 0.75.
    const float scale = 0.5f + 0.5f * Clamp01((impact - _tuning.LandingSoftImpact) / range);
    // The first match wins. The balloon's end is used up only when its branch is reached, so
    // landing as a rock doesn't spend it.
    if (s.Transformation == ItemKind::Rock)
        claim(Cue::RockLanding, scale);
    else if (s.SledRemaining > 0 && look.Frame.Slope < _tuning.SledDownhillSlope)
        claim(Cue::SledTick);
    else if (std::exchange(_balloonEndTick, -1) >= 0)
        claim(Cue::BalloonLanding);
    else
        claim(Cue::Landing, scale);
}

// What can still be dodged counts once it's confirmed.
void HapticRaceWatch::Dealt(const Look& look)
{
    const HapticRaceFrame& frame = look.Frame;
    for (std::size_t i = 0; i < static_cast<std::size_t>(frame.RunnerCount); ++i)
    {
        if (static_cast<std::int32_t>(i) == frame.Runner)
            continue;
        const State& rival = *frame.Runners[i];
        // What can't be dodged is looked for in the shown state and felt at once; the call below
        // looks for the rest in the confirmed state. One hit passes only one of the two.
        DealtTo(look, rival, _before[i], false);
        if (rival.PulledBy == frame.Runner && _before[i].PulledBy != frame.Runner)
            ClaimHit(Cue::DealtHit, frame.RaceTick);
        DealtTo(look, *frame.Confirmed[i], _confirmedBefore[i], true);
    }
    if (look.S.GullsSent > look.SBefore.GullsSent && look.S.GullStole != ItemKind::None)
        ClaimHit(Cue::DealtHit, frame.RaceTick);
}

void HapticRaceWatch::DealtTo(const Look& look, const State& now, const State& before, bool dodgeable)
{
    const std::int32_t me = look.Frame.Runner;
    if (now.HitsTaken > before.HitsTaken && Core::ItemKinds::IsDodgeable(now.LastHitBy) == dodgeable &&
        now.LastHitFrom == me && now.LastHitTick >= 0 && !Core::ItemKinds::IsSkill(now.LastHitBy))
        ClaimHit(Cue::DealtHit, now.LastHitTick);
    // A changed RewindTick marks a new rewind; one that went back to a negative value is none.
    if (now.RewindTick != before.RewindTick && Core::ItemKinds::IsDodgeable(now.RewindBy) == dodgeable &&
        now.RewindTick >= 0 && now.RewindFrom == me && now.RewindBy != ItemKind::Snowman)
        ClaimHit(Cue::DealtHit, now.RewindTick);
}

void HapticRaceWatch::CastSkill(const Look& look, const State& cast)
{
    const auto me = static_cast<std::size_t>(look.Frame.Runner);
    const auto element = me < look.Frame.Elements.size() ? look.Frame.Elements[me] : Core::Element{};
    const bool isSuper = cast.LastAbilityTier == Core::ItemKinds::SuperTier;
    ClaimHit(isSuper ? Cue::OwnUltimate : Services::HapticCueIds::Cast(element), cast.LastAbilityTick);
}

void HapticRaceWatch::Items(const Look& look)
{
    const State& s = look.S;
    const State& before = look.SBefore;
    if (s.ItemsUsed <= before.ItemsUsed)
        return;
    const ItemKind item = Core::ItemSlots::UsedItem(Core::ItemSlots::Snapshot::Of(before), s);
    // A door is felt in Moves, and a swap that went through comes as an event in Race. A swap
    // without a new LastSwapTick is felt as a throw, having no row in UseOf.
    const bool isFeltOtherwise =
        item == ItemKind::Door || (item == ItemKind::Swap && s.LastSwapTick != before.LastSwapTick);
    if (!isFeltOtherwise)
        ClaimMove(UseOf(item), look.Frame.RaceTick);
}

void HapticRaceWatch::Moves(const Look& look)
{
    const State& s = look.S;
    const State& before = look.SBefore;
    const std::int32_t tick = look.Frame.RaceTick;
    const float impulse = look.Frame.GeyserImpulse;
    // Nothing counts geyser launches, so one is inferred: fresh immunity without a hit, in the
    // air, rising fast enough. With an impulse of 20 and a factor of 0.8, VelY must reach 16. Its
    // own kind keeps it apart from the spring item, which has the same cue.
    if (s.HazardImmuneTicks > before.HazardImmuneTicks && !look.WasHit && !s.Grounded && impulse > 0 &&
        s.VelY >= impulse * _tuning.GeyserLiftFactor)
        Claim(Cue::SpringLaunch, Geyser, tick, _tuning.HitDedupeTicks);
    // Only a balloon that ran out counts here; one that popped is told by Hit or Mishaps.
    if (before.Transformation == ItemKind::Balloon && s.Transformation == ItemKind::None &&
        s.BalloonPops == before.BalloonPops)
    {
        ClaimMove(Cue::BalloonEnd, tick);
        _balloonEndTick = tick;
    }
    if (s.Slamming && !before.Slamming && !s.Grounded)
        ClaimMove(Cue::SlamStart, tick);
    // The cue varies with the combo, so the claim goes by Vault: the same vault with another combo
    // is still a repeat.
    if (s.VaultCount > before.VaultCount && s.LastVaultTimed)
        Claim(Combo(s.Combo), Vault, tick, _tuning.LandDedupeTicks);
    if (s.Dodges > before.Dodges)
        Claim(s.LastDodgePerfect ? Combo(s.Combo) : Cue::ShieldAbsorb, Dodge, s.LastDodgeTick, _tuning.HitDedupeTicks);
    if (s.ItemsPicked > before.ItemsPicked)
        ClaimMove(Cue::Pickup, tick);
    if (s.HangFerry >= 0 && before.HangFerry < 0)
        ClaimMove(Cue::TramGrab, tick);
    if (s.WindPhase == 2 && before.WindPhase == 1)
        ClaimMove(Cue::WindLaunch, tick);
    // If an item was used in the same frame, Items has already claimed a cue for it.
    if (s.MirrorArmed && !before.MirrorArmed && s.ItemsUsed == before.ItemsUsed)
        ClaimMove(Cue::MirrorArm, tick);
    if (s.DoorsTaken > before.DoorsTaken)
        ClaimMove(Cue::DoorPass, tick);
}
}

/*
 * Puts a ring around each runner that a pending ability is going to strike: the player, if a
 * rival's is coming, and the rivals, if the player's own is. Update picks the attacker and decides
 * for every entrant, Place sets the ring, and Name shows the attacker's face and ability on the
 * player's. The rings are stored by entrant, so an index serves for rings, views and states alike.
 */
#include "Race/Hud/AbilityLocks.h"

#include <algorithm>
#include <cmath>

#include "Core/Items/ItemKinds.h"
#include "Core/Items/ItemSystem.h"
#include "Engine/Clock.h"
#include "Kit/Kit.h"
#include "Kit/Portrait.h"
#include "Race/Hud/CallOuts.h"
#include "Race/Hud/RunnerRing.h"
#include "Runner/RunnerView.h"

namespace Tornik::Race
{
using Core::ItemKinds::SuperTier;
using UI::Kit::Box;

AbilityLocks::AbilityLocks(const RaceStage& stage, Ui::Element& root) : _stage(stage)
{
    Ui::Element* const layer = root.Find("race-tags");
    // Leaves _rings empty, which makes Update do nothing.
    if (!layer || !stage.Race())
        return;
    for (std::int32_t entrant = 0; entrant < static_cast<std::int32_t>(stage.Race()->Entrants().size()); ++entrant)
    {
        Ui::Element* const ring = _rings.emplace_back(Box(*layer, "hud-ring hud-lock fit-ok hidden"));
        if (entrant != stage.Player)
            continue;
        ring->AddClass("hud-lock--me");
        _face = Box(*Box(*ring, "face hud-lock__face"), "face__art");
        _name = UI::Kit::Text(*ring, {}, "hud-lock__name", true);
    }
}

void AbilityLocks::Update()
{
    if (_rings.empty())
        return;
    const std::int32_t me = _stage.Player;
    const std::int32_t attacker = NextAttacker();
    const bool isMine = _stage.Race()->Started() && _stage.Race()->Items().PendingAbilityTier(me) > 0;
    // The player's ring depends on the nearest attacker, the others on the player's own ability.
    for (std::int32_t entrant = 0; entrant < static_cast<std::int32_t>(_rings.size()); ++entrant)
        Place(entrant, entrant == me ? attacker >= 0 && IsStruck(me, attacker) : isMine && IsStruck(entrant, me));
    if (attacker >= 0)
        Name(attacker);
    _name->SetClass("hidden", _stage.PlayerSim()->State().ThreatContactTick >= 0); // below the ring one ducks by
}

// Whose ability reaches the player first.
std::int32_t AbilityLocks::NextAttacker() const
{
    const Core::ItemSystem& items = _stage.Race()->Items();
    const std::int32_t me = _stage.Player;
    std::int32_t found = -1;
    // Before the start the loop doesn't run and the result is -1. If two arrive at the same tick,
    // the lower entrant is kept.
    for (std::int32_t other = 0; _stage.Race()->Started() && other < static_cast<std::int32_t>(_rings.size()); ++other)
        if (other != me && items.PendingAbilityTier(other) > 0 && items.IsPendingTarget(other, me) &&
            (found < 0 || items.PendingAbilityContactTick(other) < items.PendingAbilityContactTick(found)))
            found = other;
    return found;
}

// Not whoever will still be safe by then.
bool AbilityLocks::IsStruck(std::int32_t entrant, std::int32_t by) const
{
    const Core::ItemSystem& items = _stage.Race()->Items();
    if (!items.IsPendingTarget(by, entrant))
        return false;
    const Core::RunnerState& state = _stage.Race()->StateOf(entrant);
    const float left = static_cast<float>(items.PendingAbilityContactTick(by) - _stage.Race()->RaceTick()) /
                       Core::RaceSim::TicksPerSecond;
    // What remains of any other transformation doesn't protect and isn't counted.
    const float ghost = state.Transformation == Core::ItemKind::Ghost ? state.TransformRemaining : 0;
    // All of these run from now on, so the longest decides: a shield of 1.5 s is over for a
    // contact in 1.5 s, but one of 1.6 s still holds.
    return std::max({ghost, state.ShieldRemaining, state.StunRemaining, state.StunImmune}) <= left;
}

void AbilityLocks::Place(std::int32_t entrant, bool isShown)
{
    constexpr float Metres = 1.9f;
    constexpr float Mark = 0.72f; // of that, around others
    constexpr float Pulse = 0.05f;
    constexpr double PulseRate = 9; // radians per second
    const auto index = static_cast<std::size_t>(entrant);
    // The pulse swings by 5% either way, so a ring around another runner peaks at 0.72 * 1.05 =
    // 0.756 of the size.
    const float share = (entrant == _stage.Player ? 1 : Mark) *
                        (1 + Pulse * static_cast<float>(std::sin(Clock::Frame().Real * PulseRate)));
    PlaceRing(*_rings[index], isShown ? _stage.Views()[index] : nullptr, Metres, share);
}

void AbilityLocks::Name(std::int32_t attacker)
{
    const std::int32_t tier = _stage.Race()->Items().PendingAbilityTier(attacker);
    // One number for attacker and tier, so that text and face are set only when either changes. If
    // SuperTier were 3, attacker 2 with tier 1 would give 2 * 4 + 1 = 9.
    const std::int32_t ability = attacker * (SuperTier + 1) + tier;
    if (std::exchange(_namedFor, ability) == ability)
        return;
    const Services::ElementTheme theme = _stage.ThemeOf(attacker);
    _name->SetText(CallOuts::OfAbility(theme, tier == SuperTier));
    UI::Portrait::SetFace(_face, static_cast<std::int32_t>(theme.Element));
}
}

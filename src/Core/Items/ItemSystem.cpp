/*
 * Works the two item slots of each runner from press to effect. HandleInput latches presses into
 * _state, so it has to run before the Step that should see them. Step then goes through the
 * runners: timers run down, held items expire, and a press empties a slot and lets UseKind apply
 * the effect. Only after that does it advance what lies or flies on the course.
 */
#include "Core/Items/ItemSystem.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Base/Errors.h"
#include "Base/Numbers.h"
#include "Core/Items/AbilityScale.h"
#include "Core/Items/ItemSystem.Search.h"
#include "Core/Race/ElementAssignment.h"
#include "Core/Race/RunnerSim.h"
#include "Core/Race/Timers.h"
#include "Core/Track/TrackQuery.h"

namespace Tornik::Core
{
ItemSystem::ItemSystem(const TrackQuery& track, std::vector<RunnerSim*> runners, std::uint32_t seed,
                       RankFunction rankOf, std::optional<ItemTuning> tuning, std::vector<Element> elements)
    : _tuning(tuning ? std::move(*tuning) : ItemTuning{}), _track(track), _runners(std::move(runners)),
      _elements(std::move(elements)), _rankOf(std::move(rankOf)),
      _finishLockMeters(AbilityScale::FinishLockMeters(track.Length(), _tuning)),
      _drawable(ItemTable::DrawableMask(_tuning))
{
    // An empty function would otherwise throw only at the first rank query, in the middle of a
    // race.
    if (!_rankOf)
        throw ArgumentNullError("Siralama gerekli.", "rankOf");
    // Given elements are kept. With two given, runner 2 gets 2 % Count, runner 3 gets 3 % Count
    // and so on.
    for (std::int32_t i = static_cast<std::int32_t>(_elements.size()); i < RacerCount(); ++i)
        _elements.push_back(static_cast<Element>(i % ElementAssignment::Count));
    for (std::int32_t i = 0; i < RacerCount(); ++i)
    {
        // An odd factor modulo 2^32 keeps different indices different, so one race seed gives each
        // runner a seed of its own. Without the + 1, runner 0 would get the bare race seed.
        constexpr std::uint32_t Golden = 2654435769;
        _state.Rng.emplace_back(seed ^ (static_cast<std::uint32_t>(i) + 1) * Golden);
        At(i).AbilityCooldown = 0;
    }
    _state.BoxRespawnTick.resize(_track.ItemBoxes().size());
    // Converted first because Perfect is capped by it: a window of 10 ticks and a perfect time of
    // 14 give a Perfect of 10.
    const std::int32_t window = SecondsToTicks(_tuning.DodgeWindowSeconds);
    _dodge = {.Lead = SecondsToTicks(_tuning.DodgeLeadSeconds),
              .Window = window,
              .Perfect = std::min(window, SecondsToTicks(_tuning.DodgePerfectSeconds)),
              .Grace = SecondsToTicks(_tuning.DodgeGraceSeconds),
              .Lock = SecondsToTicks(_tuning.DodgeLockSeconds)};
}

// Const, yet the state can be changed through it, as it belongs to the RunnerSim. The index isn't
// checked.
RunnerState& ItemSystem::At(std::int32_t runner) const
{
    return _runners[runner]->State();
}

const RunnerState& ItemSystem::RunnerStateAt(std::int32_t runner) const
{
    return At(runner);
}

// The ground is taken at x, not at s.X, so a caller can ask about another spot than the runner's
// own.
bool ItemSystem::OnMainLevel(const RunnerState& s, float x) const
{
    return std::abs(s.Y - _track.HeightAt(x)) <= MainLevelTolerance;
}

float ItemSystem::BalloonMultiplier(const RunnerState& s) const
{
    return s.Transformation == ItemKind::Balloon ? _tuning.BalloonHitMultiplier : 1;
}

// Halves go to the even neighbour: 2.5 ticks become 2, and 3.5 become 4. A time of 0 still gives
// one tick.
std::int32_t ItemSystem::SecondsToTicks(float seconds)
{
    return std::max(1, RoundHalfEvenToInt(seconds / TickSeconds));
}

void ItemSystem::HandleInput(std::int32_t runner, const RunnerInputFrame& frame)
{
    // Or-ed in, so a later frame without the press can't wipe it before Step runs.
    _state.UsePressed[runner] |= frame.ItemPressed;
    _state.DuckPressed[runner] |= frame.SlidePressed || frame.SlamPressed;
    _state.AbilityPressed[runner] |= frame.AbilityPressed;
}

void ItemSystem::Step(std::int32_t tick)
{
    _state.Tick = tick;
    // Lower indices act first within a tick, and all slots are done before the first object on the
    // course moves.
    for (std::int32_t runner = 0; runner < RacerCount(); ++runner)
        StepRunner(runner, tick);

    // The order is part of the race: each of these sees what those before it did.
    StepMirror(tick);
    StepDodgeLesson(tick);
    StepSaws(tick);
    StepMissiles(tick);
    StepThreats(tick);
    StepTraps(tick);
    StepOils(tick);
    StepSnowmen(tick);
    StepBeachBalls(tick);
    StepAshBlind();
    StepMagnets();
    StepV3(tick);
    StepWind();
    StepDoors();
    RecordTrails();
    StepPendingAbilities(tick);
    StepRockShoves(tick);
    StepHazards(tick);
    UpdateIncoming(tick);
}

// Holds expire before presses are looked at, so an item can't be used on the tick its time runs
// out. Pickup comes last: what a box gives now needs a later press.
void ItemSystem::StepRunner(std::int32_t runner, std::int32_t tick)
{
    RunnerState& s = At(runner);
    TickTimers(s);
    // A rank of 0 means no boost waits to be judged. Used at rank 4 and over at rank 2, a boost
    // adds one pass, not two.
    if (s.BoostRankAtUse > 0 && s.BoostRemaining <= 0)
    {
        s.BoostPasses += _rankOf(runner) < s.BoostRankAtUse;
        s.BoostRankAtUse = 0;
    }
    // Recorded before StepMissiles and StepThreats, so this tick's press is known when they run.
    if (std::exchange(_state.DuckPressed[runner], false))
        RecordDuck(s, tick);
    StepHoldTimers(s);
    StepAbility(runner, tick);
    // The latch is cleared even if TryUse refuses, so a press during a lock isn't saved up.
    if (std::exchange(_state.UsePressed[runner], false))
        TryUse(runner, tick);
    TryPickup(runner, tick);
}

void ItemSystem::TickTimers(RunnerState& s)
{
    CountDown(s.StunImmune);
    if (CountDown(s.StunWindow))
        s.StunInWindow = 0;
    if (CountDown(s.TransformRemaining))
        s.Transformation = ItemKind::None;
    CountDown(s.ShieldRemaining);
}

void ItemSystem::StepHoldTimers(RunnerState& s)
{
    // A count of 1 drops to 0 and expires now, while 2 drops to 1 and stays. A held item whose
    // count is already 0 never expires here.
    const auto expires = [&s](ItemKind held, std::int32_t& ticks)
    {
        if (held == ItemKind::None || ticks <= 0 || --ticks > 0)
            return false;
        ++s.ItemsExpired;
        return true;
    };
    if (expires(s.HeldItem, s.HeldItemTicks))
    {
        s.HeldItem = ItemKind::None;
        s.MirrorArmed = false;
    }
    if (expires(s.HeldAttack, s.HeldAttackTicks))
        s.HeldAttack = ItemKind::None;
}

// Looks at the runner's state only for the wind tunnel and the door. For other kinds, finish and
// locks are up to the caller.
bool ItemSystem::CanUse(std::int32_t runner, ItemKind kind) const
{
    if (!IsRunner(runner) || kind == ItemKind::None)
        return false;
    if (kind != ItemKind::WindTunnel && kind != ItemKind::Door)
        return true;
    const RunnerState& s = At(runner);
    if (s.Finished || s.StunRemaining > 0 || s.RespawnRemaining > 0)
        return false;
    if (kind == ItemKind::WindTunnel)
        return WindTargetOf(runner) >= 0;
    return s.WindTarget < 0 && _track.TryDoorExit(DoorEntryX(s), DoorLayerOf(s), _tuning.DoorDistance).has_value();
}

void ItemSystem::TryUse(std::int32_t runner, std::int32_t tick)
{
    RunnerState& s = At(runner);
    if (s.HeldItem == ItemKind::None || s.Finished || s.ItemLockRemaining > 0 || !CanUse(runner, s.HeldItem))
        return;
    // The mirror is still in its slot when PressMirror takes over.
    if (s.HeldItem == ItemKind::Mirror)
    {
        PressMirror(runner, tick);
        return;
    }
    // Emptied before the effect runs, so whatever the effect may put into the slot isn't wiped
    // afterwards.
    const ItemKind kind = std::exchange(s.HeldItem, ItemKind::None);
    s.HeldItemTicks = 0;
    CountUse(s, tick);
    UseKind(runner, tick, kind);
}

void ItemSystem::StepAbility(std::int32_t runner, std::int32_t tick)
{
    RunnerState& s = At(runner);
    // In a tutorial the cooldowns of the other runners stand still too.
    if (s.Finished || (Tutorial && runner != Tutorial->Player))
        return;
    CountDown(s.AbilityCooldown);
    if (std::exchange(_state.AbilityPressed[runner], false))
        TryUseAttack(runner, tick);
}

void ItemSystem::TryUseAttack(std::int32_t runner, std::int32_t tick)
{
    RunnerState& s = At(runner);
    if (s.HeldAttack == ItemKind::None || s.ItemLockRemaining > 0)
        return;
    const bool skill = ItemKinds::IsSkill(s.HeldAttack);
    // Skills also wait for these two, other attacks don't. A refused skill stays in its slot.
    if (skill && (InFinishLock(s) || s.AbilityCooldown > 0))
        return;
    const ItemKind kind = std::exchange(s.HeldAttack, ItemKind::None);
    s.HeldAttackTicks = 0;
    if (skill)
    {
        FireAbility(runner, kind == ItemKind::Supernova ? 2 : 1, tick);
        return;
    }
    CountUse(s, tick);
    UseKind(runner, tick, kind);
}

void ItemSystem::CountUse(RunnerState& s, std::int32_t tick)
{
    ++s.ItemsUsed;
    // Picked up at tick 200, an item counts as held when used at 290, but not at 289. A negative
    // pickup tick means there was none.
    s.ItemsHeldUsed += s.LastPickupTick >= 0 && tick - s.LastPickupTick >= HeldTicks;
}

void ItemSystem::UseKind(std::int32_t runner, std::int32_t tick, ItemKind kind)
{
    RunnerState& s = At(runner);
    // Replaces a running transformation and restarts its time instead of adding to it.
    const auto transform = [&s, kind](float seconds)
    {
        s.Transformation = kind;
        s.TransformRemaining = seconds;
    };
    switch (kind)
    {
    case ItemKind::Saw:
        return SpawnSaw(runner);
    case ItemKind::Trap:
        return SpawnTrap(runner);
    case ItemKind::Shield:
        s.ShieldRemaining = _tuning.ShieldSeconds;
        return;
    case ItemKind::Rock:
        return transform(_tuning.RockSeconds);
    case ItemKind::Balloon:
        s.BalloonBaseY = _track.HeightAt(s.X);
        // Must be asked before transform sets the kind. A second balloon during the first keeps
        // its dive and flap.
        if (s.Transformation != ItemKind::Balloon)
            s.BalloonDive = s.BalloonFlap = 0; // of an earlier one
        return transform(_tuning.BalloonSeconds);
    case ItemKind::Ghost:
        return transform(_tuning.TransformSeconds);
    case ItemKind::Lightning:
        return StrikeAll(runner, tick);
    case ItemKind::Boost:
        s.BoostRemaining = _tuning.BoostSeconds;
        ++s.BoostsUsed;
        // A second boost during the first overwrites this, so the two are judged once, from the
        // later rank.
        s.BoostRankAtUse = _rankOf(runner);
        return;
    case ItemKind::Missile:
        return LaunchMissile(runner, tick);
    case ItemKind::Magnet:
        return UseMagnet(runner);
    case ItemKind::Swap:
        return UseSwap(runner, tick);
    case ItemKind::Oil:
        return SpawnOil(runner);
    case ItemKind::Spring:
        return UseSpringForward(runner);
    case ItemKind::BirdFlock:
        return UseBirdFlock(runner);
    case ItemKind::GumRain:
        return UseGumRain(runner);
    case ItemKind::Hourglass:
        return UseHourglass(runner, tick);
    case ItemKind::Sled:
        s.SledRemaining = _tuning.SledSeconds;
        return;
    case ItemKind::Seagull:
        return UseSeagull(runner, tick);
    case ItemKind::Snowman:
        return SpawnSnowman(runner);
    case ItemKind::BeachBall:
        return ThrowBeachBall(runner);
    case ItemKind::AshCloud:
        return UseAshCloud(runner);
    case ItemKind::WindTunnel:
        return StartWind(runner);
    case ItemKind::Door:
        return OpenDoor(runner);
    // Listed instead of a default, so compilers can warn when a new kind is left out.
    case ItemKind::None:
    case ItemKind::Nova:
    case ItemKind::Supernova:
    case ItemKind::Mirror:
        return; // used in ways of their own
    }
}

std::int32_t ItemSystem::AttackHoldTicks(ItemKind kind) const
{
    return SecondsToTicks(kind == ItemKind::Nova        ? _tuning.V5SkillHoldSeconds
                          : kind == ItemKind::Supernova ? _tuning.V5TripleHoldSeconds
                                                        : _tuning.V5AttackHoldSeconds);
}

void ItemSystem::PutInSlot(RunnerState& s, ItemKind kind) const
{
    // Whatever the slot held is overwritten, and its time starts afresh.
    if (ItemKinds::IsDefense(kind))
    {
        s.HeldItem = kind;
        s.HeldItemTicks = SecondsToTicks(_tuning.V5DefenseHoldSeconds);
        s.MirrorArmed = false;
    }
    else
    {
        s.HeldAttack = kind;
        s.HeldAttackTicks = AttackHoldTicks(kind);
    }
}

void ItemSystem::GiveToSlot(RunnerState& s, ItemKind kind, std::int32_t tick) const
{
    PutInSlot(s, kind);
    s.LastPickupTick = tick;
}

// Never slows a faster rise: at 12 with an impulse of 9, the runner keeps 12. The lift counts as
// the first jump.
void ItemSystem::Lift(RunnerState& s, float impulse)
{
    if (!s.Grounded)
        s.VelY = std::max(s.VelY, 0.0f);
    s.Slamming = false;
    s.Sliding = false;
    s.Grounded = false;
    s.VelY = std::max(s.VelY, impulse);
    s.JumpsUsed = 1;
    s.HoldTime = 0;
    s.CrestJump = false;
}

void ItemSystem::UseSpringForward(std::int32_t runner)
{
    RunnerState& s = At(runner);
    Lift(s, _tuning.SpringImpulse);
    // Has to follow Lift, which sets it to 1.
    s.JumpsUsed = 2;
    s.GlideRemaining = _tuning.SpringGlideSeconds;
    s.Speed = std::max(s.Speed, _runners[runner]->Params().MaxSpeed * _tuning.SpringForwardFactor);
}
}

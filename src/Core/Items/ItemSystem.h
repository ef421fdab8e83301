/*
 * Runs the item play of a race on one ItemSnapshot: HandleInput latches presses into it, Step
 * consumes them and advances everything by a tick, and SaveTo and LoadFrom copy it whole for a
 * rollback. The runners' own states sit in their RunnerSims and aren't part of that copy, so they
 * have to be saved and restored alongside it. The private steps work on both. Many of the queries
 * index straight into storage without a check, so callers have to pass valid runner, box and slot
 * numbers.
 */
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <span>
#include <vector>

#include "Core/Items/BoxType.h"
#include "Core/Items/DodgeResult.h"
#include "Core/Items/ItemKinds.h"
#include "Core/Items/ItemPool.h"
#include "Core/Items/ItemSnapshot.h"
#include "Core/Items/ItemTable.h"
#include "Core/Items/ItemTuning.h"
#include "Core/Race/DodgeLesson.h"
#include "Core/Race/Element.h"
#include "Core/Race/RunnerInputFrame.h"
#include "Core/Race/TutorialRules.h"

namespace Tornik::Core
{
struct MovementParams;
struct RunnerState;
class RunnerSim;
class TrackQuery;

// One race's items: the boxes, every runner's two slots, what items put on the course and do to runners, and the
// hazards of the course, which hurt the same way. Runners go by their entrant index, -1 being nobody.
class ItemSystem
{
public:
    // Taken from ItemSnapshot, so these limits can't drift from those of the saved state.
    static constexpr int PoolSize = ItemSnapshot::PoolSize;
    static constexpr int ThreatPool = ItemSnapshot::ThreatPool;
    static constexpr int BirdPool = ItemSnapshot::BirdPool;
    static constexpr int GumPool = ItemSnapshot::GumPool;
    static constexpr int TrailTicks = ItemSnapshot::TrailTicks;
    static constexpr std::int32_t HeldTicks = 90; // from when an item counts as held for a while

    // Metres.
    static constexpr float PickupRadius = 0.6f;
    // Allowed both ways from the ground: with the ground at 10, runners at 8.5 and 11.5 are on the
    // main level, and one at 12 isn't.
    static constexpr float MainLevelTolerance = 1.6f;
    static constexpr float RunnerHalfWidth = 0.3f;
    static constexpr float DodgeHeight = 0.35f;
    static constexpr float SawSpeed = 16.8f; // per second, as the other speeds
    static constexpr float SawHitRadius = 0.7f;
    static constexpr float TrapRadius = 0.5f;
    static constexpr float SnowmanRadius = 0.6f;
    static constexpr float SnowmanHeight = 1.5f;
    static constexpr float SnowmanDrop = 1.5f; // behind its maker
    static constexpr float RockShoveDistance = 1.2f;
    static constexpr float MissileSpeed = 26;
    static constexpr float MissileHitRadius = 0.4f;
    static constexpr float MissileHoldGap = 0.9f; // where it waits until it's armed
    static constexpr float BeachBallRadius = 0.45f;
    static constexpr float BeachBallSpeed = 18;
    static constexpr float BeachBallStep = 9; // from bounce to bounce
    static constexpr float BeachBallApex = 2.2f;
    static constexpr float BeachBallThrowAhead = 1.5f;
    static constexpr float BirdBandLow = 0.55f; // above the ground
    static constexpr float BirdBandHigh = 1.7f;
    static constexpr float BirdHitRadius = 0.8f;
    static constexpr float GumRadius = 0.7f;
    static constexpr float WindSnowmanRamp = 2.5f;
    static constexpr float DoorReach = 3;
    static constexpr float RewindGapRoom = 8; // of ground that a rewound runner finds ahead

    // These are plain tick counts, so their real length follows TickSeconds. Times from the tuning
    // are in seconds and go through SecondsToTicks instead.
    static constexpr std::int32_t SawLifetimeTicks = 180;
    static constexpr std::int32_t TrapLifetimeTicks = 1200;
    static constexpr std::int32_t OilLifetimeTicks = 600;
    static constexpr std::int32_t SnowmanLifetimeTicks = 480;
    static constexpr std::int32_t MissileLifetimeTicks = 360;
    static constexpr std::int32_t BeachBallLifetimeTicks = 360;
    static constexpr std::int32_t BirdLifetimeTicks = 600;
    static constexpr std::int32_t DropOwnerImmuneTicks = 120; // of traps, oil and snowmen
    static constexpr std::int32_t BeachBallOwnerImmuneTicks = 45;
    static constexpr std::int32_t BeachBallHitImmuneTicks = 30;
    static constexpr std::int32_t HazardImmuneTicks = 90;
    static constexpr std::int32_t GroundBandTicks = 120;

    // 9 m at 18 m/s take 0.5 s. The next two build on it, so a new step or speed still gives an
    // arc with the same apex that lands where the step ends.
    static constexpr float BallFlight = BeachBallStep / BeachBallSpeed; // seconds of one bounce
    // An arc that starts and lands at the same height rises gravity * time squared / 8. Solved for
    // gravity, that is 8 * 2.2 / 0.25 = 70.4 m/s per second.
    static constexpr float BallGravity = 8 * BeachBallApex / (BallFlight * BallFlight);
    // 4 * 2.2 / 0.5 = 17.6 m/s. Gravity uses that up in 0.25 s, half the flight, at an average of
    // 8.8 m/s, which makes the 2.2 m of the apex.
    static constexpr float BallLaunchVy = 4 * BeachBallApex / BallFlight;

    // The rank of a runner, 1 = first, is asked for whenever it's needed.
    using RankFunction = std::function<std::int32_t(std::int32_t runner)>;

    // The track and the runners outlive the system.
    ItemSystem(const TrackQuery& track, std::vector<RunnerSim*> runners, std::uint32_t seed, RankFunction rankOf,
               std::optional<ItemTuning> tuning = {}, std::vector<Element> elements = {});

    // Set by whoever starts the race, before its first tick.
    std::optional<TutorialRules> Tutorial;
    std::optional<ItemPool> Pool; // without one every kind is allowed
    // The type needs its namespace here, because the member of the same name hides it inside the
    // class.
    std::optional<Core::DodgeLesson> DodgeLesson;
    ItemKind SignatureItem = ItemKind::None; // of the level

    // After each runner has moved, and once when all have.
    void HandleInput(std::int32_t runner, const RunnerInputFrame& frame);
    // The tick is compared with absolute ticks kept in the state, such as those in BoxRespawnTick,
    // so after LoadFrom the count has to go on from the loaded state and not from where the race
    // had been.
    void Step(std::int32_t tick);

    // The copy includes presses that are latched but not yet consumed and the random streams of
    // the runners, so a replay from it rolls the same numbers if it gets the same inputs.
    void SaveTo(ItemSnapshot& snapshot) const { snapshot = _state; }
    // Touches neither the runners nor the public settings below the constructor. The runners'
    // states have to be put back to the same tick by the caller.
    void LoadFrom(const ItemSnapshot& snapshot) { _state = snapshot; }

    [[nodiscard]] const ItemTuning& Tuning() const { return _tuning; }
    // This and the spans below are views of the live state, not copies: the next Step or LoadFrom
    // changes what they show.
    [[nodiscard]] std::span<const SawState> Saws() const { return _state.Saws; }
    [[nodiscard]] std::span<const TrapState> Traps() const { return _state.Traps; }
    [[nodiscard]] std::span<const OilState> Oils() const { return _state.Oils; }
    [[nodiscard]] std::span<const MissileState> Missiles() const { return _state.Missiles; }
    [[nodiscard]] std::span<const SnowmanState> Snowmen() const { return _state.Snowmen; }
    [[nodiscard]] std::span<const BeachBallState> BeachBalls() const { return _state.Balls; }
    [[nodiscard]] std::span<const ThreatState> Threats() const { return _state.Threats; }
    [[nodiscard]] std::span<const BirdState> Birds() const { return _state.Birds; }
    [[nodiscard]] std::span<const GumState> Gums() const { return _state.Gums; }
    [[nodiscard]] std::span<const DoorState> Doors() const // by runner
    {
        // Cut down to the runners in the race. The state must hold at least as many doors as there
        // are runners, as first() requires it.
        return std::span(_state.Doors).first(_runners.size());
    }

    // The const covers the pointers, not what they point to: the runners can be changed through
    // this.
    [[nodiscard]] std::span<RunnerSim* const> Runners() const { return _runners; }
    [[nodiscard]] std::int32_t RacerCount() const { return static_cast<std::int32_t>(_runners.size()); }
    [[nodiscard]] const RunnerState& RunnerStateAt(std::int32_t runner) const;
    // Valid for each runner, even if the race was started with fewer elements, since the
    // constructor fills up the rest.
    [[nodiscard]] Element ElementOf(std::int32_t runner) const { return _elements[runner]; }
    // The tick last given to Step, or the one that came with the snapshot after LoadFrom.
    [[nodiscard]] std::int32_t CurrentTick() const { return _state.Tick; }
    [[nodiscard]] std::uint32_t SeenKinds() const { return _state.SeenKinds; }
    [[nodiscard]] std::int32_t LastAbilityTick() const { return _state.LastAbilityTick; }
    // The end itself is no longer part of it: with an end at 300, the effect is on at tick 299 and
    // off at 300.
    [[nodiscard]] bool GroundEffectActive() const { return _state.Tick < _state.GroundEffectUntil; }
    [[nodiscard]] Element GroundEffectElement() const { return _state.GroundEffectElement; }
    [[nodiscard]] bool DodgeLessonFired() const { return _state.DodgeLessonFired; }
    // For effects. A rollback doesn't take these back.
    [[nodiscard]] std::int32_t GhostPasses() const { return _ghostPasses; }
    [[nodiscard]] std::int32_t LastHourglassTick() const { return _lastHourglassTick; }

    // Whether using it now would do anything.
    [[nodiscard]] bool CanUse(std::int32_t runner, ItemKind kind) const;

    [[nodiscard]] Core::BoxType BoxTypeAt(std::int32_t box) const;
    // Boxes never run out: this is for show.
    [[nodiscard]] bool BoxOpen(std::int32_t box) const { return _state.Tick >= _state.BoxRespawnTick[box]; }
    [[nodiscard]] float BoxRespawnProgress(std::int32_t box) const;
    [[nodiscard]] std::int32_t BoxRespawnTicks() const;

    [[nodiscard]] std::int32_t DodgeLeadTicks() const { return _dodge.Lead; }
    [[nodiscard]] std::int32_t DodgeWindowTicks() const { return _dodge.Window; }
    [[nodiscard]] std::int32_t DodgePerfectTicks() const { return _dodge.Perfect; }
    [[nodiscard]] std::int32_t DodgeGraceTicks() const { return _dodge.Grace; }
    [[nodiscard]] std::int32_t DodgeLockTicks() const { return _dodge.Lock; }
    // How long before contact a press is aimed at.
    [[nodiscard]] static std::int32_t DodgeAimBeforeTicks(const ItemTuning& tuning);
    [[nodiscard]] std::int32_t MissileContactTick(std::int32_t slot) const; // -1 without a missile
    [[nodiscard]] std::int32_t MissileLaunchTick(std::int32_t slot) const
    {
        // Worked back from the arming, so no launch tick has to be stored: armed at 340 with a
        // lead of 40, it was launched at 300. Whether the slot holds a missile isn't checked.
        return _state.Missiles[slot].ArmTick - _dodge.Lead;
    }

    [[nodiscard]] float AbilityFinishLockMeters() const { return _finishLockMeters; }
    [[nodiscard]] bool InFinishLock(const RunnerState& state) const;
    // The mask has 32 bits, so it has room for runners 0 to 31.
    [[nodiscard]] std::uint32_t SkillTargets(std::int32_t user, std::int32_t tier) const; // one bit per runner
    // 0 means that nothing is pending.
    [[nodiscard]] std::int32_t PendingAbilityTier(std::int32_t runner) const { return _state.PendingTier[runner]; }
    [[nodiscard]] bool IsPendingTarget(std::int32_t user, std::int32_t target) const
    {
        // The shift binds tighter than the &, so the target's bit is moved to the lowest place and
        // tested there. With a mask of binary 0110, targets 1 and 2 are hit and 0 and 3 aren't.
        return (_state.PendingMask[user] >> target & 1) != 0;
    }
    [[nodiscard]] std::int32_t PendingAbilityContactTick(std::int32_t runner) const
    {
        // The tier decides, not the tick, as PendingTick may still hold an old value when nothing
        // is pending.
        return _state.PendingTier[runner] == 0 ? -1 : _state.PendingTick[runner];
    }

    // Just thrown back from an obstacle: oil does nothing for a moment.
    [[nodiscard]] static bool CrashOilGuard(const RunnerState& state, const MovementParams& parameters);
    [[nodiscard]] bool CrashOilGuarded(const RunnerState& state) const;

    [[nodiscard]] std::int32_t MirrorTarget(std::int32_t runner) const;
    [[nodiscard]] ItemKind MirrorCopyOf(const RunnerState& me, const RunnerState& other) const;
    [[nodiscard]] std::int32_t WindTargetOf(std::int32_t runner) const;
    [[nodiscard]] float DoorEntryX(const RunnerState& state) const;
    [[nodiscard]] std::int32_t DoorLayerOf(const RunnerState& state) const;
    [[nodiscard]] std::int32_t LayerOf(const RunnerState& state) const; // deck; -1 = the ground
    // At least 1, even if the tuning gives no time at all for a hop.
    [[nodiscard]] std::int32_t WindHopTicks() const { return SecondsToTicks(_tuning.WindHopSeconds); }
    [[nodiscard]] std::int32_t WindPullMaxTicks() const;
    [[nodiscard]] std::int32_t DoorOpenTicks() const;

    [[nodiscard]] static std::int32_t SecondsToTicks(float seconds); // rounded, at least 1

private:
    // The largest value of the type, so no tick count can exceed it.
    static constexpr std::int32_t NoCap = 0x7FFFFFFF;
    // The dodge times of the tuning, converted once by the constructor. Each is at least 1, and
    // Perfect is never more than Window. The constructor names the fields in its initializer,
    // which has to keep to the order given here.
    struct DodgeTicks
    {
        std::int32_t Lead;
        std::int32_t Window;
        std::int32_t Perfect;
        std::int32_t Grace;
        std::int32_t Lock;
    };

    // Slots and buttons.
    void StepRunner(std::int32_t runner, std::int32_t tick);
    // Doesn't cover every timer of a runner: those of boost, sled and glide are set by items, but
    // aren't counted down here.
    static void TickTimers(RunnerState& s);
    static void StepHoldTimers(RunnerState& s);
    void StepAbility(std::int32_t runner, std::int32_t tick);
    void TryUse(std::int32_t runner, std::int32_t tick);
    void TryUseAttack(std::int32_t runner, std::int32_t tick);
    static void CountUse(RunnerState& s, std::int32_t tick);
    // Expects the item to be out of its slot and counted already. It does no checks of its own, so
    // TryUse and TryUseAttack have to make them first.
    void UseKind(std::int32_t runner, std::int32_t tick, ItemKind kind);
    [[nodiscard]] std::int32_t AttackHoldTicks(ItemKind kind) const;
    // Unlike GiveToSlot, leaves LastPickupTick alone, so the item isn't taken for a fresh pickup
    // when CountUse looks at how long it was held.
    void PutInSlot(RunnerState& s, ItemKind kind) const;
    void GiveToSlot(RunnerState& s, ItemKind kind, std::int32_t tick) const;
    void UseSpringForward(std::int32_t runner);
    static void Lift(RunnerState& s, float impulse);

    // Boxes.
    void TryPickup(std::int32_t runner, std::int32_t tick);
    bool Pickup(std::int32_t runner, std::int32_t box, std::int32_t tick);
    void SkipStation(RunnerState& s, std::int32_t box) const;
    // The random stream comes by reference here and in the rolls below, so each draw moves the
    // caller's stream on. One draw more or less changes what is rolled after it, and a replay must
    // make the same draws in the same order.
    [[nodiscard]] bool BoxFillsDefense(const RunnerState& s, std::int32_t box, DeterministicRandom& rng) const;
    [[nodiscard]] ItemKind RollAttack(RunnerState& s, std::int32_t box, float t, DeterministicRandom& rng) const;
    [[nodiscard]] ItemKind RollOrdinary(ItemKind held, ItemKind last, std::int32_t box, float t, bool defense,
                                        DeterministicRandom& rng) const;
    [[nodiscard]] std::uint32_t BagMask(bool defense) const;
    void MarkSeen(ItemKind kind);
    [[nodiscard]] ItemKind WithSignature(ItemKind rolled, std::int32_t box, DeterministicRandom& rng) const;
    [[nodiscard]] float LeaderX() const;

    // Hits and rewinds.
    void Hit(std::int32_t runner, ItemKind by, float stunSeconds, std::int32_t tick, std::int32_t from);
    void HitCore(std::int32_t runner, ItemKind by, float stunSeconds, std::int32_t tick, std::int32_t from);
    float Rewind(std::int32_t victim, float seconds, ItemKind by, std::int32_t tick, std::int32_t attacker);
    float Graze(std::int32_t victim, ItemKind by, float seconds, std::int32_t tick, std::int32_t from);
    float RewindCore(std::int32_t victim, float seconds, ItemKind by, std::int32_t tick, std::int32_t attacker,
                     bool grace, std::int32_t cap);
    [[nodiscard]] std::int32_t RewindTicks(std::int32_t victim, float seconds, std::int32_t cap) const;
    [[nodiscard]] std::int32_t SafeRewindTicks(std::int32_t victim, std::int32_t want, std::int32_t cap) const;
    [[nodiscard]] bool SafeToReturn(const TrailPoint& point) const;
    [[nodiscard]] const TrailPoint& TrailBack(std::int32_t runner, std::int32_t ticks) const;
    void RecordTrails();
    // Only the count is reset. The old points stay in storage but no longer count as part of the
    // trail.
    void ClearTrail(std::int32_t runner) { _state.TrailCount[runner] = 0; }
    void EndWind(std::int32_t runner);

    // Attacks that can be dodged.
    void RecordDuck(RunnerState& s, std::int32_t tick) const;
    DodgeResult TryDodge(std::int32_t runner, std::int32_t contactTick, ItemKind kind, std::int32_t from,
                         std::int32_t tick);
    void PerfectDodge(std::int32_t runner);
    void QueueThreat(ItemKind kind, std::int32_t owner, std::int32_t target, std::int32_t tick, float value);
    void StepThreats(std::int32_t tick);
    void ResolveThreat(const ThreatState& threat, std::int32_t tick);
    void StrikeAll(std::int32_t user, std::int32_t tick);
    void UseHourglass(std::int32_t user, std::int32_t tick);
    void LaunchMissile(std::int32_t owner, std::int32_t tick);
    void FireMissileBack(std::int32_t owner, std::int32_t tick);
    void SpawnMissile(float x, std::int32_t owner, std::int32_t target, float dir, float stun, std::int32_t tick,
                      bool reflected);
    void StepMissiles(std::int32_t tick);
    void FlyMissile(MissileState& missile, std::int32_t tick);
    void LandMissile(const MissileState& missile, std::int32_t tick);
    void ReflectMissile(const MissileState& missile, std::int32_t tick);
    [[nodiscard]] std::int32_t EstimateMissileContact(const MissileState& missile, std::int32_t tick) const;
    // Runs last in Step, so it sees where everything ended up in this tick.
    void UpdateIncoming(std::int32_t tick);
    [[nodiscard]] bool ProtectedThrough(const RunnerState& s, ItemKind kind, std::int32_t contact,
                                        std::int32_t tick) const;
    // Runs ahead of StepMissiles and StepThreats, so what it changes is seen by them in the same
    // tick.
    void StepDodgeLesson(std::int32_t tick);
    [[nodiscard]] std::int32_t Nearest(std::int32_t target, float x) const;

    // Things on the course.
    void SpawnSaw(std::int32_t owner);
    // UseKind calls this while the runners are stepped, before StepTraps, so a trap gets its first
    // step in the very tick it's laid. The same goes for the other things dropped or thrown from
    // there.
    void SpawnTrap(std::int32_t owner);
    void SpawnOil(std::int32_t owner);
    void SpawnSnowman(std::int32_t owner);
    void ThrowBeachBall(std::int32_t owner);
    void StepSaws(std::int32_t tick);
    void MeetSaw(SawState& saw, std::int32_t tick);
    void StepTraps(std::int32_t tick);
    void StepOils(std::int32_t tick);
    void MeetOil(OilState& oil, std::int32_t tick);
    void StepSnowmen(std::int32_t tick);
    void StepBeachBalls(std::int32_t tick);
    void BounceOffObstacles(BeachBallState& ball, float prevX) const;
    void HitRunnersWithBall(BeachBallState& ball, std::int32_t tick);
    void StepRockShoves(std::int32_t tick);
    // Comes after RecordTrails in Step, so the trails of this tick are written before the hazards
    // act.
    void StepHazards(std::int32_t tick);
    void MeetHazards(std::int32_t runner, std::int32_t tick);

    // Skills.
    void FireAbility(std::int32_t user, std::int32_t tier, std::int32_t tick);
    void QueueAbility(std::int32_t user, std::int32_t tier, std::int32_t tick);
    // Comes after all runners have had their turn, so a skill fired in this tick is already in the
    // state when this runs.
    void StepPendingAbilities(std::int32_t tick);
    bool Strike(std::int32_t runner, ItemKind by, float stunSeconds, std::int32_t tick, std::int32_t user);
    [[nodiscard]] std::int32_t SingleTarget(std::int32_t user) const;

    // On chosen rivals.
    void UseMagnet(std::int32_t user);
    void StepMagnets();
    void UseSwap(std::int32_t user, std::int32_t tick);
    [[nodiscard]] std::int32_t SwapTarget(std::int32_t user) const;
    void UseSeagull(std::int32_t user, std::int32_t tick);
    bool StealV5(RunnerState& s, RunnerState& target, std::int32_t tick) const;
    // Called with the mirror still in its slot and the use not yet counted, whereas UseKind gets
    // its items after both are done.
    void PressMirror(std::int32_t runner, std::int32_t tick);
    bool CopyMirror(std::int32_t runner, std::int32_t tick);
    // The first step after the runners' own, so it sees the slots as this tick's presses and
    // pickups left them, and the objects on the course before they move.
    void StepMirror(std::int32_t tick);

    // On the whole field.
    void UseBirdFlock(std::int32_t user);
    void UseGumRain(std::int32_t user);
    void SpawnGum(float x, std::int32_t owner);
    void UseAshCloud(std::int32_t user);
    void StepAshBlind();
    void StepV3(std::int32_t tick);
    void StepBird(BirdState& bird, std::int32_t tick);
    void StepGum(GumState& gum, std::int32_t tick);

    // Wind tunnels and doors.
    void StartWind(std::int32_t user);
    void StepWind();
    [[nodiscard]] bool WindHolds(const RunnerState& s) const;
    void StepPull(std::int32_t runner);
    [[nodiscard]] float FlightY(float x, const RunnerState& target) const;
    void BeginHop(std::int32_t runner, const RunnerState& target);
    void StepHop(std::int32_t runner);
    [[nodiscard]] float WindHopGravity() const;
    void OpenDoor(std::int32_t owner);
    void StepDoors();
    [[nodiscard]] bool TouchesDoor(std::int32_t runner, const DoorState& door) const;
    void PassDoor(std::int32_t runner, const DoorState& door);

    [[nodiscard]] RunnerState& At(std::int32_t runner) const;
    // Turns down -1, which stands for nobody, as well as an index past the last runner. With 8
    // runners, 0 to 7 pass.
    [[nodiscard]] bool IsRunner(std::int32_t runner) const { return runner >= 0 && runner < RacerCount(); }
    [[nodiscard]] bool OnMainLevel(const RunnerState& s, float x) const;
    [[nodiscard]] float BalloonMultiplier(const RunnerState& s) const;
    // The unfinished rival with the least distance, as the function gives it; the first of equals. None answers "not
    // this one".
    template <typename Distance>
    [[nodiscard]] std::int32_t FindRival(std::int32_t user, const Distance& distance) const;

    // Has to stay above _finishLockMeters and _drawable, and _track above the former: members are
    // initialized in the order they are declared here, and those two are worked out from these.
    ItemTuning _tuning;
    const TrackQuery& _track;
    // The position in here is the index by which a runner goes everywhere else, so the order
    // mustn't change during a race.
    std::vector<RunnerSim*> _runners;
    // May be longer than _runners if more were given, but never shorter.
    std::vector<Element> _elements;
    // Never empty, as the constructor throws otherwise, so it can be called without a test.
    RankFunction _rankOf;
    // Filled in the body of the constructor, not in its initializer list, so nothing that runs
    // before that may read it.
    DodgeTicks _dodge;
    float _finishLockMeters;
    std::uint32_t _drawable; // kinds with a chance at all
    // Whatever influences later ticks belongs in here or in RunnerState. A plain member keeps its
    // value through LoadFrom, and a replay that depended on it could turn out differently.
    ItemSnapshot _state;
    std::int32_t _ghostPasses = 0;
    // Starts at -1, which can't be mistaken for a real tick as long as those count from 0.
    std::int32_t _lastHourglassTick = -1;
};
}

/*
 * Presses the item and ability buttons for what a runner holds, and jumps for the upper box of a
 * fork. DecideBoxV5 handles the item, the attack and the fork in turn. When the kind in a slot
 * changes, the dice settle whether the bot is clever about it or gets a random tick, and _m keeps
 * that until the next change. The free functions only read the race and judge the moment.
 * SwapAhead and DecideForkV5 both ask ForkWantsAttack and ForkActs, so the guess about which box
 * will be taken agrees with the jump.
 */
#include <algorithm>
#include <cmath>

#include "Base/Numbers.h"
#include "Bots/BotInput.Rules.h"
#include "Bots/BotSenses.h"

// When to use what a runner holds, and which box to go for. A clever bot waits for a good moment, the others press at
// some random tick.
namespace Tornik::Bots
{
using namespace Core;

namespace
{
constexpr std::int32_t LastSecondTicks = 45; // before an item is lost, when it's used anyway
constexpr std::int32_t DoorLastTicks = 120;
constexpr float GateHoldLookahead = 260;
constexpr float GateUseLeadSeconds = 0.7f;
constexpr float SwapLeadSeconds = 0.5f; // before a box that fills the slot again
// Metres to a rival.
constexpr float SawUseRange = 48.4f;
constexpr float SingleMinAhead = 4;
constexpr float SingleMaxAhead = 20;
constexpr float LeaderChaserRange = 10;
constexpr float UltimateRange = 25;
constexpr float RockShoveReach = 3;
constexpr float RockLayerTolerance = 1.6f; // in height
constexpr float DoorWorthAhead = 20;       // to something that a door spares

// The lower end is open, so distances of 0 or less, which here stand for nobody there, fail
// In(ahead, 0, 30).
constexpr bool In(float value, float above, float upTo)
{
    return value > above && value <= upTo;
}

bool EndsWithin(std::int32_t heldTicks, std::int32_t ticks)
{
    return heldTicks >= 1 && heldTicks <= ticks;
}

bool SawComes(const RunnerState& s, const TrackQuery& track)
{
    return BotSenses::IncomingSawDistance(s, track) <= 8;
}

// Whether something is about to hit the runner.
bool Threatened(const RunnerState& s, const TrackQuery& track, std::int32_t tick)
{
    if ((s.ThreatContactTick >= 0 && s.ThreatContactTick >= tick) || SawComes(s, track))
        return true;
    constexpr std::int32_t Fresh = 20;
    const std::int32_t ability = track.Items() ? track.Items()->LastAbilityTick() : -1;
    return ability >= 0 && tick - ability <= Fresh && ability != s.LastAbilityTick;
}

// Whether there is someone to shove, a slope to roll down or something to smash.
bool RockWorth(const RunnerState& s, const TrackQuery& track)
{
    const auto [distance, rival] = BotSenses::NearestRunnerAhead(s, track);
    // The distance has to be tested first, since rival may only be followed when there's someone
    // ahead.
    if (In(distance, 0, RockShoveReach) && rival->Transformation != ItemKind::Ghost && rival->ShieldRemaining <= 0 &&
        rival->StunRemaining <= 0 && rival->StunImmune <= 0 && std::abs(rival->Y - s.Y) <= RockLayerTolerance)
        return true;
    if (track.SlopeAt(std::min(s.X + 3, track.Length())) < -0.15f ||
        BotSenses::TrapAheadDistance(s, track) <= s.Speed || BotSenses::OilAheadDistance(s, track) <= s.Speed ||
        BotSenses::SnowmanAheadDistance(s, track) <= s.Speed)
        return true;
    return std::any_of(track.Hazards().begin(), track.Hazards().end(),
                       [&](const HazardSpan& hazard) { return In(hazard.X - s.X, 0, s.Speed); });
}

// Whether a door leads as far as a door can, and past something.
bool DoorWorth(const RunnerState& s, const TrackQuery& track, const ItemSystem& items)
{
    const float entry = items.DoorEntryX(s);
    const float distance = items.Tuning().DoorDistance;
    const auto exit = track.TryDoorExit(entry, items.DoorLayerOf(s), distance);
    // A door cut short isn't worth it: with the entry at 100 and a distance of 30, the exit must
    // be within a centimetre of 130.
    if (!exit || std::abs(exit->X - entry - distance) > 0.01f)
        return false;
    if (track.TryGetNextObstacle(entry, DoorWorthAhead) || BotInput::FindGapStart(track, entry, DoorWorthAhead))
        return true;
    const float ahead = BotSenses::NearestRunnerAhead(s, track).Distance;
    // The rival's distance counts from the runner, the door's from its entry. For a runner at 100,
    // an entry at 102 and a distance of 30, a rival 25 ahead is at 125 and gets passed, as the
    // exit is at 132.
    return ahead > 0 && ahead + s.X < entry + distance;
}

// Wind tunnels, mirrors and doors: every bot uses them as soon as they serve.
bool NewBlueServes(const RunnerState& s, const TrackQuery& track)
{
    const std::int32_t me = BotSenses::IndexOf(s, track);
    if (!track.Items() || me < 0)
        return false;
    const ItemSystem& items = *track.Items();
    switch (s.HeldItem)
    {
    case ItemKind::Mirror:
    {
        const float wait = items.Tuning().MirrorWaitSeconds / TickSeconds;
        return !s.MirrorArmed &&
               (items.MirrorTarget(me) >= 0 || EndsWithin(s.HeldItemTicks, TruncateToInt(RoundHalfEven(wait))));
    }
    case ItemKind::Door:
        return items.CanUse(me, ItemKind::Door) &&
               (EndsWithin(s.HeldItemTicks, DoorLastTicks) || DoorWorth(s, track, items));
    default:
        return items.CanUse(me, s.HeldItem);
    }
}

bool IsNewBlue(ItemKind kind)
{
    return kind == ItemKind::WindTunnel || kind == ItemKind::Mirror || kind == ItemKind::Door;
}

// Whether now is a good moment for an item.
bool TacticalUse(const RunnerState& s, const TrackQuery& track, ItemKind kind)
{
    const float ahead = BotSenses::NearestRunnerAhead(s, track).Distance;
    const float behind = BotSenses::NearestRunnerBehind(s, track);
    const bool steady = s.Grounded && s.StunRemaining <= 0;
    const float soon = s.Speed * 1.2f;
    switch (kind)
    {
    case ItemKind::Saw:
        return In(ahead, 2, SawUseRange) && s.Grounded;
    case ItemKind::Trap:
        return In(behind, 1, 15) && s.Grounded;
    case ItemKind::Shield:
        return SawComes(s, track);
    case ItemKind::Balloon:
        return BotInput::FindGapStart(track, s.X, soon) || track.TryGetNextDrop(s.X, soon);
    case ItemKind::Ghost:
        return BotSenses::TrapAheadDistance(s, track) <= s.Speed || SawComes(s, track);
    case ItemKind::Lightning:
        return ahead > 0 && (ahead <= 60 || s.Grounded);
    case ItemKind::Boost:
        return steady && In(ahead, 0, 10) && track.SlopeAt(std::min(s.X + 2, track.Length())) > -0.25f;
    case ItemKind::Missile:
        return ahead > 0;
    case ItemKind::Magnet:
        return In(ahead, 3, 30) && steady;
    case ItemKind::Swap:
        return In(ahead, 0, 30);
    case ItemKind::Oil:
    case ItemKind::Snowman:
        return In(behind, 1, 12) && s.Grounded;
    case ItemKind::Spring:
        return s.Grounded && (BotInput::FindGapStart(track, s.X, soon) ||
                              track.TryGetNextObstacle(s.X, s.Speed * 0.9f) || In(ahead, 0, 8));
    case ItemKind::Sled:
        return s.Grounded && track.DownhillAhead(s.X, s.Speed * 0.6f);
    case ItemKind::Seagull:
        return In(ahead, 0, 50);
    case ItemKind::BeachBall:
        return In(ahead, 3, 45) && s.Grounded;
    case ItemKind::AshCloud:
        return In(ahead, 0, 80);
    default:
        return true;
    }
}

// How far before the first box of a fork a jump still reaches the one in the air, and how near the runner may come
// without touching the first one.
struct Takeoff
{
    // Both are metres before the first box, so Earliest is the larger one when there's room for a
    // jump.
    float Earliest;
    float Latest;
};
Takeoff ForkTakeoff(const MovementParams& p, float speed, float spacing)
{
    constexpr float ClearMargin = 0.018f; // seconds
    const float v = std::max(speed, 1.0f);
    // A jump first rises by PickupRadius after (impulse - root) / gravity seconds. One too weak
    // for that has no root, so 0 is used, which gives the time to its top.
    const float square = p.JumpImpulse * p.JumpImpulse - (p.Gravity + p.Gravity) * ItemSystem::PickupRadius;
    const float root = square > 0 ? std::sqrt(square) : 0;
    // Earliest puts the top of the jump half the spacing past the first box, less the pickup
    // radius. With speed 10, impulse 10, gravity 25, spacing 4 and a radius of 1, Earliest is 3
    // metres and Latest about 2.35, so the jump must come between them.
    return {v * (p.JumpImpulse / p.Gravity - spacing / (v + v)) + ItemSystem::PickupRadius,
            v * ((p.JumpImpulse - root) / p.Gravity + ClearMargin) + ItemSystem::PickupRadius};
}

bool IsBox(std::int32_t box, const TrackQuery& track)
{
    return box >= 0 && box < static_cast<std::int32_t>(track.ItemBoxes().size());
}
}

void BotInput::DecideBoxV5(const RunnerState& s, const TrackQuery& track, std::int32_t tick, RunnerInputFrame& frame)
{
    DecideDefenseV5(s, track, tick, frame);
    DecideAttackV5(s, track, tick, frame);
    DecideForkV5(s, track, frame);
}

void BotInput::DecideDefenseV5(const RunnerState& s, const TrackQuery& track, std::int32_t tick,
                               RunnerInputFrame& frame)
{
    const ItemKind kind = s.HeldItem;
    if (kind == ItemKind::None || IsNewBlue(kind))
    {
        // Forgotten, so that the next ordinary item gets a roll of its own even if it's the same
        // kind as before.
        _m.HeldSeen = ItemKind::None;
        frame.ItemPressed = kind != ItemKind::None && NewBlueServes(s, track);
        return;
    }
    if (kind != _m.HeldSeen)
    {
        _m.HeldSeen = kind;
        _m.HeldSmart = Chance(_profile.ItemSmartChance);
        // -1 marks a clever bot. With 300 ticks left, a careless one gets a random number below
        // 240 plus 30, so it presses 30 to 269 ticks from now, before the item is lost.
        _m.UseAtTick = _m.HeldSmart ? -1 : tick + _m.Rng.NextInt(std::max(1, s.HeldItemTicks - 60)) + 30;
    }
    const bool urgent = EndsWithin(s.HeldItemTicks, LastSecondTicks);
    // Saving an item for a gate comes before its other uses, but not in the last 45 ticks, when it
    // would be lost.
    if (!urgent && DecideGateKey(s, track, frame))
        return;
    if (_m.UseAtTick >= 0)
        frame.ItemPressed = tick >= _m.UseAtTick;
    else
        frame.ItemPressed = urgent || (kind == ItemKind::Rock ? RockWorth(s, track) : TacticalUse(s, track, kind)) ||
                            ((kind == ItemKind::Shield || kind == ItemKind::Ghost) && Threatened(s, track, tick));
}

// A boost or a rock opens a gate, so a clever bot keeps it for one that isn't far.
bool BotInput::DecideGateKey(const RunnerState& s, const TrackQuery& track, RunnerInputFrame& frame) const
{
    if (!_m.HeldSmart || (s.HeldItem != ItemKind::Boost && s.HeldItem != ItemKind::Rock))
        return false;
    const LedgeSpan* const gate = track.TryGetNextGate(s.X, GateHoldLookahead);
    if (!gate)
        return false;
    // At speed 10 the press comes 7 metres before the gate, and at speed 4 or less 2.8 metres.
    // True is returned even when nothing is pressed, which keeps the caller from using the item
    // for something else.
    frame.ItemPressed = gate->Start - s.X <= std::max(s.Speed, 4.0f) * GateUseLeadSeconds;
    return true;
}

void BotInput::DecideAttackV5(const RunnerState& s, const TrackQuery& track, std::int32_t tick, RunnerInputFrame& frame)
{
    const ItemKind kind = s.HeldAttack;
    const bool isNew = kind != _m.AttackSeen;
    // Noted even when the slot is empty, so that the same kind picked up again gets a new roll.
    _m.AttackSeen = kind;
    if (kind == ItemKind::None)
        return;
    if (isNew)
    {
        _m.AttackSmart = Chance(_profile.ItemSmartChance);
        _m.AttackUseAt = _m.AttackSmart ? -1 : tick + _m.Rng.NextInt(std::max(1, s.HeldAttackTicks - 40)) + 20;
    }
    const bool skill = ItemKinds::IsSkill(kind);
    // The roll is made already, so a random tick that passes during the lock may lead to a press
    // as soon as it ends.
    if (skill && track.Items()->InFinishLock(s))
        return;

    const float ahead = BotSenses::NearestRunnerAhead(s, track).Distance;
    const float behind = BotSenses::NearestRunnerBehind(s, track);
    const bool anyone = ahead > 0 || behind > 0;
    const auto worth = [&]
    {
        // A rival ahead decides alone: one at 30 metres means no, even with another close behind.
        // Only a runner with nobody ahead looks back, up to 10 metres.
        if (kind == ItemKind::Nova)
            return ahead > 0 ? ahead >= SingleMinAhead && ahead <= SingleMaxAhead : In(behind, 0, LeaderChaserRange);
        if (kind == ItemKind::Supernova)
            return ahead > 0 || BotSenses::RunnersWithin(s, track, UltimateRange) > 1;
        return TacticalUse(s, track, kind);
    };
    const bool now = _m.AttackSmart ? (anyone && EndsWithin(s.HeldAttackTicks, LastSecondTicks)) || worth()
                                    : anyone && tick >= _m.AttackUseAt;
    // A skill about to be overwritten is pressed even at a poor moment, by careless bots as well.
    frame.AbilityPressed = now || (skill && anyone && SwapAhead(s, track, true));
}

// Whether the box just ahead fills the slot again, so that what is in it would be lost.
bool BotInput::SwapAhead(const RunnerState& s, const TrackQuery& track, bool attack) const
{
    const std::int32_t box = s.NextItemBox;
    if (!IsBox(box, track))
        return false;
    const TrackProfile& profile = track.Profile();
    const float ahead = profile.ItemBoxes()[box] - s.X;
    if (ahead < 0 || ahead > std::max(s.Speed, 1.0f) * SwapLeadSeconds ||
        !profile.InBoxLayer(box, s, track.HeightAt(s.X)))
        return false;
    const auto& tutorial = track.Items()->Tutorial;
    if (tutorial && !tutorial->IsOpen(box))
        return false;
    const BoxType type = profile.BoxTypeAt(box);
    if (type == BoxType::Mixed)
        return s.HeldItem != ItemKind::None && s.HeldAttack != ItemKind::None;
    // At a fork where the bot acts, its own wish tells which box it will get. Otherwise the type
    // of the box ahead tells.
    const bool choice = profile.ForkAirOf(box) >= 0 && ForkActs(box);
    return (choice ? ForkWantsAttack(s, track) : type == BoxType::Attack) == attack;
}

// Jumps for the upper box of a fork if that is the one it wants.
void BotInput::DecideForkV5(const RunnerState& s, const TrackQuery& track, RunnerInputFrame& frame)
{
    const std::int32_t box = s.NextItemBox;
    const TrackProfile& profile = track.Profile();
    const std::int32_t airBox = s.Grounded && IsBox(box, track) ? profile.ForkAirOf(box) : -1;
    if (airBox < 0)
        return;
    const float x = profile.ItemBoxes()[box];
    const Takeoff takeoff = ForkTakeoff(MovementOf(s, track), s.Speed, profile.ItemBoxes()[airBox] - x);
    const float ahead = x - s.X;
    // Latest is the lower bound, since the distance shrinks as the runner comes nearer. If the
    // upper box isn't what the bot wants, it stays down for the lower one.
    if (ahead >= takeoff.Latest && ahead <= takeoff.Earliest &&
        ForkWantsAttack(s, track) == (profile.BoxTypeAt(airBox) == BoxType::Attack) && ForkActs(box))
        Tap(frame);
}

bool BotInput::ForkWantsAttack(const RunnerState& s, const TrackQuery& track) const
{
    if (Strategy != ForkStrategy::Smart)
        return Strategy == ForkStrategy::AttackOnly;
    const bool needsItem = s.HeldItem == ItemKind::None;
    const bool needsAttack = s.HeldAttack == ItemKind::None;
    // With just one slot empty, that one gets filled. With both empty or both full the race
    // decides: attack with someone ahead, an item for the leader.
    return needsItem != needsAttack ? needsAttack : BotSenses::NearestRunnerAhead(s, track).Distance > 0;
}

// By a hash of the box instead of the dice, because the question comes up at several ticks.
bool BotInput::ForkActs(std::int32_t box) const
{
    if (ForkActChance >= 1)
        return true;
    // Adding 1 keeps box 0 from making the product 0. The same box and seed give the same answer
    // at each tick, which SwapAhead and DecideForkV5 need to agree.
    std::uint32_t h = (static_cast<std::uint32_t>(box) + 1) * 0x9E3779B9;
    h ^= _forkSeed;
    h *= 0x85EBCA6B;
    h ^= h >> 13;
    h *= 0xC2B2AE35;
    h ^= h >> 16;
    // The low 24 bits fit a float exactly and give 0 up to just below 1. 0x800000 gives 0.5, which
    // isn't below a chance of 0.5, and with a chance of 0 the bot never acts.
    return static_cast<float>(h & 0xFFFFFF) * 0x1p-24f < ForkActChance;
}
}

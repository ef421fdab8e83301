/*
 * Finds what strikes the player's runner: hits and skills that come as events, mishaps seen by
 * comparing two frames, and the heartbeat during a skill's stun. Race calls Hit for each hit event
 * and then Mishaps, both skipped for a ghost, and Heartbeat after them. SkillHit has to come
 * first, as it sets up the _heart that Heartbeat counts from. Several checks read the confirmed
 * state, so that a wrong guess about a rival isn't felt.
 */
#include <algorithm>
#include <cstdlib>
#include <iterator>
#include <optional>

#include "Base/Numbers.h"
#include "Core/Items/ItemKinds.h"
#include "Race/Haptics/HapticRaceWatch.h"

namespace Tornik::Race
{
using Core::HazardKind;
using Core::ItemKind;

namespace
{
using Cue = Services::HapticCueId;

// Hit looks up the item here and stays silent for one without a row. Skills don't get this far.
constexpr struct
{
    ItemKind By;
    Cue Felt;
    bool IsHazardsOwn; // a hazard that strikes like this item has a cue of its own
} Hits[] = {
    {ItemKind::Saw, Cue::SawHit, true},          {ItemKind::Trap, Cue::TrapHit, true},
    {ItemKind::Rock, Cue::RockShove, false},     {ItemKind::Lightning, Cue::LightningHit, false},
    {ItemKind::Missile, Cue::MissileHit, false}, {ItemKind::Oil, Cue::OilSlip, false},
    {ItemKind::Snowman, Cue::SnowmanHit, false}, {ItemKind::BeachBall, Cue::BeachBallHit, false},
};

constexpr std::optional<Cue> FeelOf(HazardKind hazard)
{
    using enum HazardKind;
    // No default, so that a compiler can point out a kind that was forgotten. The last three give
    // no cue; a geyser's launch is felt in Moves.
    switch (hazard)
    {
    case Saw:
        return Cue::SawHit;
    case Icicle:
        return Cue::IcicleHit;
    case Crab:
        return Cue::CrabPinch;
    case Boulder:
    case LavaBomb:
        return Cue::BoulderHit;
    case Avalanche:
        return Cue::AvalancheHit;
    case Coconut:
        return Cue::CoconutHit;
    case SulfurVent:
    case LavaFall:
        return Cue::LavaBurn;
    case Geyser:
    case Tram:
    case TramOncoming:
        break;
    }
    return {};
}

// How long the stun was says where the runner was when the lightning struck.
bool WasBehind(const HapticRaceFrame& frame, const Core::RunnerState& hit)
{
    // The stun's full length is what remains plus what has passed up to the confirmed tick. With 2
    // s in front and 1 s behind the limit is 1.5 s, so 0.9 s left after 0.1 s means behind. If
    // behind isn't the shorter one, three quarters of the front stun is the limit.
    const std::int32_t elapsed = std::max(0, frame.RaceTick - frame.ConfirmedLagTicks - hit.LastHitTick);
    const float stun = hit.StunRemaining + static_cast<float>(elapsed) / Core::RaceSim::TicksPerSecond;
    const float front = frame.LightningFrontStun;
    const float behind = frame.LightningBehindStun;
    return stun < (behind < front ? (front + behind) / 2 : 0.75f * front);
}
}

void HapticRaceWatch::Hit(const Look& look, const State& hit)
{
    if (Core::ItemKinds::IsSkill(hit.LastHitBy))
        return SkillHit(look, hit);
    const bool isHazard = hit.LastHitFrom < 0;
    // A popped balloon is felt in place of the strike. A hazard's hit is measured against the
    // shown state, a rival's against the confirmed one.
    if (hit.BalloonPops > (isHazard ? look.SBefore : look.CBefore).BalloonPops)
    {
        if (!isHazard) // Mishaps tells the others
            ClaimMove(Cue::BalloonPop, hit.LastHitTick);
        return;
    }
    const auto* const row = std::ranges::find(Hits, hit.LastHitBy, [](const auto& each) { return each.By; });
    if (row == std::end(Hits))
        return;
    if (isHazard && row->IsHazardsOwn)
    {
        // A hazard without a cue stays silent; it doesn't fall back to the item's cue.
        if (const auto cue = FeelOf(hit.LastHazard))
            ClaimHit(*cue, hit.LastHitTick, hit.LastHazard == HazardKind::Saw ? _tuning.HazardSawScale : 1);
        return;
    }
    const bool isWeak = hit.LastHitBy == ItemKind::Lightning && WasBehind(look.Frame, hit);
    ClaimHit(row->Felt, hit.LastHitTick, isWeak ? _tuning.LightningBehindScale : 1);
}

void HapticRaceWatch::SkillHit(const Look& look, const State& hit)
{
    const auto from = static_cast<std::size_t>(std::max(0, hit.LastHitFrom));
    // Without a known attacker or an entry for it, the element is made from the number: -1 becomes
    // 0, and entrant 12 gives 2.
    const auto element = hit.LastHitFrom >= 0 && from < look.Frame.Elements.size()
                             ? look.Frame.Elements[from]
                             : static_cast<Core::Element>(from % 10);
    const Cue id = hit.LastHitBy == ItemKind::Supernova ? Services::HapticCueIds::Ultimate(element)
                                                        : Services::HapticCueIds::Single(element);
    // One kind for every skill, so that the same hit isn't felt again if its skill or element
    // turns out different.
    Claim(id, Skill, hit.LastHitTick, _tuning.HitDedupeTicks);

    // In 64 bits, because Armed starts at the lowest 32-bit value and the difference wouldn't fit.
    // Beats start over only for a hit further off than the tolerance; one that merely moved by a
    // few ticks keeps those already done.
    const std::int64_t moved = std::abs(std::int64_t{hit.LastHitTick} - _heart.Armed);
    if (hit.LastHitTick != _heart.Tick && moved > Core::EventGate::TickTolerance)
        _heart.Done = -1;
    _heart.Armed = _heart.Tick = hit.LastHitTick;
    // The first beat waits for the hit's own cue to end: 400 ms and a gap of 100 make 500.
    _heart.FirstMs = _sink.LengthMs(id) + _tuning.HeartbeatGapMs;
}

// What others cause is taken from what is confirmed.
void HapticRaceWatch::Mishaps(const Look& look)
{
    const auto& [frame, s, c, sBefore, cBefore, wasHit, isGhost] = look;
    const std::int32_t tick = frame.RaceTick;
    // A pop by a rival's hit is left to Hit, which waits for the confirmed state.
    if (s.BalloonPops > sBefore.BalloonPops && (!wasHit || s.LastHitFrom < 0))
        ClaimMove(Cue::BalloonPop, tick);
    if (s.FallCount > sBefore.FallCount)
        ClaimMove(Cue::WaterFall, tick);
    Rewound(look);
    Gulls(look);
    Magnet(look);
    if (c.BirdHits > cBefore.BirdHits)
        ClaimHit(Cue::BirdHit, tick);
    if (c.GumRemaining > 0 && cBefore.GumRemaining <= 0)
        ClaimHit(Cue::GumStick, tick);
    if (c.ShieldAbsorbs > cBefore.ShieldAbsorbs)
        ClaimHit(Cue::ShieldAbsorb, tick);
    if (s.ObstacleHits > sBefore.ObstacleHits)
        ClaimMove(Cue::ObstacleCrash, tick);
    if (s.AshBlindTicks > 0 && sBefore.AshBlindTicks <= 0)
        ClaimHit(Cue::AshBlind, tick);
}

void HapticRaceWatch::Rewound(const Look& look)
{
    const State& c = look.C;
    if (c.RewindTick < 0 || c.RewindTick == look.CBefore.RewindTick)
        return;
    // Moves claims the dodge, so an hourglass that was only grazed must not be felt here too.
    const bool isGraze = c.LastDodgeTick == c.RewindTick && !c.LastDodgePerfect; // felt as a dodge
    if (c.RewindBy == ItemKind::Hourglass && !isGraze)
        ClaimHit(Cue::HourglassRewind, c.RewindTick);
    else if (c.RewindBy == ItemKind::Seagull)
        ClaimHit(Cue::GullHit, c.RewindTick);
}

void HapticRaceWatch::Gulls(const Look& look)
{
    for (std::size_t i = 0; i < static_cast<std::size_t>(look.Frame.RunnerCount); ++i)
    {
        const State& rival = *look.Frame.Confirmed[i];
        // The theft is read from the thief's state: one more gull sent, aimed at this runner, and
        // not empty-handed.
        if (static_cast<std::int32_t>(i) != look.Frame.Runner && rival.GullsSent > _confirmedBefore[i].GullsSent &&
            rival.GullTarget == look.Frame.Runner && rival.GullStole != ItemKind::None)
            ClaimHit(Cue::GullHit, rival.LastPickupTick);
    }
}

void HapticRaceWatch::Magnet(const Look& look)
{
    // Passing straight from one puller to another is neither a pull nor a release.
    if (look.C.PulledBy >= 0 && look.CBefore.PulledBy < 0)
        ClaimHit(Cue::MagnetPull, look.Frame.RaceTick);
    else if (look.C.PulledRemaining <= 0 && look.CBefore.PulledRemaining > 0)
        ClaimHit(Cue::MagnetRelease, look.Frame.RaceTick);
}

void HapticRaceWatch::Heartbeat(const Look& look)
{
    constexpr std::int32_t MostBeats = 8;
    const State& s = look.S;
    const bool isStunned = Core::ItemKinds::IsSkill(s.LastHitBy) && s.StunRemaining > 0;
    const bool isArmed = std::abs(std::int64_t{s.LastHitTick} - _heart.Armed) <= Core::EventGate::TickTolerance;
    // Armed and Done stay as they were, so the beats go on under the old claims and none is
    // repeated.
    if (_heart.Tick < 0 && isStunned && isArmed) // a race that was run anew has moved the hit
        _heart.Tick = s.LastHitTick;
    if (!isStunned || s.LastHitTick != _heart.Tick)
        _heart.Tick = -1;
    if (_heart.Tick < 0)
        return;
    // With 60 ticks a second, a hit at tick 100 and a first beat after 500 ms, tick 161 is 500 ms
    // past that beat. At an interval of 400 ms this is beat 1, the second.
    const std::int32_t ticks = std::max(0, look.Frame.RaceTick - _heart.Tick - 1);
    const float sinceFirst = static_cast<float>(ticks) * 1000 / Core::RaceSim::TicksPerSecond - _heart.FirstMs;
    if (sinceFirst < 0)
        return;
    const std::int32_t beat = TruncateToInt(sinceFirst / std::max(1.0f, _tuning.HeartbeatIntervalMs));
    if (beat <= _heart.Done)
        return;
    // Counted even if it isn't played, so a beat missed as a ghost is dropped and not delayed.
    _heart.Done = beat;
    // Each beat gets a number of its own in the ledger: a hit armed at tick 100 has 800 to 807,
    // the next tick starts at 808. Beats past the eighth share the last number.
    if (!look.IsGhost && s.StunRemaining >= _tuning.HeartbeatMinRemaining)
        Claim(Cue::Heartbeat, static_cast<std::int32_t>(Cue::Heartbeat),
              _heart.Armed * MostBeats + std::min(beat, MostBeats - 1), 0);
}
}

#pragma once

#include <cstdint>
#include <limits>

#include "Core/Items/ItemKind.h"
#include "Core/Race/LandingQuality.h"
#include "Core/Track/HazardSpan.h"
#include "Core/Track/ObstacleSpan.h"

namespace Tornik::Core
{
// All that a race changes about one runner. Copying it saves the runner.
//
// Fields that end in Remaining are seconds counted down, those that end in Tick are race ticks, -1 for never. Runners
// are entrant indices; decks, platforms and boxes are those of the course. -1 is none.
struct RunnerState
{
    float X = 0;         // metres along the course
    float Y = 0;         // height of the feet
    float Speed = 0;     // along the ground on it, level in the air; metres per second
    bool InWave = false; // as of the last step on the ground
    std::int32_t WaveHits = 0;
    float VelY = 0; // upwards
    bool Grounded = true;
    std::int32_t JumpsUsed = 0; // 2 = no further jump in this flight
    float HoldTime = 0;         // seconds that a held jump has been light
    bool CrestJump = false;     // left from a crest, so lighter for its whole flight
    bool Slamming = false;
    bool Sliding = false;
    float SlideRemaining = 0;
    std::int32_t VaultCount = 0;
    bool Vaulting = false;
    bool LastVaultTimed = false;
    std::int32_t ObstacleHits = 0;
    std::int32_t Combo = 0;
    LandingQuality LastLanding = LandingQuality::None;
    std::int32_t LandingCount = 0;
    std::int32_t FallCount = 0;
    bool Finished = false;
    std::int32_t FinishTick = -1;
    ItemKind HeldItem = ItemKind::None;   // in the defence slot
    ItemKind LastItem = ItemKind::None;   // of the last box
    ItemKind HeldAttack = ItemKind::None; // in the attack slot
    std::int32_t HeldItemTicks = 0;
    std::int32_t HeldAttackTicks = 0;
    std::int32_t AttackSinceSkill = 0; // attack boxes
    std::int32_t ItemsExpired = 0;     // unused
    float RespawnRemaining = 0;        // after a fall
    float RespawnX = 0;
    float BoostRemaining = 0;
    float MagnetRemaining = 0;
    float PulledRemaining = 0;
    std::int32_t PulledBy = -1; // runner with the magnet
    float SlipRemaining = 0;    // on oil
    float GlideRemaining = 0;
    std::int32_t SwapsDone = 0;
    float EmberRemaining = 0;
    float SlowRemaining = 0;
    float SlowFactor = 1; // of speed, while SlowRemaining lasts
    float DizzyRemaining = 0;
    float ItemLockRemaining = 0;
    std::int32_t LedgeIndex = -1; // deck; -1 = the ground
    std::int32_t PerfectLandings = 0;
    std::int32_t LedgesTaken = 0; // different ones
    std::int32_t GatesBroken = 0;
    float SledRemaining = 0;
    std::int32_t FerryIndex = -1; // platform stood on
    float FerryY = 0;             // height of its deck
    std::int32_t HangFerry = -1;  // tram hung on
    float HangRemaining = 0;
    std::int32_t GullsSent = 0;
    std::int32_t GullTarget = -1; // runner
    ItemKind GullStole = ItemKind::None;
    float BalloonDive = 0;
    std::int32_t RewindCount = 0;
    float RewindFromX = 0; // where the last rewind began
    ItemKind RewindBy = ItemKind::None;
    std::int32_t RewindFrom = -1; // runner
    std::int32_t RewindTick = -1;
    std::int32_t CaveLaunches = 0; // over a closed gate
    float LastRockWall = -1;       // Start of the last wall broken as a rock
    std::int32_t WallsBroken = 0;
    std::int32_t RockShattered = 0; // rock forms lost to a tunnel
    float MagnetGuardRemaining = 0;
    float GumRemaining = 0;
    std::int32_t BirdHits = 0;
    std::int32_t BalloonPops = 0;
    std::int32_t Reflects = 0;
    std::int32_t ShieldAbsorbs = 0;
    float BalloonBaseY = 0; // ground under the balloon
    float BalloonFlap = 0;  // extra height
    std::int32_t LastLedge = -1;
    std::int32_t LastSwapTick = -1;
    std::int32_t SwappedBy = -1; // runner
    float AbilityCooldown = 0;
    float StunWindow = 0;   // seconds left in which stuns are summed
    float StunInWindow = 0; // seconds
    float StunImmune = 0;   // seconds
    std::int32_t AbilitiesUsed = 0;
    std::int32_t SupernovasUsed = 0;
    std::int32_t LastAbilityTier = 0;
    std::int32_t LastAbilityTick = 0;
    std::int32_t LastPickupTick = 0;
    std::int32_t ItemsHeldUsed = 0; // used after being held for a while
    std::int32_t BoostsUsed = 0;
    std::int32_t BoostPasses = 0;    // boosts that gained a rank
    std::int32_t BoostRankAtUse = 0; // of the running boost
    std::int32_t NextItemBox = 0;    // the first one still to be had
    std::int32_t ItemsPicked = 0;
    std::int32_t ItemsUsed = 0;
    ItemKind Transformation = ItemKind::None; // Rock, Balloon, Ghost or None
    float TransformRemaining = 0;
    float ShieldRemaining = 0;
    float StunRemaining = 0;
    std::int32_t HitsTaken = 0;
    std::int32_t HitsDealt = 0;
    std::int32_t LastHitTick = -1;
    ItemKind LastHitBy = ItemKind::None;
    HazardKind LastHazard = HazardKind::Saw;
    std::int32_t LastHitFrom = 0;    // runner
    float AirTime = 0;               // of this flight
    float LastPadX = -1;             // metres
    float LastObstacleHitStart = -1; // Start of the obstacle
    ObstacleKind LastObstacleHitKind = ObstacleKind::Low;
    std::int32_t SameObstacleHits = 0; // in a row
    float VaultedBarStart = -1;        // Start of the bar of this vault
    bool BufferedJump = false;         // a press that waits for its moment
    bool BufferedSlide = false;
    std::int32_t BufferedTicks = 0; // that the press may still wait
    float AutoHoldRemaining = 0;    // seconds that the jump counts as held
    std::int32_t HazardImmuneTicks = 0;
    std::int32_t AshBlindTicks = 0;
    std::int32_t DuckPressTick = -1;
    std::int32_t DodgePressTick = -1;    // the press that counts for dodging
    std::int32_t DuckLockUntil = -1;     // no new press counts for dodging before
    std::int32_t ThreatContactTick = -1; // when it arrives
    std::int32_t ThreatTriggerTick = -1; // when it was sent
    ItemKind ThreatKind = ItemKind::None;
    std::int32_t ThreatFrom = -1; // runner
    std::int32_t Dodges = 0;
    std::int32_t PerfectDodges = 0;
    std::int32_t LastDodgeTick = -1;
    ItemKind LastDodgeKind = ItemKind::None;
    std::int32_t LastDodgeFrom = -1; // runner
    bool LastDodgePerfect = false;
    std::int32_t PerfectPressTick = -1; // that earned the last perfect dodge
    std::int32_t LastThreatTick = -1;   // when the last one was over
    std::int32_t LastThreatOffset =
        std::numeric_limits<std::int32_t>::min(); // press to contact; the least value = no press
    std::int32_t TuckTick = -1;                   // of the last tuck over a gap
    bool DuckHeldPrev = false;
    std::int32_t WindTarget = -1; // runner whose wind tunnel carries this one
    std::int32_t WindPhase = 0;   // 1 = pulled, 2 = hopping
    std::int32_t WindTicks = 0;
    float WindLandX = 0; // metres
    bool MirrorArmed = false;
    std::int32_t WindsUsed = 0;
    std::int32_t MirrorsCopied = 0;
    ItemKind LastMirrored = ItemKind::None;
    std::int32_t DoorsTaken = 0;
    float DoorFromX = 0; // where the last door was entered

    bool operator==(const RunnerState&) const = default;
};
}

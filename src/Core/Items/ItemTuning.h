#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

namespace Tornik::Core
{
// How items work: seconds, metres, metres per second. Every device of one race needs the same.
struct ItemTuning
{
    static constexpr float RewindShowSeconds = 0.35f; // of the views

    float SawStunSeconds = 1.4f;
    float HazardStunSeconds = 0.7f;
    float GeyserImpulse = 13;
    float TrapStunSeconds = 1.7f;
    float RockShoveStunSeconds = 0.9f;
    float LightningStunSeconds = 0.95f; // of a rival ahead
    float BalloonHitMultiplier = 1.5f;  // on the stun of a balloon
    float TransformSeconds = 5;         // as a ghost
    float RockSeconds = 4;
    float ShieldSeconds = 3;
    float BoxRespawnSeconds = 0.8f; // that a box shows as taken
    float BoostSeconds = 1.7f;
    float MissileStunSeconds = 1.3f;
    float MissileFallbackBoostSeconds = 1.5f; // stored in tunings, without effect
    float NearCatchUp = 0.3f;                 // of the way from LeaderWeights to LastWeights, just behind the leader
    float FarDistance = 25;                   // behind the leader, where the whole way is gone
    float AbilityFinishLockMeters = 150;      // at most
    float AbilityFinishLockFraction = 0.12f;  // of the course
    float StunWindowSeconds = 15;             // in which stuns are summed
    float StunWindowCapSeconds = 3;           // of stun, that earn a long immunity
    float StunImmuneSeconds = 3;              // after that much stun
    float HitGraceSeconds = 1.3f;             // immune after a stun
    float NovaStunSeconds = 1;
    float SupernovaBudgetSeconds = 2.4f; // of stun, shared by its targets
    float SupernovaStunMinSeconds = 0.6f;
    float SupernovaStunMaxSeconds = 1.3f;
    float NovaLeaderBoostSeconds = 1; // without a target
    float SupernovaLeaderBoostSeconds = 2;
    // Chances of the kinds of ItemTable, for the leader and for a runner far behind.
    std::vector<float> LeaderWeights = {6, 22, 11, 5, 5, 5, 0, 10, 0, 0, 0, 16, 8, 1, 2, 1, 0, 6.5f, 6.5f};
    std::vector<float> LastWeights = {8, 3, 6, 4, 11, 8, 13, 10, 18, 20, 7, 2, 4, 6, 6, 5, 12, 5.5f, 5.5f};
    float MagnetSeconds = 2.8f;
    float MagnetRange = 45;
    float MagnetStopDistance = 1.5f;         // where a pull ends
    float MagnetLeaderBoostSeconds = 1;      // stored in tunings, without effect
    float MagnetGuardSeconds = 3;            // without a target
    float SwapLeaderBoostSeconds = 0.5f;     // without a target
    float MissileBackStunSeconds = 0.8f;     // fired backwards
    float LightningBehindStunSeconds = 0.4f; // of any other
    float BalloonSeconds = 4;
    float SpringForwardFactor = 0.85f; // of MaxSpeed, at least
    float BirdSpeed = 28;
    float BirdRewindSeconds = 0.6f;
    float GumFallSeconds = 0.8f;
    float GumLifeSeconds = 3; // on the ground
    float GumRewindSeconds = 0.5f;
    float HourglassRewindSeconds = 1.2f;
    float SignatureShare = 0.12f; // of the boxes
    float V5DefenseHoldSeconds = 18;
    float V5AttackHoldSeconds = 10;
    float V5SkillHoldSeconds = 10; // a Nova
    float V5TripleHoldSeconds = 6; // a Supernova
    float V5SkillShare = 0.15f;    // of the attack boxes
    std::int32_t V5SkillPity = 4;  // attack boxes without a skill; the next one has it
    bool RaceBag = true;           // prefer kinds that no box has given yet
    float V5TripleLeader = 0.02f;  // of the skills are a Supernova, for the leader
    float V5TripleLast = 0.2f;     // and far behind
    float V5StunScale = 1;         // on every stun
    float V5HitSpeedKeep = 0.5f;   // of the speed
    float HitBoostToAttackerSeconds = 0.375f;
    float SledSeconds = 4;
    float GullRange = 60;
    float GullRewindSeconds = 0.6f; // when there is nothing to steal
    float SnowmanStunSeconds = 1;
    float SnowmanRewindSeconds = 0.5f;
    float BeachBallStunSeconds = 0.8f;
    float AshCloudSeconds = 2.5f;
    float LavaFallRewindSeconds = 0.2f;
    float SwapMinGap = 4;
    float SwapMaxGap = 30;
    float OilSlipSeconds = 0.9f;
    float OilLength = 8;
    float SpringImpulse = 18;
    float SpringGlideSeconds = 2;
    float NovaHitDelaySeconds = 0.8f;
    float SupernovaHitDelaySeconds = 1;
    float DodgeLeadSeconds = 1.2f;      // of warning
    float DodgeWindowSeconds = 0.3f;    // before contact, from when a press dodges
    float DodgePerfectSeconds = 0.133f; // before contact, from when it does so perfectly
    float DodgeGraceSeconds = 0.05f;    // after contact, until when it still dodges
    float DodgeGrazeRewindSeconds = 0.5f;
    float DodgeLockSeconds = 0.5f; // between presses that count
    float WindRange = 30;
    float WindPullSpeed = 14; // above the target's
    float WindPullMaxSeconds = 4;
    float WindTailGap = 1.2f; // behind the target
    float WindFlightHeight = 1;
    float WindPassDistance = 8; // past the target
    float WindHopSeconds = 0.4f;
    float WindHopHeight = 1.5f;
    float MirrorRange = 40;
    float MirrorWaitSeconds = 8;       // armed
    float DoorDistance = 20;           // from entry to exit, at most
    float DoorEntryLeadSeconds = 0.3f; // ahead of its opener
    float DoorOpenSeconds = 1;

    // Of each target, so many rivals being struck.
    [[nodiscard]] float SupernovaStunFor(std::int32_t rivals) const
    {
        return std::min(
            SupernovaStunMaxSeconds,
            std::max(SupernovaStunMinSeconds, SupernovaBudgetSeconds / static_cast<float>(std::max(1, rivals))));
    }

    template <typename Visitor>
    static void Fields(Visitor&& field)
    {
        field("SawStunSeconds", &ItemTuning::SawStunSeconds);
        field("HazardStunSeconds", &ItemTuning::HazardStunSeconds);
        field("GeyserImpulse", &ItemTuning::GeyserImpulse);
        field("TrapStunSeconds", &ItemTuning::TrapStunSeconds);
        field("RockShoveStunSeconds", &ItemTuning::RockShoveStunSeconds);
        field("LightningStunSeconds", &ItemTuning::LightningStunSeconds);
        field("BalloonHitMultiplier", &ItemTuning::BalloonHitMultiplier);
        field("TransformSeconds", &ItemTuning::TransformSeconds);
        field("RockSeconds", &ItemTuning::RockSeconds);
        field("ShieldSeconds", &ItemTuning::ShieldSeconds);
        field("BoxRespawnSeconds", &ItemTuning::BoxRespawnSeconds);
        field("BoostSeconds", &ItemTuning::BoostSeconds);
        field("MissileStunSeconds", &ItemTuning::MissileStunSeconds);
        field("MissileFallbackBoostSeconds", &ItemTuning::MissileFallbackBoostSeconds);
        field("NearCatchUp", &ItemTuning::NearCatchUp);
        field("FarDistance", &ItemTuning::FarDistance);
        field("AbilityFinishLockMeters", &ItemTuning::AbilityFinishLockMeters);
        field("AbilityFinishLockFraction", &ItemTuning::AbilityFinishLockFraction);
        field("StunWindowSeconds", &ItemTuning::StunWindowSeconds);
        field("StunWindowCapSeconds", &ItemTuning::StunWindowCapSeconds);
        field("StunImmuneSeconds", &ItemTuning::StunImmuneSeconds);
        field("HitGraceSeconds", &ItemTuning::HitGraceSeconds);
        field("NovaStunSeconds", &ItemTuning::NovaStunSeconds);
        field("SupernovaBudgetSeconds", &ItemTuning::SupernovaBudgetSeconds);
        field("SupernovaStunMinSeconds", &ItemTuning::SupernovaStunMinSeconds);
        field("SupernovaStunMaxSeconds", &ItemTuning::SupernovaStunMaxSeconds);
        field("NovaLeaderBoostSeconds", &ItemTuning::NovaLeaderBoostSeconds);
        field("SupernovaLeaderBoostSeconds", &ItemTuning::SupernovaLeaderBoostSeconds);
        field("LeaderWeights", &ItemTuning::LeaderWeights);
        field("LastWeights", &ItemTuning::LastWeights);
        field("MagnetSeconds", &ItemTuning::MagnetSeconds);
        field("MagnetRange", &ItemTuning::MagnetRange);
        field("MagnetStopDistance", &ItemTuning::MagnetStopDistance);
        field("MagnetLeaderBoostSeconds", &ItemTuning::MagnetLeaderBoostSeconds);
        field("MagnetGuardSeconds", &ItemTuning::MagnetGuardSeconds);
        field("SwapLeaderBoostSeconds", &ItemTuning::SwapLeaderBoostSeconds);
        field("MissileBackStunSeconds", &ItemTuning::MissileBackStunSeconds);
        field("LightningBehindStunSeconds", &ItemTuning::LightningBehindStunSeconds);
        field("BalloonSeconds", &ItemTuning::BalloonSeconds);
        field("SpringForwardFactor", &ItemTuning::SpringForwardFactor);
        field("BirdSpeed", &ItemTuning::BirdSpeed);
        field("BirdRewindSeconds", &ItemTuning::BirdRewindSeconds);
        field("GumFallSeconds", &ItemTuning::GumFallSeconds);
        field("GumLifeSeconds", &ItemTuning::GumLifeSeconds);
        field("GumRewindSeconds", &ItemTuning::GumRewindSeconds);
        field("HourglassRewindSeconds", &ItemTuning::HourglassRewindSeconds);
        field("SignatureShare", &ItemTuning::SignatureShare);
        field("V5DefenseHoldSeconds", &ItemTuning::V5DefenseHoldSeconds);
        field("V5AttackHoldSeconds", &ItemTuning::V5AttackHoldSeconds);
        field("V5SkillHoldSeconds", &ItemTuning::V5SkillHoldSeconds);
        field("V5TripleHoldSeconds", &ItemTuning::V5TripleHoldSeconds);
        field("V5SkillShare", &ItemTuning::V5SkillShare);
        field("V5SkillPity", &ItemTuning::V5SkillPity);
        field("RaceBag", &ItemTuning::RaceBag);
        field("V5TripleLeader", &ItemTuning::V5TripleLeader);
        field("V5TripleLast", &ItemTuning::V5TripleLast);
        field("V5StunScale", &ItemTuning::V5StunScale);
        field("V5HitSpeedKeep", &ItemTuning::V5HitSpeedKeep);
        field("HitBoostToAttackerSeconds", &ItemTuning::HitBoostToAttackerSeconds);
        field("SledSeconds", &ItemTuning::SledSeconds);
        field("GullRange", &ItemTuning::GullRange);
        field("GullRewindSeconds", &ItemTuning::GullRewindSeconds);
        field("SnowmanStunSeconds", &ItemTuning::SnowmanStunSeconds);
        field("SnowmanRewindSeconds", &ItemTuning::SnowmanRewindSeconds);
        field("BeachBallStunSeconds", &ItemTuning::BeachBallStunSeconds);
        field("AshCloudSeconds", &ItemTuning::AshCloudSeconds);
        field("LavaFallRewindSeconds", &ItemTuning::LavaFallRewindSeconds);
        field("SwapMinGap", &ItemTuning::SwapMinGap);
        field("SwapMaxGap", &ItemTuning::SwapMaxGap);
        field("OilSlipSeconds", &ItemTuning::OilSlipSeconds);
        field("OilLength", &ItemTuning::OilLength);
        field("SpringImpulse", &ItemTuning::SpringImpulse);
        field("SpringGlideSeconds", &ItemTuning::SpringGlideSeconds);
        field("NovaHitDelaySeconds", &ItemTuning::NovaHitDelaySeconds);
        field("SupernovaHitDelaySeconds", &ItemTuning::SupernovaHitDelaySeconds);
        field("DodgeLeadSeconds", &ItemTuning::DodgeLeadSeconds);
        field("DodgeWindowSeconds", &ItemTuning::DodgeWindowSeconds);
        field("DodgePerfectSeconds", &ItemTuning::DodgePerfectSeconds);
        field("DodgeGraceSeconds", &ItemTuning::DodgeGraceSeconds);
        field("DodgeGrazeRewindSeconds", &ItemTuning::DodgeGrazeRewindSeconds);
        field("DodgeLockSeconds", &ItemTuning::DodgeLockSeconds);
        field("WindRange", &ItemTuning::WindRange);
        field("WindPullSpeed", &ItemTuning::WindPullSpeed);
        field("WindPullMaxSeconds", &ItemTuning::WindPullMaxSeconds);
        field("WindTailGap", &ItemTuning::WindTailGap);
        field("WindFlightHeight", &ItemTuning::WindFlightHeight);
        field("WindPassDistance", &ItemTuning::WindPassDistance);
        field("WindHopSeconds", &ItemTuning::WindHopSeconds);
        field("WindHopHeight", &ItemTuning::WindHopHeight);
        field("MirrorRange", &ItemTuning::MirrorRange);
        field("MirrorWaitSeconds", &ItemTuning::MirrorWaitSeconds);
        field("DoorDistance", &ItemTuning::DoorDistance);
        field("DoorEntryLeadSeconds", &ItemTuning::DoorEntryLeadSeconds);
        field("DoorOpenSeconds", &ItemTuning::DoorOpenSeconds);
    }
};
}

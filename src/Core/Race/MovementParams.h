#pragma once

#include <cstdint>

namespace Tornik::Core
{
// How runners move: metres, seconds, metres per second. The tuning panel changes some of them; every device of one
// race needs the same.
struct MovementParams
{
    float BaseSpeed = 10.5f; // cruise speed, regained on flat ground
    float MaxSpeed = 18.5f;
    float MinSpeed = 4; // also that after a crash or a respawn
    float SpeedRecovery = 3;
    float DownhillAccel = 14; // per sine of the slope, as the next one
    float UphillDecel = 11;
    float UphillMinSpeedFactor = 0.85f; // of the cruise speed
    float UphillGetUpRecovery = 6;      // after a hit, instead of SpeedRecovery
    float UphillGetUpWindowSeconds = 4; // after a hit
    float RidgeWindFactor = 1.07f;      // on a deck, of the cruise speed; so the next ones
    float RailSpeedFactor = 0.65f;      // in a tunnel deck, of the speed cap
    float SnowTrailSpeedFactor = 0.87f; // a cap, where the others are a floor
    float IceBridgeSpeedFactor = 1.15f; // ice brows too
    float PierSpeedFactor = 1.12f;
    float RockShelfSpeedFactor = 1.12f;
    float ObsidianSpeedFactor = 1.08f;
    float AshPathSpeedFactor = 1.2f;
    float QuaySpeedFactor = 1.2f;
    float UpdraftGravityFactor = 0.5f;
    float UpdraftLift = 3;        // while the jump is held
    float ScreeWalkFactor = 0.9f; // of the cruise speed, unless sliding
    float Gravity = 32;
    float JumpImpulse = 9.5f;
    float MagnetPullFactor = 0.5f; // of the own movement, while pulled
    float SlipDecel = 9;           // on oil
    float GlideGravityScale = 0.3f;
    float EmberSpeedFactor = 0.7f;  // of MaxSpeed
    float LedgeSpeedFactor = 0.92f; // on a plain ledge, of the speed cap
    float AshSpeedFactor = 0.85f;   // of MaxSpeed
    float AshJumpFactor = 0.85f;
    float CrowdSpeedFactor = 0.91f;  // of the cruise speed
    float LavaRiverSpeedCap = 0.97f; // of the cruise speed
    float LavaEmberSeconds = 0.4f;   // given by the lava path
    float JumpHoldGravityScale = 0.4f;
    float HoldTimeMax = 0.22f; // seconds that a held jump is light
    float DoubleJumpImpulse = 8.5f;
    float CrestJumpGravityScale = 0.7f;
    float CrestSlopeThreshold = 0.06f; // steeper behind, flatter ahead
    float SlamSpeed = 24;
    float SlamBonusMin = 0;
    float SlamBonusMax = 4;             // on a downhill of 30 degrees
    float SlamMinHeight = 1;            // above what is below
    float SlamSpeedBand = 4;            // above the cruise speed, which a slam landing never passes
    float PerfectDownhillAngleDeg = 10; // at least
    float PerfectLandingAngleDeg = 45;  // between flight and ground
    float PerfectLandingBonus = 0.08f;  // of the speed
    std::int32_t ComboMax = 5;
    float BadUphillAngleDeg = 25;    // at least
    float BadLandingPenalty = 0.3f;  // of the speed
    float FallDepth = 8;             // below the edge, where a fall ends
    float CatchUpSpeedBonus = 0.05f; // at most
    float CatchUpStartGap = 6;       // metres behind the leader
    float CatchUpFullGap = 45;
    float FallRecoverySeconds = 0.9f;
    float FallSinkDepth = 3.4f; // out of sight
    float SlideSeconds = 0.55f;
    float SlideSpeedFactor = 0.94f; // when it starts
    float SlideHeight = 0.5f;
    float StandHeight = 1;
    float VaultTriggerDistance = 1.6f; // from the bar; nearer is well timed
    float VaultWindowSeconds = 0.5f;   // before the bar
    float VaultImpulse = 8;            // at least
    float VaultImpulseMax = 10.5f;
    float VaultLandingMargin = 0.4f; // past the bar
    float VaultSpeedFactor = 0.9f;   // untimed
    float VaultTimedSpeedFactor = 1.04f;
    float TunnelApproach = 0.8f;     // a slide goes on this near to a tunnel
    float ObstacleHitPenalty = 0.6f; // stored in tunings, without effect
    float CrashStunSeconds = 0.6f;
    float CrashKnockback = 2.2f;
    float CrashKnockbackPerRepeat = 0.9f;   // into the same obstacle
    float AssistWallJumpSeconds = 0.36f;    // before a wall, when a buffered jump fires
    float AssistWallJumpDistance = 1.2f;    // and at least so far
    float AssistTunnelSlideDistance = 1.2f; // before a tunnel, when a buffered slide fires
    std::int32_t AssistTimeoutTicks = 180;  // that a buffered press waits at most
    std::int32_t AssistAfterCrashes = 3;    // into the same obstacle
    bool AssistSlideUnderBars = false;      // instead of jumping them
    float BounceImpulse = 14.5f;            // of a pad
    float PadGapLookahead = 20;             // metres searched for a gap to carry over
    float PadLandMargin = 2;                // past that gap
    float CaveLaunchSpeed = 11;             // over a closed gate
    float CaveLaunchClearance = 0.5f;
    float EdgeCatch = 1;              // below the far edge, where one still catches it
    float RockWallSpeedFactor = 0.6f; // for each wall broken
    float SledDownhillMul = 2;
    float SledMaxFactor = 1.2f;   // downhill
    float SledFlatFactor = 0.97f; // where it does not go down
    float SledGlide = 0.7f;       // factor on the recovery
    float BalloonHoverHeight = 3;
    float BalloonSpeedFactor = 1.3f; // of the cruise speed
    float BalloonFlapHeight = 0.9f;  // at least, after a press
    float BalloonHighLift = 1.5f;    // at most, while held
    float BalloonDiveHeight = 0.15f;
    float BalloonDiveSeconds = 0.9f;
    float GhostSpeedFactor = 1.15f;
    float RockMinSpeedFactor = 1.15f; // of the cruise speed
    float BoostSpeedFactor = 1;       // on a boost strip and on a fallen bridge, of MaxSpeed
    float IceRecoveryFactor = 0;      // above the cruise speed
    float IceTractionFactor = 0.5f;   // below it
    float IceJumpFactor = 0.9f;
    float WaveDrag = 14;
    float WaveSpeedCap = 0.55f; // of the cruise speed
    float ShallowWaterSpeedCap = 0.7f;

    // The same at another pace.
    [[nodiscard]] MovementParams Faster(float factor) const
    {
        MovementParams faster = *this;
        faster.BaseSpeed *= factor;
        faster.MaxSpeed *= factor;
        return faster;
    }

    template <typename Visitor>
    static void Fields(Visitor&& field)
    {
        field("BaseSpeed", &MovementParams::BaseSpeed);
        field("MaxSpeed", &MovementParams::MaxSpeed);
        field("MinSpeed", &MovementParams::MinSpeed);
        field("SpeedRecovery", &MovementParams::SpeedRecovery);
        field("DownhillAccel", &MovementParams::DownhillAccel);
        field("UphillDecel", &MovementParams::UphillDecel);
        field("UphillMinSpeedFactor", &MovementParams::UphillMinSpeedFactor);
        field("UphillGetUpRecovery", &MovementParams::UphillGetUpRecovery);
        field("UphillGetUpWindowSeconds", &MovementParams::UphillGetUpWindowSeconds);
        field("RidgeWindFactor", &MovementParams::RidgeWindFactor);
        field("RailSpeedFactor", &MovementParams::RailSpeedFactor);
        field("SnowTrailSpeedFactor", &MovementParams::SnowTrailSpeedFactor);
        field("IceBridgeSpeedFactor", &MovementParams::IceBridgeSpeedFactor);
        field("PierSpeedFactor", &MovementParams::PierSpeedFactor);
        field("RockShelfSpeedFactor", &MovementParams::RockShelfSpeedFactor);
        field("ObsidianSpeedFactor", &MovementParams::ObsidianSpeedFactor);
        field("AshPathSpeedFactor", &MovementParams::AshPathSpeedFactor);
        field("QuaySpeedFactor", &MovementParams::QuaySpeedFactor);
        field("UpdraftGravityFactor", &MovementParams::UpdraftGravityFactor);
        field("UpdraftLift", &MovementParams::UpdraftLift);
        field("ScreeWalkFactor", &MovementParams::ScreeWalkFactor);
        field("Gravity", &MovementParams::Gravity);
        field("JumpImpulse", &MovementParams::JumpImpulse);
        field("MagnetPullFactor", &MovementParams::MagnetPullFactor);
        field("SlipDecel", &MovementParams::SlipDecel);
        field("GlideGravityScale", &MovementParams::GlideGravityScale);
        field("EmberSpeedFactor", &MovementParams::EmberSpeedFactor);
        field("LedgeSpeedFactor", &MovementParams::LedgeSpeedFactor);
        field("AshSpeedFactor", &MovementParams::AshSpeedFactor);
        field("AshJumpFactor", &MovementParams::AshJumpFactor);
        field("CrowdSpeedFactor", &MovementParams::CrowdSpeedFactor);
        field("LavaRiverSpeedCap", &MovementParams::LavaRiverSpeedCap);
        field("LavaEmberSeconds", &MovementParams::LavaEmberSeconds);
        field("JumpHoldGravityScale", &MovementParams::JumpHoldGravityScale);
        field("HoldTimeMax", &MovementParams::HoldTimeMax);
        field("DoubleJumpImpulse", &MovementParams::DoubleJumpImpulse);
        field("CrestJumpGravityScale", &MovementParams::CrestJumpGravityScale);
        field("CrestSlopeThreshold", &MovementParams::CrestSlopeThreshold);
        field("SlamSpeed", &MovementParams::SlamSpeed);
        field("SlamBonusMin", &MovementParams::SlamBonusMin);
        field("SlamBonusMax", &MovementParams::SlamBonusMax);
        field("SlamMinHeight", &MovementParams::SlamMinHeight);
        field("SlamSpeedBand", &MovementParams::SlamSpeedBand);
        field("PerfectDownhillAngleDeg", &MovementParams::PerfectDownhillAngleDeg);
        field("PerfectLandingAngleDeg", &MovementParams::PerfectLandingAngleDeg);
        field("PerfectLandingBonus", &MovementParams::PerfectLandingBonus);
        field("ComboMax", &MovementParams::ComboMax);
        field("BadUphillAngleDeg", &MovementParams::BadUphillAngleDeg);
        field("BadLandingPenalty", &MovementParams::BadLandingPenalty);
        field("FallDepth", &MovementParams::FallDepth);
        field("CatchUpSpeedBonus", &MovementParams::CatchUpSpeedBonus);
        field("CatchUpStartGap", &MovementParams::CatchUpStartGap);
        field("CatchUpFullGap", &MovementParams::CatchUpFullGap);
        field("FallRecoverySeconds", &MovementParams::FallRecoverySeconds);
        field("FallSinkDepth", &MovementParams::FallSinkDepth);
        field("SlideSeconds", &MovementParams::SlideSeconds);
        field("SlideSpeedFactor", &MovementParams::SlideSpeedFactor);
        field("SlideHeight", &MovementParams::SlideHeight);
        field("StandHeight", &MovementParams::StandHeight);
        field("VaultTriggerDistance", &MovementParams::VaultTriggerDistance);
        field("VaultWindowSeconds", &MovementParams::VaultWindowSeconds);
        field("VaultImpulse", &MovementParams::VaultImpulse);
        field("VaultImpulseMax", &MovementParams::VaultImpulseMax);
        field("VaultLandingMargin", &MovementParams::VaultLandingMargin);
        field("VaultSpeedFactor", &MovementParams::VaultSpeedFactor);
        field("VaultTimedSpeedFactor", &MovementParams::VaultTimedSpeedFactor);
        field("TunnelApproach", &MovementParams::TunnelApproach);
        field("ObstacleHitPenalty", &MovementParams::ObstacleHitPenalty);
        field("CrashStunSeconds", &MovementParams::CrashStunSeconds);
        field("CrashKnockback", &MovementParams::CrashKnockback);
        field("CrashKnockbackPerRepeat", &MovementParams::CrashKnockbackPerRepeat);
        field("AssistWallJumpSeconds", &MovementParams::AssistWallJumpSeconds);
        field("AssistWallJumpDistance", &MovementParams::AssistWallJumpDistance);
        field("AssistTunnelSlideDistance", &MovementParams::AssistTunnelSlideDistance);
        field("AssistTimeoutTicks", &MovementParams::AssistTimeoutTicks);
        field("AssistAfterCrashes", &MovementParams::AssistAfterCrashes);
        field("AssistSlideUnderBars", &MovementParams::AssistSlideUnderBars);
        field("BounceImpulse", &MovementParams::BounceImpulse);
        field("PadGapLookahead", &MovementParams::PadGapLookahead);
        field("PadLandMargin", &MovementParams::PadLandMargin);
        field("CaveLaunchSpeed", &MovementParams::CaveLaunchSpeed);
        field("CaveLaunchClearance", &MovementParams::CaveLaunchClearance);
        field("EdgeCatch", &MovementParams::EdgeCatch);
        field("RockWallSpeedFactor", &MovementParams::RockWallSpeedFactor);
        field("SledDownhillMul", &MovementParams::SledDownhillMul);
        field("SledMaxFactor", &MovementParams::SledMaxFactor);
        field("SledFlatFactor", &MovementParams::SledFlatFactor);
        field("SledGlide", &MovementParams::SledGlide);
        field("BalloonHoverHeight", &MovementParams::BalloonHoverHeight);
        field("BalloonSpeedFactor", &MovementParams::BalloonSpeedFactor);
        field("BalloonFlapHeight", &MovementParams::BalloonFlapHeight);
        field("BalloonHighLift", &MovementParams::BalloonHighLift);
        field("BalloonDiveHeight", &MovementParams::BalloonDiveHeight);
        field("BalloonDiveSeconds", &MovementParams::BalloonDiveSeconds);
        field("GhostSpeedFactor", &MovementParams::GhostSpeedFactor);
        field("RockMinSpeedFactor", &MovementParams::RockMinSpeedFactor);
        field("BoostSpeedFactor", &MovementParams::BoostSpeedFactor);
        field("IceRecoveryFactor", &MovementParams::IceRecoveryFactor);
        field("IceTractionFactor", &MovementParams::IceTractionFactor);
        field("IceJumpFactor", &MovementParams::IceJumpFactor);
        field("WaveDrag", &MovementParams::WaveDrag);
        field("WaveSpeedCap", &MovementParams::WaveSpeedCap);
        field("ShallowWaterSpeedCap", &MovementParams::ShallowWaterSpeedCap);
    }
};
}

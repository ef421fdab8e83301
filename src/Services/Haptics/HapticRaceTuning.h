#pragma once

#include <cstdint>

namespace Tornik::Services
{
// What a race feels like. Scales are parts of a cue's full strength.
struct HapticRaceTuning
{
    std::int32_t HitDedupeTicks = 12; // by which an event may move when a race is run anew
    std::int32_t LandDedupeTicks = 8;
    float LandingMinImpact = 2.5f; // metres per second, downwards; slower ones aren't felt
    float LandingSoftImpact = 4;
    float LandingHardImpact = 18;
    float LightningBehindScale = 0.625f; // struck while behind the one who threw it
    float MissileWarnWindow = 1.2f;      // seconds before it strikes
    float MissileWarnFarInterval = 0.28f;
    float MissileWarnNearInterval = 0.09f;
    float MissileWarnStopBefore = 0.12f;
    float MissileWarnFarScale = 0.64f;
    float HazardSawScale = 0.7f;
    float GeyserLiftFactor = 0.8f; // of its impulse
    float SledDownhillSlope = -0.03f;
    float BalloonSoftLandingWindow = 2.5f; // seconds
    float AvalancheRumbleAhead = 22;       // metres
    float AvalancheRumbleBehind = 6;
    float AvalancheFarScale = 0.35f;
    float AvalancheNearScale = 1;
    float FinishHoldSeconds = 0.8f; // from the finish to the end of the race's haptics
    float HeartbeatGapMs = 210;     // after the hit's own cue
    float HeartbeatIntervalMs = 360;
    float HeartbeatMinRemaining = 0.1f; // seconds of the stun
    float UltimateWarnLead = 0.25f;     // seconds before it strikes
    float UltimateWarnMinLead = 0.08f;
};
}

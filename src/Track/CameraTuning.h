#pragma once

#include <cstdint>

#include "Track/CameraShake.h"
#include "Track/RaceEye.h"

namespace Tornik::Track
{
enum class CameraImpact : std::int32_t
{
    None,
    Hit,
    AbilityHit,
    PoisonHit,
    Crash,
    Lightning,
    LightningStrike,
    Supernova,
    OwnAbility,
    Hourglass
};

// How the race is seen: metres, degrees, seconds.
struct CameraTuning
{
    float Distance = RaceEye::Back;
    float HeightOffset = RaceEye::Up;
    float PreviewDistance = 26; // while the course is shown
    float PreviewHeight = 9;
    float LookAheadMin = 2.4f; // at cruise speed
    float LookAheadMax = 5.2f; // at full speed
    float FovMin = 52;
    float FovMax = 62;
    float FollowSmooth = 0.12f;
    float HeightSmooth = 0.25f;
    float FovSmooth = 0.35f;
    float DeadZone = 0.45f; // within which a runner bounces without moving the view
    float DeadZoneRecenter = 0.7f;
    float FallSlack = 1.1f;
    float BackMost = 3;        // metres that the view steps back for a high jump
    float InsetMargin = 0.06f; // of the screen, between a runner's top and what the HUD covers

    CameraShake::Tuning Shake;
    float LandKickPerSpeed = 0.009f;
    float LandKickMax = 0.15f;
    float PerfectKick = 0.1f;
    float LandBadTrauma = 0.35f;
    float SlamTrauma = 0.2f;
    float HitTrauma = 0.5f;
    float AbilityHitTrauma = 0.62f;
    float PoisonHitTrauma = 0.3f;
    float CrashTrauma = 0.55f;
    float LightningTrauma = 0.42f;
    float LightningStrikeTrauma = 0.6f;
    float SupernovaTrauma = 0.75f;
    float OwnAbilityTrauma = 0.3f;
    float HourglassTrauma = 0.22f;

    [[nodiscard]] float TraumaOf(CameraImpact impact) const
    {
        switch (impact)
        {
        case CameraImpact::Hit:
            return HitTrauma;
        case CameraImpact::AbilityHit:
            return AbilityHitTrauma;
        case CameraImpact::PoisonHit:
            return PoisonHitTrauma;
        case CameraImpact::Crash:
            return CrashTrauma;
        case CameraImpact::Lightning:
            return LightningTrauma;
        case CameraImpact::LightningStrike:
            return LightningStrikeTrauma;
        case CameraImpact::Supernova:
            return SupernovaTrauma;
        case CameraImpact::OwnAbility:
            return OwnAbilityTrauma;
        case CameraImpact::Hourglass:
            return HourglassTrauma;
        default:
            return 0;
        }
    }
};
}

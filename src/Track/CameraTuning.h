#pragma once

#include <algorithm>
#include <cstdint>

#include "Track/CameraShake.h"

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
    float Distance = 11;
    float HeightOffset = 1.7f;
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
    float AimReach = 12;       // metres ahead at which the way down counts in full
    float AimIgnores = 0.5f;   // of its drop
    float AimShare = 0.75f;    // of the rest, by which the view is lower
    float AimMost = 2.4f;      // so that a jump still fits in above
    float BackMost = 3;        // metres that the view steps back for a high jump
    float InsetMargin = 0.06f; // of the screen, between a runner's top and what the HUD covers

    // So much the view is lower for a runner at x before the course falls. `heightAt` is asked up to AimReach ahead.
    template <typename HeightAt>
    [[nodiscard]] float AimLower(float x, float feet, HeightAt&& heightAt) const
    {
        constexpr int Samples = 4;
        float drop = 0; // what is nearer counts less: it's seen beside the runner
        for (int i = 1; i <= Samples; ++i)
        {
            const float part = static_cast<float>(i) / Samples;
            drop = std::max(drop, part * (feet - heightAt(x + part * AimReach)));
        }
        return std::clamp((drop - AimIgnores) * AimShare, 0.0f, AimMost);
    }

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

#pragma once

#include <cstdint>

#include "Core/Race/MovementParams.h"

namespace Tornik::Core
{
// The movement of runners as the game ships it, and as the tuning panel changes it. What it doesn't name stays as the
// rules have it.
struct MovementTuning
{
    float BaseSpeed = 10.5f;
    float MaxSpeed = 18.5f;
    float MinSpeed = 4;
    float SpeedRecovery = 3;
    float DownhillAccel = 14;
    float UphillDecel = 11;
    float Gravity = 32;
    float JumpImpulse = 9.5f;
    float JumpHoldGravityScale = 0.4f;
    float HoldTimeMax = 0.22f;
    float DoubleJumpImpulse = 8.5f;
    float CrestJumpGravityScale = 0.7f;
    float CrestSlopeThreshold = 0.06f;
    float SlamSpeed = 24;
    float SlamBonusMin = 0;
    float SlamBonusMax = 4;
    float SlamMinHeight = 1;
    float SlamSpeedBand = 4;
    float PerfectDownhillAngleDeg = 10;
    float PerfectLandingAngleDeg = 45;
    float PerfectLandingBonus = 0.08f;
    std::int32_t ComboMax = 5;
    float BadUphillAngleDeg = 25;
    float BadLandingPenalty = 0.3f;
    float FallDepth = 8;

    [[nodiscard]] Core::MovementParams ToParams() const
    {
        Core::MovementParams parameters;
        CopyTo(parameters);
        return parameters;
    }
    void CopyTo(Core::MovementParams& parameters) const
    {
        Pairs([&](auto, auto own, auto other) { parameters.*other = this->*own; });
    }

    // The field table of its file.
    template <typename Visitor>
    static void Fields(Visitor&& field)
    {
        Pairs([&](auto name, auto own, auto) { field(name, own); });
    }

private:
    template <typename Visitor>
    static void Pairs(Visitor&& pair)
    {
        using P = Core::MovementParams;
        using T = MovementTuning;
        pair("BaseSpeed", &T::BaseSpeed, &P::BaseSpeed);
        pair("MaxSpeed", &T::MaxSpeed, &P::MaxSpeed);
        pair("MinSpeed", &T::MinSpeed, &P::MinSpeed);
        pair("SpeedRecovery", &T::SpeedRecovery, &P::SpeedRecovery);
        pair("DownhillAccel", &T::DownhillAccel, &P::DownhillAccel);
        pair("UphillDecel", &T::UphillDecel, &P::UphillDecel);
        pair("Gravity", &T::Gravity, &P::Gravity);
        pair("JumpImpulse", &T::JumpImpulse, &P::JumpImpulse);
        pair("JumpHoldGravityScale", &T::JumpHoldGravityScale, &P::JumpHoldGravityScale);
        pair("HoldTimeMax", &T::HoldTimeMax, &P::HoldTimeMax);
        pair("DoubleJumpImpulse", &T::DoubleJumpImpulse, &P::DoubleJumpImpulse);
        pair("CrestJumpGravityScale", &T::CrestJumpGravityScale, &P::CrestJumpGravityScale);
        pair("CrestSlopeThreshold", &T::CrestSlopeThreshold, &P::CrestSlopeThreshold);
        pair("SlamSpeed", &T::SlamSpeed, &P::SlamSpeed);
        pair("SlamBonusMin", &T::SlamBonusMin, &P::SlamBonusMin);
        pair("SlamBonusMax", &T::SlamBonusMax, &P::SlamBonusMax);
        pair("SlamMinHeight", &T::SlamMinHeight, &P::SlamMinHeight);
        pair("SlamSpeedBand", &T::SlamSpeedBand, &P::SlamSpeedBand);
        pair("PerfectDownhillAngleDeg", &T::PerfectDownhillAngleDeg, &P::PerfectDownhillAngleDeg);
        pair("PerfectLandingAngleDeg", &T::PerfectLandingAngleDeg, &P::PerfectLandingAngleDeg);
        pair("PerfectLandingBonus", &T::PerfectLandingBonus, &P::PerfectLandingBonus);
        pair("ComboMax", &T::ComboMax, &P::ComboMax);
        pair("BadUphillAngleDeg", &T::BadUphillAngleDeg, &P::BadUphillAngleDeg);
        pair("BadLandingPenalty", &T::BadLandingPenalty, &P::BadLandingPenalty);
        pair("FallDepth", &T::FallDepth, &P::FallDepth);
    }
};
}

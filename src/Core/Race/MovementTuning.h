#pragma once

#include <cstdint>

#include "Core/Race/MovementParams.h"

namespace Tornik::Core
{
// What the tuning panel can change of the movement. Races start from it, and it starts as MovementParams has it.
struct MovementTuning
{
    static constexpr MovementParams Usual{};

    float BaseSpeed = Usual.BaseSpeed;
    float MaxSpeed = Usual.MaxSpeed;
    float MinSpeed = Usual.MinSpeed;
    float SpeedRecovery = Usual.SpeedRecovery;
    float DownhillAccel = Usual.DownhillAccel;
    float UphillDecel = Usual.UphillDecel;
    float Gravity = Usual.Gravity;
    float JumpImpulse = Usual.JumpImpulse;
    float JumpHoldGravityScale = Usual.JumpHoldGravityScale;
    float HoldTimeMax = Usual.HoldTimeMax;
    float DoubleJumpImpulse = Usual.DoubleJumpImpulse;
    float CrestJumpGravityScale = Usual.CrestJumpGravityScale;
    float CrestSlopeThreshold = Usual.CrestSlopeThreshold;
    float SlamSpeed = Usual.SlamSpeed;
    float SlamBonusMin = Usual.SlamBonusMin;
    float SlamBonusMax = Usual.SlamBonusMax;
    float SlamMinHeight = Usual.SlamMinHeight;
    float SlamSpeedBand = Usual.SlamSpeedBand;
    float PerfectDownhillAngleDeg = Usual.PerfectDownhillAngleDeg;
    float PerfectLandingAngleDeg = Usual.PerfectLandingAngleDeg;
    float PerfectLandingBonus = Usual.PerfectLandingBonus;
    std::int32_t ComboMax = Usual.ComboMax;
    float BadUphillAngleDeg = Usual.BadUphillAngleDeg;
    float BadLandingPenalty = Usual.BadLandingPenalty;
    float FallDepth = Usual.FallDepth;

    [[nodiscard]] MovementParams ToParams() const
    {
        MovementParams parameters;
        CopyTo(parameters);
        return parameters;
    }
    void CopyTo(MovementParams& parameters) const
    {
        parameters.BaseSpeed = BaseSpeed;
        parameters.MaxSpeed = MaxSpeed;
        parameters.MinSpeed = MinSpeed;
        parameters.SpeedRecovery = SpeedRecovery;
        parameters.DownhillAccel = DownhillAccel;
        parameters.UphillDecel = UphillDecel;
        parameters.Gravity = Gravity;
        parameters.JumpImpulse = JumpImpulse;
        parameters.JumpHoldGravityScale = JumpHoldGravityScale;
        parameters.HoldTimeMax = HoldTimeMax;
        parameters.DoubleJumpImpulse = DoubleJumpImpulse;
        parameters.CrestJumpGravityScale = CrestJumpGravityScale;
        parameters.CrestSlopeThreshold = CrestSlopeThreshold;
        parameters.SlamSpeed = SlamSpeed;
        parameters.SlamBonusMin = SlamBonusMin;
        parameters.SlamBonusMax = SlamBonusMax;
        parameters.SlamMinHeight = SlamMinHeight;
        parameters.SlamSpeedBand = SlamSpeedBand;
        parameters.PerfectDownhillAngleDeg = PerfectDownhillAngleDeg;
        parameters.PerfectLandingAngleDeg = PerfectLandingAngleDeg;
        parameters.PerfectLandingBonus = PerfectLandingBonus;
        parameters.ComboMax = ComboMax;
        parameters.BadUphillAngleDeg = BadUphillAngleDeg;
        parameters.BadLandingPenalty = BadLandingPenalty;
        parameters.FallDepth = FallDepth;
    }
};
}

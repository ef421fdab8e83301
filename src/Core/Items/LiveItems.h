#pragma once

#include <cstdint>

#include "Core/Items/ItemKind.h"

// What items put on the course. All live in fixed arrays; an entry that isn't Active is free. Owner and Target are
// runners, Dir is 1 forward and -1 back, X and Y are metres.
namespace Tornik::Core
{
struct SawState
{
    bool Active = false;
    float X = 0;
    std::int32_t Owner = 0;
    std::int32_t RemainingTicks = 0;
    float Dir = 0;
    bool Reflected = false;

    bool operator==(const SawState&) const = default;
};

struct TrapState
{
    bool Active = false;
    float X = 0;
    std::int32_t Owner = 0;
    std::int32_t RemainingTicks = 0;
    std::int32_t OwnerImmuneTicks = 0;

    bool operator==(const TrapState&) const = default;
};

struct OilState
{
    bool Active = false;
    float X = 0; // where the slick starts
    float Length = 0;
    std::int32_t Owner = 0;
    std::int32_t RemainingTicks = 0;
    std::int32_t OwnerImmuneTicks = 0;

    bool operator==(const OilState&) const = default;
};

struct MissileState
{
    bool Active = false;
    float X = 0;
    std::int32_t Owner = 0;
    std::int32_t Target = 0;
    std::int32_t RemainingTicks = 0;
    float Dir = 0;
    float Stun = 0; // seconds; 0 = the usual
    bool Reflected = false;
    std::int32_t ArmTick = 0;      // it doesn't strike before
    std::int32_t ContactTick = -1; // -1 = still flying

    bool operator==(const MissileState&) const = default;
};

struct SnowmanState
{
    bool Active = false;
    float X = 0;
    std::int32_t Owner = 0;
    std::int32_t RemainingTicks = 0;
    std::int32_t OwnerImmuneTicks = 0;

    bool operator==(const SnowmanState&) const = default;
};

struct BirdState
{
    bool Active = false;
    float X = 0;
    std::int32_t Owner = 0;
    std::int32_t RemainingTicks = 0;
    std::int32_t HitMask = 0; // runners it has passed

    bool operator==(const BirdState&) const = default;
};

struct GumState
{
    bool Active = false;
    float X = 0;
    std::int32_t Owner = 0;
    std::int32_t FallTicks = 0;
    std::int32_t LifeTicks = 0;

    bool operator==(const GumState&) const = default;
};

struct BeachBallState
{
    bool Active = false;
    float X = 0;
    float Y = 0;
    float VelX = 0;
    float VelY = 0;
    std::int32_t Owner = 0;
    std::int32_t RemainingTicks = 0;
    std::int32_t OwnerImmuneTicks = 0;
    std::int32_t HitRunner = -1; // the last one
    std::int32_t HitImmuneTicks = 0;
    std::int32_t Bounces = 0;

    bool operator==(const BeachBallState&) const = default;
};

struct DoorState
{
    bool Active = false;
    float EntryX = 0;
    float ExitX = 0;
    std::int32_t Layer = 0; // deck; -1 = the ground
    std::int32_t ExitLayer = 0;
    std::int32_t RemainingTicks = 0;
    std::int32_t Owner = 0;

    bool operator==(const DoorState&) const = default;
};

// An attack on its way that ducking can dodge.
struct ThreatState
{
    bool Active = false;
    ItemKind Kind = ItemKind::None;
    std::int32_t Owner = 0;
    std::int32_t Target = 0;
    std::int32_t TriggerTick = 0;
    std::int32_t ContactTick = 0;
    float Value = 0; // seconds of stun, or of rewind for an hourglass

    bool operator==(const ThreatState&) const = default;
};
}

#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "Core/Items/LiveItems.h"
#include "Core/Items/TrailPoint.h"
#include "Core/Race/DeterministicRandom.h"
#include "Core/Race/Element.h"

namespace Tornik::Core
{
// All that a race changes about its items. ItemSystem keeps its own in one, and copies it to and from others for
// rollback. Arrays by runner have room for a full race.
struct ItemSnapshot
{
    static constexpr int MaxRunners = 8;
    static constexpr int PoolSize = 8;
    static constexpr int ThreatPool = 32;
    static constexpr int BirdPool = 4;
    static constexpr int GumPool = 24;
    static constexpr int TrailTicks = 150;

    template <typename T>
    using PerRunner = std::array<T, MaxRunners>;

    std::array<SawState, PoolSize> Saws;
    std::array<TrapState, PoolSize> Traps;
    std::array<OilState, PoolSize> Oils;
    std::array<MissileState, PoolSize> Missiles;
    std::array<SnowmanState, PoolSize> Snowmen;
    std::array<BirdState, BirdPool> Birds;
    std::array<GumState, GumPool> Gums;
    std::array<BeachBallState, PoolSize> Balls;
    PerRunner<DoorState> Doors; // each runner has one
    std::array<ThreatState, ThreatPool> Threats;

    std::vector<DeterministicRandom> Rng; // by runner, so that nobody's boxes change another's
    std::vector<std::int32_t> BoxRespawnTick;
    std::uint32_t SeenKinds = 0; // by any box of this race
    std::int32_t Tick = 0;

    // Presses since the last tick.
    PerRunner<bool> UsePressed{};
    PerRunner<bool> AbilityPressed{};
    PerRunner<bool> DuckPressed{};

    std::int32_t LastAbilityTick = -1;
    std::int32_t GroundEffectUntil = -1;
    Element GroundEffectElement = Element::Water;
    PerRunner<std::int32_t> PendingTier{};  // skill on its way: 1 Nova, 2 Supernova
    PerRunner<std::int32_t> PendingTick{};  // when it strikes
    PerRunner<std::uint32_t> PendingMask{}; // whom

    PerRunner<std::array<TrailPoint, TrailTicks>> Trail{}; // rings
    PerRunner<std::int32_t> TrailHead{};                   // the newest entry
    PerRunner<std::int32_t> TrailCount{};

    bool DodgeLessonFired = false;

    bool operator==(const ItemSnapshot&) const = default;
};
}

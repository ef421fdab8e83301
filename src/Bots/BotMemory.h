#pragma once

#include <array>
#include <cstdint>
#include <limits>
#include <type_traits>

#include "Core/Items/ItemKind.h"
#include "Core/Race/DeterministicRandom.h"

namespace Tornik::Bots
{
// A small value in a whole word.
template <typename T>
class Wide
{
public:
    constexpr Wide(T value = {}) : _word(static_cast<std::uint32_t>(value)) {}
    constexpr operator T() const { return static_cast<T>(_word); }

private:
    std::uint32_t _word;
};

// All that a bot knows from one tick to the next. Every member is one word wide, so copying the words copies the bot,
// and no member can be left out of a snapshot.
//
// Handled, Seen and the like name the thing that the bot has last made up its mind about: most by where it starts, -1
// for none. Will, Dive, Jump and Slide are what it decided.
struct BotMemory
{
    using Words = std::array<std::uint32_t, 77>;
    static constexpr std::int32_t Never = std::numeric_limits<std::int32_t>::min();

    explicit BotMemory(std::uint32_t seed) : Rng(seed) {}

    Core::DeterministicRandom Rng;

    Wide<Core::ItemKind> AttackSeen;
    Wide<bool> AttackSmart;
    std::int32_t AttackUseAt = -1; // tick; -1 = when the moment is good

    // Set pieces.
    float IzDeckHandled = -1;
    float ScreeHandled = -1;
    float CreekHandled = -1;
    Wide<bool> IzDive;
    Wide<bool> ScreeWill;
    Wide<bool> CreekWill;
    float KisHandled = -1;
    Wide<bool> KisWill;
    float LiftHandled = -1;
    Wide<bool> LiftWill;
    float IceHandled = -1;
    float ConvoyHandled = -1;
    Wide<bool> IceWill;
    Wide<bool> IceReads; // waits until no drip hangs low
    Wide<bool> ConvoyDive;
    std::int32_t CrossGustHandled = -1; // number of the gust
    Wide<bool> CrossGustWill;

    // What stands, moves and washes over the road.
    float LastHazardHandled = -1;
    Wide<bool> HazardJump;
    Wide<bool> HazardSlide;
    Wide<bool> ObstacleMiss; // runs into the bar
    float LastWaveHandled = -1;
    Wide<bool> WaveJump;
    float SkiHandled = -1;
    Wide<bool> SkiWill;
    Wide<bool> SkiAir;            // flies from a ski jump
    std::int32_t BirdDodged = -1; // entry of the item system's list, as the next one
    std::int32_t GumDodged = -1;
    Wide<bool> V3Will; // for either of the two

    // Platforms and decks.
    Wide<bool> FerryDouble;        // a second jump is due
    std::int32_t ChainTarget = -1; // deck being jumped to
    float RideHandled = -1;
    Wide<bool> RideWill;
    std::int32_t GustHandled = -1; // number of the gust
    Wide<bool> GustWill;
    float StreetHandled = -1;
    Wide<bool> StreetDive;
    float HarborHandled = -1;
    Wide<bool> HarborWill;
    float SurfHandled = -1;
    Wide<bool> SurfWill;
    std::int32_t BallDodgeTick = -999;
    Wide<bool> BallDodgeWill;

    // The attack that a timed duck may dodge.
    std::int32_t SavusTrigger = -1;
    std::int32_t SavusFrom = -1;
    std::int32_t SavusKind = -1;
    std::int32_t SavusOffset = -1; // ticks before contact at which to duck, or Never
    Wide<bool> SavusDone;

    float GeyserHandled = -1;
    float RiverHandled = -1;
    float ArchHandled = -1;
    float ThermalHandled = -1;
    Wide<bool> GeyserWill;
    Wide<bool> RiverWill;
    Wide<bool> ArchWill;
    Wide<bool> ThermalWill;

    // Jumps.
    std::int32_t HoldRemaining = 0;  // ticks for which the button stays down
    std::int32_t PendingJumpAt = -1; // tick of a planned jump
    Wide<bool> PendingJumpIsGap;
    float LastGapHandled = -1;
    float LastCrestX = -100;
    Wide<bool> SlammedThisAir;
    float LastObstacleHandled = -1;
    Wide<bool> ObstacleSlide;
    float LastDropHandled = -1;

    Wide<Core::ItemKind> HeldSeen;
    Wide<bool> HeldSmart;
    std::int32_t UseAtTick = -1; // as AttackUseAt

    std::int32_t LastDodgeTick = -1000;
    Wide<bool> DodgeDecided;
    Wide<bool> DodgeWill;
    float LedgeHandled = -1;
    Wide<bool> LedgeWill;
};
static_assert(std::is_trivially_copyable_v<BotMemory> && sizeof(BotMemory) == sizeof(BotMemory::Words));
}

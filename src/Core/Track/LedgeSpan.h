#pragma once

#include <cstdint>

namespace Tornik::Core
{
// Decides how a deck is entered and left, and how it is dressed.
enum class DeckKind : std::uint8_t
{
    Ledge,
    Ridge,
    Tunnel,
    Landing,
    Roof,
    Stair,
    Bridge,
    Street,
    Quay,
    Cable,
    SnowTunnel,
    Shore,
    IceBridge,
    Pier,
    RockShelf,
    Wharf,
    Obsidian,
    AshPath,
    BasaltArch,
    Footbridge,
    Boardwalk,
    RiftRim,
    CaveLedge,
    BasaltSteps,
    IceStep,
    IceBrow,
    Plateau
};

// A deck above the ground: one more layer to run on. Its floor may have two holes, 0 and 1; a hole that ends where it
// starts is none.
struct LedgeSpan
{
    static constexpr float GapMargin = 0.5f;

    float Start = 0;
    float End = 0;
    float TopY = 0; // where runners stand
    DeckKind Kind = DeckKind::Ledge;
    float Ceiling = 0;       // head room of a closed deck; 0 = open
    std::int32_t Gate = -1;  // number of the gate that closes it; -1 = none
    float ForkStart = 0;     // where the fork to it begins
    float OtherY = 0;        // height of the other path
    float RequiredSpeed = 0; // metres per second to reach it by a jump; 0 = any
    float Gap0Start = 0;
    float Gap0End = 0;
    float Gap1Start = 0;
    float Gap1End = 0;

    [[nodiscard]] constexpr bool Contains(float x) const { return Start <= x && x <= End; }
    [[nodiscard]] constexpr bool InForkZone(float x) const { return ForkStart <= x && x <= End; }
    [[nodiscard]] constexpr bool EnteredByGate() const { return Gate >= 0; }
    [[nodiscard]] constexpr bool HasGaps() const { return Gap0Start < Gap0End; }
    [[nodiscard]] constexpr bool Enclosed() const { return Ceiling > 0; }

    // The edge of a hole is still floor.
    [[nodiscard]] constexpr bool HasFloor(float x) const
    {
        return Contains(x) && !(Gap0Start < x && x < Gap0End) && !(Gap1Start < x && x < Gap1End);
    }

    // Whether some floor lies under low..high. Reaching within GapMargin of a hole's edge is enough.
    [[nodiscard]] constexpr bool FloorOver(float low, float high) const
    {
        const auto inside = [&](float start, float end)
        { return start < end && low >= start + GapMargin && high <= end - GapMargin; };
        return Start <= high && End >= low && !inside(Gap0Start, Gap0End) && !inside(Gap1Start, Gap1End);
    }
};
}

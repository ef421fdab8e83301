#pragma once

#include <string_view>

#include "Core/Track/LedgeSpan.h"

namespace Tornik::Core
{
// The kind's own name; empty for a number that is no kind.
[[nodiscard]] constexpr std::string_view NameOf(DeckKind kind)
{
#define NAMED(kind)                                                                                                    \
    case DeckKind::kind:                                                                                               \
        return #kind;
    switch (kind)
    {
        NAMED(Ledge)
        NAMED(Ridge)
        NAMED(Tunnel)
        NAMED(Landing)
        NAMED(Roof)
        NAMED(Stair)
        NAMED(Bridge)
        NAMED(Street)
        NAMED(Quay)
        NAMED(Cable)
        NAMED(SnowTunnel)
        NAMED(Shore)
        NAMED(IceBridge)
        NAMED(Pier)
        NAMED(RockShelf)
        NAMED(Wharf)
        NAMED(Obsidian)
        NAMED(AshPath)
        NAMED(BasaltArch)
        NAMED(Footbridge)
        NAMED(Boardwalk)
        NAMED(RiftRim)
        NAMED(CaveLedge)
        NAMED(BasaltSteps)
        NAMED(IceStep)
        NAMED(IceBrow)
        NAMED(Plateau)
    }
#undef NAMED
    return {};
}

// What sets the kinds of decks apart for whoever runs. How fast one is on them, RunnerSim::DeckSpeed says.
struct DeckRules
{
    bool IsJumpedOnto = false; // from the ground
    bool HasForkStep = false;  // begins with a step up from a fork, and the ground sinks away beside it
    bool TakesFallen = false;  // who falls beside it gets up on it
    bool HasSolidSide = false; // nobody gets onto it from below its top
    bool TakesAtStart = false; // and further on only who was on it before
    bool IsOpenBelow = false;  // no head bumps into it

    [[nodiscard]] static constexpr DeckRules Of(DeckKind kind)
    {
        switch (kind)
        {
        case DeckKind::Ledge:
        case DeckKind::Ridge:
        case DeckKind::Roof:
        case DeckKind::Stair:
        case DeckKind::Bridge:
        case DeckKind::Cable:
        case DeckKind::Pier:
        case DeckKind::RockShelf:
        case DeckKind::BasaltArch:
        case DeckKind::IceBridge:
            return {.IsJumpedOnto = true};
        case DeckKind::Tunnel:
        case DeckKind::Landing:
        case DeckKind::Obsidian:
        case DeckKind::SnowTunnel:
            return {};
        case DeckKind::IceStep:
        case DeckKind::IceBrow:
            return {.IsOpenBelow = true};
        case DeckKind::Street:
        case DeckKind::Boardwalk:
        case DeckKind::RiftRim:
            return {.HasForkStep = true};
        case DeckKind::BasaltSteps:
            return {.HasForkStep = true, .IsOpenBelow = true};
        case DeckKind::Plateau:
            return {.HasForkStep = true, .TakesAtStart = true, .IsOpenBelow = true};
        case DeckKind::Quay:
        case DeckKind::Shore:
            return {.HasForkStep = true, .TakesFallen = true, .HasSolidSide = true};
        case DeckKind::Wharf:
        case DeckKind::AshPath:
            return {.HasForkStep = true, .TakesFallen = true, .HasSolidSide = true, .TakesAtStart = true};
        case DeckKind::Footbridge:
            return {.HasForkStep = true, .HasSolidSide = true, .TakesAtStart = true, .IsOpenBelow = true};
        case DeckKind::CaveLedge:
            return {.HasForkStep = true, .HasSolidSide = true, .TakesAtStart = true};
        }
        return {};
    }
};
}

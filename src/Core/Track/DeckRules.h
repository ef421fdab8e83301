#pragma once

#include "Core/Track/LedgeSpan.h"

namespace Tornik::Core
{
// What sets the kinds of decks apart for whoever runs. How fast one is on them, RunnerSim::DeckSpeed says.
struct DeckRules
{
    bool IsJumpedOnto = false; // from the ground
    bool HasForkStep = false;  // begins with a step up from a fork, and the ground sinks away beside it
    bool EndsOnGround = false; // who runs off its end walks on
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
            return {.IsJumpedOnto = true};
        case DeckKind::IceBridge:
            return {.IsJumpedOnto = true, .EndsOnGround = true};
        case DeckKind::Tunnel:
        case DeckKind::Landing:
        case DeckKind::Obsidian:
            return {};
        case DeckKind::SnowTunnel:
            return {.EndsOnGround = true};
        case DeckKind::IceStep:
            return {.IsOpenBelow = true};
        case DeckKind::IceBrow:
            return {.EndsOnGround = true, .IsOpenBelow = true};
        case DeckKind::Street:
            return {.HasForkStep = true};
        case DeckKind::Quay:
            return {.HasForkStep = true, .TakesFallen = true, .HasSolidSide = true};
        case DeckKind::Shore:
            return {.HasForkStep = true, .EndsOnGround = true, .TakesFallen = true, .HasSolidSide = true};
        case DeckKind::Wharf:
        case DeckKind::AshPath:
            return {.HasForkStep = true,
                    .EndsOnGround = true,
                    .TakesFallen = true,
                    .HasSolidSide = true,
                    .TakesAtStart = true};
        case DeckKind::Footbridge:
            return {.HasForkStep = true,
                    .EndsOnGround = true,
                    .HasSolidSide = true,
                    .TakesAtStart = true,
                    .IsOpenBelow = true};
        case DeckKind::CaveLedge:
            return {.HasForkStep = true, .EndsOnGround = true, .HasSolidSide = true, .TakesAtStart = true};
        case DeckKind::Boardwalk:
        case DeckKind::RiftRim:
            return {.HasForkStep = true, .EndsOnGround = true};
        case DeckKind::BasaltSteps:
            return {.HasForkStep = true, .EndsOnGround = true, .IsOpenBelow = true};
        case DeckKind::Plateau:
            return {.HasForkStep = true, .EndsOnGround = true, .TakesAtStart = true, .IsOpenBelow = true};
        }
        return {};
    }
};
}

#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

#include "Core/Items/ItemSlots.h"
#include "Core/Meta/Story/PlayerMastery.h"

namespace Tornik::Core::Lessons
{
using Meta::MoveKind;

// Something that the player has done, or that has happened to it.
struct MoveEvent
{
    MoveKind Kind = MoveKind::Jump;
    ItemKind Item = ItemKind::None; // dodged, picked or used
    std::int32_t Tier = 0;          // of a skill, from 1
    std::int32_t Count = 0;         // how often the player has done it now; told by whoever books it
};

// Finds the player's moves in what has changed about its runner since the last look.
class MoveTracker
{
public:
    void Reset(const RunnerState& state); // also after the race went back in time
    // Adds to `output`. The presses are those of the player's own input, in race ticks, -1 without one: what the runner
    // does by itself is no move.
    void Poll(const RunnerState& state, std::int32_t raceTick, std::int32_t lastJumpPress, std::int32_t lastDuckPress,
              std::vector<MoveEvent>& output);

private:
    // Counters only grow, so a race that is stepped again tells nothing twice.
    struct Counter
    {
        std::int32_t Most = 0;
        bool Rose(std::int32_t value)
        {
            const bool rose = value > Most;
            Most = std::max(Most, value);
            return rose;
        }
    };

    bool _isPrimed = false;
    std::int32_t _jumpsUsed = 0;
    bool _isSlamming = false;
    bool _isSliding = false;
    Counter _perfect;
    Counter _vaults;
    Counter _dodges;
    Counter _picks;
    Counter _uses;
    Counter _skills;
    Counter _crashes;
    Counter _falls;
    Counter _shields;
    ItemSlots::Snapshot _slots;
};
}

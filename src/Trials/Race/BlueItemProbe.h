#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <string>
#include <vector>

#include "Core/Race/RunnerState.h"

namespace Tornik::Items
{
class ItemEffectsView;
}

namespace Tornik::Race
{
class RaceController;
}

namespace Tornik::UI
{
// Photographs winds, doors and mirrors near the player, and measures what their effects cost: memory and draws in the
// frames that show some against those that don't.
class BlueItemProbe
{
public:
    BlueItemProbe(const Race::RaceController& race, const Items::ItemEffectsView& items, bool hasShots);

    void Step(std::int32_t frame); // in every frame of the race
    void Finish() const;           // writes the report; may raise

private:
    enum class Moment : std::uint8_t
    {
        Pull,
        Launch,
        DoorPass,
        Mirror,
        DoorOpen,
        Count
    };
    struct Shot
    {
        std::string File; // empty: a free place
        std::int32_t Frame = 0;
    };
    struct Cost // of the frames that show effects, or of the others
    {
        std::int32_t Frames = 0;
        std::int32_t Allocating = 0; // frames
        std::int64_t MostBytes = 0;
        std::int64_t Draws = 0;
        std::int32_t MostDraws = 0;
    };

    [[nodiscard]] const char* RoleOf(std::int32_t runner) const;
    void NoticeRunner(std::int32_t runner);
    void NoticeDoor(std::int32_t owner);
    void Add(Moment moment, std::int32_t runner);
    void TakeDue();
    void Measure();
    [[nodiscard]] std::int32_t Draws() const; // shown parts of doors, winds and mirrors

    const Race::RaceController& _race;
    const Items::ItemEffectsView& _items;
    const bool _hasShots;
    std::vector<Core::RunnerState> _before;                                                    // by runner
    std::vector<bool> _openDoors;                                                              // by owner
    std::array<std::array<std::int32_t, 2>, static_cast<std::size_t>(Moment::Count)> _shown{}; // the player's, others'
    std::array<Shot, 48> _shots;
    std::int32_t _frame = 0;
    double _mirrorUntil = 0; // game time
    std::int64_t _heap = 0;  // bytes in use
    Cost _active;
    Cost _idle;
};
}

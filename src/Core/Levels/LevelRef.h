#pragma once

namespace Tornik::Core
{
// Which level of which world is played, and whether it is a free race outside the story.
struct LevelRef
{
    static constexpr int LevelsPerWorld = 10;

    int WorldIndex = 0;
    int LevelIndex = 0; // from 1; 0 for a race without a level track of its own
    bool Free = false;

    [[nodiscard]] static constexpr LevelRef QuickRace() { return {0, 0, true}; }

    [[nodiscard]] constexpr bool HasTrack() const { return LevelIndex > 0; }
    [[nodiscard]] constexpr bool IsStory() const { return LevelIndex >= 1 && !Free; }

    [[nodiscard]] static constexpr int StarsFor(int rank, bool finished)
    {
        if (!finished)
            return 0;
        return rank < 2 ? 3 : rank == 2 ? 2 : 1;
    }
};
}

#pragma once

#include <cstdint>

namespace Tornik::Core::Meta
{
// What one race changed, for the results screen. All zero where it doesn't apply.
struct RaceProgress
{
    bool Has = false; // there was a race

    bool Rated = false;
    std::int32_t LeagueDelta = 0; // points
    std::int32_t RatingAfter = 0;
    std::int32_t LeagueBefore = 0;
    std::int32_t LeagueAfter = 0;
    std::int32_t RatedRaces = 0;
    std::uint8_t LeagueNote = 0; // as in the summary

    // League stars of the week.
    std::int32_t StarsGained = 0;
    std::int32_t StarsTotal = 0;
    std::int32_t StarsTarget = 0;
    std::int32_t StarCoins = 0;
    std::int32_t StarGems = 0;
    bool StarsCrossed = false;
    std::int32_t StarWheel = 0; // 1 silver, 2 gold

    // Season pass.
    std::int32_t PassGained = 0;
    std::int32_t PassTier = 0;
    bool PassTierUp = false;

    bool DailyBonus = false;
    bool DailyBanked = false;
    std::int32_t DailyUsed = 0;
    std::int32_t DailyTotal = 0;
    std::int32_t DailyCoins = 0; // of one bonus
    std::int32_t DailyPass = 0;

    std::int32_t GoalsDone = 0;
    std::int32_t GoalCoins = 0;
    std::int32_t GoalPass = 0;

    [[nodiscard]] std::int32_t BonusCoins() const { return (DailyBonus ? DailyCoins : 0) + StarCoins + GoalCoins; }
    // A rule softened or stopped the loss.
    [[nodiscard]] bool Protected() const { return Rated && LeagueNote >= 1 && LeagueNote <= 3; }
};
}

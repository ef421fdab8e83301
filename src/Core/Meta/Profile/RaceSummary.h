#pragma once

#include <algorithm>
#include <cstdint>
#include <string>

namespace Tornik::Core::Meta
{
// A finished race as the economy sees it.
struct RaceSummary
{
    std::int32_t Rank = 0; // from 1
    bool Finished = false;
    std::int32_t PerfectLandings = 0;
    std::int32_t AbilitiesUsed = 0;
    std::int32_t ItemsUsed = 0;
    std::int32_t WorldIndex = 0;
    std::int32_t LevelIndex = 0;
    bool IsStory = false;
    std::int32_t Stars = 0;         // of the level, after the race
    std::int32_t PreviousStars = 0; // and before it
    float FinishSeconds = 0;
    bool IsCup = false;     // the time trial of the week
    bool IsLiveCup = false; // online
    bool IsRated = false;   // league
    bool NoCoins = false;
    bool IsFriendly = false;
    std::int32_t RatingDelta = 0;
    std::int32_t HumanRank = 0; // among the humans
    std::int32_t Humans = 0;
    std::uint8_t RatingNote = 0; // why the rating moved as it did
    double SkillMu = 0;
    double SkillSigma = 0;
    std::int32_t FinishTicks = 0;
    std::int32_t Character = 0;
    std::string Rid{}; // race id
    bool HalfCoins = false;

    [[nodiscard]] bool Won() const { return Finished && Rank == 1; }
    [[nodiscard]] std::int32_t NewStars() const { return IsStory ? std::max(0, Stars - PreviousStars) : 0; }
    [[nodiscard]] bool CountsOnline() const { return (IsRated || IsCup) && !NoCoins; }
};
}

#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "Core/Items/ItemKind.h"
#include "Core/Items/ItemTuning.h"
#include "Core/Race/IRunnerInput.h"
#include "Core/Race/MovementParams.h"
#include "Core/Track/TrackProfile.h"

namespace Tornik::Bots
{
// How close and lively the races on a track are, measured over many of them. Ratios are 0 to 1.
struct BalanceReport
{
    static constexpr std::int32_t LastWindowTicks = 1200; // before the first runner finishes
    static constexpr std::int32_t MaxTicks = 24000;       // of one race
    static constexpr std::int32_t StuckTicks = 300;
    static constexpr std::int32_t SyncWindowTicks = 120;

    // The input of an entrant for one race.
    using InputFactory = std::function<std::shared_ptr<Core::IRunnerInput>(std::int32_t entrant, std::uint32_t seed)>;

    struct Plan
    {
        std::shared_ptr<const Core::TrackProfile> Track;
        std::int32_t Races = 20;
        std::uint32_t Seed = 1;
        std::int32_t Entrants = 8;
        InputFactory Inputs;
        Core::MovementParams Movement = {};
        std::vector<float> SpeedMultipliers = {}; // by entrant; 1 where there's none
        std::optional<Core::ItemTuning> Tuning = {};
        Core::ItemKind Signature = Core::ItemKind::None; // item of the level
    };
    [[nodiscard]] static BalanceReport Run(const Plan& plan);

    // In the words of the designers, with the ranges they aim at.
    [[nodiscard]] std::string Summary(std::span<const std::string> entrantNames = {}) const;

    // Sorts the values. 0 without any.
    [[nodiscard]] static float Percentile(std::vector<float>& values, float p);

    [[nodiscard]] float ChurnRatio() const { return RatioOfRaces(LeaderChangedInLastWindow); }
    [[nodiscard]] float AnyRankChurnRatio() const { return RatioOfRaces(AnyRankChangedInLastWindow); }

    std::int32_t Races = 0;
    std::int32_t LeaderChangedInLastWindow = 0;  // races
    std::int32_t AnyRankChangedInLastWindow = 0; // races
    std::vector<std::int32_t> WinsByEntrant;
    std::vector<float> AverageFinishByEntrant; // seconds; -1 = never finished
    float AverageHitsPerRace = 0;
    float AverageItemsUsedPerRace = 0;
    std::int32_t Unfinished = 0; // runners, over all races
    float AverageAbilitiesPerRunnerPerRace = 0;
    float SupernovaRatio = 0;           // of the abilities
    float HeldThenUsedRatio = 0;        // of the items used
    float BoostPassRatio = 0;           // of the boosts
    float AverageFinishSpread = 0;      // seconds from the first to the last
    float AverageLeaderGapAtWindow = 0; // metres to the second when the first finishes
    float AbilitySyncRatio = 0;         // of the abilities, with another runner's at about the same time
    float AbilityTimeSpread = 0;        // seconds; standard deviation within a race
    float WinMarginMedian = 0;          // seconds
    float MaxGapP90 = 0;                // metres from the first to the last
    float AverageStunPerRunner = 0;     // seconds a race
    std::int32_t Stuck = 0;             // runners, over all races
    float LedgeTakeRatio = 0;           // of the decks
    float CrashesPerRunner = 0;         // a race, as the next two
    float HazardHitsPerRunner = 0;
    float ItemHitsPerRunner = 0;

private:
    [[nodiscard]] float RatioOfRaces(std::int32_t races) const
    {
        return Races == 0 ? 0 : static_cast<float>(races) / static_cast<float>(Races);
    }
};
}

#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "Bots/BotProfile.h"
#include "Core/Levels/PieceList.h"
#include "Core/Race/RunnerState.h"
#include "Core/Track/TrackProfile.h"

// Says whether a track can be run: a strong bot, alone and without items, must never fall on it, and a medium one only
// now and then.
namespace Tornik::Bots::PlayabilityValidator
{
inline constexpr float MasterCleanRequired = 1;
inline constexpr float AverageCleanRequired = 0.7f;
inline constexpr std::int32_t DefaultRuns = 10;

struct Result
{
    float MasterClean;   // share of the strong bot's runs without a fall
    float AverageClean;  // and of the medium one's
    float MasterSeconds; // of a run, on average
    std::int32_t MasterFalls;
    std::int32_t AverageFalls;
    std::int32_t MasterCrashes; // into obstacles

    [[nodiscard]] bool Passes() const
    {
        return MasterClean >= MasterCleanRequired && AverageClean >= AverageCleanRequired;
    }
    [[nodiscard]] std::string ToText() const;

    bool operator==(const Result&) const = default;
};

[[nodiscard]] Result Check(const std::shared_ptr<const Core::TrackProfile>& track, std::int32_t runs = DefaultRuns);
[[nodiscard]] Result Check(const Core::PieceList& pieces, std::int32_t runs = DefaultRuns);

struct SoloRun
{
    Core::RunnerState End;
    std::int32_t Ticks;
};
// Ends at the finish, or after what a runner at walking pace would need.
[[nodiscard]] SoloRun Run(const std::shared_ptr<const Core::TrackProfile>& track, const BotProfile& profile,
                          std::uint32_t seed);
}

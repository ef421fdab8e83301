#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string_view>

#include "Core/Net/SkillRating.h"

namespace Tornik::Core::Meta
{
struct MetaState;
struct LiveConfig;
}

namespace Tornik::Core::Net
{
// Why a race moved the rating by another amount than the table says.
enum class DeltaReason : std::uint8_t
{
    Table = 0,
    StrongerRivals = 1,
    WeakerRivals = 2
};
// What kept a player from losing points.
enum class ProtectNote : std::uint8_t
{
    None = 0,
    Entry = 1,
    Warmup = 2,
    Floor = 3
};

// League points: what a rated race wins and costs, the leagues they open, and how a season carries them over.
namespace Rating
{
constexpr std::int32_t Start = 1000;
constexpr std::int32_t LeagueCount = 6;
constexpr std::int32_t EliteFloor = 2500;
constexpr std::int32_t LastPlace = 4; // the rank that a leaver gets
constexpr double BalancedBand = 0.1;  // a win probability this close to one half still counts as balanced
constexpr std::int32_t WarmupRaces = 5;
constexpr std::int32_t SeasonDropBelowFloor = 100;
constexpr std::int32_t WeightNoteBase = 3; // whoever keeps one note a race stores a DeltaReason r above 0 as 3 + r

constexpr std::array<std::string_view, LeagueCount> LeagueNames = {"Demir", "Bronz", "Gümüş", "Altın", "Elmas", "Elit"};
constexpr std::array<std::int32_t, LeagueCount> LeagueFloors = {0, 1150, 1400, 1700, 2050, EliteFloor};

[[nodiscard]] std::int32_t Delta(std::int32_t rankAmongHumans, std::int32_t humans);
[[nodiscard]] std::int32_t Drift(std::int32_t humans); // the mean of a table row
[[nodiscard]] std::int32_t Apply(std::int32_t rating, std::int32_t delta);

// A slot's party is above 0 for those who play together. Ranks count from 1, equal ranks are ties.
[[nodiscard]] std::int32_t PartyDelta(std::int32_t mySlot, std::span<const std::int32_t> partyBySlot,
                                      std::span<const std::int32_t> rankBySlot, std::int32_t humans);
// The same, with unlikely wins worth more and likely ones less. Skills may be empty.
[[nodiscard]] std::int32_t WeightedPartyDelta(std::int32_t mySlot, std::span<const std::int32_t> partyBySlot,
                                              std::span<const std::int32_t> rankBySlot, std::span<const Skill> skills,
                                              std::int32_t humans, DeltaReason& reason);

[[nodiscard]] std::int32_t ApplyProtected(std::int32_t rating, std::int32_t delta, std::int32_t ratedRaces,
                                          std::int32_t seasonBestLeague, bool leavePenalty, ProtectNote& note);
[[nodiscard]] std::int32_t ApplyProtected(std::int32_t rating, std::int32_t delta, std::int32_t ratedRaces,
                                          std::int32_t seasonBestLeague, bool leavePenalty);

[[nodiscard]] std::int32_t LeagueOf(std::int32_t rating);
[[nodiscard]] std::int32_t SeasonDrop(std::int32_t rating);
[[nodiscard]] std::int32_t ToNextLeague(std::int32_t rating);
[[nodiscard]] std::int32_t DisplayFloor(std::int32_t league);
[[nodiscard]] float Progress(std::int32_t rating); // 0..1 of the way through its league

[[nodiscard]] std::int32_t SeasonIndex(std::int32_t dayIndex, const Meta::LiveConfig& config);
[[nodiscard]] std::int32_t EliteWindowIndex(std::int32_t dayIndex, const Meta::LiveConfig& config);
// Rolls the saved rating into the season. The best league of the season that ended, or -1.
std::int32_t SyncSeason(Meta::MetaState& state, std::int32_t seasonIndex, std::int32_t eliteWindow);

[[nodiscard]] std::int32_t Bucket(std::int32_t rating);
}
}

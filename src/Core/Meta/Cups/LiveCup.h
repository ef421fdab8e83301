#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "Base/Dates.h"
#include "Core/Levels/LevelRef.h"

namespace Tornik::Core::Meta
{
struct LiveConfig;

// A line of a cup group's standings.
struct CupRow
{
    std::string Id; // account
    std::string Name;
    std::int32_t Element = 0; // character
    std::int32_t Points = 0;
    std::int32_t Races = 0;
    std::int32_t Firsts = 0;
    std::int32_t Seconds = 0;
    std::int32_t Thirds = 0;
    std::int32_t BestTicks = -1; // below 0 without a time
    std::int32_t Rank = 0;
};

// The weekly cup of online races: one track a week, a few races each, ranked in groups of players of one league.
namespace LiveCup
{
constexpr std::int32_t GroupSize = 30;
constexpr std::int32_t Worlds = 5;
using Dates::DayMs;
constexpr std::array<std::int32_t, 4> CrownTable = {25, 50, 80, 120}; // by reward band

// Why a player may not start.
constexpr std::string_view NoNickname = "no_nickname";
constexpr std::string_view Locked = "cup_locked";
constexpr std::string_view NoEntries = "no_entries";

enum class LeftUnit : std::uint8_t
{
    Days = 0,
    Hours = 1,
    Minutes = 2
};
struct TimeSpan
{
    std::int32_t Count = 0;
    LeftUnit Unit = LeftUnit::Minutes;

    bool operator==(const TimeSpan&) const = default;
};

[[nodiscard]] LevelRef TrackFor(std::int32_t week); // unless the backend names another
[[nodiscard]] std::int32_t PointsFor(std::int32_t rank, bool finished, bool left);

void Add(CupRow& row, std::int32_t points, std::int32_t rank, bool finished, bool left, std::int32_t ticks);
[[nodiscard]] std::int32_t Compare(const CupRow& a, const CupRow& b); // below 0 when `a` leads
void Rank(std::vector<CupRow>& rows);                                 // sorts and numbers them

// Bands 3 (best) to 0 share out a group by rank. The band is also the tier of the reward wheel.
[[nodiscard]] std::int32_t BandFor(std::int32_t rank, std::int32_t size);
[[nodiscard]] std::int32_t LastRankOf(std::int32_t band, std::int32_t size); // 0 when nobody is that good

[[nodiscard]] TimeSpan TimeLeft(std::int32_t week, std::int64_t nowMs);
[[nodiscard]] TimeSpan Left(std::int64_t endMs, std::int64_t nowMs);      // a unit that has begun counts
[[nodiscard]] TimeSpan WholeLeft(std::int64_t endMs, std::int64_t nowMs); // it doesn't: 90 minutes are an hour
[[nodiscard]] std::string_view Gate(std::int32_t nickLength, std::int32_t starsThisWeek, std::int32_t used,
                                    const LiveConfig& config); // empty when the way is free
}
}

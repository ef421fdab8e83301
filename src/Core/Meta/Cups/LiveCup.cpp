/*
 * Picks the weekly track, scores and ranks the races of a cup group, and works out reward bands,
 * remaining time and entry. Points from PointsFor are handed to Add, which folds one race into a
 * row; Rank then orders the rows with Compare and numbers them. Add leaves the rank alone, so Rank
 * has to run again after rows change. The finished ranks feed BandFor, which asks LastRankOf where
 * each band ends.
 */
#include "Core/Meta/Cups/LiveCup.h"

#include <algorithm>
#include <cstdint>

#include "Base/Dates.h"
#include "Base/Numbers.h"
#include "Base/Text.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Modes/Tournament.h"
#include "Core/Net/LobbyRules.h"

namespace Tornik::Core::Meta::LiveCup
{
using Dates::HourMs;
using Dates::MinuteMs;

namespace
{
constexpr std::int32_t RotationWeeks = 40; // each world with each of its eight levels
constexpr std::int32_t FirstLevel = 2;
constexpr std::int32_t ShortestNick = 3;
}

LevelRef TrackFor(std::int32_t week)
{
    // Week 47 gives turn 7, so world 2 and level 1 + 2 = 3. The world changes every week, the
    // level after each round of five worlds.
    const std::int32_t turn = FloorRemainder(week, RotationWeeks);
    const std::int32_t world = turn % Worlds;
    return {world, Net::LobbyRules::RoomLevel(world, turn / Worlds + FirstLevel), false};
}

std::int32_t PointsFor(std::int32_t rank, bool finished, bool left)
{
    // Leaving counts as not finishing, even when the finish was reached.
    return Modes::TournamentScoring::For(rank, finished && !left);
}

void Add(CupRow& row, std::int32_t points, std::int32_t rank, bool finished, bool left, std::int32_t ticks)
{
    row.Points = SaturatingAdd(row.Points, points);
    row.Races = SaturatingAdd(row.Races, 1);
    // Points and the race count are kept for everyone; medals and best time need a proper finish.
    if (!finished || left)
        return;
    std::int32_t* const podium[] = {&row.Firsts, &row.Seconds, &row.Thirds};
    if (rank >= 1 && rank <= 3)
        *podium[rank - 1] = SaturatingAdd(*podium[rank - 1], 1);
    // A negative best means no time yet, so the first positive time replaces it.
    if (ticks >= 1 && (row.BestTicks < 0 || ticks < row.BestTicks))
        row.BestTicks = ticks;
}

std::int32_t Compare(const CupRow& a, const CupRow& b)
{
    constexpr std::int32_t CupRow::*more[] = {&CupRow::Points, &CupRow::Firsts, &CupRow::Seconds, &CupRow::Thirds};
    for (const auto field : more)
        if (a.*field != b.*field)
            return a.*field > b.*field ? -1 : 1;
    // A missing time is the slowest: as an unsigned number it is larger than every time.
    const auto ticks = [](const CupRow& row) { return static_cast<std::uint32_t>(std::max(row.BestTicks, -1)); };
    // The clamp to -1 makes all negative times equal, so two rows without a time go on to the Id.
    if (ticks(a) != ticks(b))
        return ticks(a) < ticks(b) ? -1 : 1;
    // The Id settles full ties, so the order doesn't depend on how the rows arrived.
    return Text::Compare16(a.Id, b.Id);
}

void Rank(std::vector<CupRow>& rows)
{
    std::ranges::stable_sort(rows, [](const CupRow& a, const CupRow& b) { return Compare(a, b) < 0; });
    std::int32_t rank = 0;
    for (CupRow& row : rows)
        row.Rank = ++rank;
}

std::int32_t BandFor(std::int32_t rank, std::int32_t size)
{
    // Tries the best band first. Rank 5 of 30 misses band 3, which ends at rank 3, and lands in
    // band 2, which ends at 10. A rank below 1 gets band 0.
    std::int32_t band = rank < 1 ? 0 : 3;
    while (band > 0 && rank > LastRankOf(band, size))
        --band;
    return band;
}

std::int32_t LastRankOf(std::int32_t band, std::int32_t size)
{
    const std::int32_t players = std::max(0, size);
    switch (band)
    {
    case 0:
        return players;
    case 1:
        // Widened first, because doubling a large count would overflow 32 bits. 30 players give
        // 20.
        return static_cast<std::int32_t>(std::int64_t{players} * 2 / 3);
    case 2:
        return players / 3;
    case 3:
        return players / 10;
    default:
        return 0;
    }
}

TimeSpan TimeLeft(std::int32_t week, std::int64_t nowMs)
{
    return Left((std::int64_t{week} * 7 + 4) * DayMs, nowMs); // day 4 was the first Monday
}

TimeSpan Left(std::int64_t endMs, std::int64_t nowMs)
{
    // Exactly a day is still 24 hours, and a moment more is two days.
    const std::int64_t full = std::max<std::int64_t>(1, SaturatingSubtract(endMs, nowMs)) - 1;
    // Taking 1 ms off and adding a unit rounds up: 90 minutes become 2 hours. A moment already
    // past gives 1 minute.
    const auto begun = [=](std::int64_t unit) { return Saturate<std::int32_t>(full / unit + 1); };
    if (full >= DayMs)
        return {begun(DayMs), LeftUnit::Days};
    if (full >= HourMs)
        return {begun(HourMs), LeftUnit::Hours};
    return {begun(MinuteMs), LeftUnit::Minutes};
}

TimeSpan WholeLeft(std::int64_t endMs, std::int64_t nowMs)
{
    const std::int64_t left = SaturatingSubtract(endMs, nowMs);
    if (left >= DayMs)
        return {Saturate<std::int32_t>(left / DayMs), LeftUnit::Days};
    if (left >= HourMs)
        return {static_cast<std::int32_t>(left / HourMs), LeftUnit::Hours};
    // Never shows 0 minutes, not even after the end.
    return {static_cast<std::int32_t>(std::max<std::int64_t>(1, left / MinuteMs)), LeftUnit::Minutes};
}

std::string_view Gate(std::int32_t nickLength, std::int32_t starsThisWeek, std::int32_t used, const LiveConfig& config)
{
    // The checks run in order, so a short nickname is reported before missing stars or used-up
    // races.
    if (nickLength < ShortestNick)
        return NoNickname;
    if (starsThisWeek < config.CupEntryStars)
        return Locked;
    return used < config.CupRaces ? std::string_view() : NoEntries;
}
}

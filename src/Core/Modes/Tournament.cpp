/*
 * Builds the track list of a race series and keeps its standings. A plan holds two parallel lists,
 * the world and the level of each race, drawn by chance, climbing through one world or given by
 * hand. Record turns the outcomes of a race into points, wins and places per row, and Compare
 * orders the rows by them, with Why finding the tie-break. RankedBefore takes the last race off
 * again, so it needs the same outcomes that Record got last.
 */
#include "Core/Modes/Tournament.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <set>

#include "Base/Numbers.h"
#include "Base/Text.h"
#include "Core/Net/LobbyRules.h"

namespace Tornik::Core::Modes
{
namespace
{
constexpr std::int32_t HardestMixedLevel = 9;

// The level that race i of n aims at: an even climb from 2 to 9 with a little chance in it.
std::int32_t TargetLevel(std::int32_t race, std::int32_t races, DeterministicRandom& random)
{
    constexpr std::int32_t lowest = 2;
    constexpr std::int32_t span = HardestMixedLevel - lowest;
    // The last race of a longer series is fixed at 9 and draws no random number.
    if (races > 1 && race == races - 1)
        return HardestMixedLevel;
    // Race 0 of 4 gives 0.5 / 4 * 7 = 0.875, so below is 0 and a draw under 875 picks level 3, any
    // other level 2.
    const double position = (race + 0.5) / races * span;
    const std::int32_t below = FloorToInt(position);
    const std::int32_t above = std::min(span, below + 1);
    const bool up = random.NextInt(1000) < TruncateToInt((position - below) * 1000);
    return (up ? above : below) + lowest;
}

// Callers must rule out an empty plan first: the upper bound would be -1, and std::clamp needs low
// <= high. In a plan of 4 races, race 12 becomes 3.
std::int32_t ClampedRace(const TournamentPlan& plan, std::int32_t race)
{
    return std::clamp(race, 0, plan.Races() - 1);
}
}

TournamentPlan TournamentPlan::Mixed(std::int32_t races, std::int32_t worldCount, std::uint32_t seed)
{
    const std::int32_t count = std::clamp(races, 1, MaxRaces);
    // Setting the lowest bit keeps the seed from being zero. Seeds 4 and 5 therefore give the same
    // plan.
    DeterministicRandom random(seed | 1);
    TournamentPlan plan;
    plan.Worlds.resize(static_cast<std::size_t>(count));
    ShareWorlds(plan.Worlds, worldCount, random);

    std::set<std::pair<std::int32_t, std::int32_t>> used;
    std::int32_t level = 2;
    for (std::int32_t race = 0; race < count; ++race)
    {
        const std::int32_t world = plan.Worlds[static_cast<std::size_t>(race)];
        // Starting from the level of the race before keeps the levels from ever falling, even when
        // the draw comes out lower.
        level = std::max(level, TargetLevel(race, count, random));
        // The same world and level shouldn't come twice, so the level climbs until the pair is
        // new. At 9 it stops, and there a pair may repeat.
        while (level < HardestMixedLevel && used.contains({world, level}))
            ++level;
        used.emplace(world, level);
        plan.Levels.push_back(level);
    }
    return plan;
}

// Fills the slots block by block, each block a fresh shuffle of all worlds. 7 slots and 3 worlds
// take two whole blocks and one world of a third, so the counts differ by one at most.
void TournamentPlan::ShareWorlds(std::span<std::int32_t> slots, std::int32_t worldCount, DeterministicRandom& random)
{
    // At least one entry is needed: with an empty block, size() - 1 would wrap around and the
    // outer loop would never fill a slot.
    std::vector<std::int32_t> block(static_cast<std::size_t>(std::max(1, worldCount)));
    for (std::size_t filled = 0; filled < slots.size();)
    {
        std::iota(block.begin(), block.end(), 0);
        for (std::size_t i = block.size() - 1; i > 0; --i)
            std::swap(block[i], block[static_cast<std::size_t>(random.NextInt(static_cast<std::int32_t>(i) + 1))]);
        // Within a block no world repeats, so only the seam between two blocks can. Swapping the
        // first two entries is enough, as they differ. With a single world the repeat can't be
        // avoided.
        if (block.size() > 1 && filled > 0 && block[0] == slots[filled - 1])
            std::swap(block[0], block[1]);
        for (std::size_t i = 0; i < block.size() && filled < slots.size(); ++i)
            slots[filled++] = block[i];
    }
}

TournamentPlan TournamentPlan::WorldTour(std::int32_t races, std::int32_t world)
{
    TournamentPlan plan;
    plan.Pick = TrackPick::WorldTour;
    for (std::int32_t race = 0; race < std::clamp(races, 1, MaxRaces); ++race)
    {
        plan.Worlds.push_back(world);
        // One level more each race, held at MaxLevel: a start at 8 gives 8, 9, 10, 10.
        plan.Levels.push_back(std::min(Net::LobbyRules::RoomLevel(world, 1) + race, MaxLevel));
    }
    return plan;
}

TournamentPlan TournamentPlan::Of(TrackPick pick, std::span<const std::int32_t> worlds,
                                  std::span<const std::int32_t> levels)
{
    // Cutting both lists to the shorter one keeps them equally long, which LevelAt needs because
    // races are counted by Worlds alone. 3 worlds and 5 levels make 3 races.
    const auto races = std::min({worlds.size(), levels.size(), static_cast<std::size_t>(MaxRaces)});
    TournamentPlan plan;
    plan.Pick = pick;
    plan.Worlds.assign(worlds.begin(), worlds.begin() + static_cast<std::ptrdiff_t>(races));
    plan.Levels.assign(levels.begin(), levels.begin() + static_cast<std::ptrdiff_t>(races));
    return plan;
}

TournamentPlan TournamentPlan::Manual(std::span<const std::int32_t> worlds, std::span<const std::int32_t> levels)
{
    return Of(TrackPick::Manual, worlds, levels);
}

TournamentPlan TournamentPlan::Single(std::int32_t world, std::int32_t level)
{
    const std::int32_t atLeastFirst = std::max(1, level);
    // The spans point at a parameter and a local. That works because Of copies the values before
    // this method returns.
    return Manual({&world, 1}, {&atLeastFirst, 1});
}

std::int32_t TournamentPlan::WorldAt(std::int32_t race) const
{
    return Worlds.empty() ? 0 : Worlds[static_cast<std::size_t>(ClampedRace(*this, race))];
}

std::int32_t TournamentPlan::LevelAt(std::int32_t race) const
{
    return Levels.empty() ? 1 : Levels[static_cast<std::size_t>(ClampedRace(*this, race))];
}

TournamentPlan TournamentPlan::WithRace(std::int32_t race, std::int32_t world, std::int32_t level) const
{
    // Going through Manual marks the copy as picked by hand, even if the race lies outside the
    // plan and no track changes.
    TournamentPlan plan = Manual(Worlds, Levels);
    if (race >= 0 && race < plan.Races())
    {
        plan.Worlds[static_cast<std::size_t>(race)] = world;
        plan.Levels[static_cast<std::size_t>(race)] = level;
    }
    return plan;
}

std::span<const std::int32_t> TournamentScoring::TableFor(std::int32_t seats)
{
    // Static storage lets the returned span outlive the call.
    static constexpr std::int32_t points[] = {10, 6, 3, 1};
    static constexpr std::int32_t pointsWide[] = {15, 12, 10, 8, 6, 4, 2, 1};
    if (seats > 4)
        return pointsWide;
    return points;
}

// Second of 6 seats earns 12, second of 4 earns 6. A rank beyond the table, such as 5 with 4
// seats, earns nothing, and neither does an unfinished race.
std::int32_t TournamentScoring::For(std::int32_t rank, bool finished, std::int32_t seats)
{
    const auto table = TableFor(seats);
    return finished && rank >= 1 && rank <= static_cast<std::int32_t>(table.size())
               ? table[static_cast<std::size_t>(rank - 1)]
               : 0;
}

// The pointer goes stale when _rows grows, so Record looks the row up anew for each outcome.
TournamentRow* TournamentState::FindRow(const std::string& id)
{
    const auto row = std::ranges::find(_rows, id, &TournamentRow::Id);
    return row == _rows.end() ? nullptr : &*row;
}

const TournamentRow* TournamentState::Find(const std::string& id) const
{
    return const_cast<TournamentState*>(this)->FindRow(id);
}

// The longest Places list counts. It can fall short of PlayedRaces, for instance when Load is
// given rows without places.
std::size_t TournamentState::RecordedRaces() const
{
    std::size_t races = 0;
    for (const TournamentRow& row : _rows)
        races = std::max(races, row.Places.size());
    return races;
}

void TournamentState::Record(std::span<const RaceOutcome> outcomes)
{
    // Taken before any row changes: it is the index of this race in Places and tells which rows
    // still lack their entry.
    const std::size_t before = RecordedRaces();
    const auto seats = static_cast<std::int32_t>(outcomes.size());
    for (const RaceOutcome& outcome : outcomes)
    {
        TournamentRow* row = FindRow(outcome.Id);
        if (!row)
        {
            row = &_rows.emplace_back();
            row->Id = outcome.Id;
            row->Bot = outcome.Bot;
            // A late joiner gets a 0 for each race missed. Whoever first appears in the third race
            // and wins it has 0, 0, 1.
            row->Places.assign(before, 0);
        }
        row->Name = outcome.Name;
        row->Points += TournamentScoring::For(outcome.Rank, outcome.Finished, seats);
        row->Wins += outcome.Finished && outcome.Rank == 1 ? 1 : 0;
        row->Races += 1;
        row->Seconds += outcome.Finished ? outcome.Seconds : 0;
        // The size check keeps a second outcome with the same Id from adding another place.
        if (row->Places.size() == before)
            row->Places.push_back(outcome.Finished ? std::max(outcome.Rank, 0) : 0);
    }
    // Runners absent from this race get a 0, so that the same index means the same race in their
    // lists too.
    for (TournamentRow& row : _rows)
        if (row.Places.size() == before)
            row.Places.push_back(0);
    ++PlayedRaces;
}

void TournamentState::Load(std::int32_t playedRaces, std::vector<TournamentRow> rows)
{
    PlayedRaces = std::max(0, playedRaces);
    _rows = std::move(rows);
}

std::int32_t TournamentState::PlaceCount(const TournamentRow& row, std::int32_t place)
{
    return static_cast<std::int32_t>(std::ranges::count(row.Places, place));
}

std::int32_t TournamentState::PlaceOrLast(const TournamentRow& row, std::int32_t race)
{
    // Larger than any real place, so a missing or unfinished race compares as worse than eighth.
    constexpr std::int32_t last = 99;
    if (race < 0 || race >= static_cast<std::int32_t>(row.Places.size()))
        return last;
    const std::int32_t place = row.Places[static_cast<std::size_t>(race)];
    return place < 1 ? last : place;
}

// With equal points, the count of first places decides, then that of second places and so on to
// eighth. If all agree, the races are compared from the last one backwards. Places 1, 3 against 3,
// 1 give LastRace with value 2.
TournamentState::Reason TournamentState::Why(const TournamentRow& a, const TournamentRow& b)
{
    if (a.Points != b.Points)
        return {};
    for (std::int32_t place = 1; place <= 8; ++place)
        if (PlaceCount(a, place) != PlaceCount(b, place))
            return {TieBreak::Places, place};
    for (auto race = static_cast<std::int32_t>(std::max(a.Places.size(), b.Places.size())); race > 0; --race)
        if (PlaceOrLast(a, race - 1) != PlaceOrLast(b, race - 1))
            return {TieBreak::LastRace, race};
    return {TieBreak::Same, 0};
}

// More points or more of the deciding place lead, but in a single race the lower place does. For
// 1, 3 against 3, 1 the result is 3 - 1 = 2, so b leads.
std::int32_t TournamentState::Compare(const TournamentRow& a, const TournamentRow& b)
{
    if (a.Points != b.Points)
        return b.Points - a.Points;
    const Reason reason = Why(a, b);
    switch (reason.By)
    {
    case TieBreak::Places:
        return PlaceCount(b, reason.Value) - PlaceCount(a, reason.Value);
    case TieBreak::LastRace:
        return PlaceOrLast(a, reason.Value - 1) - PlaceOrLast(b, reason.Value - 1);
    // Only Same gets here, as unequal points have returned above. The Ids then settle the order.
    default:
        return Text::Compare16(a.Id, b.Id);
    }
}

std::vector<TournamentRow> TournamentState::Ranked() const
{
    // Sorting a copy leaves _rows in the order in which the runners came in.
    std::vector<TournamentRow> rows = _rows;
    std::ranges::stable_sort(rows, [](const auto& a, const auto& b) { return Compare(a, b) < 0; });
    return rows;
}

std::vector<TournamentRow> TournamentState::RankedBefore(std::span<const RaceOutcome> outcomes) const
{
    // If the places don't cover all played races, the last entry may belong to an earlier race and
    // removing it would be wrong. The current standings are returned instead.
    if (outcomes.empty() || static_cast<std::int32_t>(RecordedRaces()) < PlayedRaces)
        return Ranked();
    TournamentState before(Plan);
    before._rows = _rows;
    for (TournamentRow& row : before._rows)
    {
        if (!row.Places.empty())
            row.Places.pop_back();
        for (const RaceOutcome& outcome : outcomes)
        {
            if (outcome.Id != row.Id)
                continue;
            // The number of outcomes picks the points table, as in Record. With only part of the
            // list, other points would be subtracted than were given.
            const auto seats = static_cast<std::int32_t>(outcomes.size());
            row.Points = std::max(0, row.Points - TournamentScoring::For(outcome.Rank, outcome.Finished, seats));
            row.Wins = std::max(0, row.Wins - (outcome.Finished && outcome.Rank == 1 ? 1 : 0));
            row.Races = std::max(0, row.Races - 1);
            row.Seconds = std::max(0.0f, row.Seconds - (outcome.Finished ? outcome.Seconds : 0));
        }
    }
    return before.Ranked();
}
}

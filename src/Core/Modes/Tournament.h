#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "Core/Race/DeterministicRandom.h"

namespace Tornik::Core::Modes
{
enum class TrackPick : std::uint8_t
{
    Mixed = 0,
    WorldTour = 1,
    Manual = 2
};

// The tracks of a series, in order.
class TournamentPlan
{
public:
    static constexpr std::int32_t MaxRaces = 10;
    static constexpr std::int32_t MaxLevel = 10;

    TrackPick Pick = TrackPick::Mixed;
    std::vector<std::int32_t> Worlds;
    std::vector<std::int32_t> Levels; // as many

    [[nodiscard]] static TournamentPlan Mixed(std::int32_t races, std::int32_t worldCount, std::uint32_t seed);
    [[nodiscard]] static TournamentPlan WorldTour(std::int32_t races, std::int32_t world);
    [[nodiscard]] static TournamentPlan Manual(std::span<const std::int32_t> worlds,
                                               std::span<const std::int32_t> levels);
    [[nodiscard]] static TournamentPlan Of(TrackPick pick, std::span<const std::int32_t> worlds,
                                           std::span<const std::int32_t> levels);
    [[nodiscard]] static TournamentPlan Single(std::int32_t world, std::int32_t level);

    [[nodiscard]] std::int32_t Races() const { return static_cast<std::int32_t>(Worlds.size()); }
    [[nodiscard]] std::int32_t WorldAt(std::int32_t race) const; // the race is clamped into the plan
    [[nodiscard]] std::int32_t LevelAt(std::int32_t race) const;
    [[nodiscard]] TournamentPlan WithRace(std::int32_t race, std::int32_t world, std::int32_t level) const;
    [[nodiscard]] bool SameTracks(const TournamentPlan& other) const
    {
        return Worlds == other.Worlds && Levels == other.Levels;
    }

    // Every world equally often, none twice in a row.
    static void ShareWorlds(std::span<std::int32_t> slots, std::int32_t worldCount, DeterministicRandom& random);

    bool operator==(const TournamentPlan&) const = default;
};

// What a rank is worth.
namespace TournamentScoring
{
[[nodiscard]] std::span<const std::int32_t> TableFor(std::int32_t seats);
[[nodiscard]] std::int32_t For(std::int32_t rank, bool finished, std::int32_t seats = 4);
}

// One runner's result of one race of a series.
struct RaceOutcome
{
    std::string Id;
    std::string Name;
    bool Bot = false;
    std::int32_t Rank = 0; // from 1
    bool Finished = false;
    float Seconds = 0;
};

struct TournamentRow
{
    std::string Id;
    std::string Name;
    bool Bot = false;
    std::int32_t Points = 0;
    std::int32_t Wins = 0;
    std::int32_t Races = 0;
    float Seconds = 0;                // of the finished races together
    std::vector<std::int32_t> Places; // one entry a race: 1..8, or 0 for one not finished or not run

    bool operator==(const TournamentRow&) const = default;
};

// A running series as the room tells it.
struct SeriesInfo
{
    TournamentPlan Plan;
    std::int32_t PlayedRaces = 0;
    std::vector<TournamentRow> Rows;

    [[nodiscard]] bool Done() const { return PlayedRaces >= Plan.Races(); }
};

enum class TieBreak : std::uint8_t
{
    None = 0,
    Places = 1,
    LastRace = 2,
    Same = 3
};

class TournamentState
{
public:
    // Why two rows with equal points stand in their order, with the place or the race (from 1) that decides.
    struct Reason
    {
        TieBreak By = TieBreak::None;
        std::int32_t Value = 0;

        bool operator==(const Reason&) const = default;
    };

    explicit TournamentState(TournamentPlan plan) : Plan(std::move(plan)) {}

    const TournamentPlan Plan;
    std::int32_t PlayedRaces = 0;

    [[nodiscard]] const std::vector<TournamentRow>& Rows() const { return _rows; }
    [[nodiscard]] bool Done() const { return PlayedRaces >= Plan.Races(); }
    [[nodiscard]] std::int32_t NextRace() const { return std::min(PlayedRaces, Plan.Races() - 1); }

    void Record(std::span<const RaceOutcome> outcomes);
    void Load(std::int32_t playedRaces, std::vector<TournamentRow> rows);
    [[nodiscard]] const TournamentRow* Find(const std::string& id) const;

    [[nodiscard]] std::vector<TournamentRow> Ranked() const; // the leader first
    // The standings without the given race, which must be the last one recorded.
    [[nodiscard]] std::vector<TournamentRow> RankedBefore(std::span<const RaceOutcome> outcomes) const;

    [[nodiscard]] static std::int32_t Compare(const TournamentRow& a, const TournamentRow& b); // below 0: a leads
    [[nodiscard]] static Reason Why(const TournamentRow& a, const TournamentRow& b);
    [[nodiscard]] static std::int32_t PlaceCount(const TournamentRow& row, std::int32_t place);
    [[nodiscard]] static std::int32_t PlaceOrLast(const TournamentRow& row, std::int32_t race); // 99 without a place

private:
    TournamentRow* FindRow(const std::string& id);
    [[nodiscard]] std::size_t RecordedRaces() const;

    std::vector<TournamentRow> _rows;
};
}

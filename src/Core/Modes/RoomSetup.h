#pragma once

#include <array>
#include <cstdint>
#include <optional>

#include "Core/Modes/MatchConfig.h"
#include "Core/Modes/Tournament.h"

namespace Tornik::Core::Modes
{
// What the host of a private room edits before it plays: one track or a series, the seats and the bots.
class RoomSetup
{
public:
    static constexpr std::array<std::int32_t, 3> RaceCounts = {3, 5, 10}; // offered; 2..10 are valid

    RoomSetup(std::int32_t worldCount, std::uint32_t seed, std::int32_t singleWorld, std::int32_t singleLevel);
    // The room as it is now, to be edited further.
    [[nodiscard]] static RoomSetup FromRoom(std::int32_t worldCount, std::uint32_t seed, const MatchConfig& match,
                                            const std::optional<TournamentPlan>& plan, std::int32_t world,
                                            std::int32_t level);

    void SetSingle(std::int32_t world, std::int32_t level);
    void SetTournament(bool on) { _tournament = on; }
    void SetRaces(std::int32_t races);
    void SetPick(TrackPick pick);
    void SetTourWorld(std::int32_t world);
    void Shuffle();
    void Regenerate();
    bool SetRace(std::int32_t race, std::int32_t world, std::int32_t level); // by hand from then on
    void SetSeats(std::int32_t seats);
    void SetFill(SeatFill fill) { _fill = fill; }
    void SetSkill(BotSkill skill) { _skill = skill; }

    [[nodiscard]] bool Allowed(std::int32_t world, std::int32_t level) const;
    [[nodiscard]] std::int32_t ClampWorld(std::int32_t world) const;

    [[nodiscard]] MatchConfig Match() const { return MatchConfig::Friendly(_seats, _fill, _skill); }
    [[nodiscard]] std::optional<TournamentPlan> Plan() const; // none for a single race

    [[nodiscard]] bool Tournament() const { return _tournament; }
    [[nodiscard]] std::int32_t Races() const { return _races; }
    [[nodiscard]] TrackPick Pick() const { return _pick; }
    [[nodiscard]] std::int32_t TourWorld() const { return _tourWorld; }
    [[nodiscard]] std::int32_t SingleWorld() const { return _singleWorld; }
    [[nodiscard]] std::int32_t SingleLevel() const { return _singleLevel; }
    [[nodiscard]] std::int32_t Seats() const { return _seats; }
    [[nodiscard]] SeatFill Fill() const { return _fill; }
    [[nodiscard]] BotSkill Skill() const { return _skill; }
    [[nodiscard]] const TournamentPlan& List() const { return _list; }

private:
    std::int32_t _worldCount;
    std::uint32_t _seed; // always odd
    bool _tournament = false;
    std::int32_t _races = 5;
    TrackPick _pick = TrackPick::Mixed;
    std::int32_t _tourWorld = 0;
    std::int32_t _singleWorld = 0;
    std::int32_t _singleLevel = 2;
    std::int32_t _seats = 4;
    SeatFill _fill = SeatFill::Empty;
    BotSkill _skill = BotSkill::Medium;
    TournamentPlan _list;
};
}

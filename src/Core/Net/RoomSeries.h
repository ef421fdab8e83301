#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>

#include "Core/Modes/Tournament.h"
#include "Core/Net/RoomMessages.h"

namespace Tornik::Core::Net
{
// The series that the players of a room race, as one of them knows it: its table, which has the race that was just run
// before the room's own has it, and the break until the next one.
class RoomSeries
{
public:
    [[nodiscard]] const Modes::TournamentState* Table() const { return _table.get(); } // none without a series
    [[nodiscard]] std::optional<Modes::SeriesInfo> Info() const;
    bool Apply(const Modes::SeriesInfo& told); // by the room; false when it knows less
    void Clear();

    void BeginRace(std::int32_t race); // from 0; below 0 the next one
    [[nodiscard]] std::int32_t Race() const { return _race; }
    bool Record(std::span<const Modes::RaceOutcome> outcomes); // of that race; false when the room was faster

    // ---- The break. Times are seconds of one clock.
    void Follow(const RoomSnapshot& room, double now);
    void EndBreak(double now);
    void ForgetBreak();
    void SetReady(bool isReady) { _isReady = isReady; } // the player, for the next race
    [[nodiscard]] bool IsReady() const { return _isReady; }
    [[nodiscard]] bool HasBreakEndedEarly() const { return _hasEndedEarly; }

private:
    std::unique_ptr<Modes::TournamentState> _table;
    std::int32_t _race = -1;
    bool _isAhead = false; // of the room's table, by that race
    bool _isReady = false;
    double _breakEnds = -1; // -1 outside one
    bool _hasEndedEarly = false;
};
}

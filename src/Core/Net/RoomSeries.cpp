#include "Core/Net/RoomSeries.h"

#include <algorithm>
#include <utility>

namespace Tornik::Core::Net
{
using Modes::SeriesInfo;
using Modes::TournamentRow;

std::optional<SeriesInfo> RoomSeries::Info() const
{
    return _table ? std::optional(SeriesInfo{_table->Plan, _table->PlayedRaces, _table->Rows()}) : std::nullopt;
}

bool RoomSeries::Apply(const SeriesInfo& told)
{
    std::vector<TournamentRow> rows = told.Rows;
    if (_table && _table->Plan == told.Plan)
    {
        if (_isAhead && _table->PlayedRaces == told.PlayedRaces + 1)
            return false;
        if (told.PlayedRaces >= _table->PlayedRaces)
            _isAhead = false;
        for (TournamentRow& row : rows)
            if (const TournamentRow* const known = row.Name.empty() ? _table->Find(row.Id) : nullptr)
                row.Name = known->Name;
    }
    else
        _table = std::make_unique<Modes::TournamentState>(told.Plan);
    _table->Load(told.PlayedRaces, std::move(rows));
    return true;
}

void RoomSeries::Clear()
{
    _table.reset();
    _isAhead = false;
    ForgetBreak();
}

void RoomSeries::BeginRace(std::int32_t race)
{
    _race = race < 0 && _table ? _table->PlayedRaces : race;
    _isAhead = false;
}

bool RoomSeries::Record(std::span<const Modes::RaceOutcome> outcomes)
{
    if (_table->PlayedRaces == _race)
    {
        _table->Record(outcomes);
        _isAhead = true;
        return true;
    }
    // The room was faster, but doesn't know what its bots are called here.
    std::vector<TournamentRow> rows = _table->Rows();
    for (TournamentRow& row : rows)
        for (const Modes::RaceOutcome& outcome : outcomes)
            if (row.Bot && row.Id == outcome.Id)
                row.Name = outcome.Name;
    _table->Load(_table->PlayedRaces, std::move(rows));
    return false;
}

void RoomSeries::Follow(const RoomSnapshot& room, double now)
{
    constexpr double RestartJumpSeconds = 1.5;
    if (room.Stage != RoomStage::Break)
    {
        EndBreak(now);
        _isReady = _isReady && room.Stage == RoomStage::Results;
        return;
    }
    const double ends = now + room.Countdown;
    if (_breakEnds < 0)
        _hasEndedEarly = false;
    const bool isNew = _breakEnds < 0 || ends > _breakEnds + RestartJumpSeconds;
    _breakEnds = isNew ? ends : std::min(_breakEnds, ends);
}

void RoomSeries::EndBreak(double now)
{
    constexpr double EarlyMarginSeconds = 1;
    if (_breakEnds < 0)
        return;
    _hasEndedEarly = _breakEnds - now > EarlyMarginSeconds;
    _breakEnds = -1;
    _isReady = false;
}

void RoomSeries::ForgetBreak()
{
    _isReady = false;
    _breakEnds = -1;
    _hasEndedEarly = false;
}
}

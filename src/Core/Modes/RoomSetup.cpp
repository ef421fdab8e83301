#include "Core/Modes/RoomSetup.h"

#include <algorithm>

#include "Core/Net/LobbyRules.h"

namespace Tornik::Core::Modes
{
RoomSetup::RoomSetup(std::int32_t worldCount, std::uint32_t seed, std::int32_t singleWorld, std::int32_t singleLevel)
    : _worldCount(std::max(1, worldCount)), _seed(seed | 1)
{
    SetSingle(singleWorld, singleLevel);
    _tourWorld = _singleWorld;
    _list = TournamentPlan::Mixed(_races, _worldCount, _seed);
}

RoomSetup RoomSetup::FromRoom(std::int32_t worldCount, std::uint32_t seed, const MatchConfig& match,
                              const std::optional<TournamentPlan>& plan, std::int32_t world, std::int32_t level)
{
    RoomSetup setup(worldCount, seed, world, level);
    setup.SetSeats(match.Seats);
    setup._fill = match.Fill;
    setup._skill = match.Skill;
    if (plan && plan->Races() >= 2)
    {
        setup._tournament = true;
        setup._races = plan->Races();
        setup._pick = plan->Pick;
        setup._list = TournamentPlan::Of(plan->Pick, plan->Worlds, plan->Levels);
        if (plan->Pick == TrackPick::WorldTour)
            setup._tourWorld = setup.ClampWorld(plan->WorldAt(0));
    }
    return setup;
}

std::int32_t RoomSetup::ClampWorld(std::int32_t world) const
{
    return std::clamp(world, 0, _worldCount - 1);
}

bool RoomSetup::Allowed(std::int32_t world, std::int32_t level) const
{
    return world >= 0 && world < _worldCount && level <= TournamentPlan::MaxLevel &&
           Net::LobbyRules::RoomTrackAllowed(world, level);
}

void RoomSetup::SetSingle(std::int32_t world, std::int32_t level)
{
    _singleWorld = ClampWorld(world);
    _singleLevel = Net::LobbyRules::RoomLevel(_singleWorld, std::clamp(level, 1, TournamentPlan::MaxLevel));
}

void RoomSetup::SetRaces(std::int32_t races)
{
    races = std::clamp(races, 2, TournamentPlan::MaxRaces);
    if (races == _races)
        return;
    _races = races;
    if (_pick != TrackPick::Manual)
    {
        Regenerate();
        return;
    }
    // What was chosen by hand stays; only new races are drawn.
    TournamentPlan plan = TournamentPlan::Mixed(races, _worldCount, _seed);
    for (std::int32_t race = 0; race < std::min(races, _list.Races()); ++race)
        plan = plan.WithRace(race, _list.WorldAt(race), _list.LevelAt(race));
    plan.Pick = TrackPick::Manual;
    _list = std::move(plan);
}

void RoomSetup::SetPick(TrackPick pick)
{
    if (pick == _pick)
        return;
    _pick = pick;
    if (pick == TrackPick::Manual)
        _list.Pick = pick;
    else
        Regenerate();
}

void RoomSetup::SetTourWorld(std::int32_t world)
{
    _tourWorld = ClampWorld(world);
    if (_pick == TrackPick::WorldTour)
        Regenerate();
}

void RoomSetup::Shuffle()
{
    _seed = (_seed * 1664525u + 1013904223u) | 1;
    if (_pick == TrackPick::Mixed)
        Regenerate();
}

void RoomSetup::Regenerate()
{
    _list = _pick == TrackPick::WorldTour ? TournamentPlan::WorldTour(_races, _tourWorld)
                                          : TournamentPlan::Mixed(_races, _worldCount, _seed);
}

bool RoomSetup::SetRace(std::int32_t race, std::int32_t world, std::int32_t level)
{
    if (!Allowed(world, level) || race < 0 || race >= _list.Races())
        return false;
    _list = _list.WithRace(race, world, level);
    _pick = TrackPick::Manual;
    return true;
}

void RoomSetup::SetSeats(std::int32_t seats)
{
    _seats = std::min(MatchConfig::ClampSeats(seats), Net::LobbyRules::MaxPlayers);
}

std::optional<TournamentPlan> RoomSetup::Plan() const
{
    if (!_tournament)
        return {};
    return TournamentPlan::Of(_pick, _list.Worlds, _list.Levels);
}
}

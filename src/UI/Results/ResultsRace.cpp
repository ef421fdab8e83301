/*
 * Turns the race that the session remembers into what the results screen asks for: rows, names,
 * points, clan flags and standings. The constructor copies the room, hands the race to its series
 * and then settles the mode, in that order, since each step reads what the one before it left. The
 * per-row questions are answered afterwards from the session's rows, from the copied room and from
 * _gains and _entrants, which ReportSeries fills. The net service is kept as a pointer that is
 * null offline, and the series can still be replaced by a newer state while the screen is open.
 */
#include "UI/Results/ResultsRace.h"

#include <algorithm>

#include "Base/Numbers.h"
#include "Core/Meta/Cups/LiveCup.h"
#include "Core/Meta/Cups/LiveCupMirror.h"
#include "Core/Modes/PauseRules.h"
#include "Core/Net/RoomMessages.h"
#include "Services/ElementThemes.h"
#include "Services/Net/NetService.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "Services/TrialHook.h"
#include "UI/Results/SeriesMemory.h"

namespace Tornik::UI
{
using namespace Services;
using Core::Modes::LobbyMode;
using Core::Modes::RaceOutcome;

ResultsRace::ResultsRace()
{
    // Where the hook takes over, _net stays null: the series still gets its standings, but nothing
    // is reported to a room and no cup is booked.
    if (!TrialHook<ResultsRoom>::Taken(_room))
    {
        if (auto* const net = ServiceLocator::TryGet<Net::NetService>(); net && net->Online() && _session.OnlineRace)
            EnterRoom(*net);
    }
    // Must come before FindMode. If the report makes the service raise SeriesChanged, KeepSeries
    // has already swapped in the newer state, and the mode depends on whether that series is done.
    ReportSeries();
    _mode = FindMode();
}

void ResultsRace::EnterRoom(Net::NetService& net)
{
    _net = &net;
    _room.Mode = net.Mode();
    _room.LocalId = net.LocalId();
    _room.Clan = net.RaceClanHead();
    _room.Clans = net.RaceClans();
    // A result with another Rid belongs to another race; ClanPoints then stays at -1, which means
    // not known yet.
    if (net.LastResult() && net.LastResult()->Rid == net.RaceRid())
        _room.ClanPoints = ClanPointsIn(*net.LastResult());
    KeepSeries();
    // The handler holds this, so the object has to stay at its address for as long as it is
    // subscribed.
    _seriesChanged = net.SeriesChanged.Subscribe([this] { KeepSeries(); });
}

ResultsRace::Mode ResultsRace::FindMode() const
{
    // An empty Mode compares unequal to both lobby modes, so an offline race sets none of the
    // three room flags.
    return Core::Results::ResultsPlan::ModeFor({.Online = _room.Mode.has_value(),
                                                .PublicLobby = _room.Mode == LobbyMode::Public,
                                                .CupLobby = _room.Mode == LobbyMode::Cup,
                                                .HasSeries = _room.Series != nullptr,
                                                .SeriesDone = _room.Series && _room.Series->Done(),
                                                .Story = _session.SelectedLevel.IsStory() && _session.Last.Stars >= 0,
                                                .Cup = _session.Last.Asked.Cup.has_value(),
                                                .Tutorial = _session.Last.Asked.IsGuided});
}

// As the room corrects it, but never another one that it begins.
void ResultsRace::KeepSeries()
{
    const auto* const series = _net->Series();
    auto& kept = _room.Series;
    // With 2 races kept as played, a state of the same plan with 2 or 3 replaces it, while one
    // with 1, or one of another plan, is ignored. The copy is a new object, so a pointer got from
    // Series() may not outlive the next change.
    if (series && (!kept || (series->Plan == kept->Plan && series->PlayedRaces >= kept->PlayedRaces)))
        kept = std::make_shared<Core::Modes::TournamentState>(*series);
}

std::vector<Core::Modes::TournamentRow> ResultsRace::Ranked() const
{
    return _room.Series ? _room.Series->Ranked() : std::vector<Core::Modes::TournamentRow>();
}

bool ResultsRace::IsChampion() const
{
    const auto ranked = Ranked();
    return !ranked.empty() && ranked.front().Id == _room.LocalId;
}

// Hands the race to the series. It is done once, since the session then forgets whose race it was.
void ResultsRace::ReportSeries()
{
    const std::vector<std::string> ids = _session.RunnerIds();
    if (!_room.Series || Rows().empty() || ids.empty())
        return;
    const auto& bots = _session.RunnerBots();
    std::vector<RaceOutcome> outcomes;
    for (const Row& row : Rows())
    {
        const auto entrant = static_cast<std::size_t>(row.EntrantIndex);
        // A negative index wraps to a huge number in the cast, so the sign is tested on the
        // original value. Rows without an id in the list take no part in the series.
        if (row.EntrantIndex < 0 || entrant >= ids.size())
            continue;
        const auto* const start = _net && _net->Start() ? &*_net->Start() : nullptr;
        const bool hasLeft = _net && _net->LeftRace(row.EntrantIndex);
        outcomes.push_back(
            {.Id = ids[entrant],
             .Name = start && row.EntrantIndex < start->PlayerCount ? start->Names[entrant] : NameOf(row),
             .Bot = entrant < bots.size() && bots[entrant],
             .Rank = row.Rank,
             .Finished = Core::Modes::PauseRules::CountsAsFinished(row.Finished, hasLeft, false),
             .Seconds = row.FinishTime});
        _entrants[ids[entrant]] = row.EntrantIndex;
    }
    // Indexed by entrant, not by rank; whoever has no outcome keeps 0. The points need a second
    // loop because they depend on how many outcomes there are in total.
    _gains.assign(ids.size(), 0);
    for (const RaceOutcome& outcome : outcomes)
        _gains[static_cast<std::size_t>(_entrants[outcome.Id])] = Core::Modes::TournamentScoring::For(
            outcome.Rank, outcome.Finished, static_cast<std::int32_t>(outcomes.size()));
    // Comes after the last use of ids and bots, which were asked of the session.
    _session.SetOnlineRunners({}, {});
    if (_net)
        _net->ReportRace(outcomes);
    // Read through _room.Series again, since the report may have led KeepSeries to replace it.
    _before = _room.Series->RankedBefore(outcomes);
    SeriesMemory::Record(_net ? _net->RoomCode() : std::string(), _room.Series->Plan, _room.Series->PlayedRaces,
                         outcomes, Rows(), _entrants);
    // A friendly cup is booked for an online series that is over and that the player leads. At the
    // maximum the count stays where it is.
    if (!_net || !_room.Series->Done() || !IsChampion())
        return;
    std::int32_t& cups = SaveService::State().FriendlyCups;
    cups = std::min(Core::Meta::MetaState::MaxFriendlyCups, cups + 1);
    SaveService::Save();
}

const ResultsRace::Row* ResultsRace::Mine() const
{
    // Null if no row is the player's; MyRank turns that into 0.
    const auto mine = std::ranges::find_if(Rows(), &Row::IsPlayer);
    return mine == Rows().end() ? nullptr : &*mine;
}

std::string ResultsRace::NameOf(const Row& row) const
{
    const RunnerLook* const look = LookOf(row);
    return look && !look->Name.empty() ? look->Name : ElementThemes::Shared().Get(row.Element).CharacterName;
}

std::string ResultsRace::ClanFlagOf(const Row& row) const
{
    const auto entrant = static_cast<std::size_t>(row.EntrantIndex);
    const bool isKnown = row.EntrantIndex >= 0 && entrant < _room.Clans.size() && _room.Clans[entrant];
    return isKnown ? _room.Clans[entrant]->Flag : std::string();
}

std::int32_t ResultsRace::ClanPointsIn(const Core::Net::RoomResult& result)
{
    // Negative entries count as 0, so 30, -5 and 12 give 42. The sum thus never falls below 0,
    // where ResultsRoom means not known yet.
    std::int32_t sum = 0;
    for (const auto& [clan, points] : result.ClanPoints)
        sum = SaturatingAdd(sum, std::max(0, points));
    return sum;
}

Core::Meta::CupLiveState ResultsRace::CupNow()
{
    return Core::Meta::LiveCupMirror::Current(SaveService::State(), MetaProgress::Week(), MetaProgress::Config());
}
std::int32_t ResultsRace::CupEntriesLeft()
{
    const Core::Meta::CupLiveState cup = CupNow();
    // Never negative: 5 entries with 6 used leave 0.
    return std::max(0, cup.Max - cup.Used);
}

// A race that was booked before the program ended, and that the player came back to, has no gains of its own here.
std::int32_t ResultsRace::CupPointsOf(const Row& row) const
{
    if (row.IsPlayer && _session.Last.HasReward)
        return _session.Last.Gains.CupPoints;
    return Core::Meta::LiveCup::PointsFor(row.Rank, row.Finished, _net && _net->LeftRace(row.EntrantIndex));
}

std::optional<std::int32_t> ResultsRace::PointsOf(const Row& row) const
{
    if (_mode == Mode::League)
    {
        // League points are known for the player alone, and just for a rated race; other rows stay
        // without a number rather than show 0. The delta is passed on as it is, sign included.
        const Core::Meta::RaceProgress& progress = _session.Last.Gains.Progress;
        return row.IsPlayer && progress.Has && progress.Rated ? std::optional(progress.LeagueDelta) : std::nullopt;
    }
    if (_mode == Mode::LiveCup)
        return CupPointsOf(row);
    if (!Core::Results::ResultsPlan::IsTournament(_mode))
        return {};
    const auto entrant = static_cast<std::size_t>(row.EntrantIndex);
    // In a series a row outside _gains shows 0, not nothing, so the column stays filled.
    return row.EntrantIndex >= 0 && entrant < _gains.size() ? _gains[entrant] : 0;
}

const ResultsRace::RunnerLook* ResultsRace::LookOfId(const std::string& id) const
{
    // _entrants knows the runners of this race by the ids that ReportSeries noted; an id from
    // elsewhere in the series gives null.
    const auto entrant = _entrants.find(id);
    return entrant == _entrants.end() ? nullptr : _session.LookOf(entrant->second);
}
Core::Element ResultsRace::ElementOf(const std::string& id) const
{
    const auto entrant = _entrants.find(id);
    if (entrant != _entrants.end())
        for (const Row& row : Rows())
            if (row.EntrantIndex == entrant->second)
                return row.Element;
    // Stands in for a runner who has no row in this race.
    return Core::Element::Water;
}
}

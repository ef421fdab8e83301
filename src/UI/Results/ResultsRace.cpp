#include "UI/Results/ResultsRace.h"

#include <algorithm>

#include "Core/Meta/Cups/LiveCup.h"
#include "Core/Meta/Cups/LiveCupMirror.h"
#include "Core/Modes/PauseRules.h"
#include "Services/ElementThemes.h"
#include "Services/Net/NetService.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "UI/Results/SeriesMemory.h"

namespace Tornik::UI
{
using namespace Services;
using Core::Modes::LobbyMode;
using Core::Modes::RaceOutcome;

std::optional<ResultsRace::Preview>& ResultsRace::Shown()
{
    static std::optional<Preview> preview;
    return preview;
}

ResultsRace::ResultsRace() : _net(FindNet(_session))
{
    if (_net)
    {
        KeepSeries();
        _seriesChanged = _net->SeriesChanged.Subscribe([this] { KeepSeries(); });
    }
    ReportSeries();
    _mode = Shown() ? Shown()->Kind : FindMode();
}

Net::NetService* ResultsRace::FindNet(const GameSession& session)
{
    auto* const net = ServiceLocator::TryGet<Net::NetService>();
    return net && net->Online() && session.OnlineRace && !Shown() ? net : nullptr;
}

ResultsRace::Mode ResultsRace::FindMode() const
{
    return Core::Results::ResultsPlan::ModeFor({.Online = Online(),
                                                .PublicLobby = _net && _net->Mode() == LobbyMode::Public,
                                                .CupLobby = _net && _net->Mode() == LobbyMode::Cup,
                                                .HasSeries = Series() != nullptr,
                                                .SeriesDone = Series() && Series()->Done(),
                                                .Story = _session.SelectedLevel.IsStory() && _session.Last.Stars >= 0,
                                                .Cup = _session.Last.WasCup,
                                                .Tutorial = _session.Last.WasTutorial});
}

const Core::Modes::TournamentState* ResultsRace::Series() const
{
    if (Shown())
        return Shown()->Series.get();
    return _series ? &*_series : nullptr;
}

// As the room corrects it, but never another one that it begins.
void ResultsRace::KeepSeries()
{
    const auto* const series = _net->Series();
    if (series && (!_series || (series->Plan == _series->Plan && series->PlayedRaces >= _series->PlayedRaces)))
        _series.emplace(*series);
}

std::vector<Core::Modes::TournamentRow> ResultsRace::Ranked() const
{
    const auto* const series = Series();
    return series ? series->Ranked() : std::vector<Core::Modes::TournamentRow>();
}
std::string ResultsRace::LocalId() const
{
    return Shown() ? Shown()->LocalId : _net ? _net->LocalId() : std::string();
}

bool ResultsRace::IsChampion() const
{
    const auto ranked = Ranked();
    return !ranked.empty() && ranked.front().Id == LocalId();
}

// Hands the race to the series. It is done once, since the session then forgets whose race it was.
void ResultsRace::ReportSeries()
{
    const std::vector<std::string> ids = Shown() ? Shown()->Ids : _session.RunnerIds();
    if (!Series() || Rows().empty() || ids.empty())
        return;
    const auto& bots = _session.RunnerBots();
    std::vector<RaceOutcome> outcomes;
    for (const Row& row : Rows())
    {
        const auto entrant = static_cast<std::size_t>(row.EntrantIndex);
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
    _gains.assign(ids.size(), 0);
    for (const RaceOutcome& outcome : outcomes)
        _gains[static_cast<std::size_t>(_entrants[outcome.Id])] = Core::Modes::TournamentScoring::For(
            outcome.Rank, outcome.Finished, static_cast<std::int32_t>(outcomes.size()));
    _session.SetOnlineRunners({}, {});
    if (_net)
        _net->ReportRace(outcomes);
    _before = Series()->RankedBefore(outcomes);
    SeriesMemory::Record(_net ? _net->RoomCode() : std::string(), Series()->Plan, Series()->PlayedRaces, outcomes,
                         Rows(), _entrants);
    if (!_net || !Series()->Done())
        return;
    if (!IsChampion())
        return;
    std::int32_t& cups = SaveService::State().FriendlyCups;
    cups = std::min(Core::Meta::MetaState::MaxFriendlyCups, cups + 1);
    SaveService::Save();
}

const ResultsRace::Row* ResultsRace::Mine() const
{
    const auto mine = std::ranges::find_if(Rows(), &Row::IsPlayer);
    return mine == Rows().end() ? nullptr : &*mine;
}

std::string ResultsRace::NameOf(const Row& row) const
{
    const RunnerLook* const look = LookOf(row);
    return look && !look->Name.empty() ? look->Name : ElementThemes::Shared().Get(row.Element).CharacterName;
}

std::optional<Core::Clan::ClanRoomHead> ResultsRace::Clan() const
{
    return Shown() ? Shown()->Clan : _net ? _net->RaceClanHead() : std::nullopt;
}

std::string ResultsRace::ClanFlagOf(const Row& row) const
{
    if (Shown() && Shown()->Clan)
        return Shown()->Clan->Flag;
    const auto entrant = static_cast<std::size_t>(row.EntrantIndex);
    const bool isKnown =
        _net && row.EntrantIndex >= 0 && entrant < _net->RaceClans().size() && _net->RaceClans()[entrant].has_value();
    return isKnown ? _net->RaceClans()[entrant]->Flag : std::string();
}

Core::Meta::CupLiveState ResultsRace::CupNow()
{
    return Core::Meta::LiveCupMirror::Current(SaveService::State(), MetaProgress::Week(), MetaProgress::Config());
}
std::int32_t ResultsRace::CupEntriesLeft()
{
    const Core::Meta::CupLiveState cup = CupNow();
    return std::max(0, cup.Max - cup.Used);
}

std::int32_t ResultsRace::CupPoints()
{
    return Shown() ? Shown()->CupPoints : MetaProgress::Last().CupPoints;
}

std::int32_t ResultsRace::CupPointsOf(const Row& row) const
{
    if (row.IsPlayer)
        return CupPoints();
    return Core::Meta::LiveCup::PointsFor(row.Rank, row.Finished, _net && _net->LeftRace(row.EntrantIndex));
}

std::optional<std::int32_t> ResultsRace::PointsOf(const Row& row) const
{
    if (_mode == Mode::League)
    {
        const Core::Meta::RaceProgress& progress = _session.Last.Progress;
        return row.IsPlayer && progress.Has && progress.Rated ? std::optional(progress.LeagueDelta) : std::nullopt;
    }
    if (_mode == Mode::LiveCup)
        return CupPointsOf(row);
    if (!Core::Results::ResultsPlan::IsTournament(_mode))
        return {};
    const auto entrant = static_cast<std::size_t>(row.EntrantIndex);
    return row.EntrantIndex >= 0 && entrant < _gains.size() ? _gains[entrant] : 0;
}

const ResultsRace::RunnerLook* ResultsRace::LookOfId(const std::string& id) const
{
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
    return Core::Element::Water;
}
}

#include "Services/Progress/LateRace.h"

#include <algorithm>

#include "Core/Meta/Cups/LeagueHistory.h"
#include "Core/Meta/Cups/LeagueReply.h"
#include "Core/Meta/Cups/LiveCup.h"
#include "Core/Meta/Save/Lists.h"
#include "Core/Modes/MatchConfig.h"
#include "Services/PlayerSettings.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "Services/SceneFlow.h"

namespace Tornik::Services::Progress
{
using namespace Core::Meta;

namespace
{
// The backend tells the place only in the list of the last races, where the change of rating tells them apart: well
// enough, since first and second places hardly ever bring the same. In the cup each place has points of its own.
std::int32_t RankIn(const LeagueCore& core, const LeagueResultInfo& result)
{
    if (result.Cup)
    {
        std::int32_t rank = 1;
        while (rank < Core::Modes::MatchConfig::League().Seats && LiveCup::PointsFor(rank, true, false) > result.Points)
            ++rank;
        return rank;
    }
    const auto deltaOf = [](std::int32_t race) { return LeagueHistory::Unpack(race).Delta; };
    const auto own = std::ranges::find(core.Recent, result.Delta, deltaOf);
    return own == core.Recent.end() ? 0 : LeagueHistory::Unpack(*own).Rank;
}
}

void LateRace::Remember(const std::string& race)
{
    MetaState& state = SaveService::State();
    if (race == state.BookedRid || Lists::Contains(state.UnseenRids, race))
        return;
    constexpr std::size_t most = 8; // the backend may never tell of some
    if (state.UnseenRids.size() >= most)
        state.UnseenRids.erase(state.UnseenRids.begin());
    state.UnseenRids.push_back(race);
    SaveService::MarkDirty();
}

void LateRace::Book(const LeagueReply& league)
{
    if (SceneFlow::IsRacing()) // perhaps in this very race, which the scene books
        return;
    MetaState& state = SaveService::State();
    for (const LeagueResultInfo& told : league.Results)
    {
        if (std::erase(state.UnseenRids, told.Rid) == 0 || told.Void || told.Left || told.Penalty)
            continue;
        const SaveTogether together; // that it is told, and what it brings
        const std::int32_t rank = RankIn(league.Core, told);
        const bool hasBroughtStars = told.At <= state.LeagueSeenAt; // by an earlier look at the league
        PlayerProgress::CountRace();
        MetaProgress::OnRaceFinished({.Rank = rank,
                                      .Finished = !told.Cup || told.Points > 0, // which only the cup tells
                                      .WorldIndex = -1,
                                      .IsCup = told.Cup,
                                      .IsLiveCup = told.Cup,
                                      .IsRated = !told.Cup,
                                      .RatingDelta = told.Delta,
                                      .HumanRank = rank,
                                      .Humans = hasBroughtStars ? 0 : Core::Modes::MatchConfig::League().Seats,
                                      .FinishTicks = -1,
                                      .Character = -1,
                                      .Rid = told.Rid},
                                     0);
    }
}
}

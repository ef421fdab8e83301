#include "Services/Progress/LateRace.h"

#include <algorithm>

#include "Core/Meta/Cups/LeagueHistory.h"
#include "Core/Meta/Cups/LeagueReply.h"
#include "Core/Modes/MatchConfig.h"
#include "Services/PlayerSettings.h"
#include "Services/Progress/Booking.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"

namespace Tornik::Services::Progress
{
using namespace Core::Meta;

namespace
{
// Where a league race was booked on this device, its payout is of something.
bool IsAwaited(const LeagueResultInfo& result)
{
    const MetaState& state = SaveService::State();
    const auto payout = std::ranges::find(state.PendingLeagues, result.Rid, &PendingLeague::Rid);
    return payout != state.PendingLeagues.end() && payout->Coins == 0 && payout->Gems == 0 &&
           result.Rid != state.BookedRid && !result.Cup;
}

std::int32_t RankIn(const LeagueResultInfo& result, const LeagueCore& core)
{
    const auto deltaOf = [](std::int32_t race) { return LeagueHistory::Unpack(race).Delta; };
    const auto own = std::ranges::find(core.Recent, result.Delta, deltaOf);
    return own == core.Recent.end() ? 0 : LeagueHistory::Unpack(*own).Rank;
}
}

void LateRace::Await(const std::string& race)
{
    if (race != SaveService::State().BookedRid)
        Booking().Predict(race, true);
}

void LateRace::Book(const LeagueReply& league)
{
    for (const LeagueResultInfo& result : league.Results)
    {
        if (!IsAwaited(result) || result.Void || result.Left || result.Penalty)
            continue;
        const std::int32_t rank = RankIn(result, league.Core);
        PlayerProgress::CountRace();
        MetaProgress::OnRaceFinished({.Rank = rank,
                                      .Finished = true,
                                      .WorldIndex = -1,
                                      .IsRated = true,
                                      .RatingDelta = result.Delta,
                                      .HumanRank = rank,
                                      .Humans = Core::Modes::MatchConfig::League().Seats,
                                      .FinishTicks = -1,
                                      .Character = -1,
                                      .Rid = result.Rid},
                                     0);
    }
}
}

#include "Services/Progress/MetaProgress.h"

#include "Base/Format.h"
#include "Core/Meta/Profile/ProfileBadges.h"
#include "Core/Meta/Season/DayIndex.h"
#include "Core/Meta/Season/GoalSwaps.h"
#include "Core/Meta/Season/SeasonRollover.h"
#include "Core/Net/Rating.h"
#include "Services/Analytics.h"
#include "Services/LiveConfigService.h"
#include "Services/Progress/Booking.h"
#include "Services/SaveService.h"

// What races, claims and upkeep share.
namespace Tornik::Services
{
using namespace Core::Meta;
using Core::Net::Rating::LeagueOf;

std::int32_t MetaProgress::Today()
{
    return LiveConfigService::Today();
}
std::int32_t MetaProgress::Week()
{
    return WeekIndex::FromDay(Today());
}
std::int32_t MetaProgress::GoalWeek()
{
    return WeeklyGoals::WeekOf(Today(), Config());
}
std::int32_t MetaProgress::EliteWindow()
{
    return Core::Net::Rating::EliteWindowIndex(Today(), Config());
}
const LiveConfig& MetaProgress::Config()
{
    return LiveConfigService::Config();
}
Wallet MetaProgress::Wallet()
{
    return Core::Meta::Wallet(SaveService::State().Coins, SaveService::State().Gems);
}

WeeklyGoals::List MetaProgress::Goals()
{
    MetaState& state = SaveService::State();
    const std::int32_t season = SeasonPass::IndexFor(Today(), Config());
    if (state.GoalSeason == season)
        WeeklyGoals::Sync(state, season); // makes room where the save has too little
    return GoalSwaps::ForPlayer(state, season);
}

std::int32_t MetaProgress::EvaluateBadges(std::int32_t worlds)
{
    const std::int32_t granted = ProfileBadges::Evaluate(SaveService::State(), worlds);
    if (granted > 0)
    {
        SaveService::MarkDirty();
        Analytics::Log("badge_granted", {{"count", granted}});
    }
    return granted;
}

// A season that is over pays what it still owes before anything counts for the new one.
void MetaProgress::RollSeason(Progress::Booking& booking)
{
    MetaState& state = SaveService::State();
    const std::int32_t ended = state.SeasonIndex;
    const bool rolled =
        SeasonRollover::Apply(state, SeasonPass::IndexFor(Today(), Config()), booking.Purse, Config(), booking.Grants);
    booking.ClaimGrants();
    if (rolled && ended >= 0 && ended == state.PassRecapSeason)
        Analytics::Log("pass_season_end", {{"season", ended},
                                           {"tier", state.PassRecapTier},
                                           {"rewards", state.PassRecapRewards},
                                           {"coins", state.PassRecapCoins},
                                           {"gems", state.PassRecapGems}});
}

void MetaProgress::SyncLeague()
{
    MetaState& state = SaveService::State();
    const std::int32_t ended = state.RatingSeason;
    OnServerSeasonEnded(
        ended, Core::Net::Rating::SyncSeason(state, Core::Net::Rating::SeasonIndex(Today(), Config()), EliteWindow()));
}

void MetaProgress::OnServerSeasonEnded(std::int32_t season, std::int32_t bestLeague)
{
    if (bestLeague < 0)
        return;
    MetaState& state = SaveService::State();
    ProfileBadges::GrantSeasonLeague(state, season, bestLeague);
    state.NoticeSeason = season;
    state.NoticeBest = bestLeague;
    state.NoticeLeague = LeagueOf(state.Rating);
    Analytics::Log("league_season_end", {{"season", season}, {"best", bestLeague}, {"rating", state.Rating}});
}

Event<>& MetaProgress::Earned()
{
    static Event<> event;
    return event;
}
Event<>& MetaProgress::LeagueRaced()
{
    static Event<> event;
    return event;
}
Event<const CupRankReward&>& MetaProgress::CupRewardGranted()
{
    static Event<const CupRankReward&> event;
    return event;
}
Event<std::int32_t>& MetaProgress::EliteBadgeGranted()
{
    static Event<std::int32_t> event;
    return event;
}
Event<>& MetaProgress::LeaguePenaltyNoticed()
{
    static Event<> event;
    return event;
}
Event<>& MetaProgress::AdConsentChanged()
{
    static Event<> event;
    return event;
}
}

#include "Core/Meta/Save/SaveLimits.h"

#include <algorithm>

#include "Core/Meta/Save/MetaState.h"

namespace Tornik::Core::Meta::SaveLimits
{
namespace
{
constexpr std::int32_t Most = 1'000'000; // days, weeks, seasons, races: nobody gets there

template <typename Record>
using Numbers = std::initializer_list<std::int32_t Record::*>;

template <typename Record>
void Limit(Record& record, Numbers<Record> numbers)
{
    for (const auto number : numbers)
        record.*number = std::clamp(record.*number, -1, Most);
}
void Limit(std::vector<std::int32_t>& list, std::int32_t most)
{
    for (std::int32_t& value : list)
        value = std::clamp(value, 0, most);
}
}

void Apply(MetaState& state)
{
    using S = MetaState;
    Limit<S>(state, {&S::RacesPlayed,       &S::FriendlyCups,
                     &S::CalSeason,         &S::CalOpened,
                     &S::CalTokens,         &S::CalDay,
                     &S::ShopDay,           &S::TotalPerfectLandings,
                     &S::TotalWins,         &S::CupWeek,
                     &S::CupAttempts,       &S::CupGroupWeek,
                     &S::CupPendWeek,       &S::CupRewardWeek,
                     &S::CupResultSeenWeek, &S::ElitePublishedWindow,
                     &S::ElitePendWindow,   &S::EliteRewardWindow,
                     &S::EliteWindow,       &S::SeasonIndex,
                     &S::SeasonPoints,      &S::SeasonBonusClaimed,
                     &S::TiersBought,       &S::PassRecapSeason,
                     &S::PassRecapTier,     &S::PassRecapRewards,
                     &S::SeasonInfoSeen,    &S::LastSeenDay,
                     &S::ShopSeenDay,       &S::Rating,
                     &S::RatingSeason,      &S::RatedRaces,
                     &S::SeasonBestLeague,  &S::NoticeSeason,
                     &S::NoticeBest,        &S::NoticeLeague,
                     &S::LeagueStarWeek,    &S::LeagueStars,
                     &S::SessionCount,      &S::RacesStarted,
                     &S::SuperUses,         &S::BonusDay,
                     &S::BonusRaces,        &S::BonusBank,
                     &S::LeagueRaceDay,     &S::LeagueRacesToday,
                     &S::GoalSeason,        &S::CampStep,
                     &S::WarmupDay});
    state.Sfx = std::clamp(state.Sfx, 0.0f, 1.0f);
    state.Music = std::clamp(state.Music, 0.0f, 1.0f);
    using L = LeftSeason;
    for (LeftSeason& left : state.LeftSeasons)
        Limit<L>(left, {&L::Season, &L::Points, &L::BonusClaimed, &L::TiersBought});
    using C = CupLiveState;
    Limit<C>(state.CupLive, {&C::Week, &C::League, &C::Group, &C::Used, &C::Max, &C::Need, &C::Stars, &C::Points,
                             &C::Races, &C::Rank, &C::Size});
    constexpr std::int32_t starsOfALevel = 3;
    Limit(state.Stars, starsOfALevel);
    for (auto* const counts : {&state.MoveCounts, &state.ItemPickCounts, &state.ItemUseCounts, &state.HitByCounts,
                               &state.HitWithCounts, &state.ItemRaceUseCounts, &state.GoalProgress, &state.RacesBy,
                               &state.WinsBy, &state.BestRank, &state.BestTicks})
        Limit(*counts, Most);
}
}

/*
 * Clamps the counters of a state or a live cup in place, and puts numbers of the config that are
 * out of range back to their defaults. States and cups are limited by tables of member pointers,
 * so a new field is left alone until it is listed here; the config's numbers are found through
 * LiveConfig::Fields instead. Applying a state also applies its CupLive.
 */
#include "Core/Meta/Save/SaveLimits.h"

#include <algorithm>

#include "Core/Levels/LevelRef.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Save/MetaState.h"

namespace Tornik::Core::Meta::SaveLimits
{
namespace
{
// List entries have no default to take a lower bound from, so it is 0 for them: -1 becomes 0 here.
void Limit(std::vector<std::int32_t>& list, std::int32_t most)
{
    for (std::int32_t& value : list)
        value = std::clamp(value, 0, most);
}
}

void Apply(MetaState& state)
{
    using S = MetaState;
    // The lower bound comes from a fresh state: where a field starts at -1, -5 becomes -1, and
    // where it starts at 0, -5 becomes 0. At the top 2'000'000 becomes 1'000'000.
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
    Apply(state.CupLive);
    constexpr std::int32_t starsOfALevel = 3;
    Limit(state.Stars, starsOfALevel);
    // Pointers, because an initializer list of the vectors themselves would hold copies, and the
    // clamp would miss the state.
    for (auto* const counts : {&state.MoveCounts, &state.ItemPickCounts, &state.ItemUseCounts, &state.HitByCounts,
                               &state.HitWithCounts, &state.ItemRaceUseCounts, &state.GoalProgress, &state.RacesBy,
                               &state.WinsBy, &state.BestRank, &state.BestTicks})
        Limit(*counts, Most);
}

void Apply(CupLiveState& cup)
{
    using C = CupLiveState;
    Limit<C>(cup, {&C::Week, &C::League, &C::Group, &C::Used, &C::Max, &C::Need, &C::Stars, &C::Points, &C::Races,
                   &C::Rank, &C::Size});
    // Apart from the table, as levels count from 1 and end with the world, not at Most.
    cup.TrackLevel = std::clamp(cup.TrackLevel, 1, LevelRef::LevelsPerWorld);
    using P = CupWeekResult;
    for (CupWeekResult& past : cup.Past)
        Limit<P>(past, {&P::Week, &P::League, &P::Rank, &P::Size, &P::Band, &P::Crowns, &P::ItemDup});
}

void Apply(LiveConfig& config)
{
    static const LiveConfig fresh;
    const auto limit = [&config](std::int32_t LiveConfig::*number, std::int32_t least)
    {
        // Out of range gives the default, not the nearest bound: with a least of 1, a 0 becomes
        // the default and not 1.
        if (config.*number < least || config.*number > Most)
            config.*number = fresh.*number;
    };
    LiveConfig::Fields(
        [&limit]<typename Value>(std::string_view, Value LiveConfig::*field)
        {
            // Decided at compile time, since limit takes pointers to int32 members alone and
            // wouldn't compile for fields of other types.
            if constexpr (std::is_same_v<Value, std::int32_t>)
                limit(field, 0);
        });
    using C = LiveConfig;
    // A second, stricter pass: a 0 got through the one above, but for these it gives the default
    // too.
    for (const auto length : {&C::SeasonDays, &C::SeasonTierPoints, &C::SeasonBonusPoints, &C::RatingSeasonDays,
                              &C::LeagueStarLow, &C::LeagueStarHigh, &C::ClanMembers})
        limit(length, 1);
}
}

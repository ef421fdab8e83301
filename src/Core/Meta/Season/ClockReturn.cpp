/*
 * Takes what lies ahead of the given day back to it: first the calendar, then the season pass, the
 * cup and the single dates. Season and week are worked out once from today. The single dates at
 * the end can only move back, while LastSeenDay is set outright.
 */
#include "Core/Meta/Season/ClockReturn.h"

#include <algorithm>

#include "Core/Meta/Cups/WeeklyCup.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Season/DailyLogin.h"
#include "Core/Meta/Season/DayIndex.h"
#include "Core/Meta/Season/SeasonPass.h"
#include "Core/Meta/Season/SeasonRollover.h"
#include "Core/Net/Rating.h"

namespace Tornik::Core::Meta::ClockReturn
{
namespace
{
void ReturnCalendar(MetaState& state, std::int32_t season, std::int32_t today, const LiveConfig& config)
{
    // A calendar of an earlier season isn't ahead; DailyLogin::Sync moves it on.
    if (state.CalSeason < season)
        return;
    if (state.CalSeason > season)
    {
        // Put away while CalSeason and CalGot still belong to the later season. Then the gifts
        // already taken in this one come back, so they can't be taken twice.
        LeftSeasons::KeepGifts(state);
        state.CalSeason = season;
        state.CalGot = LeftSeasons::GiftsOf(state, season);
    }
    // Set by hand, as DailyLogin::Sync moves the day only forward: with 20 saved and today 15 it
    // would keep 20.
    state.CalDay = today;
    DailyLogin::Sync(state, today, config);
}

void ReturnPass(MetaState& state, std::int32_t season)
{
    if (state.SeasonIndex > season)
        LeftSeasons::GoTo(state, season);
    if (state.PassRecapSeason >= season)
        SeasonRollover::ClearRecap(state); // it isn't over yet
}
}

void Apply(MetaState& state, std::int32_t today, const LiveConfig& config)
{
    const std::int32_t season = SeasonPass::IndexFor(today, config);
    const std::int32_t week = WeekIndex::FromDay(today);
    state.LastSeenDay = today;
    ReturnCalendar(state, season, today, config);
    ReturnPass(state, season);
    if (state.CupWeek > week)
    {
        WeeklyCup::Sync(state, week);
        // After the sync, so that this value stands.
        state.CupAttempts = 1; // the first one is paid
    }
    const auto notLater = [](std::int32_t& date, std::int32_t now) { date = std::min(date, now); };
    notLater(state.BonusDay, today);
    notLater(state.LeagueRaceDay, today);
    notLater(state.LeagueStarWeek, week);
    notLater(state.RatingSeason, Net::Rating::SeasonIndex(today, config));
    notLater(state.EliteWindow, Net::Rating::EliteWindowIndex(today, config));
}
}

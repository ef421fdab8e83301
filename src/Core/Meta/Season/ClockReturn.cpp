#include "Core/Meta/Season/ClockReturn.h"

#include <algorithm>

#include "Core/Meta/Cups/WeeklyCup.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Season/DailyLogin.h"
#include "Core/Meta/Season/DayIndex.h"
#include "Core/Meta/Season/SeasonPass.h"
#include "Core/Meta/Season/WeeklyGoals.h"
#include "Core/Net/Rating.h"

namespace Tornik::Core::Meta::ClockReturn
{
namespace
{
void ReturnCalendar(MetaState& state, std::int32_t season, std::int32_t today, const LiveConfig& config)
{
    if (state.CalSeason < season)
        return;
    if (state.CalSeason > season)
    {
        state.LoginLastDay = state.CalSeason;
        state.LoginStreak = state.CalGot;
        state.CalSeason = season;
        state.CalGot = -1;
        state.CalOpened = today - SeasonPass::FirstDay(season, config) + 1;
    }
    state.CalDay = today;
    DailyLogin::Sync(state, today, config);
}

// The season that is under way was closed and paid when the clock went ahead. What the player has reached since then
// counts for the next one that never was, which begins early.
void ReturnPass(MetaState& state, std::int32_t season, bool isChecked)
{
    std::int32_t& early = state.QuestDay;
    if (state.SeasonIndex <= season || (!isChecked && state.SeasonIndex == early))
        return;
    if (isChecked)
        SeasonPass::Reset(state, season);
    else
    {
        const std::int32_t closed = early < state.SeasonIndex ? std::max(season, early) : season;
        state.SeasonIndex = early = std::min(state.SeasonIndex, closed + 1);
    }
    WeeklyGoals::Sync(state, state.SeasonIndex);
}
}

void Apply(MetaState& state, std::int32_t today, const LiveConfig& config, bool isChecked)
{
    const std::int32_t season = SeasonPass::IndexFor(today, config);
    const std::int32_t week = WeekIndex::FromDay(today);
    state.LastSeenDay = today;
    ReturnCalendar(state, season, today, config);
    ReturnPass(state, season, isChecked);
    if (state.CupWeek > week)
    {
        WeeklyCup::Sync(state, week);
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

/*
 * Keeps the cup state in MetaState usable between server replies. Current builds the view for a
 * week without saving it; RaceStarted and Predict change that view and store it, and Apply
 * replaces it with the server's. Past results travel along with the state and feed both the podium
 * badges and the result that is still to be shown.
 */
#include "Core/Meta/Cups/LiveCupMirror.h"

#include <algorithm>
#include <utility>

#include "Base/Numbers.h"
#include "Core/Meta/Cups/LiveCup.h"
#include "Core/Meta/Profile/ProfileBadges.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Story/ModeLocks.h"
#include "Core/Net/Rating.h"

namespace Tornik::Core::Meta::LiveCupMirror
{
CupLiveState Current(const MetaState& state, std::int32_t week, const LiveConfig& config)
{
    const std::int32_t stars = ModeLocks::CupStars(state, week);
    if (state.CupLive.Week == week)
    {
        CupLiveState current = state.CupLive;
        // The device may have counted stars that the stored state lacks, so the higher count wins.
        current.Stars = std::max(current.Stars, stars);
        return current;
    }
    CupLiveState fresh;
    const LevelRef track = LiveCup::TrackFor(week);
    fresh.Week = week;
    fresh.League = Net::Rating::LeagueOf(state.Rating);
    fresh.Max = config.CupRaces;
    fresh.Need = config.CupEntryStars;
    fresh.Stars = stars;
    fresh.TrackWorld = track.WorldIndex;
    fresh.TrackLevel = track.LevelIndex;
    // A new week resets the counters but must keep the past results, or unseen ones and their
    // badges would be lost.
    fresh.Past = state.CupLive.Past;
    return fresh;
}

void Apply(MetaState& state, CupLiveState server)
{
    // A negative week marks a state without a cup; it must not overwrite the stored one.
    if (server.Week < 0)
        return;
    state.CupLive = std::move(server);
    GrantPodiums(state);
}

void GrantPodiums(MetaState& state)
{
    for (const CupWeekResult& past : state.CupLive.Past)
        if (past.Week >= 0 && past.Rank >= 1 && past.Rank <= 3)
            ProfileBadges::Grant(state, ProfileBadges::CupPodium(past.Week, past.Rank));
}

void RaceStarted(MetaState& state, std::int32_t week, const LiveConfig& config)
{
    CupLiveState current = Current(state, week, config);
    // Uses up a race at the start, capped at Max. Predict later adds the points and the race
    // count, but no use.
    current.Used = std::min(current.Max, SaturatingAdd(current.Used, 1));
    state.CupLive = std::move(current);
}

std::int32_t Predict(MetaState& state, std::int32_t week, const LiveConfig& config, std::int32_t rank, bool finished)
{
    CupLiveState current = Current(state, week, config);
    const std::int32_t points = LiveCup::PointsFor(rank, finished, false);
    current.Points = SaturatingAdd(current.Points, points);
    current.Races = SaturatingAdd(current.Races, 1);
    state.CupLive = std::move(current);
    return points;
}

std::optional<CupWeekResult> DueResult(const MetaState& state)
{
    const auto& past = state.CupLive.Past;
    const auto newest = std::ranges::max_element(past, {}, &CupWeekResult::Week);
    // Empty history gives nothing, and so does a newest week that was already shown.
    return newest != past.end() && newest->Week > state.CupResultSeenWeek ? std::optional(*newest) : std::nullopt;
}

std::optional<CupWeekResult> TakeResults(MetaState& state)
{
    const auto due = DueResult(state);
    if (due)
    {
        GrantPodiums(state);
        // Marking the newest week also covers older unseen ones; they are never returned
        // afterwards, though GrantPodiums has gone through them all.
        state.CupResultSeenWeek = due->Week;
    }
    return due;
}
}

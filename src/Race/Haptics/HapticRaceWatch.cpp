/*
 * Compares each frame with copies of the one before and plays at most one cue for it. Race runs
 * the checks while the runner is live; they claim what is new in the ledger, and Offer keeps the
 * most important cue. Countdown and Finish add theirs, and the winner goes to the sink at the end.
 * Remember must follow all the checks, because they read the old copies.
 */
#include "Race/Haptics/HapticRaceWatch.h"

#include <algorithm>
#include <utility>

namespace Tornik::Race
{
void HapticRaceWatch::Observe(const HapticRaceFrame& frame, double now)
{
    const auto me = static_cast<std::size_t>(frame.Runner);
    const State& s = *frame.Runners[me];
    const State& c = *frame.Confirmed[me];
    const auto news = frame.Events ? frame.Events->Since(_heard) : std::span<const Core::RaceEvent>();
    if (std::ranges::find(news, Core::RaceEvent::Kind::SetBack, &Core::RaceEvent::What) != news.end())
    {
        // After a set back the old counters and claims no longer fit the race, so this frame is
        // taken as a first look.
        _hasLooked = false;
        _ledger = {}; // the same ticks bring new things
        _heart = {};
    }
    if (!std::exchange(_hasLooked, true))
    {
        // Takes stock without playing: against empty states every count would look new, and a
        // finish that is already past would be announced.
        _countdown = frame.Countdown;
        _finished = s.Finished;
        Remember(frame);
        return;
    }
    _offer = {};
    // Holds references into _before and _confirmedBefore, so these mustn't change until the checks
    // are done.
    const Look look = {frame,
                       s,
                       c,
                       _before[me],
                       _confirmedBefore[me],
                       s.HitsTaken > _before[me].HitsTaken,
                       s.Transformation == Core::ItemKind::Ghost};
    if (frame.Live)
        Race(look, news, now);
    else
        _heart.Tick = -1;
    Countdown(frame);
    Finish(look);
    Remember(frame);
    if (_offer.Priority != std::numeric_limits<std::int32_t>::max())
        _sink.Play(_offer.Id, _offer.Scale);
}

// Among equals the first one wins, so the order counts.
void HapticRaceWatch::Race(const Look& look, std::span<const Core::RaceEvent> news, double now)
{
    using Kind = Core::RaceEvent::Kind;
    // Hands on the state that the event carries, so two events of one kind in a single frame each
    // bring their own tick.
    const auto each = [&](Kind what, auto&& call)
    {
        for (const Core::RaceEvent& event : news)
            if (event.What == what && event.Runner == look.Frame.Runner)
                call(event.State);
    };
    if (!look.IsGhost)
    {
        each(Kind::Hit, [&](const State& hit) { Hit(look, hit); });
        Mishaps(look);
    }
    each(Kind::Swap, [&](const State& swap) { ClaimHit(Cue::SwapHit, swap.LastSwapTick); });
    // Runs for a ghost as well, to keep counting its beats, but plays none then.
    Heartbeat(look);
    if (!look.IsGhost)
        UltimateWarning(look.Frame);
    if (look.S.LandingCount > look.SBefore.LandingCount)
        Landing(look);
    Dealt(look);
    each(Kind::Skill, [&](const State& cast) { CastSkill(look, cast); });
    Items(look);
    Moves(look);
    if (!look.IsGhost)
        Avalanche(look.Frame);
    MissileWarning(look.Frame, now);
}

void HapticRaceWatch::Offer(Cue id, float scale)
{
    // A lower number matters more. The comparison is strict, which lets the first of equals stay.
    if (const std::int32_t priority = _sink.Priority(id); priority < _offer.Priority)
        _offer = {id, scale, priority};
}

void HapticRaceWatch::Claim(Cue id, std::int32_t kind, std::int32_t tick, std::int32_t tolerance, float scale)
{
    // The claim is spent even if the offer then loses, so an outdone cue doesn't come late.
    if (_ledger.TryClaim(kind, tick, tolerance))
        Offer(id, scale);
}
void HapticRaceWatch::ClaimHit(Cue id, std::int32_t tick, float scale)
{
    Claim(id, static_cast<std::int32_t>(id), tick, _tuning.HitDedupeTicks, scale);
}
void HapticRaceWatch::ClaimMove(Cue id, std::int32_t tick, float scale)
{
    Claim(id, static_cast<std::int32_t>(id), tick, _tuning.LandDedupeTicks, scale);
}

void HapticRaceWatch::Countdown(const HapticRaceFrame& frame)
{
    // Stored before asking whether it is audible, so a change that was muted isn't played
    // afterwards. From 3 to 2 ticks, from 1 to 0 is the start, and from -1 to 0 is nothing.
    const std::int32_t before = std::exchange(_countdown, frame.Countdown);
    if (before == frame.Countdown || !frame.Audible)
        return;
    if (frame.Countdown >= 1)
        Offer(Cue::CountdownTick);
    else if (frame.Countdown == 0 && before >= 1)
        Offer(Cue::Go);
}

void HapticRaceWatch::Finish(const Look& look)
{
    // The order matters: _finished is set only by a real finish, but also by an inaudible one,
    // which then stays silent for good.
    if (!look.S.Finished || std::exchange(_finished, true) || !look.Frame.Audible)
        return;
    Claim(look.Frame.Rank == 1 ? Cue::FinishFirst : Cue::FinishOther, static_cast<std::int32_t>(Cue::FinishFirst),
          look.S.FinishTick, _tuning.HitDedupeTicks);
}

void HapticRaceWatch::Remember(const HapticRaceFrame& frame)
{
    for (std::size_t i = 0; i < static_cast<std::size_t>(frame.RunnerCount); ++i)
    {
        // Copied whole, since the frame's pointers don't outlast it.
        _before[i] = *frame.Runners[i];
        _confirmedBefore[i] = *frame.Confirmed[i];
    }
    const float sinceBalloon = static_cast<float>(frame.RaceTick - _balloonEndTick) / Core::RaceSim::TicksPerSecond;
    if (sinceBalloon > _tuning.BalloonSoftLandingWindow)
        _balloonEndTick = -1;
}
}

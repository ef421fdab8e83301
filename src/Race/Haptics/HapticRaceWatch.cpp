#include "Race/Haptics/HapticRaceWatch.h"

#include <utility>

namespace Tornik::Race
{
void HapticRaceWatch::Observe(const HapticRaceFrame& frame, double now)
{
    const auto me = static_cast<std::size_t>(frame.Runner);
    const State& s = *frame.Runners[me];
    const State& c = *frame.Confirmed[me];
    const State* const hit = _hits.PollHit(frame.Runner, frame.Runner, s, &c);
    const State* const swap = _swaps.PollSwap(frame.Runner, frame.Runner, s, &c);
    if (!std::exchange(_hasLooked, true))
    {
        _countdown = frame.Countdown;
        _finished = s.Finished;
        Remember(frame);
        return;
    }
    _offer = {};
    const Look look = {frame,
                       s,
                       c,
                       _before[me],
                       _confirmedBefore[me],
                       s.HitsTaken > _before[me].HitsTaken,
                       s.Transformation == Core::ItemKind::Ghost};
    if (frame.Live)
        Race(look, hit, swap, now);
    else
        _heart.Tick = -1;
    Countdown(frame);
    Finish(look);
    Remember(frame);
    if (_offer.Priority != std::numeric_limits<std::int32_t>::max())
        _sink.Play(_offer.Id, _offer.Scale);
}

// Among equals the first one wins, so the order counts.
void HapticRaceWatch::Race(const Look& look, const State* hit, const State* swap, double now)
{
    if (!look.IsGhost)
    {
        if (hit)
            Hit(look, *hit);
        Mishaps(look);
    }
    if (swap)
        ClaimHit(Cue::SwapHit, swap->LastSwapTick);
    Heartbeat(look);
    if (!look.IsGhost)
        UltimateWarning(look.Frame);
    if (look.S.LandingCount > look.SBefore.LandingCount)
        Landing(look);
    Dealt(look);
    Items(look);
    Moves(look);
    if (!look.IsGhost)
        Avalanche(look.Frame);
    MissileWarning(look.Frame, now);
}

void HapticRaceWatch::Offer(Cue id, float scale)
{
    if (const std::int32_t priority = _sink.Priority(id); priority < _offer.Priority)
        _offer = {id, scale, priority};
}

void HapticRaceWatch::Claim(Cue id, std::int32_t kind, std::int32_t tick, std::int32_t tolerance, float scale)
{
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
    if (!look.S.Finished || std::exchange(_finished, true) || !look.Frame.Audible)
        return;
    Claim(look.Frame.Rank == 1 ? Cue::FinishFirst : Cue::FinishOther, static_cast<std::int32_t>(Cue::FinishFirst),
          look.S.FinishTick, _tuning.HitDedupeTicks);
}

void HapticRaceWatch::Remember(const HapticRaceFrame& frame)
{
    for (std::size_t i = 0; i < static_cast<std::size_t>(frame.RunnerCount); ++i)
    {
        _before[i] = *frame.Runners[i];
        _confirmedBefore[i] = *frame.Confirmed[i];
    }
    const float sinceBalloon = static_cast<float>(frame.RaceTick - _balloonEndTick) / Core::RaceSim::TicksPerSecond;
    if (sinceBalloon > _tuning.BalloonSoftLandingWindow)
        _balloonEndTick = -1;
}
}

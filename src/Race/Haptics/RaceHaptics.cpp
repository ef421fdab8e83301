/*
 * Feeds the race to a HapticRaceWatch every frame, creating it once there is a race and ending the
 * haptics a set time after the player's finish.
 */
#include "Race/Haptics/RaceHaptics.h"

#include "Engine/Clock.h"
#include "Race/RaceController.h"

namespace Tornik::Race
{
using Services::Haptics;

void RaceHaptics::Frame()
{
    if (!_race.Race())
        return;
    if (!_watch)
    {
        Haptics::BeginRace();
        _watch.emplace(Haptics::RaceTuning(), Haptics::Sink());
    }
    const double now = Clock::Frame().Real;
    _watch->Observe(HapticRaceFrame::Of(*_race.Race(), _race.PlayerIndex(), _race.Stage().Elements,
                                        _race.Paused() || _race.HapticsMuted(), &_race),
                    now);
    // Set once, so the hold isn't prolonged: a finish at 100 s with a hold of 2 ends at 102.
    if (!_endsAt && _race.PlayerFinished())
        _endsAt = now + static_cast<double>(Haptics::RaceTuning().FinishHoldSeconds);
    if (_endsAt && now >= *_endsAt)
        Haptics::EndRace(); // once: after that there's no race to end
}

void RaceHaptics::Disabled()
{
    // Without a watch, BeginRace wasn't called either.
    if (_watch)
        Haptics::EndRace();
}
}

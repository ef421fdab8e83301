#include "Race/RaceAudio.h"

#include "Engine/Clock.h"
#include "Race/RaceController.h"
#include "Services/Audio/SfxPlayer.h"

namespace Tornik::Race
{
void RaceAudio::Started()
{
    if (!_race.Race())
        return;
    _cues.emplace(*_race.Race(), _race, _race.Elements());
    if (const auto& look = _race.Biome())
        _sounds.SetBiomeOverrides(look->Land, look->Slide, look->WaveHit);
}

void RaceAudio::Frame()
{
    if (!_cues)
        return;
    const auto cues = _cues->Observe({.Seconds = Clock::Frame().GameDelta,
                                      .Rank = _race.ConfirmedRankOf(_race.PlayerIndex()),
                                      .BridgesDown = _race.BridgeCollapseCount()});
    // What is run through to catch up with the others is noted, but not heard.
    if (_race.CatchingUp())
        return;
    for (const RaceCue& cue : cues)
        _sounds.PlayVariant(cue.Kind, cue.Variant, cue.Volume, cue.Pitch);
}
}

#include "Race/RaceAudio.h"

#include "Engine/Clock.h"
#include "Race/RaceController.h"
#include "Services/Audio/AudioDirector.h"
#include "Services/ServiceLocator.h"

namespace Tornik::Race
{
namespace
{
constexpr float WarmedUpAfterSeconds = 12;
constexpr float FinalSeconds = 20; // of the leader, to the finish
constexpr float HitSeconds = 0.5f; // that the music makes room
}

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
    auto* const director = Services::ServiceLocator::TryGet<Services::Audio::AudioDirector>();
    if (director)
        LeadMusic(*director);
    // What is run through to catch up with the others is noted, but not heard.
    if (_race.CatchingUp())
        return;
    for (const RaceCue& cue : cues)
        if (director && cue.Kind == Services::Audio::SfxKind::Finish)
            director->PlayUi(cue.Kind, cue.Volume, cue.Pitch); // outlasts the scene, which ends soon
        else
            _sounds.PlayVariant(cue.Kind, cue.Variant, cue.Volume, cue.Pitch);
}

// More and more parts until the finish is near; whoever is there already may rest.
void RaceAudio::LeadMusic(Services::Audio::AudioDirector& director)
{
    const Core::RaceSim& race = *_race.Race();
    _isFinal |= race.Started() && IsFinal();
    director.SetIntensity(!race.Started()                                  ? 0
                          : _race.PlayerFinished()                         ? 1
                          : _isFinal                                       ? 3
                          : race.ElapsedRaceTime() >= WarmedUpAfterSeconds ? 2
                                                                           : 1);
    if (_cues->PlayerWasHit())
        director.Duck(HitSeconds);
}

bool RaceAudio::IsFinal() const
{
    const Core::RunnerState* leader = nullptr;
    for (const Core::RaceEntrant& entrant : _race.Race()->Entrants())
        if (const Core::RunnerState& runner = entrant.Sim->State(); !leader || runner.X > leader->X)
            leader = &runner;
    return leader->Speed > 0 && _race.Race()->Track().Length() - leader->X <= FinalSeconds * leader->Speed;
}
}

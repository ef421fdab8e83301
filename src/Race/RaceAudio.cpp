/*
 * Turns what goes on in a race into sound. Started sets up the cues and subscribes to the runners'
 * rides, whose events then reach HearRide on their own. Frame does the rest: it lets the cues
 * compare the race with what they saw before, steps the sound of the player's own ride, sets the
 * music's intensity, and plays the coach's voice and the cues. While the race catches up, the
 * music is still led, but ride events, coach and cues stay silent.
 */
#include "Race/RaceAudio.h"

#include <cmath>
#include <string_view>
#include <utility>

#include "Core/Lessons/LessonDirector.h"
#include "Engine/Clock.h"
#include "Race/RaceController.h"
#include "Runner/RunnerView.h"
#include "Services/Audio/AudioDirector.h"
#include "Services/ServiceLocator.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/SoundLook.h"

namespace Tornik::Race
{
using Services::Audio::SfxKind;

namespace
{
constexpr float WarmedUpAfterSeconds = 12;
constexpr float HitSeconds = 0.5f;    // that the music makes room
constexpr float HearingDistance = 18; // metres
}

void RaceAudio::Started()
{
    // Without a race _cues stays empty, which Frame takes as the sign to do nothing.
    if (!_race.Race())
        return;
    _cues.emplace(*_race.Race(), _race, _race.Stage().Elements);
    if (const auto& look = _race.Stage().Biome())
        _sounds.SetBiomeOverrides(look->Sounds->Land, look->Sounds->Slide, look->Sounds->WaveHit);
    _cues->WearsBell = _race.Stage().PlayerView() && _race.Stage().PlayerView()->Wears("Bell_Gold");
    ListenToRides();
}

// Of others only what is near is heard.
void RaceAudio::HearRide(SfxKind kind, const Runner::RunnerView& by, Vec3 at)
{
    const Runner::RunnerView* player = _race.Stage().PlayerView();
    // Distance counts along the course only. At 9 m another's ride plays at 0.5 * (1 - 9/18) =
    // 0.25; from about 16 m on it falls to 0.05 or less and isn't played at all.
    const float apart = player ? std::abs(at.X - player->Owner().Position().X) : 0;
    const float volume = &by == player ? 1 : 0.5f * Clamp01(1 - apart / HearingDistance);
    if (volume > 0.05f && !_race.CatchingUp())
        _sounds.Play(kind, volume);
}

void RaceAudio::ListenToRides()
{
    for (Runner::RunnerView* const view : _race.Stage().Views())
    {
        Runner::RunnerRide& ride = view->Ride();
        // Makes one handler for each kind of sound. The handler keeps its own copy of the view
        // pointer and the kind, as both outer variables are gone when the event comes.
        const auto hear = [this, view](SfxKind kind) { return [=, this](Vec3 at) { HearRide(kind, *view, at); }; };
        _rides.push_back(ride.Mounted.Subscribe(hear(SfxKind::VehicleMount)));
        if (ride.Id() == "Ostrich")
            _rides.push_back(ride.Mounted.Subscribe(hear(SfxKind::OstrichBip)));
        _rides.push_back(ride.TrickStarted.Subscribe(hear(SfxKind::VehicleTrick)));
        _rides.push_back(ride.Crashed.Subscribe(hear(SfxKind::VehicleCrash)));
    }
}

void RaceAudio::Frame()
{
    if (!_cues)
        return;
    // Comes before LeadMusic, which asks the same cues whether the player was hit.
    const auto cues = _cues->Observe({.Seconds = Clock::Frame().GameDelta,
                                      .Rank = _race.ConfirmedRankOf(_race.PlayerIndex()),
                                      .BridgesDown = _race.Stage().BridgeCollapseCount()});
    HearOwnRide();
    auto* const director = Services::ServiceLocator::TryGet<Services::Audio::AudioDirector>();
    if (director)
        LeadMusic(*director);
    // What is run through to catch up with the others is noted, but not heard.
    if (_race.CatchingUp())
        return;
    HearCoach();
    for (const RaceCue& cue : cues)
        if (director && cue.Kind == Services::Audio::SfxKind::Finish)
            director->PlayUi(cue.Kind, cue.Volume, cue.Pitch); // outlasts the scene, which ends soon
        else
            _sounds.PlayVariant(cue.Kind, cue.Variant, cue.Volume, cue.Pitch);
}

void RaceAudio::HearOwnRide()
{
    const Runner::RunnerView* const player = _race.Stage().PlayerView();
    const bool isRiding = player && player->Ride().IsOn() && !_race.CatchingUp();
    // Stepped even when nobody rides, then with an empty id, so that the sound learns that the
    // ride is over.
    _riding.Step(isRiding ? std::string_view(player->Ride().Id()) : std::string_view(),
                 _race.PlayerSim()->State().Speed, Clock::Frame().GameDelta);
}

// Once for each prompt, however often its word changes. One may take the other's place.
void RaceAudio::HearCoach()
{
    const Core::Lessons::LessonDirector* const coach = _race.Lessons();
    const int lesson = coach && coach->Prompt().Active ? static_cast<int>(coach->Prompt().Lesson) : -1;
    // The exchange comes first, so the lesson is remembered even when nothing is played. A prompt
    // that ends stores -1, and the same lesson is therefore spoken again when it returns. The
    // range check keeps a lesson without a clip from reading past the bank.
    if (std::exchange(_lesson, lesson) == lesson || lesson < 0 || lesson >= std::ssize(_bank->CoachVoice))
        return;
    _sounds.PlayClip(_bank->CoachVoice[static_cast<std::size_t>(lesson)]);
}

// More and more parts until the finish is near; whoever is there already may rest.
void RaceAudio::LeadMusic(Services::Audio::AudioDirector& director)
{
    const Core::RaceSim& race = *_race.Race();
    // The first match wins. At 15 s the intensity is 2, on the final stretch 3 whatever the time,
    // and once the player has finished 1, even though the stage may still be final.
    director.SetIntensity(!race.Started()                                  ? 0
                          : _race.PlayerFinished()                         ? 1
                          : _race.Stage().IsFinal()                        ? 3
                          : race.ElapsedRaceTime() >= WarmedUpAfterSeconds ? 2
                                                                           : 1);
    if (_cues->PlayerWasHit())
        director.Duck(HitSeconds);
}
}

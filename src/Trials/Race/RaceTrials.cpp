/*
 * Hangs the trials on a race that has been built, all as components of one object. RaceTours joins
 * each such race; the others are for offline races only, each by its own word, so that several can
 * run together. PhantomTour goes by what was prepared beforehand and not by a word of this line.
 */
#include "Trials/Race/RaceTrials.h"

#include "Engine/Scene/Scene.h"
#include "Race/RaceController.h"
#include "Race/RaceScene.h"
#include "Runner/RunnerView.h"
#include "Services/AutoTest.h"
#include "Trials/NamedWords.h"
#include "Trials/Race/AtmosphereTour.h"
#include "Trials/Race/CameraProbe.h"
#include "Trials/Race/CourseStrip.h"
#include "Trials/Race/JudderProbe.h"
#include "Trials/Race/PhantomTour.h"
#include "Trials/Race/RaceTours.h"
#include "Trials/Race/TuningPanel.h"

namespace Tornik::UI
{
namespace
{
// In any race, not only in a newcomer's first one.
void TeachToDodge(Race::RaceController& race)
{
    // Cups, replays and races with a bot keep their items as they are.
    if (race.Asked().Cup || race.IsReplay() || race.HasBot())
        return;
    const float x = Core::DodgeLesson::CalmX(race.Race()->Track());
    // Stored even when it is negative, which replaces the value of an earlier race; but only from
    // 0 up does it set a lesson for the player.
    Services::GameSession::Current().DodgeLessonX = x;
    if (x >= 0)
        race.Stage().Race()->Items().DodgeLesson = {.Target = race.PlayerIndex(), .AtX = x};
}
}

void JoinRace(Race::RaceParts& race, const std::string& line)
{
    if (!race.Race.Race()) // the scene could build none
        return;
    const auto has = [&line](std::string_view word) { return AutoTest::HasWord(line, word); };
    // Comes before the return for online races, so the flyer is set there too.
    if (const std::string flyer = AutoTest::FlyerWord(line); !flyer.empty())
        race.Race.Stage().PlayerView()->SetFlyer(flyer);
    Object& trials = race.Place.Add("Trials");
    trials.Add<RaceTours>(race.Race, race.Hud, line);
    if (race.Race.Online())
        return;
    // The panel applies its saved tuning as soon as it starts, which a replay is thus spared.
    if (!race.Race.IsReplay())
        trials.Add<TuningPanel>(race.Race);
    if (PhantomTour::IsPrepared())
        trials.Add<PhantomTour>(race.Race, race.Hud);
    if (has("camera"))
        trials.Add<CameraProbe>(race.Race, race.Eye, race.Effects,
                                CameraProbe::Wish{.HasShots = has("shots"), .IsStill = has("off")});
    if (has("judder"))
        trials.Add<JudderProbe>(race.Race, race.Effects);
    if (has("strip"))
        trials.Add<CourseStrip>(race.Race);
    if (has("atmo"))
        trials.Add<AtmosphereTour>(race.Race, race.Air, race.Hud);
    if (has("dodgelesson"))
        TeachToDodge(race.Race);
}
}

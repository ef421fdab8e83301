#include "Trials/Race/RaceTrials.h"

#include "Engine/Scene/Scene.h"
#include "Race/RaceScene.h"
#include "Trials/Race/AtmosphereTour.h"
#include "Trials/Race/CameraProbe.h"
#include "Trials/Race/CourseStrip.h"
#include "Trials/Race/JudderProbe.h"
#include "Trials/Race/PhantomTour.h"
#include "Trials/Race/RaceTours.h"
#include "Trials/Race/TuningPanel.h"

namespace Tornik::UI
{
void JoinRace(Race::RaceParts& race)
{
    Object& trials = race.Place.Add("Trials");
    trials.Add<CameraProbe>(race.Race, race.Eye, race.Effects);
    trials.Add<AtmosphereTour>(race.Race, race.Air, race.Hud);
    trials.Add<JudderProbe>(race.Race, race.Effects);
    trials.Add<CourseStrip>(race.Race);
    trials.Add<TuningPanel>(race.Race);
    trials.Add<RaceTours>(race.Race, race.Hud);
    if (PhantomTour::IsPrepared())
        trials.Add<PhantomTour>(race.Race, race.Hud);
}
}

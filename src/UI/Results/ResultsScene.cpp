/*
 * Builds what is seen after a race: sun, camera, a podium set in the world of the last race, the
 * podium itself and the results screen over it, in that order because later parts take references
 * to earlier ones.
 */
#include "UI/Results/ResultsScene.h"

#include "Engine/Render/Camera.h"
#include "Engine/Render/Light.h"
#include "Engine/Scene/Scene.h"
#include "Services/GameSession.h"
#include "Track/Look/BiomeEnvironment.h"
#include "UI/Home/HomeSets.h"
#include "UI/Results/ResultsScreen.h"

namespace Tornik::UI
{
void BuildResultsScene(Scene& scene)
{
    Light& light = Track::BiomeEnvironment::AddSun(scene.Add("Sun"));
    auto& eye = scene.Add("Camera").Add<Camera>();
    eye.IsMain = true;

    auto& place = scene.Add("Place").Add<HomeSets>(Ref<Light>(&light));
    place.Stand(HomeSets::Ground::Podium);
    place.Show(Services::GameSession::Current().Last.World);
    auto& podium = scene.Add("Podium").Add<Runner::PodiumStage>();
    podium.Eye = Ref<Camera>(&eye);
    podium.FillSlots();
    scene.Add("Results").Add<ResultsScreen>(ResultsScreen::Parts{.Podium = Ref<Runner::PodiumStage>(&podium)});
}
}

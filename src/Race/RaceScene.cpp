#include "Race/RaceScene.h"

#include "Engine/Render/Camera.h"
#include "Engine/Render/Light.h"
#include "Engine/Scene/Scene.h"
#include "Items/AbilityFxView.h"
#include "Items/ItemBoxView.h"
#include "Items/ItemEffectsView.h"
#include "Items/LightningFx.h"
#include "Race/AtmosphereView.h"
#include "Race/Camera/RaceCamera.h"
#include "Race/Haptics/RaceHaptics.h"
#include "Race/Hud/RaceHud.h"
#include "Race/RaceAudio.h"
#include "Race/RaceCinematics.h"
#include "Race/RaceController.h"
#include "Runner/Vfx/VfxPlayer.h"
#include "Services/Audio/SfxPlayer.h"
#include "Services/TrialHook.h"
#include "Track/Course/TrackView.h"
#include "Track/Look/BiomeEnvironment.h"
#include "Track/RaceEye.h"

namespace Tornik::Race
{
void BuildRaceScene(Scene& scene)
{
    Light& light = Track::BiomeEnvironment::AddSun(scene.Add("Sun"));
    Object& view = scene.Add("Camera");
    view.SetPosition({0, 3, -Track::RaceEye::Back});
    view.Add<Camera>().IsMain = true;

    auto& effects = scene.Add("Items").Add<Items::ItemEffectsView>();
    auto& input = scene.Add("Input").Add<PlayerTouchInput>();
    auto& course = Track::TrackView::AddTo(scene);
    Object& runners = scene.Add("Race");
    auto& race =
        runners.Add<RaceController>(RaceStage::Parts{.Runners = runners,
                                                     .Course = course,
                                                     .ItemBoxes = scene.Add("ItemBoxes").Add<Items::ItemBoxView>(),
                                                     .ItemEffects = effects,
                                                     .Abilities = scene.Add("Abilities").Add<Items::AbilityFxView>(),
                                                     .Vfx = scene.Add("Effects").Add<Runner::VfxPlayer>(),
                                                     .Sun = light},
                                    input);
    auto& camera = view.Add<RaceCamera>(race);
    auto& lightning = scene.Add("Lightning").Add<Items::LightningFx>();
    scene.Add("Cinematics").Add<RaceCinematics>(race, course, camera, lightning, light);
    auto& air = scene.Add("Atmosphere").Add<AtmosphereView>(race.Stage(), camera);
    auto& hud = scene.Add("Hud").Add<RaceHud>(race, input, camera);

    Object& sound = scene.Add("Sound");
    sound.Add<RaceAudio>(race, sound.Add<Services::Audio::SfxPlayer>(Services::Audio::SoundBank::OfTheGame()));
    sound.Add<RaceHaptics>(race);

    RaceParts parts{scene, race, camera, air, hud, effects};
    Services::TrialHook<RaceParts>::Join(parts);
}
}

#include "UI/GameScenes.h"

#include <string>

#include "Base/Errors.h"
#include "Core/GameScene.h"
#include "Engine/Render/Camera.h"
#include "Engine/Render/Light.h"
#include "Engine/Scene/ObjectFile.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Ui/Document.h"
#include "Race/RaceScene.h"
#include "Runner/Menu/MenuMascot.h"
#include "Services/Audio/AudioDirector.h"
#include "Services/BootEntry.h"
#include "Services/Haptics/GamepadHaptics.h"
#include "Services/Haptics/HapticLibrary.h"
#include "Services/Net/NetService.h"
#include "Services/PerfProbe.h"
#include "Services/SceneOverlay.h"
#include "Services/TrialHook.h"
#include "UI/Home/HomeSetMovers.h"
#include "UI/Home/HomeSets.h"
#include "UI/Home/MenuLife.h"
#include "UI/Lobby/StartLine.h"
#include "UI/Menu/MainMenuScreen.h"
#include "UI/Results/ResultsScene.h"
#include "UI/TroubleCard.h"

namespace Tornik::UI
{
namespace
{
void BuildBoot(Scene& scene)
{
    Services::HapticPlatforms::Use([] { return std::make_unique<Services::GamepadHaptics>(); });
    // The services first: the overlay is one of them.
    auto& entry = scene.Add("Boot").Add<Services::BootEntry>(Services::Backend::PlatformSettings::Load(),
                                                             Services::HapticLibrary::OfTheGame());
    entry.Overlay = Ref<Services::SceneOverlay>(&scene.Add("Overlay").Add<Services::SceneOverlay>());
    scene.Add("Online").Add<Services::Net::NetService>();
    scene.Add("Trouble").Add<TroubleCard>();
    scene.Add("Sound").Add<Services::Audio::AudioDirector>(Services::Audio::SoundBank::OfTheGame());
}

void BuildMainMenu(Scene& scene)
{
    if (Services::TrialHook<Scene>::Taken(scene))
        return;
    Object& stage = scene.Add("Stage");
    ObjectFile::Read("scenes/MainMenu.xml")(stage);
    auto* const camera = stage.GetBelow<Camera>();
    Object* const place = stage.Find("Mascot");
    auto& sets = scene.Add("Sets").Add<HomeSets>(Ref<Light>(stage.GetBelow<Light>()));
    sets.BuildIndoors();
    scene.Add("Life").Add<MenuLife>(Ref<HomeSets>(&sets));
    const Ref<Camera> eye(camera);
    auto& line = scene.Add("StartLine").Add<StartLine>(eye, Ref<HomeSets>(&sets));
    scene.Add("Menu").Add<MainMenuScreen>(
        MainMenuScreen::Parts{.Camera = camera ? &camera->Owner() : nullptr,
                              .Mascot = place ? &Runner::MenuMascot::PlaceOn(*place) : nullptr,
                              .Sets = &sets,
                              .Line = &line});
    scene.Add("Probe").Add<Services::PerfProbe>();
}

void BuildRace(Scene& scene)
{
    Race::BuildRaceScene(scene);
    scene.Add("Probe").Add<Services::PerfProbe>();
}

// Screens don't work without their document. A scene that can't be built is told to the player.
std::function<void(Scene&)> With(std::string document, void (*build)(Scene&))
{
    return [document = std::move(document), build](Scene& scene)
    {
        if (!Ui::Document::Load(document)->IsWhole())
            throw FileError(document + " or a part of it is missing or damaged");
        build(scene);
    };
}
}

void DefineScenes()
{
    using Core::GameScene;
    DefineHomeSetMovers();
    Scenes::Define(std::string(NameOf(GameScene::Boot)), With("ui/trouble.xml", BuildBoot));
    Scenes::Define(std::string(NameOf(GameScene::MainMenu)), With("ui/menu.xml", BuildMainMenu));
    Scenes::Define(std::string(NameOf(GameScene::Race)), With("ui/race.xml", BuildRace));
    Scenes::Define(std::string(NameOf(GameScene::Results)), With("ui/results.xml", BuildResultsScene));
}
}

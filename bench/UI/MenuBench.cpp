#include <benchmark/benchmark.h>

#include "../../tests/TestSupport.h"
#include "Engine/Application.h"
#include "Engine/Audio/AudioOutput.h"
#include "Engine/Device/Device.h"
#include "Engine/Input/InputDevices.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Ui/Panel.h"
#include "Services/Net/NetService.h"
#include "Services/PlayerSettings.h"
#include "Services/SceneOverlay.h"
#include "Services/ServiceLocator.h"
#include "UI/GameScenes.h"
#include "UI/Lobby/LobbyScreen.h"
#include "UI/Lobby/LobbyTrial.h"
#include "UI/Menu/MainMenuScreen.h"

// What home costs the main thread, drawing excluded: a frame in which nobody touches anything, and coming back to it.
namespace Tornik::UI
{
namespace
{
struct Home
{
    Home()
    {
        Device::KeepFilesIn(Folder.Path);
        Services::PlayerProfile::SetNick("Deniz");
        TheApplication.AddPart(Screen);
        DefineScenes();
        Scenes::Load("Boot");
        do
            TheApplication.RunFrame();
        while (Scenes::Current().Name != "MainMenu" ||
               Services::ServiceLocator::Get<Services::SceneOverlay>().Covering());
    }
    const Tests::TemporaryFolder Folder;
    Application TheApplication{{.Width = 1920, .Height = 1080, .OffScreen = true, .DrawnFrames = 1 << 30}};
    InputDevices Devices{TheApplication};
    AudioOutput Sound{TheApplication};
    Ui::Panel Screen;
};

Home& TheHome()
{
    static auto& home = *new Home; // scenes and services end with the program
    return home;
}

void IdleFrame(benchmark::State& state)
{
    for (auto _ : state)
        TheHome().TheApplication.RunFrame();
}

// With three players in a room of friends, a refresh each second included.
void LobbyFrame(benchmark::State& state)
{
    Application& application = TheHome().TheApplication;
    MenuContext& context = Scenes::Current().GetAll<MainMenuScreen>().front()->Context();
    LobbyTrial::Show(context, "lobby friends");
    for (int i = 0; i < 120; ++i)
        application.RunFrame();
    if (context.Net->Roster().empty())
        state.SkipWithError("the lobby has no players");
    for (auto _ : state)
        application.RunFrame();
    context.Lobby->Close();
}

void ComeBack(benchmark::State& state)
{
    Home& home = TheHome();
    for (auto _ : state)
    {
        Scenes::Load("MainMenu");
        home.TheApplication.RunFrame(); // ends with the new scene
        home.TheApplication.RunFrame();
    }
}
}
BENCHMARK(LobbyFrame)->Name("Lobby/IdleFrame")->Unit(benchmark::kMicrosecond);
BENCHMARK(IdleFrame)->Name("Home/IdleFrame")->Unit(benchmark::kMicrosecond);
BENCHMARK(ComeBack)->Name("Home/ComeBack")->Unit(benchmark::kMillisecond);
}

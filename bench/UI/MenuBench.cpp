#include <algorithm>

#include <benchmark/benchmark.h>

#include "../../tests/TestSupport.h"
#include "Base/Stopwatch.h"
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
#include "TheStage.h"
#include "Trials/Commands.h"
#include "UI/GameScenes.h"
#include "UI/Lobby/LobbyScreen.h"
#include "UI/Menu/MainMenuScreen.h"
#include "UI/Shop/ShopSheet.h"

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

void IdleFrame(benchmark::State& state)
{
    for (auto _ : state)
        TheStage<Home>().TheApplication.RunFrame();
}

// With three players in a room of friends, a refresh each second included.
void LobbyFrame(benchmark::State& state)
{
    Application& application = TheStage<Home>().TheApplication;
    MenuContext& context = Scenes::Current().GetAll<MainMenuScreen>().front()->Context();
    Commands::Open(context, "lobby friends");
    for (int i = 0; i < 120; ++i)
        application.RunFrame();
    if (context.Net->Roster().empty())
        state.SkipWithError("the lobby has no players");
    for (auto _ : state)
        application.RunFrame();
    context.Lobby->Close();
}

// The longest frame until a wall of things hangs with all its pictures, and until a tapped one is worn. What was shown
// once stays, so each visit sees other things.
void ShopWall(benchmark::State& state)
{
    Application& application = TheStage<Home>().TheApplication;
    auto& shop = *Scenes::Current().GetAll<MainMenuScreen>().front()->Context().Nav.Get<ShopSheet>();
    const auto longestOf = [&application](int frames)
    {
        double longest = 0;
        for (int i = 0; i < frames; ++i)
        {
            const Stopwatch watch;
            application.RunFrame();
            longest = std::max(longest, watch.Ms() / 1000);
        }
        return longest;
    };
    std::int64_t visit = 0;
    for (auto _ : state)
    {
        const auto slot = static_cast<Core::Meta::CosmeticSlot>(visit++ % 6);
        const Stopwatch watch;
        shop.OpenSlot(slot, Core::Element::Water);
        const double opened = watch.Ms() / 1000;
        state.SetIterationTime(std::max(opened, longestOf(60)));
    }
    shop.Hide();
    longestOf(30);
}

void ShopTryOn(benchmark::State& state)
{
    Home& home = TheStage<Home>();
    auto& context = Scenes::Current().GetAll<MainMenuScreen>().front()->Context();
    context.Nav.Get<ShopSheet>()->OpenSlot(Core::Meta::CosmeticSlot::Hat, Core::Element::Water);
    for (int i = 0; i < 90; ++i)
        home.TheApplication.RunFrame();
    const auto cards = context.Root->Find("shop-grid")->All("shop__item");
    std::size_t next = 0;
    for (auto _ : state)
    {
        const Vec2 place = cards[next++ % 8]->WorldRect().Center(); // those in view
        const Stopwatch watch;
        home.Screen.PointerDown(0, place);
        home.Screen.PointerUp(0, place);
        home.TheApplication.RunFrame();
        state.SetIterationTime(watch.Ms() / 1000);
        for (int i = 0; i < 10; ++i)
            home.TheApplication.RunFrame();
    }
    context.Nav.Get<ShopSheet>()->Hide();
}

void ComeBack(benchmark::State& state)
{
    Home& home = TheStage<Home>();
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
BENCHMARK(ShopWall)->Name("Shop/LongestFrameOfAWall")->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(12);
BENCHMARK(ShopTryOn)->Name("Shop/TryOn")->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(24);
BENCHMARK(ComeBack)->Name("Home/ComeBack")->Unit(benchmark::kMillisecond);
}

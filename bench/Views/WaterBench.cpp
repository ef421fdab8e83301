#include <array>
#include <ctime>

#include <benchmark/benchmark.h>

#include "Engine/Application.h"
#include "Engine/Render/Camera.h"
#include "Engine/Scene/Scene.h"
#include "Track/BiomeView.h"
#include "Track/StoryCatalog.h"

// What drawing a level's land takes, and the same land with hills in place of its sea, fjord, ice or lava. All threads
// count: a machine without a graphics card draws on them.
namespace Tornik::Track
{
namespace
{
BiomeProfilePtr Dry(const BiomeProfile& of)
{
    auto look = std::make_shared<BiomeProfile>(of);
    look->Backdrop = BackdropKind::Hills;
    look->FarFjordZ = look->BeachSlope = look->FrontIce2To = look->CapeFrom = 0;
    look->FrontLake = look->FjordSpits = false;
    return look;
}

struct Level
{
    const char* Shows;
    int World;
    int Number;
};
constexpr std::array<Level, 4> Levels = {{{"fjord", 1, 4}, {"glacier", 1, 8}, {"sea", 2, 8}, {"lava", 3, 6}}};

void DrawLand(benchmark::State& state)
{
    const Level& level = Levels[static_cast<std::size_t>(state.range(0))];
    const bool isDry = state.range(1) != 0;
    state.SetLabel(std::string(level.Shows) + (isDry ? ", as hills" : ""));
    Application application{{.Width = 640, .Height = 288, .OffScreen = true, .DrawnFrames = 1}};
    const auto* const of = StoryCatalog::OfTheGame().Get({level.World, level.Number});
    const Core::TrackProfile course = of->Track()->BuildProfile();
    Object& stage = Scenes::Current().Add("Stage");
    auto& eye = stage.AddChild("Eye").Add<Camera>();
    eye.IsMain = true;
    auto& land = stage.Add<BiomeView>();
    land.ApplyBiome(isDry ? Dry(*of->Biome()) : of->Biome());
    land.Build(course);
    application.RunFrame();
    float x = 0;
    for (auto _ : state)
    {
        x = x + 7 < course.Length() ? x + 7 : 0;
        eye.Owner().SetPosition({x, course.HeightAt(x) + 4, -11});
        const std::clock_t start = std::clock();
        application.RunFrame();
        state.SetIterationTime(static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC);
    }
    stage.Destroy();
    application.RunFrame();
}
}
BENCHMARK(DrawLand)
    ->ArgsProduct({{0, 1, 2, 3}, {0, 1}})
    ->Unit(benchmark::kMillisecond)
    ->Iterations(200)
    ->UseManualTime();
}

#include <array>
#include <ctime>

#include <benchmark/benchmark.h>

#include "LandStage.h"
#include "ShownLevel.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Scenery/Water/WaterLook.h"

// What drawing a level's land takes, and the same land with hills in place of its sea, fjord, ice or lava. All threads
// count: a machine without a graphics card draws on them.
namespace Tornik::Track
{
namespace
{
void DryUp(BiomeProfile& look)
{
    look.Backdrop = BackdropKind::Hills;
    look.Waters->FarFjordZ = look.Waters->BeachSlope = look.Waters->FrontIce2To = look.Waters->CapeFrom = 0;
    look.Waters->FrontLake = look.Waters->FjordSpits = false;
}

constexpr std::array<ShownLevel, 4> Levels = {
    {{"fjord", {1, 4}}, {"glacier", {1, 8}}, {"sea", {2, 8}}, {"lava", {3, 6}}}};

void DrawLand(benchmark::State& state)
{
    const ShownLevel& level = Levels[static_cast<std::size_t>(state.range(0))];
    const bool isDry = state.range(1) != 0;
    state.SetLabel(std::string(level.Shows) + (isDry ? ", as hills" : ""));
    LandStage stage(
        {.Width = 640, .Height = 288, .OffScreen = true, .DrawnFrames = 1}, level.Ref,
        isDry ? DryUp : [](BiomeProfile&) {});
    for (auto _ : state)
    {
        stage.GoOn(7);
        const std::clock_t start = std::clock();
        stage.App.RunFrame();
        state.SetIterationTime(static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC);
    }
}
}
BENCHMARK(DrawLand)
    ->ArgsProduct({{0, 1, 2, 3}, {0, 1}})
    ->Unit(benchmark::kMillisecond)
    ->Iterations(200)
    ->UseManualTime();
}

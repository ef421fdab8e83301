#include <array>

#include <benchmark/benchmark.h>

#include "LandStage.h"
#include "ShownLevel.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Scenery/Life/LifeLook.h"

// What a level's land takes of a frame while the race passes it, drawing excluded, with its animals and without.
namespace Tornik::Track
{
namespace
{
constexpr std::array<ShownLevel, 2> Levels = {{{"pastures", {0, 7}}, {"sea", {2, 1}}}};

void PassLand(benchmark::State& state)
{
    const ShownLevel& level = Levels[static_cast<std::size_t>(state.range(0))];
    const bool hasLife = state.range(1) != 0;
    state.SetLabel(std::string(level.Shows) + (hasLife ? ", with animals" : ""));
    LandStage stage({.Width = 16, .Height = 16, .OffScreen = true, .DrawnFrames = 1 << 30}, level.Ref,
                    [&](BiomeProfile& look) { look.Life->AmbientLife = hasLife; });
    for (auto _ : state)
    {
        stage.GoOn(0.25f);
        stage.App.RunFrame();
    }
}
}
BENCHMARK(PassLand)->ArgsProduct({{0, 1}, {0, 1}})->Unit(benchmark::kMicrosecond)->Iterations(6000);
}

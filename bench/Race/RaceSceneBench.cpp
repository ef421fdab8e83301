#include <algorithm>

#include <benchmark/benchmark.h>
#include <malloc.h>

#include "../../tests/Race/RunningRace.h"
#include "../ThreadTime.h"
#include "Race/AtmosphereView.h"
#include "Race/Camera/RaceCamera.h"
#include "Race/Hud/RaceHud.h"

// What a frame of the whole race scene costs the main thread, drawing excluded, and what races in a row leave behind.
namespace Tornik::Race
{
namespace
{
RunningRace& Stage()
{
    static RunningRace stage;
    return stage;
}

// A race that a player steers.
struct Raced
{
    explicit Raced(int runners) : Driver(Load(runners)) {}

    static RaceController& Load(int runners)
    {
        RunningRace::Session().SelectedLevel = {0, 5, true};
        RunningRace::Session().Match.Seats = runners;
        return Stage().Load();
    }
    bool Frame() // whether it goes on
    {
        Player.Play(Driver);
        Stage().Frames(1);
        return Driver.MenuAvailable();
    }

    RaceController& Driver;
    KeyboardPlayer Player{Stage()};
};

void Frames(benchmark::State& state)
{
    Raced race(static_cast<int>(state.range(0)));
    std::vector<double> all;
    for (auto _ : state)
    {
        const double start = ThreadMs();
        race.Frame();
        all.push_back(ThreadMs() - start);
    }
    std::ranges::sort(all);
    state.counters["ms99%"] = all[all.size() * 99 / 100];
    state.counters["longest_ms"] = all.back();
}

// The same without what a race shows on the glass: what's missing is its share.
void FramesWithoutDisplay(benchmark::State& state)
{
    Raced race(static_cast<int>(state.range(0)));
    for (RaceHud* const display : Scenes::Current().GetAll<RaceHud>())
        display->Owner().Destroy();
    for (auto _ : state)
        race.Frame();
}

// And without what colours and fills the air.
void FramesWithoutAir(benchmark::State& state)
{
    Raced race(static_cast<int>(state.range(0)));
    for (AtmosphereView* const air : Scenes::Current().GetAll<AtmosphereView>())
        air->Owner().Destroy();
    for (RaceCamera* const camera : Scenes::Current().GetAll<RaceCamera>())
        for (int i = 0; i < camera->Owner().ChildCount(); ++i)
            camera->Owner().Child(i).Destroy();
    for (auto _ : state)
        race.Frame();
}

void RacesInARow(benchmark::State& state)
{
    for (auto _ : state)
    {
        for (Raced race(8); race.Frame();)
        {
        }
        state.PauseTiming();
        std::printf("%zu KiB in use\n", mallinfo2().uordblks / 1024);
        state.ResumeTiming();
    }
}
}
BENCHMARK(Frames)->Name("RaceFrame")->Arg(4)->Arg(8)->Unit(benchmark::kMillisecond)->Iterations(4500);
BENCHMARK(FramesWithoutDisplay)
    ->Name("RaceFrameWithoutDisplay")
    ->Arg(8)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(4500);
BENCHMARK(FramesWithoutAir)->Name("RaceFrameWithoutAir")->Arg(8)->Unit(benchmark::kMillisecond)->Iterations(4500);
BENCHMARK(RacesInARow)->Unit(benchmark::kMillisecond)->Iterations(12);
}

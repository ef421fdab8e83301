#include <algorithm>

#include <benchmark/benchmark.h>
#include <malloc.h>

#include "../../tests/Race/RunningRace.h"
#include "../ThreadTime.h"
#include "Race/AtmosphereView.h"
#include "Race/Camera/RaceCamera.h"
#include "Race/Hud/RaceHud.h"

// What a frame of the whole race scene costs the main thread, without and with its picture, and what races in a row
// leave behind.
namespace Tornik::Race
{
namespace
{
// A race that a player steers.
struct Raced
{
    Raced(RunningRace& stage, int runners, Core::LevelRef level = {0, 5, true})
        : Stage(stage), Driver(Load(stage, runners, level))
    {
    }

    static RaceController& Load(RunningRace& stage, int runners, Core::LevelRef level)
    {
        RunningRace::Session().SelectedLevel = level;
        RunningRace::Session().Match.Seats = runners;
        return stage.Load();
    }
    bool Frame() // whether it goes on
    {
        Player.Play(Driver);
        Stage.Frames(1);
        return Driver.MenuAvailable();
    }

    RunningRace& Stage;
    RaceController& Driver;
    KeyboardPlayer Player{Stage};
};

void Frames(benchmark::State& state)
{
    RunningRace stage;
    Raced race(stage, static_cast<int>(state.range(0)));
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
    RunningRace stage;
    Raced race(stage, static_cast<int>(state.range(0)));
    for (RaceHud* const display : Scenes::Current().GetAll<RaceHud>())
        display->Owner().Destroy();
    for (auto _ : state)
        race.Frame();
}

// And without what colours and fills the air.
void FramesWithoutAir(benchmark::State& state)
{
    RunningRace stage;
    Raced race(stage, static_cast<int>(state.range(0)));
    for (AtmosphereView* const air : Scenes::Current().GetAll<AtmosphereView>())
        air->Owner().Destroy();
    for (RaceCamera* const camera : Scenes::Current().GetAll<RaceCamera>())
        for (int i = 0; i < camera->Owner().ChildCount(); ++i)
            camera->Owner().Child(i).Destroy();
    for (auto _ : state)
        race.Frame();
}

// With a picture in each frame, on the levels that have most to see. It is small: the software renderer's own time
// isn't the main thread's.
void DrawnFrames(benchmark::State& state)
{
    RunningRace stage({.Width = 160, .Height = 90, .OffScreen = true});
    Raced race(stage, 4, {static_cast<std::int32_t>(state.range(0)), static_cast<std::int32_t>(state.range(1)), true});
    double ms = 0;
    for (auto _ : state)
    {
        const double start = ThreadMs();
        race.Frame();
        ms += ThreadMs() - start;
    }
    state.counters["thread_ms"] = ms / static_cast<double>(state.iterations());
}

void RacesInARow(benchmark::State& state)
{
    RunningRace stage;
    for (auto _ : state)
    {
        for (Raced race(stage, 8); race.Frame();)
        {
        }
        state.PauseTiming();
        std::printf("%zu KiB in use\n", mallinfo2().uordblks / 1024);
        state.ResumeTiming();
    }
}
}
BENCHMARK(Frames)->Name("RaceFrame")->Arg(4)->Arg(8)->Unit(benchmark::kMillisecond)->Iterations(4500);
BENCHMARK(DrawnFrames)
    ->Name("RaceFrameDrawn")
    ->Args({2, 9})
    ->Args({4, 10})
    ->Unit(benchmark::kMillisecond)
    ->Iterations(1200);
BENCHMARK(FramesWithoutDisplay)
    ->Name("RaceFrameWithoutDisplay")
    ->Arg(8)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(4500);
BENCHMARK(FramesWithoutAir)->Name("RaceFrameWithoutAir")->Arg(8)->Unit(benchmark::kMillisecond)->Iterations(4500);
BENCHMARK(RacesInARow)->Unit(benchmark::kMillisecond)->Iterations(12);
}

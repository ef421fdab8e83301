#include <cstring>

#include <benchmark/benchmark.h>

#include "../../tests/Core/Race/RaceScene.h"

// Times of one core; compare those of one run. A phone has a tenth of it, and 16 ms a frame.
namespace Tornik::Core
{
namespace
{
std::unique_ptr<RaceSim> RaceUnderWay()
{
    auto race = RestlessRace(CatalogueCourse());
    for (int i = 0; i < RaceSim::StartTick + 1500; ++i)
        StepWithItems(*race);
    return race;
}

void Tick(benchmark::State& state)
{
    const auto race = RaceUnderWay();
    RaceSnapshot start;
    race->SaveTo(start);
    for (auto _ : state)
    {
        StepWithItems(*race);
        if (race->Tick() == start.Tick + 1200)
            race->LoadFrom(start);
    }
}
BENCHMARK(Tick);

void SaveSnapshot(benchmark::State& state)
{
    const auto race = RaceUnderWay();
    RaceSnapshot snapshot;
    for (auto _ : state)
    {
        race->SaveTo(snapshot);
        benchmark::ClobberMemory();
    }
}
BENCHMARK(SaveSnapshot);

void CopyAsManyBytes(benchmark::State& state)
{
    const std::vector<char> from(sizeof(RaceSnapshot) + 8 * sizeof(RunnerState));
    std::vector<char> to(from.size());
    for (auto _ : state)
    {
        std::memcpy(to.data(), from.data(), from.size());
        benchmark::ClobberMemory();
    }
}
BENCHMARK(CopyAsManyBytes);

// The worst frame of an online race: the oldest guess was wrong.
void RollbackOf48Ticks(benchmark::State& state)
{
    constexpr int Ticks = 48;
    const auto race = RaceUnderWay();
    std::vector<RaceSnapshot> ring(Ticks);
    race->SaveTo(ring[0]);
    for (auto _ : state)
    {
        race->LoadFrom(ring[0]);
        for (RaceSnapshot& snapshot : ring)
        {
            race->SaveTo(snapshot);
            StepWithItems(*race);
        }
    }
}
BENCHMARK(RollbackOf48Ticks)->Unit(benchmark::kMicrosecond);
}
}

#include <benchmark/benchmark.h>

#include "../../tests/Core/Race/RaceScene.h"
#include "Bots/BotInput.h"
#include "Core/Race/InputRecording.h"
#include "Core/Race/RaceSnapshot.h"

// What seven bots add to a tick: the same race, driven by them and by a recording of their presses.
namespace Tornik::Bots
{
namespace
{
using namespace Core;

constexpr std::int32_t From = RaceSim::StartTick + 1500;
constexpr std::int32_t Ticks = 1200;

std::unique_ptr<RaceSim> RaceWith(const std::function<std::shared_ptr<IRunnerInput>(std::uint32_t)>& input)
{
    static const auto track = CatalogueCourse();
    std::vector<RaceEntrant> entrants;
    entrants.push_back({.Name = "",
                        .Sim = std::make_shared<RunnerSim>(MovementParams{}, track),
                        .Input = std::make_shared<InputReplay>(std::span<const std::uint8_t>()),
                        .IsPlayer = true});
    for (std::uint32_t i = 1; i < 8; ++i)
        entrants.push_back(
            {.Name = "", .Sim = std::make_shared<RunnerSim>(MovementParams{}, track), .Input = input(i)});
    auto race = std::make_unique<RaceSim>(track, std::move(entrants), 1);
    while (race->Tick() < From)
        race->Step();
    return race;
}

std::shared_ptr<IRunnerInput> Bot(std::uint32_t i)
{
    return std::make_shared<BotInput>(BotProfile::Medium(), i);
}

void Run(benchmark::State& state, RaceSim& race)
{
    RaceSnapshot start;
    race.SaveTo(start);
    for (auto _ : state)
    {
        race.Step();
        if (race.Tick() == From + Ticks)
            race.LoadFrom(start);
    }
}

void TickWithSevenBots(benchmark::State& state)
{
    Run(state, *RaceWith(Bot));
}
BENCHMARK(TickWithSevenBots);

void TickWithTheirPressesOnly(benchmark::State& state)
{
    std::vector<std::shared_ptr<InputRecorder>> recorders;
    const auto recorded =
        RaceWith([&](std::uint32_t i) { return recorders.emplace_back(std::make_shared<InputRecorder>(Bot(i))); });
    for (std::int32_t i = 0; i < Ticks; ++i)
        recorded->Step();
    const auto replay =
        RaceWith([&](std::uint32_t i) { return std::make_shared<InputReplay>(recorders[i - 1]->Frames()); });
    Run(state, *replay);
}
BENCHMARK(TickWithTheirPressesOnly);
}
}

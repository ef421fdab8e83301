#include <array>
#include <cstdlib>

#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include "../../tests/Race/RunningRace.h"
#include "Engine/Clock.h"
#include "Services/EdgeOutlineFeature.h"
#include "Services/Perf/QualityApplier.h"

// What the quality tiers take to draw beside the highest, on a phone's screen, over whole races. All of them share each
// race: a second of it for one, the next for another. Pictures go to the folder in TIER_PICTURES, if it is set.
namespace Tornik::Race
{
namespace
{
using Services::Perf::QualityTier;

constexpr int DrawnFrames = 10; // one of so many
constexpr int FramesOfTier = 6 * DrawnFrames;

// Of the program with all its threads, on which the software renderer draws.
double ProcessMs()
{
    std::timespec time{};
    clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

void Tiers(benchmark::State& state)
{
    constexpr int Height = 1080;
    RunningRace stage({.Width = 1920, .Height = Height, .OffScreen = true, .DrawnFrames = DrawnFrames});
    const Services::EdgeOutlineFeature ink(std::make_shared<Material>("Ink", "EdgeOutline"));
    RunningRace::Session().SelectedLevel = {static_cast<std::int32_t>(state.range(0)), 4, true};
    RunningRace::Session().Match.Seats = 8;
    std::array<double, 3> spent{};
    std::array<int, 3> pictures{};
    double undrawn = 0;
    int undrawnFrames = 0;
    for (auto _ : state)
    {
        const RaceController& driver = stage.Load();
        KeyboardPlayer player(stage);
        for (int frame = 0; driver.MenuAvailable(); ++frame)
        {
            const auto tier = static_cast<std::size_t>(frame / FramesOfTier % 3);
            const bool isSettled = frame % FramesOfTier >= 2 * DrawnFrames; // its textures have their sizes
            if (frame % FramesOfTier == 0)
                Services::Perf::QualityApplier::Apply(static_cast<QualityTier>(tier), 1, Height);
            player.Play(driver);
            const double start = ProcessMs();
            stage.Frames(1);
            glFinish();
            const double ms = ProcessMs() - start;
            const bool isDrawn = Clock::Frame().Number % DrawnFrames == 0;
            if (isDrawn && isSettled)
            {
                spent[tier] += ms;
                const char* const folder = std::getenv("TIER_PICTURES");
                if (folder && ++pictures[tier] % 40 == 20)
                    stage.App().Capture().SavePng(std::string(folder) + "/" + std::to_string(state.range(0)) + "-" +
                                                  std::to_string(frame / FramesOfTier / 3) + "-" +
                                                  std::string(NameOf(static_cast<QualityTier>(tier))) + ".png");
                else if (!folder)
                    ++pictures[tier];
            }
            else if (!isDrawn)
            {
                undrawn += ms;
                ++undrawnFrames;
            }
        }
    }
    const auto picture = [&](QualityTier tier)
    {
        const auto i = static_cast<std::size_t>(tier);
        return spent[i] / pictures[i] - undrawn / undrawnFrames;
    };
    state.counters["high_ms"] = picture(QualityTier::High);
    state.counters["balanced/high"] = picture(QualityTier::Balanced) / picture(QualityTier::High);
    state.counters["saver/high"] = picture(QualityTier::Saver) / picture(QualityTier::High);
}
}
BENCHMARK(Tiers)->Name("Tiers/World")->Arg(0)->Arg(2)->Arg(4)->Unit(benchmark::kSecond)->Iterations(1);
}

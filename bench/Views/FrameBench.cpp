#include <benchmark/benchmark.h>

#include "../../tests/Items/RaceOnScreen.h"
#include "Engine/Application.h"

// What the views of runners, boxes and items take of a frame, drawing excluded. A phone has a tenth of this machine and
// 16 ms; the race itself, stepped in the same frames, is measured beside them.
namespace Tornik::Runner
{
namespace
{
class RaceAlone final : public Component
{
public:
    void Created() override
    {
        while (!_race->Started())
            _race->Step();
    }
    void FixedStep() override { Core::StepWithItems(*_race); }

private:
    std::unique_ptr<Core::RaceSim> _race = Core::RestlessRace(Core::CatalogueCourse());
};

template <typename Race>
void Frames(benchmark::State& state)
{
    Application application({.Width = 16, .Height = 16, .OffScreen = true, .DrawnFrames = 1 << 30});
    Object& race = Scenes::Current().Add("Race");
    race.Add<Race>();
    application.RunFrame();
    for (auto _ : state)
        application.RunFrame();
    race.Destroy();
    application.RunFrame();
}
}
BENCHMARK(Frames<RaceAlone>)->Name("RaceAlone")->Unit(benchmark::kMicrosecond)->Iterations(5000);
BENCHMARK(Frames<RaceOnScreen>)->Name("RaceWithViews")->Unit(benchmark::kMicrosecond)->Iterations(5000);
}

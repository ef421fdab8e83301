#include <benchmark/benchmark.h>

#include "../../tests/TestSupport.h"
#include "Engine/Application.h"
#include "Engine/Device/Device.h"
#include "Engine/Scene/Scene.h"
#include "Services/Diag/FieldReports.h"
#include "Services/Perf/PerformanceDirector.h"
#include "Services/SceneFlow.h"
#include "Services/ServiceLocator.h"

// What a frame of a race pays for a game that knows its device and remembers what it does.
namespace Tornik::Services
{
namespace
{
void Watching(benchmark::State& state)
{
    const Tests::TemporaryFolder folder;
    Device::KeepFilesIn(folder.Path);
    Application application({.Width = 16, .Height = 16, .OffScreen = true, .DrawnFrames = 1 << 30});
    const auto flow = std::make_shared<SceneFlow>();
    ServiceLocator::Register(flow);
    auto& reports = Diag::FieldReports::Install();
    auto& director = Perf::PerformanceDirector::Install();
    Scenes::Define("Race", [](Scene&) {});
    flow->LoadAsync(GameScene::Race).Forget();
    for (int i = 0; i < 1000; ++i)
        application.RunFrame();
    if (director.Context() != Perf::FrameContext::Race)
        state.SkipWithError("there is no race");
    for (auto _ : state)
    {
        reports.Frame();
        director.Frame();
    }
    ServiceLocator::Clear();
}
}
BENCHMARK(Watching)->Name("WatchingAFrame")->Unit(benchmark::kMicrosecond);
}

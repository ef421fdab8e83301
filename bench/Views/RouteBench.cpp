#include <array>
#include <ctime>

#include <benchmark/benchmark.h>

#include "Engine/Application.h"
#include "Engine/Render/Camera.h"
#include "Engine/Render/Rendering.h"
#include "Engine/Scene/Scene.h"
#include "ShownLevel.h"
#include "Track/Course/TrackView.h"
#include "Track/Story/StoryCatalog.h"

// What a level's decks, bridges and quays take of a frame, beside the same frame without them. All threads count: a
// machine without a graphics card draws on them.
namespace Tornik::Track
{
namespace
{
constexpr std::array<ShownLevel, 4> Levels = {
    {{"bazaar", {4, 2}}, {"bridge", {4, 4}}, {"harbour", {4, 8}}, {"piers", {2, 7}}}};

void DrawRoutes(benchmark::State& state)
{
    const ShownLevel& level = Levels[static_cast<std::size_t>(state.range(0))];
    const bool isBare = state.range(1) != 0;
    state.SetLabel(std::string(level.Shows) + (isBare ? ", bare" : ""));
    Application application{{.Width = 640, .Height = 288, .OffScreen = true, .DrawnFrames = 1}};
    const auto* const of = StoryCatalog::OfTheGame().Get(level.Ref);
    const Core::TrackProfile course = of->Track()->BuildProfile();
    auto& eye = Scenes::Current().Add("Eye").Add<Camera>();
    eye.IsMain = true;
    auto& view = TrackView::AddTo(Scenes::Current());
    view.ApplyBiome(of->Biome());
    view.Build(course);
    for (int i = 0; i < view.Owner().ChildCount(); ++i)
        view.Owner().Child(i).SetActive(!isBare);
    application.RunFrame();
    float x = 0;
    for (auto _ : state)
    {
        x = x + 7 < course.Length() ? x + 7 : 0;
        eye.Owner().SetPosition({x, course.HeightAt(x) + 1.9f, -11});
        const std::clock_t start = std::clock();
        application.RunFrame();
        state.SetIterationTime(static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC);
        state.counters["triangles"] += Rendering::LastFrame().Triangles;
    }
    state.counters["triangles"].flags = benchmark::Counter::kAvgIterations;
    for (int i = 0; i < Scenes::Current().RootCount(); ++i)
        Scenes::Current().Root(i).Destroy();
    application.RunFrame();
}
}
BENCHMARK(DrawRoutes)
    ->ArgsProduct({{0, 1, 2, 3}, {0, 1}})
    ->Unit(benchmark::kMillisecond)
    ->Iterations(200)
    ->UseManualTime();
}

#include <benchmark/benchmark.h>

#include "Core/Track/TrackQuery.h"
#include "Engine/Application.h"
#include "Engine/Scene/Scene.h"
#include "Track/Course/TrackView.h"
#include "Track/Props/TrackPropsView.h"
#include "Track/Story/StoryCatalog.h"

// The last level of a world is the longest and has nearly everything on it: what it takes to build, and what its views
// take of a frame beside the race's own question for the ground.
namespace Tornik::Track
{
namespace
{
struct Stage
{
    explicit Stage(int world)
    {
        const StoryCatalog& story = StoryCatalog::OfTheGame();
        Course = std::make_shared<const Core::TrackProfile>(story.Get({world, 10})->Track()->BuildProfile());
        Query.emplace(Course);
        View.ApplyBiome(story.Worlds()[static_cast<std::size_t>(world)]->Biome());
        View.Build(*Course);
    }
    ~Stage()
    {
        for (int i = 0; i < Scenes::Current().RootCount(); ++i)
            Scenes::Current().Root(i).Destroy();
        TheApplication.RunFrame();
    }

    Application TheApplication{{.Width = 16, .Height = 16, .OffScreen = true, .DrawnFrames = 1 << 30}};
    TrackView& View = TrackView::AddTo(Scenes::Current());
    std::shared_ptr<const Core::TrackProfile> Course;
    std::optional<Core::TrackQuery> Query;
};

void BuildCourse(benchmark::State& state)
{
    Stage stage(static_cast<int>(state.range(0)));
    for (auto _ : state)
    {
        stage.View.Build(*stage.Course);
        stage.TheApplication.RunFrame(); // what the build replaced goes
    }
}

void PoseCourse(benchmark::State& state)
{
    Stage stage(static_cast<int>(state.range(0)));
    std::int32_t tick = 0;
    for (auto _ : state)
    {
        stage.View.SetRaceTick(++tick);
        stage.View.SetRouteState(*stage.Query, nullptr, tick);
        stage.View.Frame();
        stage.View.Props->Frame();
    }
}
}
BENCHMARK(BuildCourse)->DenseRange(0, 4)->Unit(benchmark::kMillisecond);
BENCHMARK(PoseCourse)->DenseRange(0, 4)->Unit(benchmark::kMicrosecond);
}

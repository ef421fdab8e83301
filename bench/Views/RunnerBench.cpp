#include <algorithm>

#include <benchmark/benchmark.h>

#include "../ThreadTime.h"
#include "Core/Race/RunnerSim.h"
#include "Core/Track/TrackProfile.h"
#include "Engine/Application.h"
#include "Engine/Render/Camera.h"
#include "Engine/Scene/Scene.h"
#include "Runner/RunnerTemplate.h"
#include "Runner/RunnerView.h"
#include "Services/ElementThemes.h"

// What eight running figures take of the main thread: posed alone, and with what tells the graphics card of them. There
// the picture is tiny, but a machine without such a card also works out every corner of their shapes on this thread.
// The frame without them and that of slimes are measured beside it.
namespace Tornik::Runner
{
namespace
{
enum class As
{
    Nobody,
    Slimes,
    Figures
};

void Frames(benchmark::State& state, As as)
{
    Application application({.Width = 64, .Height = 36, .OffScreen = true, .DrawnFrames = 2});
    Object& stage = Scenes::Current().Add("Stage");
    auto& eye = stage.AddChild("Eye").Add<Camera>();
    eye.IsMain = true;
    eye.Owner().SetPosition({20, 2, -14});
    const std::vector<Core::SegmentSpec> course = {Core::SegmentSpec::Flat(200)};
    const auto track = std::make_shared<const Core::TrackProfile>(Core::TrackProfile::Build(course));
    std::vector<RunnerView*> views;
    for (int i = 0; i < 8 && as != As::Nobody; ++i)
    {
        auto sim = std::make_shared<Core::RunnerSim>(Core::MovementParams{}, track);
        sim->State().X = 14 + 1.6f * static_cast<float>(i);
        sim->State().Speed = 11;
        Object& runner = RunnerTemplate()->Place(stage);
        runner.SetLocalPosition({0, 0, 0.5f * static_cast<float>(i)});
        auto& view = *runner.Get<RunnerView>();
        if (as == As::Slimes)
            view.Body.RigOf = nullptr;
        view.Bind(std::move(sim));
        const auto element = static_cast<Core::Element>(i);
        view.SetElement(element, Services::ElementThemes::Shared().Get(element));
        if (view.Rig())
            view.Rig()->Owner().Get<Animator>()->SleepsUnseen = false;
        views.push_back(&view);
    }
    for (int i = 0; i < 10; ++i)
        application.RunFrame();
    // Every other frame is drawn.
    double undrawn = 0;
    for (auto _ : state)
    {
        double frames[2];
        for (double& ms : frames)
        {
            const double start = ThreadMs();
            for (RunnerView* view : views)
                view->OnSimStepped(1);
            application.RunFrame();
            ms = ThreadMs() - start;
        }
        undrawn += std::min(frames[0], frames[1]);
        state.SetIterationTime(std::max(frames[0], frames[1]) / 1e3);
    }
    state.counters["undrawn_ms"] = undrawn / static_cast<double>(state.iterations());
    stage.Destroy();
    application.RunFrame();
}
}
BENCHMARK_CAPTURE(Frames, Nobody, As::Nobody)->Unit(benchmark::kMillisecond)->Iterations(600)->UseManualTime();
BENCHMARK_CAPTURE(Frames, EightSlimes, As::Slimes)->Unit(benchmark::kMillisecond)->Iterations(600)->UseManualTime();
BENCHMARK_CAPTURE(Frames, EightFigures, As::Figures)->Unit(benchmark::kMillisecond)->Iterations(600)->UseManualTime();
}

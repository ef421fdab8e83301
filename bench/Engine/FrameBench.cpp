#include <benchmark/benchmark.h>

#include "Engine/Application.h"
#include "Engine/Clock.h"
#include "Engine/Render/Camera.h"
#include "Engine/Render/Light.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Render/Rendering.h"
#include "Engine/Render/Shapes.h"
#include "Engine/Render/StaticBatch.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Scene/Template.h"

// Whole frames of the engine, drawn off-screen: an empty one, and one with a race's load. CPU time is the main
// thread's; what the software renderer does on threads of its own shows in the time alone.
using namespace Tornik;

namespace
{
// Every frame each of them stands somewhere else.
class Bobbing final : public Component
{
public:
    explicit Bobbing(Vec3 home) : _home(home) {}
    void Frame() override
    {
        const auto time = static_cast<float>(Clock::Frame().Game);
        Owner().SetLocal(_home + Vec3{0, 0.3f * std::sin(time * 3 + _home.X), 0},
                         Quaternion::Euler(0, time * 90 + _home.X * 20, 0));
    }

private:
    Vec3 _home;
};

void BuildStage(Scene& scene)
{
    Object& sun = scene.Add("Sun");
    sun.SetLocalRotation(Quaternion::Euler(44, -38, 0));
    sun.Add<Light>();
    Object& eye = scene.Add("Camera");
    eye.SetLocal({0, 8, -24}, Quaternion::Euler(14, 0, 0));
    eye.Add<Camera>().IsMain = true;
}

// Twenty shapes in ten colours, as a course with its scenery has many of a few kinds. All of them move.
void AddMoving(Scene& scene, int count)
{
    const auto material = std::make_shared<Material>("Bench", "Toon");
    std::vector<MeshPtr> meshes;
    for (int i = 0; i < 20; ++i)
        meshes.push_back(
            std::make_shared<Mesh>("Shape", Shapes::Cylinder(0.35f, 0.1f * static_cast<float>(i % 4), 0.8f, 6 + i)));
    for (int i = 0; i < count; ++i)
    {
        Object& object = scene.Add("Thing");
        auto& renderer = object.Add<MeshRenderer>(meshes[static_cast<std::size_t>(i % 20)], material);
        renderer.Properties.Set("_BaseColor", Color{static_cast<float>(i % 10) / 10, 0.7f, 0.4f, 1});
        object.Add<Bobbing>(Vec3{static_cast<float>(i % 50) - 25, 0.5f, static_cast<float>(i / 50)});
    }
}

// As the pieces of a course are: each a mesh of its own, and all stand still.
Object& AddStanding(Scene& scene, int count, bool isMerged)
{
    const auto material = std::make_shared<Material>("Bench", "Toon");
    Object& course = scene.Add("Course");
    for (int i = 0; i < count; ++i)
    {
        Object& piece = course.AddChild("Piece");
        piece.SetLocalPosition({static_cast<float>(i % 50) - 25, 0, static_cast<float>(i / 50)});
        piece.Add<MeshRenderer>(std::make_shared<Mesh>("Piece", Shapes::Box({0.6f, 0.6f, 0.6f})), material);
    }
    if (isMerged)
        course.Add<StaticBatch>();
    return course;
}

void RunFrames(benchmark::State& state, const std::function<void(Scene&)>& build)
{
    Application application({.Width = 640, .Height = 360, .OffScreen = true});
    Scenes::Define("Bench",
                   [&](Scene& scene)
                   {
                       BuildStage(scene);
                       build(scene);
                   });
    Scenes::Load("Bench");
    for (int i = 0; i < 3; ++i)
        application.RunFrame();
    for (auto _ : state)
        application.RunFrame();
    state.counters["draws"] = Rendering::LastFrame().Draws;
    state.counters["seen"] = Rendering::LastFrame().Renderers;
}

void EmptyWorld(benchmark::State& state)
{
    RunFrames(state, [](Scene&) {});
}
void ThousandMoving(benchmark::State& state)
{
    RunFrames(state, [](Scene& scene) { AddMoving(scene, 1000); });
}
// Each a skin of seven bones that an animator poses.
void HundredRunners(benchmark::State& state)
{
    RunFrames(state,
              [](Scene& scene)
              {
                  const TemplatePtr runner = Template::Find("show/Wave");
                  for (int i = 0; i < 100; ++i)
                      runner->Place(scene).SetLocalPosition(
                          {static_cast<float>(i % 20) * 1.5f - 15, 0, static_cast<float>(i / 20) * 2});
              });
}
void ThousandStanding(benchmark::State& state)
{
    RunFrames(state, [](Scene& scene) { AddStanding(scene, 1000, false); });
}
// As most of a course is at any time.
void ThousandsOutOfSight(benchmark::State& state)
{
    RunFrames(state, [](Scene& scene) { AddStanding(scene, 6000, false).SetLocalPosition({4000, 0, 0}); });
}
void ThousandMerged(benchmark::State& state)
{
    RunFrames(state, [](Scene& scene) { AddStanding(scene, 1000, true); });
}
BENCHMARK(EmptyWorld)->Unit(benchmark::kMillisecond);
BENCHMARK(ThousandMoving)->Unit(benchmark::kMillisecond);
BENCHMARK(HundredRunners)->Unit(benchmark::kMillisecond);
BENCHMARK(ThousandStanding)->Unit(benchmark::kMillisecond);
BENCHMARK(ThousandsOutOfSight)->Unit(benchmark::kMillisecond);
BENCHMARK(ThousandMerged)->Unit(benchmark::kMillisecond);
}

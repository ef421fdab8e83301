#include <benchmark/benchmark.h>

#include "Base/Stopwatch.h"
#include "Engine/Application.h"
#include "Engine/Render/Camera.h"
#include "Engine/Scene/Scene.h"
#include "Track/Course/TrackView.h"
#include "Track/Look/BiomeEnvironment.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Story/StoryCatalog.h"

// What the air of a course, its snow, ash and dust, takes of a frame that is drawn: frames with it and without it take
// turns, so that both have the same machine.
namespace Tornik::Track
{
namespace
{
double Milliseconds(Application& application, Object& camera, int frames)
{
    const Stopwatch watch;
    for (int i = 0; i < frames; ++i)
    {
        camera.SetPosition(camera.Position() + Vec3{0.3f, 0, 0});
        application.RunFrame();
    }
    (void)application.Capture(); // waits until all of it is drawn
    return watch.Ms();
}

void DrawAir(benchmark::State& state, const char* look)
{
    constexpr int Frames = 12;
    Application application({.Width = 640, .Height = 360, .OffScreen = true});
    const auto biome = BiomeProfile::Find(look);
    TrackView& course = TrackView::AddTo(Scenes::Current());
    course.ApplyBiome(biome);
    course.Build(
        *std::make_shared<const Core::TrackProfile>(StoryCatalog::OfTheGame().Get({1, 2})->Track()->BuildProfile()));
    Object& camera = Scenes::Current().Add("Camera");
    camera.SetPosition({5, 4, -11});
    camera.Add<Camera>().IsMain = true;
    Object& air = *BiomeEnvironment::SpawnWeather(biome.get(), &camera);
    double with = 0;
    double without = 0;
    for (auto _ : state)
    {
        air.SetActive(true);
        with += Milliseconds(application, camera, Frames);
        air.SetActive(false);
        without += Milliseconds(application, camera, Frames);
    }
    const auto frames = static_cast<double>(Frames * state.iterations());
    state.counters["with_ms"] = with / frames;
    state.counters["without_ms"] = without / frames;
    state.counters["ratio"] = with / without;
}
}
BENCHMARK_CAPTURE(DrawAir, Snow, "Biome_Kuzey")->Iterations(12);
BENCHMARK_CAPTURE(DrawAir, Blizzard, "Biome_Kuzey_tipi")->Iterations(12);
BENCHMARK_CAPTURE(DrawAir, Ash, "Biome_Izlanda_puskurme")->Iterations(12);
}

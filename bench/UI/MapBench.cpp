#include <algorithm>

#include <benchmark/benchmark.h>

#include "../../tests/TestSupport.h"
#include "../ThreadTime.h"
#include "Core/Meta/Story/StoryGates.h"
#include "Engine/Application.h"
#include "Engine/Device/Device.h"
#include "Engine/Ui/Panel.h"
#include "Kit/Texts/TrackInfo.h"
#include "Services/SaveService.h"
#include "TheStage.h"
#include "Track/Story/StoryCatalog.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Story/StoryMapScreen.h"

// What the story map costs the main thread, drawing included: a frame in which nothing moves, frames in which a finger
// drags the land from end to end, and the choice of a level. "worst" is the longest frame in ms of the thread's own
// time, which other programs don't lengthen.
namespace Tornik::UI
{
namespace
{
class MapScreen
{
public:
    MapScreen()
    {
        Device::KeepFilesIn(_folder.Path);
        Services::SaveService::WipeLocal();
        auto& state = Services::SaveService::State();
        for (std::int32_t level = 1; level < 5; ++level)
            state.SetStars(0, level, 2);
        Core::Meta::StoryGates::MarkIntroSeen(state, 0);
        _application.AddPart(_panel);
        _context.Root = _panel.Open("ui/menu.xml");
        _context.Toaster = std::make_unique<ToastView>(*_context.Root);
        _context.Nav.Add<StoryMapScreen>(_context).OpenStory();
        for (int i = 0; i < 60; ++i)
            Frame();
        Worst = 0;
    }
    ~MapScreen() { _application.RemovePart(_panel); }

    void Frame()
    {
        const double before = ThreadMs();
        _application.RunFrame();
        Worst = std::max(Worst, ThreadMs() - before);
    }
    void Finish() { benchmark::DoNotOptimize(_application.Capture().Width); } // what the graphics card still does
    void Press(Vec2 at) { _panel.PointerDown(0, at); }
    void Move(Vec2 at) { _panel.PointerMove(0, at); }
    void Release(Vec2 at) { _panel.PointerUp(0, at); }
    double Worst = 0;

private:
    const Tests::TemporaryFolder _folder;
    Application _application{{.Width = 960, .Height = 540, .OffScreen = true}};
    Ui::Panel _panel;
    MenuContext _context;
};

void Still(benchmark::State& state)
{
    FreeStage();
    MapScreen map;
    for (auto _ : state)
    {
        map.Frame();
        state.PauseTiming();
        map.Finish();
        state.ResumeTiming();
    }
    state.counters["worst"] = map.Worst;
}

// Three pulls bring the land to its end, three more back.
void Dragged(benchmark::State& state)
{
    constexpr float From = 1100, Way = 800, Y = 950;
    constexpr int Moves = 20, Pulls = 3;
    FreeStage();
    MapScreen map;
    int count = 0;
    for (auto _ : state)
    {
        const int move = count % Moves;
        const bool isBack = count / Moves % (2 * Pulls) >= Pulls;
        const float part = static_cast<float>(isBack ? Moves - move : move) / Moves;
        const Vec2 at{From - Way * part, Y};
        move == 0 ? map.Press(at) : map.Move(at);
        map.Frame();
        if (++count % Moves == 0)
            map.Release(at);
        state.PauseTiming();
        map.Finish();
        state.ResumeTiming();
    }
    state.counters["worst"] = map.Worst;
}

// What the card of a level asks for when it is shown for the first time.
void Length(benchmark::State& state)
{
    double worst = 0;
    for (auto _ : state)
        for (std::int32_t i = 0; i < 50; ++i)
        {
            const double before = ThreadMs();
            benchmark::DoNotOptimize(
                TrackInfo::Meters(Track::StoryCatalog::OfTheGame().Get({i / 10, i % 10 + 1, false})));
            worst = std::max(worst, ThreadMs() - before);
        }
    state.counters["worst"] = worst;
}
}
BENCHMARK(Length)->Name("Map/LengthOfAllLevels")->Unit(benchmark::kMillisecond);
BENCHMARK(Still)->Name("Map/Still")->Unit(benchmark::kMicrosecond);
BENCHMARK(Dragged)->Name("Map/Dragged")->Unit(benchmark::kMicrosecond);
}

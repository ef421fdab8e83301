#include <optional>

#include <benchmark/benchmark.h>

#include "Base/Format.h"
#include "Engine/Application.h"
#include "Engine/Ui/Document.h"
#include "Engine/Ui/Panel.h"

// A full screen: 1500 elements, 300 of them labels with a text. What counts is how little a change costs against
// showing it all, and that a frame in which nothing happens costs next to nothing.
namespace Tornik::Ui
{
namespace
{
constexpr int Rows = 100;
constexpr int Cells = 3; // a cell is four boxes and a label; 15 elements a row with the row's own

constexpr std::string_view Sheet = R"(
    :root { --ink: #2B1E33; --paper: #FFF6E3; padding: 20px; }
    .row { flex-direction: row; flex-grow: 1; margin: 0 0 2px 0; }
    .cell { flex-direction: row; align-items: center; flex-grow: 1; flex-basis: 0; margin: 0 4px; padding: 0 8px;
            border: 1px var(--ink); border-radius: 5px; background-color: var(--paper); }
    .cell--on { background-color: #17B3A6; }
    .cell--on .icon { background-color: white; }
    .icon { width: 8px; height: 8px; border-radius: 4px; background-color: #FFC83D; }
    .text { flex-grow: 1; font-size: 9px; color: var(--ink); }
    .bar { width: 60px; height: 4px; background-color: #F3E2BF; }
)";

class Screen
{
public:
    Screen() { _application.AddPart(_panel); }
    ~Screen() { _application.RemovePart(_panel); }

    void Show()
    {
        static const auto sheet = StyleSheet::Parse(Sheet, "bench");
        auto root = std::make_shared<DocumentRoot>(StyleSheets{sheet});
        for (int row = 0; row < Rows; ++row)
        {
            auto* line = root->Add<Element>("row");
            for (int cell = 0; cell < Cells; ++cell)
            {
                auto* box = line->Add<Element>("cell");
                box->Add<Element>("icon");
                box->Add<Label>(Format("Koşucu {0} · {1}", row, cell), "text");
                box->Add<Element>("bar");
            }
            line->Add<Element>();
            line->Add<Element>();
        }
        Document = _panel.Open(std::move(root));
    }
    void ShowTable()
    {
        static const auto sheet = StyleSheet::Parse(Sheet, "bench");
        auto root = std::make_shared<DocumentRoot>(StyleSheets{sheet});
        for (int row = 0; row < 250; ++row)
        {
            auto* line = root->Add<Element>("row");
            for (int cell = 0; cell < 3; ++cell)
            {
                Labels.push_back(line->Add<Label>("1", "text"));
                line->Add<Element>("icon");
            }
            line->Add<Element>("bar");
        }
        Document = _panel.Open(std::move(root));
    }
    void Frame() { _application.RunFrame(); }
    [[nodiscard]] int Steps() const { return _panel.LastWork().Steps; }
    void Finish() { benchmark::DoNotOptimize(_application.Capture().Width); }
    // A frame without its drawing.
    void Work()
    {
        _time.Real += 1.0 / 60;
        _time.RealDelta = 1.0f / 60;
        _panel.UiEvents(_time);
        _panel.Schedules(_time);
    }
    [[nodiscard]] int Count() { return static_cast<int>(Document->All<Element>().size()); }

    DocumentRoot* Document = nullptr;
    std::vector<Label*> Labels; // of the table

private:
    // Another benchmark of this program may have one that stays.
    std::optional<Application> _own;
    Application& _application =
        Application::IsRunning() ? Application::Current()
                                 : _own.emplace(Application::Options{.Width = 1920, .Height = 1080, .OffScreen = true});
    Panel _panel;
    FrameTime _time;
};

void FirstShow(benchmark::State& state)
{
    Screen screen;
    screen.Frame();
    for (auto _ : state)
    {
        screen.Show();
        screen.Frame();
        state.PauseTiming();
        screen.Finish();
        state.counters["elements"] = screen.Count();
        screen.Document->Remove();
        screen.Frame();
        state.ResumeTiming();
    }
}
BENCHMARK(FirstShow)->Name("Ui/FirstShow")->Unit(benchmark::kMicrosecond);

template <typename Change>
void Changing(benchmark::State& state, const Change& change)
{
    Screen screen;
    screen.Show();
    screen.Frame();
    int count = 0;
    for (auto _ : state)
    {
        change(*screen.Document, ++count);
        if (state.range(0) == 0)
        {
            screen.Work();
            continue;
        }
        screen.Frame();
        state.PauseTiming(); // what the graphics card does is not the frame's own time
        screen.Finish();
        state.ResumeTiming();
    }
    state.SetLabel(state.range(0) ? "with drawing" : "without drawing");
}

void OneClass(benchmark::State& state)
{
    Changing(state, [](Element& screen, int) { screen.Child(50)->Child(1)->ToggleClass("cell--on"); });
}
BENCHMARK(OneClass)->Name("Ui/OneClass")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

void OneText(benchmark::State& state)
{
    Changing(state, [](Element& screen, int count)
             { screen.Child(50)->Child(1)->Find<Label>()->SetText(Format("{0}", count)); });
}
BENCHMARK(OneText)->Name("Ui/OneText")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

// Tables of 2,000 elements, 750 of them labels that all get another text at once: names, of which no two are the same,
// or numbers. An idle frame of the same screen is what to compare with.
template <typename Write>
void Table(benchmark::State& state, const Write& write)
{
    Screen screen;
    screen.ShowTable();
    screen.Frame();
    screen.Finish();
    int count = 0;
    for (auto _ : state)
    {
        for (Label* label : screen.Labels)
            write(*label, ++count);
        screen.Frame();
        state.PauseTiming();
        screen.Finish();
        state.counters["steps"] = screen.Steps();
        state.ResumeTiming();
    }
}
void TableIdle(benchmark::State& state)
{
    Table(state, [](Label&, int) {});
}
void TableNames(benchmark::State& state)
{
    Table(state, [](Label& label, int count) { label.SetText(Format("Koşucu {0}", count * 7919 % 1000003)); });
}
void TableNumbers(benchmark::State& state)
{
    Table(state,
          [](Label& label, int count)
          {
              if (count % 3 == 0)
                  label.SetText(Format("{0}", count * 7919 % 1000003));
          });
}
BENCHMARK(TableIdle)->Name("Ui/Table/Idle")->Unit(benchmark::kMicrosecond);
BENCHMARK(TableNames)->Name("Ui/Table/750Names")->Unit(benchmark::kMicrosecond);
BENCHMARK(TableNumbers)->Name("Ui/Table/250Numbers")->Unit(benchmark::kMicrosecond);

// Files as large as those of all screens together.
void ReadDocument(benchmark::State& state)
{
    std::string text = "<document>\n";
    for (int i = 0; i < 8000; ++i)
        text += "<element class='row'/>\n";
    text += "</document>";
    for (auto _ : state)
        benchmark::DoNotOptimize(Document::Parse(text, "bench.xml")->Create()->Count());
}
void ReadSheet(benchmark::State& state)
{
    std::string text;
    for (int i = 0; i < 4000; ++i)
        text += ".rule-" + std::to_string(i) + " { color: var(--ink); width: 3px; }\n";
    for (auto _ : state)
        benchmark::DoNotOptimize(StyleSheet::Parse(text, "bench.css").get());
}
BENCHMARK(ReadDocument)->Name("Ui/ReadDocument")->Unit(benchmark::kMicrosecond);
BENCHMARK(ReadSheet)->Name("Ui/ReadSheet")->Unit(benchmark::kMicrosecond);

void IdleFrame(benchmark::State& state)
{
    Changing(state, [](Element&, int) {});
}
BENCHMARK(IdleFrame)->Name("Ui/IdleFrame")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);
}
}

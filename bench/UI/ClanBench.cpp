#include <algorithm>

#include <benchmark/benchmark.h>

#include "../../tests/TestSupport.h"
#include "../ThreadTime.h"
#include "Engine/Application.h"
#include "Engine/Device/Device.h"
#include "Engine/Input/InputDevices.h"
#include "Engine/Ui/Panel.h"
#include "Services/ServiceLocator.h"
#include "TheStage.h"
#include "Trials/Commands.h"
#include "Trials/Previews/ClanPreviewService.h"
#include "UI/Clan/ClanFeed.h"
#include "UI/Clan/ClanFlagSheet.h"
#include "UI/Clan/ClanSheet.h"

// What the clan's sheet costs the main thread: until it shows, and while its longest lists are scrolled.
namespace Tornik::UI
{
namespace
{
using Tab = ClanSheet::Tab;

struct Clans
{
    Clans()
    {
        Device::KeepFilesIn(Folder.Path);
        TheApplication.AddPart(Screen);
        Context.Root = Screen.Open("ui/menu.xml");
        Context.Nav.Add<ClanFlagSheet>(Context);
        Sheet = &Context.Nav.Add<ClanSheet>(Context);
        Commands::Open(Context, "clan");
        auto& cards =
            dynamic_cast<ClanPreviewService&>(Services::ServiceLocator::Get<Services::Backend::IClanService>())
                .Talk->Cards;
        while (cards.size() < 50)
            cards.push_back(cards[cards.size() - 5]);
        for (std::size_t i = 0; i < cards.size(); ++i)
            cards[i].Id = static_cast<std::int32_t>(i) + 1;
        Close();
    }
    [[nodiscard]] static Core::Clan::ClanFeedView& Talk()
    {
        using Services::Backend::IClanService;
        return *dynamic_cast<ClanPreviewService&>(Services::ServiceLocator::Get<IClanService>()).Talk;
    }
    void Close()
    {
        Sheet->Hide();
        for (int i = 0; i < 30; ++i)
            TheApplication.RunFrame();
    }
    const Tests::TemporaryFolder Folder;
    Application TheApplication{{.Width = 1920, .Height = 1080, .OffScreen = true, .DrawnFrames = 1 << 30}};
    InputDevices Devices{TheApplication};
    Ui::Panel Screen;
    MenuContext Context;
    ClanSheet* Sheet = nullptr;
};

void Open(benchmark::State& state, Tab tab)
{
    Clans& clans = TheStage<Clans>();
    for (auto _ : state)
    {
        clans.Sheet->Open(tab);
        clans.TheApplication.RunFrame();
        state.PauseTiming();
        clans.Close();
        state.ResumeTiming();
    }
}

// All fifty lines are other ones.
void Hear(benchmark::State& state)
{
    Clans& clans = TheStage<Clans>();
    clans.Sheet->Open(Tab::Mine);
    for (auto _ : state)
    {
        for (auto& card : clans.Talk().Cards)
            card.AtMs -= 1000;
        clans.Sheet->Feed().Load();
        clans.TheApplication.RunFrame();
    }
    clans.Close();
}

void Scroll(benchmark::State& state, Tab tab, std::string_view name)
{
    Clans& clans = TheStage<Clans>();
    clans.Sheet->Open(tab);
    for (int i = 0; i < 30; ++i)
        clans.TheApplication.RunFrame();
    auto& list = *clans.Context.Root->Find<Ui::ScrollView>(name);
    list.SetOffset({});
    clans.TheApplication.RunFrame();
    if (!(list.Content()->LayoutRect().Height > 2 * list.Viewport()->LayoutRect().Height))
        state.SkipWithError("there is nothing to scroll");
    double worst = 0;
    for (auto _ : state)
    {
        const double begun = ThreadMs();
        const float before = list.Offset().Y;
        list.SetOffset({0, before + 45});
        clans.TheApplication.RunFrame();
        if (list.Offset().Y == before)
            list.SetOffset({});
        worst = std::max(worst, ThreadMs() - begun);
    }
    state.counters["worst_ms"] = worst;
    clans.Close();
}
}
BENCHMARK_CAPTURE(Open, Own, Tab::Mine)->Name("Clan/Open/Talk50")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Open, Rank, Tab::Rank)->Name("Clan/Open/Ranking100")->Unit(benchmark::kMillisecond);
BENCHMARK(Hear)->Name("Clan/Hear/Talk50")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Scroll, Own, Tab::Mine, "cl-feed-list")->Name("Clan/Scroll/Talk50")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Scroll, Rank, Tab::Rank, "cl-rank-list")
    ->Name("Clan/Scroll/Ranking100")
    ->Unit(benchmark::kMillisecond);
}

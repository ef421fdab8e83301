#include "UI/Modes/TournamentSheet.h"

#include <algorithm>
#include <array>

#include "Kit/Kit.h"
#include "Kit/Texts/TrackText.h"
#include "Kit/WorldArt.h"
#include "Services/L.h"
#include "Services/Net/NetService.h"
#include "UI/Lobby/RoomSetupSheet.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
TournamentSheet::TournamentSheet(MenuContext& context) : MenuSheet(context, "tournament-sheet")
{
    BindBack("tournament-close");
    OnClick("tournament-change",
            [this]
            {
                Hide();
                if (auto* const setup = Context.Nav.Get<RoomSetupSheet>())
                    setup->OpenEdit();
            });
}

void TournamentSheet::Open()
{
    const auto plan = Context.Net ? Context.Net->ActivePlan() : std::nullopt;
    if (!SheetElement() || !plan)
        return;
    constexpr std::array<std::string_view, 3> Picks = {"rastgele seçildi", "tek dünya", "elle seçildi"};
    const bool isRunning = Context.Net->SeriesActive();
    const bool mayChange = Context.Net->IsHost() && !isRunning;
    Fill(*plan, Context.Net->SeriesRaceIndex());
    SetText("tournament-sub", L::F("{0} parkur", plan->Races()) + " · " +
                                  L::T(Picks[static_cast<std::size_t>(plan->Pick)]) + " · " +
                                  L::T("herkes bu sırayla koşar"));
    SetHidden("tournament-change", !mayChange);
    SetText("tournament-note", L::T(mayChange   ? "Değiştirince herkes yeni listeyi görür ve yeniden HAZIR der."
                                    : isRunning ? "Turnuva sürüyor; biten parkurlar işaretli."
                                                : "Parkurları ev sahibi seçer."));
    Show();
}

void TournamentSheet::Fill(const Core::Modes::TournamentPlan& plan, std::int32_t played) const
{
    auto* const list = Find("tournament-list");
    if (!list)
        return;
    list->Clear();
    list->SetClass("tl__list--short", plan.Races() <= 5); // in one row
    for (std::int32_t race = 0; race < plan.Races(); ++race)
    {
        const Core::LevelRef level{plan.WorldAt(race), plan.LevelAt(race), true};
        auto* const card = Kit::Box(*list, "tl__card");
        card->SetClass("tl__card--next", race == played);
        card->SetClass("tl__card--done", race < played);
        auto* const thumb = Kit::Box(*card, "lobby__thumb tl__thumb");
        WorldArt::ShowLevel(thumb, level);
        Kit::Text(*thumb, std::to_string(race + 1), "tl__num", true);
        if (race == played)
            Kit::Text(*thumb, L::T("SIRADAKİ"), "tl__tag", true);
        if (race < played)
            Kit::Box(*thumb, "tl__done");
        Kit::Text(*card, TrackText::Title(level), "tl__title", true);
        Kit::Text(*card, TrackText::Chapter(level), "tl__meta");
    }
}
}

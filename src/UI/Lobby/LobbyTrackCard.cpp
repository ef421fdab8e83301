#include "UI/Lobby/LobbyTrackCard.h"

#include <algorithm>

#include "Kit/Kit.h"
#include "Kit/Texts/TrackText.h"
#include "Kit/UiSound.h"
#include "Kit/WorldArt.h"
#include "Services/L.h"
#include "Services/Net/NetService.h"
#include "UI/Lobby/RoomSetupSheet.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Modes/TournamentSheet.h"

namespace Tornik::UI
{
using Core::LevelRef;
using Core::Modes::LobbyMode;
using Core::Modes::TournamentPlan;

namespace
{
bool IsSeries(const std::optional<TournamentPlan>& plan)
{
    return plan && plan->Races() > 1;
}
}

LobbyTrackCard::LobbyTrackCard(MenuContext& context, Ui::Element& lobby) : _context(context), _lobby(lobby)
{
    auto* const change = lobby.Find<Ui::Button>("lobby-track-change");
    if (change)
        Kit::OnClick(*change, [this] { Change(); });
    if (auto* const card = lobby.Find("lobby-track"))
        card->On(Ui::EventKind::Click,
                 [this, change](Ui::UiEvent& event)
                 {
                     auto* const list = _context.Nav.Get<TournamentSheet>();
                     if (!list || !IsSeries(_context.Net->ActivePlan()) || (change && change->Contains(event.Target)))
                         return;
                     UiSound::Click();
                     list->Open();
                 });
}

void LobbyTrackCard::Change() const
{
    const auto& net = *_context.Net;
    if (_context.PickTrack)
        _context.PickTrack({net.TrackWorld(), net.TrackLevel(), true});
    else if (auto* const setup = _context.Nav.Get<RoomSetupSheet>())
        setup->OpenEdit();
}

LevelRef LobbyTrackCard::Next() const
{
    const auto& net = *_context.Net;
    const auto plan = net.ActivePlan();
    if (!IsSeries(plan))
        return {net.TrackWorld(), std::max(net.TrackLevel(), 1), true};
    const std::int32_t race = std::min(net.SeriesRaceIndex(), plan->Races() - 1);
    return {plan->WorldAt(race), plan->LevelAt(race), true};
}

void LobbyTrackCard::Refresh()
{
    const auto& net = *_context.Net;
    const auto plan = net.ActivePlan();
    const bool isSeries = IsSeries(plan);
    const std::int32_t played = net.SeriesRaceIndex();
    const LevelRef level = Next();
    Kit::SetText(_lobby, "lobby-track-title", TrackText::Title(level));
    Kit::SetText(_lobby, "lobby-track-meta",
                 isSeries ? L::F("{0}. yarış", std::min(played + 1, plan->Races())) + " · " + TrackText::Place(level)
                          : TrackText::Short(level));
    WorldArt::ShowLevel(_lobby.Find("lobby-track-thumb"), level);

    Kit::SetText(_lobby, "lobby-track-ribbon",
                 !isSeries ? L::T(net.Mode() == LobbyMode::Cup ? "HAFTANIN PİSTİ" : "PARKUR")
                 : played > 0 && played < plan->Races() ? L::F("TURNUVA · {0}/{1}", played + 1, plan->Races())
                                                        : L::F("TURNUVA · {0} PARKUR", plan->Races()));
    Kit::SetHidden(_lobby, "lobby-track-change", isSeries || !net.IsHost() || net.Mode() == LobbyMode::Cup);
    Kit::SetHidden(_lobby, "lobby-track-more", !isSeries);
    if (auto* const card = _lobby.Find("lobby-track"))
    {
        card->SetClass(Kit::FocusTarget, isSeries);
        card->SetPickable(isSeries);
    }
    RefreshRail(isSeries ? plan : std::nullopt, played);
}

void LobbyTrackCard::RefreshRail(const std::optional<TournamentPlan>& plan, std::int32_t played)
{
    auto* const rail = _lobby.Find("lobby-rail");
    if (!rail)
        return;
    rail->SetClass("hidden", !plan);
    if (plan && _plan && plan->SameTracks(*_plan) && played == _played)
        return;
    _plan = plan;
    _played = played;
    rail->Clear();
    for (std::int32_t race = 0; plan && race < plan->Races(); ++race)
    {
        auto* const item = Kit::Box(*rail, "lobby__rail-item");
        item->SetClass("lobby__rail-item--done", race < played);
        item->SetClass("lobby__rail-item--next", race == played);
        WorldArt::ShowLevel(Kit::Box(*item, "lobby__thumb lobby__rail-thumb"),
                            {plan->WorldAt(race), plan->LevelAt(race), true});
    }
}
}

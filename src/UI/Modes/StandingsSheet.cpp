#include "UI/Modes/StandingsSheet.h"

#include <algorithm>

#include "Base/Text.h"
#include "Core/Net/LobbyRules.h"
#include "Core/Social/PlayerCard.h"
#include "Kit/Kit.h"
#include "Kit/Portrait.h"
#include "Kit/Texts/TrackText.h"
#include "Kit/UiSound.h"
#include "Kit/WorldArt.h"
#include "Services/L.h"
#include "Services/Net/NetService.h"
#include "UI/Lobby/LobbyScreen.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Modes/ModesParts.h"
#include "UI/Results/SeriesMemory.h"

namespace Tornik::UI
{
namespace
{
constexpr std::int64_t TickMs = 250;

std::string NameOf(const Core::Modes::TournamentRow& row)
{
    if (row.Name.empty()) // a bot's, to who has left every race so far
        return L::T("BOT");
    const std::string word = L::T("bot");
    const bool isTold = Text::ToLowerInvariant(row.Name).ends_with(Text::ToLowerInvariant(word));
    return row.Bot && !isTold ? row.Name + " · " + word : row.Name;
}

std::string WhenNext(const Services::Net::NetService& net)
{
    if (!net.IsReachable())
        return L::T("Bağlanıyor…");
    if (net.RoomRaceRunning()) // the race that the player has left
        return L::T("Yarış sürüyor · bitince burada buluşursunuz");
    return L::F("{0} sn sonra ya da herkes hazır olunca başlar · {1} hazır",
                net.IntermissionActive() ? net.CountdownSeconds() : Core::Net::LobbyRules::BreakSeconds,
                net.SeriesReadyCount());
}
}

StandingsSheet::StandingsSheet(MenuContext& context) : MenuSheet(context, "standings-sheet")
{
    if (!SheetElement() || !Context.Net)
        return;
    BindBack("standings-close");
    OnClick("standings-ready", [this] { Ready(); });
    OnClick("standings-again",
            [this]
            {
                Hide();
                Context.Lobby->StartSeriesAgain();
            });
    OnClick("standings-back",
            [this]
            {
                Hide();
                Context.Net->ClearSeries();
            });
    _changed = Context.Net->SeriesChanged.Subscribe([this] { Refresh(); });
    SheetElement()->Every(TickMs, [this] { Tick(); });
}

void StandingsSheet::Open()
{
    if (!SheetElement() || !Context.Net || !Context.Net->Series())
        return;
    _isReady = false;
    Show();
    Refresh();
}

void StandingsSheet::Refresh()
{
    if (!IsOpen())
        return;
    const Series* const series = Context.Net->Series();
    if (!series && Context.Net->RoomCode().empty()) // it has closed
        return Hide();
    if (!series)
        return;
    const bool isDone = series->Done();
    const std::int32_t races = series->Plan.Races();
    SetText("standings-title", L::T(isDone ? "Turnuva bitti" : "Puan durumu"));
    SetText("standings-sub",
            isDone ? L::F("{0} parkur koşuldu", races)
                   : L::F("{0}. yarış bitti · {1} yarış kaldı", series->PlayedRaces, races - series->PlayedRaces));
    AddRows(*series);
    BuildPodium(*series);
    for (const char* const part : {"standings-next", "standings-ready", "standings-countdown"})
        SetHidden(part, isDone);
    for (const char* const part : {"standings-again", "standings-back"})
        SetHidden(part, !isDone);
    if (!isDone)
        ShowNext(*series);
    Tick();
}

// Who is in the room shows the character of now, bots and who has left the one they raced with.
void StandingsSheet::AddFace(Ui::Element& in, const std::string& id) const
{
    auto* const face = Kit::Box(in, "face standings__face fit-ok");
    const auto& room = Context.Net->Roster();
    const auto peer = std::ranges::find(room, id, [](const auto& one) -> const std::string& { return one->Id; });
    const auto raced = SeriesMemory::CharacterOf(id);
    if (peer != room.end() && (*peer)->Element >= 0)
        Portrait::SetFace(Kit::Box(*face, "face__art"), (*peer)->Element);
    else if (raced)
        Portrait::SetFace(Kit::Box(*face, "face__art"), static_cast<std::int32_t>(*raced));
}

void StandingsSheet::AddRows(const Series& series) const
{
    auto* const rows = Find("standings-rows");
    if (!rows)
        return;
    rows->Clear();
    std::int32_t place = 0;
    for (const auto& player : series.Ranked())
    {
        ++place;
        auto* const row = Kit::Box(*rows, "standings__row", true);
        row->SetClass("standings__row--me", player.Id == Context.Net->LocalId());
        row->SetClass("standings__row--podium", series.Done() && place <= 3);
        if (!player.Bot)
            Kit::MakeTappable(*row,
                              [this, card = Core::Social::PlayerCard::OfName(player.Id, player.Name)]
                              {
                                  UiSound::Click();
                                  Context.ShowPlayer(card);
                              });
        Kit::Number(*row, ModesParts::Place(place), "standings__rank");
        AddFace(*row, player.Id);
        Kit::Text(*row, NameOf(player), "standings__name", true);
        Kit::Number(*row, player.Wins >= 1 ? L::F("{0} birincilik", player.Wins) : "", "standings__wins");
        Kit::Number(*row, player.Points == 1 ? L::T("1 puan") : L::F("{0} puan", player.Points), "standings__points");
    }
}

void StandingsSheet::BuildPodium(const Series& series) const
{
    auto* const podium = Find("standings-podium");
    if (!podium)
        return;
    podium->SetClass("hidden", !series.Done());
    podium->Clear();
    if (!series.Done())
        return;
    const auto ranked = series.Ranked();
    for (const std::size_t place : {2u, 1u, 3u})
    {
        if (place > ranked.size())
            continue;
        const auto& player = ranked[place - 1];
        const std::string number = std::to_string(place);
        auto* const step = Kit::Box(*podium, "podium__step podium__step--" + number + " standings__podium-" + number);
        step->SetClass("podium__step--player", player.Id == Context.Net->LocalId());
        AddFace(*step, player.Id);
        Kit::Number(*step, ModesParts::Place(static_cast<std::int32_t>(place)), "podium__rank");
        Kit::Text(*step, player.Name.empty() ? NameOf(player) : player.Name, "podium__name", true);
    }
}

void StandingsSheet::ShowNext(const Series& series) const
{
    const std::int32_t race = series.NextRace();
    const Core::LevelRef level{series.Plan.WorldAt(race), series.Plan.LevelAt(race), true};
    SetText("standings-next-title", TrackText::Title(level));
    SetText("standings-next-meta", TrackText::Long(level));
    WorldArt::ShowLevel(Find("standings-next-art"), level);
}

void StandingsSheet::Ready()
{
    _isReady = true;
    Context.Net->SeriesReadyLocal();
    Refresh();
}

void StandingsSheet::Tick() const
{
    const auto& net = *Context.Net;
    if (!IsOpen() || !net.SeriesActive())
        return;
    SetText("standings-countdown", Text::Replace(WhenNext(net), " · ", "\n")); // too long for one
    const bool isReady = _isReady || net.SeriesIsReady(net.LocalId());
    SetText("standings-ready-text", L::T(isReady ? "HAZIRSIN" : "HAZIR"));
    if (auto* const ready = Find("standings-ready"))
        ready->SetEnabled(!isReady && !net.RoomRaceRunning()); // nobody hears it before the break
}
}

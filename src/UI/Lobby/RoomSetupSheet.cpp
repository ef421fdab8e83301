#include "UI/Lobby/RoomSetupSheet.h"

#include <algorithm>

#include "Base/Dates.h"
#include "Kit/Kit.h"
#include "Kit/Texts/LevelText.h"
#include "Kit/Texts/TrackInfo.h"
#include "Kit/Texts/TrackText.h"
#include "Kit/UiSound.h"
#include "Kit/WorldArt.h"
#include "Services/L.h"
#include "Services/Net/NetService.h"
#include "Services/PlayerSettings.h"
#include "Track/Story/StoryCatalog.h"
#include "UI/Lobby/LobbyScreen.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
using Core::LevelRef;
using Core::Modes::BotSkill;
using Core::Modes::SeatFill;
using Core::Modes::TrackPick;
namespace PlayerProgress = Services::PlayerProgress;

namespace
{
constexpr std::int32_t FewestSeats = 2;

std::int32_t WorldCount()
{
    return static_cast<std::int32_t>(Track::StoryCatalog::OfTheGame().Worlds().size());
}

std::uint32_t Seed()
{
    return static_cast<std::uint32_t>(Dates::NowMs());
}

// A world to choose, by picture and name; the check shows on the chosen one.
Ui::Button* AddWorld(Ui::Element& in, std::int32_t world, std::string_view classes)
{
    auto* const button = in.Add<Ui::Button>("", classes);
    auto* const thumb = Kit::Box(*button, "lobby__thumb rs__world-thumb fit-ignore");
    thumb->AddClass(WorldArt::Thumb(world));
    Kit::Text(*button, TrackText::World(world), "rs__world-name", true);
    Kit::Box(*button, "rs__check hidden");
    return button;
}

void Mark(const std::vector<Ref<Ui::Element>>& worlds, std::string_view isOn, std::int32_t chosen)
{
    for (std::int32_t i = 0; i < std::ssize(worlds); ++i)
        if (auto* const world = worlds[static_cast<std::size_t>(i)].Get())
        {
            world->SetClass(isOn, i == chosen);
            if (auto* const check = world->FindClass("rs__check"))
                check->SetClass("hidden", i != chosen);
        }
}
}

RoomSetupSheet::RoomSetupSheet(MenuContext& context) : MenuSheet(context, "room-sheet")
{
    if (!SheetElement())
        return;
    BindBack("room-close");
    OnClick("room-create", [this] { Confirm(); });
    OnClick("room-single-change", [this] { OpenPicker(SingleRace); });
    OnClick("room-shuffle",
            [this]
            {
                Active().Shuffle();
                Refresh();
            });
    BindControls();
    BuildWorlds();
    BuildPicker();
}

template <typename Change>
std::function<void(std::int32_t)> RoomSetupSheet::Changing(Change change)
{
    return [this, change](std::int32_t choice)
    {
        change(Active(), choice);
        Refresh();
    };
}

void RoomSetupSheet::BindControls()
{
    using Labels = std::vector<std::string_view>;
    const auto add = [this](std::string_view host, const Labels& labels, std::function<void(std::int32_t)> pick)
    { return std::make_unique<SettingsSegments>(Find(host), labels, std::move(pick)); };
    _format = add("room-format", {"Tek yarış", "Turnuva"},
                  Changing([](RoomSetup& room, std::int32_t choice) { room.SetTournament(choice == 1); }));
    _seats = add("room-seats", {"2", "3", "4"}, [this](std::int32_t choice) { PickSeats(choice); });
    _fills = add("room-fills", {"Bot", "Boş"},
                 Changing([](RoomSetup& room, std::int32_t choice) { room.SetFill(static_cast<SeatFill>(choice)); }));
    _skills = add("room-skills", {"Kolay", "Orta", "Zor"},
                  Changing([](RoomSetup& room, std::int32_t choice) { room.SetSkill(static_cast<BotSkill>(choice)); }));
    _races = add("room-races", {"3", "5", "10"},
                 Changing([](RoomSetup& room, std::int32_t choice)
                          { room.SetRaces(RoomSetup::RaceCounts[static_cast<std::size_t>(choice)]); }));
    _picks = add("room-picks", {"Rastgele", "Tek dünya", "Kendin seç"},
                 Changing([](RoomSetup& room, std::int32_t choice) { room.SetPick(static_cast<TrackPick>(choice)); }));
}

void RoomSetupSheet::PickSeats(std::int32_t choice)
{
    if (const std::int32_t seats = choice + FewestSeats; seats >= _leastSeats)
        Active().SetSeats(seats);
    else
        Context.Toast(L::F("Odada {0} kişi var", _leastSeats));
    Refresh();
}

void RoomSetupSheet::BuildWorlds()
{
    auto* const row = Find("room-worlds");
    for (std::int32_t world = 0; row && world < WorldCount(); ++world)
    {
        auto* const tile = AddWorld(*row, world, "rs__world fit-ok");
        Kit::OnClick(*tile,
                     [this, world]
                     {
                         Active().SetTourWorld(world);
                         Refresh();
                     });
        _worlds.emplace_back(tile);
    }
}

// ---- The sheet

void RoomSetupSheet::Open()
{
    if (!SheetElement())
        return;
    if (!_new)
    {
        const std::int32_t world = PlayerProgress::World();
        _new.emplace(WorldCount(), Seed(), world, PlayerProgress::RoomLevel(world));
    }
    _edited.reset();
    _leastSeats = FewestSeats;
    OpenAs("Oda kur", "Arkadaşlarınla özel oda · puan yok, bütün parkurlar açık", "ODA KUR");
}

void RoomSetupSheet::OpenEdit()
{
    const auto* const net = Context.Net;
    if (!SheetElement() || !net || !net->IsHost())
        return;
    _edited =
        RoomSetup::FromRoom(WorldCount(), Seed(), net->Match, net->RoomPlan(), net->TrackWorld(), net->TrackLevel());
    _leastSeats = std::max(FewestSeats, static_cast<std::int32_t>(net->Roster().size()));
    OpenAs("Oda ayarları", "Kaydedince odadakiler yeni ayarları görür", "KAYDET");
}

void RoomSetupSheet::OpenAs(std::string_view title, std::string_view sub, std::string_view button)
{
    SetText("room-ribbon", L::T(title));
    SetText("room-sub", L::T(sub));
    SetText("room-create-text", L::T(button));
    SetHidden("room-create-icon", _edited.has_value());
    ClosePicker();
    Refresh();
    Show();
}

void RoomSetupSheet::Confirm()
{
    Hide();
    if (_edited)
        Context.Lobby->ApplyRoomSettings(*_edited);
    else
        Context.Lobby->OpenFriendlyRoom(*_new);
}

void RoomSetupSheet::Back()
{
    if (!IsPicking())
    {
        MenuSheet::Back();
        return;
    }
    UiSound::Click();
    ClosePicker();
}

void RoomSetupSheet::Refresh()
{
    const RoomSetup& room = Active();
    const bool hasBots = room.Fill() == SeatFill::Bot;
    _format->Select(room.Tournament() ? 1 : 0);
    _seats->Select(room.Seats() - FewestSeats);
    _fills->Select(static_cast<std::int32_t>(room.Fill()));
    _skills->Select(static_cast<std::int32_t>(room.Skill()));
    _skills->SetEnabled(hasBots);
    SetHidden("room-skills", !hasBots);
    SetHidden("room-skill-label", !hasBots);
    SetText("room-players-hint",
            L::T(hasBots ? "Çağırdığın gelmezse yerine bot girer." : "Çağırdığın gelmezse koltuğu boş kalır."));
    SetHidden("room-single", room.Tournament());
    SetHidden("room-tour", !room.Tournament());
    if (room.Tournament())
        RefreshTournament();
    else
        RefreshSingle();
}

void RoomSetupSheet::RefreshSingle()
{
    const LevelRef level{Active().SingleWorld(), Active().SingleLevel(), true};
    SetText("room-single-title", TrackText::Title(level));
    SetText("room-single-meta", TrackText::Chapter(level));
    SetText("room-single-info", TrackInfo::Meta(Track::StoryCatalog::OfTheGame().Get(level)));
    SetText("room-single-hint", L::T("Odadakiler parkuru odada görür; kurduktan sonra da değiştirebilirsin."));
    WorldArt::ShowLevel(Find("room-single-thumb"), level);
}

void RoomSetupSheet::RefreshTournament()
{
    const RoomSetup& room = Active();
    const auto& counts = RoomSetup::RaceCounts;
    const auto races = std::ranges::find(counts, room.Races());
    _races->Select(races == counts.end() ? -1 : static_cast<std::int32_t>(races - counts.begin()));
    _picks->Select(static_cast<std::int32_t>(room.Pick()));
    const bool isTour = room.Pick() == TrackPick::WorldTour;
    SetHidden("room-shuffle", room.Pick() != TrackPick::Mixed);
    SetHidden("room-worlds", !isTour);
    SetHidden("room-pick-hint", isTour);
    SetText("room-pick-hint",
            room.Pick() == TrackPick::Manual ? L::T("Bir parkura dokun, haritasını seç.") : RandomHint());
    Mark(_worlds, "rs__world--on", room.TourWorld());
    RefreshStrip();
}

std::string RoomSetupSheet::RandomHint() const
{
    const std::int32_t races = Active().Races();
    const std::int32_t worlds = std::max(WorldCount(), 1);
    const std::int32_t each = (races + worlds - 1) / worlds;
    return (races < worlds        ? L::F("{0} farklı dünya", races)
            : races == worlds     ? L::T("Her dünyadan bir bölüm")
            : races % worlds == 0 ? L::F("Her dünyadan {0} bölüm", each)
                                  : L::F("Her dünyadan en çok {0} bölüm", each)) +
           " · " + L::T("kısadan uzuna, final en uzun");
}

void RoomSetupSheet::RefreshStrip()
{
    auto* const strip = Find("room-strip");
    if (!strip)
        return;
    strip->Clear();
    const auto& list = Active().List();
    for (std::int32_t race = 0; race < list.Races(); ++race)
    {
        const LevelRef level{list.WorldAt(race), list.LevelAt(race), true};
        auto* const tile = strip->Add<Ui::Button>("", "rs__tile");
        tile->SetClass("rs__tile--edit", Active().Pick() == TrackPick::Manual);
        auto* const thumb = Kit::Box(*tile, "lobby__thumb rs__tile-thumb fit-bleed");
        WorldArt::ShowLevel(thumb, level);
        Kit::Text(*thumb, std::to_string(race + 1), "rs__tile-num", true);
        Kit::Text(*tile, TrackText::Title(level), "rs__tile-title", true);
        Kit::Text(*tile, TrackText::Place(level), "rs__tile-meta");
        Kit::OnClick(*tile, [this, race] { OpenPicker(race); });
    }
}

// ---- Picking a track

void RoomSetupSheet::BuildPicker()
{
    OnClick("room-picker-close", [this] { ClosePicker(); });
    if (auto* const dim = Find("room-picker-dim"))
        dim->On(Ui::EventKind::Click, [this](Ui::UiEvent&) { ClosePicker(); });
    auto* const tabs = Find("room-picker-worlds");
    auto* const grid = Find("room-picker-levels");
    if (!tabs || !grid)
        return;
    for (std::int32_t world = 0; world < WorldCount(); ++world)
    {
        auto* const tab = AddWorld(*tabs, world, "rs__ptab fit-ok");
        Kit::OnClick(*tab,
                     [this, world]
                     {
                         _pickedWorld = world;
                         RefreshPicker();
                     });
        _tabs.emplace_back(tab);
    }
    for (std::int32_t level = 1; level <= LevelRef::LevelsPerWorld; ++level)
    {
        auto* const cell = grid->Add<Ui::Button>("", "rs__cell");
        Kit::Box(*cell, "rs__cell-art fit-ignore");
        Kit::Number(*cell, std::to_string(level), "rs__cell-num");
        Kit::Text(*cell, "", "rs__cell-name", true);
        Kit::OnClick(*cell, [this, level] { Choose(level); });
        _cells.emplace_back(cell);
    }
}

bool RoomSetupSheet::IsPicking() const
{
    const auto* const picker = Find("room-picker");
    return picker && !picker->HasClass("hidden");
}

void RoomSetupSheet::OpenPicker(std::int32_t race)
{
    _pickedRace = race;
    const bool isSingle = race == SingleRace;
    _pickedWorld = isSingle ? Active().SingleWorld() : Active().List().WorldAt(race);
    SetText("room-picker-for", isSingle ? L::T("Tek yarışın parkuru") : L::F("{0}. parkur", race + 1));
    SetHidden("room-picker", false);
    RefreshPicker();
}

void RoomSetupSheet::ClosePicker()
{
    SetHidden("room-picker", true);
}

void RoomSetupSheet::RefreshPicker()
{
    const RoomSetup& room = Active();
    const bool isSingle = _pickedRace == SingleRace;
    const std::int32_t world = isSingle ? room.SingleWorld() : room.List().WorldAt(_pickedRace);
    const std::int32_t current = isSingle ? room.SingleLevel() : room.List().LevelAt(_pickedRace);
    Mark(_tabs, "rs__ptab--on", _pickedWorld);
    for (std::int32_t level = 1; level <= std::ssize(_cells); ++level)
    {
        auto* const cell = _cells[static_cast<std::size_t>(level) - 1].Get();
        if (!cell)
            continue;
        const bool isAllowed = room.Allowed(_pickedWorld, level);
        const bool isCurrent = _pickedWorld == world && level == current;
        if (auto* const name = dynamic_cast<Ui::Label*>(cell->FindClass("rs__cell-name")))
            name->SetText(isAllowed ? LevelText::Title({_pickedWorld, level, true}) : L::T("Rehberli ilk yarış"));
        WorldArt::ShowLevel(cell->FindClass("rs__cell-art"), {_pickedWorld, level, true});
        cell->SetClass("rs__cell--shut", !isAllowed);
        cell->SetClass("rs__cell--on", isCurrent);
        cell->SetClass("focus-default", isCurrent);
    }
}

void RoomSetupSheet::Choose(std::int32_t level)
{
    if (!Active().Allowed(_pickedWorld, level))
        return;
    if (_pickedRace == SingleRace)
        Active().SetSingle(_pickedWorld, level);
    else if (!Active().SetRace(_pickedRace, _pickedWorld, level))
        return;
    ClosePicker();
    Refresh();
}
}

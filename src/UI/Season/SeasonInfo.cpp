#include "UI/Season/SeasonInfo.h"

#include <algorithm>
#include <utility>

#include "Base/Dates.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Season/SeasonPremium.h"
#include "Core/Meta/Story/ScreenCards.h"
#include "Core/Net/Rating.h"
#include "Kit/Kit.h"
#include "Kit/SheetFx.h"
#include "Kit/Texts/DateText.h"
#include "Kit/Texts/LeagueText.h"
#include "Services/L.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"

namespace Tornik::UI
{
using namespace Services;
namespace ScreenCards = Core::Meta::ScreenCards;
namespace SeasonPass = Core::Meta::SeasonPass;
namespace SeasonPremium = Core::Meta::SeasonPremium;

namespace
{
constexpr int Dots = 3;

void AddTile(Ui::Element& in, std::string_view icon, std::string_view value, std::string_view text)
{
    auto* const tile = Kit::Box(in, "season__infotile");
    if (!icon.empty())
        Kit::Box(*tile, "season__infotile-icon")->AddClass(icon);
    else
        for (auto* const dots = Kit::Box(*tile, "season__infodots"); dots->Count() < Dots;)
            Kit::Box(*dots, "season__infodot");
    auto* const words = Kit::Box(*tile, "season__infotile-text");
    Kit::Number(*words, value, "season__infotile-num");
    Kit::Text(*words, text, "season__infotile-sub");
}

std::int64_t StartOf(std::int32_t day)
{
    return day * Dates::DayMs;
}
}

SeasonInfo::SeasonInfo(Ui::Element& sheet) : _sheet(sheet)
{
    const auto bind = [&sheet](const char* name, std::function<void()> act)
    {
        if (auto* const found = sheet.Find(name))
            Kit::OnClick(*found, std::move(act));
    };
    bind("season-info", [this] { Open(); });
    bind("season-info-ok", [this] { Close(); });
    bind("season-info-close", [this] { Close(); });
}

void SeasonInfo::OpenOnce()
{
    auto& state = SaveService::State();
    if (std::exchange(state.SeasonInfoSeen, state.SeasonIndex) == state.SeasonIndex)
        return;
    SaveService::MarkDirty();
    if (state.Veteran || ScreenCards::Seen(state, Core::Meta::ScreenCard::Season))
        Open();
}

bool SeasonInfo::IsOpen() const
{
    const auto* const page = _sheet.Find("season-info-sheet");
    return page && !page->HasClass("hidden");
}

void SeasonInfo::Open()
{
    ShowTiles();
    ShowNotes();
    SheetFx::Open(_sheet.Find("season-info-sheet"));
}

void SeasonInfo::Close()
{
    SheetFx::Close(_sheet.Find("season-info-sheet"));
}

void SeasonInfo::ShowTiles() const
{
    auto* const tiles = _sheet.Find("season-info-tiles");
    if (!tiles)
        return;
    const auto& config = MetaProgress::Config();
    tiles->Clear();
    auto* const hero = Kit::Box(*tiles, "season__infohero");
    Kit::Box(*hero, "season__infohero-icon icon--flag");
    auto* const value = Kit::Box(*hero, "season__infohero-value");
    Kit::Number(*value, "+" + std::to_string(config.SeasonRacePoints), "season__infohero-num");
    Kit::Box(*value, "season__infohero-unit icon--pass");
    Kit::Text(*hero, L::T("Her Lig ve Kupa yarışı"), "season__infohero-text", true);

    auto* const grid = Kit::Box(*tiles, "season__infogrid fit-grid");
    AddTile(*grid, "icon--trophy", "+" + std::to_string(config.SeasonWinPoints), L::T("Birinci olursan ek"));
    if (config.DailyBonusRaces > 0)
        AddTile(*grid, {}, Format("{0} × +{1}", config.DailyBonusRaces, config.DailyBonusPass),
                L::F("Günde {0} kez ilk iki", config.DailyBonusRaces));
    AddTile(*grid, "icon--quests", "+" + std::to_string(config.GoalPass), L::T("Her haftalık hedef"));
    AddTile(*grid, LeagueText::Emblem(Core::Net::Rating::LeagueOf(SaveService::State().Rating)),
            Format("+{0} · +{1}", config.LeagueStarLowPass, config.LeagueStarHighPass),
            L::F("Lig yıldızı {0}★ · {1}★", config.LeagueStarLow, config.LeagueStarHigh));
}

void SeasonInfo::ShowNotes() const
{
    auto* const notes = _sheet.Find("season-info-notes");
    if (!notes)
        return;
    notes->Clear();
    const std::int32_t season = std::max(0, SaveService::State().SeasonIndex);
    const std::int64_t end = StartOf(SeasonPass::FirstDay(season + 1, MetaProgress::Config()));
    const std::string reset = Dates::ToText(StartOf(MetaProgress::Today() + 1), "HH:mm", Dates::Zone::Local);
    const auto add = [notes](std::string_view icon, std::string_view text)
    {
        auto* const note = Kit::Box(*notes, "season__infonote");
        Kit::Box(*note, "season__infonote-icon")->AddClass(icon);
        Kit::Text(*note, text, "season__infonote-text");
    };
    add("season__row-check", L::T("Kazandığın ödül senin: sezon bitince hepsi hesabına gelir."));
    add("icon--hourglass",
        L::F(DateText::IsNewWeekOnSunday() ? "Yenilenme: günün yarışları her gün {0}, hedefler pazar {0}."
                                           : "Yenilenme: günün yarışları her gün {0}, hedefler pazartesi {0}.",
             reset));
    add("icon--flag", L::F("Sezon {0} bitişi: {1}.", season + 1, DateText::Moment(end)));
    add("icon--lightning", L::F("Son {0} gün: {1}. kademenin altındaysan puanlar {2} kat; eksik kademe {3} gem.",
                                SeasonPremium::CatchUpDays, SeasonPremium::CatchUpBelowTier,
                                SeasonPremium::CatchUpFactor, SeasonPremium::TierBuyGems));
}
}

#include "UI/Modes/CupSheet.h"

#include <algorithm>
#include <utility>

#include "Core/Meta/Cups/LiveCupMirror.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Story/ModeLocks.h"
#include "Engine/Ui/Image.h"
#include "Kit/Kit.h"
#include "Kit/Texts/CupText.h"
#include "Kit/Texts/ItemNames.h"
#include "Kit/Texts/LeagueText.h"
#include "Kit/Texts/TrackText.h"
#include "Kit/Texts/WheelText.h"
#include "Kit/WorldArt.h"
#include "Services/Analytics.h"
#include "Services/Backend/ICupService.h"
#include "Services/Backend/IWalletService.h"
#include "Services/L.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "Track/Story/StoryCatalog.h"
#include "UI/Lobby/LobbyScreen.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Modes/ModesParts.h"
#include "UI/Season/EventsSheet.h"

namespace Tornik::UI
{
using namespace Services;
using Core::Meta::LiveCupMirror::Current;
namespace LiveCup = Core::Meta::LiveCup;
namespace ModeLocks = Core::Meta::ModeLocks;

namespace
{
constexpr std::string_view Join = "İlk Kupa yarışınla grubuna girersin: aynı ligden 30 oyuncu.";

Core::Meta::CupLiveState OfThisWeek()
{
    return Current(SaveService::State(), MetaProgress::Week(), MetaProgress::Config());
}
}

CupSheet::CupSheet(MenuContext& context) : MenuSheet(context, "cup-sheet")
{
    BindBack("cup-close");
    OnClick("cup-run", [this] { Run(); });
    OnClick("cup-shop", [this] { Context.OpenCrownShop(); });
    OnNewDay(
        [this]
        {
            ShowWeek();
            AskForGroup();
        });
}

bool CupSheet::IsCupOpen()
{
    return ModeLocks::CupOpen(SaveService::State(), MetaProgress::Week(), MetaProgress::Config());
}

void CupSheet::Open()
{
    if (!SheetElement() || Track::StoryCatalog::OfTheGame().Worlds().empty())
        return;
    MetaProgress::SyncLiveOps();
    SetText("cup-rewards", L::T("Hafta sonunda sıraya göre Ödül Çarkı ve Taç"));
    SetHidden("cup-shop", !Context.OpenCrownShop);
    ShowWeek();
    const CupLiveState cup = OfThisWeek();
    Analytics::Log("cup_open", {{"joined", cup.Group >= 0}, {"used", cup.Used}});
    ListenTo<Backend::IWalletService>([this] { Resume(); });
    Show();
    AskForGroup();
}

void CupSheet::ShowWeek()
{
    const CupLiveState cup = OfThisWeek();
    ShowPoster(cup);
    ShowGroup(0, cup.League);
    _saysHowItOpens = !IsCupOpen();
    Hint(_saysHowItOpens ? LockLine() : L::T(cup.Group >= 0 ? "Sıralama yükleniyor…" : Join));
}

void CupSheet::AskForGroup()
{
    const bool isLoading = IsCupOpen() && OfThisWeek().Group >= 0;
    if (auto* const cups = ServiceLocator::TryGet<Backend::ICupService>())
        cups->Live(WhileOpen<std::optional<Core::Meta::CupLiveView>>(
            [this, isLoading](const auto& view)
            {
                if (view)
                    ShowView(*view);
                else if (isLoading)
                    Hint(L::T("Sıralama şu an okunamadı; biraz sonra yeniden dene."));
            }));
}

void CupSheet::Resume()
{
    const auto& state = SaveService::State();
    const CupLiveState cup = OfThisWeek();
    const bool isOpen = IsCupOpen();
    _door = !ModeLocks::LeagueOpen(state) ? Door::Story : isOpen && cup.Used < cup.Max ? Door::Run : Door::League;
    if (_saysHowItOpens) // a race that is paid late brings stars, and may open it
        Hint(isOpen ? L::T(Join) : LockLine());
    _saysHowItOpens &= !isOpen;
    SetText("cup-run-text", L::T(_door == Door::Story ? "MACERA" : _door == Door::League ? "LİG'DE YARIŞ" : "KOŞ"));
    SetText("cup-shop-value", WheelText::Amount(state.Crowns));
}

void CupSheet::Run()
{
    Hide();
    if (_door == Door::Run)
    {
        EventsSheet::StartCup(Context);
        return;
    }
    const bool isStory = _door == Door::Story;
    Analytics::Log("mode_locked", {{"mode", "cup"}, {"via", isStory ? "cup_sheet" : "cup_sheet_league"}});
    if (isStory)
        Context.OpenStory();
    else if (Context.Lobby)
        Context.Lobby->OpenQuickMatch();
}

std::string CupSheet::LockLine() const
{
    const auto& state = SaveService::State();
    if (!ModeLocks::LeagueOpen(state))
        return L::N("{0} yarış sonra açılır", ModeLocks::RacesUntilLeague(state)) + " · " + L::T("önce Lig");
    const std::int32_t need = MetaProgress::Config().CupEntryStars;
    return L::F("Lig'de {0}★ ile açılır", need) + " · " +
           L::F("bu hafta {0}/{1}", ModeLocks::CupStars(state, MetaProgress::Week()), need);
}

void CupSheet::ShowGroup(std::int32_t players, std::int32_t league) const
{
    const std::string name = LeagueText::Name(std::max(league, 0));
    SetText("cup-group", players < 1 ? L::F("Grubun · {0}", name) : L::F("Grubun · {0} oyuncu · {1}", players, name));
}

void CupSheet::ShowPoster(const CupLiveState& cup)
{
    const auto& worlds = Track::StoryCatalog::OfTheGame().Worlds();
    const std::int32_t world = std::clamp(cup.TrackWorld, 0, static_cast<std::int32_t>(worlds.size()) - 1);
    const bool isRanked = cup.Rank >= 1;
    SetText("cup-world", L::Upper(TrackText::World(world)) + " · " + std::to_string(cup.TrackLevel));
    WorldArt::Swap(Find("cup-art"), _art, WorldArt::Thumb(world));
    SetText("cup-days", CupText::Left(MetaProgress::Week(), false));
    SetText("cup-title", CupText::Title(&cup));
    if (auto* const days = Find("cup-days"))
    {
        if (const auto theme = CupText::Theme(&cup))
        {
            days->Set(&Ui::Style::BackgroundColor, theme->Background);
            days->Set(&Ui::Style::Color, theme->Text);
        }
        else
        {
            days->Unset(&Ui::Style::BackgroundColor);
            days->Unset(&Ui::Style::Color);
        }
    }
    SetText("cup-best", L::F("{0} puan", cup.Points));
    SetText("cup-tries", isRanked ? L::F("{0}/{1} hak · grupta {2}.", cup.Used, cup.Max, cup.Rank)
                                  : L::F("{0}/{1} hak", cup.Used, cup.Max));
    ShowText("cup-band", isRanked && cup.Size > 0
                             ? L::F("Şu an: {0}", CupText::Prize(LiveCup::BandFor(cup.Rank, cup.Size)))
                             : std::string());
    ShowPrize(cup);
    Resume();
}

void CupSheet::ShowPrize(const CupLiveState& cup) const
{
    const bool isKnown = ItemNames::Definition(cup.Item);
    SetHidden("cup-prize", !isKnown);
    if (!isKnown)
        return;
    SetText("cup-prize-name", ItemNames::Name(cup.Item));
    if (auto* const art = Find("cup-prize-art"))
        art->Set(&Ui::Style::BackgroundImage, ModesParts::IconOf(Context, cup.Item));
}

void CupSheet::Hint(std::string_view text) const
{
    if (auto* const board = Find<Ui::ScrollView>("cup-board"))
    {
        board->Clear();
        Kit::Text(*board, text, "cup__hint");
    }
}

void CupSheet::ShowView(const Core::Meta::CupLiveView& view)
{
    const auto size = static_cast<std::int32_t>(view.Rows.size());
    ShowPoster(view.State);
    ShowGroup(size, view.State.League);
    if (view.State.Group < 0 || view.Rows.empty())
    {
        Hint(!IsCupOpen()           ? LockLine()
             : view.State.Group < 0 ? L::T(Join)
                                    : L::T("Grubunda henüz puan yok: ilk yarışı sen koş."));
        return;
    }
    auto* const board = Find<Ui::ScrollView>("cup-board");
    if (!board)
        return;
    _saysHowItOpens = false;
    board->Clear();
    const std::string me = ModesParts::AccountId();
    const Ui::Element* own = nullptr;
    std::int32_t band = -1;
    for (const auto& row : view.Rows)
    {
        if (const std::int32_t its = LiveCup::BandFor(row.Rank, size); std::exchange(band, its) != its)
            AddBand(*board, its);
        const bool isMe = !me.empty() && row.Id == me;
        const auto* const added = ModesParts::AddRow(Context, *board,
                                                     {.Rank = row.Rank,
                                                      .Element = row.Element,
                                                      .Name = row.Name,
                                                      .Value = L::F("{0} puan", row.Points),
                                                      .IsMe = isMe,
                                                      .Id = row.Id});
        own = isMe ? added : own;
    }
    ModesParts::ShowOwn(*board, own);
}

// What those below it win.
void CupSheet::AddBand(Ui::Element& in, std::int32_t band) const
{
    auto* const head = Kit::Box(in, "cup__band");
    Kit::Text(*head, L::Upper(WheelText::Name(band)), "cup__band-chip cup__band-chip--" + std::to_string(band), true);
    Kit::Box(*head, "cup__band-line");
    Kit::Text(*head, CupText::Crowns(band), "cup__band-prize", true);
    Kit::Box(*head, "cup__band-icon wheel-icon--crown");
}
}

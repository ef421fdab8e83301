#include "UI/Modes/PlaySheet.h"

#include <algorithm>
#include <array>

#include "Core/Meta/Cups/LiveCupMirror.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Season/DayIndex.h"
#include "Core/Meta/Season/WeeklyStars.h"
#include "Core/Meta/Story/ModeLocks.h"
#include "Core/Net/Rating.h"
#include "Kit/Kit.h"
#include "Kit/SafeAreaPadding.h"
#include "Kit/SheetFx.h"
#include "Kit/Texts/LeagueText.h"
#include "Kit/Texts/TrackInfo.h"
#include "Kit/Texts/TrackText.h"
#include "Kit/UiSound.h"
#include "Kit/WorldArt.h"
#include "Services/Analytics.h"
#include "Services/Backend/IFriendsService.h"
#include "Services/Backend/IWalletService.h"
#include "Services/Haptics/Haptics.h"
#include "Services/L.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "Track/Story/StoryCatalog.h"
#include "UI/Lobby/LobbyScreen.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Modes/CupSheet.h"
#include "UI/Modes/LeagueSheet.h"
#include "UI/Season/EventsSheet.h"

namespace Tornik::UI
{
using namespace Services;
namespace ModeLocks = Core::Meta::ModeLocks;
namespace WeekIndex = Core::Meta::WeekIndex;
namespace Rating = Core::Net::Rating;

namespace
{
std::string LeagueMinutes()
{
    static const float meters = TrackInfo::LeagueMedianMeters(Track::StoryCatalog::OfTheGame());
    return meters > 0 ? TrackInfo::Minutes(meters) : L::T("Kısa yarış");
}

// Two bites, and a dashed line between them.
void AddTear(Ui::Element& ticket)
{
    constexpr int Dashes = 14;
    Kit::Box(ticket, "modes__bite");
    auto* const line = Kit::Box(ticket, "modes__dashes");
    for (int i = 0; i < Dashes; ++i)
        Kit::Box(*line, "modes__dash");
    Kit::Box(ticket, "modes__bite");
}
}

PlaySheet::PlaySheet(MenuContext& context) : MenuSheet(context, "play-sheet")
{
    if (!SheetElement())
        return;
    for (Ui::Element* const tear : SheetElement()->All("modes__tear"))
        AddTear(*tear);
    BindBack("play-close");
    OnNewDay([this] { Resume(); });
    Bind("mode-league", "mode-league-go", Pick::League);
    Bind("mode-cup", "mode-cup-go", Pick::Cup);
    Bind("mode-friends", "mode-friends-go", Pick::Friendly);
    OnClick("mode-league-status",
            [this]
            {
                if (auto* const league = Context.Nav.Get<LeagueSheet>())
                    league->Open(false);
            });
}

// A ticket can be pressed anywhere; the buttons on it speak for themselves.
void PlaySheet::Bind(std::string_view card, std::string_view button, Pick pick)
{
    if (auto* const go = Find<Ui::Button>(button))
        go->On(Ui::EventKind::Click, [this, pick](Ui::UiEvent&) { Start(pick, "button"); });
    auto* const ticket = Find<Ui::Button>(card);
    if (!ticket)
        return;
    ticket->On(Ui::EventKind::Click,
               [this, ticket, pick](Ui::UiEvent& event)
               {
                   if (Kit::ClickedButton(event) != ticket)
                       return;
                   if (pick == Pick::Cup)
                       OpenCup();
                   else
                       Start(pick, "card");
               });
}

void PlaySheet::Open()
{
    if (!SheetElement())
    {
        if (Context.Lobby)
            Context.Lobby->OpenQuickMatch();
        return;
    }
    MetaProgress::SyncLiveOps();
    Resume();
    ListenTo<Backend::IWalletService>([this] { Resume(); }); // the last race may be paid only now
    ListenTo<Backend::IFriendsService>([this] { ShowFriends(); });
    SafeAreaPadding::DrawIn(Find("modes-frame"));
    Analytics::Log("mode_screen");
    Show();
}

void PlaySheet::Resume()
{
    const MetaState& state = SaveService::State();
    ShowLeague(state);
    ShowCup(state);
    ShowFriends();
    ShowLocks(state);
    SetText("modes-coins", L::Number(MetaProgress::Wallet().Coins()));
    SetText("modes-gems", L::Number(MetaProgress::Wallet().Gems()));
}

void PlaySheet::ShowLeague(const MetaState& state)
{
    const std::int32_t league = Rating::LeagueOf(state.Rating);
    const std::int32_t stars = ModeLocks::CupStars(state, MetaProgress::Week());
    WorldArt::Swap(Find("mode-league-emblem"), _emblem, LeagueText::Emblem(league));
    ShowText("mode-league-stars",
             L::F("{0} / {1} bu hafta", stars, Core::Meta::WeeklyStars::NextTarget(stars, MetaProgress::Config())));
    ShowText("mode-league-days", "· " + L::N("yenisine {0} gün", WeekIndex::DaysLeft(MetaProgress::Today())));
    ShowText("mode-league-name", L::Upper(LeagueText::Name(league)));
    ShowText("mode-league-points", L::F("{0} puan", state.Rating));
    const bool isTop = league == Rating::LeagueCount - 1;
    ShowText("mode-league-next",
             isTop ? L::T("Elit: 14 günlük dönem · ilk 100") : L::F("{0}'ne", LeagueText::Name(league + 1)));
    ShowText("mode-league-next-key", isTop ? "" : L::F("{0} puan", Rating::ToNextLeague(state.Rating)));
    ShowText("mode-league-time", LeagueMinutes());
    if (auto* const fill = Find("mode-league-fill"))
        Kit::SetRatio(*fill, Rating::Progress(state.Rating));
}

void PlaySheet::ShowCup(const MetaState& state)
{
    const auto cup = Core::Meta::LiveCupMirror::Current(state, MetaProgress::Week(), MetaProgress::Config());
    const std::int32_t tries = std::max(cup.Max - cup.Used, 0);
    const std::int32_t days = WeekIndex::DaysLeft(MetaProgress::Today());
    const bool isRanked = cup.Rank >= 1;
    ShowText("mode-cup-strip",
             "· " + (tries < 1 ? L::N("Haklar bitti · yeni hafta {0} gün", days) : L::N("{0} gün kaldı", days)));
    SetText("mode-cup-entries", isRanked ? L::F("Grupta {0}.", cup.Rank) : L::N("{0} hak", tries));
    SetText("mode-cup-rest", "· " + (isRanked ? L::N("{0} hak kaldı", tries) : L::T("30 kişide sıralan")));
    ShowText("mode-cup-world", TrackText::World(cup.TrackWorld));
    WorldArt::Swap(Find("mode-cup-art"), _land, WorldArt::Thumb(cup.TrackWorld));
}

void PlaySheet::ShowFriends() const
{
    const auto* const friends = ServiceLocator::TryGet<Backend::IFriendsService>();
    const auto count = friends ? std::ranges::count_if(friends->Friends(),
                                                       [](const Backend::FriendEntry& entry) {
                                                           return entry.State == Core::Social::FriendState::Friend &&
                                                                  entry.Presence != Core::Social::Presence::Offline;
                                                       })
                               : 0;
    ShowText("mode-friends-strip", count > 0 ? L::N("{0} arkadaş çevrim içi", count) : std::string());
    SetHidden("mode-friends-chip", count < 1);
}

// Comes last: what is locked tells how it opens instead.
void PlaySheet::ShowLocks(const MetaState& state)
{
    const auto& config = MetaProgress::Config();
    const std::int32_t week = MetaProgress::Week();
    _isLeagueLocked = !ModeLocks::LeagueOpen(state);
    _isCupLocked = !ModeLocks::CupOpen(state, week, config);
    if (auto* const card = Find("mode-league"))
        card->SetClass("modes__card--locked", _isLeagueLocked);
    if (auto* const card = Find("mode-cup"))
        card->SetClass("modes__card--locked", _isCupLocked);
    if (_isLeagueLocked)
    {
        const std::int32_t left = ModeLocks::RacesUntilLeague(state);
        ShowText("mode-league-lock", L::N("{0} yarış sonra açılır", left));
        ShowText("mode-league-name", L::N("Önce Macera'da {0} yarış", left));
        ShowText("mode-league-points", "");
        ShowText("mode-league-next", L::T("Lig'e"));
        ShowText("mode-league-next-key",
                 L::F("{0} / {1} yarış", ModeLocks::LeagueAfter - left, ModeLocks::LeagueAfter));
        if (auto* const fill = Find("mode-league-fill"))
            Kit::SetRatio(*fill, static_cast<float>(ModeLocks::LeagueAfter - left) /
                                     static_cast<float>(ModeLocks::LeagueAfter));
    }
    SetHidden("mode-league-week", _isLeagueLocked);
    SetHidden("mode-league-shut", !_isLeagueLocked);
    SetText("mode-league-go-text", L::T(_isLeagueLocked ? "MACERA'DA YARIŞ" : "ARA"));
    if (auto* const go = Find("mode-league-go"))
        go->SetClass("modes__go--two", _isLeagueLocked);
    SetText("mode-cup-go-text", L::T(_isCupLocked ? "KİLİTLİ" : "KOŞ"));
    if (auto* const go = Find("mode-cup-go"))
        go->SetClass("modes__side-go--locked", _isCupLocked);
    if (_isCupLocked)
    {
        const std::int32_t have = ModeLocks::CupStars(state, week);
        std::string text = L::F("Lig'de {0}★ ile açılır", config.CupEntryStars);
        if (have >= 1)
            text += " · " + std::to_string(have) + "/" + std::to_string(config.CupEntryStars);
        ShowText("mode-cup-strip", text);
        ShowText("mode-cup-world", "");
    }
}

void PlaySheet::StartLeague(std::string_view via)
{
    _isLeagueLocked = !ModeLocks::LeagueOpen(SaveService::State());
    Start(Pick::League, via);
}

void PlaySheet::Start(Pick pick, std::string_view via)
{
    if (pick == Pick::Cup && _isCupLocked)
    {
        NudgeCup();
        return;
    }
    constexpr std::array<std::string_view, 3> Names = {"league", "cup", "friendly"};
    UiSound::Click();
    Analytics::Log("mode_pick", {{"mode", Names[static_cast<std::size_t>(pick)]}, {"via", via}});
    if (IsOpen())
        Hide();
    if (pick == Pick::Cup)
        EventsSheet::StartCup(Context);
    else if (pick == Pick::League)
        GoToLeague();
    else if (Context.Lobby)
        Context.Lobby->OpenPrivateRoom();
}

void PlaySheet::GoToLeague()
{
    if (_isLeagueLocked)
    {
        Analytics::Log("mode_locked", {{"mode", "league"}});
        Context.OpenStory();
        return;
    }
    auto* const league = Context.Nav.Get<LeagueSheet>();
    if (!(league && league->OpenIntroOnce()) && Context.Lobby)
        Context.Lobby->OpenQuickMatch();
}

void PlaySheet::OpenCup()
{
    if (_isCupLocked)
    {
        NudgeCup();
        return;
    }
    UiSound::Click();
    Analytics::Log("mode_details", {{"mode", "cup"}});
    if (auto* const cup = Context.Nav.Get<CupSheet>())
        cup->Open();
}

void PlaySheet::NudgeCup() const
{
    Analytics::Log("mode_locked", {{"mode", "cup"}});
    UiSound::Click();
    SheetFx::Nudge(Find("mode-cup-chip"));
    Haptics::Tap();
}
}

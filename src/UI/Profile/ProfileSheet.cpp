#include "UI/Profile/ProfileSheet.h"

#include <algorithm>
#include <cmath>
#include <memory>

#include "Base/Numbers.h"
#include "Core/Meta/Profile/ProfileTitles.h"
#include "Core/Meta/Story/Camp.h"
#include "Core/Meta/Story/StoryGates.h"
#include "Core/Net/Rating.h"
#include "Engine/Clock.h"
#include "Kit/ClanFlag/ClanFlagView.h"
#include "Kit/Kit.h"
#include "Kit/Medallion.h"
#include "Kit/Texts/LeagueText.h"
#include "Kit/Texts/ProfileText.h"
#include "Kit/Texts/TrackText.h"
#include "Kit/UiSound.h"
#include "Runner/Menu/CharacterRoomSet.h"
#include "Runner/Menu/MenuMascot.h"
#include "Services/Analytics.h"
#include "Services/Backend/IClanService.h"
#include "Services/Backend/IWalletService.h"
#include "Services/Cosmetics/CosmeticEquip.h"
#include "Services/ElementThemes.h"
#include "Services/L.h"
#include "Services/PlayerSettings.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "Track/Story/StoryCatalog.h"
#include "UI/Friends/InviteSheet.h"
#include "UI/Home/HomeScreen.h"
#include "UI/Home/HomeSets.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Menu/MenuStage.h"
#include "UI/Menu/RoomCamera.h"
#include "UI/Modes/LeagueSheet.h"
#include "UI/Profile/NickSheet.h"

namespace Tornik::UI
{
using Core::Meta::BadgeKind;
using Services::MetaProgress;
using Services::SaveService;
namespace PlayerProfile = Services::PlayerProfile;
namespace PlayerProgress = Services::PlayerProgress;
namespace Rating = Core::Net::Rating;
namespace StoryGates = Core::Meta::StoryGates;

namespace
{
constexpr std::int64_t TipMs = 2600;
constexpr std::int64_t EnterMs = 16;
constexpr std::int64_t RemeasureMs = 450; // after the character has come in
constexpr double CountSeconds = 0.6;

std::int32_t WorldCount()
{
    return static_cast<std::int32_t>(Track::StoryCatalog::OfTheGame().Worlds().size());
}

Core::Meta::ProfileCard Own()
{
    auto card = Core::Meta::ProfileCard::Own(SaveService::State(), -1);
    if (PlayerProfile::HasNick())
        card.Nick = PlayerProfile::Nick();
    return card;
}

// How it was won.
std::string StoryOf(const std::string& badge)
{
    const auto [kind, n, m] = Core::Meta::ProfileBadges::Parse(badge);
    switch (kind)
    {
    case BadgeKind::SeasonLeague:
        return L::F("Sezon {0} sonunda {1}'ndeydin.", n + 1, LeagueText::Name(m));
    case BadgeKind::WorldStars:
        return L::F("{0} dünyasının 30 yıldızını topladın.", TrackText::World(n));
    case BadgeKind::WorldTrophy:
        return L::F("{0} finalini kazandın.", TrackText::World(n));
    case BadgeKind::FriendlyCups:
        return L::F("{0} Dostluk turnuvası kazandın.", n);
    case BadgeKind::Wins:
        return L::F("{0} yarışta birinci oldun.", n);
    case BadgeKind::Elite:
        return L::F("Elit döneminde {0}. oldun.", m);
    case BadgeKind::CupPodium:
        return L::F("Haftalık Kupa grubunda {0}. oldun.", m);
    case BadgeKind::Invite:
        return L::T(n == 10 ? "On arkadaşını oyuna getirdin." : "Davet arkadaşınla üç yarışı birlikte bitirdiniz.");
    default:
        return ProfileCardView::BadgeText(badge);
    }
}

void AddNumber(Ui::Element& in, std::int32_t value, bool countsUp)
{
    auto* const label = Kit::Number(in, std::to_string(countsUp ? 0 : value), "prof__num");
    if (!countsUp || value < 1)
        return;
    const auto job = std::make_shared<Ui::Job>();
    *job = label->Every(0,
                        [label, value, job, begun = Clock::Frame().Real]
                        {
                            const double way = std::min((Clock::Frame().Real - begun) / CountSeconds, 1.0);
                            label->SetText(std::to_string(RoundHalfEvenToInt(value * (1 - std::pow(1 - way, 3)))));
                            if (way >= 1)
                                job->Cancel();
                        });
}

struct Tile
{
    std::int32_t Value;
    std::int32_t Of; // 0: of no certain number
    std::string_view Icon;
    std::string_view Label;
};
}

ProfileSheet::ProfileSheet(MenuContext& context)
    : MenuSheet(context, "profile-sheet"),
      _editor(SheetElement(), {.ShowTitle = [this](const std::string& badge) { ShowTitle(badge); },
                               .Tell = [this](const std::string& text) { Tell(text); },
                               .Ended = [this] { Refresh(false); }}),
      _turn(context, Find("prof-drag"))
{
    if (!SheetElement())
        return;
    BindBack("prof-back");
    OnClick("prof-rename",
            [this]
            {
                Context.Nav.Get<NickSheet>()->Open(
                    [this]
                    {
                        Refresh(false);
                        Context.Home->RefreshProfile();
                    });
            });
    OnClick("prof-title", [this] { _editor.Begin(ProfileEditor::Tab::Titles); });
    OnClick("prof-edit", [this] { _editor.Begin(ProfileEditor::Tab::Badges); });
    OnClick("prof-league", [this] { Context.Nav.Get<LeagueSheet>()->Open(false); });
    OnClick("prof-bring", [this] { Context.Nav.Get<InviteSheet>()->Open(); });
    SetHidden("prof-bring", !Context.Nav.Get<InviteSheet>());
    _turn.Tapped = [this] { Context.Mascot->Cheer(); };
    SheetElement()->On(Ui::EventKind::GeometryChanged,
                       [this](Ui::UiEvent&)
                       {
                           KeepClear({{"prof-back", 48},
                                      {"prof-id", 120},
                                      {"prof-showcase", 48, -1, 36},
                                      {"prof-editbox", 48, -1, 36},
                                      {"prof-side", -1, 48, 36},
                                      {"prof-drawer", -1, 48, 36},
                                      {"prof-tip", -1, 48}});
                       });
}

void ProfileSheet::Open()
{
    if (!SheetElement())
        return;
    Services::Analytics::Log("profile_open");
    MetaProgress::EvaluateBadges(WorldCount());
    const bool isMoving = !Services::MotionSettings::Reduced();
    SheetElement()->SetClass("prof--enter", isMoving);
    ListenTo<Services::Backend::IWalletService>([this] { ShowLeague(Own()); }); // the last race may be paid only now
    ListenTo<Services::Backend::IClanService>([this] { ShowClan(); });
    Show();
    EnterRoom();
    Refresh(isMoving);
    SheetElement()->After(EnterMs, [this] { SheetElement()->RemoveClass("prof--enter"); });
}

void ProfileSheet::EnterRoom()
{
    _turn.Begin();
    auto* const mascot = Context.Mascot.Get();
    if (!mascot || !Context.Stage)
        return;
    const auto element = PlayerProgress::SelectedElement();
    const auto theme = Services::ElementThemes::Shared().Get(element);
    Context.Stage->EnterRoom();
    if (Context.Sets)
        Context.Sets->Room().Show(element, theme.Primary, false);
    const auto ids = Services::CosmeticEquip::IdsFor(SaveService::State(), static_cast<std::int32_t>(element));
    const auto tints = Services::CosmeticEquip::TintsFor(SaveService::State(), static_cast<std::int32_t>(element));
    mascot->SetElement(element, theme);
    mascot->SetDim(false);
    mascot->SetCosmetics({ids.begin(), ids.end()}, {tints.begin(), tints.end()});
    mascot->ShowVehicle({});
    mascot->ShowFlyer({});
    mascot->Entrance();
    Context.Room->Frame(RoomCamera::Shot::Full, Find("prof-frame"));
    SheetElement()->After(RemeasureMs, [this] { Context.Room->Remeasure(); });
}

void ProfileSheet::Resume()
{
    EnterRoom();
    Refresh(false);
}

void ProfileSheet::Hide()
{
    _editor.End();
    _turn.End();
    _tip.Cancel();
    SetHidden("prof-tip", true);
    MenuSheet::Hide();
}

void ProfileSheet::Back()
{
    if (!_editor.IsOpen())
        return MenuSheet::Back();
    UiSound::Click();
    _editor.End();
}

// ---- What it shows

void ProfileSheet::Refresh(bool countsUp)
{
    const ProfileCard card = Own();
    SetText("prof-name", card.Nick.empty() ? L::T("Adını yaz") + " ›" : card.Nick);
    ShowTitle(_editor.IsOpen() ? _editor.Title() : card.Title);
    ShowClan();
    ShowLeague(card);
    ShowMedals(card);
    ShowNumbers(card, countsUp);
}

void ProfileSheet::ShowTitle(const std::string& badge) const
{
    const bool hasTitle = Core::Meta::ProfileTitles::FromBadge(badge).has_value();
    const std::string text = ProfileCardView::TitleText(badge);
    SetText("prof-title-text", hasTitle || _editor.IsOpen() ? text : L::F("{0} · Unvan seç ›", text));
    SetHidden("prof-title", Core::Meta::Camp::Owed(SaveService::State(), Context.CampOn()));
    if (auto* const title = Find("prof-title"))
        title->SetClass("prof__title--none", !hasTitle);
}

void ProfileSheet::ShowClan() const
{
    auto* const who = Find("prof-id");
    if (!who)
        return;
    if (auto* const old = who->FindClass("prof__clan"))
        old->Remove();
    const auto* const clans = Services::ServiceLocator::TryGet<Services::Backend::IClanService>();
    const auto* const view = clans ? clans->Current() : nullptr;
    if (!view || !view->InClan() || !view->Clan || view->Clan->Flag.empty())
        return;
    const auto& clan = *view->Clan;
    auto* const row = Kit::Box(*who, "prof__clan");
    AddClanFlag(*row, clan.Flag, "prof__clan-flag");
    Kit::Text(*row, clan.Tag.empty() ? clan.Name : clan.Tag + " · " + clan.Name, "prof__clan-text", true);
}

void ProfileSheet::ShowLeague(const ProfileCard& card) const
{
    const std::int32_t league = card.League();
    const bool isTop = league == Rating::LeagueCount - 1;
    const auto showEmblem = [this](std::string_view name, std::int32_t shown)
    {
        if (auto* const emblem = Find(name))
            for (std::int32_t i = 0; i < Rating::LeagueCount; ++i)
                emblem->SetClass(LeagueText::Emblem(i), i == shown);
    };
    showEmblem("prof-league-emblem", league);
    showEmblem("prof-next-emblem", league + 1);
    SetText("prof-league-name", LeagueText::Name(league));
    SetText("prof-league-points", L::F("{0} puan", card.Rating));
    SetHidden("prof-barrow", isTop);
    if (auto* const fill = Find("prof-bar-fill"))
        Kit::SetRatio(*fill, Rating::Progress(card.Rating));
    SetText("prof-goal", LeagueText::ToNext(card.Rating));
    SetText("prof-rule", LeagueText::Rule(&SaveService::State()));
}

void ProfileSheet::ShowMedals(const ProfileCard& card)
{
    auto* const medals = Find("prof-medals");
    if (!medals)
        return;
    medals->Clear();
    for (std::size_t i = 0; i < Core::Meta::ProfileBadges::ShowcaseSize; ++i)
    {
        const std::string badge = i < card.Showcase.size() ? card.Showcase[i] : std::string();
        auto* const medal = medals->Add<Ui::Button>("", "prof__medal fit-ok prof__medal--" + std::to_string(i + 1));
        if (badge.empty())
            Kit::Text(*Kit::Box(*medal, "prof__slot"), "+", "prof__slot-plus");
        else
        {
            Medallion::Build(*medal, badge, "lg");
            Kit::Text(*medal, ProfileCardView::BadgeText(badge), "prof__medal-cap", true);
        }
        Kit::OnClick(*medal, [this, badge]
                     { badge.empty() ? _editor.Begin(ProfileEditor::Tab::Badges) : Tell(StoryOf(badge)); });
    }
}

void ProfileSheet::ShowNumbers(const ProfileCard& card, bool countsUp) const
{
    auto* const stats = Find("prof-stats");
    if (!stats)
        return;
    stats->Clear();
    auto* const wins = Kit::Box(*stats, "cream prof__tile prof__tile--hero");
    AddNumber(*wins, card.Wins, countsUp);
    Kit::Text(*wins, L::N("birincilik", card.Wins), "prof__label", true);
    if (card.Races > 0)
        Kit::Text(*wins, L::F("%{0} kazanma", RoundHalfEvenToInt(card.Wins * 100.0 / card.Races)), "prof__rate");

    const auto& state = SaveService::State();
    std::int32_t trophies = 0;
    for (std::int32_t world = 0; world < WorldCount(); ++world)
        trophies += StoryGates::HasTrophy(state, world) ? 1 : 0;
    auto* const row = Kit::Box(*stats, "prof__statrow fit-grid");
    for (const Tile& shown : {Tile{card.Races, 0, "flag", "yarış"},
                              {card.StoryStars, WorldCount() * StoryGates::AllStars, "star", "yıldız"},
                              {trophies, WorldCount(), "cup", "kupa"}})
    {
        auto* const tile = Kit::Box(*row, "cream prof__tile");
        auto* const number = Kit::Box(*tile, "prof__numrow");
        AddNumber(*number, shown.Value, countsUp);
        if (shown.Of > 0)
            Kit::Number(*number, "/" + std::to_string(shown.Of), "prof__of");
        auto* const words = Kit::Box(*tile, "prof__labelrow");
        Kit::Box(*words, "prof__label-icon prof__label-icon--" + std::string(shown.Icon));
        Kit::Text(*words, shown.Of > 0 ? L::T(shown.Label) : L::N(shown.Label, shown.Value), "prof__label", true);
    }
    row->Child(row->Count() - 1)->AddClass("prof__tile--end");
}

void ProfileSheet::Tell(const std::string& text)
{
    ShowText("prof-tip", text);
    _tip.Cancel();
    _tip = SheetElement()->After(TipMs, [this] { SetHidden("prof-tip", true); });
}
}

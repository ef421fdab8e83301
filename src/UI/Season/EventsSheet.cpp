#include "UI/Season/EventsSheet.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Season/SeasonPremium.h"
#include "Core/Meta/Shop/Cosmetics.h"
#include "Engine/Ui/Image.h"
#include "Engine/Ui/Panel.h"
#include "Kit/Kit.h"
#include "Kit/SafeAreaPadding.h"
#include "Kit/SheetFx.h"
#include "Kit/Texts/CupText.h"
#include "Kit/Texts/TrackText.h"
#include "Kit/UiSound.h"
#include "Runner/Menu/CharacterRoomSet.h"
#include "Runner/Menu/MenuMascot.h"
#include "Runner/RunnerOutfit.h"
#include "Services/Analytics.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "Services/Cosmetics/CosmeticTints.h"
#include "Services/ElementThemes.h"
#include "Services/L.h"
#include "Services/PlayerSettings.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "Track/Story/StoryCatalog.h"
#include "UI/Home/HomeScreen.h"
#include "UI/Home/HomeSets.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Menu/MenuStage.h"
#include "UI/Menu/RoomCamera.h"

namespace Tornik::UI
{
using namespace Services;
using namespace Services::Backend;
namespace SeasonPass = Core::Meta::SeasonPass;
namespace SeasonPremium = Core::Meta::SeasonPremium;

namespace
{
constexpr std::int64_t LookMs = 1000;     // until a new day is seen
constexpr std::int64_t RemeasureMs = 450; // until it stands in the room, dressed

// Panel units.
constexpr float OwnMargin = 48; // of the left part, as the style sheet has it
constexpr float Gutter = 64;
constexpr float LeastBottom = 12;
constexpr float SideTop = 126;
constexpr float SideGap = 12;
constexpr float PlaqueHeight = 150;
constexpr float PlaqueGap = 10;
constexpr float RoadExtra = 94; // of two lanes, besides their rewards: the numbers and the gaps
constexpr float BoxMin = 104;
constexpr float BoxMax = 168;
constexpr float RoadShare = 0.24f; // of the screen's height, with one lane
constexpr float RoadMin = 236;
constexpr float RoadMax = 300;

constexpr std::array<std::string_view, 4> Rarities = {"common", "rare", "epic", "legendary"};

std::int32_t Season()
{
    return std::max(0, SaveService::State().SeasonIndex);
}

// "8 kademe sonra Güneş Gözlüğü"; empty behind the last.
std::string NextGreat(std::int32_t tier)
{
    for (const std::int32_t great : {SeasonPass::MidTier, SeasonPass::LateTier, SeasonPass::Tiers})
        if (great > tier)
        {
            const std::string name = SeasonRoad::NameOf(SeasonPass::RewardFor(Season(), great));
            return great == tier + 1 ? L::F("· sıradaki kademe: {0}", name)
                                     : L::F("· {0} kademe sonra {1}", great - tier, name);
        }
    return {};
}
}

EventsSheet::EventsSheet(MenuContext& context) : MenuSheet(context, "events-sheet"), _turn(context, Find("season-drag"))
{
    if (!SheetElement())
        return;
    Ui::Element& sheet = *SheetElement();
    _road.emplace(
        sheet, [this](Place place) { Tap(place); }, [this] { ClaimBonus(); });
    _goals.emplace(context, sheet);
    _info.emplace(sheet);
    BindBack("events-close");
    OnClick("season-claimall", [this] { ClaimAll(); });
    OnClick("season-tier-buy", _taps.Once([this] { BuyTier(); }));
    _turn.Tapped = [this]
    {
        if (Context.Mascot)
            Context.Mascot->Cheer();
    };
    for (Ui::Element* const element : {&sheet, Find("season-side")})
        if (element)
            element->On(Ui::EventKind::GeometryChanged, [this](Ui::UiEvent&) { Fit(); });
    sheet.Every(LookMs,
                [this]
                {
                    if (IsOpen() && _day != MetaProgress::Today())
                        MetaProgress::SyncLiveOps();
                    Follow();
                });
}

void EventsSheet::Open()
{
    if (!SheetElement() || Track::StoryCatalog::OfTheGame().Worlds().empty())
        return;
    MetaProgress::SyncLiveOps();
    _chosen = {};
    _goals->ShowThisWeek();
    ListenTo<IWalletService>([this] { Follow(); });
    Show();
    EnterRoom();
    Refresh(true);
    Analytics::Log("season_open", {{"tier", SeasonPass::Tier(SaveService::State(), MetaProgress::Config())},
                                   {"claimable", MetaProgress::SeasonClaimable()}});
    _info->OpenOnce();
}

void EventsSheet::OpenGoals()
{
    Open();
    if (IsOpen() && !_info->IsOpen())
        _goals->Open();
}

// Nothing is built anew under a finger unless the pass itself or the day has changed.
void EventsSheet::Follow()
{
    if (!IsOpen() || (_standing == Standing() && _day == MetaProgress::Today()))
        return;
    const bool isNewSeason = _standing.front() != Standing().front();
    _chosen = isNewSeason ? Place() : _chosen;
    Refresh(isNewSeason);
}

void EventsSheet::Resume()
{
    EnterRoom();
    ShowReward();
}

void EventsSheet::Hide()
{
    _turn.End();
    SetHidden("season-info-sheet", true);
    SetHidden("season-goals-sheet", true);
    MenuSheet::Hide();
    if (!Context.Home)
        return;
    Context.Home->RefreshWallet(); // what was taken flew to the character
    Context.Home->RefreshEventsBadge();
}

void EventsSheet::Back()
{
    if (!TeachingBusy())
    {
        MenuSheet::Back();
        return;
    }
    UiSound::Click();
    if (_info->IsOpen())
        _info->Close();
    else
        _goals->Close();
}

bool EventsSheet::TeachingBusy() const
{
    return _info && (_info->IsOpen() || _goals->IsOpen());
}

// ---- The character in its room

void EventsSheet::EnterRoom()
{
    _turn.Begin();
    const auto element = PlayerProgress::SelectedElement();
    const auto theme = ElementThemes::Shared().Get(element);
    if (Context.Stage)
        Context.Stage->EnterRoom();
    if (Context.Sets)
        Context.Sets->Room().Show(element, theme.Primary, false);
    if (Context.Mascot)
    {
        Context.Mascot->SetElement(element, theme);
        Context.Mascot->SetDim(false);
        Context.Mascot->Entrance();
    }
    if (!Context.Room)
        return;
    Context.Room->Frame(RoomCamera::Shot::Full, Find("season-frame"));
    SheetElement()->After(RemeasureMs,
                          [this]
                          {
                              if (IsOpen())
                                  Context.Room->Remeasure();
                          });
}

// On the plaque, and on the character if it can be worn, ridden or flown.
void EventsSheet::ShowReward()
{
    const Place place = _chosen.Tier > 0 ? _chosen : Place{SeasonPass::Tiers, false};
    const auto reward = SeasonRoad::RewardAt(Season(), place);
    const auto* const item = CosmeticCatalog::OfTheGame().Get(reward.CosmeticId);
    SetText("season-plaque-name", SeasonRoad::NameOf(reward));
    const bool isOwned = Core::Meta::Cosmetics::Owns(SaveService::State(), reward.CosmeticId);
    SetText("season-plaque-sub", L::F(place.IsPremium                   ? "Premium · {0}. kademe"
                                      : place.Tier == SeasonPass::Tiers ? "Büyük ödül · {0}. kademe"
                                                                        : "{0}. kademe",
                                      place.Tier) +
                                     (isOwned ? " · " + L::T("sende") : std::string()));
    ShowText("season-plaque-tag", item ? L::T(CosmeticCatalog::RarityName(item->Rarity)) : std::string());
    if (auto* const tag = Find("season-plaque-tag"))
        for (std::size_t i = 0; i < Rarities.size(); ++i)
            tag->SetClass("season__plaque-tag--" + std::string(Rarities[i]),
                          item && static_cast<std::size_t>(item->Rarity) == i);
    if (auto* const icon = Find("season-plaque-icon"))
    {
        icon->Unset(&Ui::Style::BackgroundImage);
        const bool hasPicture = !reward.CosmeticId.empty();
        icon->SetClass("icon--pass", !hasPicture && !reward.BadgeId.empty());
        icon->SetClass("wallet__gem", !hasPicture && reward.BadgeId.empty() && reward.Gems > 0);
        icon->SetClass("wallet__coin", !hasPicture && reward.BadgeId.empty() && reward.Gems < 1);
        if (item && !item->Icon.empty())
            icon->Set(&Ui::Style::BackgroundImage, Ui::Image::Find(item->Icon));
    }
    if (!Context.Mascot)
        return;
    Runner::RunnerOutfit outfit = Runner::RunnerOutfit::OfPlayer(PlayerProgress::SelectedElement());
    const auto slot = item ? static_cast<std::size_t>(item->Slot) : outfit.Ids.size();
    if (slot < outfit.Ids.size())
    {
        outfit.Ids[slot] = item->Id;
        outfit.Tints[slot] = CosmeticTints::Get(0);
    }
    const auto only = [item](Core::Meta::CosmeticSlot wanted)
    { return item && item->Slot == wanted ? std::string_view(item->Id) : std::string_view(); };
    Context.Mascot->SetCosmetics(outfit.Ids, outfit.Tints);
    Context.Mascot->ShowVehicle(only(Core::Meta::CosmeticSlot::Vehicle));
    Context.Mascot->ShowFlyer(only(Core::Meta::CosmeticSlot::Flyer));
}

// ---- How far the player is

// Of which season, how far, and with the premium pass or not.
std::array<std::int32_t, 3> EventsSheet::Standing()
{
    const auto& state = SaveService::State();
    return {state.SeasonIndex, SeasonPass::Tier(state, MetaProgress::Config()),
            SeasonPremium::Owns(state, state.SeasonIndex) ? 1 : 0};
}

void EventsSheet::Refresh(bool scrolls)
{
    _standing = Standing();
    _day = MetaProgress::Today();
    const std::int32_t world = SeasonPass::ThemeFor(Season()).World;
    SetText("events-title", L::F("Sezon {0} · {1}", Season() + 1, TrackText::World(world)));
    if (auto* const title = Find("events-title"))
        for (std::int32_t i = 0; i < SeasonPass::ThemeCount; ++i)
            title->SetClass("season__ribbon--w" + std::to_string(i), i == world);
    const std::int32_t today = MetaProgress::Today();
    SetText("season-days", CupText::BeforeDay(today + SeasonPass::DaysLeft(today, MetaProgress::Config())));
    ShowProgress();
    ShowLastWeek();
    _road->Build(scrolls);
    _goals->Refresh();
    ShowReward();
    Fit();
}

void EventsSheet::ShowProgress() const
{
    const auto& state = SaveService::State();
    const auto& config = MetaProgress::Config();
    const std::int32_t tier = SeasonPass::Tier(state, config);
    const auto [into, need] = SeasonPass::IntoTier(state, config);
    const bool isFull = tier >= SeasonPass::Tiers;
    SetText("season-tier", std::to_string(tier));
    SetText("season-tier-next", isFull ? "+" + std::to_string(config.SeasonBonusCoins) : std::to_string(tier + 1));
    if (auto* const step = Find("season-tier-next"))
        step->SetClass("season__tier-next--bonus", isFull);
    if (auto* const fill = Find("season-fill"))
        Kit::SetRatio(*fill, static_cast<float>(into) / static_cast<float>(std::max(need, 1)));
    SetText("season-points", L::F("{0} / {1}", into, need));
    SetText("season-next", isFull
                               ? L::F("· her {0} puanda +{1} coin", config.SeasonBonusPoints, config.SeasonBonusCoins)
                               : NextGreat(tier));
    const std::int32_t claimable = MetaProgress::SeasonClaimable();
    SetHidden("season-claimall", claimable < 2); // one is taken where it lies
    SetText("season-claimall-count", std::to_string(claimable));
}

void EventsSheet::ShowLastWeek() const
{
    const auto& state = SaveService::State();
    SetHidden("season-lane-lock", SeasonPremium::Owns(state, state.SeasonIndex));
    const std::int32_t factor = MetaProgress::CatchUpFactor();
    ShowText("season-catchup", factor > 1 ? L::F("{0}x puan", factor) : std::string());
    SetHidden("season-tier-buy", !MetaProgress::CanBuyPassTier());
    SetText("season-tier-buy-text", _isBuying ? "…" : L::T("KADEME AL"));
}

// The road takes what the column above it leaves.
void EventsSheet::Fit()
{
    auto* const side = Find("season-side");
    if (!side || !side->Panel())
        return;
    const Ui::Edges insets = SafeAreaPadding::Insets(side->Panel());
    const float height = SheetElement()->LayoutRect().Height;
    const float margin = SafeAreaPadding::SideMargin(insets);
    const float bottom = std::max(insets.Bottom + 8, LeastBottom);
    const float right = std::max(margin, Gutter);
    float road = std::clamp(height * RoadShare, RoadMin, RoadMax);
    float box = -1;
    if (SeasonPremium::Ready(Season()))
    {
        const float room = height - SideTop - bottom - SideGap - side->LayoutRect().Height - RoadExtra;
        box = std::clamp(room / 2, BoxMin, BoxMax);
        road = 2 * box + RoadExtra;
    }
    if (!(road > 0)) // nothing is laid out yet
        return;
    _road->SetLanes(box);
    const auto place = [this](const char* name, auto property, float value)
    {
        if (auto* const element = Find(name))
            element->Set(property, value);
    };
    place("season-roadbox", &Ui::Style::Bottom, bottom);
    place("season-roadbox", &Ui::Style::Height, road);
    place("season-side", &Ui::Style::Right, right);
    place("season-side", &Ui::Style::Bottom, bottom + road + SideGap);
    place("season-plaque", &Ui::Style::Bottom, bottom);
    place("season-frame", &Ui::Style::Bottom, bottom + PlaqueHeight + PlaqueGap);
    place("season-topright", &Ui::Style::Right, margin);
    place("season-cells", &Ui::Style::PaddingRight, right);
    for (const char* const name : {"events-close", "season-title", "season-plaque", "season-frame", "season-roadbox"})
        place(name, &Ui::Style::MarginLeft, margin - OwnMargin);
    for (const char* const name : {"season-goals", "season-info-panel"})
        place(name, &Ui::Style::MarginRight, margin - OwnMargin);
}
}

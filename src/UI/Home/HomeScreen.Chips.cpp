#include <algorithm>
#include <utility>

#include "Core/Meta/News/NewsFeed.h"
#include "Core/Meta/Season/DailyLogin.h"
#include "Core/Meta/Season/SeasonPass.h"
#include "Core/Meta/Shop/ShopNews.h"
#include "Core/Meta/Shop/ShopView.h"
#include "Core/Meta/Shop/WheelOutlook.h"
#include "Core/Meta/Story/ModeLocks.h"
#include "Kit/Kit.h"
#include "Kit/Painted/RingGauge.h"
#include "Kit/Painted/WheelDisc.h"
#include "Kit/SheetFx.h"
#include "Kit/Texts/CupText.h"
#include "Kit/Texts/WheelText.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "Services/L.h"
#include "Services/NewsService.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "UI/Home/HomeScreen.h"

// What waits at the places to go to, or how long until something does.
namespace Tornik::UI
{
using Core::Meta::WheelNext;
using Core::Meta::WheelNextKind;
using Services::MetaProgress;
using Services::SaveService;
using Services::ServiceLocator;
namespace ModeLocks = Core::Meta::ModeLocks;
namespace SeasonPass = Core::Meta::SeasonPass;

namespace
{
constexpr std::int64_t TimerMs = 30'000;
constexpr std::int64_t LookMs = 1000; // until a new day is seen

std::string TimerText(const WheelNext& next)
{
    if (next.Kind == WheelNextKind::Pending)
        return {};
    return next.Kind == WheelNextKind::WeekDone ? CupText::Left(MetaProgress::Week(), true)
                                                : L::F("{0}/{1}", next.Stars, next.Target) + "<color=#F0B034>★</color>";
}
}

void HomeScreen::InitChips()
{
    if (auto* const icon = _root.Find("wheel-chip-icon"))
    {
        _wheel = icon->Add<WheelDisc>(true);
        _wheel->AddClass("wheel-disc--mini");
        icon->Add<WheelPointer>();
    }
    if (auto* const tier = _root.Find("events-tier"))
    {
        _passRing = tier->Insert<RingGauge>(0);
        _passRing->AddClass("home__passtier-ring");
        _passRing->SetLineWidth(14);
        tier->On(Ui::EventKind::StyleResolved,
                 [this, tier](Ui::UiEvent&)
                 {
                     _passRing->SetFillColor(tier->CustomColor("--ring-fill").value_or(_passRing->FillColor()));
                     _passRing->SetTrackColor(tier->CustomColor("--ring-track").value_or(_passRing->TrackColor()));
                 });
    }
    _root.Every(TimerMs, [this] { RefreshChips(); });
    _day = MetaProgress::Today();
    _root.Every(LookMs, [this] { FollowDay(); });
}

// A phone may lie there overnight.
void HomeScreen::FollowDay()
{
    const std::int32_t today = MetaProgress::Today();
    if (std::exchange(_day, today) == today)
        return;
    MetaProgress::SyncLiveOps();
    RefreshAll();
}

void HomeScreen::RefreshChips()
{
    RefreshWheelChip();
    RefreshDailyChip();
}

void HomeScreen::SetTimer(std::string_view label, std::string_view text) const
{
    SetText(label, text);
    SetHidden(label, text.empty());
}

void HomeScreen::SetBadge(std::string_view label, std::int32_t count) const
{
    Kit::SetBadge(_root.Find<Ui::Label>(label), count, true);
}

void HomeScreen::RefreshWheelChip()
{
    if (!Offered("wheel-chip"))
        return;
    const auto& state = SaveService::State();
    const WheelNext next = Core::Meta::WheelOutlook::Of(state, MetaProgress::Week(), MetaProgress::Config());
    SetBadge("wheel-badge", next.Kind == WheelNextKind::Pending ? next.Count : 0);
    SetTimer("wheel-chip-timer", _isCampMode ? std::string() : TimerText(next));
    if (!_wheel || _wheelTier == next.Tier)
        return;
    _wheelTier = next.Tier;
    _wheel->SetSlices(WheelText::SlicesOf(next.Tier));
}

void HomeScreen::RefreshDailyChip() const
{
    if (!Offered("daily-chip"))
        return;
    const std::int32_t waiting = MetaProgress::LoginWaiting();
    SetBadge("daily-chip-badge", _isCampMode ? 0 : waiting);
    const std::int32_t next =
        Core::Meta::DailyLogin::NextGiftDay(SaveService::State(), MetaProgress::Today(), MetaProgress::Config());
    SetTimer("daily-chip-timer", waiting > 0 || _isCampMode ? std::string() : CupText::UntilDay(next, true));
}

void HomeScreen::RefreshShopBadge() const
{
    auto* const badge = Offered("shop") ? _root.Find<Ui::Label>("shop-badge") : nullptr;
    if (!badge)
        return;
    const auto& state = SaveService::State();
    const std::int32_t today = MetaProgress::Today();
    const auto catalog = Services::CosmeticCatalog::OfTheShop().Rules();
    const bool isNew =
        !ModeLocks::QuietBadges(state) && Core::Meta::ShopNews::ShowcaseFresh(state.ShopSeenDay, today) &&
        Core::Meta::ShopNews::Badge(state, today,
                                    Core::Meta::ShopView::Local(state, today, MetaProgress::Week(), catalog), catalog);
    badge->SetText(L::T("YENİ"));
    badge->SetClass("hidden", !isNew);
    if (isNew)
        SheetFx::Pulse(badge);
}

void HomeScreen::InitNews()
{
    if (auto* const news = ServiceLocator::TryGet<Services::NewsService>())
    {
        _news = news->Changed().Subscribe([this] { RefreshNewsDot(); });
        news->RefreshIfDue();
    }
    RefreshNewsDot();
}

void HomeScreen::RefreshNewsDot() const
{
    const auto* const news = ServiceLocator::TryGet<Services::NewsService>();
    SetHidden("news-dot", !news || !Core::Meta::NewsFeed::Dot(SaveService::State(), news->Active()));
}

void HomeScreen::RefreshEventsBadge() const
{
    if (!Offered("events"))
        return;
    const auto& state = SaveService::State();
    const auto& config = MetaProgress::Config();
    SetBadge("events-badge", ModeLocks::QuietBadges(state) ? 0 : MetaProgress::SeasonClaimable());
    SetText("events-tier-num", std::to_string(SeasonPass::Tier(state, config)));
    const auto [into, need] = SeasonPass::IntoTier(state, config);
    if (_passRing)
        _passRing->SetFraction(static_cast<float>(into) / static_cast<float>(std::max(need, 1)));
}
}

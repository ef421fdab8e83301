#include "UI/Rewards/DailySheet.h"

#include <algorithm>
#include <vector>

#include "Base/Dates.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Season/SeasonPass.h"
#include "Core/Meta/Shop/Cosmetics.h"
#include "Core/Meta/Story/ModeLocks.h"
#include "Core/Meta/Wallet/AdRules.h"
#include "Engine/Ui/Image.h"
#include "Kit/Kit.h"
#include "Kit/Texts/ItemNames.h"
#include "Services/Backend/IWalletService.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "Services/L.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "UI/Ads/AdGate.h"
#include "UI/Home/HomeScreen.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Rewards/Earnings.h"

namespace Tornik::UI
{
using namespace Services;
using namespace Services::Backend;
namespace AdRules = Core::Meta::AdRules;
namespace DailyLogin = Core::Meta::DailyLogin;
namespace SeasonPass = Core::Meta::SeasonPass;

namespace
{
constexpr std::int32_t WeekDays = 7;
constexpr std::int64_t LookMs = 1000; // until a new day is seen

std::string ItemName(std::string_view id)
{
    return ItemNames::Name(id);
}

void ShowItem(Ui::Element& on, std::string_view id)
{
    const auto* const item = ItemNames::Definition(id);
    if (item && !item->Icon.empty())
        on.Set(&Ui::Style::BackgroundImage, Ui::Image::Find(item->Icon));
}

void AddAmount(Ui::Element& in, std::int32_t value, bool isGems, bool isSmall)
{
    auto* const amount = Kit::Box(in, isSmall ? "daily__amount daily__amount--small" : "daily__amount");
    Kit::Box(*amount, isGems ? "daily__gem" : "daily__coin");
    Kit::Number(*amount, std::to_string(value), "daily__amount-value");
}

std::string TextOf(const Core::Meta::LoginReward& reward)
{
    if (!reward.Item.empty())
        return ItemName(reward.Item);
    if (reward.Gems > 0 && reward.Coins > 0)
        return L::F("{0} gem + {1} coin", reward.Gems, reward.Coins);
    return reward.Gems > 0 ? L::N("{0} gem", reward.Gems) : L::N("{0} coin", reward.Coins);
}
}

DailySheet::DailySheet(MenuContext& context) : MenuSheet(context, "daily-sheet")
{
    BindBack("daily-close");
    OnClick("daily-claim", [this] { Claim(); });
    OnClick("daily-road-watch", [this] { Watch(); });
    if (SheetElement())
        SheetElement()->Every(LookMs, [this] { Follow(); });
}

void DailySheet::OpenIfDue()
{
    if (MetaProgress::CanClaimLogin() && !Core::Meta::ModeLocks::QuietBadges(SaveService::State()))
        Open();
}

void DailySheet::Open()
{
    if (!SheetElement())
        return;
    Refresh();
    Show();
    ListenTo<IWalletService>([this] { Follow(); });
    ListenTo<IAdsService>([this] { ShowRoad(); });
    if (auto* const wallet = ServiceLocator::TryGet<IWalletService>())
        wallet->Sync();
}

// While the sheet is open the backend may know of another calendar, and the night may pass.
void DailySheet::Follow()
{
    if (!IsOpen())
        return;
    const auto now = DailyLogin::Peek(SaveService::State(), MetaProgress::Today(), MetaProgress::Config());
    if (now.Got != _view.Got || now.SeasonDay != _view.SeasonDay || now.Season != _view.Season)
        Refresh();
}

// What was taken shows as it was when it was taken.
DailySheet::LoginReward DailySheet::RewardOf(std::int32_t gift) const
{
    return DailyLogin::RewardFor(_view.Season, gift, _hasItem && !DailyLogin::Has(_view.Got, DailyLogin::ItemGift));
}

void DailySheet::Refresh()
{
    const auto& state = SaveService::State();
    _view = DailyLogin::Peek(state, MetaProgress::Today(), MetaProgress::Config());
    _open = DailyLogin::Claimable(_view.Got, _view.SeasonDay);
    _hasItem = Core::Meta::Cosmetics::Owns(state, DailyLogin::ItemFor(_view.Season));
    if (auto* const grid = Find("daily-grid"))
    {
        grid->Clear();
        for (std::int32_t first = 1; first <= DailyLogin::Gifts; first += WeekDays)
        {
            auto* const row = Kit::Box(*grid, "daily__row fit-grid");
            row->SetClass("daily__row--last", first + WeekDays > DailyLogin::Gifts);
            for (std::int32_t day = 0; day < WeekDays; ++day)
                AddTile(*row, first + day);
        }
    }
    SetText("daily-count", L::F("{0} / {1}", DailyLogin::Count(_view.Got), DailyLogin::Gifts));
    const std::int32_t waiting = DailyLogin::Count(_open);
    const auto& config = MetaProgress::Config();
    const std::int32_t last = // day of the season: its gift has no day after it
        SeasonPass::FirstDay(_view.Season + 1, config) - SeasonPass::FirstDay(_view.Season, config);
    const bool isLastNear =
        last <= DailyLogin::Gifts && _view.SeasonDay >= last - 1 && !DailyLogin::Has(_view.Got, last);
    SetText("daily-note", waiting > 1  ? L::N("{0} hediye seni bekliyor", waiting)
                          : isLastNear ? L::F("{0}. günün hediyesi yalnız o gün alınır", last)
                                       : L::T("Hediyeler bir gün daha bekler · daha eskisi kaçar"));
    ShowClaim();
    ShowFeature();
    ShowRoad();
}

void DailySheet::AddTile(Ui::Element& row, std::int32_t gift)
{
    const LoginReward reward = RewardOf(gift);
    const bool isTaken = DailyLogin::Has(_view.Got, gift);
    const bool isMissed = DailyLogin::Missed(_view.Got, _view.SeasonDay, gift);
    const bool isOpen = DailyLogin::Has(_open, gift);
    const bool isNext = gift == DailyLogin::First(_open);
    auto* const tile = Kit::Box(row, "daily__tile");
    tile->SetClass("daily__tile--end", gift % WeekDays == 0);
    tile->SetClass("daily__tile--done", isTaken);
    tile->SetClass("daily__tile--missed", isMissed);
    tile->SetClass("daily__tile--next", isNext);
    tile->SetClass("daily__tile--waiting", isOpen && !isNext);
    tile->SetClass("daily__tile--week", gift % WeekDays == 0 && gift < DailyLogin::Gifts);
    tile->SetClass("daily__tile--last", gift == DailyLogin::Gifts);
    tile->SetClass("daily__tile--item", !reward.Item.empty());
    Kit::Number(*tile, std::to_string(gift), "daily__tile-day");
    auto* const body = Kit::Box(*tile, "daily__tile-body");
    if (!reward.Item.empty())
        ShowItem(*Kit::Box(*body, "daily__tile-art"), reward.Item);
    if (reward.Gems > 0)
        AddAmount(*body, reward.Gems, true, false);
    if (reward.Coins > 0)
        AddAmount(*body, reward.Coins, false, reward.Gems > 0);
    if (isTaken)
        Kit::Box(*tile, "daily__tile-check");
    // Nobody missed a gift of the days before they came.
    const std::int64_t day = std::int64_t{MetaProgress::Today()} - _view.SeasonDay + gift;
    if (isMissed && day >= SaveService::State().InstallUnix / Dates::DaySeconds)
        Kit::Text(*tile, L::T("kaçtı"), "daily__tile-missed");
    if (isOpen)
    {
        tile->AddClass("focus-skip"); // the button takes it, too
        tile->SetPickable(true);
        Kit::OnClick(*tile, [this] { Claim(); });
    }
}

// All that waits is taken at once, and the button tells what that is.
void DailySheet::ShowClaim()
{
    const bool isAny = _open != 0;
    SetHidden("daily-claim", !isAny);
    SetHidden("daily-later", isAny);
    for (const auto& [button, isFirst] : {std::pair{"daily-claim", isAny}, {"daily-close", !isAny}})
        if (auto* const found = Find(button))
            found->SetClass("focus-default", isFirst);
    if (!isAny)
    {
        const std::int32_t next = _view.SeasonDay + 1;
        SetText("daily-later", next > DailyLogin::Gifts ? L::T("Bu sezonun takvimi bitti; yeni takvim sezonla gelir.")
                                                        : L::F("Sıradaki hediye yarın · {0}", TextOf(RewardOf(next))));
        return;
    }
    LoginReward all;
    for (std::int32_t gift = 1; gift <= DailyLogin::Gifts; ++gift)
        if (DailyLogin::Has(_open, gift))
        {
            const LoginReward reward = RewardOf(gift);
            all.Coins += reward.Coins;
            all.Gems += reward.Gems;
            all.Item = reward.Item.empty() ? all.Item : reward.Item;
        }
    SetText("daily-claim-text", L::T("AL"));
    auto* const gifts = Find("daily-claim-gifts");
    if (!gifts)
        return;
    gifts->Clear();
    if (!all.Item.empty())
    {
        ShowItem(*Kit::Box(*gifts, "daily__claim-icon"), all.Item);
        if (all.Gems + all.Coins == 0)
            Kit::Text(*gifts, L::T("MADALYA"));
    }
    for (const auto& [amount, icon] : {std::pair{all.Gems, "wallet__gem"}, {all.Coins, "wallet__coin"}})
        if (amount > 0)
        {
            Kit::Box(*gifts, "daily__claim-icon")->AddClass(icon);
            Kit::Text(*gifts, std::to_string(amount), "daily__claim-value");
        }
    if (auto* const button = Find("daily-claim"))
        button->SetClass("daily__claim--many", gifts->All("daily__claim-icon").size() > 1);
}

void DailySheet::ShowFeature() const
{
    const std::string_view item = DailyLogin::ItemFor(_view.Season);
    if (auto* const art = Find("daily-feature-art"))
        ShowItem(*art, item);
    SetText("daily-feature-tag", L::F("{0}. GÜN", DailyLogin::ItemGift));
    SetText("daily-feature-name", ItemName(item));
    const bool isGone = !_hasItem && DailyLogin::Missed(_view.Got, _view.SeasonDay, DailyLogin::ItemGift);
    SetText("daily-feature-meta", L::T(_hasItem ? "Sende · bu sezonun madalyası"
                                       : isGone ? "Günü geçti"
                                                : "Sezona özel · satılmaz"));
    SetHidden("daily-feature-left", isGone); // or the days that are left would promise it
    if (auto* const feature = Find("daily-feature"))
        feature->SetClass("daily__feature--gone", isGone);
    SetText("daily-feature-left",
            L::N("Sezonun bitmesine {0} gün", // whole ones, as the season counts them
                 std::max(SeasonPass::DaysLeft(MetaProgress::Today(), MetaProgress::Config()) - 1, 1)));
}

void DailySheet::Claim()
{
    const SaveTogether together;
    Earnings earned;
    std::string item;
    while (const auto reward = MetaProgress::TryClaimLogin())
    {
        earned.Coins += reward->Coins;
        earned.Gems += reward->Gems;
        item = reward->Item.empty() ? item : reward->Item;
    }
    const std::string money = earned.Text();
    const std::string won = item.empty() ? std::string() : L::F("{0} senin!", ItemName(item));
    Context.Toast(won + (won.empty() || money.empty() ? "" : " · ") + money);
    earned.Fly(Context, Find("daily-claim"));
    Refresh();
    if (Context.Home)
        Context.Home->RefreshDailyChip();
}

// ---- The road of ads

void DailySheet::ShowRoad()
{
    const bool isThere = AdGate::Shows();
    SetHidden("daily-road", !isThere);
    SetHidden("daily-feature", isThere);
    auto* const steps = Find("daily-road-steps");
    if (!isThere || !steps)
        return;
    const std::int32_t watched = AdRules::RoadSteps - AdGate::Left(AdKind::Road);
    steps->Clear();
    for (std::int32_t i = 0; i < AdRules::RoadSteps; ++i)
    {
        const AdRules::Reward reward = AdRules::RoadReward(i);
        auto* const step = Kit::Box(*steps, "daily__step");
        step->SetClass("daily__step--done", i < watched);
        step->SetClass("daily__step--next", i == watched);
        Kit::Number(*step, std::to_string(i + 1), "daily__step-n");
        Kit::Box(*step, reward.Gems > 0 ? "daily__gem" : "daily__coin");
        Kit::Text(*step, reward.Gems > 0 ? L::N("{0} gem", reward.Gems) : L::N("{0} coin", reward.Coins),
                  "daily__step-text", true);
        if (i == watched)
            Kit::Text(*step, L::T("SIRADA"), "daily__step-next", true);
        else
            Kit::Box(*step, i < watched ? "daily__step-check" : "daily__step-lock");
    }
    const bool isDone = watched >= AdRules::RoadSteps;
    SetHidden("daily-road-watch", isDone);
    SetHidden("daily-road-later", !isDone);
    SetText("daily-road-later", L::T("Yol bitti · yarın yeniden"));
    const AdRules::Reward next = AdRules::RoadReward(watched);
    SetText("daily-road-watch-text", L::T("İZLE ·"));
    SetText("daily-road-watch-value", std::to_string(next.Gems > 0 ? next.Gems : next.Coins));
    if (auto* const icon = Find("daily-road-watch-icon"))
        icon->SetClass("daily__road-icon--gem", next.Gems > 0);
}

void DailySheet::Watch()
{
    if (AdGate::Busy())
        return;
    AdGate::Watch(Context, AdKind::Road, {},
                  [this](const AdReward& reward)
                  {
                      if (reward.Outcome == AdOutcome::Paid)
                      {
                          const Earnings earned{reward.Coins, reward.Gems};
                          Context.Toast(earned.Text());
                          earned.Fly(Context, Find("daily-road-watch"));
                      }
                      if (IsOpen())
                          ShowRoad();
                  });
}
}

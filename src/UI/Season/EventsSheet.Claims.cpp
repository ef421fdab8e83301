#include "UI/Season/EventsSheet.h"
#include "Core/Meta/Cups/LiveCupMirror.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Season/SeasonPremium.h"
#include "Core/Meta/Story/ModeLocks.h"
#include "Kit/Kit.h"
#include "Runner/Menu/MenuMascot.h"
#include "Services/Analytics.h"
#include "Services/L.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "UI/Home/HomeScreen.h"
#include "UI/Lobby/LobbyScreen.h"
#include "UI/Lobby/RoomText.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Rewards/Earnings.h"

// What the player takes, buys and begins from the season's screen.
namespace Tornik::UI
{
using namespace Services;
using namespace Services::Backend;
namespace ModeLocks = Core::Meta::ModeLocks;
namespace SeasonPremium = Core::Meta::SeasonPremium;

// Takes the reward if it can be taken, else shows it.
void EventsSheet::Tap(Place place)
{
    if (Claim(place))
    {
        Refresh(false);
        return;
    }
    _chosen = place;
    ShowReward();
}

bool EventsSheet::Claim(Place place)
{
    const auto reward =
        place.IsPremium ? MetaProgress::TryClaimPremiumTier(place.Tier) : MetaProgress::TryClaimSeasonTier(place.Tier);
    if (!reward)
        return false;
    if (!reward->CosmeticId.empty())
        _chosen = place;
    Tell(*reward);
    return true;
}

void EventsSheet::Tell(const SeasonRoad::Reward& reward) const
{
    const Earnings earned{reward.Coins, reward.Gems};
    const std::string money = earned.Text();
    earned.Fly(Context, Find("season-side"), Find("season-frame"));
    if (!reward.CosmeticId.empty())
    {
        if (Context.Mascot)
            Context.Mascot->Cheer();
        Context.Toast(L::F("{0} senin!", SeasonRoad::NameOf(reward)));
    }
    else if (!reward.BadgeId.empty())
        Context.Toast(money.empty() ? L::T("Sezon rozeti profilinde")
                                    : L::T("Unvan ve çerçeve profilinde") + " · " + money);
    else
        Context.Toast(reward.Duplicate ? L::F("Zaten sendeydi: {0}", money) : money);
}

void EventsSheet::ClaimBonus()
{
    const Earnings earned{.Coins = MetaProgress::ClaimSeasonBonus()};
    if (earned.Coins <= 0)
        return;
    earned.Fly(Context, Find("season-side"), Find("season-frame"));
    Context.Toast(earned.Text());
    Refresh(false);
}

void EventsSheet::ClaimAll()
{
    const MetaProgress::PassClaim claim = MetaProgress::ClaimAllSeason();
    if (claim.Rewards == 0)
        return;
    const Earnings earned{claim.Coins, claim.Gems};
    earned.Fly(Context, Find("season-claimall"), Find("season-frame"));
    if (!claim.Cosmetics.empty())
    {
        _chosen = SeasonRoad::PlaceOf(SaveService::State().SeasonIndex, claim.Cosmetics.back());
        if (Context.Mascot)
            Context.Mascot->Cheer();
    }
    const std::string money = earned.Text();
    Context.Toast(L::F("{0} alındı", L::N("{0} ödül", claim.Rewards)) + (money.empty() ? "" : " · " + money));
    Refresh(false);
}

void EventsSheet::BuyTier()
{
    if (_isBuying)
        return;
    const auto wallet = MetaProgress::Wallet();
    if (!wallet.CanAffordGems(SeasonPremium::TierBuyGems))
    {
        Context.Toast(L::F("Gem yetmiyor · {0} eksik", SeasonPremium::TierBuyGems - wallet.Gems()));
        return;
    }
    _isBuying = true;
    ShowLastWeek();
    MetaProgress::BuyPassTier(
        [this, alive = Ref<Ui::Element>(SheetElement())](BuyResult result)
        {
            if (alive)
                TierBought(result);
        });
}

void EventsSheet::TierBought(BuyResult result)
{
    _isBuying = false;
    if (Context.Home)
        Context.Home->RefreshWallet();
    const std::int32_t tier = Core::Meta::SeasonPass::Tier(SaveService::State(), MetaProgress::Config());
    Context.Toast(result == BuyResult::Ok        ? L::F("{0}. kademe açıldı", tier)
                  : result == BuyResult::Funds   ? L::T("Gem yetmiyor")
                  : result == BuyResult::Offline ? L::T("İnternet bağlantısı gerekiyor")
                                                 : L::T("Satın alma şu an olmadı, biraz sonra dene"));
    if (IsOpen())
        Refresh(false);
}

void EventsSheet::StartCup(MenuContext& context)
{
    if (!context.Lobby)
        return;
    if (auto* const season = context.Nav.Get<EventsSheet>(); season && season->IsOpen())
        season->Hide();
    const auto& state = SaveService::State();
    const auto& config = MetaProgress::Config();
    const std::int32_t week = MetaProgress::Week();
    if (!ModeLocks::LeagueOpen(state))
    {
        context.OpenStory();
        return;
    }
    if (!ModeLocks::CupOpen(state, week, config))
    {
        context.Toast(RoomText::For("cup_locked"));
        return;
    }
    const auto cup = Core::Meta::LiveCupMirror::Current(state, week, config);
    if (cup.Used >= cup.Max)
    {
        context.Toast(RoomText::For("no_entries"));
        return;
    }
    Analytics::Log("cup_search", {{"used", cup.Used}, {"stars", ModeLocks::CupStars(state, week)}});
    context.Lobby->OpenCupMatch();
}
}

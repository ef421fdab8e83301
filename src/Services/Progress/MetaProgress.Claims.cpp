#include "Services/Progress/MetaProgress.h"

#include <algorithm>
#include <utility>

#include "Core/Meta/Season/SeasonRollover.h"
#include "Core/Meta/Story/FirstSteps.h"
#include "Core/Meta/Story/ItemAlbum.h"
#include "Core/Meta/Wallet/RewardKeys.h"
#include "Services/Analytics.h"
#include "Services/Answer.h"
#include "Services/LiveConfigService.h"
#include "Services/Progress/Booking.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"

namespace Tornik::Services
{
using namespace Core::Meta;
using Backend::BuyResult;
using Backend::IWalletService;
using Progress::Booking;

namespace
{
std::int32_t s_tiersOnTheWay = 0; // purchases without an answer yet

// What the backend has been paid for counts, also when its first answer was lost, and after the season's end.
void TakePaidTiers(std::int32_t season, std::int32_t paid, std::int32_t bought)
{
    MetaState& state = SaveService::State();
    const std::int32_t now = state.SeasonIndex;
    if (now != season)
        LeftSeasons::GoTo(state, season);
    state.TierAsked = s_tiersOnTheWay > 0;
    const std::int32_t known = state.TiersBought;
    while (state.TiersBought < std::min(paid, SeasonPass::Tiers))
    {
        SeasonPremium::AddBoughtTier(state, MetaProgress::Config());
        Analytics::Log("pass_tier_buy",
                       {{"season", season}, {"tier", SeasonPass::Tier(state, MetaProgress::Config())}});
    }
    if (now > season && state.TiersBought > known)
    {
        Booking booking;
        SeasonRollover::Close(state, season, booking.Purse, MetaProgress::Config(), booking.Grants);
        booking.ClaimGrants();
    }
    if (bought >= 0)
        state.TiersBought = bought;
    if (now != season)
        LeftSeasons::GoTo(state, now);
}
}

std::optional<LoginReward> MetaProgress::TryClaimLogin()
{
    MetaState& state = SaveService::State();
    Booking booking;
    const auto reward = DailyLogin::TryClaim(state, booking.Purse, Today(), Config());
    if (!reward)
        return {};
    booking.Claim(ClaimKinds::Login, RewardKeys::Login(state.CalSeason, reward->Day), reward->Item);
    SaveService::Save();
    Analytics::Log("reward_claimed",
                   {{"kind", "daily_login"}, {"day", reward->Day}, {"coins", reward->Coins}, {"gems", reward->Gems}});
    return reward;
}
bool MetaProgress::CanClaimLogin()
{
    return DailyLogin::CanClaim(SaveService::State(), Today(), Config());
}
std::int32_t MetaProgress::LoginWaiting()
{
    return DailyLogin::Available(SaveService::State(), Today(), Config());
}
std::int32_t MetaProgress::LoginDay()
{
    return DailyLogin::NextGift(SaveService::State(), Today(), Config());
}

bool MetaProgress::TryClaimGoal(std::int32_t goal)
{
    Booking booking;
    if (!WeeklyGoals::TryClaim(SaveService::State(), Goals(), goal, GoalWeek(), booking.Purse, Config(),
                               booking.Grants))
        return false;
    booking.ClaimGrants();
    SaveService::Save();
    Analytics::Log("reward_claimed", {{"kind", "weekly_goal"}, {"index", goal}});
    return true;
}

std::optional<SeasonTierReward> MetaProgress::TryClaimSeasonTier(std::int32_t tier)
{
    MetaState& state = SaveService::State();
    Booking booking;
    const auto reward = SeasonPass::TryClaim(state, booking.Purse, tier, Config());
    if (!reward)
        return {};
    booking.Claim(ClaimKinds::Pass, RewardKeys::Pass(state.SeasonIndex, tier), reward->CosmeticId);
    SaveService::Save();
    Analytics::Log("reward_claimed", {{"kind", "season_tier"}, {"tier", tier}, {"duplicate", reward->Duplicate}});
    return reward;
}

std::optional<PremiumReward> MetaProgress::TryClaimPremiumTier(std::int32_t tier)
{
    MetaState& state = SaveService::State();
    Booking booking;
    const auto reward = SeasonPremium::TryClaim(state, booking.Purse, tier, Config());
    if (!reward)
        return {};
    booking.Claim(ClaimKinds::PassPremium, RewardKeys::PassPremium(state.SeasonIndex, tier), reward->CosmeticId);
    SaveService::Save();
    Analytics::Log("reward_claimed", {{"kind", "premium_tier"}, {"tier", tier}, {"duplicate", reward->Duplicate}});
    return reward;
}

MetaProgress::PassClaim MetaProgress::ClaimAllSeason()
{
    MetaState& state = SaveService::State();
    Booking booking;
    PassClaim claim;
    const auto take = [&](const std::optional<SeasonTierReward>& reward, std::string_view kind, std::string key)
    {
        if (!reward)
            return;
        ++claim.Rewards;
        claim.Coins += reward->Coins;
        claim.Gems += reward->Gems;
        if (!reward->CosmeticId.empty())
            claim.Cosmetics.push_back(reward->CosmeticId);
        booking.Grants.push_back(reward->ToGrant(kind, std::move(key)));
    };
    for (std::int32_t tier = 1; tier <= SeasonPass::Tiers; ++tier)
        take(SeasonPass::TryClaim(state, booking.Purse, tier, Config()), ClaimKinds::Pass,
             RewardKeys::Pass(state.SeasonIndex, tier));
    for (std::int32_t tier = 1; tier <= SeasonPass::Tiers; ++tier)
        take(SeasonPremium::TryClaim(state, booking.Purse, tier, Config()), ClaimKinds::PassPremium,
             RewardKeys::PassPremium(state.SeasonIndex, tier));
    const std::int32_t pending = SeasonPass::BonusPending(state, Config());
    if (const std::int64_t coins = SeasonPass::ClaimBonus(state, booking.Purse, Config(), booking.Grants); coins > 0)
    {
        claim.Rewards += pending;
        claim.Coins += coins;
    }
    if (claim.Rewards == 0)
        return claim;
    booking.ClaimGrants();
    SaveService::Save();
    Analytics::Log("reward_claimed",
                   {{"kind", "season_all"}, {"count", claim.Rewards}, {"coins", claim.Coins}, {"gems", claim.Gems}});
    return claim;
}

std::int64_t MetaProgress::ClaimSeasonBonus()
{
    Booking booking;
    const std::int64_t coins = SeasonPass::ClaimBonus(SaveService::State(), booking.Purse, Config(), booking.Grants);
    if (coins <= 0)
        return 0;
    booking.ClaimGrants();
    SaveService::Save();
    Analytics::Log("reward_claimed", {{"kind", "season_bonus"}, {"coins", coins}});
    return coins;
}

std::int32_t MetaProgress::SeasonClaimable()
{
    return SeasonPass::ClaimableCount(SaveService::State(), Config()) + PremiumClaimable();
}
std::int32_t MetaProgress::PremiumClaimable()
{
    return SeasonPremium::ClaimableCount(SaveService::State(), Config());
}
std::int32_t MetaProgress::CatchUpFactor()
{
    return SeasonPremium::CatchUp(SaveService::State(), Today(), Config());
}

bool MetaProgress::TryAlbumReward()
{
    Booking booking;
    if (!ItemAlbum::TryReward(SaveService::State(), booking.Purse))
        return false;
    booking.Claim(ClaimKinds::Album, std::string_view(&RewardKeys::Album, 1));
    SaveService::Save();
    Analytics::Log("reward_claimed", {{"kind", "item_album"}, {"coins", ItemAlbum::RewardCoins}});
    return true;
}

std::int32_t MetaProgress::GrantFirstSteps()
{
    MetaState& state = SaveService::State();
    Booking booking;
    const std::int32_t coins = FirstSteps::GrantCompleted(state, booking.Purse, booking.Grants);
    if (coins <= 0)
        return 0;
    booking.ClaimGrants();
    SaveService::Save();
    Analytics::Log("reward_claimed",
                   {{"kind", "first_steps"}, {"coins", coins}, {"done", FirstSteps::DoneCount(state)}});
    return coins;
}

bool MetaProgress::CanBuyPassTier()
{
    return SeasonPremium::CanBuyTier(SaveService::State(), LiveConfigService::NowMs(), Config());
}

void MetaProgress::BuyPassTier(std::function<void(BuyResult)> done)
{
    MetaState& asking = SaveService::State();
    if (!CanBuyPassTier())
        return Answer(done, BuyResult::Refused);
    auto* const wallet = ServiceLocator::TryGet<IWalletService>();
    if (!wallet)
        return Answer(done, BuyResult::Offline);
    const std::int32_t season = asking.SeasonIndex;
    const std::int32_t tier = asking.TiersBought + 1;
    asking.TierAsked = true;
    if (!SaveService::Save()) // the game may end before the answer comes, and nobody would know what was paid for
        return Answer(done, BuyResult::Refused);
    ++s_tiersOnTheWay;
    wallet->BuyPassTier(season, tier,
                        [=](BuyResult result, std::int32_t bought)
                        {
                            --s_tiersOnTheWay;
                            // Only a count tells whether an earlier one was paid for: without it, it is asked for.
                            if (result == BuyResult::Ok || bought >= 0)
                                TakePaidTiers(season, std::max(result == BuyResult::Ok ? tier : 0, bought), bought);
                            else
                                AskPaidTiers(); // at once: the player would see the gems go and no tier come
                            SaveService::Save();
                            Answer(done, result);
                        });
}

void MetaProgress::AskPaidTiers()
{
    auto* const wallet = ServiceLocator::TryGet<IWalletService>();
    if (!wallet)
        return;
    for (const std::int32_t season : LeftSeasons::AskingTier(SaveService::State()))
        wallet->PassTiersBought(season,
                                [season](std::int32_t bought)
                                {
                                    if (bought < 0)
                                        return; // asked again the next time
                                    TakePaidTiers(season, bought, bought);
                                    SaveService::Save();
                                });
}
}

#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Base/Event.h"
#include "Core/Items/ItemKind.h"
#include "Core/Meta/Cups/CupGroups.h"
#include "Core/Meta/Profile/RaceSummary.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Season/DailyLogin.h"
#include "Core/Meta/Season/SeasonPass.h"
#include "Core/Meta/Season/SeasonPremium.h"
#include "Core/Meta/Season/WeeklyGoals.h"
#include "Core/Meta/Story/Camp.h"
#include "Core/Meta/Wallet/RaceGains.h"
#include "Core/Meta/Wallet/Wallet.h"
#include "Services/Backend/IWalletService.h"

namespace Tornik::Services
{
namespace Progress
{
class Booking;
}

// Applies the rules of rewards and progress to the player's state: after a race, when a menu claims something, and when
// a day, a week or a season has passed. Whatever it pays shows at once and is claimed from the backend.
class MetaProgress
{
public:
    // ---- Today, and what holds on it
    [[nodiscard]] static std::int32_t Today();
    [[nodiscard]] static std::int32_t Week();
    [[nodiscard]] static std::int32_t GoalWeek(); // of the season
    [[nodiscard]] static std::int32_t EliteWindow();
    [[nodiscard]] static const Core::Meta::LiveConfig& Config();
    [[nodiscard]] static Core::Meta::Wallet Wallet(); // the balances, to look at
    [[nodiscard]] static Core::Meta::WeeklyGoals::List Goals();

    // ---- Races
    // Books a finished race: call it once for each. `worlds` is how many the story has.
    static Core::Meta::RaceGains OnRaceFinished(const Core::Meta::RaceSummary& race, std::int32_t worlds);
    static void OnLiveCupRaceStarted(const std::string& race);
    static bool TryBookOnline(const std::string& race);           // false for the one that was booked last
    static std::int32_t GrantCampStep(Core::Meta::CampStep step); // coins; the caller saves
    static bool TryWorldItemReward(Core::ItemKind item);
    static bool TryAwardTrophy(std::int32_t world);
    static std::int32_t EvaluateBadges(std::int32_t worlds); // how many are new

    // ---- What menus claim
    static std::optional<Core::Meta::LoginReward> TryClaimLogin();
    [[nodiscard]] static bool CanClaimLogin();
    [[nodiscard]] static std::int32_t LoginWaiting(); // gifts
    [[nodiscard]] static std::int32_t LoginDay();     // the next gift
    static bool TryClaimGoal(std::int32_t goal);
    static std::optional<Core::Meta::SeasonTierReward> TryClaimSeasonTier(std::int32_t tier);
    static std::optional<Core::Meta::PremiumReward> TryClaimPremiumTier(std::int32_t tier);
    struct PassClaim
    {
        std::int32_t Rewards = 0; // how many
        std::int64_t Coins = 0;
        std::int64_t Gems = 0;
        std::vector<std::string> Cosmetics; // ids
    };
    static PassClaim ClaimAllSeason();
    static std::int64_t ClaimSeasonBonus(); // coins
    [[nodiscard]] static std::int32_t SeasonClaimable();
    [[nodiscard]] static std::int32_t PremiumClaimable();
    [[nodiscard]] static std::int32_t CatchUpFactor();
    static bool TryAlbumReward();
    static std::int32_t GrantFirstSteps(); // coins
    [[nodiscard]] static bool CanBuyPassTier();
    static void BuyPassTier(std::function<void(Backend::BuyResult)> done);

    // ---- Days, weeks and seasons
    static void SyncLiveOps(); // whenever a menu opens that shows any of them
    static void SyncCup();
    static void SyncElite();
    [[nodiscard]] static std::int32_t DailyBonusBank();
    [[nodiscard]] static std::int32_t DailyBonusUsed();

    // ---- What is still to be told to the player
    [[nodiscard]] static bool HasPassRecap();
    static void ClearPassRecap();
    [[nodiscard]] static bool HasSeasonNotice();
    static void ClearSeasonNotice();
    static void NoticeLeaguePenalty(std::int32_t points); // for a race that was left
    static std::int32_t TakePenaltyNotice();
    static std::int32_t ApplyPendingRatingPenalty();
    static void OnServerSeasonEnded(std::int32_t season, std::int32_t bestLeague);

    // ---- Ads
    static void SetAdConsent(bool yes);
    static void SetAdLimited(bool limited);

    static Event<>& Earned();      // claims wait for the backend
    static Event<>& LeagueRaced(); // a payout of the backend's own is awaited
    static Event<const Core::Meta::CupRankReward&>& CupRewardGranted();
    static Event<std::int32_t>& EliteBadgeGranted(); // with the rank
    static Event<>& LeaguePenaltyNoticed();
    static Event<>& AdConsentChanged();

private:
    friend class RaceBooking;
    static void AskPaidTiers();
    static void RollSeason(Progress::Booking& booking);
    static void SyncLeague();
};
}

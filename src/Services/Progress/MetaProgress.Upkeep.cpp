#include "Services/Progress/MetaProgress.h"

#include <utility>

#include "Core/Meta/Cups/EliteRanks.h"
#include "Core/Meta/Season/DailyBonus.h"
#include "Core/Meta/Season/SeasonRollover.h"
#include "Core/Meta/Season/WeeklyStars.h"
#include "Core/Meta/Wallet/AdConsent.h"
#include "Core/Meta/Wallet/RewardKeys.h"
#include "Core/Net/Rating.h"
#include "Services/Analytics.h"
#include "Services/Answer.h"
#include "Services/Backend/Busy.h"
#include "Services/Backend/IAccountService.h"
#include "Services/Backend/ICupService.h"
#include "Services/Backend/IEliteService.h"
#include "Services/PlayerSettings.h"
#include "Services/Progress/Booking.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"

namespace Tornik::Services
{
using namespace Core::Meta;
using Backend::ICupService;
using Backend::IEliteService;
using Progress::Booking;

namespace
{
// One request of a kind at a time.
bool s_isSubmitting = false;
bool s_isReadingBoard = false;
bool s_isReadingElite = false;

std::int32_t s_penaltyNotice = 0; // league points, still to be shown

std::string AccountId()
{
    const auto* const account = ServiceLocator::TryGet<Backend::IAccountService>();
    return account ? account->Id() : std::string();
}

// The reward of a past week waits until its board could be read.
Task<> ClaimCupRank(std::shared_ptr<ICupService> cups)
{
    const std::string id = AccountId();
    if (s_isReadingBoard || id.empty() || !CupGroups::RewardDue(SaveService::State(), MetaProgress::Week()))
        co_return;
    const Backend::Busy busy(s_isReadingBoard);
    const std::int32_t week = SaveService::State().CupPendWeek;
    const std::int32_t league = SaveService::State().CupPendLeague;
    const std::int32_t group = SaveService::State().CupPendGroup;
    const auto asked =
        AnswerTo<ICupService::Rows>([&](auto done) { cups->Board(week, league, group, std::move(done)); });
    const auto answer = co_await asked;

    MetaState& state = SaveService::State();
    if (!answer || !*answer || state.CupPendWeek != week || !CupGroups::RewardDue(state, MetaProgress::Week()))
        co_return;
    const std::vector<CupEntry>& board = **answer;
    Booking booking;
    const CupRankReward reward =
        CupGroups::Grant(state, booking.Purse, CupGroups::RankOf(board, id), MetaProgress::Config());
    booking.Claim(ClaimKinds::CupRank, RewardKeys::CupRank(week, league, group));
    SaveService::Save();
    Analytics::Log("cup_rank", {{"week", week}, {"rank", reward.Rank}, {"players", board.size()}});
    if (reward.Coins > 0 || reward.Gems > 0)
        MetaProgress::CupRewardGranted()(reward);
}

// The player's group of the week; -1 without one.
Task<std::int32_t> EnsureCupGroup(std::shared_ptr<ICupService> cups, std::int32_t week)
{
    if (SaveService::State().CupGroupWeek == week && SaveService::State().CupGroup >= 0)
        co_return SaveService::State().CupGroup;
    const std::int32_t league = Core::Net::Rating::LeagueOf(SaveService::State().Rating);
    const auto asked = AnswerTo<std::int32_t>([&](auto done) { cups->Join(week, league, std::move(done)); });
    const auto group = co_await asked;
    if (!group || *group < 0 || MetaProgress::Week() != week)
        co_return -1;
    MetaState& state = SaveService::State();
    state.CupGroupWeek = week;
    state.CupGroup = *group;
    state.CupGroupLeague = league;
    state.CupSubmittedTicks = -1;
    SaveService::MarkDirty();
    co_return *group;
}

Task<> SubmitCupTime(std::shared_ptr<ICupService> cups)
{
    const std::int32_t week = MetaProgress::Week();
    const std::int32_t ticks = SaveService::State().CupBestTicks;
    if (s_isSubmitting || SaveService::State().CupWeek != week || ticks <= 0 ||
        ticks == SaveService::State().CupSubmittedTicks || !PlayerProfile::HasNick())
        co_return;
    const Backend::Busy busy(s_isSubmitting);
    const std::int32_t element = SaveService::State().Element;
    const std::string nick = PlayerProfile::Nick();
    const std::int32_t group = co_await EnsureCupGroup(cups, week);
    if (group < 0)
        co_return;
    const std::int32_t league = SaveService::State().CupGroupLeague;
    const auto asked =
        AnswerTo<bool>([&](auto done) { cups->Submit(week, league, group, nick, element, ticks, std::move(done)); });
    const auto isSubmitted = co_await asked;
    if (!isSubmitted.value_or(false) || SaveService::State().CupGroupWeek != week)
        co_return;
    SaveService::State().CupSubmittedTicks = ticks;
    SaveService::MarkDirty();
}

Task<> ClaimEliteRank(std::shared_ptr<IEliteService> elite)
{
    const std::string id = AccountId();
    if (s_isReadingElite || id.empty() || !EliteRanks::RewardDue(SaveService::State(), MetaProgress::EliteWindow()))
        co_return;
    const Backend::Busy busy(s_isReadingElite);
    const std::int32_t window = SaveService::State().ElitePendWindow;
    const auto asked = AnswerTo<IEliteService::List>([&](auto done) { elite->Top(window, std::move(done)); });
    const auto answer = co_await asked;

    MetaState& state = SaveService::State();
    if (!answer || !*answer || state.ElitePendWindow != window)
        co_return;
    const std::int32_t rank = EliteCodec::RankOf(**answer, id);
    const std::vector<std::string> owned = state.Owned;
    const std::string badge = EliteRanks::Grant(state, window, rank);
    Booking::ClaimItems(owned, ClaimKinds::Elite, RewardKeys::N(window));
    SaveService::Save();
    Analytics::Log("elite_window_end", {{"window", window}, {"rank", rank}});
    if (!badge.empty())
        MetaProgress::EliteBadgeGranted()(rank);
}
}

void MetaProgress::SyncLiveOps()
{
    MetaState& state = SaveService::State();
    AskPaidTiers();
    SyncLeague();
    WeeklyCup::Sync(state, Week());
    WeeklyStars::Sync(state, Week());
    Booking booking;
    RollSeason(booking);
    const std::int32_t goals =
        WeeklyGoals::ClaimCompleted(state, Goals(), GoalWeek(), booking.Purse, Config(), booking.Grants, 1);
    if (goals > 0)
        Analytics::Log("reward_claimed", {{"kind", "weekly_goal_auto"}, {"count", goals}});
    booking.ClaimGrants();
    DailyBonus::Sync(state, Today(), Config());
    SyncCup();
    SyncElite();
    SaveService::MarkDirty();
}

void MetaProgress::SyncCup()
{
    CupGroups::Roll(SaveService::State(), Week());
    const auto cups = ServiceLocator::TryGetShared<ICupService>();
    if (!cups)
        return;
    ClaimCupRank(cups).Forget();
    SubmitCupTime(cups).Forget();
}

void MetaProgress::SyncElite()
{
    const auto elite = ServiceLocator::TryGetShared<IEliteService>();
    if (!elite)
        return;
    EliteRanks::Roll(SaveService::State(), EliteWindow());
    ClaimEliteRank(elite).Forget();
}

std::int32_t MetaProgress::DailyBonusBank()
{
    return DailyBonus::Bank(SaveService::State(), Today(), Config());
}
std::int32_t MetaProgress::DailyBonusUsed()
{
    return DailyBonus::Used(SaveService::State(), Today(), Config());
}

bool MetaProgress::HasPassRecap()
{
    return SeasonRollover::HasRecap(SaveService::State());
}
void MetaProgress::ClearPassRecap()
{
    SeasonRollover::ClearRecap(SaveService::State());
    SaveService::MarkDirty();
}
bool MetaProgress::HasSeasonNotice()
{
    return SaveService::State().NoticeSeason >= 0;
}
void MetaProgress::ClearSeasonNotice()
{
    SaveService::State().NoticeSeason = -1;
    SaveService::MarkDirty();
}

void MetaProgress::NoticeLeaguePenalty(std::int32_t points)
{
    if (points == 0)
        return;
    s_penaltyNotice = SaturatingAdd(s_penaltyNotice, points);
    Analytics::Log("race_abandoned", {{"delta", points}});
    LeaguePenaltyNoticed()();
}
std::int32_t MetaProgress::TakePenaltyNotice()
{
    return std::exchange(s_penaltyNotice, 0);
}
std::int32_t MetaProgress::ApplyPendingRatingPenalty()
{
    if (std::exchange(SaveService::State().PendingRatingPenalty, 0) != 0)
        SaveService::Save();
    return TakePenaltyNotice();
}

void MetaProgress::SetAdConsent(bool yes)
{
    const std::uint8_t answer = yes ? AdConsent::Yes : AdConsent::No;
    if (std::exchange(SaveService::State().AdConsentAnswer, answer) == answer)
        return;
    SaveService::Save();
    Analytics::Log("ad_consent", {{"answer", yes ? "yes" : "no"}});
    AdConsentChanged()();
}
void MetaProgress::SetAdLimited(bool limited)
{
    if (std::exchange(SaveService::State().AdLimited, limited) == limited)
        return;
    SaveService::Save();
    AdConsentChanged()();
}
}

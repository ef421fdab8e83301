/*
 * Keeps the login calendar as a season, a set of gifts taken and the latest day seen, and derives
 * from these which gifts are open. Sync writes a new day or season to the state, while Peek and
 * the questions built on it advance a copy and change nothing. TryClaim and Mirror sync first and
 * call Fields after their change, because CalTokens and CalOpened are derived and must follow
 * CalGot and CalDay.
 */
#include "Core/Meta/Season/DailyLogin.h"

#include <algorithm>
#include <bit>

#include "Base/Numbers.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Season/SeasonPass.h"
#include "Core/Meta/Shop/Cosmetics.h"
#include "Core/Meta/Wallet/Wallet.h"

namespace Tornik::Core::Meta::DailyLogin
{
namespace
{
constexpr std::int32_t LowestGifts(std::int32_t count)
{
    // The set of gifts 1 to count: 3 gives 0b111, 0 or less gives none, 28 or more gives All. The
    // clamp also keeps the shift in range.
    return (1 << std::clamp(count, 0, Gifts)) - 1;
}

LoginCalendar Saved(const MetaState& state)
{
    return {state.CalSeason, state.CalGot, state.CalOpened, state.CalTokens, state.CalDay};
}

// The calendar's own Advance empties Got for a new season. Here the gifts that the state remembers
// from that season are put back, so that returning to it doesn't open them again.
bool Advance(const MetaState& state, LoginCalendar& calendar, std::int32_t today, const LiveConfig& config)
{
    const bool isUpToDate = DailyLogin::Advance(calendar, today, config);
    if (calendar.Season != state.CalSeason)
        calendar.Got = LeftSeasons::GiftsOf(state, calendar.Season) & All;
    return isUpToDate;
}

LoginView ViewOf(const LoginCalendar& calendar, const LiveConfig& config)
{
    // Plus 1, so the season's first day is 1 and gift n belongs to day n.
    const std::int64_t seasonDay = std::int64_t{calendar.Day} - SeasonPass::FirstDay(calendar.Season, config) + 1;
    return {calendar.Season, calendar.Got, Saturate<std::int32_t>(seasonDay)};
}
}

std::string_view ItemFor(std::int32_t season)
{
    return SeasonPass::ThemeFor(season).Calendar;
}

LoginReward RewardFor(std::int32_t season, std::int32_t gift, bool itemOwned)
{
    gift = std::clamp(gift, 1, Gifts);
    if (gift == ItemGift)
        return itemOwned ? LoginReward{gift, DupCoins, 0, {}} : LoginReward{gift, 0, 0, std::string(ItemFor(season))};
    // Before the weekly rule, as 28 is a multiple of 7 too.
    if (gift == Gifts)
        return {gift, LastCoins, LastGems, {}};
    if (gift % 7 == 0)
        return {gift, WeekCoins, WeekGems, {}};
    // Gift 9 is the second of its week: (9 - 1) % 7 is 1, which pays 40 coins. Multiples of 7 have
    // returned by now, so the index stays within 0 to 5.
    return {gift, CoinsByWeekDay[static_cast<std::size_t>((gift - 1) % 7)], 0, {}};
}

bool Has(std::int32_t got, std::int32_t gift)
{
    return gift >= 1 && gift <= Gifts && (got & Bit(gift)) != 0;
}
std::int32_t Claimable(std::int32_t got, std::int32_t seasonDay)
{
    // On season day 5 gifts 1 to 3 are too late, so 4 and 5 are open if not taken. Day 29 still
    // has gift 28 open, and from day 30 there is none.
    const std::int32_t tooLate = LowestGifts(SaturatingAdd(seasonDay, -1 - Grace));
    return LowestGifts(seasonDay) & ~tooLate & ~got;
}
std::int32_t First(std::int32_t gifts)
{
    // 0b11000 ends in three zeros and gives gift 4. The empty set is handled apart, as countr_zero
    // would count 32 for it.
    return (gifts & All) == 0 ? 0 : std::countr_zero(static_cast<std::uint32_t>(gifts)) + 1;
}
std::int32_t Count(std::int32_t gifts)
{
    return std::popcount(static_cast<std::uint32_t>(gifts & All));
}
bool Missed(std::int32_t got, std::int32_t seasonDay, std::int32_t gift)
{
    // In step with Claimable: on season day 5 gift 3 is missed, and gift 4 can still be taken.
    return gift < SaturatingAdd(seasonDay, -Grace) && !Has(got, gift);
}

bool Advance(LoginCalendar& calendar, std::int32_t today, const LiveConfig& config)
{
    const std::int32_t season = SeasonPass::IndexFor(today, config);
    if (season < calendar.Season)
        return false;
    if (season > calendar.Season)
    {
        calendar.Season = season;
        calendar.Got = 0;
        calendar.Day = today;
        return true;
    }
    // A negative Got means that only the number of opened gifts is known: an Opened of 3 becomes
    // gifts 1 to 3.
    if (calendar.Got < 0)
        calendar.Got = LowestGifts(calendar.Opened);
    // Never back within a season, so setting the clock back doesn't reopen gifts that were too
    // late.
    calendar.Day = std::max(calendar.Day, today);
    return true;
}

void Sync(MetaState& state, std::int32_t today, const LiveConfig& config)
{
    LoginCalendar calendar = Saved(state);
    if (!Advance(state, calendar, today, config))
        return;
    // Has to come before the state is overwritten, while it still holds the gifts of the season
    // that is left.
    if (calendar.Season != state.CalSeason)
        LeftSeasons::KeepGifts(state);
    state.CalSeason = calendar.Season;
    state.CalGot = calendar.Got;
    state.CalDay = calendar.Day;
    Fields(state, config);
}

void Fields(MetaState& state, const LiveConfig& config)
{
    const std::int32_t seasonDay = ViewOf(Saved(state), config).SeasonDay;
    const std::int32_t open = Claimable(state.CalGot, seasonDay);
    state.CalTokens = Count(open);
    // With gift 4 the first one open, this is 3: those before it are taken or too late. With none
    // open it is the season's day, at most 28.
    state.CalOpened = open != 0 ? First(open) - 1 : std::clamp(seasonDay, 0, Gifts);
}

LoginView Peek(const MetaState& state, std::int32_t today, const LiveConfig& config)
{
    LoginCalendar calendar = Saved(state);
    // The result can be ignored: with the clock behind, the copy stays as it was saved, and so
    // does the view.
    Advance(state, calendar, today, config);
    return ViewOf(calendar, config);
}
std::int32_t Available(const MetaState& state, std::int32_t today, const LiveConfig& config)
{
    const LoginView view = Peek(state, today, config);
    return Count(Claimable(view.Got, view.SeasonDay));
}
bool CanClaim(const MetaState& state, std::int32_t today, const LiveConfig& config)
{
    return Available(state, today, config) > 0;
}
std::int32_t NextGiftDay(const MetaState& state, std::int32_t today, const LiveConfig& config)
{
    if (CanClaim(state, today, config))
        return today;
    const LoginView view = Peek(state, today, config);
    // From season day 28 on no new gift opens, so the next one is the first of the following
    // season.
    return view.SeasonDay < Gifts ? today + 1 : SeasonPass::FirstDay(SaturatingAdd(view.Season, 1), config);
}
std::int32_t NextGift(const MetaState& state, std::int32_t today, const LiveConfig& config)
{
    const LoginView view = Peek(state, today, config);
    const std::int32_t open = First(Claimable(view.Got, view.SeasonDay));
    return open > 0 ? open : std::clamp(view.SeasonDay, 0, Gifts) + 1;
}

std::optional<LoginReward> TryClaim(MetaState& state, Wallet& wallet, std::int32_t today, const LiveConfig& config)
{
    Sync(state, today, config);
    const std::int32_t gift = First(Claimable(state.CalGot, ViewOf(Saved(state), config).SeasonDay));
    if (gift == 0)
        return {};
    // Worked out before the grant below, after which the item would count as owned and the reward
    // would be coins.
    LoginReward reward = RewardFor(state.CalSeason, gift, Cosmetics::Owns(state, ItemFor(state.CalSeason)));
    state.CalGot |= Bit(gift);
    Fields(state, config);
    wallet.AddCoins(reward.Coins);
    wallet.AddGems(reward.Gems);
    Cosmetics::Grant(state, reward.Item);
    return reward;
}

bool Mirror(MetaState& state, std::int32_t today, const LiveConfig& config, const std::optional<LoginCalendar>& server,
            bool loginQueued)
{
    // A negative number means that the backend has no usable calendar. With a login still queued
    // it doesn't know the latest gift yet, and its set would open that gift again.
    if (!server || loginQueued || server->Season < 0 || server->Day < 0 || server->Got < 0)
        return false;
    Sync(state, today, config);
    const std::int32_t got = server->Got & All;
    if (server->Season != state.CalSeason || (state.CalGot == got && state.CalDay >= server->Day))
        return false;
    // Replaced, not merged: the backend's set holds even where it has fewer gifts. The day still
    // moves only forward.
    state.CalGot = got;
    state.CalDay = std::max(state.CalDay, server->Day);
    Fields(state, config);
    return true;
}
}

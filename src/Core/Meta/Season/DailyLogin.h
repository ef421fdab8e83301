#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "Core/Meta/Season/LoginCalendar.h"

namespace Tornik::Core::Meta
{
struct MetaState;
struct LiveConfig;
class Wallet;

struct LoginReward
{
    std::int32_t Day = 0; // the gift's number
    std::int32_t Coins = 0;
    std::int32_t Gems = 0;
    std::string Item; // empty without one

    bool operator==(const LoginReward&) const = default;
};

struct LoginView
{
    std::int32_t Season = -1;
    std::int32_t Got = 0;
    std::int32_t SeasonDay = 0; // from 1
};

// One gift for each of the first 28 days of a season, to be taken on its day or the day after. Sets of gifts are bits,
// n-1 for gift n.
namespace DailyLogin
{
constexpr std::int32_t Gifts = 28;
constexpr std::int32_t Grace = 1; // days
constexpr std::int32_t ItemGift = 20;
constexpr std::int32_t All = 268'435'455;
constexpr std::int32_t WeekCoins = 60;
constexpr std::int32_t WeekGems = 5;
constexpr std::int32_t LastCoins = 100;
constexpr std::int32_t LastGems = 20;
constexpr std::int32_t DupCoins = 60; // in place of an item that is owned
constexpr std::array<std::int32_t, 6> CoinsByWeekDay = {40, 40, 50, 50, 60, 60};

[[nodiscard]] std::string_view ItemFor(std::int32_t season);
[[nodiscard]] LoginReward RewardFor(std::int32_t season, std::int32_t gift, bool itemOwned);

[[nodiscard]] constexpr std::int32_t Bit(std::int32_t gift)
{
    return 1 << (gift - 1);
}
[[nodiscard]] bool Has(std::int32_t got, std::int32_t gift);
[[nodiscard]] std::int32_t Claimable(std::int32_t got, std::int32_t seasonDay);
[[nodiscard]] std::int32_t First(std::int32_t gifts); // 0 for none
[[nodiscard]] std::int32_t Count(std::int32_t gifts);
[[nodiscard]] bool Missed(std::int32_t got, std::int32_t seasonDay, std::int32_t gift);

// Brings a calendar up to today. False when the clock is behind it: then nothing may change.
bool Advance(LoginCalendar& calendar, std::int32_t today, const LiveConfig& config);
void Sync(MetaState& state, std::int32_t today, const LiveConfig& config);
void Fields(MetaState& state, const LiveConfig& config); // the counts that follow from the gifts taken

[[nodiscard]] LoginView Peek(const MetaState& state, std::int32_t today, const LiveConfig& config);
[[nodiscard]] std::int32_t Available(const MetaState& state, std::int32_t today, const LiveConfig& config);
[[nodiscard]] bool CanClaim(const MetaState& state, std::int32_t today, const LiveConfig& config);
[[nodiscard]] std::int32_t NextGiftDay(const MetaState& state, std::int32_t today, const LiveConfig& config);
[[nodiscard]] std::int32_t NextGift(const MetaState& state, std::int32_t today, const LiveConfig& config);

// The first open gift, none without one.
std::optional<LoginReward> TryClaim(MetaState& state, Wallet& wallet, std::int32_t today, const LiveConfig& config);
// Takes over the backend's calendar, unless a gift is still on its way there. True when something changed.
bool Mirror(MetaState& state, std::int32_t today, const LiveConfig& config, const std::optional<LoginCalendar>& server,
            bool loginQueued);
}
}

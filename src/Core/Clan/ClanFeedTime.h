#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "Base/Dates.h"
#include "Core/Clan/ClanFeedCard.h"

namespace Tornik::Core::Clan
{
enum class ClanAgoKind : std::uint8_t
{
    Now = 0,
    Minutes = 1,
    Clock = 2
};
struct ClanAgo
{
    ClanAgoKind Kind = ClanAgoKind::Now;
    std::int32_t Minutes = 0;
    std::string Clock;

    bool operator==(const ClanAgo&) const = default;
};

enum class ClanDayKind : std::uint8_t
{
    Today = 0,
    Yesterday = 1,
    Weekday = 2,
    Date = 3
};
struct ClanDay
{
    ClanDayKind Kind = ClanDayKind::Today;
    std::int32_t Weekday = 0; // 0 is Sunday
    std::int32_t Day = 1;
    std::int32_t Month = 1;
};

// What goes above a card of the feed.
struct ClanFeedMark
{
    bool HasDay = false;
    bool New = false;
    ClanDay Day; // only with HasDay

    [[nodiscard]] bool Any() const { return HasDay || New; }
};

// Times of the feed, in the player's words. Points in time are Unix milliseconds.
namespace ClanFeedTime
{
using Dates::HourMs;
using Dates::MinuteMs;
constexpr std::int64_t WeekdayDays = 6; // older days are named by their date

[[nodiscard]] ClanAgo Ago(std::int64_t atMs, std::int64_t nowMs, Dates::Zone zone, bool twelveHour);
[[nodiscard]] std::string Clock(std::int64_t atMs, Dates::Zone zone, bool twelveHour);
[[nodiscard]] ClanDay DayOf(std::int64_t atMs, std::int64_t nowMs, Dates::Zone zone);
// One for each card: where a day begins, and above the first card of others that is newer than what was read.
[[nodiscard]] std::vector<ClanFeedMark> Marks(std::span<const ClanFeedCard> cards, std::int64_t readMs,
                                              std::string_view me, std::int64_t nowMs, Dates::Zone zone);
}
}

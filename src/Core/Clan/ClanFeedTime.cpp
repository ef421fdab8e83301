#include "Core/Clan/ClanFeedTime.h"

#include <algorithm>

#include "Base/Format.h"

namespace Tornik::Core::Clan::ClanFeedTime
{
namespace
{
std::int64_t LocalDay(std::int64_t ms, Dates::Zone zone)
{
    const Dates::Parts date = Dates::Split(ms, zone);
    return Dates::FromUtc(date.Year, date.Month, date.Day) / Dates::DayMs;
}
}

ClanAgo Ago(std::int64_t atMs, std::int64_t nowMs, Dates::Zone zone, bool twelveHour)
{
    const std::int64_t age = nowMs - atMs;
    if (age < MinuteMs)
        return {};
    if (age < HourMs)
        return {ClanAgoKind::Minutes, static_cast<std::int32_t>(age / MinuteMs), {}};
    return {ClanAgoKind::Clock, 0, Clock(atMs, zone, twelveHour)};
}

std::string Clock(std::int64_t atMs, Dates::Zone zone, bool twelveHour)
{
    if (!twelveHour)
        return Dates::ToText(atMs, "HH:mm", zone);
    const Dates::Parts time = Dates::Split(atMs, zone);
    return Format("{0}:{1:D2}\u00A0{2}", (time.Hour + 11) % 12 + 1, time.Minute, time.Hour < 12 ? "AM" : "PM");
}

ClanDay DayOf(std::int64_t atMs, std::int64_t nowMs, Dates::Zone zone)
{
    const std::int64_t days = LocalDay(nowMs, zone) - LocalDay(atMs, zone);
    const Dates::Parts date = Dates::Split(atMs, zone);
    const ClanDayKind kind = days < 1              ? ClanDayKind::Today
                             : days == 1           ? ClanDayKind::Yesterday
                             : days <= WeekdayDays ? ClanDayKind::Weekday
                                                   : ClanDayKind::Date;
    return {kind, date.DayOfWeek, date.Day, date.Month};
}

std::vector<ClanFeedMark> Marks(std::span<const ClanFeedCard> cards, std::int64_t readMs, std::string_view me,
                                std::int64_t nowMs, Dates::Zone zone)
{
    std::vector<ClanFeedMark> marks(cards.size());
    for (std::size_t i = 0; i < cards.size(); ++i)
        if (i == 0 || LocalDay(cards[i].AtMs, zone) != LocalDay(cards[i - 1].AtMs, zone))
        {
            marks[i].HasDay = true;
            marks[i].Day = DayOf(cards[i].AtMs, nowMs, zone);
        }
    const auto isNew = [&](const ClanFeedCard& card)
    { return card.AtMs > readMs && (card.Uid.empty() || card.Uid != me); };
    const auto first = readMs < 1 ? cards.end() : std::ranges::find_if(cards, isNew);
    if (first != cards.end())
        marks[static_cast<std::size_t>(first - cards.begin())].New = true;
    return marks;
}
}

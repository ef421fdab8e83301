/*
 * Turns clan data into the short texts of the clan's sheet: time left, age, day marks, places,
 * roles and goals. The functions keep no state, and those that need the present time get it as an
 * argument. Days and clock times are in the local zone, and the texts go through L for the
 * player's language.
 */
#include "UI/Clan/ClanWords.h"

#include <algorithm>
#include <array>

#include "Kit/Texts/ClanText.h"
#include "Kit/Texts/DateText.h"
#include "Services/L.h"

namespace Tornik::UI::ClanWords
{
using namespace Core::Clan;
using Dates::DayMs;
using Dates::HourMs;

namespace
{
// Starts with Sunday, since WeekEnd uses DayOfWeek directly as the index.
constexpr std::array<std::string_view, 7> ShortWeekdays = {"Paz", "Pzt", "Sal", "Çar", "Per", "Cum", "Cmt"};
constexpr std::array<std::string_view, 3> Goals = {"{0} mükemmel iniş", "{0} son anda EĞİL", "{0} vuruş"};

std::string DayText(const ClanDay& day)
{
    switch (day.Kind)
    {
    case ClanDayKind::Today:
        return L::T("BUGÜN");
    case ClanDayKind::Yesterday:
        return L::T("DÜN");
    case ClanDayKind::Weekday:
        return L::Upper(DateText::Weekday(day.Weekday));
    case ClanDayKind::Date:
        break;
    }
    return L::Upper(DateText::Day(day.Month, day.Day));
}
}

std::string Left(std::int64_t ms)
{
    // A moment already past counts as 0. 100 hours give 100 / 24 = 4 days and 4 hours over; the
    // minutes are dropped from a day upwards.
    ms = std::max<std::int64_t>(ms, 0);
    const std::int64_t hours = ms % DayMs / HourMs;
    if (ms >= DayMs)
        return L::F("{0} gün {1} sa kaldı", ms / DayMs, hours);
    const std::int64_t minutes = ms % HourMs / Dates::MinuteMs;
    // Within the last hour at least one minute is shown: 30 seconds read as 0 hours 1 minute, not
    // as 0 and 0.
    return L::F("{0} sa {1} dk kaldı", hours, hours > 0 ? minutes : std::max<std::int64_t>(minutes, 1));
}

std::string Ago(std::int64_t atMs, std::int64_t nowMs)
{
    const ClanAgo ago = ClanFeedTime::Ago(atMs, nowMs, Dates::Zone::Local, L::English());
    return ago.Kind == ClanAgoKind::Now       ? L::T("şimdi")
           : ago.Kind == ClanAgoKind::Minutes ? L::F("{0} dk", ago.Minutes)
                                              : ago.Clock;
}

std::string Clock(std::int64_t atMs)
{
    return ClanFeedTime::Clock(atMs, Dates::Zone::Local, L::English());
}

std::string Mark(const ClanFeedMark& mark)
{
    const std::string day = mark.HasDay ? DayText(mark.Day) : std::string();
    return !mark.New ? day : day.empty() ? L::T("YENİ") : L::F("YENİ · {0}", day);
}

std::string WeekEnd(std::int64_t endMs)
{
    if (endMs < 1)
        return L::T("Pazartesi");
    const auto day = static_cast<std::size_t>(Dates::Split(endMs, Dates::Zone::Local).DayOfWeek);
    return L::T(ShortWeekdays[day]) + " " + Clock(endMs);
}

std::string Gap(const ClanPlace& place)
{
    if (place.Rank < 1)
        return L::T("Henüz sırada değil");
    // Ranked, but with no clan above to catch up with, so there is no line.
    if (!place.HasUp)
        return {};
    return place.Gap() < 1 ? L::F("#{0} ile eşit puan", ClanText::Number(place.UpRank))
                           : L::F("#{0} için {1} puan", ClanText::Number(place.UpRank), ClanText::Number(place.Gap()));
}

std::string Role(ClanRole role)
{
    return L::T(role == ClanRole::Leader ? "LİDER" : role == ClanRole::Deputy ? "YARDIMCI" : "ÜYE");
}

std::string Joined(std::int64_t atMs, std::int64_t nowMs)
{
    if (atMs < 1)
        return {};
    // Full spans of 24 hours, not calendar days: 23 hours ago is still today, 47 hours ago is one
    // day. A time slightly ahead of `nowMs` also reads as today.
    const std::int64_t days = (nowMs - atMs) / DayMs;
    return days < 1 ? L::T("Bugün katıldı") : L::F("{0} gün önce katıldı", days);
}

std::string Goal(std::int32_t kind, std::int32_t target)
{
    // The clamp keeps the index inside Goals: a kind of 7 gets the last text, one of -1 the first.
    return L::F(Goals[static_cast<std::size_t>(std::clamp(kind, 0, 2))], ClanText::Number(target));
}
}

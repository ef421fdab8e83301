#include "Kit/Texts/DateText.h"

#include <array>
#include <string_view>

#include "Base/Dates.h"
#include "Core/Meta/Season/DayIndex.h"
#include "Services/L.h"
#include "Services/Progress/MetaProgress.h"

namespace Tornik::UI::DateText
{
namespace
{
constexpr std::array<std::string_view, 12> Months = {"Ocak",   "Şubat",   "Mart",  "Nisan", "Mayıs", "Haziran",
                                                     "Temmuz", "Ağustos", "Eylül", "Ekim",  "Kasım", "Aralık"};
constexpr std::array<std::string_view, 7> Weekdays = {"Pazar",    "Pazartesi", "Salı",     "Çarşamba",
                                                      "Perşembe", "Cuma",      "Cumartesi"};

std::string MonthName(std::int32_t month)
{
    return L::T(Months[static_cast<std::size_t>(month - 1)]);
}
}

std::string Day(std::int64_t ms)
{
    const Dates::Parts day = Dates::Split(ms, Dates::Zone::Local);
    return Day(day.Month, day.Day);
}

std::string Day(std::int32_t month, std::int32_t day)
{
    return L::English() ? Format("{0} {1}", MonthName(month), day) : Format("{0} {1}", day, MonthName(month));
}

std::string Weekday(std::int32_t day)
{
    return L::T(Weekdays[static_cast<std::size_t>(day)]);
}

std::string Moment(std::int64_t ms)
{
    const Dates::Parts day = Dates::Split(ms, Dates::Zone::Local);
    const std::string weekday = Weekday(day.DayOfWeek);
    const std::string date = Format("{0} {1}", day.Day, MonthName(day.Month));
    return (L::English() ? weekday + " " + date : date + " " + weekday) +
           Format(" {0:00}:{1:00}", day.Hour, day.Minute);
}

bool IsNewWeekOnSunday()
{
    const std::int32_t week = Services::MetaProgress::Week() + 1;
    return Dates::Split(Core::Meta::WeekIndex::FirstDay(week) * Dates::DayMs, Dates::Zone::Local).DayOfWeek == 0;
}
}

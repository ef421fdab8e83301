#include "Kit/Texts/DateText.h"

#include <array>
#include <string_view>

#include "Base/Dates.h"
#include "Services/L.h"

namespace Tornik::UI::DateText
{
namespace
{
constexpr std::array<std::string_view, 12> Months = {"Ocak",   "Şubat",   "Mart",  "Nisan", "Mayıs", "Haziran",
                                                     "Temmuz", "Ağustos", "Eylül", "Ekim",  "Kasım", "Aralık"};
constexpr std::array<std::string_view, 7> Weekdays = {"Pazar",    "Pazartesi", "Salı",     "Çarşamba",
                                                      "Perşembe", "Cuma",      "Cumartesi"};

std::string MonthOf(const Dates::Parts& day)
{
    return L::T(Months[static_cast<std::size_t>(day.Month - 1)]);
}
}

std::string Day(std::int64_t ms)
{
    const Dates::Parts day = Dates::Split(ms, Dates::Zone::Local);
    return L::English() ? Format("{0} {1}", MonthOf(day), day.Day) : Format("{0} {1}", day.Day, MonthOf(day));
}

std::string Moment(std::int64_t ms)
{
    const Dates::Parts day = Dates::Split(ms, Dates::Zone::Local);
    const std::string weekday = L::T(Weekdays[static_cast<std::size_t>(day.DayOfWeek)]);
    const std::string date = Format("{0} {1}", day.Day, MonthOf(day));
    return (L::English() ? weekday + " " + date : date + " " + weekday) +
           Format(" {0:00}:{1:00}", day.Hour, day.Minute);
}
}

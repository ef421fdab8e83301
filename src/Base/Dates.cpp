/*
 * Converts between milliseconds since 1970, calendar parts and text. Split and FromUtc do the
 * arithmetic in opposite directions. ToText writes what Split gives, while Parse fills the same
 * Parts from text, checks them and joins them again; both take the meaning of pattern letters from
 * PartOf. ParseIso leaves the fixed front to Parse and reads fraction and offset itself. The one
 * shared state is the atomic clock offset, which touches NowMs and none of the conversions.
 */
#include "Base/Dates.h"

#include <atomic>
#include <chrono>
#include <ctime>

#include "Base/Numbers.h"

namespace Tornik::Dates
{
namespace
{
std::atomic<std::int64_t> s_clockOff = 0;

// Points into the caller's parts, so ToText can read through it and Parse can write. Null means
// that the character isn't a field; the day of the week has no letter.
int* PartOf(Parts& parts, char letter)
{
    switch (letter)
    {
    case 'y':
        return &parts.Year;
    case 'M':
        return &parts.Month;
    case 'd':
        return &parts.Day;
    case 'H':
        return &parts.Hour;
    case 'm':
        return &parts.Minute;
    case 's':
        return &parts.Second;
    case 'f':
        return &parts.Millisecond;
    default:
        return nullptr;
    }
}

// Checks upper limits only for the time, since TakeNumber accepts no sign. The calendar check
// knows month lengths and leap years: 2026-02-29 fails, 2028-02-29 passes. A second of 60 is
// refused.
bool IsValid(const Parts& p)
{
    const std::chrono::year_month_day date{std::chrono::year(p.Year),
                                           std::chrono::month(static_cast<unsigned>(p.Month)),
                                           std::chrono::day(static_cast<unsigned>(p.Day))};
    return date.ok() && p.Hour < 24 && p.Minute < 60 && p.Second < 60;
}

// Reads exactly `digits` digits at the front of the text.
bool TakeNumber(std::string_view& text, std::size_t digits, int& value)
{
    if (text.size() < digits)
        return false;
    value = 0;
    for (std::size_t i = 0; i < digits; ++i)
    {
        if (text[i] < '0' || text[i] > '9')
            return false;
        value = value * 10 + (text[i] - '0');
    }
    // The text moves on only after all digits were good; on failure it is as before, though the
    // value may have changed.
    text.remove_prefix(digits);
    return true;
}

std::int64_t Join(const Parts& p)
{
    return FromUtc(p.Year, p.Month, p.Day, p.Hour, p.Minute, p.Second, p.Millisecond);
}
}

std::int64_t NowMs()
{
    using namespace std::chrono;
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count() + s_clockOff;
}
std::int64_t ClockOff()
{
    return s_clockOff;
}
void SetClockOff(std::int64_t ms)
{
    s_clockOff = ms;
}

Parts Split(std::int64_t unixMs, Zone zone)
{
    if (zone == Zone::Local)
    {
        const std::time_t seconds = FloorDivide<std::int64_t>(unixMs, 1000);
        std::tm local{};
        tzset(); // else it is the zone in which the game began
        // If the system can't tell the local time, the moment stays unshifted and the parts are
        // those of UTC.
        if (localtime_r(&seconds, &local))
            unixMs += static_cast<std::int64_t>(local.tm_gmtoff) * 1000;
    }
    // The day has to be rounded down, not toward zero. For -1 it must be day -1, which leaves
    // 86,399,999 ms and so 23:59:59.999 on 1969-12-31; day 0 would leave a negative time.
    const std::int64_t day = FloorDivide(unixMs, DayMs);
    const std::chrono::sys_days days{std::chrono::days(day)};
    const std::chrono::year_month_day date(days);
    const auto ms = static_cast<int>(unixMs - day * DayMs);
    return {static_cast<int>(date.year()),
            static_cast<int>(static_cast<unsigned>(date.month())),
            static_cast<int>(static_cast<unsigned>(date.day())),
            static_cast<int>(ms / HourMs),
            static_cast<int>(ms / MinuteMs % 60),
            ms / 1000 % 60,
            ms % 1000,
            static_cast<int>(std::chrono::weekday(days).c_encoding())};
}

std::int64_t FromUtc(int year, int month, int day, int hour, int minute, int second, int millisecond)
{
    const std::chrono::sys_days days = std::chrono::year(year) / std::chrono::month(static_cast<unsigned>(month)) /
                                       std::chrono::day(static_cast<unsigned>(day));
    // The constants are 64 bits wide, so the products don't overflow an int. 1970-01-02 01:00
    // gives 86,400,000 + 3,600,000 = 90,000,000.
    return days.time_since_epoch().count() * DayMs + hour * HourMs + minute * MinuteMs + second * 1000LL + millisecond;
}

std::string ToText(std::int64_t unixMs, std::string_view pattern, Zone zone)
{
    Parts parts = Split(unixMs, zone);
    std::string result;
    for (std::size_t i = 0; i < pattern.size();)
    {
        const char c = pattern[i];
        if (c == '\'')
        {
            // Copies up to the closing quote, which the step after the loop skips. Without a
            // closing quote the rest of the pattern is taken literally.
            for (++i; i < pattern.size() && pattern[i] != '\''; ++i)
                result += pattern[i];
            ++i;
            continue;
        }
        const int* part = PartOf(parts, c);
        std::size_t width = 0;
        while (i + width < pattern.size() && pattern[i + width] == c)
            ++width;
        if (part)
        {
            const std::string digits = std::to_string(*part);
            // The run of letters sets the least width and cuts nothing: 7 under "fff" becomes
            // "007", but 2026 under "yy" stays "2026".
            result += std::string(width > digits.size() ? width - digits.size() : 0, '0') + digits;
            i += width;
        }
        else
        {
            result += c;
            ++i;
        }
    }
    return result;
}

std::optional<std::int64_t> Parse(std::string_view text, std::string_view pattern)
{
    // Fields that the pattern leaves out keep their defaults, so "01:30" under "HH:mm" is
    // 5,400,000, half past one on 1970-01-01.
    Parts parts;
    for (std::size_t i = 0; i < pattern.size();)
    {
        const char c = pattern[i];
        if (int* part = PartOf(parts, c))
        {
            std::size_t width = 0;
            while (i < pattern.size() && pattern[i] == c)
                ++width, ++i;
            if (!TakeNumber(text, width, *part))
                return {};
            continue;
        }
        if (text.empty() || text.front() != c)
            return {};
        text.remove_prefix(1);
        ++i;
    }
    if (!text.empty() || !IsValid(parts))
        return {};
    return Join(parts);
}

std::optional<std::int64_t> ParseIso(std::string_view text)
{
    constexpr std::size_t dateTime = 19; // yyyy-MM-ddTHH:mm:ss
    if (text.size() < dateTime)
        return {};
    std::string start(text.substr(0, dateTime));
    if (start[10] == ' ')
        start[10] = 'T';
    const auto seconds = Parse(start, "yyyy-MM-ddTHH:mm:ss");
    if (!seconds)
        return {};
    text.remove_prefix(dateTime);
    std::int64_t result = *seconds;
    if (!text.empty() && text.front() == '.')
    {
        text.remove_prefix(1);
        // The first digit counts hundreds of milliseconds: ".25" adds 2 * 100 + 5 * 10 = 250.
        // After three digits the scale is 0, so finer ones are read but add nothing.
        int scale = 100;
        while (!text.empty() && text.front() >= '0' && text.front() <= '9')
        {
            result += (text.front() - '0') * scale;
            scale /= 10;
            text.remove_prefix(1);
        }
    }
    // A time without an offset counts as UTC. Past this point there is at least one character,
    // which the lines below rely on.
    if (text.empty() || text == "Z")
        return result;
    const int sign = text.front() == '+' ? 1 : text.front() == '-' ? -1 : 0;
    text.remove_prefix(1);
    int hours = 0;
    int minutes = 0;
    if (sign == 0 || !TakeNumber(text, 2, hours))
        return {};
    if (!text.empty() && text.front() == ':')
        text.remove_prefix(1);
    if (!text.empty() && !TakeNumber(text, 2, minutes))
        return {};
    if (!text.empty())
        return {};
    // The offset says how far the local clock is ahead, so it is taken off: 12:00 at +03:00 is
    // 09:00 UTC. The sign covers hours and minutes alike, so -05:30 adds five and a half hours.
    return result - sign * (hours * HourMs + minutes * MinuteMs);
}
}

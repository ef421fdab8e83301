#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Points in time are milliseconds since 1970-01-01 UTC.
namespace Tornik::Dates
{
constexpr std::int64_t DaySeconds = 86'400;
constexpr std::int64_t DayMs = DaySeconds * 1000;
constexpr std::int64_t HourMs = DayMs / 24;
constexpr std::int64_t MinuteMs = HourMs / 60;

enum class Zone : std::uint8_t
{
    Utc,
    Local
};

[[nodiscard]] std::int64_t NowMs();
[[nodiscard]] std::int64_t ClockOff();
void SetClockOff(std::int64_t ms); // as a player might set it, for tests; 0 is the machine's own time

struct Parts
{
    int Year = 1970;
    int Month = 1; // 1..12
    int Day = 1;   // 1..31
    int Hour = 0;
    int Minute = 0;
    int Second = 0;
    int Millisecond = 0;
    int DayOfWeek = 4; // 0 is Sunday
};
[[nodiscard]] Parts Split(std::int64_t unixMs, Zone zone = Zone::Utc);
[[nodiscard]] std::int64_t FromUtc(int year, int month, int day, int hour = 0, int minute = 0, int second = 0,
                                   int millisecond = 0);

// Letters of the pattern: yyyy MM dd HH mm ss fff; everything else stands as it is, also what is in 'quotes'.
[[nodiscard]] std::string ToText(std::int64_t unixMs, std::string_view pattern, Zone zone = Zone::Utc);
// The whole text must follow the pattern.
[[nodiscard]] std::optional<std::int64_t> Parse(std::string_view text, std::string_view pattern);
// A date and time such as 2026-03-01T12:00:00.25+03:00 or with a closing Z.
[[nodiscard]] std::optional<std::int64_t> ParseIso(std::string_view text);
}

#pragma once

#include <cstdint>
#include <string>

// Days as people say them, where the device is. Times are Unix ms.
namespace Tornik::UI::DateText
{
[[nodiscard]] std::string Day(std::int64_t ms); // "12 Kasım", "November 12"
[[nodiscard]] std::string Day(std::int32_t month, std::int32_t day);
[[nodiscard]] std::string Weekday(std::int32_t day); // 0 is Sunday
[[nodiscard]] std::string Moment(std::int64_t ms);   // "12 Kasım Perşembe 03:00", "Thursday 12 November 03:00"
[[nodiscard]] bool IsNewWeekOnSunday();              // as west of UTC, else it is on Monday
}

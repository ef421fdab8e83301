#pragma once

#include <cstdint>

#include "Base/Dates.h"
#include "Base/Numbers.h"

// The economy counts whole UTC days since 1970-01-01, a Thursday, and weeks that begin on Monday. Week 0 holds day 0.
// Seasons are the season pass's.
namespace Tornik::Core::Meta
{
namespace DayIndex
{
[[nodiscard]] constexpr std::int32_t FromUtc(std::int64_t unixMs)
{
    return Saturate<std::int32_t>(FloorDivide<std::int64_t>(unixMs, Dates::DayMs));
}
}

namespace WeekIndex
{
constexpr std::int32_t DaysBefore = 3; // of week 0 before day 0

[[nodiscard]] constexpr std::int32_t FromDay(std::int32_t day)
{
    return FloorDivide(SaturatingAdd(day, DaysBefore), 7);
}
[[nodiscard]] constexpr std::int32_t FirstDay(std::int32_t week)
{
    return SaturatingAdd(SaturatingMultiply(week, 7), -DaysBefore);
}
[[nodiscard]] constexpr std::int32_t DaysLeft(std::int32_t day) // with the day itself
{
    return 7 - FloorRemainder(SaturatingAdd(day, DaysBefore), 7);
}
}
}

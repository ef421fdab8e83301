#pragma once

#include <cstdint>

namespace Tornik::Core::Meta
{
// Where a player stands in the login calendar: as saved, or as the backend tells it. -1 stands for none.
struct LoginCalendar
{
    std::int32_t Season = -1;
    std::int32_t Got = -1; // bit n-1: gift n was taken
    std::int32_t Opened = 0;
    std::int32_t Tokens = 0;
    std::int32_t Day = -1; // it was brought up to

    bool operator==(const LoginCalendar&) const = default;
};
}

#pragma once

#include <cstdint>
#include <string>

namespace Tornik::Services::Backend
{
// What the backend tells a player, now or when they come back.
struct Notification
{
    std::string Id;
    std::int32_t Code = 0;
    std::string SenderId; // empty for the backend itself
    std::string Content;  // JSON
};
}

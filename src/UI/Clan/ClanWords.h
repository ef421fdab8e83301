#pragma once

#include <cstdint>
#include <string>

#include "Core/Clan/ClanFeedTime.h"
#include "Core/Clan/ClanView.h"

// What only the clan's own sheet says. Points in time are Unix milliseconds.
namespace Tornik::UI::ClanWords
{
[[nodiscard]] std::string Left(std::int64_t ms); // "3 gün 4 sa kaldı"
[[nodiscard]] std::string Ago(std::int64_t atMs, std::int64_t nowMs);
[[nodiscard]] std::string Clock(std::int64_t atMs);
[[nodiscard]] std::string Mark(const Core::Clan::ClanFeedMark& mark); // of a day, and of what is new
[[nodiscard]] std::string WeekEnd(std::int64_t endMs);                // day and time; 0 when it isn't known

[[nodiscard]] std::string Gap(const Core::Clan::ClanPlace& place); // to the next better clan
[[nodiscard]] std::string Role(Core::Clan::ClanRole role);
[[nodiscard]] std::string Joined(std::int64_t atMs, std::int64_t nowMs); // empty when it isn't known
[[nodiscard]] std::string Goal(std::int32_t kind, std::int32_t target);  // of the week
}

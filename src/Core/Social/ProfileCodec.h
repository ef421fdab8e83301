#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Meta/Profile/ProfileCard.h"

// What players publish of themselves.
namespace Tornik::Core::Social::ProfileCodec
{
constexpr std::int32_t MaxCount = 1'000'000;
constexpr std::int32_t MaxStars = 1000;
constexpr std::int32_t MaxSeason = 9999;
constexpr std::string_view Forbidden = "/.#$[]";

// What the backend takes as an account's id; also safe as a key and in an address.
[[nodiscard]] bool SafeId(std::string_view id);

[[nodiscard]] std::string Body(const Meta::ProfileCard& card); // members without the braces around them
// False for what is no card, which is left as it was. Only what is published is read.
bool TryParse(std::string_view json, Meta::ProfileCard& card);

[[nodiscard]] std::string ValidTitle(std::string_view badgeId);
[[nodiscard]] std::vector<std::string> ValidShowcase(std::span<const std::string> badgeIds);
}

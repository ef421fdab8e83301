#pragma once

#include <functional>
#include <string>
#include <string_view>

// How titles and badges of a profile are worded. Worlds are called as the caller says, else by their number.
namespace Tornik::UI::ProfileCardView
{
using WorldName = std::function<std::string(std::int32_t world)>;

[[nodiscard]] std::string TitleText(std::string_view titleBadge, const WorldName& worldName);
[[nodiscard]] std::string BadgeText(std::string_view id, const WorldName& worldName);
[[nodiscard]] std::string World(const WorldName& worldName, std::int32_t world);
}

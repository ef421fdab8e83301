#pragma once

#include <string>
#include <string_view>

// How titles and badges of a profile are worded.
namespace Tornik::UI::ProfileCardView
{
[[nodiscard]] std::string TitleText(std::string_view titleBadge);
[[nodiscard]] std::string BadgeText(std::string_view id);
}

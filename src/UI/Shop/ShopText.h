#pragma once

#include <string>
#include <string_view>

namespace Tornik::UI::ShopText
{
// How one comes by what isn't sold: in a word on its card, and as a button says it.
[[nodiscard]] std::string Source(std::string_view id);
[[nodiscard]] std::string HowToEarn(std::string_view id);
// Where an item of the road of invitations waits on it.
[[nodiscard]] std::string InviteStep(std::string_view id);
[[nodiscard]] std::string SetName(std::string_view setId);
}

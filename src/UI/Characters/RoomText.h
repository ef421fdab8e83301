#pragma once

#include <string>

namespace Tornik::UI::RoomText
{
// "Kıvıl'ın", "Kıvıl's"
[[nodiscard]] std::string Of(const std::string& name);
[[nodiscard]] std::string LookOf(const std::string& name); // in capitals
}

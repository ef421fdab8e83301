#pragma once

#include <string>

#include "Core/Race/Element.h"

namespace Tornik::UI::RoomText
{
[[nodiscard]] std::string ElementIcon(Core::Element element); // a class
// "Kıvıl'ın", "Kıvıl's"
[[nodiscard]] std::string Of(const std::string& name);
[[nodiscard]] std::string LookOf(const std::string& name); // in capitals
}

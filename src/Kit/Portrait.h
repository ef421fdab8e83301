#pragma once

#include <cstdint>
#include <string_view>

namespace Tornik::Ui
{
class Element;
}

// The face of a character as a small picture: ui/Kit.css has one for each element.
namespace Tornik::UI::Portrait
{
[[nodiscard]] std::string_view Face(std::int32_t element); // its class; the nearest one for an element that isn't there
void SetFace(Ui::Element* on, std::int32_t element);       // in place of the one before
}

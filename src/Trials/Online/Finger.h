#pragma once

#include <initializer_list>
#include <string_view>

#include "Engine/Ui/Element.h"

// Taps what shows on the screen, for who plays online by itself: as a finger would, only what can be seen, isn't
// covered and isn't off. False, and nothing happens, for anything else.
namespace Tornik::UI::Finger
{
[[nodiscard]] Ui::Element& Root(); // of all that shows
[[nodiscard]] bool IsShown(std::string_view name);

bool Tap(const Ui::Element* element);
bool Tap(std::string_view name);
bool TapFirst(std::initializer_list<std::string_view> names);    // that can be tapped
bool TapPart(std::string_view host, std::string_view partClass); // the first one
}

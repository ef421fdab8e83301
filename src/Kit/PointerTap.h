#pragma once

#include <optional>

#include "Engine/Ui/Element.h"

// Taps of a finger that isn't there: whoever plays without one reaches everything that reacts to it.
namespace Tornik::UI::PointerTap
{
inline constexpr int Pointer = 9; // beyond all real fingers

// A point of the element that a finger would reach; none when it is covered, clipped away or not shown.
[[nodiscard]] std::optional<Vec2> HitPoint(const Ui::Element* target);
// False, and nothing happens, when there is no such point.
bool Tap(const Ui::Element& target);
[[nodiscard]] bool IsText(const Ui::Element* element); // a text field, or within one
}

#pragma once

#include "Engine/Ui/Controls.h"

namespace Tornik::UI
{
// Where a text of this size lies in its room.
[[nodiscard]] Rect PlaceText(const Ui::TextElement& text, const Rect& room, Vec2 size);
// On the panel, of the words alone: the element itself may be much wider.
[[nodiscard]] Rect TextRect(const Ui::TextElement& text);
}

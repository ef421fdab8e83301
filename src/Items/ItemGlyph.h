#pragma once

#include "Core/Items/ItemKind.h"
#include "Engine/Math/Vectors.h"

namespace Tornik::Ui
{
class Element;
class Painter;
}

namespace Tornik::Items
{
// A small picture of an item or a skill, drawn into a square of that size at the painter's origin.
void PaintItemGlyph(Ui::Painter& painter, Core::ItemKind kind, float size);
// The same, as wide as the element, from now on.
void ShowItemGlyph(Ui::Element& on, Core::ItemKind kind);
}

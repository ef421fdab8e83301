#pragma once

#include "Engine/Ui/Element.h"

// Where phones have a notch, a camera hole or a bar of their own. A development build simulates such a phone by four
// numbers in "safe-insets.txt" in the game's data folder: left, top, right and bottom, each a share of the screen's
// height.
namespace Tornik::UI::SafeAreaPadding
{
// What the file says for a screen of this size, in pixels with y upwards; the whole screen when it says nothing.
[[nodiscard]] Rect ScreenSafe(Vec2 pixels);
[[nodiscard]] Ui::Edges Insets(const Ui::Panel* panel); // panel units; 0 without a panel
// What stands at the sides of a full screen keeps this distance from both, so that it doesn't jump when the phone is
// turned round.
[[nodiscard]] float SideMargin(const Ui::Edges& insets);
void Apply(Ui::Element* root, const Ui::Panel* panel);  // as the element's padding

// Draws the edges of a sheet's frame in. What lies 48 units from its sides is clear of a notch then, on either side, as
// the phone is held.
void DrawIn(Ui::Element* frame);
void ForgetOverride(); // the file is read once a run; this lets the next use read it again
}

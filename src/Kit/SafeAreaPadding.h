#pragma once

#include <cstdint>

#include "Engine/Ui/Element.h"

// Where phones have a notch, a camera hole or a bar of their own. A development build simulates such a phone by four
// numbers in "safe-insets.txt" in the game's data folder: left, top, right and bottom, each a share of the screen's
// height, for a phone that has its camera on the left.
namespace Tornik::UI::SafeAreaPadding
{
// What the file says for a screen of this size, in pixels with y upwards; the whole screen when it says nothing.
[[nodiscard]] Rect ScreenSafe(Vec2 pixels);
[[nodiscard]] Ui::Edges Insets(const Ui::Panel* panel); // panel units; 0 without a panel
void Apply(Ui::Element* root, const Ui::Panel* panel);  // as the element's padding

// What stands at the sides of a full screen keeps this distance from both, so that it doesn't jump when the phone is
// turned round; `own` is what it keeps anyway, in panel units.
inline constexpr float OwnMargin = 48;
[[nodiscard]] float SideMargin(const Ui::Edges& insets, float own = OwnMargin);

// How far a full screen's frame is drawn in, so that what lies OwnMargin from its sides is clear of a notch.
enum class Sides : std::uint8_t
{
    Alike,  // whichever way the phone is held
    Camera, // only where the notch is now: for screens that need the width
};
[[nodiscard]] Ui::Edges FrameEdges(const Ui::Edges& insets, Sides sides = Sides::Alike);
void DrawIn(Ui::Element* frame, Sides sides = Sides::Alike);
void ForgetOverride(); // the file is read once a run; this lets the next use read it again
}

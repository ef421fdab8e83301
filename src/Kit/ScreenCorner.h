#pragma once

#include <array>
#include <limits>

#include "Engine/Ui/Element.h"

// Displays have round corners. They count as circles as large as the largest safe-area inset, and what is to be pressed
// there is pushed inwards until it clears them.
namespace Tornik::UI::ScreenCorner
{
inline constexpr float Gap = 8;                         // from the arc
inline constexpr const char* SafeClass = "corner-safe"; // asks to be kept clear; so does every "kclose"
inline constexpr const char* KeptClass = "corner-kept";
inline constexpr float RoundShare = 0.29f; // of its radius lies a round corner's outermost point inside the box

// Top left, top right, bottom left, bottom right: how far a box's own corner points lie inside it.
using Corners = std::array<float, 4>;

struct Overrun
{
    float Depth = -std::numeric_limits<float>::infinity(); // beyond the arc; below 0 within
    Vec2 Inward;                                           // the way back, of length 1
};

[[nodiscard]] float Radius(const Ui::Edges& insets);
[[nodiscard]] Corners Rounds(const Ui::Element& element, const Rect& box);
[[nodiscard]] Overrun Overflow(const Rect& box, const Rect& screen, float radius, const Corners& rounds);
[[nodiscard]] Vec2 Push(const Rect& box, const Rect& screen, float radius, const Corners& rounds, float gap);
// How far a box must move left until its upper right corner is clear.
[[nodiscard]] float LeftRoom(const Rect& box, const Rect& screen, float radius, float round, float gap);
// The same for an element in a card that lies `cardRight` units from the right edge of the screen.
[[nodiscard]] float CardRoom(const Ui::Element* element, float cardRight);

// From now on, whatever the layout does.
void KeepAll(Ui::Element* root);
void Keep(Ui::Element* control, const Ui::Element* root);
}

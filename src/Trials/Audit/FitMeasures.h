#pragma once

#include <optional>

#include "Kit/TextRect.h"

// Where things really are on a screen, and whether they draw anything: what the layout audit measures by. All of it is
// of the last frame, in panel units.
namespace Tornik::UI::FitMeasures
{
// How far something may reach out of where it belongs, and how far a text, whose box isn't seen.
inline constexpr float Slack = 1.5f;
inline constexpr float FlowSlack = 4;
inline constexpr float TextFlowSlack = 8; // up and down
// Of the screen: what is larger is no card and no frame.
inline constexpr float FrameScreenShare = 0.5f;

// Of the element itself: what lies above it doesn't count.
[[nodiscard]] bool Visible(const Ui::Element& element);
[[nodiscard]] bool LeftOut(const Ui::Element& element); // of all looks, with what it holds
[[nodiscard]] bool HasImage(const Ui::Element& element);
[[nodiscard]] bool HasGround(const Ui::Element& element); // a colour or a picture
[[nodiscard]] int SeenSides(const Ui::Element& element);  // of its border, 0 to 4
[[nodiscard]] bool HasBox(const Ui::Element& element); // that holds others: a ground, a picture, a line above or below
[[nodiscard]] bool DrawsBox(const Ui::Element& element);                   // any ground, picture or side that is seen
[[nodiscard]] bool HasText(Ui::Element& element);                          // itself or something visible in it
[[nodiscard]] const Ui::TextElement* WithText(const Ui::Element& element); // none without a text of its own
// The nearest box that the element lies in. None beyond its document, or beyond a view that scrolls it.
[[nodiscard]] const Ui::Element* BoxAround(const Ui::Element& element);
[[nodiscard]] const Ui::Element* AncestorWith(const Ui::Element& element, std::string_view className); // the nearest
[[nodiscard]] bool IsControl(const Ui::Element& element); // scrollers, fields and sliders
[[nodiscard]] bool IsBadge(const Ui::Element& element);   // a count that sticks out of what it counts for
[[nodiscard]] bool Wraps(const Ui::Element& element);

[[nodiscard]] std::optional<Rect> EdgeVisual(const Ui::Element& element); // its box, else the letters themselves
[[nodiscard]] Rect InkRect(const Ui::TextElement& text); // from the top of the capitals to the base line
[[nodiscard]] Rect InnerBox(const Ui::Element& element); // inside its border, in the panel

[[nodiscard]] inline float Area(const Rect& r)
{
    return r.Width * r.Height;
}
[[nodiscard]] bool Inside(const Rect& r, const Rect& outer, float slack = Slack);

// By how much a box reaches out of another; at least 0.
struct Overhang
{
    float Across = 0;
    float Down = 0;
};
[[nodiscard]] Overhang OverhangOf(const Rect& r, const Rect& outer);
}

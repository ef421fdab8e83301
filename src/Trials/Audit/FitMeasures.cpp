/*
 * Answers what the layout audit asks about an element: whether it is seen, what it draws, and
 * where. It reads resolved styles and laid out rectangles and changes nothing, so a layout has to
 * have run before. EdgeVisual joins the parts: it takes the whole rectangle where DrawsBox finds
 * one, else the letters from InkRect, which relies on MetricsOf and Shrink. Inside is a yes or no
 * drawn from OverhangOf.
 */
#include "Trials/Audit/FitMeasures.h"

#include <algorithm>
#include <cmath>

#include "Engine/Ui/Image.h"

namespace Tornik::UI::FitMeasures
{
namespace
{
constexpr float LeastSeen = 0.1f;          // opacity of a ground or a side
constexpr float CapitalsShare = 0.7f;      // of the ascent, when a face doesn't say
constexpr const char* Shell = "hc__shell"; // stands in for the box of its parent

// Per unit of font size.
struct Metrics
{
    float Ascent = 0;
    float Capitals = 0;
    float Descent = 0;
};

Metrics MetricsOf(const Ui::TextElement& text)
{
    const Ui::FontFace face = text.Face();
    // Without usable lines all shares are 0, and InkRect then trims nothing off the text's box.
    if (face.PointSize <= 0 || face.AscentLine <= 0)
        return {};
    const float capitals = face.CapLine > 0 ? face.CapLine : CapitalsShare * face.AscentLine;
    // The descent line lies below the base line and is negative, so its sign is turned. A face of
    // size 100 with an ascent of 90, a descent of -20 and no capital line gives 0.9, 0.63 and 0.2.
    return {face.AscentLine / face.PointSize, capitals / face.PointSize, -face.DescentLine / face.PointSize};
}

// How far a text that may shrink does so to fit its width.
float Shrink(const Ui::TextElement& text, float room)
{
    const Ui::Style& style = text.Resolved();
    const float natural = text.MeasureFree(text.Text()).X;
    if (style.FitMin <= 0 || style.FontSize <= 0 || room >= natural)
        return 1;
    // A font of 20 that may go down to 12, 200 wide in a room of 100, would need 0.5 but stops at
    // 0.6. The inner min keeps the lower bound from passing 1, as std::clamp needs its bounds in
    // order.
    return std::clamp(room / std::max(natural, 1.0f), std::min(style.FitMin / style.FontSize, 1.0f), 1.0f);
}
}

bool Visible(const Ui::Element& element)
{
    // An element without a layout has NaN for its size and counts as not visible, which keeps NaN
    // out of later comparisons.
    const Ui::Style& style = element.Resolved();
    const Rect place = element.WorldRect();
    return style.Display != Ui::Display::None && style.Visibility != Ui::Visibility::Hidden && style.Opacity >= 0.05f &&
           !std::isnan(place.Width) && !std::isnan(place.Height);
}

bool LeftOut(const Ui::Element& element)
{
    return element.HasClass("fit-ignore");
}

bool HasImage(const Ui::Element& element)
{
    return element.Resolved().BackgroundImage != nullptr;
}

bool HasGround(const Ui::Element& element)
{
    return element.Resolved().BackgroundColor.A > LeastSeen || HasImage(element);
}

int SeenSides(const Ui::Element& element)
{
    const Ui::Style& style = element.Resolved();
    const auto isSeen = [](float width, const Color& color) { return width >= 1 && color.A > LeastSeen; };
    return isSeen(style.BorderTopWidth, style.BorderTopColor) +
           isSeen(style.BorderBottomWidth, style.BorderBottomColor) +
           isSeen(style.BorderLeftWidth, style.BorderLeftColor) +
           isSeen(style.BorderRightWidth, style.BorderRightColor);
}

bool HasBox(const Ui::Element& element)
{
    // Unlike DrawsBox, this leaves out render textures and side borders, and takes top and bottom
    // borders by width alone, whatever their colour.
    const Ui::Style& style = element.Resolved();
    return style.BackgroundColor.A > LeastSeen ||
           (style.BackgroundImage && style.BackgroundImage->Kind != Ui::ImageKind::RenderTexture) ||
           style.BorderTopWidth >= 1 || style.BorderBottomWidth >= 1;
}

bool DrawsBox(const Ui::Element& element)
{
    // A first child with the shell class draws the box for its parent; later children aren't
    // looked at.
    return HasGround(element) || SeenSides(element) > 0 || (element.Count() > 0 && element.Child(0)->HasClass(Shell));
}

const Ui::TextElement* WithText(const Ui::Element& element)
{
    const auto* const text = dynamic_cast<const Ui::TextElement*>(&element);
    return text && !text->Text().empty() ? text : nullptr;
}

bool HasText(Ui::Element& element)
{
    // A hidden child rules out all that it holds. The element's own visibility isn't tested, so
    // callers have to do that.
    return WithText(element) || std::ranges::any_of(element.Hierarchy(), [](const auto& child)
                                                    { return Visible(*child) && HasText(*child); });
}

const Ui::Element* BoxAround(const Ui::Element& element)
{
    const Ui::Element* above = element.Parent();
    // The walk stops before it tests a document root or scroll view, so neither is returned even
    // if it has a ground.
    while (above && !dynamic_cast<const Ui::DocumentRoot*>(above) && !dynamic_cast<const Ui::ScrollView*>(above))
    {
        if (HasBox(*above))
            return above;
        above = above->Parent();
    }
    return nullptr;
}

const Ui::Element* AncestorWith(const Ui::Element& element, std::string_view className)
{
    const Ui::Element* above = element.Parent();
    while (above && !above->HasClass(className))
        above = above->Parent();
    return above;
}

bool IsControl(const Ui::Element& element)
{
    return dynamic_cast<const Ui::Scroller*>(&element) || element.HasClass(Ui::TextField::BuiltInClass) ||
           element.HasClass(Ui::Slider::BuiltInClass);
}

bool IsBadge(const Ui::Element& element)
{
    return element.HasClass("badge") || element.HasClass("kbadge");
}

bool Wraps(const Ui::Element& element)
{
    const Ui::WhiteSpace space = element.Resolved().WhiteSpace;
    return space == Ui::WhiteSpace::Normal || space == Ui::WhiteSpace::PreWrap;
}

std::optional<Rect> EdgeVisual(const Ui::Element& element)
{
    Rect drawn;
    if (DrawsBox(element))
        drawn = element.WorldRect();
    else if (const auto* const text = WithText(element))
        drawn = InkRect(*text);
    // Less than one unit in either direction counts as nothing drawn.
    return drawn.Width >= 1 && drawn.Height >= 1 ? std::optional(drawn) : std::nullopt;
}

Rect InkRect(const Ui::TextElement& text)
{
    constexpr float WrapSlack = 2;
    const Ui::Style& style = text.Resolved();
    const Rect room = text.ContentRect();
    // Wrapping text gets 2 units more, so that rounding doesn't break one that just fits into
    // another line. The width is cut back to the room below.
    const Vec2 size = text.MeasureAtMost(text.Text(), room.Width + (Wraps(text) ? WrapSlack : 0));
    const float shrink = Shrink(text, room.Width);
    Rect ink = PlaceText(text, room, {std::min(size.X * shrink, room.Width), size.Y * shrink});

    const Metrics metrics = MetricsOf(text);
    // Trims the space above the capitals of the first line and below the base line of the last. At
    // size 20 with the shares 0.9, 0.63 and 0.2, a box 24 high loses 5.4 and 4 and leaves 14.6.
    // The outline then widens it on all sides.
    const float above = shrink * style.FontSize * (metrics.Ascent - metrics.Capitals);
    const float below = shrink * style.FontSize * metrics.Descent;
    const float outline = style.TextOutlineWidth;
    ink = {ink.X - outline, ink.Y + above - outline, ink.Width + 2 * outline, ink.Height - above - below + 2 * outline};
    return text.ToPanel(ink);
}

Rect InnerBox(const Ui::Element& element)
{
    const Rect box = element.WorldRect();
    const Ui::Edges border = element.Border();
    return {box.X + border.Left, box.Y + border.Top, box.Width - border.Left - border.Right,
            box.Height - border.Top - border.Bottom};
}

bool Inside(const Rect& r, const Rect& outer, float slack)
{
    const Overhang out = OverhangOf(r, outer);
    return out.Across <= slack && out.Down <= slack;
}

Overhang OverhangOf(const Rect& r, const Rect& outer)
{
    // The larger of both sides, not their sum: 8 to 35 in 10 to 30 sticks out by 2 and 5, and
    // gives 5.
    return {std::max({outer.X - r.X, r.Right() - outer.Right(), 0.0f}),
            std::max({outer.Y - r.Y, r.Bottom() - outer.Bottom(), 0.0f})};
}
}

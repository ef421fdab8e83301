/*
 * Draws the pictures of items from a table of small vector paths. PaintItemGlyph goes through the
 * table in order, has a PathReader turn the text of each part of the wanted kind into the
 * painter's current path, and then fills or strokes that path. ShowItemGlyph ties this to the
 * painting of an element. Coordinates, radii and line widths share one scale, so a glyph keeps its
 * proportions at any size.
 */
#include "Items/ItemGlyph.h"

#include <cstdint>
#include <string_view>

#include "Engine/Ui/Element.h"
#include "Engine/Ui/Painter.h"

namespace Tornik::Items
{
namespace
{
// Ink is also the outline of Filled and Cord parts, whatever their own colour.
constexpr std::uint32_t Ink = 0x2B1E33;
constexpr std::uint32_t Cream = 0xFFF6E0;
constexpr std::uint32_t Coral = 0xFF6F5B;
constexpr std::uint32_t Gold = 0xFFC93C;
constexpr std::uint32_t Teal = 0x2EC4B6;
constexpr std::uint32_t Sky = 0x6EC6FF;
constexpr std::uint32_t Grey = 0x9AA0B5;
constexpr std::uint32_t Pink = 0xFF8FB1;

enum class Drawn : std::uint8_t
{
    Filled, // with an outline of ink
    Cord,   // a line with one
    Line
};

// A part of a glyph, in a box of 64 by 64. M x y begins, L x y leads on, Q and C bend there with one and two control
// points, Z closes, O x y r is a circle. Later parts lie over earlier ones.
struct Part
{
    Core::ItemKind Kind;
    Drawn As;
    std::uint32_t Color;
    std::string_view Path;
};

using enum Core::ItemKind;
using enum Drawn;
// Order counts within a kind: the balloon's string comes before its body, which thus covers the
// string's upper end. Control points may leave the box, as the ash cloud's x of -2 does. A kind
// without entries paints nothing.
constexpr Part Parts[] = {
    {Saw, Filled, Cream, "M 28 6 L 36 6 L 36 22 L 28 22 Z"},
    {Saw, Filled, Gold, "M 8 26 Q 32 12 56 26 L 35 58 L 29 58 Z"},
    {Saw, Line, Coral, "M 15 33 Q 32 42 49 33"},
    {Trap, Filled, Grey, "M 6 46 L 12 24 L 20 42 L 28 22 L 36 42 L 44 24 L 52 46 L 58 56 L 6 56 Z"},
    {Shield, Filled, Teal, "M 32 5 Q 44 13 57 13 Q 57 44 32 59 Q 7 44 7 13 Q 20 13 32 5 Z"},
    {Shield, Line, Cream, "M 21 30 L 30 40 L 44 21"},
    {Rock, Filled, Grey, "M 12 49 L 7 30 L 21 11 L 44 9 L 58 28 L 52 51 L 32 58 Z"},
    {Rock, Line, Ink, "M 23 24 L 34 30 L 31 42"},
    {Balloon, Line, Ink, "M 32 46 Q 25 52 34 61"},
    {Balloon, Filled, Coral, "M 32 5 C 54 5 56 30 35 46 L 29 46 C 8 30 10 5 32 5 Z"},
    {Ghost, Filled, Cream, "M 10 57 L 10 28 C 10 1 54 1 54 28 L 54 57 L 43 49 L 32 57 L 21 49 Z"},
    {Ghost, Filled, Ink, "O 24 28 3"},
    {Ghost, Filled, Ink, "O 40 28 3"},
    {Lightning, Filled, Gold, "M 37 3 L 11 36 L 28 36 L 21 61 L 53 24 L 35 24 Z"},
    {Boost, Filled, Gold, "M 6 10 L 30 32 L 6 54 L 6 42 L 17 32 L 6 22 Z"},
    {Boost, Filled, Coral, "M 32 10 L 58 32 L 32 54 L 32 42 L 43 32 L 32 22 Z"},
    {Missile, Filled, Grey, "M 24 20 L 7 9 L 12 32 L 7 55 L 24 44 Z"},
    {Missile, Filled, Coral, "M 60 32 Q 46 17 22 19 L 22 45 Q 46 47 60 32 Z"},
    {Missile, Filled, Cream, "O 40 32 4"},
    {Nova, Filled, Gold, "M 32 3 L 40 23 L 61 25 L 44 39 L 50 60 L 32 48 L 14 60 L 20 39 L 3 25 L 24 23 Z"},
    {Supernova, Filled, Coral,
     "M 32 2 L 40 15 L 56 9 L 51 26 L 62 36 L 48 42 L 46 59 L 32 50 L 18 59 L 16 42 L 2 36 L 13 26 L 8 9 L 24 15 Z"},
    {Supernova, Filled, Gold, "O 32 33 9"},
    {Magnet, Filled, Coral, "M 7 9 L 23 9 L 23 32 C 23 46 41 46 41 32 L 41 9 L 57 9 L 57 34 C 57 66 7 66 7 34 Z"},
    {Magnet, Filled, Cream, "M 7 9 L 23 9 L 23 20 L 7 20 Z"},
    {Magnet, Filled, Cream, "M 41 9 L 57 9 L 57 20 L 41 20 Z"},
    {Swap, Filled, Teal, "M 6 15 L 38 15 L 38 5 L 59 21 L 38 36 L 38 27 L 6 27 Z"},
    {Swap, Filled, Gold, "M 58 37 L 26 37 L 26 28 L 5 44 L 26 60 L 26 49 L 58 49 Z"},
    {Oil, Filled, Ink, "M 32 5 C 41 20 54 30 52 43 C 48 63 16 63 12 43 C 10 30 23 20 32 5 Z"},
    {Oil, Line, Grey, "M 21 42 Q 23 51 32 52"},
    {Spring, Cord, Teal, "M 12 58 L 52 46 L 12 34 L 52 22"},
    {Spring, Filled, Gold, "M 7 6 L 57 6 L 57 17 L 7 17 Z"},
    {BirdFlock, Line, Ink, "M 5 25 Q 15 10 24 25 Q 33 10 43 23"},
    {BirdFlock, Line, Ink, "M 22 49 Q 32 34 40 49 Q 50 34 60 47"},
    {GumRain, Filled, Pink, "M 7 22 C 14 1 52 2 56 22 C 63 46 44 42 42 51 C 38 62 27 62 25 51 C 23 41 1 44 7 22 Z"},
    {GumRain, Line, Cream, "M 18 22 Q 21 14 29 13"},
    {Hourglass, Filled, Sky, "M 13 9 L 51 9 Q 49 26 37 32 Q 49 38 51 55 L 13 55 Q 15 38 27 32 Q 15 26 13 9 Z"},
    {Hourglass, Filled, Gold, "M 20 54 Q 32 38 44 54 Z"},
    {Hourglass, Line, Ink, "M 8 9 L 56 9 M 8 55 L 56 55"},
    {Sled, Line, Ink, "M 5 50 L 48 50 Q 60 48 58 34 M 18 34 L 18 50 M 42 34 L 42 50"},
    {Sled, Filled, Coral, "M 8 22 L 54 22 L 54 34 L 8 34 Z"},
    {Seagull, Filled, Cream, "M 3 19 Q 20 12 31 29 Q 42 10 61 16 Q 49 26 41 43 Q 28 54 21 41 Q 17 27 3 19 Z"},
    {Seagull, Filled, Gold, "M 38 43 L 54 48 L 39 52 Z"},
    {Snowman, Filled, Cream, "O 32 44 16"},
    {Snowman, Filled, Cream, "O 32 18 11"},
    {Snowman, Filled, Coral, "M 32 17 L 49 22 L 32 24 Z"},
    {BeachBall, Filled, Cream, "O 32 32 27"},
    {BeachBall, Filled, Coral, "M 32 5 Q 9 19 13 51 Q 37 41 32 5 Z"},
    {BeachBall, Filled, Sky, "M 32 5 Q 60 17 54 47 Q 33 37 32 5 Z"},
    {AshCloud, Filled, Grey, "M 16 52 C -2 52 1 30 16 30 C 14 9 39 5 43 23 C 63 19 66 52 46 52 Z"},
    {WindTunnel, Cord, Cream, "M 6 21 L 38 21 C 55 21 53 3 39 8 M 6 37 L 48 37 C 64 37 61 58 46 53 M 6 53 L 30 53"},
    {Mirror, Filled, Gold, "M 27 42 L 37 42 L 38 61 L 26 61 Z"},
    {Mirror, Filled, Sky, "M 32 3 C 56 3 56 44 32 44 C 8 44 8 3 32 3 Z"},
    {Mirror, Line, Cream, "M 23 26 L 35 13"},
    {Door, Filled, Gold, "M 12 59 L 12 20 C 12 -1 52 -1 52 20 L 52 59 Z"},
    {Door, Filled, Ink, "M 22 59 L 22 25 C 22 11 42 11 42 25 L 42 59 Z"},
};

// Walks through a path once, cutting words off the front of what is left, so a reader is spent
// after one Draw. Words must be separated by exactly one space, with none in front: an empty word
// has no first character to look at.
class PathReader
{
public:
    PathReader(Ui::Painter& painter, std::string_view path, float scale) : _painter(painter), _left(path), _scale(scale)
    {
    }

    // Only sets the painter's current path. Filling and stroking are left to the caller, who can
    // use the same path more than once.
    void Draw()
    {
        // Without this the part before would still belong to the path and be painted again in this
        // part's colour.
        _painter.BeginPath();
        while (!_left.empty())
        {
            // Each segment needs its own letter. A second point after an L isn't taken as another
            // line: its numbers would be read as commands and land in the default case.
            const char command = Word().front();
            switch (command)
            {
            case 'M':
                _painter.MoveTo(Point());
                break;
            case 'L':
                _painter.LineTo(Point());
                break;
            case 'Q':
            {
                // Read into a variable first, since C++ doesn't fix the order in which arguments
                // are evaluated, and the control point stands before the end point in the text.
                const Vec2 control = Point();
                _painter.QuadraticTo(control, Point());
                break;
            }
            case 'C':
            {
                const Vec2 first = Point();
                const Vec2 second = Point();
                _painter.BezierTo(first, second, Point());
                break;
            }
            case 'O':
            {
                // The centre has to be read before the radius, for the same reason. The radius
                // goes through Number and is scaled like a coordinate; the angles are not.
                const Vec2 centre = Point();
                _painter.Arc(centre, Number(), 0, 360);
                break;
            }
            // Z takes no numbers. Unknown letters end up here too.
            default:
                _painter.ClosePath();
            }
        }
    }

private:
    // Takes the next word and the space behind it off the text: from "L 36 6" it returns "L" and
    // leaves "36 6".
    std::string_view Word()
    {
        const std::string_view word = _left.substr(0, _left.find(' '));
        // The last word has no space behind it, so its size plus one would reach past the end,
        // which remove_prefix doesn't allow.
        _left.remove_prefix(std::min(_left.size(), word.size() + 1));
        return word;
    }
    // Whole numbers only: a decimal point would be counted as a digit. The minus is skipped while
    // the digits add up and applied at the end, so "-2" at a scale of 0.5 gives -1.
    float Number()
    {
        int value = 0;
        const std::string_view word = Word();
        for (const char c : word)
            value = c == '-' ? value : value * 10 + (c - '0');
        return static_cast<float>(word.starts_with('-') ? -value : value) * _scale;
    }
    Vec2 Point()
    {
        const float x = Number();
        return {x, Number()};
    }

    Ui::Painter& _painter;
    // Looks into the text it was given, without a copy; the table's literals last as long as the
    // program.
    std::string_view _left;
    float _scale;
};
}

void PaintItemGlyph(Ui::Painter& painter, Core::ItemKind kind, float size)
{
    constexpr float Box = 64;
    // At a size of 32 the scale is 0.5: a point at 64 lands on 32, and the outline of 4 becomes 2
    // wide.
    const float scale = size / Box;
    // These stay set on the painter afterwards, as do the colours and the line width.
    painter.LineJoin = Ui::LineJoin::Round;
    painter.LineCap = Ui::LineCap::Round;
    for (const Part& part : Parts)
    {
        if (part.Kind != kind)
            continue;
        PathReader(painter, part.Path, scale).Draw();
        // Strokes the path that Draw has just left in the painter. The width is in units of the
        // box.
        const auto stroke = [&painter, scale](std::uint32_t color, float width)
        {
            painter.StrokeColor = Color::FromHex(color);
            painter.LineWidth = width * scale;
            painter.Stroke();
        };
        constexpr float Outline = 4, Width = 7;
        // The outline comes after the fill, which would otherwise cover its inner half.
        if (part.As == Filled)
        {
            painter.FillColor = Color::FromHex(part.Color);
            painter.Fill();
            stroke(Ink, Outline);
            continue;
        }
        // A line of 11 in ink below one of 7 in colour leaves 2 units of ink on either side.
        if (part.As == Cord)
            stroke(Ink, Width + Outline);
        stroke(part.Color, Width);
    }
}

void ShowItemGlyph(Ui::Element& on, Core::ItemKind kind)
{
    // The width is asked for at each painting, so the glyph follows an element that changes its
    // size. The height isn't looked at. The callback refers to the element and must not be called
    // after its end.
    on.OnPaint([&on, kind](Ui::Painter& painter) { PaintItemGlyph(painter, kind, on.ContentRect().Width); });
}
}

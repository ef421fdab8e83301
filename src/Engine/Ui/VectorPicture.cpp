/*
 * Reads a small part of SVG, circles and paths with absolute commands directly below the root, and
 * gives back the picture's proportions with a function that draws it at any size. Read takes the
 * markup apart, ReadShape turns one node into steps, fill and stroke, and Draw replays the steps
 * on a painter, scaled from the view box to the wanted size. A node that can't be read as a shape
 * is left out with a warning.
 */
#include "Engine/Ui/VectorPicture.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <optional>
#include <utility>
#include <vector>

#include "Base/Format.h"
#include "Base/Log.h"
#include "Base/Text.h"
#include "Engine/Ui/Markup.h"
#include "Engine/Ui/Painter.h"
#include "Engine/Ui/Properties.h"

namespace Tornik::Ui
{
namespace
{
struct Step
{
    char Command = 0;             // as paths write it; 'O' is a circle of the radius Points[1].X
    std::array<Vec2, 3> Points{}; // as many as the command takes
};
struct Shape
{
    std::vector<Step> Steps;
    std::optional<Color> Fill;
    std::optional<Color> Stroke;
    float LineWidth = 1;
};
struct Shapes
{
    Rect View;
    std::vector<Shape> All;
};

std::string_view Attribute(const MarkupNode& node, std::string_view name)
{
    for (const auto& [key, value] : node.Attributes)
        if (key == name)
            return value;
    return {};
}

// Words and numbers stand between blanks or commas; a command may touch the number that follows it.
std::string_view NextWord(std::string_view& rest)
{
    rest.remove_prefix(std::min(rest.find_first_not_of(" ,\t\r\n"), rest.size()));
    const bool isCommand = !rest.empty() && std::isalpha(static_cast<unsigned char>(rest.front())) != 0;
    // Splits "M10,20L5" into M, 10, 20, L and 5. At the end of the text the word is empty, which
    // ends the loop in ReadPath.
    const std::size_t end = isCommand ? 1 : std::min(rest.find_first_of(" ,\t\r\nMLQCZ"), rest.size());
    return std::exchange(rest, rest.substr(end)).substr(0, end);
}

float NumberOr(std::string_view text, float otherwise)
{
    return static_cast<float>(Text::ParseDouble(text).value_or(static_cast<double>(otherwise)));
}

int PointsOf(char command)
{
    constexpr std::string_view Known = "ZMLQC";
    constexpr std::array<int, 5> Points = {0, 1, 1, 2, 3};
    const std::size_t found = Known.find(command);
    return found == std::string_view::npos ? -1 : Points[found];
}

// False when there is something in it that isn't known.
bool ReadPath(std::string_view text, std::vector<Step>& steps)
{
    char command = 0;
    for (std::string_view word = NextWord(text); !word.empty(); word = NextWord(text))
    {
        const bool isCommand = std::isalpha(static_cast<unsigned char>(word.front())) != 0;
        if (isCommand)
            command = word.front();
        const int count = PointsOf(command);
        // A number where a command could stand repeats the last one, so "L1 2 3 4" gives two
        // lines. That can't work before the first command or after Z, which takes no numbers.
        if (count < 0 || (count == 0 && !isCommand))
            return false;
        Step step{.Command = command};
        for (int i = 0; i < count; ++i)
        {
            // Without a command letter the word in hand is already the first x.
            const auto x = Text::ParseDouble(i == 0 && !isCommand ? word : NextWord(text));
            const auto y = Text::ParseDouble(NextWord(text));
            if (!x || !y)
                return false;
            step.Points[static_cast<std::size_t>(i)] = {static_cast<float>(*x), static_cast<float>(*y)};
        }
        steps.push_back(step);
    }
    return true;
}

std::optional<Color> Paint(const MarkupNode& node, const char* name, std::optional<Color> otherwise)
{
    const std::string_view text = Attribute(node, name);
    // A missing attribute gives the default; "none" and a colour that can't be read give no paint.
    return text == "none" ? std::nullopt : text.empty() ? otherwise : ParseColor(text);
}

std::optional<Shape> ReadShape(const MarkupNode& node)
{
    Shape shape;
    if (node.Kind == "circle")
        shape.Steps.push_back({.Command = 'O',
                               .Points = {Vec2{NumberOr(Attribute(node, "cx"), 0), NumberOr(Attribute(node, "cy"), 0)},
                                          Vec2{NumberOr(Attribute(node, "r"), 0), 0}}});
    else if (node.Kind != "path" || !ReadPath(Attribute(node, "d"), shape.Steps))
        return {};
    shape.Fill = Paint(node, "fill", Color::Black());
    if (shape.Fill)
        shape.Fill->A *= NumberOr(Attribute(node, "fill-opacity"), 1);
    shape.Stroke = Paint(node, "stroke", {});
    shape.LineWidth = NumberOr(Attribute(node, "stroke-width"), 1);
    return shape;
}

Shapes Read(std::string_view text, const std::string& path)
{
    Shapes drawing;
    for (const MarkupNode& root : ParseMarkup(text, path))
    {
        // With several roots all shapes go into one drawing, while the last root's view box
        // counts. Missing numbers become 0, and no width or height makes the picture empty.
        std::string_view view = Attribute(root, "viewBox");
        for (float* const side : {&drawing.View.X, &drawing.View.Y, &drawing.View.Width, &drawing.View.Height})
            *side = NumberOr(NextWord(view), 0);
        for (const MarkupNode& node : root.Children)
            if (auto shape = ReadShape(node))
                drawing.All.push_back(std::move(*shape));
            else
                Log::Warning(Format("{0}:{1}: this can't be drawn", path, node.Line));
    }
    return drawing;
}

void Draw(const Shape& shape, Painter& painter, const Rect& view, Vec2 scale)
{
    const auto at = [&](Vec2 p) { return Vec2{(p.X - view.X) * scale.X, (p.Y - view.Y) * scale.Y}; };
    // Circles and line widths take the smaller scale, so they stay round and even in a stretched
    // picture: a view of 100 by 50 drawn at 200 by 200 has scales 2 and 4, and a radius of 10
    // becomes 20.
    const float unit = std::min(scale.X, scale.Y);
    painter.BeginPath();
    for (const auto& [command, p] : shape.Steps)
        switch (command)
        {
        case 'M':
            painter.MoveTo(at(p[0]));
            break;
        case 'L':
            painter.LineTo(at(p[0]));
            break;
        case 'Q':
            painter.QuadraticTo(at(p[0]), at(p[1]));
            break;
        case 'C':
            painter.BezierTo(at(p[0]), at(p[1]), at(p[2]));
            break;
        case 'O':
            painter.Arc(at(p[0]), p[1].X * unit, 0, 360);
            painter.ClosePath();
            break;
        default:
            painter.ClosePath();
        }
    // The fill comes first, so that the line lies over its edge.
    if (shape.Fill)
    {
        painter.FillColor = *shape.Fill;
        painter.Fill();
    }
    if (shape.Stroke)
    {
        painter.StrokeColor = *shape.Stroke;
        painter.LineWidth = shape.LineWidth * unit;
        painter.Stroke();
    }
}
}

VectorPicture ReadVectorPicture(std::string_view text, const std::string& path)
{
    Shapes drawing = Read(text, path);
    const Rect view = drawing.View;
    // The function below divides by these, so a view without a size gets a ratio of 0 and draws
    // nothing.
    if (view.Width <= 0 || view.Height <= 0)
        return {0, [](Painter&, Vec2) {}};
    // The function owns the shapes, which hold no views into the text, so the text may go once
    // this returns. The ratio is taken from the copy in view, as drawing is moved away here.
    return {view.Width / view.Height, [drawing = std::move(drawing)](Painter& painter, Vec2 size)
            {
                painter.LineJoin = LineJoin::Round;
                painter.LineCap = LineCap::Round;
                for (const Shape& shape : drawing.All)
                    Draw(shape, painter, drawing.View, {size.X / drawing.View.Width, size.Y / drawing.View.Height});
            }};
}
}

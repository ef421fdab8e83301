#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "Engine/Math/Vectors.h"
#include "Engine/Ui/Style.h"

// Flexible boxes by the rules of CSS: rows and columns, wrapping, growing and shrinking, percentages, limits and
// absolute boxes. Sizes run from border to border; a box may shrink to nothing unless MinWidth or MinHeight holds
// against it.
namespace Tornik::Ui
{
struct LayoutBox
{
    virtual ~LayoutBox() = default;

    Ui::Style Style;
    std::vector<LayoutBox*> Boxes; // in order
    LayoutBox* Above = nullptr;
    Rect Place; // the outcome: border to border, from the top left of the box above

    // The size of what a box without boxes shows, such as a text, when it may be `width` wide; infinity: as wide as it
    // likes.
    [[nodiscard]] virtual Vec2 MeasureContent(float /*width*/) { return {}; }
    // Whether that can be narrower than it likes to be, and how narrow at least.
    [[nodiscard]] virtual bool CanBreak() const { return true; }
    [[nodiscard]] virtual float MeasureLeastWidth() { return MeasureContent(0).X; }

    // Its style, its boxes or what it shows has changed. Only such boxes and those above them are laid out again.
    void Invalidate();

    // ---- What the layout remembers of this box

    struct Widths
    {
        float Min = 0; // broken wherever it can be
        float Max = 0; // never broken
    };
    // A height that is settled from outside.
    struct GivenHeight
    {
        float Value = 0;
        bool IsDefinite = true; // whether percentages inside may count on it

        bool operator==(const GivenHeight&) const = default;
    };
    // The inside of the box above, which percentages refer to; none where it depends on what is being asked.
    struct Space
    {
        std::optional<float> Width;
        std::optional<float> Height;

        bool operator==(const Space&) const = default;
    };
    // The question that the box above asks: how high are you, and where are your boxes?
    struct Question
    {
        float Width = 0;
        std::optional<GivenHeight> Height; // none: as high as the content
        Space Around;

        bool operator==(const Question&) const = default;
    };
    struct Answer
    {
        float Height = 0;
        float Content = 0; // the height before the box's own limits, border to border
    };
    std::vector<std::pair<std::optional<GivenHeight>, Widths>> Intrinsic;
    std::vector<std::pair<float, Vec2>> Measured;     // what MeasureContent said, by the width
    std::vector<std::pair<Question, Answer>> Answers; // the last one is how the boxes lie now
};

// Places everything below `root`, which is itself `size` large.
void LayOut(LayoutBox& root, Vec2 size);
}

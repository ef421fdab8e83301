#pragma once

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
    Rect Place; // border to border, from the top left of the box above; the outcome

    // The size of what a box without boxes shows, such as a text, when it may be `width` wide; infinity: as wide as it
    // likes.
    [[nodiscard]] virtual Vec2 MeasureContent(float /*width*/) { return {}; }

    // Its style, its boxes or what it shows has changed: only such boxes and those above them are laid out again.
    void Invalidate();

    // Kept between layouts
    struct Known
    {
        float Width, Height, BaseHeight; // what was asked; NaN: as high as the content
        bool Definite;
        float Result;
    };
    std::vector<Known> Heights;
    Known Placed{};
    bool IsPlaced = false;
    float MinContent = -1; // border to border; below 0: not known
    float MaxContent = -1;
};

// Places everything below `root`, which is itself `size` large.
void LayOut(LayoutBox& root, Vec2 size);
}

#include <gtest/gtest.h>

#include "Engine/Ui/PaintPicture.h"
#include "Engine/Ui/Painter.h"
#include "Engine/Ui/VectorPicture.h"

namespace Tornik::Ui
{
// A red square beside a blue disc with a green edge, in a view that begins at -10, -10 and is drawn at half its size.
TEST(VectorPicture, DrawsPathsAndCirclesAtTheSizeAskedFor)
{
    const VectorPicture drawing = ReadVectorPicture(R"(<svg viewBox="-10 -10 80 40">
        <path d="M 0 0 L 20 0 20 20 L0,20 Z" fill="#FF0000"/>
        <circle cx="45" cy="10" r="12" fill="#0000FF" stroke="#00FF00" stroke-width="6"/>
        <path d="M 0 0 A 1 1 0 0 0 60 20" fill="#FFFFFF"/>
        <path d="M 0 0 L 5" fill="#FFFFFF"/>
    </svg>)",
                                                    "test.svg");
    const Picture picture = PaintPicture(40, 20, [&](Painter& painter) { drawing.Paint(painter, {40, 20}); });
    EXPECT_EQ(drawing.Aspect, 2);
    const auto at = [&](int x, int y) { return picture.At(x, y); };
    EXPECT_EQ(at(2, 2).A, 0);
    EXPECT_EQ(at(10, 10), (Color32{255, 0, 0, 255}));
    EXPECT_EQ(at(27, 10), (Color32{0, 0, 255, 255}));
    EXPECT_EQ(at(33, 10), (Color32{0, 255, 0, 255}));
}
}

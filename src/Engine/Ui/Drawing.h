#pragma once

#include <cstdint>
#include <vector>

#include "Engine/Math/Vectors.h"
#include "Engine/Ui/Atlas.h"
#include "Engine/Ui/Letters.h"
#include "Engine/Ui/Mesh.h"

namespace Tornik::Ui
{
// What an element painted, kept on the graphics card until it changes.
struct Drawing
{
    struct Tile
    {
        Rect Place; // panel units from the element's top left
        AtlasSlot Slot;
    };
    // Pixels from the element's corner, which lies on a whole one as long as it isn't turned or scaled.
    struct PlacedLetter
    {
        PaintedLetterPtr Painted;
        float X = 0;
        float Y = 0;
    };
    std::vector<Tile> Tiles;
    std::vector<PlacedLetter> Outlines; // of all letters, under them
    std::vector<PlacedLetter> Letters;
    Rect LettersArea;          // in pixels, too
    std::uint32_t Edition = 0; // of the canvas: at another scale, all is painted anew
    Ui::Mesh Mesh;
    Vec2 Size;                  // of the element when it was painted
    std::int64_t PaintedAt = 0; // the canvas's count of pictures
    int Times = 0;              // painted shortly after one another
};
}

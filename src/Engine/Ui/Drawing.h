#pragma once

#include <cstdint>
#include <vector>

#include "Engine/Math/Vectors.h"
#include "Engine/Ui/Atlas.h"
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
    std::vector<Tile> Tiles;
    Ui::Mesh Mesh;
    Vec2 Size;                  // of the element when it was painted
    float Scale = 0;            // pixels per unit at that time
    std::int64_t PaintedAt = 0; // the canvas's count of pictures
    int Times = 0;              // painted shortly after one another
};
}

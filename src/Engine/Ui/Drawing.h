#pragma once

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
    Vec2 Size;     // of the element when it was painted
    int Times = 0; // how often it was painted
};
}

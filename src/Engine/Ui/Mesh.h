#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "Engine/Math/Vectors.h"

namespace Tornik::Ui
{
class Image;

struct MeshVertex
{
    Vec2 Position; // panel units from the element's top left, y down
    Color32 Tint;
    Vec2 Uv; // of the picture: 0, 0 is its bottom left
};

// Triangles that an element draws by itself. Without a picture the tint alone is drawn.
struct Mesh
{
    std::vector<MeshVertex> Vertices;
    std::vector<std::uint16_t> Indices;
    std::shared_ptr<const Image> Picture;
    bool IsFlat = false; // no triangle lies over another, so it can fade without a page of its own
};
}

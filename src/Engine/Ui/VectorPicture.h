#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "Engine/Math/Vectors.h"

namespace Tornik::Ui
{
class Painter;

struct VectorPicture
{
    float Aspect = 0;                               // width by height; 0 takes any shape
    std::function<void(Painter&, Vec2 size)> Paint; // into 0, 0 to `size`
};

// Reads a drawing as vector programs save it: <path> with M, L, Q, C and Z in absolute coordinates, and <circle>, each
// with a plain fill and stroke. What it doesn't know is logged and left out.
[[nodiscard]] VectorPicture ReadVectorPicture(std::string_view text, const std::string& path);
}

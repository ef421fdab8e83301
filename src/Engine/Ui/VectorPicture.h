#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "Engine/Math/Vectors.h"

namespace Tornik::Ui
{
class Painter;

// Reads a drawing as vector programs save it: <path> with M, L, Q, C and Z in absolute coordinates, and <circle>, each
// with a plain fill and stroke. The result draws it into 0, 0 to `size`. What it doesn't know is logged and left out.
[[nodiscard]] std::function<void(Painter&, Vec2 size)> ReadVectorPicture(std::string_view text,
                                                                         const std::string& path);
}

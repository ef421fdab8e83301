#pragma once

#include <functional>

#include "Engine/Picture.h"

namespace Tornik::Ui
{
class Painter;

// What is painted, as pixels: for signs in the world.
[[nodiscard]] Picture PaintPicture(int width, int height, const std::function<void(Painter&)>& paint);
}

#pragma once

#include "Track/Routes/RouteSite.h"

namespace Tornik::Track
{
// Whether still water there is a pond: in the bed of a stream below a footbridge, or below a fall in a cave.
[[nodiscard]] bool IsPondAt(const RouteSite& site, float x);
// The pond's water; its stones become an object of their own.
[[nodiscard]] MeshLists PaintPond(const RouteSite& site, Extent along, int index);
}

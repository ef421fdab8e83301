#pragma once

#include "Core/Track/BridgeSpan.h"
#include "Track/Routes/RouteSite.h"

// What lies flat on the ground of a land of volcanoes.
namespace Tornik::Track::LavaSheets
{
// Ash on the way, with dunes; it thins out at both ends.
void AddAsh(const RouteSite& site, Extent along);
// Lava under a bridge, with a crust along its edges and plates that drift on it.
void BuildPool(const RouteSite& site, const Core::BridgeSpan& bridge, int index, const MaterialPtr& lava);
}

#pragma once

#include "Core/Track/TrackSpans.h"
#include "Track/Routes/RouteSite.h"

// The timber of the mountains: footbridges, landings for jumps with their lamps, and bridges that fall.
namespace Tornik::Track::AlpsDecks
{
bool BuildFootbridge(const RouteSite& site, int index, const Core::LedgeSpan& deck);
bool BuildRidge(const RouteSite& site, int index, const Core::LedgeSpan& deck);
bool BuildLanding(const RouteSite& site, int index, const Core::LedgeSpan& deck);
// The lamp before a landing. False outside these worlds.
bool BuildLamp(const RouteSite& site, const Core::LedgeSpan& landing);
void AddBridge(MeshLists& to, const RouteSite& site, const Core::BridgeSpan& bridge, int index);
}

#pragma once

#include "Track/Routes/RouteSite.h"

// Decks of the far north: bodies of snow and ice that one runs over.
namespace Tornik::Track::NorthDecks
{
bool BuildTunnel(const RouteSite& site, int index, const Core::LedgeSpan& deck); // what stands about its mouths
bool BuildShore(const RouteSite& site, int index, const Core::LedgeSpan& deck);
bool BuildBridge(const RouteSite& site, int index, const Core::LedgeSpan& deck);
bool BuildBrow(const RouteSite& site, int index, const Core::LedgeSpan& deck);
bool BuildPlateau(const RouteSite& site, int index, const Core::LedgeSpan& deck);
}

#pragma once

#include "Track/Routes/RouteSite.h"

// Decks along a warm coast.
namespace Tornik::Track::CoastDecks
{
bool BuildPromenade(const RouteSite& site, int index, const Core::LedgeSpan& deck); // over the whole course
bool BuildPier(const RouteSite& site, int index, const Core::LedgeSpan& deck);      // of timber, or of stone on arches
bool BuildRockShelf(const RouteSite& site, int index, const Core::LedgeSpan& deck); // with pools in its holes
}

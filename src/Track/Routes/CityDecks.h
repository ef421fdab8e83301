#pragma once

#include "Track/Routes/RouteSite.h"

// Decks over the streets, bridges and waters of a city.
namespace Tornik::Track::CityDecks
{
bool BuildCable(const RouteSite& site, int index, const Core::LedgeSpan& deck);
bool BuildBridge(const RouteSite& site, int index, const Core::LedgeSpan& deck);  // a road above the road
bool BuildPassage(const RouteSite& site, int index, const Core::LedgeSpan& deck); // a street above covered shops
}

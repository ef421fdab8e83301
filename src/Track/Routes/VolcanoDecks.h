#pragma once

#include "Track/Routes/RouteSite.h"

// Decks of obsidian, ash and basalt, where the land itself isn't lava.
namespace Tornik::Track::VolcanoDecks
{
bool BuildObsidian(const RouteSite& site, int index, const Core::LedgeSpan& deck);
bool BuildAshPath(const RouteSite& site, int index, const Core::LedgeSpan& deck);
bool BuildArch(const RouteSite& site, int index, const Core::LedgeSpan& deck);
}

#pragma once

#include "Track/Routes/RouteSite.h"

// Decks at the water, and the harbour walls below them.
namespace Tornik::Track::Quays
{
bool BuildQuay(const RouteSite& site, int index, const Core::LedgeSpan& deck);
bool BuildWharf(const RouteSite& site, int index, const Core::LedgeSpan& deck);
}

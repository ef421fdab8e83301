#pragma once

#include "Track/Routes/RouteSite.h"

// Decks as each world builds them. A family of them is a file beside this one; the table says who builds what.
namespace Tornik::Track::RouteDecks
{
// Builds all of a deck but its fork sign. False when the deck has no builder, or that one declines because the course
// lies in another world: then nothing was built, and a plain deck will do.
using Builder = bool (*)(const RouteSite& site, int index, const Core::LedgeSpan& deck);

bool Build(const RouteSite& site, int index, const Core::LedgeSpan& deck);
}

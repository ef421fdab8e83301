#pragma once

#include "Track/Routes/RouteSite.h"

// Rock that rises from the ground to a shelf to run on: lava, wet columns where a mist feeds them, or terraces of
// sinter with pools.
namespace Tornik::Track::NaturalLedges
{
bool BuildShelf(const RouteSite& site, int index, const Core::LedgeSpan& deck);
// A bridge that lava has left: rock behind the lanes with one wide opening, and the way over it.
bool BuildArch(const RouteSite& site, int index, const Core::LedgeSpan& deck);
bool BuildAshPath(const RouteSite& site, int index, const Core::LedgeSpan& deck);
}

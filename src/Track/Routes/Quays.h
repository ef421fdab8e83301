#pragma once

#include "Track/Routes/RouteSite.h"

// Decks at the water, and the harbour walls below them.
namespace Tornik::Track::Quays
{
[[nodiscard]] float BasinDepth(const BiomeProfile& look); // of the water that stands on a harbour's ground
[[nodiscard]] constexpr float BasinFrontZ(float halfWidth)
{
    return -0.97f * halfWidth; // before the course's edge, so that nobody sees it from the side
}

// Of the ground, and beside a gap that of its lower end: a basin has one level.
[[nodiscard]] float LowerQuay(const Core::TrackProfile& track, float x);

bool BuildQuay(const RouteSite& site, int index, const Core::LedgeSpan& deck);
bool BuildWharf(const RouteSite& site, int index, const Core::LedgeSpan& deck);
}

#pragma once

#include "Track/Scenery/Scenery.h"

// The town behind the street: rows of houses that pale with their distance, lower where a landmark shows.
namespace Tornik::Track::Skyline
{
void Build(Scenery& s);           // behind a city street, or across the water from a quay
void BuildHills(Scenery& s);      // where the look lets houses climb behind a quay
void BuildPlainHills(Scenery& s); // of a city without streets

// Whether a tall landmark stands right behind such a row.
[[nodiscard]] bool HidesMark(const Scenery& s, float from, float to, float z);
// The highest building there, over its ground, that leaves the landmarks in sight.
[[nodiscard]] float Cap(const Scenery& s, float x, float layerZ);
}

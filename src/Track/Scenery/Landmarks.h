#pragma once

#include "Track/Scenery/Scenery.h"

// The few large things that one remembers of a level.
namespace Tornik::Track::Landmarks
{
// Each at its own place, as high as the picture allows and beside whatever happens on the course. Without places they
// are strewn along it.
void PlaceLandmarks(Scenery& s);
// Those in the sea stand as high as the water of their quay, with foam before them.
void SettleWetMarks(Scenery& s);
// Lifts of moving platforms keep the snow free of houses.
void ClearSnowSeats(Scenery& s);

// How high something may be there: less where the course dips beside it, since the camera goes down with it.
[[nodiscard]] float LowCamFit(const Scenery& s, float x, float width, float allowed);
}

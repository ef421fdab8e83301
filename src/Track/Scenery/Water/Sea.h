#pragma once

#include "Track/Scenery/Scenery.h"

// The open sea behind the course, its beach, and the land that stands out in it.
namespace Tornik::Track::Sea
{
void BuildBeach(Scenery& s); // from the apron's edge down into the water
// The sea lies as high as the course beside it. Where that falls or rises, dunes hide how the water slopes, and where
// it does so steeply, land lies behind them in place of the sea.
void BuildDunes(Scenery& s);
[[nodiscard]] bool IsLand(const Scenery& s, float x);
void BuildHeadlands(Scenery& s);
[[nodiscard]] float HeadlandTop(const Scenery& s, const WaterPlan::Headland& land, float x); // its height
}

#pragma once

#include "Track/Scenery/Scenery.h"

// Sea and shores, straits, fjords and glaciers, lava. Some of it shapes the land, so it is asked before there is any.
namespace Tornik::Track::WaterScenery
{
// First of all steps: where water crosses the course, and where harbours lie.
void CollectStraits(Scenery& s);
void CollectHarbors(Scenery& s);

// Backdrops, by the look's kind.
void BuildSea(Scenery& s);
void BuildFarFjord(Scenery& s);
void BuildGlacier(Scenery& s);
void BuildLavaRiver(Scenery& s);
void BuildVolcanoCones(Scenery& s);
void FjordPeakRow(Scenery& s); // peaks that stand in their fjord, in place of the plain massif

// After the landmarks, in this order.
void BuildStraitWater(Scenery& s);
void BuildHarbors(Scenery& s);
void BuildCape(Scenery& s);
void BuildFrontLakes(Scenery& s); // between the course and the camera
void BuildFrontIce(Scenery& s);
void BuildFjordShore(Scenery& s);

// ---- How water shapes the land
[[nodiscard]] float CapeSink(const Scenery& s, float x); // 0 to 70 metres
[[nodiscard]] bool InCapeCliff(const Scenery& s, float x);
[[nodiscard]] float StraitSink(const Scenery& s, float x, float z); // metres that ridges sink
[[nodiscard]] float StraitApron(const Scenery& s, float x, float z, float y);
[[nodiscard]] float HarborApron(const Scenery& s, float x, float z, float y);
[[nodiscard]] bool InHarbor(const Scenery& s, float x);
[[nodiscard]] bool FarFjord(const Scenery& s);     // a fjord lies behind the apron
[[nodiscard]] bool FarFjordOpen(const Scenery& s); // and no hills before it

// ---- Where it lies
[[nodiscard]] float SeaLevel(const Scenery& s, float x); // height of the sea's surface
[[nodiscard]] float SeaNearZ(const Scenery& s);          // depth at which the sea begins
[[nodiscard]] float FjordLevel(const Scenery& s, float x);
[[nodiscard]] float CapeLevel(const Scenery& s); // of the sea below a cape
// Water and foam around a landmark that stands in the sea.
void WaterAround(Scenery& s, Object& landmark);
}

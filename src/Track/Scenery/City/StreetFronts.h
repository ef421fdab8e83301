#pragma once

#include "Track/Scenery/Scenery.h"

// The houses of a street, one by one: how large they are, how large they may be, and how they are put down.
namespace Tornik::Track::StreetFronts
{
struct Pose
{
    float Scale = 1;
    bool CastsShadows = false;
    bool Vary = true;                   // as far as the look lets houses differ
    std::optional<float> WaterY = {};   // it stands in the water
    std::optional<float> BeginsAt = {}; // its left side, whatever its middle is
};
Object* Put(Scenery& s, const TemplatePtr& what, float x, float z, const Pose& pose = {}); // none of none

// Without placing it. What has no mesh is a module wide.
[[nodiscard]] Bounds Measure(const TemplatePtr& what, float module);
[[nodiscard]] float Tallest(const std::vector<TemplatePtr>& fronts, float module); // at least 1
[[nodiscard]] std::vector<TemplatePtr> LowFronts(const Scenery& s, const std::vector<TemplatePtr>& fronts);
// Metres that it takes up in a street: to the nearest half.
[[nodiscard]] float Footprint(const Bounds& size, float scale);
// The width of its face alone. Eaves may reach over the neighbour.
[[nodiscard]] float CoreWidth(const TemplatePtr& what, float otherwise);

// The highest front that leaves some sky over it, and room for a landmark behind.
[[nodiscard]] float CityFrontCap(const Scenery& s, float x, float faceZ);
// Under a bridge's deck houses are lower: 0.5 to 1.
[[nodiscard]] float GalleryFit(const Scenery& s, float x, float height);
struct Setback
{
    float Metres; // 0..4
    float Scale;
};
// How far a building has to stand back to fit into the picture, and how much smaller it has to be at that.
[[nodiscard]] Setback HeroBack(const Scenery& s, float x, float faceZ, float height, float scale);
// On a raised terrace it is that much lower, so that its top stays where it would be.
void FitRaised(const Scenery& s, Object& what, float x);
[[nodiscard]] std::optional<float> BridgeOver(const Scenery& s, float x, float margin); // its deck's height

// Roofs behind a square that is kept clear.
void BackRow(Scenery& s, const std::vector<TemplatePtr>& fronts, float from, float to, float z);
void FisherAtEdge(Scenery& s, const TemplatePtr& fisher, float x);
}

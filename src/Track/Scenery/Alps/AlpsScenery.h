#pragma once

#include "Track/Scenery/Scenery.h"

// What mountain worlds add to the land: stones on their slopes and a bank before the course.
namespace Tornik::Track::AlpsScenery
{
// Right after the apron.
void BuildCalata(Scenery& s); // a paved quay behind the course
void BuildSlopeStones(Scenery& s);

void PlaceAlpsFront(Scenery& s); // after the landmarks

// ---- What must stay in sight: rocks that let boulders fall, signs at forks, ridges one runs on. Things are told by
// their middle and half their width.
[[nodiscard]] bool BehindCrag(const Scenery& s, float x, float half, float nearZ, float farZ);
[[nodiscard]] bool BehindForkSign(const Scenery& s, float x, float half);
[[nodiscard]] bool BehindRidge(const Scenery& s, float x);
[[nodiscard]] bool OverMine(const Scenery& s, float x);
// The nearest place where it hides none of them; itself when there is none within 40 m.
[[nodiscard]] float ClearMarkOfAlpsCrag(const Scenery& s, float x, float half, float depth);
[[nodiscard]] std::optional<float> ClearOfAlpsCrag(const Scenery& s, float x, float half, Extent within);
// Pushes a building outwards until it no longer stands in one of those placed so before it.
void KeepApart(Object& building, float side, std::vector<Bounds>& placed);
}

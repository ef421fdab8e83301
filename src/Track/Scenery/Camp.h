#pragma once

#include "Track/Scenery/Scenery.h"

// The board at the start of a lesson, and the room that lessons need.
namespace Tornik::Track::Camp
{
void PlaceCampStation(Scenery& s);
[[nodiscard]] std::string CampSignText(int number, const std::string& title);
// Something that the lesson shows stands there: no tree may cover it.
void NoteCampKit(Scenery& s, const Bounds& kit);
[[nodiscard]] bool HidesCampKit(const Scenery& s, const std::vector<TemplatePtr>& trees, float x, float z, float scale);

// Whether a tree hides a kit from a camera that drives along the course, in the middle of its picture or while it is
// held at the start.
[[nodiscard]] bool CampKitOverlap(Extent kit, float kitZ, Extent tree, float treeZ, Extent held);
}

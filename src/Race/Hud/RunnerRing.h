#pragma once

#include <optional>

#include "Engine/Ui/Element.h"

namespace Tornik::Runner
{
class RunnerView;
}
namespace Tornik::Race
{
// Lays a ring around a runner's middle: `metres` wide, but always large enough to see, and `share` of that. Its element
// is as wide as the style sheet says for all rings. Without a view, or with one that is out of sight, it hides; else
// the result is where it lies, in panel units.
std::optional<Rect> PlaceRing(Ui::Element& ring, const Runner::RunnerView* view, float metres, float share = 1);
}

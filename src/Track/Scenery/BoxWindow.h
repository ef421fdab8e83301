#pragma once

#include <functional>
#include <limits>
#include <string_view>

#include "Track/Course/BoxSight.h"

// Where scenery has to go so that it hides no item box.
namespace Tornik::Track::BoxWindow
{
struct Question
{
    float MaxDepth = BoxSight::BuildingDepth;
    bool Station = true;   // boxes that are picked up in a row are looked at from where the first one is
    bool Landmark = false; // looks at any depth, and its own picture has to stay free of boxes too
};
[[nodiscard]] int Blocking(const Core::TrackProfile* p, const Bounds& b, const Question& question); // -1: none
// Whether no box stands in the picture of a landmark that one takes in passing.
[[nodiscard]] bool HeroClear(const Core::TrackProfile* p, const Bounds& landmark);
[[nodiscard]] bool Clear(const Core::TrackProfile* p, const Bounds& b, const Question& question);

// The nearest shift along the course that makes it clear; not a number when there is none. `ok` may refuse places.
using Accepts = std::function<bool(const Bounds&)>;
[[nodiscard]] float ClearShift(const Core::TrackProfile* p, const Bounds& b, float maxShift, const Accepts& ok,
                               const Question& question);

[[nodiscard]] bool Exempt(std::string_view name); // land, water, sky and low plants never move for a box

[[nodiscard]] inline Bounds Moved(Bounds b, float byX)
{
    b.Min.X += byX;
    b.Max.X += byX;
    return b;
}
}

#pragma once

#include <cstdint>
#include <string_view>

#include "Core/Track/TrackSegmentKind.h"

namespace Tornik::Core
{
// The item boxes that a set piece carries on its two routes, as tag codes of BoxTags; 0 is a route without a box of its
// own.
struct CardBoxes
{
    TrackSegmentKind Kind{};
    std::uint8_t High = 0;
    std::uint8_t Low = 0;
    std::string_view Note = {}; // the authors' reason

    [[nodiscard]] constexpr bool Fork() const { return High != 0 && Low != 0; }
};
}

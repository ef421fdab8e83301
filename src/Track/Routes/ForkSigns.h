#pragma once

#include <cstdint>
#include <string>

#include "Track/Routes/RouteSite.h"

// Signs at the far edge of the course where a way forks off. They show what the upper way asks for, and below what the
// lower one holds.
namespace Tornik::Track::ForkSigns
{
enum class Glyph : std::uint8_t
{
    Box,
    Slide,
    Chair,
    Cabin,
    Arch,
    Steps
};

// The sign that the deck's kind and world have, a little behind the fork. Some have none.
void AddFor(const RouteSite& site, const Core::LedgeSpan& deck);
// The world's board with two pictures, for lines that carry runners up.
void AddGlyphs(const RouteSite& site, float x, Glyph upper, Glyph lower, const std::string& name);
}

#pragma once

#include "Engine/Math/Vectors.h"

namespace Tornik::Track
{
// A colour that a look may leave open: then it's clear, and its alpha is 0.
struct LookColor : Color
{
    constexpr LookColor() : Color{0, 0, 0, 0} {}
    constexpr LookColor(Color color) : Color(color) {}
};
}

#pragma once

#include <cstdint>

namespace Tornik::Runner
{
// How a runner holds what carries it through the air.
enum class FlyerPose : std::uint8_t
{
    Hand = 0,  // on a string in the hand next to the viewer
    Bar = 1,   // with both hands
    Sling = 2, // the same, and sits in it
    Back = 3,
    Carry = 4 // it holds the runner below the arms
};
}

#pragma once

// How much room an item box takes on a course, in metres.
namespace Tornik::Core::ItemBoxSize
{
inline constexpr float HalfWidth = 0.63f;
inline constexpr float HeadRoom = 1.49f; // doors need the same
inline constexpr float AirRest = 0.5f;   // a box that rests higher over its floor hangs in the air
}

#pragma once

#include <cstdint>

#include "Core/Lessons/MoveTracker.h"

namespace Tornik::Race
{
// Writes down what the player does: in the counts of a lifetime, in the item album and in the analytics. Returns how
// often the player has done it by now.
std::int32_t BookMove(const Core::Lessons::MoveEvent& move, bool isGuided);
}

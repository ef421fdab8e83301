#pragma once

#include <vector>

#include "Core/Levels/BoxWorld.h"

// What the authors wrote for each of the five worlds.
namespace Tornik::Core
{
class TrackProfile;

namespace AlpsLevels
{
extern const BoxWorld Box;

// The item boxes that the guided race gives its lesson items: the four before the last three of the track. None when
// the track has fewer than seven.
inline constexpr int LessonStations = 4;
[[nodiscard]] std::vector<int> GuidedLessonBoxes(const TrackProfile& track);
}
namespace KisLevels
{
extern const BoxWorld Box;
}
namespace IstanbulLevels
{
extern const BoxWorld Box;
}
namespace SahilLevels
{
extern const BoxWorld Box;
}
namespace VolkanLevels
{
extern const BoxWorld Box;
}
}

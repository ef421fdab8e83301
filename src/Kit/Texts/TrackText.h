#pragma once

#include <cstdint>
#include <string>

#include "Core/Levels/LevelRef.h"

// How a room's screens name the track of a race.
namespace Tornik::UI::TrackText
{
[[nodiscard]] std::string Title(Core::LevelRef level);   // "Costa Brava", or a dash
[[nodiscard]] std::string World(std::int32_t world);     // empty for one that isn't there
[[nodiscard]] std::string Place(Core::LevelRef level);   // "Akdeniz 4"
[[nodiscard]] std::string Chapter(Core::LevelRef level); // "Akdeniz · 4. bölüm"
[[nodiscard]] std::string Short(Core::LevelRef level);   // the place with its length
[[nodiscard]] std::string Long(Core::LevelRef level);    // the place with length, duration and difficulty
}

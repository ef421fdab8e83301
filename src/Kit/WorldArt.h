#pragma once

#include <cstdint>
#include <string>

#include "Core/Levels/LevelRef.h"

namespace Tornik::Ui
{
class Element;
}

// The pictures of worlds and levels, for every screen that shows one. Those of a world are classes, empty for one that
// isn't there.
namespace Tornik::UI::WorldArt
{
[[nodiscard]] std::string Named(std::string_view prefix, std::int32_t world); // prefix and the world's own name
[[nodiscard]] std::string Thumb(std::int32_t world);
[[nodiscard]] std::string Postmark(std::int32_t world);
[[nodiscard]] std::string Panorama(std::int32_t world); // the land of the story map
void ReadPanoramaAhead(std::int32_t world);             // before it is shown, as it is large
// Puts a class in place of the one that `shown` names, and remembers it there.
void Swap(Ui::Element* on, std::string& shown, std::string next);

// A moment of a race on the level: a file below assets, which the program TakePictures takes anew.
[[nodiscard]] std::string LevelPicture(Core::LevelRef level);
void ShowLevel(Ui::Element* on, Core::LevelRef level); // as its background
}

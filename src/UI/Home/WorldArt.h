#pragma once

#include <cstdint>
#include <string>

namespace Tornik::Ui
{
class Element;
}

// The pictures of a world as classes, for every screen that shows one. Empty for a world that isn't there.
namespace Tornik::UI::WorldArt
{
[[nodiscard]] std::string Thumb(std::int32_t world);
[[nodiscard]] std::string Postmark(std::int32_t world);
[[nodiscard]] std::string Panorama(std::int32_t world); // the land of the story map
// Puts a class in place of the one that `shown` names, and remembers it there.
void Swap(Ui::Element* on, std::string& shown, std::string next);
}

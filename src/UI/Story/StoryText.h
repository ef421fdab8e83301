#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "Core/Race/Element.h"

// What the story's screens say about worlds and who says it.
namespace Tornik::UI::StoryText
{
[[nodiscard]] std::string WorldFlyerName(std::int32_t world);               // what its trophy brings
[[nodiscard]] std::optional<Core::Element> CharacterOf(std::int32_t world); // that finishing it brings; not all do
[[nodiscard]] std::string CharacterName(Core::Element element);
// Nobody talks to themselves: the next one speaks for the player's own character.
[[nodiscard]] Core::Element SpeakerFor(Core::Element speaker);
}

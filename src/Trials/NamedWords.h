#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "Core/Items/ItemKind.h"
#include "Core/Race/Element.h"

// Words of a trial's command that name something of the game, in letters of any size.
namespace Tornik::AutoTest
{
[[nodiscard]] Core::ItemKind ItemWord(std::string_view command, std::string_view word); // None without one
[[nodiscard]] std::optional<Core::Element> CharacterOf(std::string_view command);       // "as Stone"
[[nodiscard]] std::string FlyerWord(std::string_view command);                          // "flyer Blimp"
}

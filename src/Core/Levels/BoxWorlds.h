#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "Core/Levels/BoxWorld.h"

// The five story worlds: Alps, the north, İstanbul, the Mediterranean and Iceland.
namespace Tornik::Core::BoxWorlds
{
[[nodiscard]] std::span<const BoxWorld* const> All();
[[nodiscard]] const BoxWorld* Of(int world);               // null without such a world
[[nodiscard]] const BoxWorld* Find(std::string_view name); // by key or name, whatever the case; null without a match
[[nodiscard]] std::vector<std::string_view> Keys();

// The box tags of a set piece; a kind that no world lists has none.
[[nodiscard]] CardBoxes Card(TrackSegmentKind kind);
}

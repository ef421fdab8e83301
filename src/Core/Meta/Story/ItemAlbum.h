#pragma once

#include <cstdint>

namespace Tornik::Core::Meta
{
struct MetaState;

// The items that the player has used in races.
namespace ItemAlbum
{
constexpr std::int32_t SeedRaces = 7; // by then a player has met them all

void MigrateV14(MetaState& state);
}
}

#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "Core/Meta/Shop/Cosmetics.h"
#include "Core/Meta/Shop/Look.h"
#include "Engine/Math/Vectors.h"

namespace Tornik::Core::Meta
{
struct MetaState;
}
namespace Tornik::Services
{
class CosmeticCatalog;

// How runners are dressed: players as they chose, bots by a seed. Every device must dress a bot alike, so the order of
// the draws stays.
namespace CosmeticEquip
{
template <typename T>
using BySlot = std::array<T, Core::Meta::Cosmetics::SlotCount>; // worn on the body

struct BotLook
{
    BySlot<std::string> Ids; // empty where nothing is worn
    BySlot<Color> Tints{};
    Core::Meta::CheerKind Cheer = Core::Meta::CheerKind::Classic;
    std::string Vehicle;
    std::string Flyer;
};

[[nodiscard]] BySlot<std::string> IdsFor(const Core::Meta::MetaState& state, std::int32_t character);
[[nodiscard]] BySlot<Color> TintsFor(const Core::Meta::MetaState& state, std::int32_t character);
[[nodiscard]] BySlot<Color> Tints(std::span<const std::int32_t> tints); // what is missing keeps its own colour

[[nodiscard]] bool BotWears(std::string_view id);
[[nodiscard]] BySlot<Color> RandomTints(std::uint32_t seed);
[[nodiscard]] BySlot<std::string> RandomFor(const CosmeticCatalog& catalog, std::uint32_t seed);
[[nodiscard]] std::string RandomVehicle(const CosmeticCatalog& catalog, std::uint32_t seed);
[[nodiscard]] std::string RandomFlyer(const CosmeticCatalog& catalog, std::uint32_t seed);
// A bot that poses as a player of a league: in what such players can afford.
[[nodiscard]] BotLook HiddenBot(const CosmeticCatalog& catalog, std::uint32_t seed, std::int32_t league);
}
}

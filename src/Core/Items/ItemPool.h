#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <optional>
#include <utility>
#include <vector>

#include "Core/Items/ItemKind.h"
#include "Core/Race/DeterministicRandom.h"

namespace Tornik::Core
{
// The kinds that boxes may give to a new player, who gets to know them one after the other.
class ItemPool
{
public:
    static constexpr int StarterCount = 6;
    static constexpr int StarterRaces = 3; // with the starters only
    static constexpr int PerRace = 3;
    static constexpr std::array<ItemKind, 19> Order = {
        ItemKind::Boost,     ItemKind::Spring,     ItemKind::Shield, ItemKind::Balloon,   ItemKind::Saw,
        ItemKind::Trap,      ItemKind::Rock,       ItemKind::Ghost,  ItemKind::Missile,   ItemKind::Lightning,
        ItemKind::Oil,       ItemKind::Magnet,     ItemKind::Swap,   ItemKind::BirdFlock, ItemKind::GumRain,
        ItemKind::Hourglass, ItemKind::WindTunnel, ItemKind::Mirror, ItemKind::Door};

    explicit ItemPool(std::vector<ItemKind> kinds) : _kinds(std::move(kinds)) {}
    // None once every kind is known.
    [[nodiscard]] static std::optional<ItemPool> For(std::int32_t racesBefore);

    [[nodiscard]] int Count() const { return static_cast<int>(_kinds.size()); }
    [[nodiscard]] ItemKind operator[](int i) const { return _kinds[i]; }
    [[nodiscard]] bool Allows(ItemKind kind) const
    {
        return std::find(_kinds.begin(), _kinds.end(), kind) != _kinds.end();
    }

    // What the pool gives instead of a kind it doesn't have: one of the same class, but not the last one again if there
    // is another.
    [[nodiscard]] ItemKind ClampClass(ItemKind rolled, DeterministicRandom& rng, ItemKind last, bool defense) const;

private:
    std::vector<ItemKind> _kinds;
};
}

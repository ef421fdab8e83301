#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace Tornik::Core::Results
{
// What a runner was best at.
enum class AccoladeKind : std::uint8_t
{
    None = 0,
    TopHitter = 1,
    ItemHunter = 2,
    PerfectLander = 3,
    ComboKing = 4,
    Abilities = 5,
    Untouched = 6
};

struct AccoladeStats
{
    std::int32_t HitsDealt = 0;
    std::int32_t ItemsUsed = 0;
    std::int32_t PerfectLandings = 0;
    std::int32_t BestCombo = 0;
    std::int32_t AbilitiesUsed = 0;
    std::int32_t HitsTaken = 0;
    bool Finished = false;
};

struct Accolade
{
    AccoladeKind Kind = AccoladeKind::None;
    std::int32_t Value = 0; // that earned it

    bool operator==(const Accolade&) const = default;
};

namespace RaceAccolades
{
// One for each runner. Whoever is the only one to be best at something gets it, the first kinds first, and nobody gets
// two: what the best can't take goes to nobody.
[[nodiscard]] std::vector<Accolade> Assign(std::span<const AccoladeStats> runners);
}
}

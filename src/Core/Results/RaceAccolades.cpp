/*
 * Gives each runner at most one accolade, in two passes over the same result vector. The first
 * pass walks the superlatives in table order and lets a sole best runner take one; the second
 * fills the runners still without any from fixed conditions that several can meet at once. Results
 * keep the order of the input, so an index means the same runner in both.
 */
#include "Core/Results/RaceAccolades.h"

#include <algorithm>
#include <array>

namespace Tornik::Core::Results::RaceAccolades
{
namespace
{
struct Superlative
{
    AccoladeKind Kind;
    std::int32_t AccoladeStats::*Value;
    std::int32_t Least;
};
constexpr std::array Superlatives = {Superlative{AccoladeKind::TopHitter, &AccoladeStats::HitsDealt, 2},
                                     Superlative{AccoladeKind::ItemHunter, &AccoladeStats::ItemsUsed, 4},
                                     Superlative{AccoladeKind::PerfectLander, &AccoladeStats::PerfectLandings, 3},
                                     Superlative{AccoladeKind::ComboKing, &AccoladeStats::BestCombo, 4}};
constexpr std::int32_t LeastAbilities = 5;
}

std::vector<Accolade> Assign(std::span<const AccoladeStats> runners)
{
    std::vector<Accolade> accolades(runners.size());
    if (runners.empty())
        return accolades;
    for (const Superlative& best : Superlatives)
    {
        const auto first = std::ranges::max_element(runners, {}, best.Value);
        const std::int32_t value = (*first).*best.Value;
        Accolade& accolade = accolades[static_cast<std::size_t>(first - runners.begin())];
        // Max_element yields the first of equals, so the count rejects ties: hits of 5, 5 and 1
        // give TopHitter to nobody.
        if (value >= best.Least && accolade.Kind == AccoladeKind::None &&
            std::ranges::count(runners, value, best.Value) == 1)
            accolade = {best.Kind, value};
    }
    // Taking no hits tells something only if somebody dealt one, so a race without hits gives
    // Untouched to nobody.
    const bool anyHit = std::ranges::any_of(runners, [](const AccoladeStats& runner) { return runner.HitsDealt > 0; });
    for (std::size_t i = 0; i < runners.size(); ++i)
    {
        if (accolades[i].Kind != AccoladeKind::None)
            continue;
        if (runners[i].AbilitiesUsed >= LeastAbilities)
            accolades[i] = {AccoladeKind::Abilities, runners[i].AbilitiesUsed};
        else if (anyHit && runners[i].Finished && runners[i].HitsTaken == 0)
            accolades[i] = {AccoladeKind::Untouched, 0};
    }
    return accolades;
}
}

#include "Core/Race/ElementAssignment.h"

#include <algorithm>
#include <array>
#include <utility>

#include "Core/Race/DeterministicRandom.h"

namespace Tornik::Core::ElementAssignment
{
std::vector<Element> ForRace(Element player, std::int32_t entrantCount, std::optional<std::uint32_t> seed,
                             std::optional<Element> required)
{
    std::vector<Element> elements;
    if (entrantCount < 1)
        return elements;

    const int own = static_cast<int>(player);
    std::array<Element, Count - 1> pool;
    for (int i = 0; i < Count - 1; ++i)
        pool[i] = static_cast<Element>((own + 1 + i) % Count);
    if (seed)
    {
        std::sort(pool.begin(), pool.end());
        DeterministicRandom rng(*seed);
        for (int i = Count - 2; i > 0; --i)
            std::swap(pool[i], pool[rng.NextInt(i + 1)]);
    }
    if (required && entrantCount > 1)
    {
        const auto found = std::find(pool.begin(), pool.end(), *required);
        if (found != pool.end())
            std::rotate(pool.begin(), found, found + 1);
    }

    elements.push_back(player);
    for (int i = 0; i < entrantCount - 1; ++i)
        elements.push_back(pool[i % pool.size()]);
    return elements;
}
}

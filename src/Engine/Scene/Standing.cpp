#include "Engine/Scene/Standing.h"

#include <array>
#include <cstdint>
#include <unordered_set>
#include <utility>

#include "Engine/Scene/Object.h"

namespace Tornik
{
namespace
{
std::unordered_set<const Transform*>& Known()
{
    static auto& known = *new std::unordered_set<const Transform*>; // things move until the very end
    return known;
}
bool s_hasAnyMoved = false;

// Hundreds move in every frame, and hardly one of them is known. How many are, of those that share a number, tells most
// of the others apart without a search.
std::array<std::uint16_t, 1 << 15> s_counts;
std::uint16_t& CountOf(const Transform* one)
{
    return s_counts[reinterpret_cast<std::uintptr_t>(one) / 64 % s_counts.size()];
}
}

void Standing::Add(const Object& object)
{
    for (const Object* one = &object; one; one = one->Parent())
        if (Known().insert(one).second)
            ++CountOf(one);
}

bool Standing::TakeAnyMoved()
{
    return std::exchange(s_hasAnyMoved, false);
}

void Standing::Moved(const Transform& one)
{
    std::uint16_t& count = CountOf(&one);
    if (count == 0 || Known().erase(&one) == 0)
        return;
    --count;
    s_hasAnyMoved = true;
}
}

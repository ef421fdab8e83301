#pragma once

#include <cstdint>

namespace Tornik::Core
{
// What a character is made of. Saves and the network store the numbers.
enum class Element : std::uint8_t
{
    Water,
    Fire,
    Poison,
    Lightning,
    Ice,
    Stone,
    Wind,
    Shadow,
    Metal,
    Nature
};
}

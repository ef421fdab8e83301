#pragma once

#include <array>
#include <cstdint>
#include <string_view>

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

// By element; also the names of their files.
constexpr std::array<std::string_view, 10> ElementNames = {"Water", "Fire", "Poison", "Lightning", "Ice",
                                                           "Stone", "Wind", "Shadow", "Metal",     "Nature"};
}

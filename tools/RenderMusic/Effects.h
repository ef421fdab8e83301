#pragma once

#include <span>
#include <string>

#include "Instruments.h"

// Something that the game lets be heard once. Its name is that of its file.
struct Effect
{
    std::string Name;
    float Peak; // how loud it is beside the others
    Hits Sounds;
};
[[nodiscard]] std::span<const Effect> Effects();

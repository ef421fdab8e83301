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
    float LoopSeconds = 0; // of what is played over and over; 0: once
};
[[nodiscard]] std::span<const Effect> Effects();

#pragma once

#include <cstdint>

namespace Tornik::UI
{
// What the menu does of its own accord. A trial that has it in its hands wants less of that, and says so before it
// opens (Services/TrialHook.h).
struct MenuHabits
{
    bool ShowsFilm = true;       // the opening one
    bool AsksNewcomers = true;   // for a name, and to learn the game
    bool BringsUp = true;        // the day's gifts, and cards at the first visit of a screen
    std::int32_t HomeWorld = -1; // whose place is behind home; -1: whose turn it is
};
}

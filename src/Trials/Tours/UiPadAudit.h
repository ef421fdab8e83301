#pragma once

#include <string>

namespace Tornik::UI
{
struct MenuContext;

// Goes through all steps of the menu with a gamepad: is there something to begin with, and does one get from there to
// everything that a finger can tap? Then it changes settings and looks round the shop by presses alone. pad-audit.txt
// in the game's data folder tells what it found, a picture of each step shows where one begins.
namespace UiPadAudit
{
// `only` are beginnings of steps' names, by commas: the others are left out. Empty is all.
void Run(MenuContext& menu, const std::string& only);
}
}

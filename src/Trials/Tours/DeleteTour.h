#pragma once

namespace Tornik::UI
{
struct MenuContext;

// Deletes the account as a player would, and looks in the menu that begins anew whether anything is left of it:
// delete-done.txt.
namespace DeleteTour
{
void Run(MenuContext& menu); // in both menus
}
}

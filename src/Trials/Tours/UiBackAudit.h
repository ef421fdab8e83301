#pragma once

#include <string>

namespace Tornik::UI
{
struct MenuContext;

// Opens one thing after the other, presses back as often as that needs, and looks whether the menu is exactly as it
// was. back-audit.txt in the game's data folder tells what isn't; three pictures of each path lie beside it.
namespace UiBackAudit
{
// `only` are beginnings of paths' names, by commas: the others are left out. Empty is all.
void Run(MenuContext& menu, const std::string& only);
}
}

#pragma once

namespace Tornik::UI
{
struct MenuContext;

// Tells how this start came by its player: restore-done.txt and a picture of home.
namespace RestoreTour
{
void Run(MenuContext& menu);
}
}

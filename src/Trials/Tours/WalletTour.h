#pragma once

namespace Tornik::UI
{
struct MenuContext;

// Earns, buys and races with the game's own coins, and holds what the game says against what the backend says. Tells it
// in the log of all that happens online.
namespace WalletTour
{
void Run(MenuContext& menu);
}
}

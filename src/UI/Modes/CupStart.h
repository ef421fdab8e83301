#pragma once

namespace Tornik::UI
{
struct MenuContext;

// The way into a race of the weekly cup, or a word on what is missing for it.
void StartCup(const MenuContext& context);
}

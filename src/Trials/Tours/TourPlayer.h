#pragma once

namespace Tornik::UI
{
struct MenuContext;

// Makes the player one who has raced for a while: nothing is locked, and no screen introduces itself or pays a gift.
void MakeTourPlayer(MenuContext& menu);
}

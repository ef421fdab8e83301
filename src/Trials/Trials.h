#pragma once

namespace Tornik::UI
{
// Puts what a development build does beside the game in its place: words after --autotest that open any screen over
// made-up players, tours that photograph and judge them, races that run by themselves. The released game isn't even
// linked to this room.
void InstallTrials();
}

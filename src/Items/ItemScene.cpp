/*
 * Tells how many runners the effects can go through, and the state of each.
 */
#include "Items/ItemScene.h"

#include <algorithm>

#include "Core/Items/ItemSystem.h"

namespace Tornik::Items
{
// The smaller count, so that an index below it fits both the race and Views.
std::int32_t ItemScene::RunnerCount() const
{
    return Items ? std::min(Items->RacerCount(), static_cast<std::int32_t>(Views.size())) : 0;
}

const Core::RunnerState& ItemScene::StateOf(std::int32_t runner) const
{
    return Items->RunnerStateAt(runner);
}
}

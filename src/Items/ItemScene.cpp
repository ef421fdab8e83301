#include "Items/ItemScene.h"

#include <algorithm>

#include "Core/Items/ItemSystem.h"
#include "Core/Race/IConfirmedView.h"

namespace Tornik::Items
{
std::int32_t ItemScene::RunnerCount() const
{
    return Items ? std::min(Items->RacerCount(), static_cast<std::int32_t>(Views.size())) : 0;
}

const Core::RunnerState& ItemScene::StateOf(std::int32_t runner) const
{
    return Items->RunnerStateAt(runner);
}

const Core::RunnerState* ItemScene::Risen(Core::EventGate& gate, std::int32_t runner, Count count) const
{
    const Core::RunnerState& live = StateOf(runner);
    const Core::RunnerState& certain = Confirmed ? Confirmed->ConfirmedRunner(runner) : live;
    const auto stamp = [&](const Core::RunnerState& state) { return Core::EventGate::Stamp{state.*count, runner}; };
    return gate.Pick(runner, Confirmed ? Confirmed->PlayerIndex() : -1, live, &certain, stamp(live), live.*count,
                     stamp(certain));
}
}

#pragma once

#include <cstdint>
#include <vector>

#include "Core/Race/EventGate.h"
#include "Core/Race/RunnerState.h"

namespace Tornik::Core
{
class IConfirmedView;
class ItemSystem;
class TrackQuery;
}
namespace Tornik::Runner
{
class RunnerView;
class VfxPlayer;
}

namespace Tornik::Items
{
// What the effects of items that act on the runners themselves have to do with.
struct ItemScene
{
    const Core::ItemSystem* Items = nullptr;
    const Core::TrackQuery* Track = nullptr;
    const Core::IConfirmedView* Confirmed = nullptr; // none: nothing is ever taken back
    Runner::VfxPlayer* Vfx = nullptr;                // none: without particles
    std::vector<Runner::RunnerView*> Views;          // by runner

    [[nodiscard]] std::int32_t RunnerCount() const; // those with a view
    [[nodiscard]] const Core::RunnerState& StateOf(std::int32_t runner) const;

    // Counts of a runner's own doings rise by one each time. When one has risen, tells the state that shows it: at once
    // for the local player, for others as soon as it's certain.
    using Count = std::int32_t Core::RunnerState::*;
    [[nodiscard]] const Core::RunnerState* Risen(Core::EventGate& gate, std::int32_t runner, Count count) const;
};
}

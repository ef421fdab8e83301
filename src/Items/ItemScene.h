#pragma once

#include <cstdint>
#include <vector>

#include "Core/Race/IConfirmedView.h"
#include "Core/Race/RaceEvents.h"

namespace Tornik::Core
{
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
    const Core::IConfirmedView* Confirmed = nullptr; // none: what happens once isn't shown
    Runner::VfxPlayer* Vfx = nullptr;                // none: without particles
    std::vector<Runner::RunnerView*> Views;          // by runner

    [[nodiscard]] std::int32_t RunnerCount() const; // those with a view
    [[nodiscard]] const Core::RunnerState& StateOf(std::int32_t runner) const;

    // Calls with the state of each runner that has done so since the last call with the same `heard`.
    template <typename Call>
    void ForEach(Core::RaceEvent::Kind what, std::uint32_t& heard, Call&& call) const
    {
        if (!Confirmed)
            return;
        for (const Core::RaceEvent& event : Confirmed->Events().Since(heard))
            if (event.What == what && event.Runner < RunnerCount())
                call(event.Runner, event.State);
    }
};
}

#include "Items/TakenStations.h"

#include <utility>

#include "Core/Race/RunnerState.h"
#include "Core/Track/TrackProfile.h"

namespace Tornik::Items
{
void TakenStations::Reset(int boxes, std::int32_t picked)
{
    _faded.assign(static_cast<std::size_t>(boxes), false);
    _picked = picked;
}

bool TakenStations::Update(const Core::TrackProfile& profile, const Core::RunnerState& state)
{
    if (state.ItemsPicked <= std::exchange(_picked, state.ItemsPicked))
        return false;
    const int last = state.NextItemBox - 1;
    if (last < 0 || last >= static_cast<int>(_faded.size()))
        return false;
    int first = last;
    while (first > 0 && profile.StationOf(first - 1) == profile.StationOf(last))
        --first;
    for (int box = first; first < last && box <= last; ++box)
        _faded[static_cast<std::size_t>(box)] = true;
    return first < last;
}
}

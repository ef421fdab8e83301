#include "Items/TakenStations.h"

#include <algorithm>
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
    const std::int32_t before = std::exchange(_picked, state.ItemsPicked);
    if (state.ItemsPicked == before)
        return false;
    if (state.ItemsPicked < before) // the race was set back: what lies ahead is there again
        return Unfade(state.NextItemBox);
    const int last = state.NextItemBox - 1;
    if (last < 0 || last >= static_cast<int>(_faded.size()))
        return false;
    int first = last;
    while (first > 0 && profile.StationOf(first - 1) == profile.StationOf(last))
        --first;
    std::fill(_faded.begin() + first, _faded.begin() + last + 1, true);
    return true;
}

bool TakenStations::Unfade(int from)
{
    const auto ahead = _faded.begin() + std::clamp<std::ptrdiff_t>(from, 0, std::ssize(_faded));
    const bool isAny = std::find(ahead, _faded.end(), true) != _faded.end();
    std::fill(ahead, _faded.end(), false);
    return isAny;
}
}

/*
 * Keeps the last rated races in LeagueRecent, each packed into one number by Push and taken apart
 * again by Unpack.
 */
#include "Core/Meta/Cups/LeagueHistory.h"

#include <algorithm>

#include "Core/Meta/Save/Lists.h"
#include "Core/Meta/Save/MetaState.h"

namespace Tornik::Core::Meta::LeagueHistory
{
void Push(MetaState& state, std::int32_t delta, std::int32_t rank, std::uint8_t note)
{
    // Note 2, rank 3 and change -25 give 2,034,975. The clamps hold the rank to two digits and the
    // biased change to 1 to 9999, so no part spills into the next.
    const std::int32_t packed = note * 1'000'000 + std::clamp(rank, 0, 99) * 10'000 +
                                std::clamp(delta, 1 - DeltaBias, DeltaBias - 1) + DeltaBias;
    state.LeagueRecent.insert(state.LeagueRecent.begin(), packed);
    if (state.LeagueRecent.size() > Capacity)
        state.LeagueRecent.resize(Capacity);
}

std::int32_t Count(const MetaState& state)
{
    return static_cast<std::int32_t>(state.LeagueRecent.size());
}

LeagueRace Unpack(std::int32_t race)
{
    return {race % 10'000 - DeltaBias, race / 10'000 % 100, static_cast<std::uint8_t>(race / 1'000'000)};
}
LeagueRace At(const MetaState& state, std::int32_t i)
{
    return Unpack(Lists::At(state.LeagueRecent, i));
}
}

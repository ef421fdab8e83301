#include "Core/Meta/Story/StoryGates.h"

#include <algorithm>

#include "Base/Numbers.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Shop/CharacterUnlocks.h"
#include "Core/Meta/Shop/Cosmetics.h"
#include "Core/Meta/Shop/Flyers.h"

namespace Tornik::Core::Meta::StoryGates
{
namespace
{
constexpr std::int32_t BestStars = 3;

// The saved marks of all worlds are one number.
std::int32_t Bit(std::int32_t world)
{
    return static_cast<std::int32_t>(1u << (static_cast<std::uint32_t>(world) & 31u));
}
}

std::int32_t WorldStars(const MetaState& state, std::int32_t world)
{
    std::int32_t stars = 0;
    for (std::int32_t level = 1; level <= Levels; ++level)
        stars = SaturatingAdd(stars, state.StarsAt(world, level));
    return stars;
}

bool WorldUnlocked(const MetaState& state, std::int32_t world)
{
    return StarsMissing(state, world) == 0;
}

std::int32_t StarsMissing(const MetaState& state, std::int32_t world)
{
    return world < 1 ? 0 : std::max(0, WorldGateStars - WorldStars(state, world - 1));
}

bool WorldComplete(const MetaState& state, std::int32_t world)
{
    return CharacterUnlocks::WorldComplete(state, world);
}

bool FinalWon(const MetaState& state, std::int32_t world)
{
    return world >= 0 && state.StarsAt(world, Levels) == BestStars;
}

bool NextWorldPlayable(const MetaState& state, std::int32_t world, std::int32_t worldCount)
{
    return world + 1 < worldCount && WorldUnlocked(state, world + 1);
}

bool HasTrophy(const MetaState& state, std::int32_t world)
{
    return world >= 0 && (state.WorldTrophies & Bit(world)) != 0;
}

bool TryAwardTrophy(MetaState& state, std::int32_t world)
{
    if (HasTrophy(state, world) || !FinalWon(state, world))
        return false;
    state.WorldTrophies |= Bit(world);
    Cosmetics::Grant(state, Flyers::ForWorld(world));
    return true;
}

bool IntroSeen(const MetaState& state, std::int32_t world)
{
    return world >= 0 && (state.WorldIntroSeen & Bit(world)) != 0;
}

void MarkIntroSeen(MetaState& state, std::int32_t world)
{
    if (world >= 0)
        state.WorldIntroSeen |= Bit(world);
}
}

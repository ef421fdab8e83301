#include "Core/Meta/Shop/CharacterStats.h"

#include "Base/Numbers.h"
#include "Core/Meta/Save/Lists.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Shop/Cosmetics.h"

namespace Tornik::Core::Meta::CharacterStats
{
std::int32_t Races(const MetaState& state, std::int32_t character)
{
    return Lists::At(state.RacesBy, character);
}

std::int32_t Wins(const MetaState& state, std::int32_t character)
{
    return Lists::At(state.WinsBy, character);
}

void Record(MetaState& state, std::int32_t character, bool won)
{
    if (character < 0 || character >= Cosmetics::CharacterCount)
        return;
    std::int32_t& races = Lists::Room(state.RacesBy, character, Cosmetics::CharacterCount);
    std::int32_t& wins = Lists::Room(state.WinsBy, character, Cosmetics::CharacterCount);
    races = SaturatingAdd(races, 1);
    wins = SaturatingAdd(wins, won ? 1 : 0);
}
}

#include "Core/Meta/Shop/CharacterUnlocks.h"

#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Shop/Cosmetics.h"
#include "Core/Meta/Story/StoryGates.h"
#include "Core/Meta/Wallet/Wallet.h"

namespace Tornik::Core::Meta::CharacterUnlocks
{
namespace
{
bool CanBeBought(std::int32_t character)
{
    return character >= FreeCount && character < Cosmetics::CharacterCount;
}
}

bool IsOwned(const MetaState& state, std::int32_t character)
{
    if (CanBeBought(character))
        return (state.UnlockedCharacters & (1 << character)) != 0;
    return character >= 0 && character < FreeCount;
}

bool IsUnlocked(const MetaState& state, std::int32_t character)
{
    return IsOwned(state, character) || (CanBeBought(character) && TestOpen && TestOpen());
}

std::int32_t RequiredWorld(std::int32_t character)
{
    if (character < FreeCount)
        return -1;
    return character < FreeCount + WorldUnlockCount ? character - FreeCount : CoinOnly;
}

bool WorldComplete(const MetaState& state, std::int32_t world)
{
    if (world < 0)
        return true;
    for (std::int32_t level = 1; level <= StoryGates::Levels; ++level)
        if (state.StarsAt(world, level) < 1)
            return false;
    return true;
}

std::int32_t ProgressMask(const MetaState& state)
{
    std::int32_t mask = 0;
    for (std::int32_t world = 0; world < WorldUnlockCount; ++world)
        if (WorldComplete(state, world))
            mask |= 1 << (FreeCount + world);
    return mask;
}

bool SyncFromProgress(MetaState& state)
{
    const std::int32_t before = state.UnlockedCharacters;
    state.UnlockedCharacters |= ProgressMask(state);
    return state.UnlockedCharacters != before;
}

bool TryBuy(MetaState& state, Wallet& wallet, std::int32_t character)
{
    if (!CanBeBought(character) || IsOwned(state, character) || !wallet.TrySpendCoins(Price))
        return false;
    state.UnlockedCharacters |= 1 << character;
    return true;
}
}

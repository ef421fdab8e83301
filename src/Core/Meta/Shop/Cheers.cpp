#include "Core/Meta/Shop/Cheers.h"

#include "Core/Meta/Save/Lists.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Wallet/InviteRewards.h"

namespace Tornik::Core::Meta::Cheers
{
bool Owns(const MetaState& state, CheerKind kind)
{
    return kind == CheerKind::Invite ? InviteRewards::Owns(state, InviteRewards::Cheer)
                                     : static_cast<std::int32_t>(kind) < Free;
}

bool IsLocked(const MetaState& state, CheerKind kind)
{
    return static_cast<std::int32_t>(kind) < Count && !Owns(state, kind);
}

CheerKind Selected(const MetaState& state, std::int32_t character)
{
    const std::int32_t saved = Lists::At(state.CheerBy, character);
    if (saved < 0 || saved >= Count || !Owns(state, static_cast<CheerKind>(saved)))
        return CheerKind::Classic;
    return static_cast<CheerKind>(saved);
}

bool Select(MetaState& state, std::int32_t character, CheerKind kind)
{
    if (character < 0 || character >= Cosmetics::CharacterCount || !Owns(state, kind))
        return false;
    Lists::Room(state.CheerBy, character, Cosmetics::CharacterCount) = static_cast<std::int32_t>(kind);
    return true;
}
}

#include "Core/Meta/Wallet/InviteRewards.h"

#include "Core/Meta/Save/Lists.h"
#include "Core/Meta/Shop/Cosmetics.h"

namespace Tornik::Core::Meta::InviteRewards
{
bool IsItem(std::string_view id)
{
    return Lists::Contains(Items, id);
}

bool Owns(const MetaState& state, std::string_view id)
{
    return IsItem(id) && Cosmetics::Owns(state, id);
}
}

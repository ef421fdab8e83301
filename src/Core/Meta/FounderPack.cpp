/*
 * Answers whether an id belongs to the pack's items and whether the player owns its entitlement.
 */
#include "Core/Meta/FounderPack.h"

#include "Core/Meta/Cosmetics.h"
#include "Core/Meta/Lists.h"

namespace Tornik::Core::Meta::FounderPack
{
bool IsSetItem(std::string_view id)
{
    return Lists::Contains(Items, id);
}

bool Owns(const MetaState& state)
{
    return Cosmetics::Owns(state, EntitlementId);
}
}

#include "Core/Meta/Shop/FounderPack.h"

#include "Core/Meta/Save/Lists.h"
#include "Core/Meta/Shop/Cosmetics.h"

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

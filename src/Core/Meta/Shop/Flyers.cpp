#include "Core/Meta/Shop/Flyers.h"

#include "Core/Meta/Save/Lists.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Shop/Cosmetics.h"

namespace Tornik::Core::Meta::Flyers
{
std::string_view ForWorld(std::int32_t world)
{
    return world >= 0 && static_cast<std::size_t>(world) < WorldFlyers.size()
               ? WorldFlyers[static_cast<std::size_t>(world)]
               : std::string_view();
}

std::int32_t WorldOf(std::string_view id)
{
    return Lists::IndexOf(WorldFlyers, id);
}

bool RewardOnly(std::string_view id)
{
    return id == EliteFlyer || WorldOf(id) >= 0;
}

std::int32_t IndexOf(std::string_view id)
{
    return Lists::IndexOf(Ids, id);
}

std::string_view FromIndex(std::int32_t index)
{
    return index >= 0 && static_cast<std::size_t>(index) < Ids.size() ? Ids[static_cast<std::size_t>(index)] : Default;
}

bool Owns(const MetaState& state, std::string_view id)
{
    return id == Default || (Known(id) && Cosmetics::Owns(state, id));
}

std::string Selected(const MetaState& state, std::int32_t character)
{
    const std::string& chosen = Lists::At(state.FlyerBy, character);
    return Owns(state, chosen) ? chosen : std::string(Default);
}

bool Select(MetaState& state, std::int32_t character, std::string_view id)
{
    if (character < 0 || character >= Cosmetics::CharacterCount || !Owns(state, id))
        return false;
    Lists::Room(state.FlyerBy, character, Cosmetics::CharacterCount) = id;
    return true;
}
}

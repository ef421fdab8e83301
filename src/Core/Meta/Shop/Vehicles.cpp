/*
 * Keeps each character's vehicle as one saved id that holds both the base vehicle and the optional
 * pattern. Reading checks ownership of the two parts separately, so a saved id may name things
 * that the player lacks. Select and SetPattern both write through SetExact, which does the
 * checking.
 */
#include "Core/Meta/Shop/Vehicles.h"

#include "Core/Meta/Save/Lists.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Shop/Cosmetics.h"
#include "Core/Meta/Wallet/InviteRewards.h"

namespace Tornik::Core::Meta::Vehicles
{
bool IsPatterned(std::string_view id)
{
    // The suffix alone isn't a patterned id, as its base would be empty.
    return id.size() > PatternSuffix.size() && id.ends_with(PatternSuffix);
}

std::string_view BaseOf(std::string_view id)
{
    return IsPatterned(id) ? id.substr(0, id.size() - PatternSuffix.size()) : id;
}

std::string Compose(std::string_view baseId, bool pattern)
{
    return std::string(baseId) + std::string(pattern ? PatternSuffix : "");
}

bool OwnsBase(const MetaState& state, std::string_view id)
{
    return id == Default || Cosmetics::Owns(state, id);
}

bool OwnsPattern(const MetaState& state)
{
    return InviteRewards::Owns(state, InviteRewards::Pattern);
}

bool Owns(const MetaState& state, std::string_view id)
{
    return (!IsPatterned(id) || OwnsPattern(state)) && OwnsBase(state, BaseOf(id));
}

std::string Raw(const MetaState& state, std::int32_t character)
{
    return Lists::At(state.VehicleBy, character);
}

std::string Selected(const MetaState& state, std::int32_t character)
{
    const std::string raw = Raw(state, character);
    const std::string_view base = BaseOf(raw);
    // Only the base falls back: a saved "Kart_Red~yol" without the kart is shown as
    // "Board_Red~yol" if the pattern is owned.
    return std::string(OwnsBase(state, base) ? base : Default);
}

bool Patterned(const MetaState& state, std::int32_t character)
{
    return IsPatterned(Raw(state, character)) && OwnsPattern(state);
}

std::string LookId(const MetaState& state, std::int32_t character)
{
    return Compose(Selected(state, character), Patterned(state, character));
}

bool Select(MetaState& state, std::int32_t character, std::string_view id)
{
    // Patterned is true only for an owned pattern, so carrying it over can't make the choice fail.
    // An id that names the pattern itself is refused without it.
    return SetExact(state, character, Compose(BaseOf(id), IsPatterned(id) || Patterned(state, character)));
}

bool SetExact(MetaState& state, std::int32_t character, std::string_view id)
{
    if (character < 0 || character >= Cosmetics::CharacterCount || !Owns(state, id))
        return false;
    // The index must be in range before room is made for it; a refused choice leaves the save as
    // it was.
    Lists::Room(state.VehicleBy, character, Cosmetics::CharacterCount) = id;
    return true;
}

bool SetPattern(MetaState& state, std::int32_t character, bool on)
{
    return SetExact(state, character, Compose(Selected(state, character), on));
}
}

#include "Core/Meta/Shop/Looks.h"

#include "Core/Meta/Save/Lists.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Shop/CharacterUnlocks.h"
#include "Core/Meta/Shop/Cheers.h"
#include "Core/Meta/Shop/CosmeticColors.h"
#include "Core/Meta/Shop/Shop.h"
#include "Core/Race/DeterministicRandom.h"

namespace Tornik::Core::Meta::Looks
{
namespace
{
constexpr CosmeticSlot Worn[] = {CosmeticSlot::Hat, CosmeticSlot::Glasses, CosmeticSlot::Neck, CosmeticSlot::Back};

std::string Draw(const std::vector<std::string>& from, DeterministicRandom& random)
{
    return from[static_cast<std::size_t>(random.NextInt(static_cast<std::int32_t>(from.size())))];
}

// What everyone has stands at the end, unless the catalogue lists it.
std::vector<std::string> OwnedWith(const MetaState& state, CosmeticCatalog catalog, CosmeticSlot slot,
                                   std::string_view everyones)
{
    auto owned = Owned(state, catalog, slot);
    if (!Lists::Contains(owned, everyones))
        owned.emplace_back(everyones);
    return owned;
}
}

std::string Chosen(const MetaState& state, std::int32_t character, CosmeticSlot slot)
{
    return slot == CosmeticSlot::Vehicle ? Vehicles::Selected(state, character)
           : slot == CosmeticSlot::Flyer ? Flyers::Selected(state, character)
                                         : Cosmetics::Equipped(state, character, slot);
}

bool Choose(MetaState& state, std::int32_t character, CosmeticSlot slot, std::string_view id, CosmeticCatalog catalog)
{
    return slot == CosmeticSlot::Vehicle ? Vehicles::Select(state, character, id)
           : slot == CosmeticSlot::Flyer ? Flyers::Select(state, character, id)
                                         : Cosmetics::Equip(state, character, slot, id, catalog);
}

bool CanCustomize(const MetaState& state, std::int32_t character)
{
    return CharacterUnlocks::IsUnlocked(state, character);
}

Look Of(const MetaState& state, std::int32_t character)
{
    Look look;
    for (std::size_t i = 0; i < look.Ids.size(); ++i)
    {
        look.Ids[i] = Cosmetics::Equipped(state, character, Worn[i]);
        look.Tints[i] = look.Ids[i].empty() ? 0 : Cosmetics::Tint(state, character, Worn[i]);
    }
    look.Vehicle = Vehicles::LookId(state, character);
    look.Flyer = Flyers::Selected(state, character);
    look.Cheer = Cheers::Selected(state, character);
    return look;
}

void Apply(MetaState& state, std::int32_t character, const Look& look, CosmeticCatalog catalog)
{
    for (std::size_t i = 0; i < look.Ids.size(); ++i)
    {
        if (!Cosmetics::Equip(state, character, Worn[i], look.Ids[i], catalog))
            Cosmetics::Equip(state, character, Worn[i], {}, catalog);
        Cosmetics::SetTint(state, character, Worn[i], look.Tints[i]); // refused where nothing is worn
    }
    if (!Vehicles::SetExact(state, character, look.Vehicle) &&
        !Vehicles::SetExact(state, character, Vehicles::BaseOf(look.Vehicle)))
        Vehicles::SetExact(state, character, Vehicles::Default);
    if (!Flyers::Select(state, character, look.Flyer))
        Flyers::Select(state, character, Flyers::Default);
    if (!Cheers::Select(state, character, look.Cheer))
        Cheers::Select(state, character, CheerKind::Classic);
}

std::int32_t CopyTo(MetaState& state, std::int32_t from, std::int32_t targetMask, CosmeticCatalog catalog)
{
    if (from < 0 || from >= Cosmetics::CharacterCount)
        return 0;
    const Look look = Of(state, from);
    std::int32_t dressed = 0;
    for (std::int32_t character = 0; character < Cosmetics::CharacterCount; ++character)
    {
        if (character == from || (targetMask & (1 << character)) == 0 || !CanCustomize(state, character))
            continue;
        Apply(state, character, look, catalog);
        ++dressed;
    }
    return dressed;
}

Look Randomize(MetaState& state, std::int32_t character, CosmeticCatalog catalog, DeterministicRandom& random)
{
    const Look before = Of(state, character);
    if (!CanCustomize(state, character))
        return before;

    Look look;
    for (std::size_t i = 0; i < look.Ids.size(); ++i)
    {
        const auto owned = Owned(state, catalog, Worn[i]);
        if (owned.empty() || random.NextInt(NoneChance) == 0)
            continue;
        look.Ids[i] = Draw(owned, random);
        if (random.NextInt(PaintChance) < PaintedOf)
            look.Tints[i] = OwnedTint(state, look.Ids[i], random);
    }
    look.Vehicle = Vehicles::Compose(Draw(OwnedWith(state, catalog, CosmeticSlot::Vehicle, Vehicles::Default), random),
                                     Vehicles::Patterned(state, character));
    look.Cheer = static_cast<CheerKind>(random.NextInt(Cheers::Free));
    look.Flyer = Draw(OwnedWith(state, catalog, CosmeticSlot::Flyer, Flyers::Default), random);
    Apply(state, character, look, catalog);
    return before;
}

std::vector<std::string> Owned(const MetaState& state, CosmeticCatalog catalog, CosmeticSlot slot)
{
    std::vector<std::string> owned;
    for (const CosmeticItem& item : catalog)
        if (item.Slot == slot && Shop::Owns(state, item))
            owned.push_back(item.Id);
    return owned;
}

std::int32_t OwnedTint(const MetaState& state, std::string_view id, DeterministicRandom& random)
{
    const std::int32_t drawn = random.NextInt(CosmeticColors::PerItem + 1);
    const auto palette = CosmeticColors::For(id);
    if (drawn == 0 || palette.empty())
        return 0;
    const std::int32_t tint = palette[static_cast<std::size_t>(drawn - 1)];
    return CosmeticColors::Owns(state, id, tint) ? tint : 0;
}

bool IsNew(const MetaState& state, std::string_view id)
{
    return id != Vehicles::Default && id != Flyers::Default && Cosmetics::Owns(state, id) &&
           !Lists::Contains(state.RoomSeen, id);
}

bool MarkSeen(MetaState& state, std::string_view id)
{
    if (!IsNew(state, id))
        return false;
    state.RoomSeen.emplace_back(id);
    return true;
}

void MigrateV8(MetaState& state)
{
    Lists::Grow(state.VehicleBy, Cosmetics::CharacterCount);
    Lists::Grow(state.CheerBy, Cosmetics::CharacterCount);
    Lists::Grow(state.RacesBy, Cosmetics::CharacterCount);
    Lists::Grow(state.WinsBy, Cosmetics::CharacterCount);
    const std::string shared = Vehicles::Owns(state, state.Vehicle) ? state.Vehicle : std::string(Vehicles::Default);
    for (std::string& vehicle : state.VehicleBy)
        if (vehicle.empty())
            vehicle = shared;
    state.RoomSeen = state.Owned;
}
}

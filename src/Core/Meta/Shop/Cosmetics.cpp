#include "Core/Meta/Shop/Cosmetics.h"

#include "Core/Meta/Cups/CupColors.h"
#include "Core/Meta/Save/Lists.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Shop/CosmeticColors.h"

namespace Tornik::Core::Meta::Cosmetics
{
namespace
{
constexpr std::int32_t Places = CharacterCount * SlotCount;
}

bool Owns(const MetaState& state, std::string_view id)
{
    return !id.empty() && Lists::Contains(state.Owned, id);
}

void Grant(MetaState& state, std::string_view id)
{
    if (!id.empty() && !Owns(state, id))
        state.Owned.emplace_back(id);
}

std::int32_t Index(std::int32_t character, CosmeticSlot slot)
{
    const auto place = static_cast<std::int32_t>(slot);
    return character >= 0 && character < CharacterCount && place < SlotCount ? character * SlotCount + place : -1;
}

std::string Equipped(const MetaState& state, std::int32_t character, CosmeticSlot slot)
{
    return Lists::At(state.Equipped, Index(character, slot));
}

std::int32_t Tint(const MetaState& state, std::int32_t character, CosmeticSlot slot)
{
    return Lists::At(state.EquippedTint, Index(character, slot));
}

std::int32_t Find(CosmeticCatalog catalog, std::string_view id)
{
    return Lists::IndexOf(catalog, id, &CosmeticItem::Id);
}

bool Equip(MetaState& state, std::int32_t character, CosmeticSlot slot, std::string_view id, CosmeticCatalog catalog)
{
    const std::int32_t index = Index(character, slot);
    if (index < 0)
        return false;
    if (!id.empty())
    {
        // A cup colour is owned as itself and fits where its plain item does.
        const std::int32_t row = Find(catalog, CupColors::BaseOf(id));
        if (!Owns(state, id) || row < 0 || catalog[static_cast<std::size_t>(row)].Slot != slot)
            return false;
    }
    std::string& worn = Lists::Room(state.Equipped, index, Places);
    if (worn != id || id.empty())
        Lists::Room(state.EquippedTint, index, Places) = 0;
    worn = id;
    return true;
}

bool SetTint(MetaState& state, std::int32_t character, CosmeticSlot slot, std::int32_t tint)
{
    const std::string worn = Equipped(state, character, slot);
    if (worn.empty() || tint < 0 || tint >= TintCount || CupColors::IsCupColor(worn) ||
        !CosmeticColors::Owns(state, worn, tint))
        return false;
    Lists::Room(state.EquippedTint, Index(character, slot), Places) = tint;
    return true;
}
}

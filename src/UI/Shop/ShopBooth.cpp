#include "UI/Shop/ShopBooth.h"

#include <utility>
#include <vector>

#include "Core/Meta/Shop/Looks.h"
#include "Runner/Menu/MenuMascot.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "Services/Cosmetics/CosmeticEquip.h"
#include "Services/ElementThemes.h"
#include "Services/SaveService.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Menu/RoomCamera.h"

namespace Tornik::UI
{
using Services::SaveService;
namespace Cosmetics = Core::Meta::Cosmetics;

namespace
{
constexpr std::int64_t TurnMs = 3200; // that a set's vehicle shows, and then its flyer
}

void ShopBooth::Dress(Core::Element who)
{
    StopTurns();
    _who = who;
    _worn = Worn();
    for (std::size_t i = 0; i < Slots; ++i)
        Put(i);
}

void ShopBooth::Follow()
{
    const Ids before = std::exchange(_worn, Worn());
    for (std::size_t i = 0; i < Slots; ++i)
        if (_ids[i] == before[i] && _ids[i] != _worn[i])
            Put(i);
}

ShopBooth::Ids ShopBooth::Worn() const
{
    Ids ids;
    for (std::size_t i = 0; i < Slots; ++i)
        ids[i] = Core::Meta::Looks::Chosen(SaveService::State(), static_cast<std::int32_t>(_who), static_cast<Slot>(i));
    return ids;
}

void ShopBooth::Put(std::size_t slot)
{
    _ids[slot] = _worn[slot];
    if (const auto worn = static_cast<Slot>(slot); IsWorn(worn))
        _tints[slot] =
            _ids[slot].empty() ? 0 : Cosmetics::Tint(SaveService::State(), static_cast<std::int32_t>(_who), worn);
}

// In its own colour, or in that which the character wears it in.
void ShopBooth::TryOn(const Services::CosmeticDefinition& item)
{
    StopTurns();
    const auto index = static_cast<std::size_t>(item.Slot);
    if (_ids[index] == item.Id)
        return;
    _ids[index] = item.Id;
    if (!IsWorn(item.Slot))
        return;
    const auto& state = SaveService::State();
    const auto character = static_cast<std::int32_t>(_who);
    _tints[index] =
        Cosmetics::Equipped(state, character, item.Slot) == item.Id ? Cosmetics::Tint(state, character, item.Slot) : 0;
}

void ShopBooth::TakeOff(Slot slot)
{
    if (!IsWorn(slot))
        return;
    _ids[static_cast<std::size_t>(slot)].clear();
    _tints[static_cast<std::size_t>(slot)] = 0;
}

void ShopBooth::Paint(Slot slot, std::int32_t tint)
{
    if (IsWorn(slot))
        _tints[static_cast<std::size_t>(slot)] = tint;
}

std::int32_t ShopBooth::TintOn(Slot slot) const
{
    return IsWorn(slot) ? _tints[static_cast<std::size_t>(slot)] : 0;
}

void ShopBooth::Ride(std::optional<Slot> which)
{
    StopTurns();
    _ride = which;
}

void ShopBooth::TakeTurns()
{
    Ride(Slot::Vehicle);
    if (_host)
        _turns = _host->Every(TurnMs,
                              [this]
                              {
                                  _ride = _ride == Slot::Vehicle ? Slot::Flyer : Slot::Vehicle;
                                  Show(false);
                              });
}

void ShopBooth::Show(bool isProud) const
{
    auto* const mascot = _context.Mascot.Get();
    if (!mascot)
        return;
    const auto tints = Services::CosmeticEquip::Tints(_tints);
    mascot->SetElement(_who, Services::ElementThemes::Shared().Get(_who));
    mascot->SetCosmetics({_ids.begin(), _ids.begin() + Cosmetics::SlotCount}, {tints.begin(), tints.end()});
    mascot->ShowFlyer(_ride == Slot::Flyer ? On(Slot::Flyer) : std::string());
    mascot->ShowVehicle(_ride == Slot::Vehicle ? On(Slot::Vehicle) : std::string());
    if (isProud && !_ride)
        mascot->ShowOff();
    if (_context.Room)
        _context.Room->Remeasure();
}
}

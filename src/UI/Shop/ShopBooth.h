#pragma once

#include <array>
#include <optional>
#include <string>

#include "Core/Meta/Shop/Cosmetics.h"
#include "Core/Race/Element.h"
#include "Engine/Ui/Element.h"

namespace Tornik::Services
{
struct CosmeticDefinition;
}

namespace Tornik::UI
{
struct MenuContext;

// What a character tries on before the mirror, whether the player owns it or not. Nothing of it is saved.
class ShopBooth
{
public:
    using Slot = Core::Meta::CosmeticSlot;

    ShopBooth(MenuContext& context, Ui::Element* host) : _context(context), _host(host) {}
    ShopBooth(const ShopBooth&) = delete;
    ShopBooth& operator=(const ShopBooth&) = delete;

    void Dress(Core::Element who); // as it goes about
    // It has put on something else since, in another place; Follow shows that, too, unless something is tried on there.
    [[nodiscard]] bool IsOutdated() const { return _worn != Worn(); }
    void Follow();
    void TryOn(const Services::CosmeticDefinition& item);
    void TakeOff(Slot slot);
    void Paint(Slot slot, std::int32_t tint);

    // Vehicles and flyers show one at a time: of a set, one after the other until the next TryOn, Dress or Ride.
    void Ride(std::optional<Slot> which); // none: it stands on its feet
    void TakeTurns();
    void StopTurns() { _turns.Cancel(); }

    void Show(bool isProud) const; // on the menu's character; proud of something new, it turns round

    [[nodiscard]] Core::Element Who() const { return _who; }
    [[nodiscard]] const std::string& On(Slot slot) const { return _ids[static_cast<std::size_t>(slot)]; }
    [[nodiscard]] std::int32_t TintOn(Slot slot) const; // 0 for what has none

private:
    static constexpr std::size_t Slots = 6;
    using Ids = std::array<std::string, Slots>; // by slot; empty where nothing is worn
    [[nodiscard]] static bool IsWorn(Slot slot) { return slot <= Slot::Back; }
    [[nodiscard]] Ids Worn() const; // as saved
    void Put(std::size_t slot);     // what is worn there

    MenuContext& _context;
    Ref<Ui::Element> _host;
    Core::Element _who = Core::Element::Water;
    Ids _ids;
    Ids _worn; // when it last went by that
    std::array<std::int32_t, Core::Meta::Cosmetics::SlotCount> _tints{};
    std::optional<Slot> _ride;
    Ui::Job _turns;
};
}

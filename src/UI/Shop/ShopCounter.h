#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "Core/Meta/Shop/CosmeticItem.h"
#include "Core/Race/Element.h"
#include "UI/Shop/PressAgain.h"
#include "UI/Shop/Purchase.h"

namespace Tornik::Core::Meta
{
struct CrownShopItem;
struct ShopView;
}
namespace Tornik::Services
{
struct CosmeticDefinition;
}

namespace Tornik::UI
{
struct MenuContext;

// Where things are paid for and put on, whichever screen sells them. What is bought goes to the character that was
// looked at when the button was pressed, in the colour of that moment, whatever is looked at when the answer comes.
class ShopCounter
{
public:
    // A thing as it is tried on.
    struct Outfit
    {
        Core::Element Who = Core::Element::Water;
        std::int32_t Tint = 0;
    };
    // `changed` runs after whatever makes buttons, cards or balances read otherwise.
    ShopCounter(MenuContext& context, Ui::Element* host, std::function<void()> changed)
        : _context(context), _purchase(host), _again(host, changed), _changed(std::move(changed))
    {
    }

    // False for what isn't owned.
    bool PutOn(const std::string& id, Core::Meta::CosmeticSlot slot, Outfit outfit);
    // What can't be paid is refused here; gems are spent by the second press only.
    void Buy(const Services::CosmeticDefinition& item, bool inGems, Outfit outfit, std::string_view where);
    void BuyTint(const Services::CosmeticDefinition& item, Outfit outfit);
    void BuySet(const Core::Meta::ShopView& today);
    void BuyCharacter(Core::Element who, std::string_view where, std::function<void()> opened);
    void BuyCrown(const Core::Meta::CrownShopItem& item, Core::Element who);
    void WearCrown(const std::string& id, Core::Meta::CosmeticSlot slot, Core::Element who);

    [[nodiscard]] bool IsBusy() const { return _purchase.IsRunning(); }
    [[nodiscard]] bool IsArmed(std::string_view id) const { return _again.IsArmed(id); } // one press is done
    void Disarm() { _again.Forget(); }

    std::function<void()> Outdated; // the offer is another one by now

    static constexpr std::string_view Set = "set"; // what IsArmed calls it

private:
    [[nodiscard]] bool CanPay(std::int64_t price, bool inGems) const;
    // `owned` runs once the thing is the player's; it was bought just now, or the backend knew better than the device.
    // `heard` runs before, whatever the answer.
    void Begin(const Purchase::Ask& ask, std::string_view funds, std::function<void(bool isBought)> owned,
               std::function<void(Purchase::Result)> heard = {});
    void Celebrate(const std::string& text) const;

    MenuContext& _context;
    Purchase _purchase;
    PressAgain _again;
    std::function<void()> _changed;
};
}

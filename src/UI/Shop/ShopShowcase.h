#pragma once

#include <functional>
#include <string>
#include <vector>

#include "UI/Shop/ItemPictures.h"
#include "UI/Shop/ShopParts.h"

namespace Tornik::Services
{
struct CosmeticDefinition;
}

namespace Tornik::UI
{
// What is on offer today and this week, and in the light whichever the player looks at.
class ShopShowcase
{
public:
    using Item = Services::CosmeticDefinition;

    explicit ShopShowcase(ShopFloor shop);

    void Open();  // with the first thing that the player lacks
    void Stock(); // today's offer is another one
    void Refresh();
    void CountDown() const; // to the next day's six
    void Close() { _pictures.Clear(); }

    std::function<void(const Item&)> TryOn;
    std::function<void()> TrySet;
    std::function<void()> Renew; // an ad has paid for another six

private:
    struct Ware
    {
        const Item* Thing = nullptr;
        Ui::Element* Card = nullptr;
        bool IsOwned = false;
    };

    void TakeNews();
    void StockSet();
    void StockDay();
    void AddSetPart(Ui::Element& in, const Item& item);
    void AddCard(Ui::Element& row, const Item* item);
    static void ShowStanding(const Ware& ware);
    [[nodiscard]] const Item* FirstPick() const;
    void RefreshSet() const;
    void RefreshDetail();
    void RefreshProgress() const;
    void RefreshButtons() const;
    void ShowMain(std::string_view text, std::string_view icon, bool isDone) const;
    void RefreshColors();
    void Press();
    void PressGems();
    void WatchAd();
    [[nodiscard]] bool IsOn(const Item& item) const; // the character in the booth has it

    ShopFloor _shop;
    ItemPictures _pictures;
    std::vector<Ware> _wares; // the set's parts, then the day's
    const Item* _seen = nullptr;
    std::string _land; // the class of the set's world
    std::int32_t _newsDay = -1;
    bool _isSetNew = false;
    bool _isRenewed = false; // by an ad: the next six are looked at from the start
};
}

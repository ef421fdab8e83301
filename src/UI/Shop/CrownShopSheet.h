#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Core/Meta/Shop/CrownShop.h"
#include "UI/Menu/MenuSheet.h"
#include "UI/Shop/ItemPictures.h"
#include "UI/Shop/ShopCounter.h"
#include "UI/Shop/ShopStock.h"

namespace Tornik::Runner
{
class CardStudio;
}

namespace Tornik::UI
{
// What the crowns of weekly cups buy: a shelf that the backend fills, and the player's own character in whichever thing
// is looked at.
class CrownShopSheet final : public MenuSheet
{
public:
    explicit CrownShopSheet(MenuContext& context);
    ~CrownShopSheet() override;
    void Open();

    [[nodiscard]] bool HidesChrome() const override { return true; }
    void Hide() override;

private:
    void Hear();
    void Hint(std::string_view text, bool canRetry);
    void Fill(std::optional<Core::Meta::CrownShopView> shelf);
    void AddCard(const Core::Meta::CrownShopItem& item);
    void ShowStanding(Ui::Element& card, const Core::Meta::CrownShopItem& item) const;
    void Select(const std::string& id);
    void Refresh();
    void ShowFeature();
    void ShowFigure(const Core::Meta::CrownShopItem& item, Core::Meta::CosmeticSlot slot);
    void Press();

    ItemPictures _pictures;
    ShopCounter _counter;
    ShopStock<Core::Meta::CrownShopView> _stock;
    Core::Meta::CrownShopView _shelf; // without items until it is there
    std::vector<Ui::Element*> _cards; // in the order of the items that follow
    std::vector<Core::Meta::CrownShopItem> _items;
    std::string _selected;
    std::string _worn; // what the figure was last dressed in
    std::unique_ptr<Runner::CardStudio> _studio;
};
}

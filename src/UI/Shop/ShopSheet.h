#pragma once

#include <memory>
#include <string>

#include "Core/Meta/Shop/ShopView.h"
#include "Core/Race/Element.h"
#include "UI/Menu/FigureTurn.h"
#include "UI/Menu/MenuSheet.h"
#include "UI/Shop/ShopBooth.h"
#include "UI/Shop/ShopCounter.h"
#include "UI/Shop/ShopStock.h"

namespace Tornik::UI
{
class ShopCollection;
class ShopShowcase;

// The shop: a showcase with today's offers, and the collection of everything there is. The player's character stands
// before its mirror and wears what is tapped.
class ShopSheet final : public MenuSheet
{
public:
    using Slot = Core::Meta::CosmeticSlot;

    explicit ShopSheet(MenuContext& context);
    ~ShopSheet() override;

    void Open();                                                                     // its showcase
    void OpenCharacters(Core::Element who);                                          // all ten, this one dressed
    void OpenSlot(Slot slot, Core::Element who);                                     // what there is to wear there
    void OpenItem(const std::string& id, Core::Element who, bool isPainted = false); // tried on

    [[nodiscard]] bool HidesChrome() const override { return true; }
    [[nodiscard]] MenuScene Scene() const override { return MenuScene::Booth; }
    [[nodiscard]] std::optional<Core::Meta::ScreenCard> Card() const override { return Core::Meta::ScreenCard::Shop; }
    void Resume() override;
    void Redress() override;
    void Hide() override;

private:
    enum class Page : std::uint8_t
    {
        Showcase,
        Collection
    };

    void Enter(Core::Element who);
    void TurnTo(Page page);
    void OpenCrowns() const;
    [[nodiscard]] static Core::Meta::ShopView OfferOfTheDay();
    void Take(Core::Meta::ShopView offer);
    void Hear();
    void PriceSet();
    void BuildPages();
    void AddPage(Ui::Element& in, std::string_view text, bool isOn, std::function<void()> open);
    void Refresh();
    void RefreshPurses() const;

    ShopBooth _booth;
    ShopCounter _counter;
    FigureTurn _turn;
    ShopStock<Core::Meta::ShopView> _stock;
    Core::Meta::ShopView _today;
    std::ptrdiff_t _setOwned = 0; // how much of the week's set its price leaves out
    std::unique_ptr<ShopCollection> _collection;
    std::unique_ptr<ShopShowcase> _showcase;
    Page _page = Page::Showcase;
    std::optional<Core::Element> _guest; // whom the player came to dress instead of the own racer
};
}

#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Core/Race/Element.h"
#include "UI/Shop/ItemPictures.h"
#include "UI/Shop/ShopParts.h"

namespace Tornik::Services
{
struct CosmeticDefinition;
}

namespace Tornik::UI
{
// Everything there is to have, a tab for each kind: what one taps, the character before the mirror puts on, and one
// button says how to get it. Things keep their places until the player goes elsewhere.
class ShopCollection
{
public:
    using Item = Services::CosmeticDefinition;
    using Slot = Core::Meta::CosmeticSlot;
    using Tab = std::optional<Slot>; // none: the characters

    explicit ShopCollection(ShopFloor shop);

    [[nodiscard]] static std::vector<const Item*> Listed(Slot slot); // what hangs there, in the catalogue's order

    void Begin(Tab tab = Slot::Hat); // with nothing chosen
    void Return();                   // to what was left there
    void Open(Tab tab);              // both
    void Choose(const Item& item);
    void StopTrying();   // the character wears its own things again
    void Reveal() const; // what is chosen, wherever it hangs
    void TrySet();       // this week's, all of it at once
    void SetPaintOpen(bool isOpen);
    void Rearrange(); // what is on offer, or who is dressed, is another one
    void Refresh();
    void Close();

private:
    using Group = Core::Meta::CollectionOrder::Group;

    // A card on the wall: a thing or a character.
    struct Ware
    {
        const Item* Thing = nullptr;
        Core::Element Character = Core::Element::Water;
        Group Standing = Group::Worn;
        bool IsNew = false;
        Ui::Element* Card = nullptr;
    };

    // ---- ShopCollection.cpp
    void Turn(Tab tab);
    void TurnCharacter(int steps);
    void Dress(Core::Element who);
    void TryChosen();
    void EndSet();
    void TakeOff();
    void Press();
    void PressCharacter();
    void PressThing();
    [[nodiscard]] bool CanPaint() const;
    [[nodiscard]] std::optional<std::int32_t> UnpaidTint() const; // that is tried on
    void TryTint(std::int32_t tint);

    // ---- ShopCollection.Wall.cpp
    void BuildTabs();
    void BuildWall();
    [[nodiscard]] std::vector<Ware> Wares() const;
    [[nodiscard]] Group StandingOf(const Ware& ware) const;
    [[nodiscard]] std::int32_t KeyOf(const Ware& ware) const;
    void AddHeading(Core::Meta::CollectionOrder::Section section, std::int64_t count);
    void AddCard(Ware& ware);
    static void ShowStanding(const Ware& ware);
    void AddPattern();
    void RefreshWall();

    // ---- ShopCollection.Bar.cpp
    void RefreshWho();
    void RefreshBar();
    void ShowCharacterBar();
    void ShowThingBar();
    void ShowPrice(std::string_view format, Core::Meta::ShopShelf::Price price);
    void SetMeta(std::string text, int rarity = 0);
    void SetButton(std::string_view text, bool canPress, bool isDone = false);
    void RefreshTints();

    [[nodiscard]] std::int32_t Who() const;

    ShopFloor _shop;
    ItemPictures _pictures;
    Tab _tab = Slot::Hat;
    const Item* _chosen = nullptr;
    bool _isPainting = false;
    std::vector<Ware> _wares; // as they hang
    std::string _whoIcon;     // a class
};
}

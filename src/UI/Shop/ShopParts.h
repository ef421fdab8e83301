#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "Core/Meta/Shop/CosmeticItem.h"
#include "Core/Meta/Shop/ShopShelf.h"
#include "Engine/Ui/Element.h"

namespace Tornik::Core::Meta
{
struct ShopView;
}

namespace Tornik::UI
{
struct MenuContext;
class ShopBooth;
class ShopCounter;

// What the shop's pages share.
struct ShopFloor
{
    MenuContext& Context;
    Ui::Element& Sheet;
    ShopBooth& Booth;
    ShopCounter& Counter;
    const Core::Meta::ShopView& Today;
};

// What all its cards have.
namespace ShopParts
{
[[nodiscard]] std::string_view RarityClass(Core::Meta::CosmeticRarity rarity);
void AddFlag(Ui::Element& in, std::string_view text, std::string_view kind); // "own": ends the class shop__flag--
void AddPrice(Ui::Element& in, Core::Meta::ShopShelf::Price price);
// "NADİR · ŞAPKA"
[[nodiscard]] std::string Kind(Core::Meta::CosmeticRarity rarity, Core::Meta::CosmeticSlot slot);
// What a button says of a thing that the player has: "GİY", and "GİYİLİ" once it's done.
[[nodiscard]] std::string WearWord(Core::Meta::CosmeticSlot slot, bool isOn);
}
}

#include "UI/Shop/ShopParts.h"

#include <algorithm>
#include <array>

#include "Kit/Kit.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "Services/L.h"

namespace Tornik::UI::ShopParts
{
using Core::Meta::CosmeticSlot;
using Services::CosmeticCatalog;

std::string_view RarityClass(Core::Meta::CosmeticRarity rarity)
{
    constexpr std::array<std::string_view, 4> Classes = {"shop__item--common", "shop__item--rare", "shop__item--epic",
                                                         "shop__item--legendary"};
    return Classes[std::min(static_cast<std::size_t>(rarity), Classes.size() - 1)];
}

void AddFlag(Ui::Element& in, std::string_view text, std::string_view kind)
{
    Kit::Text(in, text, "shop__flag shop__flag--" + std::string(kind), true);
}

void AddPrice(Ui::Element& in, Core::Meta::ShopShelf::Price price)
{
    auto* const box = Kit::Box(in, "shop__price");
    Kit::Box(*box, price.InGems ? "wallet__gem" : "wallet__coin");
    Kit::Number(*box, L::Number(price.Amount), "shop__price-value");
}

std::string Kind(Core::Meta::CosmeticRarity rarity, CosmeticSlot slot)
{
    return L::Upper(L::T(CosmeticCatalog::RarityName(rarity))) + " · " +
           L::Upper(L::T(CosmeticCatalog::SlotName(slot)));
}

std::string WearWord(CosmeticSlot slot, bool isOn)
{
    const bool isWorn = slot <= CosmeticSlot::Back;
    return L::T(isOn ? isWorn ? "GİYİLİ" : "SEÇİLİ" : isWorn ? "GİY" : "SEÇ");
}
}

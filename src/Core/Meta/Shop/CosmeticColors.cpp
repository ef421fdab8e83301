#include "Core/Meta/Shop/CosmeticColors.h"

#include <algorithm>
#include <array>

#include "Base/Text.h"
#include "Core/Meta/Save/Lists.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Shop/Cosmetics.h"
#include "Core/Meta/Wallet/Wallet.h"

namespace Tornik::Core::Meta::CosmeticColors
{
namespace
{
// Three tints that look well on items of one colour.
struct Paints
{
    std::array<std::int32_t, PerItem> Tints;
    std::array<std::string_view, 6> Items;
};

constexpr Paints Table[] = {
    {{5, 4, 8}, {"Cap_Red", "Beanie_Red", "Scarf_Red", "Bandana_Red", "Cape_Red", "Jetpack_Red"}},
    {{2, 7, 8}, {"Cap_Sky", "Tie_Blue", "Propeller_Cap"}},
    {{1, 5, 6}, {"TopHat_Ink", "Sunglasses_Ink", "Pirate_Ink", "Goggles_Ski", "Glasses_Square"}},
    {{9, 7, 5}, {"Crown_Gold", "Monocle_Gold", "Chain_Gold"}},
    {{7, 5, 4}, {"Halo_Gold"}},
    {{5, 3, 6}, {"PartyHat_Pink", "Glasses_Star", "Bowtie_Pink", "Glasses_Heart", "Lei_Flower"}},
    {{8, 1, 4}, {"Glasses_Round"}},
    {{4, 2, 5}, {"Backpack_Lilac"}},
    {{8, 1, 9}, {"Cowboy_Brown"}},
    {{3, 5, 7}, {"Chef_White", "Wings_Angel"}},
    {{3, 8, 1}, {"Viking_Steel"}},
    {{8, 1, 6}, {"Guitar_Wood"}},
};
}

std::span<const std::int32_t> For(std::string_view item)
{
    if (!item.empty())
        for (const Paints& paints : Table)
            if (Lists::Contains(paints.Items, item))
                return paints.Tints;
    return {};
}

std::vector<std::string_view> Items()
{
    std::vector<std::string_view> items;
    for (const Paints& paints : Table)
        std::ranges::copy_if(paints.Items, std::back_inserter(items),
                             [](std::string_view item) { return !item.empty(); });
    std::ranges::sort(items);
    return items;
}

bool Offers(std::string_view item, std::int32_t tint)
{
    return Lists::Contains(For(item), tint);
}

std::int32_t PriceFor(CosmeticRarity rarity)
{
    return rarity >= CosmeticRarity::Epic ? PriceHigh : PriceLow;
}

std::string IdOf(std::string_view item, std::int32_t tint)
{
    return std::string(item) + Mark + std::to_string(tint);
}

std::optional<OwnedTint> TrySplit(std::string_view id)
{
    const auto mark = id.find(Mark);
    if (mark == 0 || mark == std::string_view::npos)
        return {};
    const std::string_view digits = id.substr(mark + 1);
    if (digits.find_first_not_of("0123456789") != std::string_view::npos)
        return {};
    const OwnedTint owned{id.substr(0, mark), Text::ParseInt(digits).value_or(0)};
    return Offers(owned.Item, owned.Tint) ? std::optional(owned) : std::nullopt;
}

bool Owns(const MetaState& state, std::string_view item, std::int32_t tint)
{
    if (tint == 0)
        return true;
    if (tint == StarterTint)
        return Paintable(item) && Cosmetics::Owns(state, StarterItem);
    return Cosmetics::Owns(state, IdOf(item, tint));
}

std::vector<std::int32_t> Palette(const MetaState& state, std::string_view item)
{
    const auto offered = For(item);
    std::vector<std::int32_t> palette(offered.begin(), offered.end());
    if (Owns(state, item, StarterTint))
        palette.push_back(StarterTint);
    return palette;
}

bool TryBuy(MetaState& state, Wallet& wallet, const CosmeticItem& item, std::int32_t tint)
{
    if (!Cosmetics::Owns(state, item.Id) || !Offers(item.Id, tint) || Owns(state, item.Id, tint) ||
        !wallet.TrySpendCoins(PriceFor(item.Rarity)))
        return false;
    Cosmetics::Grant(state, IdOf(item.Id, tint));
    return true;
}
}

/*
 * Reads the costume rows from the assets once and hands them out as two catalogs: a constant one,
 * and a copy of it that takes new prices. Every row is held twice, in full and as the short item
 * that the rules read, at the same index of both vectors, so whatever changes a price must write
 * both. Prices are written in place and no row is added after construction, so pointers from Get
 * outlive a change of prices.
 */
#include "Services/Cosmetics/CosmeticCatalog.h"

#include <algorithm>
#include <array>
#include <utility>

#include "Engine/Assets.h"
#include "Services/GameLog.h"

namespace Tornik::Services
{
using Core::Meta::CosmeticRarity;
using Core::Meta::CosmeticSlot;

namespace
{
struct CatalogFile
{
    std::vector<CosmeticDefinition> Items;

    static constexpr auto Fields() { return std::tuple{Field("Items", &CatalogFile::Items)}; }
};

CosmeticCatalog Load()
{
    CatalogFile file;
    try
    {
        FromJson(Assets::ReadText("costumes/catalog.json"), file);
    }
    catch (const Error& error)
    {
        // The error ends here: the catalog is then built from whatever rows were read by that
        // time, perhaps none.
        GameLog::Error(std::string("costumes/catalog.json: ") + error.what());
    }
    // Fields() has no Icon, so the path comes from the id alone: "crown" gives
    // "costumes/icons/crown.png".
    for (CosmeticDefinition& row : file.Items)
        row.Icon = "costumes/icons/" + row.Id + ".png";
    return CosmeticCatalog(std::move(file.Items));
}
}

CosmeticCatalog::CosmeticCatalog(std::vector<CosmeticDefinition> rows) : _rows(std::move(rows))
{
    for (const CosmeticDefinition& row : _rows)
        _rules.push_back(row.Item());
}

const CosmeticCatalog& CosmeticCatalog::OfTheGame()
{
    static const CosmeticCatalog catalog = Load();
    return catalog;
}
CosmeticCatalog& CosmeticCatalog::OfTheShop()
{
    // Copied at the first call; prices applied to it later don't reach OfTheGame.
    static CosmeticCatalog catalog = OfTheGame();
    return catalog;
}

const CosmeticDefinition* CosmeticCatalog::Get(std::string_view id) const
{
    // An empty id gives null even if a row had one. Of two rows with the same id the first wins.
    const auto row = std::ranges::find(_rows, id, &CosmeticDefinition::Id);
    return id.empty() || row == _rows.end() ? nullptr : &*row;
}

std::int32_t CosmeticCatalog::ApplyPrices(const std::map<std::string, Core::Meta::ItemPrice>& prices)
{
    std::int32_t changed = 0;
    for (std::size_t i = 0; i < _rows.size(); ++i)
    {
        CosmeticDefinition& row = _rows[i];
        const auto found = prices.find(row.Id);
        if (found == prices.end())
            continue;
        // Limits come before the comparison: coins of -5 become 0, a rarity of 7 becomes 3.
        // Applying the same prices twice therefore counts no change the second time.
        const std::int32_t coins = std::max(0, found->second.Coins);
        const std::int32_t gems = std::max(0, found->second.Gems);
        const auto rarity = static_cast<CosmeticRarity>(std::clamp(found->second.Rarity, 0, 3));
        if (row.Coins == coins && row.Gems == gems && row.Rarity == rarity)
            continue;
        row.Coins = coins;
        row.Gems = gems;
        row.Rarity = rarity;
        _rules[i] = row.Item();
        ++changed;
    }
    return changed;
}

std::string_view CosmeticCatalog::RarityName(CosmeticRarity rarity)
{
    constexpr std::array<std::string_view, 4> names = {"Sıradan", "Nadir", "Destansı", "Efsanevi"};
    // A negative value turns into a huge index here, so the one check below covers both ends.
    const auto index = static_cast<std::size_t>(rarity);
    return names[index < names.size() ? index : 0];
}
std::string_view CosmeticCatalog::SlotName(CosmeticSlot slot)
{
    constexpr std::array<std::string_view, 6> names = {"Şapka", "Gözlük", "Boyun", "Sırt", "Araç", "Uçuş"};
    const auto index = static_cast<std::size_t>(slot);
    return names[index < names.size() ? index : static_cast<std::size_t>(CosmeticSlot::Back)];
}
}

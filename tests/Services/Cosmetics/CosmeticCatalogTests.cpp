#include <algorithm>
#include <set>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Core/Meta/Save/MiniJson.h"
#include "Core/Meta/Season/SeasonPass.h"
#include "Core/Meta/Season/SeasonPremium.h"
#include "Core/Meta/Shop/CosmeticColors.h"
#include "Core/Meta/Shop/Flyers.h"
#include "Core/Meta/Shop/FounderPack.h"
#include "Core/Meta/Shop/Shop.h"
#include "Core/Meta/Shop/Vehicles.h"
#include "Core/Meta/Wallet/Vault.h"
#include "Engine/Assets.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "Services/Cosmetics/CosmeticEquip.h"
#include "Services/Cosmetics/CosmeticTints.h"

namespace Tornik::Services
{
using namespace Core::Meta;

namespace
{
const CosmeticCatalog& Shipped()
{
    return CosmeticCatalog::OfTheGame();
}

void ExpectRow(std::string_view id, bool isSold)
{
    const CosmeticDefinition* const row = Shipped().Get(id);
    ASSERT_TRUE(row) << id;
    EXPECT_EQ(Shop::ForSale(row->Item()), isSold) << id;
}

TEST(CosmeticCatalog, HoldsAllThatTheRulesName)
{
    for (const std::string_view id : CosmeticColors::Items())
        EXPECT_TRUE(Shipped().Get(id)) << id;
    for (const std::string_view id : Flyers::Ids)
    {
        ASSERT_TRUE(Shipped().Get(id)) << id;
        EXPECT_EQ(Shipped().Get(id)->Slot, CosmeticSlot::Flyer) << id;
        EXPECT_FALSE(Flyers::RewardOnly(id) && Shop::ForSale(Shipped().Get(id)->Item())) << id;
    }
    for (const CosmeticDefinition& row : Shipped().Items())
        if (row.Slot == CosmeticSlot::Flyer)
        {
            EXPECT_THAT(Flyers::Ids, testing::Contains(row.Id)) << "or its buyers would never own it";
        }
    for (const std::string_view id : Vault::CupItems)
        ExpectRow(id, false);
    for (const std::string_view id : SeasonPass::CalendarItems())
        ExpectRow(id, false);
    for (const std::string_view id : SeasonPremium::AllItems())
        ExpectRow(id, false);
    for (const std::string_view id : FounderPack::Items)
        ExpectRow(id, false);
    for (const ShopSet& set : Shop::Sets)
        for (const std::string_view id : set.Items)
            ExpectRow(id, true);
    for (const SeasonTheme& theme : SeasonPass::Themes)
        for (const PassItem& item : {theme.Mid, theme.Late, theme.Final})
        {
            ExpectRow(item.Id, true);
            EXPECT_EQ(Shipped().Get(item.Id)->Coins, item.Coins) << item.Id << " is worth what it costs";
        }
    ExpectRow(Vehicles::Default, false);
}

TEST(CosmeticCatalog, SellsByRarity)
{
    constexpr std::array coins = {1000, 3000, 12000, 35000};
    std::set<std::string> ids;
    std::map<CosmeticSlot, int> sold;
    for (const CosmeticDefinition& row : Shipped().Items())
    {
        EXPECT_TRUE(ids.insert(row.Id).second) << row.Id;
        EXPECT_FALSE(row.DisplayName.empty()) << row.Id;
        EXPECT_TRUE(Assets::Exists(row.Icon)) << row.Id << ": --autotest \"picture " << row.Id << "\" takes one";
        const auto rarity = static_cast<std::size_t>(row.Rarity);
        ASSERT_LT(rarity, coins.size()) << row.Id;
        EXPECT_TRUE(row.Coins == 0 || row.Coins == coins[rarity]) << row.Id;
        EXPECT_TRUE(row.Gems == 0 || row.Gems == Shop::GemByRarity[rarity]) << row.Id;
        sold[row.Slot] += Shop::ForSale(row.Item());
    }
    EXPECT_EQ(sold.size(), 6u);
    for (const auto& [slot, count] : sold)
        EXPECT_GE(count, 3) << CosmeticCatalog::SlotName(slot);
}

// A misspelt name would be read by nobody, and a thing would simply look wrong.
TEST(CosmeticCatalog, HoldsNoFieldThatNobodyReads)
{
    std::set<std::string> known;
    std::apply([&](const auto&... field) { (known.emplace(field.Name), ...); }, CosmeticDefinition::Fields());
    const MiniJson::Value file = MiniJson::Parse(Assets::ReadText("costumes/catalog.json"));
    ASSERT_EQ(file["Items"].Items().size(), Shipped().Items().size());
    for (const char* const list : {"Items", "NewFlyers"})
        for (const MiniJson::Value& row : file[list].Items())
            for (const MiniJson::Member& member : row.Members())
                EXPECT_TRUE(known.contains(member.Key)) << *row["Id"].AsText() << ": " << member.Key;
}

TEST(CosmeticCatalog, TakesTheBackendsPrices)
{
    CosmeticCatalog catalog({{.Id = "A", .Coins = 10}, {.Id = "B", .Coins = 20}});
    const std::map<std::string, ItemPrice> prices = {{"A", {-5, 30, 7}}, {"C", {1, 1, 1}}};
    EXPECT_EQ(catalog.ApplyPrices(prices), 1);
    EXPECT_EQ(catalog.ApplyPrices(prices), 0);
    EXPECT_EQ(catalog.Rules()[0].Coins, 0);
    EXPECT_EQ(catalog.Rules()[0].Gems, 30);
    EXPECT_EQ(catalog.Rules()[0].Rarity, CosmeticRarity::Legendary);
    EXPECT_EQ(catalog.Rules()[1].Coins, 20);
}

TEST(CosmeticEquip, DressesABotAlikeEverywhere)
{
    // Devices with older and newer versions race together: another order of draws, or of rows, would tell them apart.
    // New rows at the end are the newer version's own.
    const auto& rows = Shipped().Items();
    const auto last = std::ranges::find(rows, "Dragon", &CosmeticDefinition::Id);
    ASSERT_NE(last, rows.end());
    const CosmeticCatalog catalog({rows.begin(), last + 1});
    struct Case
    {
        std::uint32_t Seed;
        const char* Hidden;
        const char* Plain;
    };
    for (const Case& c : {Case{1, "Hat_Antlers,,,,Bed_Sleepy,StarBalloon,4", "Hat_Nest,,Chain_Gold,,JetSki,Balloons"},
                          Case{4, "Hat_Cone,,,,Board_Red,Umbrella,1", "Hat_Crab,,,,JetSki,Flamingo"},
                          Case{9, ",Glasses_Fish,Neck_Sausage,,Board_Red,Balloons,3", ",,,,Ostrich,Balloons"}})
    {
        const auto join = [](const CosmeticEquip::BySlot<std::string>& ids)
        { return ids[0] + "," + ids[1] + "," + ids[2] + "," + ids[3] + ","; };
        const CosmeticEquip::BotLook bot = CosmeticEquip::HiddenBot(catalog, c.Seed, 5);
        EXPECT_EQ(join(bot.Ids) + bot.Vehicle + "," + bot.Flyer + "," + std::to_string(static_cast<int>(bot.Cheer)),
                  c.Hidden);
        EXPECT_EQ(join(CosmeticEquip::RandomFor(catalog, c.Seed)) + CosmeticEquip::RandomVehicle(catalog, c.Seed) +
                      "," + CosmeticEquip::RandomFlyer(catalog, c.Seed),
                  c.Plain);
    }

    const CosmeticCatalog cupOnly({{.Id = "Ferry", .Slot = CosmeticSlot::Vehicle}});
    EXPECT_EQ(CosmeticEquip::RandomVehicle(cupOnly, 3), Vehicles::Default);
    EXPECT_EQ(CosmeticEquip::RandomFlyer(cupOnly, 3), Flyers::Default);
    EXPECT_EQ(CosmeticTints::Get(99), CosmeticTints::Swatch.back());
    EXPECT_EQ(CosmeticTints::Hue(-1).Dark, Color::Clear());
}
}
}

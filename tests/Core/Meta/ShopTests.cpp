#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Season/SeasonPremium.h"
#include "Core/Meta/Shop/CollectionOrder.h"
#include "Core/Meta/Shop/CrownShop.h"
#include "Core/Meta/Shop/Shop.h"
#include "Core/Meta/Shop/ShopNews.h"
#include "Core/Meta/Shop/ShopShelf.h"
#include "Core/Meta/Shop/ShopView.h"
#include "Core/Meta/Wallet/Vault.h"
#include "Core/Meta/Wallet/Wallet.h"

using namespace Tornik::Core::Meta;
using testing::ElementsAre;

namespace
{
CosmeticItem Item(std::string id, std::int32_t coins, std::int32_t gems, CosmeticRarity rarity,
                  CosmeticSlot slot = CosmeticSlot::Hat)
{
    return {std::move(id), slot, coins, gems, rarity};
}

std::vector<CosmeticItem> EpicItems(std::string_view letters)
{
    std::vector<CosmeticItem> items = {Item("Plain", 100, 0, CosmeticRarity::Common)};
    for (const char letter : letters)
        items.push_back(Item({letter}, 1000, 0, CosmeticRarity::Epic));
    return items;
}
}

TEST(Shop, SortsItemsIntoCollectionAndShowcase)
{
    struct Case
    {
        CosmeticItem Row;
        std::int32_t GemPrice;
        bool Collection;
        bool Showcase;
    };
    const Case cases[] = {
        {Item("a", 300, 0, CosmeticRarity::Common), 100, true, false},
        {Item("b", 3000, 0, CosmeticRarity::Epic), 1000, false, true},
        {Item("c", 0, 250, CosmeticRarity::Legendary), 250, true, false},
        {Item("d", 0, 0, CosmeticRarity::Rare), 0, false, false},
        {Item("Blimp", 3000, 0, CosmeticRarity::Epic, CosmeticSlot::Flyer), 0, false, false},
        {Item("Eagle", 0, 500, CosmeticRarity::Epic, CosmeticSlot::Flyer), 0, false, false},
    };
    for (const Case& c : cases)
    {
        EXPECT_EQ(Shop::GemPrice(c.Row), c.GemPrice) << c.Row.Id;
        EXPECT_EQ(Shop::InCollection(c.Row), c.Collection) << c.Row.Id;
        EXPECT_EQ(Shop::InShowcasePool(c.Row), c.Showcase) << c.Row.Id;
    }
}

TEST(Shop, EverybodySeesTheSameShowcaseButWhatTheyOwn)
{
    const auto catalog = EpicItems("ABCDEFGH");
    MetaState state;
    EXPECT_THAT(Shop::PickShowcase(20710, catalog, state), ElementsAre("D", "H", "B", "G", "E", "C"));
    EXPECT_THAT(Shop::PickShowcase(-3, catalog, state), ElementsAre("B", "G", "A", "H", "E", "C"));
    state.Owned = {"H", "E", "C"};
    EXPECT_THAT(Shop::PickShowcase(20710, catalog, state), ElementsAre("D", "B", "G", "A", "F"));
}

TEST(Shop, TheSetFollowsTheWorldOfTheWeeksCup)
{
    for (const std::int32_t week : {7, 47, -3})
        EXPECT_EQ(Shop::SetFor(week).Id, "dalga") << week;

    const std::vector<CosmeticItem> catalog = {
        Item("Rocket_Pink", 9000, 0, CosmeticRarity::Epic, CosmeticSlot::Vehicle),
        Item("Pirate_Ink", 900, 0, CosmeticRarity::Rare),
        Item("Hover_Violet", 20000, 0, CosmeticRarity::Legendary, CosmeticSlot::Vehicle),
    };
    MetaState state;
    state.Owned = {"Hover_Violet"};
    const auto price = Shop::SetPrice(Shop::SetFor(7), catalog, state);
    const std::vector<std::string> showcase = {"Rocket_Pink"};
    EXPECT_TRUE(Shop::OnSale(catalog[0], showcase, 4));
    EXPECT_TRUE(Shop::OnSale(catalog[1], showcase, 7));
    EXPECT_FALSE(Shop::OnSale(catalog[1], showcase, 4)) << "it's another week's";
    EXPECT_EQ(price.Was, 1300);
    EXPECT_EQ(price.Gems, 970);
    EXPECT_EQ(Shop::SetPrice(Shop::SetFor(4), catalog, state).Gems, 0) << "a set that the catalogue lacks";
}

TEST(Shop, TakesCoinsOrGemsOnce)
{
    MetaState state;
    Wallet wallet(1000, 1000);
    const CosmeticItem both = Item("both", 900, 0, CosmeticRarity::Rare);
    const CosmeticItem gemsOnly = Item("gems", 0, 600, CosmeticRarity::Common);
    EXPECT_TRUE(Shop::TryBuy(state, wallet, both, true));
    EXPECT_FALSE(Shop::TryBuy(state, wallet, both, false));
    EXPECT_TRUE(Shop::TryBuy(state, wallet, gemsOnly, false));
    EXPECT_FALSE(Shop::TryBuy(state, wallet, Item("dear", 0, 600, CosmeticRarity::Common), false));
    EXPECT_EQ(wallet.Coins(), 1000);
    EXPECT_EQ(wallet.Gems(), 100);
    EXPECT_TRUE(Shop::TryBuy(state, wallet, Item("coins", 300, 0, CosmeticRarity::Common), false));
    EXPECT_EQ(wallet.Coins(), 700);
    EXPECT_EQ(wallet.Gems(), 100);
    EXPECT_THAT(state.Owned, ElementsAre("both", "gems", "coins"));
}

TEST(Vault, KeepsWhatCanOnlyBeWon)
{
    for (const char* id :
         {"Crown_Ice", "Blimp", "Eagle", "Cap_Red~buz", "Medal_Tulip", "Dragon", "Hat_Laurel", "Invite_Pal"})
        EXPECT_TRUE(Vault::NeverSold(id)) << id;
    for (const char* id : {"", "Cap_Red", "Kite", "Board_Red~yol"})
        EXPECT_FALSE(Vault::NeverSold(id)) << id;
}

TEST(ShopView, ReadsTheBackendsOffer)
{
    const auto view =
        ShopView::Parse(R"({"shop": {"day": 20710, "showcase": ["a", "a", "", 3, "b", "c", "d", "e", "f", "g"],
        "set": {"id": "kor", "world": 3, "items": ["x"], "gems": -5, "was": 1300},
        "prices": {"a": [10, 20, 2, "more"], "b": [1, 2], "c": [-1, 0, 0], "d": [10000001, 0, 0], "e": [0, "1", 0], "": [1, 1, 1]}},
        "state": {"coins": 7}})");
    ASSERT_TRUE(view);
    EXPECT_THAT(view->Showcase, ElementsAre("a", "b", "c", "d", "e", "f"));
    EXPECT_EQ(view->SetGems, 0);
    EXPECT_EQ(view->SetWas, 1300);
    EXPECT_THAT(view->Prices, ElementsAre(testing::Pair("a", ItemPrice{10, 20, 2})));
    EXPECT_EQ(view->State->Coins, 7);

    EXPECT_EQ(ShopView::Parse(R"({"day": 3, "showcase": 1})")->Day, 3) << "without the wrapper";
    for (const char* text : {"", "[]", R"({"set": {}, "prices": {}})", R"({"shop": [], "showcase": []})"})
        EXPECT_FALSE(ShopView::Parse(text)) << text;

    std::string many = R"({"showcase": [], "prices": {)";
    for (std::int32_t i = 0; i < 600; ++i)
        many += (i > 0 ? ",\"" : "\"") + std::to_string(i) + "\":[1,1,1]";
    EXPECT_EQ(ShopView::Parse(many + "}}")->Prices.size(), 512u);
}

TEST(ShopView, TheBackendsShowcaseLastsForItsDay)
{
    const auto catalog = EpicItems("ABCDEFGH");
    MetaState state;
    ShopView server;
    server.Day = 20710;
    server.Showcase = {"F"};
    ShopView::Mirror(state, server);
    EXPECT_EQ(state.ShopDay, -1) << "not from the backend";
    server.FromServer = true;
    ShopView::Mirror(state, server);
    EXPECT_THAT(ShopView::Local(state, 20710, 2959, catalog).Showcase, ElementsAre("F"));
    const ShopView next = ShopView::Local(state, 20711, 2959, catalog);
    EXPECT_THAT(next.Showcase, testing::SizeIs(6));
    EXPECT_EQ(next.SetId, Shop::SetFor(2959).Id);

    state.ShopSeenDay = 20710;
    EXPECT_FALSE(ShopNews::Badge(state, 20710, next, catalog));
    EXPECT_TRUE(ShopNews::Badge(state, 20711, next, catalog));
    state.Owned = {"A", "B", "C", "D", "E", "F", "G", "H"};
    EXPECT_FALSE(ShopNews::Badge(state, 20711, next, catalog));
    EXPECT_TRUE(ShopNews::SetFresh(-1, 20710));
    EXPECT_FALSE(ShopNews::SetFresh(20710, 20716));
    EXPECT_TRUE(ShopNews::SetFresh(20710, 20717));
}

// What a button says about a thing depends on it.
TEST(ShopShelf, KnowsHowEachThingIsToBeHad)
{
    using Group = CollectionOrder::Group;
    MetaState state;
    Cosmetics::Grant(state, "Owned");
    ShopView today;
    today.Showcase = {"Picked"};
    today.SetItems = {"Part"};
    using enum CosmeticRarity;
    for (const auto& [thing, group, price] :
         {std::tuple{Item("Owned", 1000, 0, Common), Group::Owned, ShopShelf::Price{false, 1000}},
          {Item("Plain", 1000, 0, Common), Group::Coin, {false, 1000}},
          {Item("Both", 1000, 80, Common), Group::Coin, {false, 1000}},
          {Item("Gems", 0, 80, Legendary), Group::Gem, {true, 80}},
          {Item("Rare", 3000, 0, Rare), Group::Later, {false, 3000}},
          {Item("Picked", 3000, 0, Rare), Group::Coin, {false, 3000}},
          {Item("Part", 3000, 0, Rare), Group::Coin, {false, 3000}},
          {Item("Prize", 0, 0, Rare), Group::Earned, {}}})
    {
        EXPECT_EQ(ShopShelf::GroupOf(state, thing, 0, today), group) << thing.Id;
        EXPECT_EQ(ShopShelf::PriceOf(thing), price) << thing.Id;
    }
}

TEST(ShopShelf, HidesWhatNobodyCanGetAnyMore)
{
    MetaState state;
    state.SeasonIndex = 1;
    const auto isListed = [&state](std::string_view id)
    { return ShopShelf::IsListed(state, {.Id = std::string(id)}, "Medal_Shell"); };
    const std::string_view now = SeasonPremium::ItemsFor(1).front(), later = SeasonPremium::ItemsFor(2).front();
    EXPECT_TRUE(isListed("Cap_Red") && isListed("Medal_Shell") && isListed(now) && isListed("Crown_Ice"));
    EXPECT_FALSE(isListed("Medal_Snow") || isListed(later) || isListed("Hat_Laurel"));
    for (const std::string_view id : {std::string_view("Medal_Snow"), later, std::string_view("Hat_Laurel")})
        Cosmetics::Grant(state, id);
    EXPECT_TRUE(isListed("Medal_Snow") && isListed(later) && isListed("Hat_Laurel"));
}

TEST(CollectionOrder, ListsTheOwnThingsFirst)
{
    using namespace CollectionOrder;
    const Entry entries[] = {{Group::Coin, 900}, {Group::Owned, 5},  {Group::Coin, 300}, {Group::Owned, 1},
                             {Group::Worn, 9},   {Group::Earned, 0}, {Group::Coin, 300}};
    EXPECT_THAT(Sort(entries), ElementsAre(4, 1, 3, 2, 6, 0, 5));
    EXPECT_EQ(SectionOf(Of({.CostsGems = true})), Section::Gem);
    EXPECT_EQ(SectionOf(Of({.IsOwned = true, .IsForSale = false, .IsOnSaleToday = false})), Section::Mine);
    EXPECT_EQ(SectionOf(Of({.IsOnSaleToday = false, .CostsGems = true})), Section::Later);
    EXPECT_EQ(SectionOf(Of({.IsForSale = false, .CostsGems = true})), Section::Earn);
}

TEST(CrownShop, OrdersWhatTheCrownsBuy)
{
    const auto view = CrownShop::Parse(R"({"week": 9, "featured": "gone", "items": [
        {"id": "first", "price": 5, "week": 9}, {"id": "old", "price": 1, "week": 2}, {"id": "first", "price": 1}, {"id": "free", "price": 0},
        {"id": "dear", "price": 90, "week": 9, "kind": "cup"}, {"id": "b", "price": 30, "week": 9, "kind": "CUP"}, {"id": "a", "price": 30, "week": 9}]})");
    ASSERT_TRUE(view);
    EXPECT_EQ(view->Featured, "first");
    std::vector<std::string> order;
    for (const CrownShopItem& item : CrownShop::Ordered(*view))
        order.push_back(item.Id);
    EXPECT_THAT(order, ElementsAre("dear", "a", "b", "old"));
    EXPECT_TRUE(CrownShop::IsNew(*view, *view->Find("a")));
    EXPECT_FALSE(CrownShop::IsNew(*view, *view->Find("old")));
    EXPECT_EQ(CrownShop::Parse(R"({"items": []})")->Featured, "");
    EXPECT_FALSE(CrownShop::Parse(R"({"week": 9})"));
}

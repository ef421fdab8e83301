#include "Core/Meta/Shop/Looks.h"
#include "Core/Meta/Shop/Shop.h"
#include "Core/Meta/Wallet/AdConsent.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Ui/Image.h"
#include "FakeAds.h"
#include "Runner/Menu/MenuMascot.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "Services/L.h"
#include "Services/PlayerSettings.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/ServiceLocator.h"
#include "SheetFixture.h"
#include "SlowWallet.h"
#include "UI/Menu/FigureTurn.h"
#include "UI/Shop/CrownShopSheet.h"
#include "UI/Shop/ItemPictures.h"
#include "UI/Shop/ShopSheet.h"

namespace Tornik::UI
{
namespace
{
using Core::Element;
using Core::Meta::CosmeticSlot;
using Services::SaveService;
using Result = Services::Backend::BuyResult;
namespace Looks = Core::Meta::Looks;

class ShopTest : public SheetTest
{
protected:
    ShopTest()
    {
        L::Override(L::Language::Turkish);
        SaveService::WipeLocal();
        // What is in the showcase, and for coins or gems, is another thing each day.
        Dates::SetClockOff(Dates::FromUtc(2026, 12, 16, 12) - Dates::NowMs());
        SaveService::State().Coins = 20'000;
        SaveService::State().Gems = 5000;
        Services::ServiceLocator::Clear();
        Services::ServiceLocator::Register<Services::Backend::IWalletService>(_wallet);
        Open().Mascot = &Runner::MenuMascot::Place(Scenes::Current().Add("Stage"));
        Shop.emplace(Context);
    }
    ~ShopTest() override
    {
        Shop.reset();
        Dates::SetClockOff(0);
        Services::ServiceLocator::Clear();
        L::Override(L::Language::Auto);
    }

    [[nodiscard]] std::string TextOf(std::string_view name) const
    {
        return Context.Root->Find<Ui::TextElement>(name)->Text();
    }
    [[nodiscard]] static std::string Hat(Element who)
    {
        return Looks::Chosen(SaveService::State(), static_cast<std::int32_t>(who), CosmeticSlot::Hat);
    }

private:
    std::shared_ptr<Tests::SlowWallet> _wallet = std::make_shared<Tests::SlowWallet>();

protected:
    Tests::SlowWallet& Wallet = *_wallet;
    std::optional<ShopSheet> Shop;
};
}

TEST_F(ShopTest, WhatIsBoughtGoesToWhoWasLookedAtHoweverLateAndOftenTheAnswerComes)
{
    Shop->OpenItem("Cap_Red", Element::Fire);
    Seconds(0.5);
    Press("shop-buy");
    Press("shop-buy"); // nobody waits with one press
    ASSERT_EQ(Wallet.Orders.size(), 1u);
    Press("shop-next");
    Press("shop-next");
    Wallet.Answer(0);
    EXPECT_EQ(Hat(Element::Fire), "Cap_Red");
    EXPECT_EQ(Hat(Element::Lightning), "");
    EXPECT_EQ(SaveService::State().Coins, 19'000);

    // The same answer again must not end the next purchase.
    Shop->OpenItem("Cap_Sky", Element::Water);
    Seconds(0.5);
    Press("shop-buy");
    Wallet.Answer(0);
    EXPECT_EQ(TextOf("shop-buy"), "…");
    EXPECT_EQ(Hat(Element::Water), "");
    Wallet.Answer(1);
    EXPECT_EQ(Hat(Element::Water), "Cap_Sky");
    EXPECT_EQ(Wallet.Orders.size(), 2u);
}

TEST_F(ShopTest, GoesOnWhenNoAnswerComes)
{
    Shop->OpenItem("Cap_Red", Element::Water);
    Seconds(0.5);
    Press("shop-buy");
    Seconds(10);
    EXPECT_EQ(TextOf("shop-buy"), "…");
    Seconds(11);
    EXPECT_EQ(TextOf("shop-buy"), "1.000 · SATIN AL");
    Wallet.Answer(0); // it was bought all the same, so it isn't sold again
    EXPECT_EQ(TextOf("shop-buy"), "GİY");
    Press("shop-buy");
    EXPECT_EQ(Hat(Element::Water), "Cap_Red");
    EXPECT_EQ(Wallet.Orders.size(), 1u);

    Shop->OpenItem("Cap_Sky", Element::Water);
    Seconds(0.5);
    Press("shop-buy");
    Shop.reset(); // with the whole menu
    Wallet.Answer(1);
}

TEST_F(ShopTest, GivesNothingForAPurchaseThatFailed)
{
    Shop->OpenItem("Cap_Red", Element::Water);
    Seconds(0.5);
    for (const Result result : {Result::Funds, Result::Offline, Result::Refused, Result::Stale})
    {
        Press("shop-buy");
        Wallet.Answer(Wallet.Orders.size() - 1, result);
        EXPECT_EQ(TextOf("shop-buy"), "1.000 · SATIN AL");
        EXPECT_EQ(Hat(Element::Water), "");
    }
    EXPECT_EQ(SaveService::State().Coins, 20'000);
    SaveService::State().Coins = 999;
    Wallet.Changed()();
    EXPECT_TRUE(Context.Root->Find("shop-buy")->IsEnabled()) << "it tells what is missing";
    Press("shop-buy");
    EXPECT_EQ(Wallet.Orders.size(), 4u);
}

TEST_F(ShopTest, SpendsGemsWithTheSecondPressOnly)
{
    Shop->OpenItem("TopHat_Ink", Element::Water);
    Seconds(0.5);
    Press("shop-buy");
    EXPECT_EQ(TextOf("shop-buy"), "ONAYLA · 1.000");
    Seconds(3.2);
    EXPECT_EQ(TextOf("shop-buy"), "1.000 · SATIN AL");
    Press("shop-buy");
    Press("shop-buy");
    EXPECT_TRUE(Wallet.Orders.empty()) << "nobody has read the question yet";
    Seconds(0.4);
    Press("shop-buy");
    ASSERT_EQ(Wallet.Orders.size(), 1u);
    EXPECT_TRUE(Wallet.Orders[0].InGems);
    Wallet.Answer(0);

    Wallet.Today.emplace();
    Wallet.Today->SetId = "bogaz";
    Wallet.Today->SetItems = {"Stork", "Chain_Gold"};
    Wallet.Today->SetGems = 2900;
    Wallet.Today->SetWas = 3900;
    Shop->Open();
    Seconds(0.6);
    Press("vitrin-set-buy");
    Seconds(0.4);
    EXPECT_EQ(Wallet.Orders.size(), 1u) << "thousands of gems by a single press";
    Press("vitrin-set-buy");
    EXPECT_EQ(Wallet.Orders.size(), 2u);
}

// The backend may name both prices; a thing without any must be earned.
TEST_F(ShopTest, CardAndButtonShowTheSamePrice)
{
    Wallet.Today.emplace();
    Wallet.Today->Showcase = {"Cap_Red", "Crown_Ice"};
    Wallet.Today->Prices = {{"Cap_Red", {1200, 90, 0}}, {"Crown_Ice", {0, 0, 3}}};
    for (const auto& [id, card, button] : {std::tuple{"Cap_Red", "1.200", "1.200 · SATIN AL"},
                                           {"TopHat_Ink", "1.000", "1.000 · SATIN AL"},
                                           {"Crown_Ice", "KUPA ÖDÜLÜ", "HAFTALIK KUPA'DA İLK 3"}})
    {
        Shop->OpenItem(id, Element::Water);
        Seconds(0.3);
        const auto* const shown = Context.Root->Find("shop-item-" + std::string(id));
        ASSERT_TRUE(shown) << id;
        const auto* const price = shown->FindClass<Ui::Label>("shop__price-value");
        EXPECT_EQ((price ? price : shown->FindClass<Ui::Label>("shop__flag--earn"))->Text(), card);
        EXPECT_EQ(TextOf("shop-buy"), button);
    }
    Press("shop-buy");
    Shop->Open();
    Seconds(0.5);
    Press("vitrin-item-Crown_Ice");
    EXPECT_EQ(TextOf("vitrin-buy-text"), "HAFTALIK KUPA'DA İLK 3");
    Press("vitrin-buy");
    Press("vitrin-buy");
    EXPECT_TRUE(Wallet.Orders.empty());
    Services::CosmeticCatalog::OfTheShop().ApplyPrices({{"Cap_Red", {1000, 0, 0}}});
}

TEST_F(ShopTest, AColourIsTriedBeforeItIsPaid)
{
    auto& state = SaveService::State();
    Core::Meta::Cosmetics::Grant(state, "Cap_Red");
    Looks::Choose(state, 0, CosmeticSlot::Hat, "Cap_Red", Services::CosmeticCatalog::OfTheShop().Rules());
    Shop->OpenItem("Cap_Red", Element::Water, true);
    Seconds(0.5);
    const std::int32_t tint = Core::Meta::CosmeticColors::For("Cap_Red").front();
    Press("shop-tint-" + std::to_string(tint));
    EXPECT_EQ(TextOf("shop-buy"), "500 · RENGİ AL");
    EXPECT_EQ(Core::Meta::Cosmetics::Tint(state, 0, CosmeticSlot::Hat), 0);
    Press("shop-buy");
    Press("shop-tint-0"); // back to its own one, before the answer
    Wallet.Answer(0);
    EXPECT_EQ(Core::Meta::Cosmetics::Tint(state, 0, CosmeticSlot::Hat), tint);
}

TEST_F(ShopTest, ThingsKeepTheirPlacesWhileThePlayerChooses)
{
    Shop->OpenSlot(CosmeticSlot::Hat, Element::Water);
    Seconds(0.3);
    const auto placeOf = [this](const char* id)
    {
        const auto* const wall = Context.Root->Find("shop-grid");
        return wall->IndexOf(wall->Find(std::string("shop-item-") + id));
    };
    const int before = placeOf("Cap_Sky");
    Press("shop-item-Cap_Sky");
    Press("shop-buy");
    Wallet.Answer(0);
    Frames(2);
    EXPECT_EQ(placeOf("Cap_Sky"), before);
    EXPECT_EQ(Context.Root->Find("shop-item-Cap_Sky")->FindClass<Ui::Label>("shop__flag--on")->Text(), "GİYİLİ");
    Shop->OpenSlot(CosmeticSlot::Hat, Element::Water);
    EXPECT_EQ(placeOf("Cap_Sky"), 1) << "behind the heading";
}

TEST_F(ShopTest, GoesBackToWhatWasLeftInTheCollection)
{
    Shop->Open();
    Seconds(0.6);
    Press("shop-page-2");
    Press("shop-tab-vehicle");
    const std::string first = Context.Root->FindClass("shop__item")->Name();
    Press(first);
    Press("shop-page-1");
    Press("shop-page-2");
    EXPECT_TRUE(Context.Root->Find("shop-tab-vehicle")->HasClass("shop__tab--on"));
    EXPECT_TRUE(Context.Root->Find(first)->HasClass("shop__item--sel")) << first;
    EXPECT_NE(Context.Mascot->LookKey().find(first.substr(first.rfind('-') + 1)), std::string::npos) << first;
    Shop->Open();
    Press("shop-page-2");
    EXPECT_TRUE(Context.Root->Find("shop-tab-hat")->HasClass("shop__tab--on"));
}

TEST_F(ShopTest, DressesTheCharacterWithTheTap)
{
    Shop->OpenSlot(CosmeticSlot::Hat, Element::Water);
    Seconds(0.5);
    const auto* const card = Context.Root->Find("shop-item-Cap_Sky");
    Tap(card->WorldRect().Center());
    EXPECT_NE(Context.Mascot->LookKey().find("Cap_Sky"), std::string::npos);
    EXPECT_EQ(Hat(Element::Water), "");
}

TEST_F(ShopTest, TheCharacterRidesWhereVehiclesAreSold)
{
    const auto rides = [this] { return Context.Mascot->LookKey().find("Board_Red") != std::string::npos; };
    Shop->OpenSlot(CosmeticSlot::Vehicle, Element::Water);
    EXPECT_TRUE(rides());
    Seconds(0.5);
    Press("shop-tab-hat");
    EXPECT_FALSE(rides());
}

TEST_F(ShopTest, AWeeksSetIsTriedOnWithItsVehicleAndThenItsFlyer)
{
    Wallet.Today.emplace();
    Wallet.Today->SetId = "bogaz";
    Wallet.Today->SetItems = {"Stork", "Moto_Orange", "Chain_Gold"};
    Wallet.Today->SetGems = 2900;
    Wallet.Today->SetWas = 3900;
    Shop->Open();
    Seconds(0.6);
    Press("vitrin-set-try");
    const auto wears = [this](const char* id) { return Context.Mascot->LookKey().find(id) != std::string::npos; };
    EXPECT_TRUE(wears("Chain_Gold") && wears("Moto_Orange"));
    EXPECT_EQ(TextOf("shop-ribbon"), "BOĞAZ SETİ");
    Seconds(3.4);
    EXPECT_TRUE(wears("Stork") && !wears("Moto_Orange"));
    Press("shop-tab-hat");
    Seconds(4);
    EXPECT_FALSE(wears("Stork") || wears("Moto_Orange"));
    EXPECT_TRUE(Context.Root->Find("shop-ribbon")->HasClass("hidden"));

    Press("shop-page-1");
    Press("vitrin-set-try"); // while its vehicle shows
    Press("shop-next");
    EXPECT_TRUE(wears("Stork") && !wears("Board_Red")) << "whoever comes next shows what the tab is about";
}

// Cards stay under the finger, and the focus on its card.
TEST_F(ShopTest, CharactersKeepTheirPlacesWhileOneOfThemIsChosen)
{
    Shop->OpenCharacters(Element::Water);
    Seconds(0.5);
    const Ref<Ui::Element> card(Context.Root->Find("shop-item-2"));
    const int before = card->Parent()->IndexOf(card.Get());
    Press("shop-item-2");
    Press("shop-buy");
    EXPECT_EQ(Services::PlayerProgress::SelectedElement(), Element::Poison);
    Press("shop-item-1");
    ASSERT_TRUE(card);
    EXPECT_EQ(card->Parent()->IndexOf(card.Get()), before);
    EXPECT_EQ(TextOf("shop-who-name"), "Kıvıl");
}

TEST_F(ShopTest, AnOfferThatComesLateNeitherRaisesAnAgreedPriceNorMovesTheCards)
{
    Wallet.IsTodaySlow = true;
    Shop->OpenItem("TopHat_Ink", Element::Water);
    Seconds(0.5);
    const Ref<Ui::Element> card(Context.Root->Find("shop-item-TopHat_Ink"));
    auto offer =
        Core::Meta::ShopView::Local(SaveService::State(), Services::MetaProgress::Today(),
                                    Services::MetaProgress::Week(), Services::CosmeticCatalog::OfTheShop().Rules());
    offer.FromServer = true;
    Wallet.AskedForToday(offer);
    EXPECT_TRUE(card) << "nothing is new on this wall";
    Press("shop-buy");
    offer.Prices = {{"TopHat_Ink", {0, 3000, 2}}};
    Wallet.AskedForToday(offer);
    Seconds(0.4); // long enough to have read the question
    Press("shop-buy");
    EXPECT_TRUE(Wallet.Orders.empty()) << "the player has agreed to another price";
    EXPECT_EQ(TextOf("shop-buy"), "ONAYLA · 3.000");
    Services::CosmeticCatalog::OfTheShop().ApplyPrices({{"TopHat_Ink", {0, 1000, 2}}});
}

TEST_F(ShopTest, ANightThatPassesBringsWhatTheShopPromised)
{
    const auto setTime = [](std::int64_t ms)
    {
        Dates::SetClockOff(0);
        Dates::SetClockOff(ms - Dates::NowMs());
    };
    const std::int32_t tomorrow = Services::MetaProgress::Today() + 1;
    setTime(tomorrow * Dates::DayMs - 90'000);
    Shop->Open();
    EXPECT_EQ(TextOf("vitrin-next"), "1 dk sonra 6 yeni eşya");
    setTime(tomorrow * Dates::DayMs + 1000);
    Seconds(1.5);
    EXPECT_EQ(TextOf("vitrin-next"), "23 sa sonra 6 yeni eşya");
    const auto expected =
        Core::Meta::Shop::PickShowcase(tomorrow, Services::CosmeticCatalog::OfTheShop().Rules(), SaveService::State());
    EXPECT_EQ(expected.size(), 6u);
    for (const std::string& id : expected)
        EXPECT_TRUE(Context.Root->Find("vitrin-item-" + id)) << id;
}

TEST_F(ShopTest, PromisesNothingNewToWhoOwnsEverything)
{
    Services::ServiceLocator::Register<Services::IAdsService>(std::make_shared<FakeAds>());
    SaveService::State().AdConsentAnswer = Core::Meta::AdConsent::Yes;
    for (const auto& item : Services::CosmeticCatalog::OfTheShop().Items())
        SaveService::State().Owned.push_back(item.Id);
    Shop->Open();
    Seconds(0.5);
    EXPECT_EQ(TextOf("vitrin-next"), "Vitrinin hepsi sende!");
    EXPECT_FALSE(Context.Root->Find("vitrin-refresh")->IsShown());
}

TEST_F(ShopTest, GoesOnShowingAThingWhileAnAdvertisementsRewardIsOnItsWay)
{
    const auto ads = std::make_shared<FakeAds>();
    ads->Outcome = Services::AdOutcome::Pending;
    Services::ServiceLocator::Register<Services::IAdsService>(ads);
    SaveService::State().AdConsentAnswer = Core::Meta::AdConsent::Yes;
    Shop->Open();
    Seconds(0.5);
    Press("vitrin-refresh");
    Frames(2);
    EXPECT_TRUE(Context.Root->Find("vitrin-detail")->IsShown());

    // Of the new six the first that the player lacks is in the light, also when the one from before is among them.
    const std::string before = TextOf("vitrin-detail-name");
    const auto six =
        Core::Meta::ShopView::Local(SaveService::State(), Services::MetaProgress::Today(),
                                    Services::MetaProgress::Week(), Services::CosmeticCatalog::OfTheShop().Rules())
            .Showcase;
    Wallet.Today.emplace();
    Wallet.Today->Showcase = {six[5], six[4], six[3], six[2], six[1], six[0]};
    Press("vitrin-refresh");
    Frames(2);
    EXPECT_NE(TextOf("vitrin-detail-name"), before);
}

TEST_F(ShopTest, ASetCostsLessOnceOneOfItsThingsIsThePlayers)
{
    Shop->Open();
    Seconds(0.5);
    const std::string before = TextOf("vitrin-set-buy-text");
    const auto& set = Core::Meta::Shop::SetFor(Services::MetaProgress::Week());
    Press("vitrin-item-" + std::string(set.Items[0]));
    Press("vitrin-try");
    Press("shop-buy");
    Seconds(0.4);
    Press("shop-buy");
    Wallet.Answer(0);
    Press("shop-page-1");
    EXPECT_NE(TextOf("vitrin-set-buy-text"), before);
    for (const auto item : set.Items)
        Core::Meta::Cosmetics::Grant(SaveService::State(), item);
    Wallet.Changed()();
    EXPECT_EQ(TextOf("vitrin-set-buy-text"), "SET SENDE");
}

TEST_F(ShopTest, PicturesThatAreSeenComeFirst)
{
    auto* const scroll = Root->Add<Ui::ScrollView>();
    scroll->SetStyle("position: absolute; left: 0; top: 0; width: 300px; height: 300px");
    ItemPictures pictures(Context, Root);
    std::vector<Ui::Element*> boxes;
    for (const auto& item : Services::CosmeticCatalog::OfTheShop().Items())
        if (const auto file = Ui::Image::Find(item.Icon); file && !file->IsRead()) // by another test
        {
            auto* const box = boxes.emplace_back(scroll->Add<Ui::Element>());
            box->SetStyle("height: 100px; flex-shrink: 0");
            box->SetName(item.Id);
        }
    ASSERT_GT(boxes.size(), 20u);
    scroll->SetOffset({0, 100'000});
    Frames(3);
    for (auto* const box : boxes)
        pictures.Show(*box, std::string(box->Name()));
    const auto hasPicture = [](const Ui::Element* box) { return box->Resolved().BackgroundImage != nullptr; };
    for (int i = 0; i < 600 && std::ranges::none_of(boxes, hasPicture); ++i)
        Frames(1);
    const auto first = std::ranges::find_if(boxes, hasPicture);
    ASSERT_NE(first, boxes.end());
    EXPECT_LE(boxes.end() - first, 4) << "three of them can be seen";
}

TEST_F(ShopTest, AWallKeepsItsPicturesWhenTheDeviceIsLost)
{
    ItemPictures pictures(Context, Root);
    auto* const box = Root->Add<Ui::Element>();
    pictures.Show(*box, "Cap_Red~kor");
    Frames(3);
    const auto shown = box->Resolved().BackgroundImage;
    ASSERT_TRUE(shown && shown->Camera);
    const Picture before = shown->Camera->Read();
    Application::Current().Window().Recover();
    Application::Current().DeviceRenewed();
    EXPECT_EQ(shown->Camera->Read().Pixels, before.Pixels);
}

TEST_F(ShopTest, CrownsBuyOnceAndOnlyWhatTheyCover)
{
    auto& state = SaveService::State();
    state.Crowns = 130;
    Wallet.Shelf.emplace();
    Wallet.Shelf->Week = 5;
    Wallet.Shelf->Featured = "Cap_Red~kor";
    Wallet.Shelf->Items = {{"Cap_Red~kor", "color", 120, 5}, {"Crown_Ice", "cup", 400, 2}};
    CrownShopSheet crowns(Context);
    crowns.Open();
    Seconds(0.5);
    EXPECT_EQ(TextOf("crown-feature-name"), "Kor Kep");
    Press("crown-buy");
    Press("crown-buy");
    ASSERT_EQ(Wallet.Orders.size(), 1u);
    Press("crown-item-Crown_Ice");
    Wallet.Answer(0);
    EXPECT_EQ(Hat(Element::Water), "Cap_Red~kor");
    EXPECT_EQ(TextOf("crown-feature-need"), "Sende 130 Taç · 270 eksik");
    Press("crown-buy");
    EXPECT_EQ(Wallet.Orders.size(), 1u);
    state.Crowns = 400;
    Press("crown-buy");
    Wallet.Shelf->Items.pop_back();
    Wallet.Answer(1, Result::Stale);
    EXPECT_FALSE(Context.Root->Find("crown-item-Crown_Ice")) << "the shelf is another one by now";

    Wallet.Shelf.reset();
    crowns.Open();
    EXPECT_TRUE(Context.Root->Find("crown-grid")->FindClass("crown__retry"));
}

TEST_F(ShopTest, TheMirrorShowsWhatWasPutOnInTheCrownShop)
{
    Wallet.Shelf.emplace();
    Wallet.Shelf->Items = {{"Cap_Red~kor", "color", 120, 5}};
    Core::Meta::Cosmetics::Grant(SaveService::State(), "Cap_Red~kor");
    CrownShopSheet crowns(Context);
    Shop->OpenItem("Cap_Sky", Element::Water);
    Seconds(0.5);
    crowns.Open();
    Press("crown-buy");
    crowns.Hide();
    EXPECT_NE(Context.Mascot->LookKey().find("Cap_Red~kor"), std::string::npos);

    // An answer that comes late shows, too, but takes nothing off that is tried on.
    SaveService::State().Crowns = 500;
    Wallet.Shelf->Items = {{"Cap_Sky~kor", "color", 100, 5}, {"Crown_Ice", "cup", 400, 2}};
    for (const std::string id : {"Cap_Sky~kor", "Crown_Ice"})
    {
        crowns.Open();
        Press("crown-item-" + id);
        Press("crown-buy");
        crowns.Hide();
        Seconds(0.5);
        if (id == "Crown_Ice")
            Press("shop-item-Cap_Sky");
        Wallet.Answer(Wallet.Orders.size() - 1);
        EXPECT_EQ(Hat(Element::Water), id);
        const bool isSeen = Context.Mascot->LookKey().find(id) != std::string::npos;
        EXPECT_EQ(isSeen, id != "Crown_Ice") << Context.Mascot->LookKey();
    }
}

// Who is leafed to in the collection stands behind the showcase unseen.
TEST_F(ShopTest, WhatTheShowcaseSellsIsForTheOwnRacer)
{
    Shop->Open();
    Seconds(0.5);
    Press("shop-page-2");
    Press("shop-next");
    Press("shop-page-1");
    Press("vitrin-buy");
    ASSERT_EQ(Wallet.Orders.size(), 1u);
    const std::string id = Wallet.Orders.front().Thing;
    const auto slot = Services::CosmeticCatalog::OfTheShop().Get(id)->Slot;
    Wallet.Answer(0);
    EXPECT_EQ(Looks::Chosen(SaveService::State(), 0, slot), id);
}

TEST_F(ShopTest, AsksAgainWhenTheConnectionIsBack)
{
    CrownShopSheet crowns(Context);
    Shop->Open();
    crowns.Open();
    Seconds(0.5);
    EXPECT_TRUE(Context.Root->Find("crown-grid")->FindClass("crown__retry"));
    Wallet.Today.emplace(Core::Meta::ShopView::Local(SaveService::State(), Services::MetaProgress::Today(),
                                                     Services::MetaProgress::Week(),
                                                     Services::CosmeticCatalog::OfTheShop().Rules()));
    Wallet.Today->FromServer = true;
    Wallet.Shelf.emplace();
    Wallet.Shelf->Items = {{"Crown_Ice", "cup", 400, 2}};
    Wallet.Changed()();
    EXPECT_TRUE(Context.Root->Find("crown-item-Crown_Ice"));
    crowns.Hide();
    EXPECT_EQ(TextOf("vitrin-buy-gems-label"), "Gemle hemen");
    Frames(2);
    EXPECT_TRUE(Context.Root->Find("vitrin-buy-gems")->IsShown());
}

TEST_F(ShopTest, AFingerThatIsLostNoLongerHoldsTheCharacter)
{
    auto* const area = Root->Add<Ui::Element>();
    area->SetStyle("position: absolute; left: 0; top: 0; width: 900px; height: 900px");
    FigureTurn turn(Context, area);
    turn.Begin();
    Frames(3);
    const auto drag = [this]
    {
        Panel.PointerDown(1, {100, 600});
        Panel.PointerMove(1, {600, 600});
        EXPECT_NEAR(Context.Mascot->TurnOffset, 300, 60);
    };
    drag();
    Panel.PointerUp(1, {600, 600});
    Seconds(3);
    EXPECT_NEAR(Context.Mascot->TurnOffset, 360, 1) << "by the shorter way";
    Context.Mascot->TurnOffset = 0;
    drag();
    Panel.Capture(1, Root);
    Seconds(3);
    EXPECT_NEAR(Context.Mascot->TurnOffset, 360, 1);
    Panel.PointerUp(1, {600, 600});
    Context.Mascot->TurnOffset = 0;
    drag();
    turn.End(); // the sheet closes
    turn.Begin();
    Seconds(3);
    EXPECT_NEAR(Context.Mascot->TurnOffset, 360, 1);
}
}

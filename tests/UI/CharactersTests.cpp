#include <cmath>

#include "Base/Files.h"
#include "Core/Items/ItemPool.h"
#include "Core/Meta/Shop/CharacterUnlocks.h"
#include "Core/Meta/Shop/Looks.h"
#include "Core/Meta/Shop/Vehicles.h"
#include "Core/Meta/Story/ItemAlbum.h"
#include "Engine/Render/Light.h"
#include "Engine/Scene/Scene.h"
#include "Runner/Menu/CharacterRoomSet.h"
#include "Runner/Menu/MenuMascot.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "Services/L.h"
#include "Services/ServiceLocator.h"
#include "SheetFixture.h"
#include "SlowWallet.h"
#include "Trials/Tours/RoomTour.h"
#include "UI/Album/AlbumSheet.h"
#include "UI/Characters/CharactersSheet.h"
#include "UI/Characters/RoomText.h"
#include "UI/Home/HomeSetMovers.h"
#include "UI/Home/HomeSets.h"
#include "UI/Menu/MenuStage.h"
#include "UI/Shop/ShopSheet.h"

namespace Tornik::UI
{
namespace
{
using Core::Element;
using Core::Meta::CosmeticSlot;
using Services::SaveService;
namespace Cosmetics = Core::Meta::Cosmetics;
namespace Looks = Core::Meta::Looks;

class CharactersTest : public SheetTest
{
protected:
    CharactersTest()
    {
        L::Override(L::Language::Turkish);
        SaveService::WipeLocal();
        SaveService::State().Coins = 8000;
        for (const char* const id : {"Cap_Red", "Cap_Sky", "Glasses_Star"})
            Cosmetics::Grant(SaveService::State(), id);
        Services::ServiceLocator::Clear();
        Services::ServiceLocator::Register<Services::Backend::IWalletService>(_wallet);
        DefineHomeSetMovers();
        auto& sets = Scenes::Current().Add("Sets").Add<HomeSets>(Ref<Light>());
        sets.Show(0);
        Open().Mascot = &Runner::MenuMascot::Place(Scenes::Current().Add("Stage"));
        Context.Sets = &sets;
        Context.Stage = &_stage;
        Context.Nav.Presenter = &_stage;
        Room = &Context.Nav.Add<CharactersSheet>(Context);
        Shop = &Context.Nav.Add<ShopSheet>(Context);
    }
    ~CharactersTest() override
    {
        Services::ServiceLocator::Clear();
        L::Override(L::Language::Auto);
    }

    void Enter(Element who)
    {
        Room->Open(who);
        Seconds(0.6);
    }
    [[nodiscard]] bool IsHidden(std::string_view name)
    {
        Frames(2);
        return !Context.Root->Find(name)->IsShown();
    }
    [[nodiscard]] std::string TextOf(std::string_view name) const
    {
        return Context.Root->Find<Ui::TextElement>(name)->Text();
    }
    [[nodiscard]] static std::string Hat(int who)
    {
        return Looks::Chosen(SaveService::State(), who, CosmeticSlot::Hat);
    }

private:
    std::shared_ptr<Tests::SlowWallet> _wallet = std::make_shared<Tests::SlowWallet>();
    MenuStage _stage{Context};

protected:
    Tests::SlowWallet& Wallet = *_wallet;
    CharactersSheet* Room = nullptr;
    ShopSheet* Shop = nullptr;
};
}

TEST_F(CharactersTest, OneOfThemRacesAndTheOthersWaitToBeOpened)
{
    Enter(Element::Fire);
    Press("room-main");
    EXPECT_EQ(Services::PlayerProgress::SelectedElement(), Element::Fire);
    EXPECT_FALSE(IsHidden("room-status"));

    Press("room-por-4"); // opened by the Alps
    EXPECT_EQ(TextOf("room-path-text"), "Alpler dünyasını bitir · 0/10 seviye · ya da coin ile hemen aç");
    Press("room-main");
    EXPECT_TRUE(Wallet.Orders.empty()) << "it asks first";
    Press("room-modal-ok");
    Press("room-main"); // impatiently
    ASSERT_EQ(Wallet.Orders.size(), 1u);
    Press("room-por-9");
    EXPECT_TRUE(IsHidden("room-path") && !IsHidden("room-coin-only")) << "no world leads to this one";
    Wallet.Answer(0);
    EXPECT_EQ(Room->Shown(), Element::Nature) << "nobody is torn away from what they look at";
    EXPECT_TRUE(Core::Meta::CharacterUnlocks::IsUnlocked(SaveService::State(), 4));
    EXPECT_TRUE(Context.Root->Find("room-por-4")->FindClass("room__por-lock")->HasClass("hidden"));

    Press("room-main"); // 500 coins are left
    EXPECT_FALSE(Context.Root->Find("room-modal-ok")->IsEnabled());
    EXPECT_NE(TextOf("room-modal-text").find("7.000 coin daha"), std::string::npos);
}

TEST_F(CharactersTest, GoesBackOneStepAtATime)
{
    Enter(Element::Water);
    Press("room-slot-0");
    Seconds(0.4);
    Press("room-it-Cap_Red");
    EXPECT_EQ(Hat(0), "Cap_Red");
    const std::int32_t saves = SaveService::SaveCounter();
    Context.Nav.Back();
    EXPECT_TRUE(Room->IsOpen());
    EXPECT_EQ(SaveService::SaveCounter(), saves + 1) << "the game may end in the room";
    Seconds(0.4);
    Press("room-copy");
    Context.Nav.Back();
    EXPECT_TRUE(IsHidden("room-modal"));
    EXPECT_TRUE(Room->IsOpen());
    Context.Nav.Back();
    EXPECT_FALSE(Context.Nav.AnyOpen());
}

TEST_F(CharactersTest, ShowsWhatAFullAlbumHasPaid)
{
    Context.Nav.Add<AlbumSheet>(Context);
    for (const auto item : Core::ItemPool::Order)
        Core::Meta::ItemAlbum::RecordRaceUse(SaveService::State(), item);
    Enter(Element::Water);
    Press("room-album");
    Context.Nav.Back();
    EXPECT_EQ(TextOf("room-coins"), "8.300");
}

TEST_F(CharactersTest, LooksAreRolledTakenBackAndCopied)
{
    Enter(Element::Water);
    Press("room-slot-0");
    Seconds(0.4);
    Press("room-it-Cap_Sky");
    Press("room-done");
    Seconds(0.4);
    const auto before = Looks::Of(SaveService::State(), 0);
    Press("room-dice");
    const auto first = Looks::Of(SaveService::State(), 0);
    for (int i = 0; i < 20 && Looks::Of(SaveService::State(), 0) == first; ++i)
        Press("room-dice");
    Press("room-undo");
    EXPECT_EQ(Looks::Of(SaveService::State(), 0), first) << "the last roll only";
    EXPECT_TRUE(IsHidden("room-undo"));

    Looks::Apply(SaveService::State(), 0, before, Services::CosmeticCatalog::OfTheShop().Rules());
    Press("room-copy");
    EXPECT_FALSE(Context.Root->Find("room-modal-ok")->IsEnabled());
    EXPECT_FALSE(Context.Root->Find("room-pick-4")) << "it is still locked";
    Press("room-pick-2");
    Press("room-pick-3");
    Press("room-pick-3");
    EXPECT_EQ(TextOf("room-modal-ok"), "KOPYALA (1)");
    Press("room-modal-ok");
    EXPECT_EQ(Hat(2), "Cap_Sky");
    EXPECT_EQ(Hat(3), "");

    Press("room-dice");
    Room->Hide();
    Enter(Element::Poison);
    EXPECT_TRUE(IsHidden("room-undo")) << "it was another's look";
}

TEST_F(CharactersTest, TheWayToTheShopLeadsBackToTheSameDrawer)
{
    Enter(Element::Fire);
    Press("room-slot-1");
    Seconds(0.4);
    EXPECT_EQ(TextOf("room-dcount"), "1/24 sende");
    Context.Root->Find<Ui::ScrollView>("room-items-scroll")->SetOffset({0, 100'000});
    Press("room-more");
    Seconds(0.6);
    EXPECT_TRUE(Shop->IsOpen());
    EXPECT_EQ(TextOf("shop-who-name"), "Kıvıl");
    EXPECT_FALSE(IsHidden("shop-tab-glasses"));
    Context.Nav.Back();
    Seconds(0.6);
    EXPECT_FALSE(Shop->IsOpen());
    EXPECT_FALSE(IsHidden("room-it-Glasses_Star"));
    EXPECT_TRUE(Context.Sets->Room().Owner().IsActiveInScene());
}

TEST_F(CharactersTest, ADrawerPromisesAsMuchAsHangsInTheShop)
{
    for (int slot = 0; slot < 6; ++slot)
    {
        Enter(Element::Water);
        Press("room-slot-" + std::to_string(slot));
        Seconds(0.4);
        const std::string promise = Context.Root->Find("room-more")->FindClass<Ui::Label>("room__it-name")->Text();
        Context.Root->Find<Ui::ScrollView>("room-items-scroll")->SetOffset({0, 100'000});
        Press("room-more");
        Seconds(0.6);
        int others = 0; // than those that the drawer shows: the player's, and what friends bring
        for (const Ui::Element* const card : Context.Root->Find("shop-grid")->All("shop__item"))
        {
            const auto* const flag = card->FindClass<Ui::Label>("shop__flag");
            others += !card->FindClass("shop__flag--own") && !card->FindClass("shop__flag--on") &&
                      !(flag && flag->Text() == "DAVET");
        }
        EXPECT_EQ(promise, "Mağazada " + std::to_string(others) + " tane daha") << slot;
        Context.Nav.CloseEverything();
        Seconds(0.6);
    }
}

// The room lies open below the shop, and both show the same character.
TEST_F(CharactersTest, WhatTheShopSellsIsWornInTheRoomToo)
{
    Enter(Element::Water);
    Press("room-slot-3"); // what is on its back
    Seconds(3);
    EXPECT_NEAR(std::abs(std::remainder(Context.Mascot->TurnOffset, 360)), 180, 2);
    Shop->OpenItem("Chef_White", Element::Water);
    Seconds(3);
    EXPECT_NEAR(std::remainder(Context.Mascot->TurnOffset, 360), 0, 2) << "only one of them turns it";
    Press("shop-buy");
    Context.Nav.Back();
    Seconds(0.6);
    Wallet.Answer(0);
    EXPECT_NE(Context.Mascot->LookKey().find("Chef_White"), std::string::npos) << "the answer came late";
}

TEST_F(CharactersTest, LetsInWhoWasBoughtThoughNoAnswerCame)
{
    Enter(Element::Ice);
    ASSERT_FALSE(IsHidden("room-path"));
    Press("room-main");
    Press("room-modal-ok");
    Seconds(25); // nobody waits any longer
    SaveService::State().UnlockedCharacters |= 1 << static_cast<int>(Element::Ice);
    Shop->Open();
    Wallet.Changed()();
    EXPECT_TRUE(Context.Mascot->LookKey().starts_with(Core::ElementNames[0])) << "who stands in the shop meanwhile";
    Context.Nav.Back();
    EXPECT_TRUE(IsHidden("room-path"));
    EXPECT_EQ(TextOf("room-main"), "SEÇ");
}

// Both skills, one after the other, as the lessons ask for it.
TEST_F(CharactersTest, ATryIsDoneWhenBothSkillsWereSeenToTheirEnd)
{
    const auto standing = [this]
    {
        return std::ranges::count_if(Context.Sets->Room().Dummies,
                                     [](const auto& dummy) { return dummy->Owner().IsActiveInScene(); });
    };
    Room->OpenTry();
    Seconds(1);
    EXPECT_TRUE(Room->TeachingBusy());
    Press("room-try");
    Seconds(1);
    EXPECT_EQ(standing(), 1);
    EXPECT_TRUE(IsHidden("room-try"));
    Seconds(2.2);
    EXPECT_EQ(standing(), 0);
    EXPECT_FALSE(SaveService::State().SkillTried);
    Press("room-try");
    Seconds(1);
    EXPECT_EQ(standing(), 3);
    Seconds(2.5);
    EXPECT_TRUE(SaveService::State().SkillTried);
    EXPECT_FALSE(Room->TeachingBusy());
    EXPECT_FALSE(IsHidden("room-id"));

    SaveService::State().SkillTried = false;
    Room->OpenTry();
    Room->Hide(); // impatiently
    Room->Open(Element::Water);
    Seconds(1);
    EXPECT_FALSE(Room->TeachingBusy());
    Room->OpenTry();
    Seconds(1);
    Press("room-try");
    Seconds(1);
    Context.Nav.Back(); // ends what is shown, and with it the try
    EXPECT_TRUE(Room->IsOpen());
    EXPECT_FALSE(Room->TeachingBusy());
    Seconds(5);
    EXPECT_FALSE(SaveService::State().SkillTried);
}

TEST(RoomText, EndsNamesByTheirLastVowel)
{
    L::Override(L::Language::Turkish);
    for (const auto& [name, of] : {std::pair{"Kor", "Kor'un"},
                                   {"Kedi", "Kedi'nin"},
                                   {"Tosbağa", "Tosbağa'nın"},
                                   {"Brr", "Brr'ın"},
                                   {"Kıvıl", "Kıvıl'ın"},
                                   {"Gölgü", "Gölgü'nün"}})
        EXPECT_EQ(RoomText::Of(name), of);
    L::Override(L::Language::Auto);
}

TEST_F(CharactersTest, WhatFriendsBringIsSeenBeforeTheyAreInvited)
{
    int invites = 0;
    Context.OpenInvites = [&invites] { ++invites; };
    Enter(Element::Water);
    Press("room-slot-6");
    Press("room-it-5");
    Seconds(1);
    EXPECT_EQ(invites, 0);
    Press("room-it-1"); // another cheer
    Seconds(4);
    EXPECT_EQ(invites, 0);
    Press("room-it-5");
    Seconds(4);
    EXPECT_EQ(invites, 1);
    Press("room-it-5");
    Press("room-it-5"); // impatiently
    EXPECT_EQ(invites, 2);
    Seconds(4);
    EXPECT_EQ(invites, 2);
}

TEST_F(CharactersTest, ATourLeavesNothingBehind)
{
    SaveService::Save();
    const std::string before = SaveService::ExportJson();
    const std::string file = Files::ReadText(SaveService::FilePath());
    RoomTour::Walk(*Room, "tour invite", std::make_unique<KeptPlayer>()).Forget();
    Seconds(14.5);
    EXPECT_TRUE(Cosmetics::Owns(SaveService::State(), "Invite_Costume"));
    SaveService::Save();
    EXPECT_EQ(Files::ReadText(SaveService::FilePath()), file) << "if the program ended now";
    Room->Hide(); // somebody has seen enough
    Seconds(3);   // with the tour's next step
    EXPECT_EQ(SaveService::ExportJson(), before);
}
}

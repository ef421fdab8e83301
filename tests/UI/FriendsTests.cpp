#include <SDL2/SDL_keycode.h>
#include <gmock/gmock.h>

#include "Core/Social/FriendCode.h"
#include "Kit/Texts/LeagueText.h"
#include "Services/Backend/FakeFriendsService.h"
#include "Services/Backend/LocalAccountService.h"
#include "Services/L.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "SheetFixture.h"
#include "SlowWallet.h"
#include "UI/FakeReferral.h"
#include "UI/Friends/FriendsSheet.h"
#include "UI/Friends/InviteCodeCard.h"
#include "UI/Friends/InviteSheet.h"
#include "UI/Lobby/PlayerCardSheet.h"
#include "UI/Profile/NickSheet.h"

namespace Tornik::UI
{
namespace
{
using namespace Services;
using Core::Social::FriendState;
using Core::Social::InviteEnterReply;
using Core::Social::InviteState;
using Core::Social::InviteWhy;
using Core::Social::Presence;
using testing::ElementsAre;

class FriendsTest : public SheetTest
{
protected:
    FriendsTest()
    {
        L::Override(L::Language::Turkish);
        SaveService::WipeLocal();
        PlayerProfile::SetNick("Deniz");
        ServiceLocator::Register<Backend::IFriendsService>(Friends);
        ServiceLocator::Register<Backend::IReferralService>(Referral);
        Open();
        Context.Toaster = std::make_unique<ToastView>(*Context.Root);
        Context.Nav.Add<PlayerCardSheet>(Context);
        Context.Nav.Add<InviteSheet>(Context);
        Context.Nav.Add<InviteCodeCard>(Context);
        Context.Nav.Add<NickSheet>(Context);
    }
    ~FriendsTest() override
    {
        L::Override(L::Language::Auto);
        ServiceLocator::Clear();
    }

    FriendsSheet& Show()
    {
        auto& sheet = Context.Nav.Add<FriendsSheet>(Context);
        sheet.Open();
        Seconds(0.5);
        return sheet;
    }
    [[nodiscard]] std::vector<std::string> Names() const
    {
        std::vector<std::string> names;
        for (const auto* const name : Context.Root->Find("friends-list")->All<Ui::Label>("friends__name"))
            names.push_back(name->Text());
        return names;
    }
    void TypeCode(std::string_view code)
    {
        for (const char key : code)
            PressText(std::string(1, key));
    }
    [[nodiscard]] std::string Toast() const { return Context.Toaster->Newest(); }

    std::shared_ptr<Tests::FakeFriendsService> Friends = std::make_shared<Tests::FakeFriendsService>();
    std::shared_ptr<FakeReferral> Referral = std::make_shared<FakeReferral>();
};
}

TEST_F(FriendsTest, KeepEveryRowInItsPlaceWhileOneLooks)
{
    Friends->Put("Aras", FriendState::Friend, Presence::Offline);
    Friends->Put("Ece", FriendState::Friend, Presence::Racing);
    Friends->Put("Selin", FriendState::IncomingRequest, Presence::Online);
    Show();
    EXPECT_THAT(Names(), ElementsAre("Ece", "Aras"));
    Friends->Put("Aras", FriendState::Friend, Presence::Online);
    Friends->Put("Can", FriendState::Friend, Presence::Online);
    EXPECT_THAT(Names(), ElementsAre("Ece", "Aras", "Can"));

    // A finger on a button presses it, whatever the backend tells meanwhile.
    PressText("İSTEKLER");
    Seconds(0.5);
    const Vec2 accept = PlaceOf("KABUL");
    Panel.PointerDown(0, accept);
    Frames(1);
    Friends->Put("Bora", FriendState::IncomingRequest, Presence::Offline);
    Frames(1);
    Panel.PointerUp(0, accept);
    EXPECT_THAT(Friends->Asked, ElementsAre("accept Selin"));

    PressText("ARKADAŞLAR");
    EXPECT_THAT(Names(), ElementsAre("Aras", "Can", "Ece"));

    const Vec2 bring = PlaceOf("ARKADAŞINI GETİR");
    Referral->Known.emplace().WindowOpen = true;
    Referral->Changed()();
    Frames(2);
    EXPECT_TRUE(Context.Root->Find("friends-ref")->IsShown());
    EXPECT_EQ(PlaceOf("ARKADAŞINI GETİR"), bring);
}

TEST_F(FriendsTest, AreThoseOfWhoeverSpeaksForThemWhenTheSheetOpens)
{
    Friends->Put("Aras", FriendState::Friend, Presence::Online);
    FriendsSheet& sheet = Show();
    sheet.Hide();
    Friends = std::make_shared<Tests::FakeFriendsService>();
    ServiceLocator::Register<Backend::IFriendsService>(Friends);
    sheet.Open();
    Friends->Put("Ece", FriendState::Friend, Presence::Online);
    Frames(3);
    EXPECT_THAT(Names(), ElementsAre("Ece"));
}

TEST_F(FriendsTest, MeanOneRowByTwoQuickTaps)
{
    Friends->Met = {{"ece", "Ece"}, {"can", "Can"}};
    Show();
    const Vec2 add = PlaceOf("EKLE");
    Tap(add);
    Frames(6);
    Tap(add); // where the next one is by now
    EXPECT_THAT(Friends->Asked, ElementsAre("add ece"));
    Seconds(0.5);
    Tap(add);
    EXPECT_THAT(Friends->Asked, ElementsAre("add ece", "add can"));

    Context.Nav.Get<PlayerCardSheet>()->Open(Core::Social::PlayerCard{.Id = "selin", .Nick = "Selin"});
    Seconds(0.5);
    const Vec2 ask = PlaceOf("ARKADAŞ EKLE");
    Tap(ask);
    Frames(6);
    Tap(ask);
    PlaceOf("GERİ AL");
    EXPECT_EQ(Friends->Asked.back(), "add selin");
}

TEST_F(FriendsTest, ShowACardToAThumbThatRollsAndNotToASwipe)
{
    Friends->Put("Aras", FriendState::Friend, Presence::Online);
    Show();
    const Vec2 row = PlaceOf("Aras");
    for (const auto& [way, isTap] : {std::pair{Vec2{90, 0}, false}, {Vec2{20, 20}, true}})
    {
        Panel.PointerDown(0, row);
        Frames(2);
        Panel.PointerUp(0, row + way);
        Frames(2);
        EXPECT_EQ(Context.Nav.Get<PlayerCardSheet>()->IsOpen(), isTap);
    }
}

TEST_F(FriendsTest, FindAPlayerByCodeAndAskThem)
{
    const std::string code = Core::Social::FriendCode::FromId("selin");
    Show();
    Press("friends-bycode");
    TypeCode("ABC234");
    PlaceOf("Aranıyor…");
    for (int i = 0; i < 6; ++i)
        Tap(Context.Root->Find("friends-keys")->FindClass("kb__icon--back")->WorldRect().Center());
    TypeCode(code);
    Friends->Answer(0, {{"other", "Other"}}); // to the first code
    PlaceOf("Aranıyor…");
    Friends->Answer(1, {{"other", "Other"}, {"selin", "Selin"}});
    PlaceOf("Selin");
    Press("friends-kp-send");
    EXPECT_THAT(Friends->Asked, ElementsAre("search ABC234", "search " + code, "add selin"));
    EXPECT_THAT(Names(), ElementsAre("Selin")) << "among the requests";

    Press("friends-bycode");
    Seconds(0.2);
    Device::SetClipboard("Gel oynayalım: ABC234");
    const InputEvent paste{
        .What = InputEvent::Kind::KeyDown, .Key = Keys::A + 'v' - 'a', .KeyCode = 'v', .Modifiers = KMOD_LCTRL};
    Panel.Input({&paste, 1}, {});
    Frames(1);
    Friends->Answer(2, {});
    PlaceOf("Bu kodla oyuncu yok. Kodu kontrol et.");
    EXPECT_FALSE(Context.Root->Find("friends-kp-send")->IsShown());
    Context.Nav.Back();
    Press("friends-bycode");
    TypeCode("ABC234");
    Friends->Tell(3, std::nullopt);
    PlaceOf("Bağlantı yok. Biraz sonra yeniden dene.");
    PressText("TEKRAR DENE");
    PlaceOf("Aranıyor…");
    Friends->Answer(4, {});
    PlaceOf("Bu kodla oyuncu yok. Kodu kontrol et.");
    Context.Nav.Back();
    Context.Nav.Back();
    Seconds(0.5);
    EXPECT_FALSE(Context.Nav.AnyOpen());
}

TEST_F(FriendsTest, DoWhatTheButtonSaysThoughTheBackendHasToldMoreSince)
{
    const std::string code = Core::Social::FriendCode::FromId("selin");
    Show();
    Press("friends-bycode");
    TypeCode(code);
    Friends->Answer(0, {{"selin", "Selin"}});
    Referral->Known.emplace().WindowOpen = true;
    Referral->Changed()();
    PressText("İSTEK GÖNDER");
    EXPECT_THAT(Friends->Asked, ElementsAre("search " + code, "add selin"));
}

TEST_F(FriendsTest, HearWhatTheBackendDoesNotDo)
{
    Context.Nav.Add<FriendsSheet>(Context);
    Friends->Refused(); // wherever in the menu that was asked for
    EXPECT_EQ(Toast(), "Şu an olmadı. Biraz sonra yeniden dene.");
}

TEST_F(FriendsTest, HearOnACardThatTheirListIsFull)
{
    for (int i = 0; i < 100; ++i)
        Friends->Known.push_back({{std::to_string(i), "Ali"}, FriendState::Friend});
    Context.Nav.Get<PlayerCardSheet>()->Open(Core::Social::PlayerCard{.Id = "selin", .Nick = "Selin"});
    Seconds(0.5);
    PressText("ARKADAŞ EKLE");
    EXPECT_EQ(Toast(), "Arkadaş listesi dolu");
}

TEST_F(FriendsTest, SearchANameOnceTheWriterPauses)
{
    const auto write = [this](const char* text)
    {
        const InputEvent event{.What = InputEvent::Kind::TextTyped, .Text = text};
        Panel.Input({&event, 1}, {});
        Frames(1);
    };
    Show();
    Press("friends-byname");
    Seconds(0.2);
    write("z");
    Seconds(0.5);
    PlaceOf("En az 2 harf yaz");
    write("e");
    write("y");
    Seconds(0.5);
    write("n");
    Seconds(0.5);
    Friends->Tell(1, std::nullopt);
    PressText("TEKRAR DENE");
    EXPECT_THAT(Friends->Asked, ElementsAre("search zey", "search zeyn", "search zeyn"));
    Friends->Answer(2, {{"zeynep", "Zeynep"}});
    Friends->Answer(0, {{"zeyd", "Zeyd"}});
    const Vec2 add = PlaceOf("EKLE");
    Tap(add);
    Frames(6);
    Tap(add); // where only her row is by now
    PlaceOf("İstek gönderildi");
    EXPECT_EQ(Friends->Asked.back(), "add zeynep");
    EXPECT_FALSE(Context.Nav.Get<PlayerCardSheet>()->IsOpen());
    Seconds(0.5);

    // Who is blocked on their card isn't wanted in the results either.
    PressText("Zeynep");
    PressText("•••");
    PressText("Engelle");
    Seconds(0.4);
    PressText("Evet, engelle");
    EXPECT_EQ(Friends->Asked.back(), "block zeynep");
    Seconds(0.5);
    EXPECT_FALSE(Context.Root->Find("friends-search")->IsShown());
}

TEST_F(FriendsTest, SeeTheirPointsWhenARaceIsPaidLate)
{
    const auto wallet = std::make_shared<Tests::SlowWallet>();
    ServiceLocator::Register<Backend::IWalletService>(wallet);
    ServiceLocator::Register<Backend::IAccountService>(std::make_shared<Backend::LocalAccountService>());
    SaveService::State().AccountId = "deniz";
    Show();
    SaveService::State().Rating = 1234;
    wallet->Changed()();
    PlaceOf(LeagueText::Line(1234));
}

TEST_F(FriendsTest, AskForANameOnceAndDoWithoutTheSheet)
{
    SaveService::WipeLocal();
    auto& sheet = Show();
    EXPECT_TRUE(Context.Nav.Get<NickSheet>()->IsOpen());
    EXPECT_FALSE(sheet.IsOpen());
    Context.Nav.Back();
    Seconds(0.5);
    Context.Root->Find("nick-sheet")->Remove();
    sheet.Open();
    EXPECT_TRUE(sheet.IsOpen());
}

// ---- Who has brought the player

TEST_F(FriendsTest, NameWhoHasBroughtThemByTheSameCode)
{
    const std::string code = Core::Social::FriendCode::FromId("selin");
    Referral->Known.emplace().WindowOpen = true;
    Show();
    Press("friends-bycode");
    TypeCode(code);
    Friends->Answer(0, {{"selin", "Selin"}});
    PressText("DAVETÇİM");
    Seconds(0.5);
    ASSERT_TRUE(Context.Nav.Get<InviteCodeCard>()->IsOpen());

    InviteEnterReply found;
    found.Why = InviteWhy::Offline;
    Referral->Reply(found);
    PressText("TEKRAR DENE");
    Frames(2);
    EXPECT_FALSE(Context.Root->Find("ref-paste")->IsShown()) << "a second tap puts another code in its place";
    found.Why = InviteWhy::None;
    found.Cands = {{"selin", "Selin"}, {"can", "Can"}};
    Referral->Reply(found);
    Frames(2);
    EXPECT_FALSE(Context.Root->Find("ref-go")->IsShown()) << "nobody is chosen";
    PressText("Selin");
    Press("ref-go");
    PressText("2"); // too late for another code
    InviteEnterReply bond;
    bond.Why = InviteWhy::None;
    bond.By = {"selin", ""};
    bond.Gift = 200;
    Referral->Reply(bond);
    EXPECT_THAT(Referral->Entered, ElementsAre(code + " ", code + " ", code + " selin"));
    EXPECT_EQ(Toast(), "Selin ile arkadaş oldunuz. Hediyen: 200 coin");
    EXPECT_THAT(Friends->Asked, ElementsAre("search " + code)) << "the code is all there is to it";
}

TEST_F(FriendsTest, LeaveTheFirstCodeCardOnlyByACodeOrWithout)
{
    int done = 0;
    auto& card = *Context.Nav.Get<InviteCodeCard>();
    ASSERT_TRUE(card.OpenFirstRun([&done] { ++done; }));
    Seconds(0.5);
    Context.Nav.Back();
    EXPECT_TRUE(card.IsOpen());
    TypeCode("ABC23");
    const auto late = [this]
    {
        InviteEnterReply refused;
        refused.Why = InviteWhy::Expired;
        Referral->Reply(refused);
    };
    TypeCode("4");
    late();
    PlaceOf("Davet kodu yalnız ilk haftanda girilir.");
    Press("ref-skip");
    EXPECT_EQ(done, 1);
    late();
    EXPECT_EQ(done, 1);
    Seconds(0.5);
    EXPECT_FALSE(card.IsOpen());
}

TEST_F(FriendsTest, SeeWhatTheyHaveBroughtAndWhatComesNext)
{
    auto& sheet = *Context.Nav.Get<InviteSheet>();
    const auto says = [this](std::string_view text)
    {
        Frames(2);
        return std::ranges::any_of(Context.Root->Find("inv-sheet")->All<Ui::TextElement>(),
                                   [text](const auto* shown) { return shown->IsShown() && shown->Text() == text; });
    };
    sheet.Open();
    EXPECT_TRUE(says("Arkadaşların geliyor…"));
    Referral->HasFailed = true;
    Referral->Changed()();
    EXPECT_TRUE(says("Liste şu an gelmedi"));

    auto& state = Referral->Known.emplace();
    Referral->Changed()();
    EXPECT_TRUE(says("Kod girilince")) << "nobody came yet";
    state.Gone = 3;
    state.Rows = {{"can", "Can", 0, true, true, true, 1, 4, 0}, {"ali", "Ali", 0, true, true, true, 3, 10, 1}};
    Referral->Changed()();
    EXPECT_TRUE(says("4 / 10"));
    EXPECT_TRUE(says("4 / 10 yarış"));
    EXPECT_TRUE(says("Sıradaki: 10. yarışında 300 coin"));
    EXPECT_TRUE(says("getirildi · birlikte 1/3 yarış"));
    EXPECT_TRUE(says("Davetten kazandığın: 600"));
    std::vector<bool> done;
    for (const auto& step : Context.Root->Find("inv-steps")->Children())
        done.push_back(step->HasClass("inv__step--done"));
    EXPECT_THAT(done, ElementsAre(true, true, false, false));
    EXPECT_TRUE(Context.Root->Find("inv-steps")->Child(2)->HasClass("inv__step--next"));

    // A finger that is on a step presses it, whatever comes meanwhile.
    Seconds(0.5);
    const Vec2 step = PlaceOf("Yol Deseni");
    Panel.PointerDown(0, step);
    state.Gone = 10;
    Referral->Changed()();
    Frames(1);
    Panel.PointerUp(0, step);
    EXPECT_THAT(Toast(), testing::StartsWith("Yol Deseni: "));
    Seconds(0.2);
    EXPECT_TRUE(says("10 / 10"));
}
}

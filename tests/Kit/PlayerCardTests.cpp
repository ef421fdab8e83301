#include <gmock/gmock.h>

#include "Engine/Render/Camera.h"
#include "Engine/Scene/Scene.h"
#include "Kit/PlayerCard/PlayerCardPanel.h"
#include "Kit/ScreenFixture.h"
#include "Kit/Texts/ClanText.h"
#include "Runner/Menu/MenuMascot.h"
#include "Services/Backend/FakeClanService.h"
#include "Services/Backend/LocalFriendsService.h"
#include "Services/ServiceLocator.h"

namespace Tornik::UI
{
namespace
{
using Core::Clan::ClanCard;
using Core::Clan::ClanEntry;
using Services::ServiceLocator;
using testing::ElementsAre;

class PlayerCardTest : public ScreenTest
{
protected:
    PlayerCardTest()
    {
        ServiceLocator::Register<Services::Backend::IFriendsService>(Friends);
        ServiceLocator::Register<Services::Backend::IClanService>(_clans);
        auto& line = Clans.Lines["ada"];
        line.Badge.Cid = "c1";
        line.Badge.Tag = "TRN";
        line.Name = "Tornalar";
        line.Count = 12;
        line.Rank = 3;
        Clans.Clans["c1"].Clan = Clan("c1");
        Clans.Joined.Ok = true;
    }
    ~PlayerCardTest() override { ServiceLocator::Clear(); }

    static ClanCard Clan(std::string_view id)
    {
        ClanCard clan;
        clan.Cid = id;
        return clan;
    }
    static Core::Meta::ProfileCard Ada()
    {
        Core::Meta::ProfileCard card;
        card.AccountId = "ada";
        card.Nick = "Ada";
        card.Races = -1;
        return card;
    }
    // The first button or row that shows the text; fails when there is none.
    void Press(std::string_view text)
    {
        for (Ui::TextElement* const shown : Box->All<Ui::TextElement>())
            if (shown->Text() == text)
            {
                Frames(2);
                Tap(shown->WorldRect().Center());
                return;
            }
        ADD_FAILURE() << "nothing says " << text;
    }
    [[nodiscard]] bool Says(std::string_view text) const
    {
        const auto shown = Box->All<Ui::TextElement>();
        return std::ranges::any_of(shown, [text](const Ui::TextElement* e) { return e->Text() == text; });
    }

    std::shared_ptr<Services::Backend::LocalFriendsService> Friends =
        std::make_shared<Services::Backend::LocalFriendsService>(false);
    std::shared_ptr<Tests::FakeClanService> _clans = std::make_shared<Tests::FakeClanService>();
    Tests::FakeClanService& Clans = *_clans;
    std::vector<std::string> Toasts;
    int Closed = 0;
    Ui::Element* Box = Root->Add<Ui::Element>();
    PlayerCardPanel Card{
        Box, {.Toast = [this](const std::string& text) { Toasts.push_back(text); }, .Close = [this] { ++Closed; }}};
};
}

TEST_F(PlayerCardTest, AsksForFriendshipOnce)
{
    Card.Show(Ada());
    EXPECT_TRUE(Says("Profil yükleniyor…"));
    Press("ARKADAŞ EKLE");
    EXPECT_TRUE(Says("İstek gönderildi"));
    EXPECT_FALSE(Says("ARKADAŞ EKLE"));
    ASSERT_EQ(Friends->Friends().size(), 1U);
    EXPECT_EQ(Friends->Friends().front().Card.Nick, "Ada");

    auto seat = Ada(); // a seat without an account behind it
    seat.AccountId.clear();
    seat.Plain = true;
    Card.Show(seat);
    Seconds(0.5);
    Press("ARKADAŞ EKLE");
    EXPECT_TRUE(Says("İstek gönderildi"));
    EXPECT_EQ(Friends->Friends().size(), 1U);
}

// Of a seat without an account nobody can say more, and it looks as any other.
TEST_F(PlayerCardTest, SaysWhenAProfileDoesNotComeAndAsksForItAgain)
{
    auto seat = Ada();
    seat.AccountId.clear();
    seat.Plain = true;
    Card.Show(seat);
    for (int i = 0; i < 2; ++i)
    {
        if (i > 0)
            Press("TEKRAR DENE");
        else
            Card.LoadProfile();
        Seconds(4);
        EXPECT_TRUE(Says("Profil yükleniyor…"));
        Seconds(4);
        EXPECT_TRUE(Says("Profil şu an okunamadı."));
        EXPECT_TRUE(Says("ARKADAŞ EKLE"));
    }
    Card.Show(Ada());
    Card.LoadProfile(); // which is refused at once
    Frames(2);
    EXPECT_TRUE(Says("Profil şu an okunamadı."));
}

TEST_F(PlayerCardTest, MakesUpNothingOfWhomItKnowsByName)
{
    auto stranger = Ada();
    stranger.Character = stranger.Rating = -1;
    Card.Show(stranger);
    EXPECT_TRUE(Says("Ada") && Says("ARKADAŞ EKLE"));
    EXPECT_FALSE(Says("Demir Ligi") || Box->FindClass("pc2__art--face"));
    Card.Learn(3, 1420);
    EXPECT_TRUE(Says("1420 puan") && Box->FindClass("portrait__face--lightning"));
}

TEST_F(PlayerCardTest, DrawsItsCharacterOnlyWhileItIsShown)
{
    const auto isDrawn = []
    {
        return std::ranges::any_of(Scenes::Current().GetAll<Camera>(),
                                   [](const Camera* camera) { return camera->Target != nullptr; });
    };
    PlayerCardPanel card{Box, {.Like = &Runner::MenuMascot::Place(Scenes::Current().Add("Stage"))}};
    card.Show(Ada(), {"Cap_Red"});
    EXPECT_TRUE(isDrawn());
    EXPECT_EQ(Box->FindClass("pc2__art--face"), nullptr);
    card.Hide();
    EXPECT_FALSE(isDrawn());
}

TEST_F(PlayerCardTest, BlocksOnlyWhatIsConfirmed)
{
    Card.Show(Ada());
    Press("•••");
    Press("Engelle");
    EXPECT_TRUE(Says("ARKADAŞ EKLE"));
    Friends->SendRequest({"ada", "Ada", 0, 1000}); // from another device
    EXPECT_FALSE(Says("ARKADAŞ EKLE"));
    EXPECT_TRUE(Says("Evet, engelle")) << "the menu stays as it is";
    EXPECT_EQ(Friends->Friends().size(), 1U);
    Press("Bildir"); // takes the question before back
    EXPECT_TRUE(Says("Engelle") && Says("Evet, bildir"));
    Press("Engelle");
    Press("Evet, engelle");
    EXPECT_EQ(Friends->Friends().size(), 1U) << "nobody has read the question yet";
    Seconds(0.4);
    Press("Evet, engelle");
    EXPECT_TRUE(Friends->Friends().empty());
    EXPECT_EQ(Closed, 1);
    EXPECT_THAT(Toasts, ElementsAre("Engellendi"));
}

TEST_F(PlayerCardTest, ClosesTheMenuWhenSomethingElseTakesItsPlace)
{
    Friends->SeedDemoNow();
    auto asking = Ada();
    asking.AccountId = Friends->Requests().front().Card.Id;
    Card.Show(asking);
    Press("•••");
    EXPECT_TRUE(Says("Reddet"));
    Press("KABUL ET");
    EXPECT_TRUE(Says("Arkadaşın ✓"));
    EXPECT_FALSE(Says("Reddet"));

    Card.Show(Ada());
    Clans.AnswerAll();
    Press("•••");
    Press("KLANA BAK ›");
    EXPECT_TRUE(Says("Bakıyoruz"));
    EXPECT_FALSE(Says("Engelle"));
}

TEST_F(PlayerCardTest, OffersARaceAndLeavesItsButtonUnderTheFinger)
{
    int seconds = 9;
    int races = 0;
    PlayerCardPanel card{
        Box,
        {.RaceWith = [&](const Core::Social::PlayerCard& player) -> std::optional<PlayerCardPanel::Race>
         {
             if (player.Id != "ada" || seconds < 1)
                 return {};
             return PlayerCardPanel::Race{"calls " + std::to_string(seconds), "JOIN", [&] { ++races; }};
         }}};
    card.Show(Ada());
    EXPECT_TRUE(Says("calls 9"));
    Frames(2);
    const Vec2 join = Box->FindClass("pc2__cta")->WorldRect().Center();
    Panel.PointerDown(0, join);
    --seconds;
    card.Refresh();
    EXPECT_TRUE(Says("calls 8"));
    seconds = 0; // it is over, but the finger was quicker
    card.Refresh();
    Frames(1);
    Panel.PointerUp(0, join);
    EXPECT_EQ(races, 1);
    Seconds(0.1);
    EXPECT_FALSE(Says("JOIN"));
    card.Hide();
}

TEST_F(PlayerCardTest, LeadsIntoTheClanAndForgetsIt)
{
    Card.Show(Ada());
    Clans.Answer();
    EXPECT_TRUE(Says("TRN · 12 / 30 üye · bu hafta #3"));
    Press("KLANA BAK ›");
    EXPECT_TRUE(Says("Bakıyoruz"));
    Clans.Answer();
    Press("KATIL");
    Clans.Joined = Core::Clan::ClanReply::Failed("full");
    Clans.Answer(); // of the first try
    EXPECT_TRUE(Says("Klana katıldın."));
    Press("KATIL");
    Clans.Answer();
    EXPECT_TRUE(Says("Bu klan dolu."));
    EXPECT_THAT(Clans.Asked, ElementsAre("join c1", "join c1"));

    // An answer for somebody who isn't shown any more changes nothing.
    Card.Show(Ada());
    auto bora = Ada();
    bora.AccountId = "bora";
    Card.Show(bora);
    Clans.Answer();
    EXPECT_FALSE(Card.Clan().Line());
}

TEST_F(PlayerCardTest, OffersTheClanOnlyToWhomItIsOpen)
{
    struct Case
    {
        ClanEntry Entry;
        bool IsInvited;
        bool IsInClan;
        std::string_view Button; // empty: none
    };
    for (const auto& [entry, isInvited, isInClan, button] : {
             Case{ClanEntry::Open, false, false, "KATIL"},
             Case{ClanEntry::Request, false, false, "İSTE"},
             Case{ClanEntry::Request, true, false, "KATIL"},
             Case{ClanEntry::Closed, false, false, ""},
             Case{ClanEntry::Closed, true, false, "KATIL"},
             Case{ClanEntry::Open, true, true, ""},
         })
    {
        Clans.Clans["c1"].Clan->Entry = entry;
        Clans.Own.InvitedTo.assign(isInvited ? 1 : 0, Clan("c1"));
        Clans.Own.MyCid = isInClan ? "c2" : "";
        Card.Show(Ada());
        Clans.Answer();
        Card.Clan().Look();
        Clans.Answer();
        EXPECT_EQ(Says("KATIL") ? "KATIL" : Says("İSTE") ? "İSTE" : "", button);
    }
}

TEST_F(PlayerCardTest, ShowsWhatAPlayerHasWon)
{
    auto card = Ada();
    card.Races = 40;
    card.Showcase = {"V10", "", "L0.3"};
    card.FrameLeague = -1;
    card.PassSeason = 2;
    card.Character = 12; // there are ten
    Card.Show(card);
    EXPECT_TRUE(Says("Premium çerçeve · Sezon 3"));
    EXPECT_EQ(Box->All("pc2__medal").size(), 2U);
    EXPECT_TRUE(Box->FindClass("pc2__art")->HasClass("portrait__face--nature"));
    card.Showcase.clear();
    card.PassSeason = -1;
    Card.Show(card);
    EXPECT_TRUE(Says("Henüz rozet yok."));
    EXPECT_FALSE(Box->FindClass("pc2__frame"));
}

TEST(ClanText, SaysHowLongToWait)
{
    EXPECT_EQ(ClanText::Why("cooldown", 3'600'001), "Yeni bir klana 2 sa sonra girebilirsin.");
    EXPECT_EQ(ClanText::Why("pin_limit", 59 * 60'000), "Duyuruyu 59 dk sonra yeniden değiştirebilirsin.");
    EXPECT_EQ(ClanText::Why("pin_limit", 61 * 60'000), "Duyuruyu 2 sa sonra yeniden değiştirebilirsin.");
    EXPECT_EQ(ClanText::Why("name_wait", 0), "Adı 0 gün sonra yeniden değiştirebilirsin.");
    EXPECT_EQ(ClanText::Why("whatever"), "Bağlantı yok. Birazdan yeniden dene.");
    EXPECT_EQ(ClanText::PinText(5), "");
}
}

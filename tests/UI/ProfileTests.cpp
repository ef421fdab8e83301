#include <gmock/gmock.h>

#include "Core/Meta/Profile/ProfileBadges.h"
#include "Engine/Scene/Scene.h"
#include "Runner/Menu/MenuMascot.h"
#include "Services/L.h"
#include "Services/SaveService.h"
#include "SheetFixture.h"
#include "UI/Home/HomeScreen.h"
#include "UI/Profile/NickSheet.h"
#include "UI/Profile/ProfileSheet.h"

namespace Tornik::UI
{
namespace
{
using Core::Meta::ProfileBadges::Showcase;
using Services::SaveService;
using testing::ElementsAre;

class ProfileTest : public SheetTest
{
protected:
    ProfileTest()
    {
        L::Override(L::Language::Turkish);
        SaveService::WipeLocal();
        Services::PlayerProfile::SetNick("Deniz");
        auto& state = SaveService::State();
        state.Badges = {"V10", "V100", "F1", "K1"};
        state.TotalWins = 3;
        state.RacesPlayed = 8;
        Open().Mascot = &Runner::MenuMascot::Place(Scenes::Current().Add("Stage"));
    }
    ~ProfileTest() override { L::Override(L::Language::Auto); }

    ProfileSheet& Show()
    {
        auto& sheet = Context.Nav.Add<ProfileSheet>(Context);
        sheet.Open();
        Seconds(1);
        return sheet;
    }
    void PressCell(std::string_view badge)
    {
        Frames(2);
        for (const auto* const name : Context.Root->Find("prof-list")->All<Ui::Label>("prof__cell-name"))
            if (name->Text() == badge)
                return Tap(name->WorldRect().Center());
        ADD_FAILURE() << "there is no badge " << badge;
    }
    void PressSlot(int slot)
    {
        Frames(2);
        Tap(Context.Root->Find("prof-slots")->Child(slot)->WorldRect().Center());
    }
};
}

TEST_F(ProfileTest, SavesTheShowcaseThatWasChosenOnceItIsDone)
{
    Show();
    const auto before = Showcase(SaveService::State());
    ASSERT_THAT(before, ElementsAre("V100", "V10", "F1"));
    Press("prof-edit");
    Seconds(0.5);
    PressSlot(0);
    PressCell("10 birincilik"); // which was in the second slot: they change places
    PressSlot(2);
    PressCell("Antrenman");
    EXPECT_EQ(Showcase(SaveService::State()), before);
    Press("prof-done");
    EXPECT_THAT(Showcase(SaveService::State()), ElementsAre("V10", "V100", "K1"));

    Seconds(0.5);
    Press("prof-edit");
    Seconds(0.5);
    PressSlot(0);
    Press("prof-clear");
    Press("prof-clear");
    Press("prof-undo");
    Press("prof-clear");
    Press("prof-clear");
    Context.Nav.Back(); // keeps it, too
    EXPECT_THAT(Showcase(SaveService::State()), ElementsAre("K1")) << "and fills it up with no others";
    EXPECT_TRUE(Context.Nav.AnyOpen());
}

TEST_F(ProfileTest, KeepsShowingTheChosenTitleThroughANewName)
{
    auto& nick = Context.Nav.Add<NickSheet>(Context);
    HomeScreen home(Context);
    Context.Home = &home;
    Show();
    Press("prof-title");
    Seconds(0.5);
    PressText("Usta Yarışçı");
    Press("prof-rename");
    Seconds(0.5);
    Tap(Context.Root->Find("nick-keys")->All<Ui::Button>("kb__key").back()->WorldRect().Center());
    Seconds(0.5);
    EXPECT_FALSE(nick.IsOpen());
    EXPECT_EQ(Context.Root->Find<Ui::Label>("prof-title-text")->Text(), "Usta Yarışçı");
}

TEST_F(ProfileTest, TellsHowFarOneIsAndWhatIsMissing)
{
    Show();
    const auto says = [this](std::string_view text)
    {
        Frames(2);
        const auto shown = Context.Root->Find("profile-sheet")->All<Ui::TextElement>();
        return std::ranges::any_of(shown, [text](const auto* e) { return e->IsShown() && e->Text() == text; });
    };
    EXPECT_TRUE(says("%38 kazanma"));
    Press("prof-title");
    Seconds(0.5);
    EXPECT_TRUE(says("0/30"));
    PressText("Alpler Ustası");
    EXPECT_TRUE(says("Alpler dünyasının 30 yıldızını topla"));
    Seconds(3);
    EXPECT_FALSE(says("Alpler dünyasının 30 yıldızını topla"));
}

TEST_F(ProfileTest, LetsTheCharacterBeTurnedAsLongAsAFingerHoldsIt)
{
    auto& sheet = Show();
    auto& turn = Context.Mascot->TurnOffset;
    const Vec2 middle = Context.Root->Find("prof-drag")->WorldRect().Center();
    Panel.PointerDown(0, middle);
    Panel.PointerMove(0, middle + Vec2{100, 0});
    Seconds(1);
    EXPECT_FLOAT_EQ(turn, 60);
    sheet.Hide(); // under the finger, which never comes up
    Seconds(0.5);
    sheet.Open();
    Seconds(3);
    EXPECT_NEAR(turn, 0, 0.1f);
}
}

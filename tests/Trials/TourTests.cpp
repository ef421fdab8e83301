#include <gmock/gmock.h>

#include "Base/Errors.h"
#include "Base/Files.h"
#include "Base/Format.h"
#include "Engine/Device/Device.h"
#include "Trials/Commands.h"
#include "Trials/Tours/BackPaths.h"
#include "Trials/Tours/MenuSnap.h"
#include "Trials/Tours/MenuSteps.h"
#include "Trials/Tours/Only.h"
#include "Trials/Tours/PadReach.h"
#include "UI/Menu/MenuContext.h"
#include "UI/SheetFixture.h"

namespace Tornik::UI
{
namespace
{
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

struct FullSheet final : MenuSheet
{
    using MenuSheet::MenuSheet;
    using MenuSheet::Show;
    bool HidesChrome() const override { return true; }
};
struct SmallSheet final : MenuSheet
{
    using MenuSheet::MenuSheet;
    using MenuSheet::Show;
};

class TourTest : public SheetTest
{
protected:
    MenuContext& Menu = Open();
    Ui::DocumentRoot& Root = *Menu.Root;
    FullSheet& Full = Menu.Nav.Add<FullSheet>(Menu, "play-sheet");
    SmallSheet& Small = Menu.Nav.Add<SmallSheet>(Menu, "league-sheet");
};
}

TEST_F(TourTest, TellsWhatAWayBackHasLeftBehind)
{
    Frames(2);
    const MenuSnap home = MenuSnap::Take(Menu);
    Small.Show();
    Frames(2);
    EXPECT_THAT(home.Changes(MenuSnap::Take(Menu)),
                ElementsAre(HasSubstr("\"league-sheet\""), HasSubstr("\"league-sheet\""), HasSubstr("league-close")));
    Small.Hide();
    Seconds(1);
    EXPECT_THAT(home.Changes(MenuSnap::Take(Menu)), IsEmpty());

    Root.Find("rail")->AddClass("hidden");
    Frames(2);
    EXPECT_THAT(home.Changes(MenuSnap::Take(Menu)),
                ElementsAre(StartsWith("parcalar: kayip "), "sol ray: acik → kapali"));
}

TEST_F(TourTest, TellsWhatLiesWronglyOverAnother)
{
    Full.Show();
    Frames(2);
    EXPECT_THAT(LayerFaults(Menu), ElementsAre(HasSubstr("ana sayfa seridi"))); // nobody here hides home's buttons
    for (const char* const part : {"menu__header", "menu__bottom", "rail"})
        Root.Find(part)->AddClass("hidden");
    Small.Show();
    Frames(2);
    EXPECT_THAT(LayerFaults(Menu), IsEmpty());
    Full.Host()->BringToFront();
    Frames(2);
    EXPECT_THAT(LayerFaults(Menu), ElementsAre(StartsWith("KATMAN SIRASI")));
}

TEST_F(TourTest, FindsWhatOnlyAFingerGetsTo)
{
    auto* const place = Root.Add<Ui::Element>("fit-modal");
    place->SetStyle("position:absolute;inset:0;background-color:white");
    const auto put = [place](const char* name, int x, int y)
    {
        auto* const button = place->Add<Ui::Button>("");
        button->SetName(name);
        button->SetStyle(Format("position:absolute;left:{0}px;top:{1}px;width:100px;height:60px", x, y));
        return button;
    };
    Ui::Button* const first = put("first", 100, 100);
    Ui::Button* const low = put("low", 100, 700);
    Ui::Button* const far = put("far", 900, 700);
    Frames(2);
    FocusNavigator focus(Root);
    const PadReach whole(focus, Root);
    EXPECT_THAT(whole.Faults(), IsEmpty());
    EXPECT_EQ(whole.Count(), 3);
    EXPECT_THAT(whole.Way(first, far), testing::Optional(testing::SizeIs(testing::Le(2))));

    // Beside a slider, which takes the arrows to both sides itself.
    low->Remove();
    far->Remove();
    auto* const slider = place->Add<Ui::Slider>();
    slider->SetStyle("position:absolute;left:100px;top:100px;width:400px;height:60px");
    first->SetStyle("left:900px");
    slider->AddClass("focus-default");
    Frames(2);
    const PadReach beside(focus, Root);
    EXPECT_THAT(beside.Faults(), ElementsAre("ULASILAMAZ  #first  x 900, y 100, 100x60"));
    EXPECT_FALSE(beside.Way(slider, first));

    // A card that reacts to a finger, but is no button.
    slider->Remove();
    auto* const card = place->Add<Ui::Element>();
    card->SetName("card");
    card->SetStyle("position:absolute;left:100px;top:300px;width:200px;height:60px");
    card->On(Ui::EventKind::Click, [](Ui::UiEvent&) {});
    Frames(2);
    EXPECT_THAT(PadReach(focus, Root).Faults(), ElementsAre("YALNIZ PARMAK  #card  x 100, y 300, 200x60"));
}

TEST_F(TourTest, TellsOfAStepThatShowsNothing)
{
    Root.Find("play")->AddClass("hidden");
    Frames(2);
    auto lost = OpenStep(Menu, {.Name = "lost", .Words = "no such words"});
    auto hidden = OpenStep(Menu, {.Name = "hidden", .Words = {}, .Presses = "play"});
    Seconds(1);
    ASSERT_TRUE(lost.IsDone() && hidden.IsDone());
    EXPECT_THROW(lost.Result(), ArgumentError);
    EXPECT_THROW(hidden.Result(), ArgumentError);
}

TEST_F(TourTest, GoesOnlyWhereItIsAsked)
{
    EXPECT_TRUE(IsAskedFor("clan-mine", ""));
    EXPECT_TRUE(IsAskedFor("clan-mine", "home, clan"));
    EXPECT_FALSE(IsAskedFor("clan-mine", "home,mine,"));
    EXPECT_THAT(AskedFor({MenuSteps(), OtherSteps()}, "clna"), IsEmpty());
    EXPECT_EQ(TourEnd::ExitCode(), 1); // a mistyped name isn't praise for the whole menu
}

TEST_F(TourTest, WritesDownTheRaceThatDevicesCompare)
{
    EXPECT_TRUE(Commands::Open(Menu, "determinism"));
    EXPECT_THAT(Files::TryReadText(Device::DataFile("determinism.txt")).value_or(""), StartsWith("0 "));
}
}

#include "Kit/FocusNavigator.h"
#include "Kit/ScreenFixture.h"

namespace Tornik::UI
{
namespace
{
// Somebody who has only a keyboard before a screen made for fingers.
class FocusNavigatorTest : public ScreenTest
{
protected:
    FocusNavigatorTest() { Services::ControlSettings::SetKeyboardEnabled(true); }
    Ui::Button* Put(Ui::Element& in, const char* name, Rect place)
    {
        auto* const button = in.Add<Ui::Button>();
        button->SetName(name);
        Place(*button, place);
        button->On(Ui::EventKind::Click, [this, button](Ui::UiEvent&) { Clicked += button->Name(); });
        return button;
    }
    static void Place(Ui::Element& element, Rect place)
    {
        element.Set(&Ui::Style::Position, Ui::Position::Absolute);
        element.Set(&Ui::Style::Left, place.X);
        element.Set(&Ui::Style::Top, place.Y);
        element.Set(&Ui::Style::Width, place.Width);
        element.Set(&Ui::Style::Height, place.Height);
    }
    void Frames(int count)
    {
        for (; count > 0; --count)
        {
            ScreenTest::Frames(1);
            Focus.Tick(true);
        }
    }
    std::string Press(std::int32_t key) // where it leads
    {
        for (const auto what : {InputEvent::Kind::KeyDown, InputEvent::Kind::KeyUp})
        {
            _application.Queue({.What = what, .Key = key});
            Frames(1);
        }
        Frames(10);
        return Focus.RingShown() && Focus.Current() ? Focus.Current()->Name() : "";
    }

    FocusNavigator Focus{*Root};
    std::string Clicked;
};
}

TEST_F(FocusNavigatorTest, LeadsFromButtonToButton)
{
    Put(*Root, "sheet-close", {900, 10, 80, 80});
    Put(*Root, "", {800, 10, 80, 80})->AddClass("kclose");
    Put(*Root, "right", {400, 100, 100, 50});
    Put(*Root, "left", {100, 110, 100, 50}); // in the same row, a little lower
    Put(*Root, "off", {100, 300, 100, 50})->SetEnabled(false);
    Put(*Root, "covered", {100, 400, 100, 50});
    Place(*Root->Add<Ui::Element>(), {90, 390, 120, 70});
    Put(*Root, "low", {100, 500, 100, 50});
    Frames(10);
    EXPECT_FALSE(Focus.RingShown());
    EXPECT_EQ(Press(Keys::Enter), "left"); // the first press only shows it
    EXPECT_EQ(Clicked, "");
    EXPECT_EQ(Press(Keys::Down), "low");
    EXPECT_EQ(Press(Keys::Down), "low");
    EXPECT_EQ(Press(Keys::Up), "left");
    EXPECT_EQ(Press(Keys::Right), "right");
    for (const auto what : {InputEvent::Kind::KeyDown, InputEvent::Kind::KeyUp})
        _application.Queue({.What = what, .Key = Keys::Left}); // both before the next frame
    Frames(1);
    EXPECT_EQ(Focus.Current()->Name(), "left");
    Press(Keys::Right);
    Press(Keys::Enter);
    EXPECT_EQ(Clicked, "right");
    EXPECT_TRUE(Focus.RingShown()); // its own tap is no finger

    Tap({150, 420});
    EXPECT_FALSE(Focus.RingShown());
    EXPECT_EQ(Press(Keys::Left), "right");
    Root->Find("right")->Remove();
    EXPECT_EQ(Press(Keys::Left), "left");
}

TEST_F(FocusNavigatorTest, StaysInItsPlaceWhenAListIsMadeAnew)
{
    const auto fill = [this]
    {
        Root->Clear();
        Put(*Root, "first", {100, 100, 300, 60});
        Put(*Root, "second", {100, 200, 300, 60});
        Put(*Root, "third", {100, 300, 300, 60});
    };
    fill();
    Frames(10);
    Press(Keys::Down);
    ASSERT_EQ(Press(Keys::Down), "second");
    fill();
    Frames(10);
    EXPECT_EQ(Press(Keys::Down), "third");
}

TEST_F(FocusNavigatorTest, ReachesTheButtonsOfACardThatIsOneItself)
{
    Ui::Button* const card = Put(*Root, "card", {100, 100, 500, 600});
    Put(*card, "rules", {20, 480, 200, 100});
    Put(*Root, "next", {700, 100, 500, 600});
    Frames(2);
    EXPECT_EQ(Press(Keys::Right), "card");
    EXPECT_EQ(Press(Keys::Down), "rules");
    EXPECT_EQ(Press(Keys::Enter), "rules");
    EXPECT_TRUE(Clicked.starts_with("rules")) << Clicked; // the card hears of it, too
    EXPECT_EQ(Press(Keys::Up), "card");
    EXPECT_EQ(Press(Keys::Right), "next");
    EXPECT_EQ(Press(Keys::Left), "card");
}

TEST_F(FocusNavigatorTest, LeadsThroughACardBeforeItLeadsToWhatTheCardLiesOver)
{
    Put(*Root, "half covered", {450, 300, 100, 100});
    auto* const card = Root->Add<Ui::Element>("focus-group");
    Place(*card, {500, 100, 500, 500});
    Put(*card, "rules", {350, 50, 100, 80});
    Put(*card, "start", {10, 400, 480, 80})->AddClass("focus-default");
    Frames(2);
    EXPECT_EQ(Press(Keys::Up), "start");
    EXPECT_EQ(Press(Keys::Up), "rules");
    EXPECT_EQ(Press(Keys::Left), "half covered");
}

TEST_F(FocusNavigatorTest, BringsBackWhatFadesOutAtTheEdgeOfAView)
{
    auto* const view = Root->Add<Ui::Element>("fit-pan");
    Place(*view, {0, 0, 1920, 600});
    Put(*view, "first", {-200, 100, 100, 100});
    Put(*view, "second", {400, 100, 100, 100})->AddClass("focus-default");
    Ui::Element* const first = view->Find("first");
    first->Set(&Ui::Style::Opacity, 0);
    Frames(2);
    EXPECT_EQ(Press(Keys::Left), "second");
    EXPECT_EQ(Press(Keys::Left), "second");
    first->AddClass("focus-faded");
    EXPECT_EQ(Press(Keys::Left), "first");
}

TEST_F(FocusNavigatorTest, StaysWithinTheTopmostSheet)
{
    Put(*Root, "a", {100, 100, 100, 50});
    Put(*Root, "b", {100, 200, 100, 50});
    Frames(2);
    Press(Keys::Down);
    EXPECT_EQ(Press(Keys::Down), "b");
    auto* const sheet = Root->Add<Ui::Element>("focus-scope");
    Place(*sheet, {300, 0, 400, 400});
    Put(*sheet, "yes", {0, 100, 100, 50});
    Put(*sheet, "no", {0, 200, 100, 50})->AddClass("focus-default");
    Frames(10);
    EXPECT_EQ(Focus.Current()->Name(), "no");
    EXPECT_EQ(Press(Keys::Left), "no");
    sheet->AddClass("sheet--leaving");
    Frames(10);
    EXPECT_EQ(Focus.Current()->Name(), "b"); // where it was
}

TEST_F(FocusNavigatorTest, ScrollsListsAndMovesSliders)
{
    auto* const list = Root->Add<Ui::ScrollView>();
    Place(*list, {100, 100, 400, 200});
    for (const char* name : {"0", "1", "2", "3", "4"})
    {
        auto* const row = list->Add<Ui::Button>();
        row->SetName(name);
        row->Set(&Ui::Style::Height, 90);
        row->Set(&Ui::Style::FlexShrink, 0);
    }
    auto* const slider = Root->Add<Ui::Slider>(0.0f, 50.0f);
    slider->SetName("slider");
    Place(*slider, {100, 400, 400, 40});
    slider->SetValue(40);
    Frames(2);
    EXPECT_EQ(Press(Keys::Down), "0");
    for (const char* name : {"1", "2", "3", "4", "slider"})
        EXPECT_EQ(Press(Keys::Down), name);
    EXPECT_GT(list->Offset().Y, 200);
    for (const float value : {45.0f, 50.0f, 50.0f})
    {
        EXPECT_EQ(Press(Keys::Right), "slider");
        EXPECT_EQ(slider->Value(), value);
    }
}
}

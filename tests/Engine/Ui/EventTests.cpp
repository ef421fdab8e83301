#include "UiTest.h"

#include <cmath>

#include "Base/Text.h"
#include "Engine/Device/Phone.h"
#include "Engine/Input/Codes.h"
#include "Engine/Render/Camera.h"
#include "Engine/Scene/Scene.h"

namespace Tornik::Ui
{
namespace
{
class EventTest : public UiTest
{
protected:
    // Notes "who:what" in order.
    void Note(Element* element, EventKind kind, const char* what, Phase phase = Phase::Bubble)
    {
        element->On(
            kind, [this, element, what](UiEvent&) { Notes.push_back(element->Name() + ":" + what); }, phase);
    }
    std::string TakeNotes() { return Text::Join(std::exchange(Notes, {}), " "); }

    std::vector<std::string> Notes;
};

constexpr std::string_view Buttons = R"(<document>
    <element name="sheet" style="width: 800px; height: 400px; align-items: flex-start">
        <button name="a" style="width: 200px; height: 100px"><element name="icon" style="width: 50px; height: 50px"/></button>
        <button name="b" style="width: 200px; height: 100px"/>
        <element name="glass" pickable="no" style="position: absolute; inset: 0"/>
    </element></document>)";

TEST_F(EventTest, EventsGoDownToTheTargetAndUpAgain)
{
    DocumentRoot* root = Open(Buttons);
    Note(root->Find("sheet"), EventKind::PointerDown, "down", Phase::Trickle);
    Note(root->Find("sheet"), EventKind::PointerDown, "up");
    Note(root->Find("a"), EventKind::PointerDown, "down", Phase::Trickle);
    Note(root->Find("icon"), EventKind::PointerDown, "target");
    Tap(root->Find("icon"));
    EXPECT_EQ(TakeNotes(), "sheet:down a:down icon:target sheet:up");

    root->Find("a")->On(EventKind::PointerDown, [](UiEvent& event) { event.Stop(); });
    Tap(root->Find("icon"));
    EXPECT_EQ(TakeNotes(), "sheet:down a:down icon:target");
}

TEST_F(EventTest, AnErrorInAHandlerIsNoOneElsesTrouble)
{
    DocumentRoot* root = Open(Buttons);
    Element* a = root->Find("a");
    a->On(EventKind::Click, [](UiEvent&) { throw InvalidOperationError("a slip"); });
    Note(a, EventKind::Click, "click");
    Tap(a);
    EXPECT_EQ(TakeNotes(), "a:click");
    EXPECT_FALSE(a->HasClass("ui-active"));
}

TEST_F(EventTest, AClickBeginsAndEndsOnTheSameButton)
{
    DocumentRoot* root = Open(Buttons);
    Element* a = root->Find("a");
    Element* b = root->Find("b");
    for (Element* button : {a, b})
        Note(button, EventKind::Click, "click");
    const Vec2 onIcon = root->Find("icon")->WorldRect().Center();

    Ui.PointerDown(0, onIcon);
    EXPECT_TRUE(a->HasClass("ui-active"));
    Ui.PointerMove(0, {180, 80}); // another part of the same button
    Ui.PointerUp(0, {180, 80});
    EXPECT_EQ(TakeNotes(), "a:click");
    EXPECT_FALSE(a->HasClass("ui-active"));

    Ui.PointerDown(0, onIcon);
    Ui.PointerUp(0, b->WorldRect().Center());
    EXPECT_EQ(TakeNotes(), "");

    // Two fingers press two buttons.
    Ui.PointerDown(0, onIcon);
    Ui.PointerDown(1, b->WorldRect().Center());
    Ui.PointerUp(0, onIcon);
    Ui.PointerUp(1, b->WorldRect().Center());
    EXPECT_EQ(TakeNotes(), "a:click b:click");

    a->SetEnabled(false);
    Tap(a);
    Tap(root->Find("icon"));
    EXPECT_EQ(TakeNotes(), "");
}

TEST_F(EventTest, AFingerThatSlidesOffAButtonLeavesIt)
{
    DocumentRoot* root = Open(Buttons);
    Element* a = root->Find("a");
    Note(a, EventKind::PointerEnter, "enter");
    Note(a, EventKind::PointerLeave, "leave");
    Ui.PointerDown(2, {20, 20});
    Ui.PointerMove(2, {150, 50});
    EXPECT_EQ(TakeNotes(), "a:enter");
    Ui.PointerMove(2, {150, 150});
    EXPECT_EQ(TakeNotes(), "a:leave");
}

TEST_F(EventTest, WhoCapturesAPointerGetsItAndLeavesNoClick)
{
    DocumentRoot* root = Open(Buttons);
    Element* sheet = root->Find("sheet");
    Note(root->Find("a"), EventKind::Click, "click");
    Note(sheet, EventKind::CaptureLost, "lost");
    sheet->On(
        EventKind::PointerMove, [sheet](UiEvent& event) { sheet->Capture(event.Pointer); }, Phase::Trickle);
    Ui.PointerDown(0, {20, 20});
    Ui.PointerMove(0, {30, 20});
    EXPECT_TRUE(sheet->HasCapture(0));
    Ui.PointerUp(0, {30, 20});
    EXPECT_EQ(TakeNotes(), "sheet:lost");
}

TEST_F(EventTest, AHandlerMayRemoveWhatIsClicked)
{
    DocumentRoot* root = Open(Buttons);
    const Ref<Element> sheet = root->Find("sheet");
    root->Find("a")->On(EventKind::Click, [&](UiEvent&) { root->Clear(); });
    Note(root, EventKind::Click, "click");
    Tap(root->Find("icon"));
    EXPECT_FALSE(sheet);
    EXPECT_EQ(TakeNotes(), ":click");
}

TEST_F(EventTest, AJobMayRemoveTheSheetAroundItAndGoOn)
{
    DocumentRoot* root = Open(Buttons);
    root->Find("sheet")->SetEnabled(false);
    auto* b = root->Find<Button>("b");
    b->After(0,
             [&]
             {
                 root->Clear();
                 b->SetText("on its own");
                 Notes.push_back(b->HasClass("ui-disabled") ? "still in it" : "free");
             });
    Frames(3);
    EXPECT_EQ(TakeNotes(), "free");
}

TEST_F(EventTest, PickingFollowsOrderTransformsAndClipping)
{
    DocumentRoot* root = Open(R"(<document>
        <element name="view" style="width: 100px; height: 100px; overflow: hidden">
            <element name="long" style="width: 100px; height: 300px; flex-shrink: 0"/></element>
        <element name="turned" style="position: absolute; left: 500px; top: 500px; width: 200px; height: 20px; rotate: 90deg"/>
        <element name="over" style="position: absolute; left: 40px; top: 40px; width: 20px; height: 20px"/>
    </document>)");
    const auto at = [&](float x, float y)
    {
        const Element* met = Ui.Pick({x, y});
        return met ? met->Name() : "";
    };
    EXPECT_EQ(at(10, 10), "long");
    EXPECT_EQ(at(50, 50), "over");
    root->Find("over")->Set(&Style::Scale, {0, 1});
    Frame();
    EXPECT_EQ(at(50, 50), "long") << "nobody meets what is scaled to nothing";
    root->Find("over")->Unset(&Style::Scale);
    Frame();
    EXPECT_EQ(at(10, 150), "");
    EXPECT_EQ(at(600, 590), "turned");
    EXPECT_EQ(at(520, 510), "");
    root->Find("view")->BringToFront();
    EXPECT_EQ(at(50, 50), "long");
}

TEST_F(EventTest, WhatIsPressedMayReachBeyondItsBox)
{
    DocumentRoot* root = Open(R"(<document><element name="sheet" style="width: 800px; height: 400px">
        <button name="near" class="far"><element name="icon" style="width: 20px; height: 20px"/></button>
        <element name="words" class="far" style="left: 400px"/></element></document>)",
                              ".far { position: absolute; left: 100px; top: 100px; width: 100px; height: 50px;"
                              "       --reach: 10px; --reach-right: 60px; }");
    Element* button = root->Find("near");
    Note(button, EventKind::Click, "click");
    const auto tap = [&](Vec2 at)
    {
        Ui.PointerDown(0, at);
        const bool looksPressed = button->HasClass("ui-active");
        Ui.PointerUp(0, at);
        return TakeNotes() == "near:click" && looksPressed;
    };
    for (const Vec2 beside : {Vec2{92, 125}, {150, 92}, {150, 158}, {258, 125}})
        EXPECT_TRUE(tap(beside)) << beside.X << ' ' << beside.Y;
    for (const Vec2 off : {Vec2{88, 125}, {150, 88}, {150, 162}, {262, 125}})
        EXPECT_FALSE(tap(off)) << off.X << ' ' << off.Y;
    EXPECT_EQ(button->WorldRect().Width, 100);
    EXPECT_EQ(Ui.Pick({395, 125})->Name(), "sheet") << "nobody can press the words";
}

TEST_F(EventTest, AThumbThatRollsOffAButtonMeansIt)
{
    DocumentRoot* root = Open(Buttons, "button:active { scale: 0.9; }");
    Element* a = root->Find("a");
    for (const char* const name : {"a", "b"})
        Note(root->Find(name), EventKind::Click, "click");
    const auto press = [&](Vec2 from, Vec2 to)
    {
        Ui.PointerDown(0, from);
        Frame();
        Ui.PointerMove(0, to);
        const bool looksPressed = a->HasClass("ui-active");
        Ui.PointerUp(0, to);
        const std::string notes = TakeNotes();
        EXPECT_EQ(looksPressed, notes == "a:click");
        Frame();
        return notes;
    };
    EXPECT_EQ(press({198, 50}, {198, 50}), "a:click") << "it shrinks away from the thumb";
    EXPECT_EQ(press({195, 50}, {215, 50}), "a:click");
    EXPECT_EQ(press({50, 95}, {50, 112}), "a:click") << "not of the button below";
    EXPECT_EQ(press({195, 50}, {225, 50}), "") << "off on purpose";

    Element* glass = root->Find("glass");
    Ui.PointerDown(0, {195, 50});
    glass->SetPickable(true); // a sheet came over it
    Ui.PointerUp(0, {205, 50});
    EXPECT_EQ(TakeNotes(), "");
}

TEST_F(EventTest, APointOfTheWorldIsFoundOnThePanel)
{
    Scene scene("test");
    const Camera& camera = scene.Add("eye").Add<Camera>();
    EXPECT_EQ(Ui.FromWorld(camera, {0, 0, 10}), (Vec2{960, 540}));
    const auto above = Ui.FromWorld(camera, {0, 2, 10});
    ASSERT_TRUE(above);
    EXPECT_NEAR(above->X, 960, 0.1f);
    EXPECT_LT(above->Y, 500);
    EXPECT_FALSE(Ui.FromWorld(camera, {0, 0, -10}));
}

TEST_F(EventTest, JobsRunInRealTimeWhileTheirElementIsOnAPanel)
{
    DocumentRoot* root = Open("<document><element name='x' style='display: none'/></document>");
    Element* x = root->Find("x");
    int once = 0;
    int often = 0;
    x->After(40, [] { throw InvalidOperationError("a slip"); });
    x->After(40, [&] { ++once; });
    const Job repeated = x->Every(
        50, [&] { ++often; }, 0);
    Frame(10);
    EXPECT_EQ(often, 0);
    Frame(10);
    EXPECT_EQ(often, 1);
    Frame(1000);
    EXPECT_EQ(often, 2) << "at most once a frame";
    EXPECT_EQ(once, 1);
    repeated.Pause();
    Frames(10);
    EXPECT_EQ(often, 2);
    repeated.RunIn(5);
    Frames(2);
    EXPECT_EQ(often, 3);

    const auto kept = x->Remove();
    Frames(10);
    EXPECT_EQ(often, 3);
    root->Add(kept);
    Frames(8);
    EXPECT_GT(often, 3);
    EXPECT_EQ(once, 1);
}

TEST_F(EventTest, GeometryEventsTellWhatMovedAndMayChangeTheLayout)
{
    DocumentRoot* root = Open(R"(<document><element style="flex-direction: row">
        <element name="a" style="width: 100px; height: 10px"/><element name="b" style="width: 100px; height: 10px"/>
        </element></document>)");
    Element* a = root->Find("a");
    Element* b = root->Find("b");
    Note(a, EventKind::GeometryChanged, "moved");
    b->On(EventKind::GeometryChanged,
          [&](UiEvent&)
          {
              Notes.push_back("b");
              b->Set(&Style::Width, a->LayoutRect().Width); // settles after one more round
          });
    a->Set(&Style::Width, 150);
    Frame();
    EXPECT_EQ(TakeNotes(), "a:moved b b");
    EXPECT_EQ(b->LayoutRect(), (Rect{150, 0, 150, 10}));

    a->Set(&Style::Display, Display::None);
    Frame();
    EXPECT_TRUE(std::isnan(a->WorldRect().Width));
    EXPECT_EQ(TakeNotes(), "b b");
    a->Unset(&Style::Display);
    Frame();
    EXPECT_EQ(a->LayoutRect().Width, 150);
    EXPECT_EQ(TakeNotes(), "a:moved b b");

    Phone::Turn(Phone::Orientation::LandscapeRight); // nothing moved but the camera
    Frame();
    EXPECT_EQ(TakeNotes(), "a:moved b");
    Phone::Turn(Phone::Orientation::LandscapeLeft);
    Frame();
    EXPECT_EQ(TakeNotes(), "a:moved b");
}

// ---- Controls

TEST_F(EventTest, ASliderFollowsTheFingerAndTellsOnlyNewValues)
{
    DocumentRoot* root =
        Open("<document><slider name='s' low='10' high='20' value='12' style='width: 200px'/></document>");
    auto* slider = root->Find<Slider>();
    EXPECT_EQ(slider->Value(), 12);
    Note(slider, EventKind::Changed, "changed");
    Ui.PointerDown(0, {100, 20});
    EXPECT_EQ(slider->Value(), 15);
    Ui.PointerMove(0, {900, 400});
    EXPECT_EQ(slider->Value(), 20);
    Ui.PointerMove(0, {950, 400});
    Ui.PointerUp(0, {950, 400});
    EXPECT_EQ(TakeNotes(), "s:changed s:changed");
    slider->SetValueSilently(-5);
    EXPECT_EQ(slider->Value(), 10);
    EXPECT_EQ(TakeNotes(), "");
}

TEST_F(EventTest, ATextFieldTakesLettersInputMethodsAndKeys)
{
    DocumentRoot* root =
        Open("<document><text-field name='f' max-length='6' placeholder='Ad'/><button name='b' text='x'/></document>");
    auto* field = root->Find<TextField>();
    const auto send = [&](InputEvent::Kind what, std::string text, int key = 0)
    {
        InputEvent event;
        event.What = what;
        event.Text = std::move(text);
        event.Key = key;
        Ui.Input({&event, 1}, {});
        Frame();
    };
    const auto shown = [&] { return field->Find<Label>()->Text(); };
    send(InputEvent::Kind::TextTyped, "lost");
    EXPECT_EQ(shown(), "Ad");

    Tap(field);
    EXPECT_TRUE(field->IsFocused());
    send(InputEvent::Kind::TextTyped, "Şığ");
    send(InputEvent::Kind::TextEditing, "ka"); // still being composed
    EXPECT_EQ(field->Value(), "Şığ");
    EXPECT_EQ(shown(), "Şığka");
    send(InputEvent::Kind::TextTyped, "か");
    send(InputEvent::Kind::KeyDown, "", Keys::Left);
    send(InputEvent::Kind::KeyDown, "", Keys::Backspace);
    EXPECT_EQ(field->Value(), "Şıか");
    send(InputEvent::Kind::TextTyped, "12345"); // only three fit
    EXPECT_EQ(field->Value(), "Şı123か");

    Note(field, EventKind::Submitted, "sent");
    send(InputEvent::Kind::KeyDown, "", Keys::Enter);
    EXPECT_EQ(TakeNotes(), "f:sent");
    Tap(root->Find("b"));
    EXPECT_FALSE(field->IsFocused());
}

TEST_F(EventTest, AFieldThatCantBeUsedHearsNoKeys)
{
    DocumentRoot* root = Open("<document><element><text-field/></element></document>");
    Element* group = root->Child(0);
    auto* field = root->Find<TextField>();
    const std::pair<std::function<void()>, std::function<void()>> ways[] = {
        {[&] { group->Set(&Style::Display, Display::None); }, [&] { group->Unset(&Style::Display); }},
        {[&] { group->SetEnabled(false); }, [&] { group->SetEnabled(true); }},
        {[&, kept = std::make_shared<std::shared_ptr<Element>>()]
         {
             *kept = field->Remove();
             group->Add(*kept);
         },
         [] {}},
    };
    for (const auto& [leave, comeBack] : ways)
    {
        field->Focus();
        leave();
        Frame();
        InputEvent typed;
        typed.What = InputEvent::Kind::TextTyped;
        typed.Text = "x";
        Ui.Input({&typed, 1}, {});
        Frame();
        EXPECT_EQ(field->Value(), "");
        EXPECT_FALSE(field->HasClass("ui-focus"));
        comeBack();
        Frame();
    }
}

class ScrollTest : public EventTest
{
protected:
    void SetUp() override
    {
        std::string rows;
        for (int i = 0; i < 20; ++i)
            rows += "<button class='row'/>";
        DocumentRoot* root = Open("<document><scroll name='list'>" + rows + "</scroll></document>",
                                  "scroll { width: 300px; height: 500px; } .row { height: 100px; flex-shrink: 0; }");
        List = root->Find<ScrollView>();
    }
    ScrollView* List = nullptr;
};

TEST_F(ScrollTest, CodeScrollsWithinTheContent)
{
    EXPECT_EQ(List->Count(), 20);
    List->SetOffset({0, 100000});
    EXPECT_EQ(List->Offset().Y, 1500);
    List->ScrollTo(List->Child(2));
    EXPECT_EQ(List->Offset().Y, 200);
    List->ScrollTo(List->Child(9));
    EXPECT_EQ(List->Offset().Y, 500);
    List->ScrollTo(List->Child(7));
    EXPECT_EQ(List->Offset().Y, 500) << "it is seen already";

    List->SetOffset({0, 100000});
    List->Add<Button>("", "row"); // the end moves with what was just added
    List->SetOffset({0, 100000});
    Frames(2);
    EXPECT_EQ(List->Offset().Y, 1600);
    List->Clear();
    Frames(2);
    EXPECT_EQ(List->Offset().Y, 0);

    List->SetOffset({0, 100000}); // of nothing, and its rows come a frame later
    Frame();
    for (int i = 0; i < 20; ++i)
        List->Add<Button>("", "row");
    List->SetOffset({0, 100000});
    Frames(3);
    EXPECT_EQ(List->Offset().Y, 1500);
}

TEST_F(ScrollTest, AFingerDragsWithMomentumAndLeavesNoClick)
{
    Note(List->Child(3), EventKind::Click, "click");
    Tap(List->Child(3));
    EXPECT_EQ(TakeNotes(), ":click");
    Ui.PointerDown(0, {100, 350});
    Ui.PointerMove(0, {104, 330}); // a thumb rolls as it leaves the glass
    Ui.PointerUp(0, {104, 330});
    EXPECT_EQ(TakeNotes(), ":click");
    EXPECT_EQ(List->Offset().Y, 0);

    Ui.PointerDown(0, {100, 350});
    for (int i = 1; i <= 6; ++i)
    {
        Ui.PointerMove(0, {100, 350 - 20.0f * static_cast<float>(i)});
        Frame();
    }
    EXPECT_EQ(List->Offset().Y, 100) << "the first of its way could still have been a tap";
    Ui.PointerUp(0, {100, 230});
    Frames(60);
    const float glided = List->Offset().Y;
    EXPECT_GT(glided, 300);
    EXPECT_LT(glided, 700);
    EXPECT_EQ(TakeNotes(), "");

    // Whoever stops a gliding list means no row; from then on a tap is one again.
    List->SetOffset({});
    Ui.PointerDown(0, {100, 350});
    for (int i = 1; i <= 4; ++i)
    {
        Ui.PointerMove(0, {100, 350 - 40.0f * static_cast<float>(i)});
        Frame();
    }
    Ui.PointerUp(0, {100, 190});
    Frames(3);
    for (Element* row : List->All("row"))
    {
        Note(row, EventKind::PointerDown, "down");
        Note(row, EventKind::Click, "click");
    }
    const float stopped = List->Offset().Y;
    Ui.PointerDown(0, {100, 250});
    Frames(10);
    Ui.PointerUp(0, {100, 250});
    Frames(10);
    EXPECT_EQ(List->Offset().Y, stopped);
    EXPECT_EQ(TakeNotes(), "");
    Ui.PointerDown(0, {100, 250});
    Ui.PointerUp(0, {100, 250});
    EXPECT_EQ(TakeNotes(), ":down :click");

    // A flick may begin and end within one frame.
    List->SetOffset({});
    Ui.PointerDown(0, {100, 350});
    Ui.PointerMove(0, {100, 300});
    Ui.PointerUp(0, {100, 300});
    Frames(60);
    EXPECT_GT(List->Offset().Y, 150);

    // Beyond the end it gives way, and springs back.
    List->SetOffset({});
    Ui.PointerDown(0, {100, 100});
    Ui.PointerMove(0, {100, 120});
    Ui.PointerMove(0, {100, 220});
    Frame();
    EXPECT_GT(List->Content()->WorldRect().Y, 20);
    EXPECT_EQ(List->Offset().Y, 0);
    Ui.PointerUp(0, {100, 220});
    Frame();
    TakeNotes();
    Tap(List->Child(1));
    EXPECT_EQ(TakeNotes(), "") << "the row was still on its way";
    Frames(90);
    EXPECT_EQ(List->Content()->WorldRect().Y, 0);

    // A mouse that left it with the button down doesn't drag it when it comes back without.
    Ui.PointerDown(0, {290, 250});
    Ui.PointerMove(0, {600, 250});
    Ui.PointerUp(0, {600, 250});
    Ui.PointerMove(0, {280, 200});
    Ui.PointerMove(0, {280, 100});
    EXPECT_EQ(List->Offset().Y, 0);
}
}
}

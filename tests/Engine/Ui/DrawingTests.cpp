#include "UiTest.h"

#include "Base/Files.h"
#include "Base/Format.h"
#include "Engine/Application.h"
#include "Engine/Input/Codes.h"
#include "Engine/Ui/BoxOutline.h"
#include "Engine/Ui/Image.h"
#include "Engine/Ui/Mesh.h"
#include "Engine/Ui/Painter.h"
#include "Engine/Ui/TextLayout.h"
#include "TestSupport.h"

namespace Tornik::Ui
{
namespace
{
// ---- Texts

constexpr const char* Fonts[] = {"TornikDisplay", "TornikLogo", "TornikNumbers",
                                 "TornikComic",   "TornikExo",  "TornikText"};

// To find the fonts for one more size takes as long as a frame.
TEST(Text, EverySizeHasTheSameFonts)
{
    std::vector<Letter> letters;
    for (const float size : {20.0f, 37.5f, 120.0f})
    {
        Style style;
        style.FontSize = size;
        EXPECT_TRUE(TextLayout("A", style, false).Spell({}, letters));
        EXPECT_EQ(letters.back().Font, letters.front().Font) << size;
    }
}

TEST(Text, EveryFaceShowsAllLettersAndSignsOfTheGame)
{
    for (const char* font : Fonts)
    {
        Style style;
        style.FontFamily = font;
        const TextLayout layout("İıŞşĞğÇçÖöÜüÂâÎîÛû ÐðÞþÆæØøÅåÉéÑñ áíóúý ×○□△↑↓→ ·•…–—−‹›’‘“” ★✓≈±°²′%", style, false);
        EXPECT_EQ(layout.MissingLetters(), 0) << font;

        const FontFace face = FaceOf(style);
        EXPECT_EQ(face.Name, font);
        EXPECT_GT(face.CapLine, face.PointSize * 0.5f) << font;
        EXPECT_GT(face.AscentLine, face.CapLine) << font;
        EXPECT_LT(face.DescentLine, 0) << font;
    }
}

TEST(Image, IsReadAgainAfterItsMemoryWasGivenBack)
{
    const auto picture = Image::Find("ui/places/alpler.jpg");
    const int width = picture->Width();
    ASSERT_GT(width, 0);
    Image::ForgetFiles();
    EXPECT_FALSE(picture->IsRead());
    EXPECT_EQ(picture->Width(), width);
}

TEST(Text, AWidestWordIsAsWideAsTheTextThatIsBrokenEverywhere)
{
    for (const char* font : Fonts)
        for (const char* text : {"Sıradaki yarış başlıyor", "bir", "3-2 önde, 1.250 m!", "satır\nsonu uzunca",
                                 "AVAVA To. Te", "önde boşluk", "x/y/zzz 👩‍🚀 ok", "日本語のテキスト"})
        {
            Style style;
            style.FontFamily = font;
            EXPECT_NEAR(TextLayout(text, style, false, INFINITY).WidestWord(),
                        TextLayout(text, style, false, 0).Size().X, 0.02f)
                << font << ": " << text;
        }
}

using TextTest = UiTest;

TEST_F(TextTest, TextIsMeasuredFreeAtMostAndExactly)
{
    auto* label = Open("<document><label text='x' style='font-size: 40px'/></document>")->Find<Label>();
    const std::string text = "Sıradaki yarış başlıyor";
    const Vec2 free = label->MeasureFree(text);
    const Vec2 broken = label->MeasureAtMost(text, free.X * 0.8f);
    EXPECT_LE(broken.X, free.X * 0.8f);
    EXPECT_NEAR(broken.Y, free.Y * 2, 0.1f);
    EXPECT_EQ(label->MeasureAtMost(text, free.X), free);
    EXPECT_EQ(label->MeasureExactly(text, 900), (Vec2{900, free.Y}));
    EXPECT_EQ(label->MeasureFree(" ").Y, free.Y) << "a blank keeps the height of its line";
    EXPECT_NEAR(label->MeasureFree("bir\niki").Y, free.Y * 2, 0.1f);
}

TEST_F(TextTest, OnlyALabelThatAsksForItReadsMarks)
{
    auto* label = Open("<document><label text='x'/></document>")->Find<Label>();
    const std::string name = "<b>Kral</b> <3 <color=#FF0000>!</color>";
    const float plain = label->MeasureFree(name).X;
    label->SetMarkup(true);
    const float marked = label->MeasureFree(name).X;
    EXPECT_LT(marked, plain * 0.5f);
    EXPECT_GT(marked, label->MeasureFree("Kral <").X) << "what is no mark is text";
}

TEST_F(TextTest, ATextShrinksToFitButNotBelowItsLeast)
{
    auto* label = Open("<document><label text='Gözübüyükoğulları' style='--fit-min: 20; font-size: 40px; white-space: "
                       "nowrap'/></document>")
                      ->Find<Label>();
    EXPECT_EQ(label->ShownFontSize(), 40);
    const float natural = label->MeasureFree(label->Text()).X;
    label->Set(&Style::Width, natural * 0.75f);
    Frame();
    EXPECT_NEAR(label->ShownFontSize(), 30, 1);
    label->Set(&Style::Width, natural * 0.2f);
    Frame();
    EXPECT_EQ(label->ShownFontSize(), 20);
}

// ---- Pictures of what is drawn

class DrawingTest : public testing::Test
{
protected:
    static constexpr int Width = 960; // half a pixel a unit
    static constexpr int Height = 540;

    void SetUp() override
    {
        App.AddPart(Ui);
        Root = Ui.Open(std::make_shared<DocumentRoot>());
    }
    void TearDown() override { App.RemovePart(Ui); }

    Element* Box(const Rect& place, std::string_view style)
    {
        auto* box = Root->Add<Element>();
        box->SetStyle("position: absolute;");
        box->SetStyle(style);
        box->Set(&Style::Left, place.X);
        box->Set(&Style::Top, place.Y);
        box->Set(&Style::Width, place.Width);
        box->Set(&Style::Height, place.Height);
        return box;
    }
    // A blue mesh, 200 units wide and high.
    static void BuildSquare(Mesh& mesh)
    {
        for (const Vec2 corner : {Vec2{0, 0}, Vec2{200, 0}, Vec2{200, 200}, Vec2{0, 200}})
            mesh.Vertices.push_back({corner, {0, 0, 255, 255}, {}});
        mesh.Indices = {0, 1, 2, 2, 3, 0};
    }
    void Show()
    {
        App.RunFrame();
        Shown = App.Capture();
    }
    // The colour at a point in panel units, as RRGGBB.
    [[nodiscard]] std::string At(float x, float y) const
    {
        const Color32 c = Shown.At(static_cast<int>(x / 2), static_cast<int>(y / 2));
        return Format("{0:X2}{1:X2}{2:X2}", int(c.R), int(c.G), int(c.B));
    }

    Application App{{.Width = Width, .Height = Height, .OffScreen = true}};
    Panel Ui;
    DocumentRoot* Root = nullptr;
    Picture Shown;
};

TEST_F(DrawingTest, BoxesHaveColoursBordersCornersAndOpacity)
{
    Box({100, 100, 200, 100}, "background-color: #FF0000; border: 10px #00FF00; border-bottom-color: #0000FF");
    Box({400, 100, 200, 200}, "background-color: #FFFFFF; border: 20px #FF0000; border-radius: 100px");
    Box({700, 100, 200, 100}, "opacity: 0.5")
        ->Add<Element>()
        ->SetStyle("background-color: #FFFFFF; opacity: 0.5; height: 100%");
    Box({1000, 100, 200, 100}, "background-color: #FFFFFF; visibility: hidden");
    Box({1300, 100, 200, 100}, "background-color: #00FF00; rotate: 90deg");
    Box({200, 500, 1600, 1600}, "background-color: #FFFFFF; border: 40px #FF0000; border-radius: 800px; "
                                "border-left-color: #0000FF");
    Show();
    EXPECT_EQ(At(200, 150), "FF0000");
    EXPECT_EQ(At(200, 104), "00FF00");
    EXPECT_EQ(At(104, 150), "00FF00");
    EXPECT_EQ(At(200, 196), "0000FF");
    EXPECT_EQ(At(98, 150), "000000");
    EXPECT_EQ(At(500, 200), "FFFFFF");
    EXPECT_EQ(At(500, 110), "FF0000");
    EXPECT_EQ(At(415, 115), "000000") << "outside the round corner";
    EXPECT_EQ(At(800, 150), "404040");
    EXPECT_EQ(At(1100, 150), "000000");
    EXPECT_EQ(At(1400, 70), "00FF00");
    EXPECT_EQ(At(1320, 150), "000000");
    EXPECT_EQ(At(1000, 520), "FF0000");
    EXPECT_EQ(At(1000, 560), "FFFFFF");
    EXPECT_EQ(At(270, 1000), "0000FF");
    EXPECT_EQ(At(300, 700), "000000");
    EXPECT_EQ(At(1000, 490), "000000");
}

TEST_F(DrawingTest, ClippingFollowsRoundCorners)
{
    Element* view = Box({100, 100, 200, 200}, "overflow: hidden; border-radius: 100px");
    view->Add<Element>()->SetStyle("background-color: #FF0000; width: 400px; height: 400px; flex-shrink: 0");
    Show();
    EXPECT_EQ(At(200, 200), "FF0000");
    EXPECT_EQ(At(200, 104), "FF0000");
    EXPECT_EQ(At(110, 110), "000000");
    EXPECT_EQ(At(320, 200), "000000");

    // The little that is left in a bar with ends as round as can be.
    Element* bar = Box({100, 400, 400, 60}, "overflow: hidden; border-radius: 30px; background-color: #0000FF");
    bar->Add<Element>()->SetStyle("background-color: #FF0000; width: 10%; height: 100%");
    Show();
    EXPECT_EQ(At(120, 430), "FF0000");
    EXPECT_EQ(At(104, 404), "000000");
    EXPECT_EQ(At(160, 430), "0000FF");

    Element* lens = Box({600, 100, 400, 400}, "overflow: hidden; border-radius: 200px");
    lens->Add<Element>()->SetStyle("position: absolute; inset: -400px; border-radius: 50%; border: 550px #00FF00");
    Show();
    EXPECT_EQ(At(800, 110), "00FF00");
    EXPECT_EQ(At(610, 110), "000000");
}

// Where two round corners meet, rounding differs with the place and the window's height.
TEST(Outline, ARoundOneHoldsAWholePictureWhereverItLies)
{
    const Edges border{3.8f, 3.8f, 3.8f, 3.8f};
    const Rect box = Inset({0, 0, 76, 76}, border);
    const Radii radii = Radii{{{38, 38}, {38, 38}, {38, 38}, {38, 38}}}.Inside(border);
    for (const int height : {720, 777, 900, 1013, 1157, 2160})
        for (float x = 0; x < 1920; x += 7.5f)
        {
            const float scale = static_cast<float>(height) / 1080;
            const Affine place{scale, 0, 0, scale, x * scale, x / 2 * scale};
            const Outline mask = Widened(OutlineOf(box, radii, StepsFor(radii, place), place), -0.5f);
            const Rect seen = BoundsOf(Clipped(OutlineOf(box, place), mask));
            EXPECT_NEAR(seen.Width, box.Width * scale - 1, 0.01f) << x << " at " << height;
            EXPECT_NEAR(seen.Height, box.Height * scale - 1, 0.01f) << x << " at " << height;
        }
}

TEST_F(DrawingTest, PicturesAreStretchedFittedAndSliced)
{
    // Red corners, green edges, a blue middle.
    Picture picture(30, 30);
    for (int y = 0; y < 30; ++y)
        for (int x = 0; x < 30; ++x)
        {
            const int ends = (x < 10 || x >= 20) + (y < 10 || y >= 20);
            picture.At(x, y) = ends == 2   ? Color32{255, 0, 0, 255}
                               : ends == 1 ? Color32{0, 255, 0, 255}
                                           : Color32{0, 0, 255, 255};
        }
    Image::Register(Image::FromPicture("test_frame", picture));
    Box({100, 100, 600, 300}, "background-image: url('test_frame'); slice: 10; slice-scale: 2");
    Box({800, 100, 300, 600}, "background-image: url(test_frame); background-size: contain");
    Box({1200, 100, 300, 600}, "background-image: url(test_frame); background-size: cover");
    Box({1600, 100, 160, 600}, "background-image: url(ui/news/sezon.svg); background-size: contain"); // 16 to 9
    Show();
    EXPECT_EQ(At(110, 110), "FF0000");
    EXPECT_EQ(At(130, 110), "00FF00");
    EXPECT_EQ(At(130, 130), "0000FF");
    EXPECT_EQ(At(690, 390), "FF0000");
    EXPECT_EQ(At(950, 150), "000000");
    EXPECT_EQ(At(810, 260), "FF0000");
    EXPECT_EQ(At(950, 400), "0000FF");
    EXPECT_EQ(At(1350, 110), "00FF00");
    EXPECT_EQ(At(1350, 400), "0000FF");
    EXPECT_EQ(At(1680, 340), "000000");
    EXPECT_NE(At(1680, 370), "000000");
}

TEST_F(DrawingTest, ElementsPaintAndBuildMeshes)
{
    float angle = 180;
    Element* ring = Box({100, 100, 200, 200}, "color: #00FF00");
    ring->OnPaint(
        [&](Painter& painter)
        {
            painter.StrokeColor = ring->Resolved().Color;
            painter.LineWidth = 40;
            painter.Arc({100, 100}, 80, -90, angle - 90); // from the top, clockwise
            painter.Stroke();
            painter.BeginPath(); // beyond its own box
            painter.FillColor = Color::FromHex(0xFF0000);
            painter.RoundedRect({300, 0, 100, 100}, 10);
            painter.Fill();
        });
    Box({700, 100, 10, 10}, "opacity: 0.5")->OnMesh(BuildSquare);
    Show();
    EXPECT_EQ(At(280, 200), "00FF00");
    EXPECT_EQ(At(120, 200), "000000");
    EXPECT_EQ(At(450, 150), "FF0000");
    EXPECT_EQ(At(800, 200), "000080");

    // A drawing larger than a tile has no seams, even when it is scaled.
    Element* road = Box({0, 700, 1500, 100}, "scale: 1.3; transform-origin: 0 0");
    road->OnPaint(
        [](Painter& painter)
        {
            painter.FillColor = Color::White();
            painter.RoundedRect({0, 0, 3000, 100}, 0);
            painter.Fill();
        });
    Show();
    for (int x = 4; x < 1900; x += 2)
        ASSERT_EQ(At(static_cast<float>(x), 760), "FFFFFF") << x;

    angle = 360;
    ring->Repaint();
    Show();
    EXPECT_EQ(At(120, 200), "00FF00");
    EXPECT_EQ(Ui.LastWork().Painted, 1);
}

// What lies under a part of it isn't seen through that part, in whatever groups it is.
TEST_F(DrawingTest, AGroupFadesAsOnePicture)
{
    const auto card = [this](float x, std::string_view style)
    {
        Element* group = Box({x, 100, 200, 200}, style);
        group->Add<Element>()->SetStyle(
            "position: absolute; inset: 0; background-color: #FF0000; border: 20px #0000FF");
        group->Add<Element>()->SetStyle("position: absolute; inset: 60px; background-color: #FFFFFF");
        return group;
    };
    card(100, "opacity: 0.5");
    card(200, "opacity: 0.5"); // over the half of the other
    Element* outer = card(600, "opacity: 0.5; overflow: hidden; border-radius: 100px");
    Element* inner = outer->Add<Element>();
    inner->SetStyle("position: absolute; left: 60px; top: 60px; width: 40px; height: 40px; opacity: 0.5; "
                    "background-color: #000000; border: 5px #000000");
    Show();
    EXPECT_EQ(At(110, 200), "000080");
    EXPECT_EQ(At(150, 200), "800000");
    EXPECT_EQ(At(190, 200), "808080");
    EXPECT_EQ(At(230, 200), "C04040") << "half red over half white";
    EXPECT_EQ(At(730, 200), "808080");
    EXPECT_EQ(At(680, 180), "404040");
    EXPECT_EQ(At(605, 105), "000000");
    const int steps = Ui.LastWork().Steps;

    // A frame without changes, one with a size of its own, and then one thing that needs no page.
    const Picture before = Shown;
    Show();
    EXPECT_EQ(Shown.Pixels, before.Pixels);
    outer->Parent()->Clear();
    Box({100, 100, 200, 200}, "background-color: #FFFFFF; opacity: 0.5");
    Box({300, 100, 200, 200}, "background-color: #FFFFFF");
    Show();
    EXPECT_EQ(At(150, 200), "808080");
    EXPECT_LT(Ui.LastWork().Steps, steps);
}

TEST_F(DrawingTest, CornersAreRoundAsFarAsTheyAreAndNoFurther)
{
    Box({100, 100, 400, 200}, "background-color: #FFFFFF; border-radius: 50%");
    Box({600, 100, 400, 400}, "background-color: #FFFFFF; border: 10px #FF0000; border-radius: 100px; "
                              "border-top-left-radius: 0");
    Element* turned = Box({1200, 200, 200, 200}, "overflow: hidden; rotate: 45deg");
    turned->Add<Element>()->SetStyle("background-color: #FFFFFF; width: 600px; height: 600px; flex-shrink: 0; "
                                     "position: absolute; left: -200px; top: -200px");
    Element* round = Box({1500, 100, 200, 200}, "overflow: hidden; border-radius: 100px");
    round->Add<Element>()->OnMesh(BuildSquare);
    Show();
    EXPECT_EQ(At(300, 104), "FFFFFF");
    EXPECT_EQ(At(180, 125), "FFFFFF") << "an ellipse, not two half discs";
    EXPECT_EQ(At(120, 120), "000000");
    for (const float along : {14.0f, 20.0f, 60.0f})
        EXPECT_EQ(At(600 + along, 112), "FFFFFF") << along;
    EXPECT_EQ(At(604, 104), "FF0000");
    EXPECT_EQ(At(1300, 180), "FFFFFF");
    EXPECT_EQ(At(1210, 210), "000000");
    EXPECT_EQ(At(1600, 110), "0000FF");
    EXPECT_EQ(At(1510, 110), "000000");
}

TEST_F(DrawingTest, ABorderLiesOverThePictureBehindIt)
{
    Image::Register(Image::FromPicture("test_blue", Picture(8, 8, {0, 0, 255, 255})));
    Box({100, 100, 200, 100}, "background-image: url(test_blue); border: 20px #FF0000; border-radius: 40px");
    Box({400, 100, 200, 100}, "background-image: url(test_blue); border: 20px #FF0000; slice: 2");
    Show();
    for (const float x : {100.0f, 400.0f})
    {
        EXPECT_EQ(At(x + 10, 150), "FF0000");
        EXPECT_EQ(At(x + 18, 150), "FF0000");
        EXPECT_EQ(At(x + 22, 150), "0000FF");
    }
    EXPECT_EQ(At(102, 102), "000000");
}

TEST_F(DrawingTest, LettersAreDrawnWhereverTheyReach)
{
    const auto isWritten = [this](const Rect& area)
    {
        for (float y = area.Y; y < area.Bottom(); y += 2)
            for (float x = area.X; x < area.Right(); x += 2)
                if (At(x, y) == "FFFFFF")
                    return true;
        return false;
    };
    const std::string look = "color: #FFFFFF; font-size: 60px; white-space: nowrap;";
    Root->Add<Label>("MMMMMMMM")->SetStyle(look + "position: absolute; left: -200px; top: 100px; width: 150px");
    Root->Add<Label>("MMMM")->SetStyle(look + "position: absolute; left: 300px; top: 300px; width: 0; height: 0");
    auto* field = Root->Add<TextField>();
    field->SetStyle(look + "position: absolute; left: 100px; top: 500px; width: 300px; height: 80px");
    field->Focus();
    field->SetValue(std::string(40, 'M'));
    Show();
    Show();
    EXPECT_TRUE(isWritten({10, 100, 80, 80}));
    EXPECT_TRUE(isWritten({310, 300, 80, 80}));
    EXPECT_TRUE(isWritten({120, 510, 200, 60}));
    EXPECT_FALSE(isWritten({420, 500, 200, 80}));

    Root->Add<Label>("W")->SetStyle("position: absolute; top: -3500px; color: #FFFFFF; font-size: 6000px");
    Show();
    EXPECT_TRUE(isWritten({700, 0, 1200, 1000})) << "a letter larger than any page";
}

TEST_F(DrawingTest, APartOfAFieldIsSelectedCutAndPasted)
{
    auto* field = Root->Add<TextField>();
    field->SetStyle("position: absolute; left: 100px; top: 100px; width: 600px; height: 80px; font-size: 40px");
    field->SetValue("bir iki 👩‍🚀👍🏽 üç");
    const auto press = [&](int key, int modifiers = 0)
    {
        InputEvent event;
        event.What = InputEvent::Kind::KeyDown;
        event.Key = key;
        event.Modifiers = modifiers;
        Ui.Input({&event, 1}, {});
        Show();
    };
    constexpr int shift = 1; // as SDL counts them
    constexpr int control = 64;
    constexpr int rightAlt = 512;
    field->Focus();
    press(Keys::Home);
    for (int i = 0; i < 8; ++i)
        press(Keys::Right);
    press(Keys::Right, shift);
    EXPECT_EQ(field->Selected(), "👩‍🚀");
    press(Keys::Right, shift);
    EXPECT_EQ(field->Selected(), "👩‍🚀👍🏽");
    press(Keys::X, control);
    EXPECT_EQ(field->Value(), "bir iki  üç");
    press(Keys::End);
    press(Keys::V, control);
    EXPECT_EQ(field->Value(), "bir iki  üç👩‍🚀👍🏽");
    press(Keys::Backspace);
    EXPECT_EQ(field->Value(), "bir iki  üç👩‍🚀");
    press(Keys::A, control);
    EXPECT_EQ(field->Selected(), field->Value());
    press(Keys::Left);
    EXPECT_EQ(field->Selected(), "");
    press(Keys::A, control | rightAlt);
    EXPECT_EQ(field->Selected(), "") << "a sign is written like this";

    // By mouse from letter to letter, by finger with a second tap on a word.
    const auto at = [&](std::string_view before) {
        return Vec2{116 + field->Find<Label>()->MeasureFree(before).X + 1, 140};
    };
    const auto point = [&](InputEvent::Kind what, Vec2 place, bool isTouch)
    {
        InputEvent event;
        event.What = what;
        event.Position = Ui.ToPixels(place);
        event.IsTouch = isTouch;
        Ui.Input({&event, 1}, {});
        Show();
    };
    point(InputEvent::Kind::PointerDown, at("b"), false);
    point(InputEvent::Kind::PointerMove, at("bir i"), false);
    EXPECT_EQ(field->Selected(), "ir i");
    EXPECT_NE(At(at("bir").X, 120), "000000");
    point(InputEvent::Kind::PointerUp, at("bir i"), false);
    for (int i = 0; i < 60; ++i)
        App.RunFrame();
    for (int tap = 0; tap < 2; ++tap)
    {
        point(InputEvent::Kind::PointerDown, at("bir i"), true);
        EXPECT_EQ(field->Selected(), tap == 0 ? "" : "iki");
        point(InputEvent::Kind::PointerUp, at("bir i"), true);
    }

    // A long text begins at its beginning again when the field is left, and stays where it is when it is pressed.
    const float begin = field->Find<Label>()->WorldRect().X;
    field->SetValue("a text that is a good deal longer than there is room for in this field");
    Show();
    EXPECT_LT(field->Find<Label>()->WorldRect().X, begin);
    field->Blur();
    Show();
    EXPECT_EQ(field->Find<Label>()->WorldRect().X, begin);
    point(InputEvent::Kind::PointerDown, at("a te"), true);
    Show();
    EXPECT_EQ(field->Find<Label>()->WorldRect().X, begin);
    point(InputEvent::Kind::PointerUp, at("a te"), true);

    field->SetMaxLength(4);
    field->SetValue("ab");
    field->Focus();
    InputEvent typed;
    typed.What = InputEvent::Kind::TextTyped;
    typed.Text = "c👩‍🚀";
    Ui.Input({&typed, 1}, {});
    Show();
    EXPECT_EQ(field->Value(), "abc") << "half of the sign would be another one";
}

// Whatever was painted lies on few pages, so it is drawn in few steps: also after the window changed its size, and when
// what kept changing has come to rest.
TEST_F(DrawingTest, ManyPaintingsTakeFewSteps)
{
    std::vector<Element*> dials;
    for (int i = 0; i < 60; ++i)
    {
        const auto x = static_cast<float>(i % 10 * 100);
        Element* dial = Box({x, static_cast<float>(i / 10 * 100), 80, 80}, "color: #FFFFFF");
        dial->OnPaint([](Painter& painter) { painter.Arc({40, 40}, 30, 0, 360), painter.Fill(); });
        dial->Add<Label>(Format("{0}", i));
        dials.push_back(dial);
    }
    const auto disc = Image::Drawn("disc", [](Painter& painter, Vec2 size)
                                   { painter.Arc(size * 0.5f, size.X / 2, 0, 360), painter.Fill(); });
    for (const float size : {50.0f, 100.0f, 200.0f}) // one of them is as many pixels as another was
        Box({size * 2, 700, size, size}, "background-color: #FFFFFF")->Set(&Style::BackgroundImage, disc);
    Ui.Draw(2 * Width, 2 * Height);
    Show();
    EXPECT_EQ(At(590, 800), "000000") << "the disc of 200 units";
    const int steps = Ui.LastWork().Steps;
    const Picture before = Shown;
    EXPECT_LE(steps, 3);
    for (int width = 2 * Width; width >= Width / 2; width -= 40)
        Ui.Draw(width, width * Height / Width);
    Show();
    EXPECT_EQ(Ui.LastWork().Steps, steps);
    EXPECT_EQ(Shown.Pixels, before.Pixels);

    for (int frame = 0; frame < 10; ++frame)
    {
        for (std::size_t i = 0; i < dials.size(); i += 2)
            dials[i]->Repaint();
        Show();
    }
    for (int frame = 0; frame < 300; ++frame)
    {
        dials[1]->Set(&Style::Translate, {static_cast<float>(frame % 2), 0});
        App.RunFrame();
    }
    EXPECT_EQ(Ui.LastWork().Steps, steps);
}

TEST_F(DrawingTest, AFrameWithoutChangesDrawsTheSameWithoutWork)
{
    auto* label = Root->Add<Label>("123", "");
    label->SetStyle("font-size: 100px; color: #FFFFFF; background-color: #FF0000");
    Show();
    const Picture before = Shown;
    Show();
    EXPECT_EQ(Shown.Pixels, before.Pixels);
    EXPECT_FALSE(Ui.LastWork().Redrawn);
    EXPECT_EQ(Ui.LastWork().Painted, 0);

    for (int i = 0; i < 10; ++i)
    {
        label->SetText(Format("{0}", i));
        Show();
        EXPECT_EQ(Ui.LastWork().Painted, 1);
    }
    EXPECT_NE(Shown.Pixels, before.Pixels);
    label->SetText("123");
    Show();
    EXPECT_EQ(Shown.Pixels, before.Pixels);
}

// After a while, so much becomes one picture.
TEST_F(DrawingTest, AFullScreenLooksTheSameForAsLongAsItStays)
{
    for (int i = 0; i < 300; ++i)
        Box({static_cast<float>(i % 20 * 90), static_cast<float>(i / 20 * 60), 100, 50},
            "background-color: rgba(255, 0, 0, 0.5); border: 4px rgba(0, 255, 0, 0.3); border-radius: 10px")
            ->Add<Label>("Deniz");
    Element* fading = Box({300, 300, 400, 200}, "background-color: #FFFFFF; border: 20px #0000FF; opacity: 0.5");
    Show();
    const Picture before = Shown;
    for (int i = 0; i < 100; ++i)
        App.RunFrame();
    Show();
    EXPECT_EQ(Shown.Pixels, before.Pixels);
    fading->Remove();
    Show();
    EXPECT_NE(Shown.Pixels, before.Pixels);
}

// A whole screen of the game, as its documents and the shared style sheet describe it.
TEST_F(DrawingTest, AResultsScreenFitsOnEveryPhone)
{
    std::vector<std::string> logged;
    const Subscription log = Log::Listen([&](Log::Level, const std::string& line) { logged.push_back(line); });
    const auto fixture = [](const char* name)
    { return Files::ReadText(Tests::SourceFile(std::string("tests/Engine/Ui/Fixtures/") + name)); };
    const auto document = Document::Parse(fixture("Results.xml"), "Results.xml")->Create();
    auto screen = std::make_shared<DocumentRoot>(
        StyleSheets{StyleSheet::Load("ui/Kit.css"), StyleSheet::Parse(fixture("Results.css"), "Results.css")});
    while (document->Count() > 0)
        screen->Add(document->Child(0)->Remove());
    Ui.Open(screen);
    Show();
    EXPECT_TRUE(logged.empty()) << logged.front();

    for (const Vec2 pixels : {Vec2{1920, 1080}, Vec2{2340, 1080}, Vec2{1024, 768}})
    {
        Ui.Resize(static_cast<int>(pixels.X), static_cast<int>(pixels.Y));
        Ui.Update();
        for (const TextElement* text : screen->All<TextElement>())
        {
            const Rect content = text->ContentRect();
            const bool mayBeCut = text->Resolved().TextOverflow == TextOverflow::Ellipsis;
            EXPECT_TRUE(mayBeCut || text->MeasureFree(text->Text()).X <= content.Width + 0.5f) << text->Text();
            EXPECT_LE(text->MeasureFree("Ğ").Y, content.Height + 0.5f) << text->Text();
            const Rect place = text->WorldRect();
            EXPECT_TRUE(place.X >= 0 && place.Right() <= Ui.Size().X && place.Bottom() <= Ui.Size().Y) << text->Text();
        }
    }
    Show();
    const Rect button = screen->Find("again")->WorldRect();
    EXPECT_EQ(At(button.X + 40, button.Center().Y), "F0604D");
}
}
}

#include "UiTest.h"

#include "Engine/Ui/Image.h"

namespace Tornik::Ui
{
namespace
{
using StyleTest = UiTest;
using testing::Values;

constexpr std::string_view Card = R"(<document>
    <element name="card" class="card card--on"><label name="text" class="big"/><element><button name="deep" class="btn"/></element></element>
</document>)";

TEST_F(StyleTest, TheHeavierAndThenTheLaterRuleWins)
{
    const struct
    {
        const char* Sheet;
        const char* Element;
        float Opacity;
    } cases[] = {
        {"label { opacity: 0.5; }", "text", 0.5f},
        {".big { opacity: 0.5; } label { opacity: 0.2; }", "text", 0.5f},
        {"#text { opacity: 0.5; } .big { opacity: 0.2; }", "text", 0.5f},
        {".big { opacity: 0.2; } .big { opacity: 0.5; }", "text", 0.5f},
        {".card.card--on { opacity: 0.5; } .card { opacity: 0.2; }", "card", 0.5f},
        {".card.card--off { opacity: 0.5; }", "card", 1},
        {".card .btn { opacity: 0.5; } .btn { opacity: 0.2; }", "deep", 0.5f},
        {"label .btn, .nobody { opacity: 0.5; }", "deep", 1},
        {".nobody, .card--on * { opacity: 0.5; }", "deep", 0.5f},
        {"/* .big { opacity: 0.1; } */ .big { opacity: 50%; }", "text", 0.5f},
    };
    for (const auto& test : cases)
        EXPECT_EQ(Open(Card, test.Sheet)->Find(test.Element)->Resolved().Opacity, test.Opacity) << test.Sheet;
    EXPECT_TRUE(Logged.empty()) << Logged.front();
}

TEST_F(StyleTest, ValuesAreInheritedOverriddenAndGivenBack)
{
    DocumentRoot* root = Open(Card, R"(
        :root { --ink: #2B1E33; --edge: 5px var(--ink); --fit-min: 20; color: var(--ink); }
        .card { border: var(--edge); border-top-width: 0; margin: 1px 2px 3px; width: 40%; }
        .big { font-size: 40px; --ring-fill: #FF8000; background-color: var(--none, white); })");
    const Element* card = root->Find("card");
    Element* text = root->Find("text");
    EXPECT_EQ(root->Find("deep")->Resolved().Color, Color::FromHex(0x2B1E33));
    EXPECT_EQ(card->Resolved().BorderLeftColor, Color::FromHex(0x2B1E33));
    EXPECT_EQ(card->Border().Left, 5);
    EXPECT_EQ(card->Border().Top, 0);
    EXPECT_EQ(card->Margin().Left, 2);
    EXPECT_EQ(card->Margin().Bottom, 3);
    EXPECT_EQ(card->LayoutRect().Width, 768);
    EXPECT_EQ(text->Resolved().BackgroundColor, Color::White());
    EXPECT_EQ(text->CustomColor("--ring-fill"), Color::FromHex(0xFF8000));
    EXPECT_EQ(text->CustomNumber("--fit-min"), 20.0f);
    EXPECT_EQ(text->Resolved().FitMin, 20);
    EXPECT_FALSE(text->CustomNumber("--fit-max"));

    card->Child(0)->SetStyle("font-size: 50%");
    Frame();
    EXPECT_EQ(text->Resolved().FontSize, 14) << "of what is inherited, not of what the sheet says";
    text->Set(&Style::FontSize, 12);
    text->Set(&Style::Width, Percent(50));
    Frame();
    EXPECT_EQ(text->Resolved().FontSize, 12);
    EXPECT_EQ(text->LayoutRect().Width, (768 - 10) / 2);
    text->Unset(&Style::FontSize);
    Frame();
    EXPECT_EQ(text->Resolved().FontSize, 40);
}

// A document inside another stands in what the other one set around it.
TEST_F(StyleTest, RootRulesCountOnlyForTheDocumentThatBringsTheirSheet)
{
    const auto outer = StyleSheet::Parse(":root { color: #FF0000; padding: 10px; --gap: 4; }", "outer.css");
    const auto inner = StyleSheet::Parse(":root { opacity: 0.5; }", "inner.css");
    auto screen = std::make_shared<DocumentRoot>(StyleSheets{outer});
    auto* card = screen->Add<Element>();
    card->Set(&Style::Color, Color::White());
    auto* sheet = card->Add<DocumentRoot>(StyleSheets{outer, inner});
    Ui.Open(screen);
    Frame();
    EXPECT_EQ(screen->Padding().Left, 10);
    EXPECT_EQ(sheet->Resolved().Color, Color::White());
    EXPECT_EQ(sheet->Padding().Left, 0);
    EXPECT_EQ(sheet->Resolved().Opacity, 0.5f);
    EXPECT_EQ(sheet->CustomNumber("--gap"), 4.0f);
}

TEST_F(StyleTest, OnlyValuesThatCodeDidntSetItselfAreTold)
{
    Element* card = Open(Card, ".card--late { --ring-fill: #FF0000; }")->Find("card");
    int told = 0;
    card->On(EventKind::StyleResolved, [&](UiEvent&) { ++told; });
    card->Set(&Style::Opacity, 0.5f);
    Frame();
    card->AddClass("card--unknown");
    Frame();
    EXPECT_EQ(told, 0);
    card->AddClass("card--late");
    Frame();
    EXPECT_EQ(told, 1);
}

TEST_F(StyleTest, ASwitchedOffGroupSwitchesOffWhatItHolds)
{
    DocumentRoot* root = Open(Card, ".btn:disabled { opacity: 0.5; }");
    Element* card = root->Find("card");
    Element* button = root->Find("deep");
    card->SetEnabled(false);
    button->SetEnabled(true);
    Frame();
    EXPECT_EQ(button->Resolved().Opacity, 0.5f);
    auto* late = card->Add<Button>("", "btn");
    const auto moved = button->Remove();
    root->Add(moved);
    Frame();
    EXPECT_EQ(late->Resolved().Opacity, 0.5f);
    EXPECT_EQ(moved->Resolved().Opacity, 1);
    card->SetEnabled(true);
    Frame();
    EXPECT_EQ(late->Resolved().Opacity, 1);
}

TEST_F(StyleTest, ATextIsMeasuredInTheFontThatItIsAboutToGet)
{
    DocumentRoot* root = Open("<document/>", ".big { font-size: 80px; } .sheet { font-family: TornikLogo; }");
    const auto* label = root->Add<Element>("sheet")->Add<Label>("Deniz", "big");
    const Vec2 size = label->MeasureFree("Deniz");
    Frame();
    EXPECT_EQ(size, label->MeasureFree("Deniz"));
    EXPECT_EQ(size.Y, label->LayoutRect().Height);
}

TEST_F(StyleTest, AClassChangeRestylesOnlyWhatItTouches)
{
    std::string markup = "<document>";
    for (int i = 0; i < 200; ++i)
        markup += "<element class='row'><element class='icon'/><label class='text'/></element>";
    DocumentRoot* root = Open(markup + "</document>", ".lane--on .icon { opacity: 0.5; } .mine { opacity: 0.2; }");
    Frame();
    EXPECT_EQ(Ui.LastWork().Styled, 0);

    root->Child(7)->AddClass("lane--on"); // the icon alone
    Frame();
    EXPECT_EQ(Ui.LastWork().Styled, 1);
    EXPECT_EQ(root->Child(7)->Child(0)->Resolved().Opacity, 0.5f);
    EXPECT_EQ(root->Child(8)->Child(0)->Resolved().Opacity, 1);

    root->Child(9)->AddClass("mine unknown");
    Frame();
    EXPECT_EQ(Ui.LastWork().Styled, 1);
    EXPECT_FALSE(Ui.LastWork().LaidOut);
}

// ---- Transitions

constexpr std::string_view Sliding = R"(
    .box { width: 100px; height: 100px; opacity: 1; transition: opacity 0.1s linear, translate 0.2s linear 0.1s; }
    .box--enter { opacity: 0; translate: 100px 0; }
    .box--snap { transition: none; }
    .hidden { display: none; })";

TEST_F(StyleTest, TakingAClassAwaySoonAfterAddingAnElementAnimatesIt)
{
    DocumentRoot* root = Open("<document/>", Sliding);
    auto* box = root->Add<Element>("box box--enter");
    box->After(16, [box] { box->RemoveClass("box--enter"); });
    Frame();
    EXPECT_EQ(box->Resolved().Opacity, 0) << "the start state is seen once";
    Frame(); // takes the class away
    EXPECT_EQ(box->Resolved().Opacity, 0);
    Frame(50);
    EXPECT_NEAR(box->Resolved().Opacity, 0.5f, 0.01f);
    EXPECT_EQ(box->WorldRect().X, 100) << "delayed";
    Frame(150);
    EXPECT_EQ(box->Resolved().Opacity, 1);
    EXPECT_NEAR(box->WorldRect().X, 50, 0.1f);
    EXPECT_EQ(box->LayoutRect().X, 0) << "the layout knows nothing of transforms";
    Frame(500);
    EXPECT_EQ(box->WorldRect().X, 0);
    Frame();
    EXPECT_FALSE(Ui.LastWork().Redrawn);
}

TEST_F(StyleTest, ATransitionTurnsBackWhereItIs)
{
    Element* box = Open("<document><element class='box'/></document>", Sliding)->Child(0);
    box->AddClass("box--enter");
    Frame();
    Frame(30);
    EXPECT_NEAR(box->Resolved().Opacity, 0.7f, 0.01f);
    box->RemoveClass("box--enter");
    Frame(0);
    EXPECT_NEAR(box->Resolved().Opacity, 0.7f, 0.01f);
    Frame(50);
    EXPECT_NEAR(box->Resolved().Opacity, 0.85f, 0.01f);
}

TEST_F(StyleTest, WhatWasHiddenOrHasNoTransitionJumps)
{
    DocumentRoot* root =
        Open("<document><element name='sheet' class='hidden'><element class='box'/></element></document>", Sliding);
    Element* sheet = root->Find("sheet");
    Element* box = sheet->Child(0);
    box->AddClass("box--enter");
    sheet->RemoveClass("hidden");
    Frame();
    EXPECT_EQ(box->Resolved().Opacity, 0) << "a sheet that opens begins in its start state";

    box->AddClass("box--snap");
    box->RemoveClass("box--enter");
    Frame();
    EXPECT_EQ(box->Resolved().Opacity, 1);
}

// ---- Files with faults

TEST_F(StyleTest, AFaultNamesFileAndLineAndTheRestIsLoaded)
{
    DocumentRoot* root = Open("<document>\n"
                              "  <element name='first'>\n"
                              "    <labell text='typo'/>\n"
                              "    <label name='kept' text='Ğ &amp; &#351;' colour='red'/>\n"
                              "  </element>\n"
                              "  </button>\n"
                              "  <element name='open'>\n"
                              "    <label name='late' text='x\"/>\n"
                              "</document>\n",
                              ".a { widht: 3px; width: 30px; }\n"
                              ".b { color: reddish;\n"
                              "     height: 40px; }\n"
                              ".c > .d { width: 1px; }\n"
                              ".e { width: 50px; }");
    EXPECT_EQ(root->Find<Label>("kept")->Text(), "Ğ & ş");
    EXPECT_NE(root->Find("open"), nullptr);
    EXPECT_NE(root->Find("late"), nullptr);
    root->Find("first")->AddClass("a b e");
    Frame();
    EXPECT_EQ(root->Find("first")->LayoutRect().Width, 50);
    EXPECT_EQ(root->Find("first")->LayoutRect().Height, 40);

    const char* places[] = {"test.css:1: ", "test.css:2: ", "test.css:4: ", "test.xml:3: ",
                            "test.xml:4: ", "test.xml:6: ", "test.xml:7: ", "test.xml:8: "};
    for (const char* place : places)
        EXPECT_TRUE(std::any_of(Logged.begin(), Logged.end(), [place](const auto& l) { return l.starts_with(place); }))
            << place;
}

TEST_F(StyleTest, ADocumentIsWholeWithItsEndAndAllDocumentsInIt)
{
    constexpr std::pair<const char*, bool> Documents[] = {
        {"<document><element><document src='ui/mascot.xml'/></element></document>\n", true},
        {"<document><element><document src='ui/none.xml'/></element></document>\n", false},
        {"<document><element><document src='ui/mascot.xml'/></element>\n", false},
        {"", false},
    };
    for (const auto& [text, isWhole] : Documents)
        EXPECT_EQ(Document::Parse(text, "test.xml")->IsWhole(), isWhole) << text;
}

TEST_F(StyleTest, ValuesAreTakenWholeOrNotAtAll)
{
    DocumentRoot* root = Open("<document><element class='ticket\n torn' style='padding: 4px none'/></document>",
                              ":root { --ink: #FF0000; } .ticket.torn { background-color: var(--ink, rgb(0, 0, 255)); "
                              "border-top-color: var(--none, var(--ink, white)); }");
    const Style& style = root->Child(0)->Resolved();
    EXPECT_EQ(style.BackgroundColor, Color::FromHex(0xFF0000));
    EXPECT_EQ(style.BorderTopColor, Color::FromHex(0xFF0000));
    EXPECT_EQ(style.PaddingTop, Length(0));
}

TEST_F(StyleTest, ValuesAndStatesWithoutMeaningAreNamed)
{
    constexpr const char* Rules[] = {
        ".a { border-width: 50%; }", ".a { padding: auto; }",  ".a { opacity: 3px; }", ".a { flex-grow: 20%; }",
        ".a { rotate: 3px; }",       ".a { width: none; }",    ".a:checked { }",       ".a::before { }",
        ".a { font-size: auto; }",   ".a { translate: auto }", ".a { width: 3em; }",   ".a { letter-spacing: 4%; }",
    };
    for (const char* rule : Rules)
    {
        Logged.clear();
        (void)StyleSheet::Parse(rule, "test.css");
        ASSERT_EQ(Logged.size(), 1u) << rule;
        EXPECT_EQ(Logged[0].rfind("test.css:1: ", 0), 0u) << Logged[0];
    }
}

TEST_F(StyleTest, AMissingFileIsAnEmptyDocument)
{
    EXPECT_EQ(Ui.Open("ui/no-such-file.xml")->Count(), 0);
    ASSERT_EQ(Logged.size(), 1u);
    EXPECT_NE(Logged[0].find("no-such-file.xml"), std::string::npos);
}
}
}

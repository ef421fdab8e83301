#include <algorithm>
#include <set>

#include <gmock/gmock.h>

#include "Engine/Device/Phone.h"
#include "Engine/Ui/Document.h"
#include "Kit/ScreenFixture.h"
#include "Trials/Audit/UiFitAudit.h"

namespace Tornik::UI
{
namespace
{
// A phone with a notch on the left, a bar below and round corners.
constexpr Rect Safe{100, 0, 1820, 1040};

struct Case
{
    std::string Markup;
    std::set<std::string> Kinds; // of what is found
};

class FitAuditTest : public ScreenTest
{
protected:
    UiFitAudit::Findings Look(const std::string& markup, const std::string& styles = {})
    {
        Root->Clear();
        // Beside a second layer, so that what is shown is one itself.
        Root->Add(Ui::Document::Parse("<document styles='" + styles +
                                          "'><element/><element style='position:absolute;inset:0'>" + markup +
                                          "</element></document>",
                                      "test.xml")
                      ->Create());
        Frames(2);
        return UiFitAudit::Check(Panel.Root(), Safe);
    }
    void Expect(const std::vector<Case>& cases, bool isDrawn = false)
    {
        for (const auto& [markup, kinds] : cases)
        {
            auto findings = Look(markup);
            if (isDrawn)
                UiFitAudit::CheckPixels(Panel.Root(), {_application.Capture(), Panel.Root().WorldRect()}, findings);
            std::set<std::string> found;
            for (const auto& finding : findings)
                found.insert(finding.Kind);
            EXPECT_EQ(found, kinds) << markup;
        }
    }
};

// A thing of this size in the middle of the screen.
std::string Box(const std::string& style, const std::string& content, const std::string& classes = {})
{
    return "<element class='" + classes + "' style='position:absolute;left:600px;top:400px;" + style + "'>" + content +
           "</element>";
}
const std::string Card = "width:300px;height:200px;background-color:white;";
}

TEST_F(FitAuditTest, FindsWhatDoesNotFit)
{
    const auto label = [](const std::string& style, const std::string& text = "Yarıştan sonra açılır")
    { return "<label style='white-space:nowrap;" + style + "' text='" + text + "'/>"; };
    Expect({
        {Box("", label("width:200px")), {"SIGMIYOR"}},
        {Box("", label("width:200px;text-overflow:ellipsis")), {"KISALDI"}},
        {Box("", label("width:200px;font-size:40px;--fit-min:18px")), {}}, // it may shrink
        {Box("", label("font-size:27px")), {"KUCUK"}},
        {Box("width:200px", label("white-space:normal;height:34px")), {"SIGMIYOR"}},
        {Box("width:120px", label("white-space:normal", "Üç satırdan uzun olur bu")), {"SARDI"}},
        {Box(Card, label("margin:40px 0 0 100px;flex-shrink:0;align-self:flex-start")), {"KART DISI", "TASIYOR"}},
        {Box(Card, label("position:absolute;left:100px;top:40px")), {}}, // put there on purpose
        {Box(Card + "overflow:hidden", "<element style='position:absolute;left:20px;top:20px;width:283px;height:90px;"
                                       "background-color:white'/>"),
         {"KESIK"}},
        {Box(Card + "overflow:hidden",
             "<label style='position:absolute;left:20px;top:174px;height:32px' text='Yarış'/>"),
         {"KENAR"}}, // letters end above the end of their line
        {Box("width:1400px;height:900px;left:100px;top:20px;background-color:white",
             label("margin:40px 0 0 1250px;flex-shrink:0;align-self:flex-start")),
         {"TASIYOR"}}, // so large a box is no card
        {Box("", label("font-size:40px;--fit-min:38px;width:200px")), {"SIGMIYOR"}},
        {Box("", "<scroll style='width:300px;height:120px;background-color:white'>" +
                     label("margin-left:100px;flex-shrink:0;align-self:flex-start") + "</scroll>"),
         {}}, // which one scrolls to
        {Box("", label("width:0;font-size:20px")), {}},
    });
}

TEST_F(FitAuditTest, FindsWhatPhonesHide)
{
    const auto button = [](const std::string& place, const std::string& classes = {})
    {
        return "<button class='" + classes +
               "' style='position:absolute;width:90px;height:90px;background-color:white;" + place + "'/>";
    };
    Expect({
        {button("left:400px;top:-2px"), {"EKRAN DISI"}},
        {button("left:400px;top:-1px"), {}},
        {button("left:80px;top:500px"), {"ADA", "GUVENLI ALAN"}}, // beside the camera
        {button("left:80px;top:200px"), {"GUVENLI ALAN"}},
        {button("left:900px;top:980px"), {"ADA", "GUVENLI ALAN"}}, // where one swipes home
        {button("right:0;top:0"), {"KOSE"}},
        {button("right:0;top:400px"), {}},
        {button("right:10px;top:400px", "fit-safe-pad"), {"GUVENLI ALAN"}},
        {button("left:0;top:0", "fit-ignore"), {}},
        {button("left:0;top:0", "fit-ok"), {"GUVENLI ALAN"}}, // the notch hides it all the same
        {button("left:300px;top:10px", "fit-safe-pad"), {"GUVENLI ALAN"}},
        {button("left:-200px;top:300px"), {}}, // not there yet
        {"<element style='position:absolute;left:300px;top:300px;width:90px;height:90px;overflow:hidden'>" +
             button("left:-290px;top:0") + "</element>",
         {}}, // scrolled away
    });
    Phone::Turn(Phone::Orientation::LandscapeRight);
    Expect({{button("left:80px;top:500px"), {}}, {button("left:1780px;top:500px"), {"ADA"}}});
    Phone::Turn(Phone::Orientation::LandscapeLeft);
}

TEST_F(FitAuditTest, FindsWhatReachesIntoItsNeighbour)
{
    for (const auto& [left, isFound] : {std::pair(720, false), {701, true}})
    {
        const auto findings = Look("<button class='kround' style='position:absolute;left:600px;top:400px'/>"
                                   "<button class='kround' style='position:absolute;left:" +
                                       std::to_string(left) + "px;top:400px'/>",
                                   "ui/Kit.css");
        EXPECT_EQ(std::ranges::count(findings, "ERIM", &UiFitAudit::Finding::Kind), isFound ? 1 : 0) << left;
    }
}

TEST_F(FitAuditTest, FindsWhatLiesBadlyBesideOthers)
{
    const auto word = [](int left, const std::string& classes = {})
    {
        return "<element class='" + classes + "'><label style='position:absolute;left:" + std::to_string(left) +
               "px;top:0' text='Yarış'/></element>";
    };
    const auto child = [](double left, const std::string& classes = {})
    {
        return "<element class='" + classes + "' style='margin:60px 0 0 " + std::to_string(left) +
               "px;width:30px;height:30px;background-color:#2DC4B6'/><element/>";
    };
    const auto badge = [](const std::string& classes)
    {
        return "<element class='" + classes +
               "' style='position:absolute;left:0;top:0;width:60px;height:60px;background-color:#2DC4B6'/>";
    };
    const auto icon = [](int left)
    {
        return "<button style='position:absolute;left:600px;top:400px;width:100px;height:100px;background-color:white'>"
               "<element style='position:absolute;left:" +
               std::to_string(left) + "px;top:25px;width:50px;height:50px;background-color:#FF6F5B'/></button>";
    };
    Expect({
        {Box("width:600px;height:90px", word(0) + word(40)), {"UST USTE"}},
        {Box("width:600px;height:90px", word(0) + word(200)), {}},
        {Box("width:600px;height:90px", word(0) + word(40, "fit-modal")), {}}, // a layer of its own
        {Box(Card, child(8)), {"KENAR"}},
        {Box(Card, child(11)), {}},
        {Box(Card, child(8, "fit-bleed")), {"KENAR"}},
        {Box(Card, child(5, "fit-bleed")), {}},
        {Box(Card, child(6.0002, "fit-bleed")), {}}, // as odd widths have it
        {icon(29), {"ORTALAMA"}},
        {icon(28), {}},
        {Box("width:600px;height:90px", word(0) + "<element class='fit-pan'>" + word(40) + "</element>"), {}},
        {Box(Card + "padding:60px", "<element style='width:176px;height:76px;background-color:#2DC4B6'/>"), {}},
        {Box("width:200px;height:90px", word(0) + badge("")), {"UST USTE"}},
        {Box("width:200px;height:90px", word(0) + badge("fit-cover")), {}}, // which hides the word, as it shall
        {Box("width:200px;height:90px", badge("") + word(0) + badge("")), {"UST USTE"}},
    });
    EXPECT_EQ(Look(Box("width:200px;height:90px", badge("") + word(0) + badge(""))).size(), 1U); // told once
}

TEST_F(FitAuditTest, FindsWhatTheLookOfTheGameRulesOut)
{
    const auto button = [](const std::string& text, const std::string& classes = "btn btn--sky")
    {
        return "<button class='" + classes +
               "' style='width:300px;height:120px;font-size:40px;text-align:middle-center'"
               " text='" +
               text + "'/>";
    };
    const auto label = [](const std::string& text, const std::string& style = {}, const std::string& classes = {})
    { return "<label class='" + classes + "' style='" + style + "' text='" + text + "'/>"; };
    const std::string slot = "width:90px;height:90px;align-items:center;justify-content:center;";
    const std::string small = "<element style='width:200px;height:80px;background-color:white'/>";
    const auto pill = [](int height)
    { return "<element class='kpill' style='width:100px;height:" + std::to_string(height) + "px'/>"; };
    const std::string three =
        "<element style='" + Card + "'/><element style='" + Card + "'/><element style='" + Card + "'/>";
    Expect({
        {Box("", button("Sil")), {"TEHLIKE"}},
        {Box("", button("Sil"), "kmenu"), {}},
        {Box("", button("Silah")), {}},
        {Box("", button("Oyna", "btn") + button("Katıl", "btn")), {"COK ANA"}},
        {Box("", button("Oyna", "btn") + "<element class='fit-modal'>" + button("Katıl", "btn") + "</element>"), {}},
        {Box("", "<button enabled='no' style='width:90px;height:90px'/>"), {"SOLUK DUGME"}},
        {Box("flex-direction:row", three), {"ESIT KART"}},
        {Box("flex-direction:row", three, "fit-grid"), {}},
        {Box("", "<element class='live-call'/><element class='live-call'/>"), {"TEK CANLI CAGRI"}},
        {Box("", label("Gold 3")), {"CIPLAK LIG"}},
        {Box("", "<element class='icon--league-3'/>" + label("Gold 3")), {}},
        {Box("", label("Altın Ligi")), {}},
        {Box("", label("12:00 UTC")), {"UTC"}},
        {Box("", label("SEZON SONU", "font-size:30px;letter-spacing:1px;color:#65606D")), {"KUCUK BASLIK"}},
        {Box("", label("Son anda zıpla hadi", {}, "teach")), {"OGRETICI YAZI"}},
        {Box("", label("STOPPED THE ONE AHEAD!", "font-size:30px", "teach")), {}},
        {Box("", label("Yarış", "text-outline:2px white")), {"INCE KONTUR"}},
        {Box("", label("Yarış", "text-outline:2px white;font-family:TornikDisplay")), {}},
        {Box("", label("Son anda zıpla, sonra hemen eğil", "font-size:30px", "teach-line")), {}},
        {Box("width:720px;flex-direction:row;flex-wrap:wrap", small + small + small + small + small + small),
         {"ESIT IZGARA"}},
        {Box("width:720px;flex-direction:row", small + small + small + small + small + small), {}},
        {Box("flex-direction:row;align-items:flex-start", pill(60) + pill(60) + pill(64)), {"ESIT HAP"}},
        {Box("flex-direction:row;align-items:flex-start", pill(60) + pill(60) + pill(62)), {}},
        {Box("", "<element class='control--empty' style='" + slot + "background-color:#FFFFFF80'>" + label("AL") +
                     "</element>"),
         {"PASIF YUVA"}},
        {Box("opacity:0.4", "<element class='control--empty' style='" + slot + "background-color:white'/>"), {}},
        {Box("", "<element class='control--empty' style='" + slot + "background-color:#FFFFFF50'>" +
                     label("GÜÇ", {}, "control__label--slot") + "</element>"),
         {}},
    });
}

TEST_F(FitAuditTest, HoldsCardsToFewWords)
{
    const auto line = [](const std::string& content)
    { return Box("width:900px;height:90px", "<element class='card-line'>" + content + "</element>", "card-text"); };
    const auto text = [](const std::string& words, const std::string& classes = {},
                         const std::string& style = "font-family:TornikDisplay;font-size:32px")
    { return "<label class='" + classes + "' style='" + style + "' text='" + words + "'/>"; };
    const std::string icon = "<element style=\"width:40px;height:40px;background-image:url('ui/icons/lock.svg')\"/>";
    const auto album = [&](int texts)
    {
        std::string content;
        for (int i = 0; i < texts; ++i)
            content += text("bir iki üç dört beş altı yedi sekiz dokuz on", "album-text");
        return Box("width:900px", content, "album__detail");
    };
    Expect({
        {line(icon + text("Önce zıpla")), {}},
        {line(text("Önce zıpla")), {"KART YAZISI"}},                              // without an icon
        {line(icon + text("Önce zıpla. Sonra")), {"KART YAZISI"}},                // a sentence
        {line(icon + text("Önce zıpla", {}, "font-size:32px")), {"KART YAZISI"}}, // in small type's face
        {line(icon + text("bir iki üç dört beş") + text("altı yedi sekiz dokuz")), {"KART YAZISI"}},
        {line(icon + "<element>" + text("bir iki üç dört beş") + text("altı yedi sekiz dokuz") + "</element>"),
         {"KART YAZISI"}},
        {line(icon + text("Önce", "card-key") + text("zıpla", "card-key")), {"KART YAZISI"}},
        {album(6), {}},
        {album(7), {"ALBUM METNI"}},
    });
}

TEST_F(FitAuditTest, FindsWeakContrastAndFloodsOfColour)
{
    const auto on = [](const std::string& ground, const std::string& text)
    {
        return Box("width:400px;height:100px;background-color:" + ground,
                   "<label style='margin:30px;color:" + text + "' text='Yarıştan sonra'/>");
    };
    Expect(
        {
            {on("#FFF6E5", "#2B1E33"), {}},
            {on("#FFF6E5", "#FFC83D"), {"KONTRAST"}},
            {on("#FFF6E5", "#2B1E3360"), {"KONTRAST"}}, // half of it is the ground
            {Box("width:1000px;height:600px;background-color:#F0604D", ""), {"DOYGUN ALAN"}},
            {Box("width:600px;height:400px;background-color:#F0604D", ""), {}},
            // One within the other counts once.
            {Box("width:600px;height:400px;background-color:#F0604D",
                 "<element style='width:600px;height:400px;background-color:#F0604D'/>"),
             {}},
            {Box("opacity:0.8", on("#FFF6E5", "#FFC83D")), {}}, // not to be read now
            {on("#FFF6E5", "#FFC83D;font-family:TornikDisplay;text-outline:2px #2B1E33"), {}},
        },
        true);
}

TEST_F(FitAuditTest, KeepsThePictureOfWhatItSaw)
{
    (void)Look(Box("width:400px;height:100px;background-color:white", "<label text='Yarış' style='color:#EEEEEE'/>"));
    auto looking = UiFitAudit::CheckFrame(Ref<Ui::Element>(&Panel.Root()), Safe, _folder.File("seen.png"));
    Frames(2);
    ASSERT_TRUE(looking.IsDone());
    EXPECT_EQ(looking.Result().back().Kind, "KONTRAST"); // which only the picture tells
    EXPECT_EQ(Picture::Load(_folder.File("seen.png")).Width, 1920);
}

TEST_F(FitAuditTest, ReportsEachThingOnce)
{
    const UiFitAudit::Finding small{"KUCUK", "a > b", "Yarış", "yazi 20 < 28"};
    const UiFitAudit::Finding own{"TEK CANLI CAGRI", "a", "", "2"};
    const UiFitAudit::Finding cut{"KESIK", "a > c", "", "3"};
    const UiFitAudit::Findings findings{small, own, cut, cut};
    EXPECT_EQ(UiFitAudit::GateCount(findings), 2);
    EXPECT_EQ(UiFitAudit::Format("01-home", findings), "## 01-home (3)\n"
                                                       "  KESIK      a > c  \"\"  3\n"
                                                       "  TEK CANLI CAGRI a  \"\"  2\n"
                                                       "  KUCUK      a > b  \"Yarış\"  yazi 20 < 28\n");
}
}

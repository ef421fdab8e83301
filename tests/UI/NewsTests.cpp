#include <gmock/gmock.h>

#include "Core/WebOrigin.h"
#include "Engine/Ui/Image.h"
#include "Kit/ClampedText.h"
#include "Kit/ScreenFixture.h"
#include "UI/News/NewsPictures.h"

namespace Tornik::UI
{
namespace
{
using testing::ElementsAre;
using ImagePtr = NewsPictures::ImagePtr;

// Cards side by side, and a web that answers when the test says so.
class NewsPicturesTest : public ScreenTest
{
protected:
    Ui::Element* Card(const char* picture)
    {
        auto* const art = Root->Add<Ui::Element>();
        Core::Meta::NewsItem item;
        item.Kind = "sezon";
        item.ImageUrl = Url(picture);
        Pictures.Show(*art, item);
        return art;
    }
    static std::string Url(const std::string& name)
    {
        return "https://" + std::string(Core::WebOrigin::Host) + "/news/" + name + "-v1.png";
    }
    void Answer(std::size_t call, bool isThere)
    {
        Calls.at(call).Complete(isThere ? Ui::Image::FromPicture("test", Picture(2, 2, {9, 9, 9, 255})) : nullptr);
    }
    static bool Shows(const Ui::Element* art) { return art->IsSet(&Ui::Style::BackgroundImage); }

    std::vector<Ui::Element*> InView;
    std::vector<std::string> Asked;
    std::vector<TaskSource<ImagePtr>> Calls;
    NewsPictures Pictures{[this] { return InView; },
                          [this](std::string url)
                          {
                              Asked.push_back(url);
                              return Calls.emplace_back().GetTask();
                          }};
};
}

TEST_F(NewsPicturesTest, ComeOneAtATimeAndAFailedOneIsNotAskedForAgain)
{
    auto* const first = Card("a");
    auto* const second = Card("b");
    auto* const twin = Card("b");
    auto* const below = Card("c");
    InView = {first, second, twin};
    Pictures.Load();
    Pictures.Load();
    EXPECT_THAT(Asked, ElementsAre(Url("a")));
    Answer(0, false);
    EXPECT_THAT(Asked, ElementsAre(Url("a"), Url("b")));
    Answer(1, true);
    EXPECT_TRUE(Shows(second) && Shows(twin));
    EXPECT_FALSE(Shows(first));
    for (int i = 0; i < 3; ++i)
        Pictures.Scrolled();
    EXPECT_EQ(Asked.size(), 2u) << "it has failed, and the other one is here";

    InView = {below};
    Pictures.Scrolled();
    EXPECT_FALSE(Shows(second)) << "out of view, out of memory";
    InView = {first, second};
    Pictures.Scrolled();
    Pictures.Clear(); // the sheet closes while it loads
    InView.clear();
    Answer(2, true);
    EXPECT_FALSE(Shows(below));
    EXPECT_EQ(Asked.size(), 3u);
}

TEST_F(ScreenTest, ClampedTextsEndBetweenWords)
{
    auto* const label = Root->Add<Ui::Label>();
    label->SetStyle("width: 300px; font-size: 40px");
    const auto shown = [&](const char* text, int lines)
    {
        ShowClamped(*label, text, lines);
        Frames(3);
        return label->Text();
    };
    EXPECT_EQ(shown("Kupa", 1), "Kupa");
    const std::string one = shown("Kuzey Işıkları Sezonu başladı, herkes gelsin", 1);
    const std::string two = shown("Kuzey Işıkları Sezonu başladı, herkes gelsin", 2);
    EXPECT_EQ(one, "Kuzey Işıkları…");
    EXPECT_GT(two.size(), one.size());
    EXPECT_TRUE(two.ends_with("…"));
    EXPECT_TRUE(shown("Wwwwwwwwwwwwwwwwwwwwwwwwwwwww", 1).ends_with("w…"));
    label->SetStyle("width: 1600px");
    Frames(3);
    EXPECT_EQ(label->Text(), "Wwwwwwwwwwwwwwwwwwwwwwwwwwwww") << "there is room again";
}
}

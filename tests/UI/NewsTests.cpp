#include <gmock/gmock.h>

#include "Base/Dates.h"
#include "Base/Files.h"
#include "Core/Meta/News/NewsFeed.h"
#include "Core/WebOrigin.h"
#include "Engine/Ui/Image.h"
#include "Kit/ClampedText.h"
#include "Services/Backend/GameServerSession.h"
#include "Services/L.h"
#include "Services/NewsService.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "SheetFixture.h"
#include "UI/News/NewsPictures.h"
#include "UI/News/NewsSheet.h"

namespace Tornik::UI
{
namespace
{
using namespace Services;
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

// What the last session has stored, and no network.
class NewsSheetTest : public SheetTest
{
protected:
    NewsSheetTest()
    {
        L::Override(L::Language::Turkish);
        ServiceLocator::Clear();
        SaveService::WipeLocal();
        const std::int64_t now = Dates::NowMs();
        std::string items;
        for (int i = 0; i < 9; ++i)
            items += Format(R"({0}{{"id":"n{1}","kind":"{2}","title":"Haber {1}","line":"x","points":["Nokta {1}"],)",
                            i > 0 ? "," : "", i, i % 3 == 1 ? "dunya" : "sezon") +
                     Format(R"("pub":{0},"start":{0},"end":{1}}})", now - 1000, now + Dates::DayMs);
        Files::Replace(
            Device::DataFile(NewsService::FileName),
            Core::Meta::NewsFeed::CacheFile(Format(R"({{"at":{0},"items":[)", now) + items + "]}", "tr", "b", now));
        News = std::make_shared<NewsService>(std::make_shared<Backend::GameServerSession>(Backend::PlatformSettings()));
        ServiceLocator::Register(News);
        Open();
        Sheet = &Context.Nav.Add<NewsSheet>(Context);
        Sheet->Open();
        Seconds(0.5);
    }
    ~NewsSheetTest() override
    {
        ServiceLocator::Clear();
        L::Override(L::Language::Auto);
    }

    std::shared_ptr<NewsService> News;
    NewsSheet* Sheet = nullptr;
};
}

TEST_F(NewsSheetTest, TheListStaysUnderTheFingerWhenNothingIsNew)
{
    auto& side = *Context.Root->Find<Ui::ScrollView>("news-side");
    side.SetOffset({0, 400});
    Frames(2);
    const float place = side.Offset().Y;
    ASSERT_GT(place, 300);
    News->Changed()(); // the same news again
    Frames(3);
    EXPECT_EQ(side.Offset().Y, place);
}

TEST_F(NewsSheetTest, ShowsOneKindReadsOneAndGoesBackALayerAtATime)
{
    EXPECT_EQ(Context.Root->Find<Ui::Label>("news-feat-title")->Text(), "Haber 0");
    PressText("Dünya");
    Frames(2);
    EXPECT_EQ(Context.Root->Find<Ui::Label>("news-feat-title")->Text(), "Haber 1");
    const Vec2 second = PlaceOf("Haber 4");
    Tap(second);
    Tap(second); // the article lies there by now
    PlaceOf("Nokta 4");
    EXPECT_FALSE(Context.Root->Find("news-detail-go")->IsShown()) << "it leads nowhere";
    News->Changed()();
    PlaceOf("Nokta 4");
    Context.Nav.Back();
    Frames(2);
    EXPECT_TRUE(Sheet->IsOpen());
    PlaceOf("Haber 7");
    Context.Nav.Back();
    Seconds(0.5);
    EXPECT_FALSE(Sheet->IsOpen());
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
    EXPECT_EQ(shown("Kuzey Işıkları · Sezon başladı, herkes gelsin", 1), one);
    EXPECT_GT(two.size(), one.size());
    EXPECT_TRUE(two.ends_with("…"));
    EXPECT_TRUE(shown("Wwwwwwwwwwwwwwwwwwwwwwwwwwwww", 1).ends_with("w…"));
    label->SetStyle("width: 1600px");
    Frames(3);
    EXPECT_EQ(label->Text(), "Wwwwwwwwwwwwwwwwwwwwwwwwwwwww") << "there is room again";
}
}

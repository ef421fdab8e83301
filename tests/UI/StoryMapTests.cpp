#include "Core/Meta/Story/StoryGates.h"
#include "Engine/Render/Camera.h"
#include "Engine/Scene/Scene.h"
#include "Kit/FocusNavigator.h"
#include "Kit/Portrait.h"
#include "Services/GameSession.h"
#include "Services/L.h"
#include "Services/SaveService.h"
#include "UI/SheetFixture.h"
#include "UI/Story/ComicSheet.h"
#include "UI/Story/PlaceSheet.h"
#include "UI/Story/PlaceText.h"
#include "UI/Story/StoryMapScreen.h"

namespace Tornik::UI
{
using Services::SaveService;
namespace PlayerProgress = Services::PlayerProgress;
namespace StoryGates = Core::Meta::StoryGates;

namespace
{
class StoryMapTest : public SheetTest
{
protected:
    ~StoryMapTest() override { L::Override(L::Language::Auto); }
    MenuContext& Fill()
    {
        SaveService::WipeLocal();
        L::Override(L::Language::Turkish);
        for (std::int32_t world = 0; world < 5; ++world)
            StoryGates::MarkIntroSeen(SaveService::State(), world);
        Open();
        Context.Toaster = std::make_unique<ToastView>(*Context.Root);
        Context.Play = [this](const std::string& title, const std::string&) { Raced = title; };
        return Context;
    }

    // The first levels of the first world have so many stars each.
    static void Win(std::initializer_list<std::int32_t> stars, std::int32_t world = 0)
    {
        std::int32_t level = 0;
        for (const std::int32_t of : stars)
            SaveService::State().SetStars(world, ++level, of);
    }
    Ui::Element* Node(int level) { return Context.Root->Find("map-node-" + std::to_string(level)); }
    float NodeX(int level) { return Node(level)->WorldRect().Center().X; }
    int Selected()
    {
        for (int level = 1; level <= 10; ++level)
            if (Node(level)->HasClass("smap__node--sel"))
                return level;
        return 0;
    }
    std::string Text(std::string_view label) { return Context.Root->Find<Ui::Label>(label)->Text(); }
    // What the last one said; it says nothing more afterwards.
    std::string Toast()
    {
        const std::string text = Context.Toaster->Newest();
        Context.Toaster = std::make_unique<ToastView>(*Context.Root);
        return text;
    }
    void Drag(Vec2 from, float by, double pauseAtTheEnd = 0, int movesPerFrame = 1)
    {
        Panel.PointerDown(0, from);
        for (int i = 1; i <= 6 * movesPerFrame; ++i)
        {
            if (i % movesPerFrame == 0)
                Frames(1);
            Panel.PointerMove(0, from + Vec2{by * static_cast<float>(i) / static_cast<float>(6 * movesPerFrame), 0});
        }
        Seconds(pauseAtTheEnd);
        Panel.PointerUp(0, from + Vec2{by, 0});
    }

    std::string Raced;
    StoryMapScreen& Map = Fill().Nav.Add<StoryMapScreen>(Context);
};
}

TEST_F(StoryMapTest, OpensWhereThePlayerIsAndStartsTheChosenLevel)
{
    Win({3, 2, 1});
    PlayerProgress::SetWorld(7); // locked, and beyond the last one
    Map.OpenStory();
    Seconds(0.6);
    EXPECT_EQ(PlayerProgress::World(), 0);
    EXPECT_EQ(Selected(), 4);

    Tap(Node(5)->WorldRect().Center());
    EXPECT_EQ(Toast(), "Önce 4. seviyeyi bitir");
    EXPECT_EQ(Selected(), 4);
    Tap(Node(3)->WorldRect().Center());
    EXPECT_EQ(Selected(), 3);
    EXPECT_FALSE(Context.Root->FindClass("smap__rung-cup")); // only the final has one
    Press("smap-start");
    EXPECT_FALSE(Raced.empty());
    const auto& session = Services::GameSession::Current();
    EXPECT_TRUE(session.SelectedLevel.IsStory());
    EXPECT_EQ(session.SelectedLevel.LevelIndex, 3);
}

TEST_F(StoryMapTest, ShowsTheChosenLevelWhenItOpensAgain)
{
    Win({3, 3, 3, 3, 3, 3, 3});
    Map.OpenStory();
    Seconds(1);
    const float before = NodeX(8);
    EXPECT_TRUE(before > 0 && before < Context.Root->WorldRect().Width / 2) << before;
    Map.Hide();
    Seconds(1);
    Map.OpenStory();
    Seconds(1);
    EXPECT_NEAR(NodeX(8), before, 2);
}

TEST_F(StoryMapTest, FollowsTheFingerAndTheWheelAndTapsOnlyWhatIsTapped)
{
    Win({3, 3, 3, 3});
    Map.OpenStory();
    Seconds(1);
    const float before = NodeX(4);
    Drag(Node(4)->WorldRect().Center(), -300, 0.2); // held still before it is let go
    Seconds(0.5);
    EXPECT_NEAR(NodeX(4), before - 300, 2);
    EXPECT_EQ(Selected(), 5); // no node got a click

    const float held = NodeX(4);
    _application.Queue({.What = InputEvent::Kind::Wheel, .Position = {900, 540}, .Scroll = {0, -1}});
    Frames(2);
    EXPECT_NEAR(NodeX(4), held - 54, 1); // down the wheel is on along the road

    const Vec2 beside = Context.Root->Find("smap-card")->WorldRect().Center() - Vec2{325, 0};
    Panel.PointerDown(0, beside);
    Panel.PointerMove(0, beside + Vec2{10, 0});
    Panel.PointerUp(0, beside + Vec2{10, 0}); // on the card
    Panel.PointerMove(0, {600, 900});
    Frames(2);
    EXPECT_NEAR(NodeX(4), held - 54, 1); // nothing is pressed any more

    Panel.PointerDown(0, {900, 900});
    Panel.PointerMove(0, {850, 900});
    Panel.PointerDown(1, {500, 900}); // another finger comes and goes
    Panel.PointerUp(1, {500, 900});
    Panel.PointerMove(1, {500, 1200});
    Panel.PointerMove(0, {800, 900});
    Seconds(0.2);
    Panel.PointerUp(0, {800, 900});
    Frames(2);
    EXPECT_NEAR(NodeX(4), held - 154, 1);

    Panel.PointerDown(0, {900, 900});
    for (float x = 899.5f; x >= 887; x -= 0.5f) // a thumb rolls slowly, just far enough to drag
    {
        Frames(1);
        Panel.PointerMove(0, {x, 900});
    }
    Panel.PointerUp(0, {887, 900});
    Seconds(0.5);
    EXPECT_NEAR(NodeX(4), held - 154 - 13, 8); // and flings nothing

    Drag({900, 900}, -300);
    Frames(1);
    const float released = NodeX(4);
    Seconds(1);
    const float flung = released - NodeX(4);
    EXPECT_GT(flung, 100);
    Drag({900, 900}, 300, 0, 4); // a mouse tells more often
    Frames(1);
    const float releasedAgain = NodeX(4);
    Seconds(1);
    EXPECT_NEAR(NodeX(4) - releasedAgain, flung, flung / 4);
    for (int i = 0; i < 6; ++i)
        Drag({900, 900}, 900);
    Seconds(3);
    EXPECT_NEAR(NodeX(1), 200 * 1080 / 977.0, 2); // and the land ends
}

TEST_F(StoryMapTest, ShowsNoSignHalf)
{
    Win({3, 3, 3, 3, 3, 3, 3, 3, 3});
    Map.OpenStory();
    Seconds(1);
    const auto place = [this](std::string_view name) { return Context.Root->Find(name)->WorldRect(); };
    int whole = 0, hidden = 0;
    const auto look = [&](const std::string& when)
    {
        const Ui::Element* const gate = Context.Root->Find("map-gate");
        const bool isSeen = gate->Resolved().Opacity > 0.5f;
        EXPECT_EQ(isSeen, !gate->Child(0)->WorldRect().Overlaps(place("smap-card"))) << when;
        ++(isSeen ? whole : hidden);
    };
    for (int i = 0; i < 8; ++i)
    {
        look("after drag " + std::to_string(i));
        Drag({900, 700}, -90, 0.3);
        Seconds(0.5);
    }
    EXPECT_TRUE(whole > 0 && hidden > 0) << whole << " " << hidden;
    Map.OpenWorld(0); // where all signs are new
    Seconds(1);
    look("in another world");
}

TEST_F(StoryMapTest, HidesASignAlsoBehindAPanelThatComesLater)
{
    Panel.Resize(1440, 1080);
    Win({3, 3, 3, 3, 3, 3, 3});
    Map.OpenAfterRace({.World = 0, .Level = 7, .From = 0, .To = 3}); // the next level lies behind the card
    Seconds(1);
    const Ui::Element* const prize = Context.Root->FindClass("smap__finale");
    ASSERT_TRUE(prize->WorldRect().Overlaps(Context.Root->Find("smap-jump")->WorldRect()));
    EXPECT_EQ(prize->Resolved().Opacity, 0);
}

TEST_F(StoryMapTest, EndsWhereTheGateStandsWholeAndClear)
{
    Win({3, 3, 3, 3, 2});
    Map.OpenWorld(1); // shut
    Seconds(1);
    for (const char* const when : {"shut", "open"})
    {
        for (int i = 0; i < 8; ++i)
            Drag({900, 900}, -900);
        Seconds(3);
        const Ui::Element* const gate = Context.Root->Find("map-gate");
        const Rect sign = gate->Child(0)->WorldRect();
        EXPECT_GT(gate->Resolved().Opacity, 0.9f) << when;
        EXPECT_GT(sign.X, 0) << when;
        for (const char* const name : {"smap-goal", "smap-jump", "smap-card", "smap-lock"})
        {
            const auto* const panel = Context.Root->Find(name);
            EXPECT_FALSE(panel->IsShown() && sign.Overlaps(panel->WorldRect())) << when << ": " << name;
        }
        Win({3, 3, 3, 3, 3});
        Map.OpenWorld(1);
        Seconds(1);
    }
}

TEST_F(StoryMapTest, IsWalkedByKeys)
{
    Win({3, 3, 3, 3});
    Services::ControlSettings::SetKeyboardEnabled(true);
    FocusNavigator focus(*Context.Root, [this] { return Map.SheetElement(); });
    const auto frames = [&](int count)
    {
        for (int i = 0; i < count; ++i)
        {
            Frames(1);
            focus.Tick(true);
        }
    };
    const auto press = [&](std::int32_t key)
    {
        for (const auto what : {InputEvent::Kind::KeyDown, InputEvent::Kind::KeyUp})
        {
            _application.Queue({.What = what, .Key = key});
            frames(2);
        }
        frames(50);
        return focus.Current() ? focus.Current()->Name() : std::string();
    };
    Map.OpenStory();
    frames(60);
    EXPECT_EQ(press(Keys::Down), "smap-start");
    std::string at;
    for (int i = 0; i < 4 && !at.starts_with("map-node"); ++i)
        at = press(Keys::Left);
    for (int i = 0; i < 8 && at != "map-node-1"; ++i)
        at = press(Keys::Left);
    EXPECT_EQ(at, "map-node-1"); // which was out of view
    EXPECT_GT(NodeX(1), 0);
    press(Keys::Enter);
    EXPECT_EQ(Selected(), 1);
}

TEST_F(StoryMapTest, ShowsAShutWorldWithoutMovingThere)
{
    Win({3, 3, 2});
    Map.OpenStory();
    Seconds(0.5);
    Press("map-medal-1");
    Seconds(0.5);
    EXPECT_TRUE(Context.Root->Find("smap-lock")->IsShown());
    EXPECT_FALSE(Context.Root->Find("smap-card")->IsShown());
    EXPECT_EQ(Text("smap-lock-count"), "8/15");
    EXPECT_EQ(PlayerProgress::World(), 0);
    Press("smap-lock-go");
    Seconds(0.5);
    EXPECT_TRUE(Context.Root->Find("smap-card")->IsShown());

    Win({3, 3, 3, 3, 3});
    Press("map-medal-1");
    Map.Back(); // before the other world has come
    Seconds(0.5);
    EXPECT_EQ(PlayerProgress::World(), 0);
    Map.OpenStory();
    EXPECT_FALSE(Context.Root->Find("smap-content")->HasClass("smap__content--fade"));
    Map.OpenWorld(3);
    Seconds(0.5);
    EXPECT_TRUE(Context.Root->Find("smap-lock")->IsShown());
    EXPECT_EQ(PlayerProgress::World(), 0);
}

TEST_F(StoryMapTest, LetsWhatLiesOverItShowTheWorld)
{
    auto& camera = Scenes::Current().Add("Camera").Add<Camera>();
    Context.Camera = &camera.Owner();
    Map.OpenStory();
    Map.Cover(true); // at once
    Seconds(2);
    EXPECT_TRUE(camera.IsEnabled());
    Map.Cover(false);
    EXPECT_FALSE(camera.IsEnabled());
    Map.Cover(true);
    Map.Hide();
    Map.OpenStory();
    EXPECT_TRUE(camera.IsEnabled()) << "until the map is there";
    Seconds(2);
    EXPECT_FALSE(camera.IsEnabled());
}

TEST_F(StoryMapTest, KnowsWhoRacesAfterTheRoom)
{
    Map.OpenStory();
    PlayerProgress::SetSelectedElement(Core::Element::Fire);
    Map.Resume();
    EXPECT_TRUE(Context.Root->FindClass("smap__pin-face")->Child(0)->HasClass(Portrait::Face(1)));
}

TEST_F(StoryMapTest, ShowsWhatARaceHasBrought)
{
    Win({3, 3, 2});
    Map.OpenAfterRace({.World = 0, .Level = 3, .From = 0, .To = 2});
    const auto star = [this](int i)
    { return Context.Root->All("smap__star")[static_cast<std::size_t>(2 * 3 + i)]->HasClass("smap__star--hide"); };
    Seconds(0.2);
    EXPECT_TRUE(star(0) && star(1));
    EXPECT_EQ(Selected(), 3);
    Seconds(0.25);
    EXPECT_TRUE(!star(0) && star(1));
    Seconds(2.4);
    EXPECT_FALSE(star(1));
    EXPECT_EQ(Selected(), 4);
    EXPECT_EQ(Toast(), "+2 yıldız · 8/30");

    Services::MotionSettings::SetReduced(true);
    Map.OpenAfterRace({.World = 0, .Level = 3, .From = 0, .To = 2});
    EXPECT_EQ(Selected(), 4); // at once
    EXPECT_EQ(Toast(), "+2 yıldız · 8/30");
}

TEST_F(StoryMapTest, SaysTheGreatestNews)
{
    struct Case
    {
        std::initializer_list<std::int32_t> Stars;
        StoryReveal::Race Race;
        const char* Line;
    };
    const Case cases[] = {
        {{3, 3, 3, 3, 3}, {0, 5, 1, 3, false}, "KUZEY AÇILDI!"},
        {{3, 3, 3, 3, 3, 1}, {0, 6, 0, 1, false}, "+1 yıldız · 16/30"},
        {{2, 2, 2, 2, 2, 2, 2, 2, 2, 2}, {0, 10, 0, 2, false}, "Buzi açıldı!"},
        {{2, 2, 2, 2, 2, 2, 2, 2, 2, 3}, {0, 10, 2, 3, false}, "+1 yıldız · 21/30"}, // it was finished before
        {{2, 2, 2, 2, 2, 2, 2, 2, 2, 2}, {0, 4, 2, 2, false}, ""},
        {{2, 2, 2, 2, 2, 2, 2, 2, 2, 3}, {0, 10, 2, 3, true}, "KRİSTAL KUPA SENİN! + "},
    };
    for (const Case& news : cases)
    {
        SaveService::WipeLocal();
        Services::MotionSettings::SetReduced(true); // at once
        Win(news.Stars);
        Toast();
        Map.OpenAfterRace(news.Race);
        const std::string said = Toast();
        if (std::string_view(news.Line).ends_with("+ "))
            EXPECT_TRUE(said.starts_with(news.Line)) << said;
        else
            EXPECT_EQ(said, news.Line);
    }
}

TEST_F(StoryMapTest, ChoosesTheTrackOfARoom)
{
    std::pair<int, int> picked;
    Map.OpenLobbyTrack(0, 1, [&](int world, int level) { picked = {world, level}; });
    Seconds(0.6);
    EXPECT_EQ(Selected(), 2); // the first one teaches
    Tap(Node(1)->WorldRect().Center());
    EXPECT_EQ(Toast(), "İlk yarış öğretici: odada oynanmaz");
    Tap(Node(3)->WorldRect().Center()); // which has no star so far
    Press("smap-start");
    EXPECT_EQ(picked, std::pair(0, 3));
    Seconds(0.3);
    EXPECT_FALSE(Map.IsOpen());
    EXPECT_TRUE(Raced.empty());
}

TEST_F(StoryMapTest, OpensAWorldWithItsComicOnce)
{
    auto& comic = Context.Nav.Add<ComicSheet>(Context);
    SaveService::State().WorldIntroSeen = 0;
    PlayerProgress::SetSelectedElement(Core::Element::Ice); // who speaks first
    Map.OpenStory();
    Seconds(0.5);
    ASSERT_TRUE(comic.IsOpen());
    EXPECT_FALSE(Context.Root->FindClass("comic__face")->FindClass("portrait__face--ice"));
    Press("comic-next");
    Press("comic-next");
    EXPECT_EQ(Text("comic-next-text"), "BAŞLA");
    EXPECT_TRUE(Raced.empty());
    Press("comic-next");
    EXPECT_FALSE(Raced.empty());
    Map.Hide();
    Seconds(0.5);
    Map.OpenStory();
    EXPECT_FALSE(comic.IsOpen());
}

TEST_F(StoryMapTest, TellsAboutRealPlacesWhereThereAreSome)
{
    auto& place = Context.Nav.Add<PlaceSheet>(Context);
    EXPECT_FALSE(place.Open(0, 0));
    EXPECT_FALSE(place.Open(0, 11));
    EXPECT_FALSE(place.Open(5, 1));
    EXPECT_TRUE(place.Open(3, 10));
    EXPECT_GT(Context.Root->Find("place-marks")->Count(), 0);

    Core::Meta::PlaceCard card{};
    for (const auto& [text, title] : {std::pair(" Seceda ", "3 · Seceda"), {"36 Viraj", "36 Viraj"}})
    {
        card.Title = text;
        EXPECT_EQ(PlaceText::Title(card, 3), title);
    }
    for (const auto& [text, fact] : {std::pair("Yüksek.", "Yüksek"), {"Yüksek...", "Yüksek..."}})
    {
        card.Fact = text;
        EXPECT_EQ(PlaceText::Fact(card), fact);
    }
    Ui::Element flags;
    card.Countries = {"xx", "AT", "IT", "CH", "FR"};
    PlaceText::Flags(&flags, card, 44);
    EXPECT_EQ(flags.Count(), 3);
    card.Countries = {"xx"};
    PlaceText::Flags(&flags, card, 44);
    EXPECT_TRUE(flags.HasClass("hidden"));
}
}

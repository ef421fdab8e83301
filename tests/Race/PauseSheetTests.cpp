#include <SDL2/SDL.h>
#include <gtest/gtest.h>

#include "Race/Hud/NetCard.h"
#include "RunningRace.h"

namespace Tornik::Race
{
namespace
{
constexpr int CountdownFrames = 3 * 60;

class PauseSheetTest : public testing::Test
{
protected:
    void SetUp() override { Stage.Session().SelectedLevel = {0, 2, true}; }
    void PressEscape()
    {
        Stage.Key(Keys::Escape, true);
        Stage.Key(Keys::Escape, false);
        Stage.Frames(2);
    }
    void PressPad(std::int32_t button)
    {
        for (const float value : {1.0f, 0.0f})
        {
            Stage.App().Queue({.What = InputEvent::Kind::PadButton, .Pad = 1, .Code = button, .Value = value});
            Stage.Frames(2);
        }
    }
    void PressStart() { PressPad(PadButtons::Start); }
    void Tap(const char* element)
    {
        const Vec2 place = Stage.PlaceOf(element);
        Stage.Pointer(InputEvent::Kind::PointerDown, place);
        Stage.Frames(1);
        Stage.Pointer(InputEvent::Kind::PointerUp, place);
        Stage.Frames(2);
    }
    static bool IsShown(const char* element) { return Ui::Panel::Current().Root().Find(element)->IsShown(); }

    RunningRace Stage;
};
}

TEST_F(PauseSheetTest, OpensAndClosesByEveryDevice)
{
    const RaceController& race = Stage.Load();
    Stage.App().Queue({.What = InputEvent::Kind::PadConnected, .Pad = 1, .Text = "pad"});
    Stage.Frames(400);
    const std::pair<std::function<void()>, std::function<void()>> ways[] = {
        {[this] { PressEscape(); }, [this] { PressEscape(); }},
        {[this] { PressStart(); }, [this] { PressStart(); }},
        {[this] { Tap("pause"); }, [this] { Tap("pause-resume"); }},
    };
    for (const auto& [open, close] : ways)
    {
        open();
        ASSERT_TRUE(race.Paused());
        ASSERT_TRUE(IsShown("pause-resume"));
        const std::int32_t tick = race.Race()->Tick();
        close();
        EXPECT_FALSE(IsShown("pause-resume"));
        EXPECT_EQ(Stage.Text("pause-count"), "3");
        open(); // too late to think better of it
        EXPECT_FALSE(IsShown("pause-resume"));
        Stage.Frames(CountdownFrames - 20);
        EXPECT_EQ(Stage.Text("pause-count"), "1");
        EXPECT_EQ(race.Race()->Tick(), tick);
        Stage.Frames(30);
        EXPECT_FALSE(race.Paused());
        EXPECT_FALSE(IsShown("pause-count"));
        EXPECT_GT(race.Race()->Tick(), tick);
    }
}

TEST_F(PauseSheetTest, IsUsedByGamepad)
{
    Services::PlayerProgress::S().TutorialDone = false;
    Stage.Session().SelectedLevel = {0, 1, false};
    Stage.Session().Next = Services::RaceRequest{.IsGuided = true};
    const RaceController& race = Stage.Load();
    Stage.App().Queue({.What = InputEvent::Kind::PadConnected, .Pad = 1, .Text = "pad"});
    Stage.Frames(400);
    const auto isRinged = [](const char* element)
    {
        Ui::Element& root = Ui::Panel::Current().Root();
        const Ui::Element& ring = *root.Find("focus-ring");
        return ring.IsShown() && ring.WorldRect().Contains(root.Find(element)->WorldRect().Center());
    };
    PressStart();
    Stage.Frames(20);
    EXPECT_TRUE(isRinged("pause-resume"));
    PressPad(PadButtons::Down);
    PressPad(PadButtons::Right);
    Stage.Frames(20);
    EXPECT_TRUE(isRinged("pause-exit"));
    PressPad(PadButtons::South);
    Stage.Frames(30);
    EXPECT_TRUE(isRinged("pause-skip-no")); // what does no harm comes first
    PressPad(PadButtons::South);
    Stage.Frames(30);
    EXPECT_TRUE(isRinged("pause-resume"));
    PressPad(PadButtons::South);
    Stage.Frames(30);
    EXPECT_EQ(Stage.Text("pause-count"), "3");
    EXPECT_FALSE(isRinged("pause-resume"));
    EXPECT_TRUE(race.MenuAvailable());
}

TEST_F(PauseSheetTest, OpensWhenThePlayerTurnsAway)
{
    const RaceController& race = Stage.Load();
    Stage.Frames(400);
    Stage.App().FocusChanged(true);
    EXPECT_FALSE(race.Paused());
    Stage.App().FocusChanged(false);
    Stage.Frames(2);
    EXPECT_TRUE(race.Paused());
    Tap("pause-resume");
    Stage.App().FocusChanged(false); // during the countdown
    Stage.Frames(2 * CountdownFrames);
    EXPECT_TRUE(race.Paused());
    EXPECT_TRUE(IsShown("pause-resume"));
}

TEST_F(PauseSheetTest, WaitsForWhoLeftWhileTheRaceWasLoaded)
{
    const auto tell = [](SDL_WindowEventID what)
    {
        SDL_Event event{};
        event.type = SDL_WINDOWEVENT;
        event.window.event = static_cast<Uint8>(what);
        SDL_PushEvent(&event);
    };
    tell(SDL_WINDOWEVENT_MINIMIZED);
    const RaceController& race = Stage.Load();
    Stage.Frames(10);
    EXPECT_TRUE(race.Paused());
    tell(SDL_WINDOWEVENT_RESTORED);
    Stage.Frames(400);
    EXPECT_TRUE(IsShown("pause-resume"));
    Tap("pause-resume");
    Stage.Frames(2 * CountdownFrames);
    EXPECT_FALSE(race.Paused());
}

TEST_F(PauseSheetTest, AsksBeforeTheGuideIsSkipped)
{
    Services::PlayerProgress::S().TutorialDone = false;
    Stage.Session().SelectedLevel = {0, 1, false};
    Stage.Session().Next = Services::RaceRequest{.IsGuided = true};
    const RaceController& race = Stage.Load();
    Stage.Frames(400);
    PressEscape();
    Tap("pause-exit");
    EXPECT_TRUE(race.MenuAvailable());
    Tap("pause-skip-no");
    EXPECT_TRUE(IsShown("pause-resume"));
    Tap("pause-exit");
    Tap("pause-skip-yes");
    EXPECT_FALSE(race.MenuAvailable());
    EXPECT_TRUE(Services::PlayerProgress::S().TutorialDone);
}

TEST_F(PauseSheetTest, WarnsOfNoLossInAReplay)
{
    Stage.Session().SelectedLevel = {0, 2, false};
    for (const bool isReplay : {false, true})
    {
        Stage.Session().RecordPlayerInputs(std::vector<std::uint8_t>(3600), 3600);
        Stage.Session().Next = Services::RaceRequest{.IsReplay = isReplay};
        ASSERT_EQ(Stage.Load().IsReplay(), isReplay);
        Stage.Frames(400);
        PressEscape();
        ASSERT_TRUE(IsShown("pause-exit"));
        EXPECT_EQ(IsShown("pause-cons"), !isReplay);
    }
}

TEST_F(PauseSheetTest, TellsWhatBecomesOfABrokenConnection)
{
    using Core::Net::LinkPhase;
    auto* const document = Ui::Panel::Current().Open("ui/race.xml");
    NetCard card(*document);
    const struct
    {
        LinkPhase Phase;
        float Progress;
        const char* Title; // none: nothing is shown
        const char* Sub;
        bool HasBar;
    } cases[] = {
        {LinkPhase::Live, 1, nullptr, "", false},
        {LinkPhase::Interrupted, 1, "Bağlantı koptu", "yeniden bağlanıyor…", false},
        {LinkPhase::CatchingUp, 0.425f, "Yarışa dönülüyor…", "%42", true},
        {LinkPhase::Returning, 1, "Yarışa dönülüyor…", "Kontrol birazdan sende", true},
        {LinkPhase::Live, 1, nullptr, "", false},
        {LinkPhase::Gone, 1, "Yarış bitti", "", false},
    };
    for (const auto& c : cases)
    {
        card.Update(c.Phase, c.Progress);
        Stage.Frames(1);
        EXPECT_EQ(IsShown("net-title"), c.Title != nullptr);
        if (!c.Title)
            continue;
        EXPECT_EQ(Stage.Text("net-title"), c.Title);
        EXPECT_EQ(Stage.Text("net-sub"), c.Sub);
        EXPECT_EQ(IsShown("net-bar"), c.HasBar);
    }
    bool hasLeft = false;
    card.OnLeave = [&] { hasLeft = true; };
    for (int frame = 0; frame < 60 * 21; ++frame)
    {
        card.Update(LinkPhase::Interrupted, 1);
        Stage.Frames(1);
        EXPECT_TRUE(frame > 60 * 19 || !card.Choice());
    }
    ASSERT_TRUE(card.Choice()) << "nobody waits for ever";
    Tap("net-leave");
    EXPECT_TRUE(hasLeft);
    document->Remove();
}
}

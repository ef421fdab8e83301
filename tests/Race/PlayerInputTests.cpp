#include <gtest/gtest.h>

#include "../TestSupport.h"
#include "Core/Race/RunnerState.h"
#include "Core/Track/TrackQuery.h"
#include "Engine/Application.h"
#include "Engine/Device/Device.h"
#include "Engine/Scene/Scene.h"
#include "Race/Input/PlayerTouchInput.h"
#include "Services/Input/GamepadReader.h"
#include "Services/PlayerSettings.h"

namespace Tornik::Race
{
namespace
{
using Kind = InputEvent::Kind;

// What a player's fingers, keys and pad have asked for over a number of ticks.
struct Asked
{
    int Jumps = 0;
    int JumpTicks = 0; // held
    int Slides = 0;
    int DuckTicks = 0; // held
    int Items = 0;
    int Skills = 0;

    bool operator==(const Asked&) const = default;
};
void PrintTo(const Asked& a, std::ostream* out)
{
    *out << a.Jumps << " jumps for " << a.JumpTicks << ", " << a.Slides << " slides for " << a.DuckTicks << ", "
         << a.Items << " items, " << a.Skills << " skills";
}

struct Did
{
    int Frame;
    InputEvent What;
};

class PlayerInput : public testing::Test
{
protected:
    static constexpr float Height = 500;
    static constexpr float Width = 800;

    PlayerInput()
    {
        Device::KeepFilesIn(_folder.Path);
        Services::ControlSettings::SetKeyboardEnabled(true);
        State.HeldItem = Core::ItemKind::Shield;
    }

    // One tick after every frame.
    Asked Play(const std::vector<Did>& script, int frames = 40)
    {
        Asked asked;
        for (int frame = 0; frame < frames; ++frame)
        {
            for (const Did& did : script)
                if (did.Frame == frame)
                    App.Queue(did.What);
            App.RunFrame();
            const Core::RunnerInputFrame now = Input.Next(State, _track, frame);
            asked.Jumps += now.JumpPressed;
            asked.JumpTicks += now.JumpHeld;
            asked.Slides += now.SlidePressed && now.SlamPressed;
            asked.DuckTicks += now.DuckHeld;
            asked.Items += now.ItemPressed;
            asked.Skills += now.AbilityPressed;
        }
        return asked;
    }
    // By parts of the screen.
    static InputEvent Finger(Kind what, float x, float y, int pointer = 0)
    {
        return {.What = what, .Pointer = pointer, .IsTouch = true, .Position = {x * Width, y * Height}};
    }
    static InputEvent Key(Kind what, std::int32_t key) { return {.What = what, .Key = key}; }
    static InputEvent Pad(std::int32_t button, bool isDown)
    {
        return {.What = Kind::PadButton, .Pad = 3, .Code = button, .Value = isDown ? 1.0f : 0.0f};
    }

    Application App{{.Width = 800, .Height = 500, .OffScreen = true, .DrawnFrames = 1 << 30}};
    PlayerTouchInput& Input = Scenes::Current().Add("Input").Add<PlayerTouchInput>();
    Core::RunnerState State;

private:
    Tests::TemporaryFolder _folder;
    InputDevices _devices{App};
    Core::TrackQuery _track{std::make_shared<const Core::TrackProfile>(
        Core::TrackProfile::Build(std::vector{Core::SegmentSpec::Flat(40)}))};
};
}

TEST_F(PlayerInput, TellsTapsHoldsAndSwipesApart)
{
    constexpr Kind Down = Kind::PointerDown;
    constexpr Kind Move = Kind::PointerMove;
    constexpr Kind Up = Kind::PointerUp;
    const struct
    {
        const char* Name;
        std::vector<Did> Script;
        Asked Expected;
    } cases[] = {
        {"tap", {{0, Finger(Down, 0.8f, 0.5f)}, {2, Finger(Up, 0.8f, 0.5f)}}, {.Jumps = 1}},
        {"down and up in one frame", {{0, Finger(Down, 0.8f, 0.5f)}, {0, Finger(Up, 0.8f, 0.5f)}}, {.Jumps = 1}},
        {"hold", {{0, Finger(Down, 0.8f, 0.5f)}, {24, Finger(Up, 0.8f, 0.5f)}}, {.Jumps = 1, .JumpTicks = 20}},
        {"swipe, and on",
         {{0, Finger(Down, 0.8f, 0.5f)},
          {2, Finger(Move, 0.8f, 0.53f)},
          {6, Finger(Move, 0.8f, 0.59f)},
          {9, Finger(Move, 0.8f, 0.8f)},
          {20, Finger(Up, 0.8f, 0.8f)}},
         {.Slides = 1, .DuckTicks = 8}},
        {"swipe in one frame",
         {{0, Finger(Down, 0.8f, 0.5f)}, {0, Finger(Move, 0.8f, 0.65f)}, {0, Finger(Up, 0.8f, 0.65f)}},
         {.Slides = 1, .DuckTicks = 8}},
        {"drift without a swipe",
         {{0, Finger(Down, 0.8f, 0.5f)}, {2, Finger(Move, 0.8f, 0.53f)}, {20, Finger(Up, 0.8f, 0.53f)}},
         {.Jumps = 1, .JumpTicks = 4}},
        {"left half", {{0, Finger(Down, 0.2f, 0.5f)}, {9, Finger(Move, 0.2f, 0.9f)}}, {.Items = 1}},
        {"both thumbs",
         {{0, Finger(Down, 0.2f, 0.5f)}, {0, Finger(Down, 0.8f, 0.5f, 1)}, {2, Finger(Up, 0.8f, 0.5f, 1)}},
         {.Jumps = 1, .Items = 1}},
    };
    for (const auto& one : cases)
    {
        SCOPED_TRACE(one.Name);
        EXPECT_EQ(Play(one.Script), one.Expected);
        Play({{0, Finger(Up, 0, 0)}, {0, Finger(Up, 0, 0, 1)}}, 2);
    }
}

TEST_F(PlayerInput, LeavesControlsAndPausesAlone)
{
    const std::vector<Did> hold = {{0, Finger(Kind::PointerDown, 0.8f, 0.5f)}};
    const std::vector<Did> release = {{0, Finger(Kind::PointerUp, 0.8f, 0.5f)}};
    Input.SetUiHitTest([](Vec2 place) { return place.X > 0.7f * Width; });
    EXPECT_EQ(Play(hold), Asked());
    Play(release, 2);
    Input.SetUiHitTest({});

    Play(hold, 10);
    Input.ClearPending(); // a pause: the finger has to come again
    EXPECT_EQ(Play({}), Asked());
    Play(release, 2);
    EXPECT_EQ(Play(hold).Jumps, 1);
    Play(release, 2);

    Input.RawZonesEnabled = false;
    EXPECT_EQ(Play(hold), Asked());
    Input.VirtualJumpDown();
    EXPECT_EQ(Play({}, 5), (Asked{.Jumps = 1, .JumpTicks = 5}));
}

TEST_F(PlayerInput, ObeysKeysAndPad)
{
    const auto press = [](std::int32_t key) {
        return std::vector<Did>{{0, Key(Kind::KeyDown, key)}, {3, Key(Kind::KeyUp, key)}};
    };
    EXPECT_EQ(Play(press(Keys::Space)), (Asked{.Jumps = 1, .JumpTicks = 3}));
    EXPECT_EQ(Play(press(Keys::Down)), (Asked{.Slides = 1, .DuckTicks = 8}));
    EXPECT_EQ(Play(press(Keys::E)), Asked{.Items = 1});
    EXPECT_EQ(Play(press(Keys::Q)), Asked{.Skills = 1});
    State.HeldItem = Core::ItemKind::None;
    EXPECT_EQ(Play(press(Keys::E)), Asked());
    Services::ControlSettings::SetKeyboardEnabled(false);
    EXPECT_EQ(Play(press(Keys::Space)), Asked());

    // A button that was down when the pad came is no press.
    const std::vector<Did> arrival = {{0, {.What = Kind::PadConnected, .Pad = 3, .Text = "Xbox One"}},
                                      {0, Pad(PadButtons::East, true)},
                                      {5, Pad(PadButtons::East, false)}};
    EXPECT_EQ(Play(arrival), Asked());
    EXPECT_EQ(Play({{0, Pad(PadButtons::East, true)}, {6, Pad(PadButtons::East, false)}}),
              (Asked{.Jumps = 1, .JumpTicks = 6}));
    EXPECT_TRUE(Services::GamepadReader::Active());
    EXPECT_EQ(Services::GamepadReader::Family(), PadFamily::Xbox);
    Play({{0, Finger(Kind::PointerDown, 0.2f, 0.5f)}, {1, Finger(Kind::PointerUp, 0.2f, 0.5f)}}, 3);
    EXPECT_FALSE(Services::GamepadReader::Active());
    EXPECT_TRUE(Services::GamepadReader::Connected());
}

TEST(Pad, KeepsADirectionUntilTheStickIsWellBack)
{
    const struct
    {
        float X;
        float Y;
        Services::NavDir Before;
        Services::NavDir Expected;
    } cases[] = {{0, 0.6f, Services::NavDir::None, Services::NavDir::Up},
                 {0, 0.4f, Services::NavDir::Up, Services::NavDir::Up},
                 {0, 0.3f, Services::NavDir::Up, Services::NavDir::None},
                 {0, 0.4f, Services::NavDir::None, Services::NavDir::None},
                 {0.5f, 0.5f, Services::NavDir::None, Services::NavDir::Up},
                 {-0.9f, 0.3f, Services::NavDir::None, Services::NavDir::Left},
                 {0.9f, -0.4f, Services::NavDir::Down, Services::NavDir::Down}};
    for (const auto& one : cases)
        EXPECT_EQ(Services::PadMap::NavHeld({.StickX = one.X, .StickY = one.Y}, one.Before), one.Expected)
            << one.X << " " << one.Y;
    EXPECT_EQ(Services::PadMap::NavHeld({.DpadUp = true, .StickX = 1}, Services::NavDir::Right), Services::NavDir::Up);
}

TEST(Pad, SpeaksForThePlayerWhenItWasPressedLast)
{
    Services::PadUse use;
    const auto frame =
        [&use](std::initializer_list<std::pair<std::int32_t, Services::PadSnapshot>> pads, bool touching = false)
    {
        use.BeginFrame();
        for (const auto& [id, pad] : pads)
            use.Observe(id, pad);
        use.EndFrame(touching);
    };
    const Services::PadSnapshot south = {.South = true};
    frame({{1, {}}, {2, {}}});
    frame({{1, south}, {2, {}}});
    EXPECT_EQ(use.UsedId(), 1);
    EXPECT_TRUE(use.Latches().DuckPressed && use.Latches().SubmitPressed);
    frame({{1, south}, {2, {.West = true}}});
    EXPECT_EQ(use.UsedId(), 2);
    frame({{1, south}, {2, {.West = true, .LeftTrigger = true}}});
    EXPECT_FALSE(use.Latches().ItemPressed); // one of the two was down already
    frame({{2, {}}}, true);
    EXPECT_FALSE(use.Active());
    EXPECT_EQ(use.UsedId(), 2);
    EXPECT_EQ(use.SlotOf(1), -1);
    frame({});
    EXPECT_EQ(use.UsedId(), -1);
}
}

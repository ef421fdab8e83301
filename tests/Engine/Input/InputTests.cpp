#include <SDL2/SDL.h>
#include <gtest/gtest.h>

#include "Engine/Application.h"
#include "Engine/Input/InputDevices.h"

using namespace Tornik;
using Kind = InputEvent::Kind;

namespace
{
// What the window reports, told without a window, and what the devices make of it in one frame.
struct Desk
{
    SystemInput System;
    InputDevices Devices;
    std::vector<InputEvent> Events;

    void Report(SDL_Event event)
    {
        System.Translate(event, {.Width = 1000, .Height = 500, .PixelsPerPoint = 2}, Events);
    }
    void Frame()
    {
        Devices.Input(Events, {});
        Events.clear();
    }

    void Finger(Uint32 type, SDL_FingerID id, float x, float y)
    {
        SDL_Event event{};
        event.type = type;
        event.tfinger.fingerId = id;
        event.tfinger.x = x;
        event.tfinger.y = y;
        Report(event);
    }
    void Mouse(Uint32 type, Uint8 button, int x, int y)
    {
        SDL_Event event{};
        event.type = type;
        event.button.button = button;
        event.button.x = x;
        event.button.y = y;
        Report(event);
    }
    void Key(Uint32 type, SDL_Scancode place, SDL_Keycode printed, bool repeat = false)
    {
        SDL_Event event{};
        event.type = type;
        event.key.keysym.scancode = place;
        event.key.keysym.sym = printed;
        event.key.repeat = repeat;
        Report(event);
    }
};
}

TEST(Input, FingersKeepTheirPlace)
{
    Desk desk;
    desk.Finger(SDL_FINGERDOWN, 70, 0.1f, 0.2f);
    desk.Finger(SDL_FINGERDOWN, 71, 0.5f, 0.5f);
    desk.Frame();
    const auto touches = desk.Devices.Touches();
    EXPECT_EQ(touches[0].Position, (Vec2{100, 100}));
    EXPECT_TRUE(touches[0].WentDown && touches[1].WentDown);

    desk.Finger(SDL_FINGERUP, 70, 0.1f, 0.2f);
    desk.Finger(SDL_FINGERMOTION, 71, 0.6f, 0.5f);
    desk.Frame();
    EXPECT_TRUE(touches[0].WentUp && !touches[0].IsDown);
    EXPECT_TRUE(touches[1].IsDown && !touches[1].WentDown);
    EXPECT_EQ(touches[1].Position, (Vec2{600, 250}));

    // The free place is taken again; ten fingers are all that count.
    for (int id = 80; id < 95; ++id)
        desk.Finger(SDL_FINGERDOWN, id, 0, 0);
    desk.Finger(SDL_FINGERUP, 94, 0, 0);
    desk.Frame();
    EXPECT_TRUE(touches[0].WentDown);
    for (const Touch& touch : touches)
        EXPECT_TRUE(touch.IsDown);
}

TEST(Input, TheMouseIsAFingerUnlessOneIsThere)
{
    Desk desk;
    desk.Mouse(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_RIGHT, 10, 10);
    desk.Frame();
    EXPECT_FALSE(desk.Devices.IsTouching());

    // Pressed and let go between two frames is seen all the same.
    desk.Mouse(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT, 30, 40);
    desk.Mouse(SDL_MOUSEBUTTONUP, SDL_BUTTON_LEFT, 30, 40);
    desk.Frame();
    const Touch& first = desk.Devices.Touches()[0];
    EXPECT_TRUE(first.WentDown && first.WentUp && !first.IsDown);
    EXPECT_EQ(first.Position, (Vec2{60, 80}));

    desk.Finger(SDL_FINGERDOWN, 5, 0.5f, 0.5f);
    desk.Mouse(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT, 1, 1);
    desk.Mouse(SDL_MOUSEMOTION, 0, 2, 2);
    desk.Mouse(SDL_MOUSEBUTTONUP, SDL_BUTTON_LEFT, 1, 1);
    desk.Frame();
    EXPECT_TRUE(first.IsDown);
    EXPECT_EQ(first.Position, (Vec2{500, 250}));
}

TEST(Input, LeavingTheWindowTakesPointersBack)
{
    Desk desk;
    desk.Mouse(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT, 1, 1);
    desk.Frame();
    SDL_Event lost{};
    lost.type = SDL_WINDOWEVENT;
    lost.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
    desk.Report(lost);
    desk.Mouse(SDL_MOUSEBUTTONUP, SDL_BUTTON_LEFT, 1, 1);
    ASSERT_EQ(desk.Events.size(), 1u);
    EXPECT_EQ(desk.Events[0].What, Kind::PointerCancel);
    desk.Frame();
    EXPECT_FALSE(desk.Devices.Touches()[0].IsDown || desk.Devices.Touches()[0].WentUp);
}

TEST(Input, KeysGoByPlaceAndByPrint)
{
    Desk desk;
    desk.Key(SDL_KEYDOWN, SDL_SCANCODE_Q, SDLK_a); // a French board
    desk.Frame();
    EXPECT_TRUE(desk.Devices.WentDown(Keys::Q) && desk.Devices.PrintedWentDown(U'a'));
    EXPECT_FALSE(desk.Devices.IsDown(Keys::A) || desk.Devices.IsPrintedDown(U'q'));

    desk.Key(SDL_KEYDOWN, SDL_SCANCODE_Q, SDLK_a, true);
    desk.Frame();
    EXPECT_TRUE(desk.Devices.IsDown(Keys::Q) && !desk.Devices.WentDown(Keys::Q));
    desk.Key(SDL_KEYUP, SDL_SCANCODE_Q, SDLK_a);
    desk.Frame();
    EXPECT_FALSE(desk.Devices.IsDown(Keys::Q) || desk.Devices.IsPrintedDown(U'a'));

    desk.Key(SDL_KEYDOWN, SDL_SCANCODE_AC_BACK, SDLK_AC_BACK); // a phone's
    desk.Frame();
    EXPECT_TRUE(desk.Devices.WentDown(Keys::Escape));
}

// A pad that the system knows, through the whole application: it comes, is pressed and goes.
TEST(Input, PadsComeAndGo)
{
    SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1"); // off-screen there is no window in front
    Application application({.OffScreen = true});
    InputDevices devices(application);
    const int index = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, 6, 15, 0);
    ASSERT_GE(index, 0) << SDL_GetError();
    application.RunFrame();
    ASSERT_EQ(devices.Gamepads().size(), 1u);
    const int id = devices.Gamepads()[0].Id;
    SDL_Joystick* stick = SDL_JoystickFromInstanceID(id);
    ASSERT_TRUE(stick);

    SDL_JoystickSetVirtualButton(stick, PadButtons::East, 1);
    SDL_JoystickSetVirtualAxis(stick, PadAxes::LeftY, -32768); // pushed away from the player
    application.RunFrame();
    EXPECT_TRUE(devices.Gamepads()[0].IsDown(PadButtons::East));
    EXPECT_EQ(devices.Gamepads()[0].Axis(PadAxes::LeftY), 1);

    SDL_JoystickDetachVirtual(index);
    application.RunFrame();
    EXPECT_TRUE(devices.Gamepads().empty());
    EXPECT_FALSE(InputDevices::Rumble(id, 1, 1, 0.1f));
}

TEST(Input, MadeUpEventsCountLikeRealOnes)
{
    Application application({.OffScreen = true});
    InputDevices devices(application);
    application.Queue({.What = Kind::PadConnected, .Pad = 900, .Code = SDL_CONTROLLER_TYPE_PS5, .Text = "Phantom"});
    application.Queue({.What = Kind::PadButton, .Pad = 900, .Code = PadButtons::South, .Value = 1});
    application.Queue({.What = Kind::PointerDown, .Pointer = 7, .IsTouch = true, .Position = {5, 6}});
    application.RunFrame();
    ASSERT_EQ(devices.Gamepads().size(), 1u);
    const Gamepad& pad = devices.Gamepads()[0];
    EXPECT_EQ(pad.Name + pad.Layout, "PhantomPS5");
    EXPECT_EQ(pad.Family, PadFamily::PlayStation);
    EXPECT_TRUE(pad.IsDown(PadButtons::South));
    EXPECT_TRUE(devices.HasTouchscreen());
    EXPECT_TRUE(devices.Touches()[7].WentDown);

    for (const float value : {1.0f, 0.0f}) // a tap within one frame is seen all the same
        application.Queue({.What = Kind::PadButton, .Pad = 900, .Code = PadButtons::East, .Value = value});
    application.Queue({.What = Kind::PadButton, .Pad = 900, .Code = PadButtons::South, .Value = 0});
    application.RunFrame();
    EXPECT_TRUE(pad.IsDown(PadButtons::East) && !pad.IsDown(PadButtons::South));
    application.RunFrame();
    EXPECT_FALSE(pad.IsDown(PadButtons::East));
}

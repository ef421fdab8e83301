#include <SDL2/SDL.h>

#include "../ServicesTest.h"
#include "Engine/Clock.h"
#include "Engine/Input/InputDevices.h"
#include "Race/Input/GamepadHaptics.h"
#include "Services/Haptics/HapticLibrary.h"

namespace Tornik::Services
{
namespace
{
// Strengths that the slow motor of a pad was told, one after the other.
struct SlowMotor
{
    std::vector<int> Told;

    static int SDLCALL Turn(void* motor, Uint16 slow, Uint16 /*fast*/)
    {
        static_cast<SlowMotor*>(motor)->Told.push_back(slow);
        return 0;
    }
};

struct GamepadRumble : Tests::ServicesTest
{
};

TEST_F(GamepadRumble, FadesWithTheCueAndEnds)
{
    SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1"); // off-screen there is no window in front
    const InputDevices devices(TheApplication);
    SlowMotor motor;
    SDL_VirtualJoystickDesc pad{};
    pad.version = SDL_VIRTUAL_JOYSTICK_DESC_VERSION;
    pad.type = SDL_JOYSTICK_TYPE_GAMECONTROLLER;
    pad.naxes = 6;
    pad.nbuttons = 15;
    pad.userdata = &motor;
    pad.Rumble = &SlowMotor::Turn;
    const int index = SDL_JoystickAttachVirtualEx(&pad);
    ASSERT_GE(index, 0) << SDL_GetError();
    Frames(3);
    ASSERT_EQ(devices.Gamepads().size(), 1u);
    const auto library = HapticLibrary::OfTheGame();
    const auto cues = library->BuildCues(nullptr);
    Race::GamepadHaptics haptics;
    haptics.Load(cues, *library);
    EXPECT_FALSE(haptics.CanPlay(0)) << "nobody has touched it";
    SDL_JoystickSetVirtualButton(SDL_JoystickFromInstanceID(devices.Gamepads()[0].Id), PadButtons::South, 1);
    Frames(3);

    ASSERT_TRUE(haptics.CanPlay(0));
    const auto blow = std::ranges::find(cues, HapticCueId::Go, &HapticCue::Id) - cues.begin();
    haptics.Play(static_cast<std::int32_t>(blow), 0, false);
    for (int i = 0; i < 20; ++i)
    {
        Frames(1);
        haptics.Frame(Clock::Frame().Real);
    }
    ASSERT_GE(motor.Told.size(), 4u);
    EXPECT_GT(motor.Told.front(), 40000);
    EXPECT_TRUE(std::ranges::is_sorted(motor.Told, std::greater()));
    EXPECT_EQ(motor.Told.back(), 0);
    SDL_JoystickDetachVirtual(index);
}
}
}

/*
 * Plugs a virtual gamepad into SDL and records each strength that the haptics send to its two
 * motors, to check the course of whole cues. The fixture attaches the pad, lets a few frames pass
 * until it is noticed, and then loads the cues. A pad has to be touched before it may rumble, so a
 * test calls Touch before Feel.
 */
#include <SDL2/SDL.h>

#include "../ServicesTest.h"
#include "Engine/Clock.h"
#include "Engine/Input/InputDevices.h"
#include "Services/Haptics/GamepadHaptics.h"
#include "Services/Haptics/HapticLibrary.h"

namespace Tornik::Services
{
namespace
{
// Strengths that the motors of a pad were told, one after the other.
struct Motors
{
    std::vector<int> Slow;
    std::vector<int> Fast;

    // SDL calls this through a C function pointer, so it is static and gets its object back as
    // userdata. Strengths run from 0 to 65535, and a return of 0 means success.
    static int SDLCALL Turn(void* motors, Uint16 slow, Uint16 fast)
    {
        static_cast<Motors*>(motors)->Slow.push_back(slow);
        static_cast<Motors*>(motors)->Fast.push_back(fast);
        return 0;
    }
};

struct GamepadRumble : Tests::ServicesTest
{
    GamepadRumble()
    {
        SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1"); // off-screen there is no window in front
        SDL_VirtualJoystickDesc pad{};
        pad.version = SDL_VIRTUAL_JOYSTICK_DESC_VERSION;
        pad.type = SDL_JOYSTICK_TYPE_GAMECONTROLLER;
        pad.naxes = 6;
        pad.nbuttons = 15;
        // SDL keeps this bare pointer for as long as the pad is attached, so Pad must neither move
        // nor end before that.
        pad.userdata = &Pad;
        pad.Rumble = &Motors::Turn;
        _index = SDL_JoystickAttachVirtualEx(&pad);
        Frames(3);
        Haptics.Load(_cues, *_library);
    }
    // The body of a destructor runs before the members go, so the pad is detached while Pad still
    // exists.
    ~GamepadRumble() override { Unplug(); }

    void Unplug() const { SDL_JoystickDetachVirtual(_index); }

    void Touch()
    {
        SDL_JoystickSetVirtualButton(SDL_JoystickFromInstanceID(_devices.Gamepads()[0].Id), PadButtons::South, 1);
        Frames(3);
    }
    // Empties the record first, so that it holds this cue alone. Forty frames at 60 per second are
    // some 667 ms, and one frame at a time is needed because Haptics.Frame sets the motors anew by
    // the current time.
    void Feel(HapticCueId cue)
    {
        Pad = {};
        const auto slot = std::ranges::find(_cues, cue, &HapticCue::Id) - _cues.begin();
        ASSERT_TRUE(Haptics.CanPlay(static_cast<std::int32_t>(slot)));
        Haptics.Play(static_cast<std::int32_t>(slot), 0, false);
        for (int i = 0; i < 40; ++i)
        {
            Frames(1);
            Haptics.Frame(Clock::Frame().Real);
        }
    }

    Motors Pad;
    GamepadHaptics Haptics;

private:
    const InputDevices _devices{TheApplication};
    const std::shared_ptr<const HapticLibrary> _library = HapticLibrary::OfTheGame();
    // Members are built in the order of their declaration, so _library has to stay above _cues.
    const std::vector<HapticCue> _cues = _library->BuildCues(nullptr);
    int _index = -1;
};

TEST_F(GamepadRumble, FadesWithABlowAndBeatsLikeAHeart)
{
    EXPECT_FALSE(Haptics.CanPlay(0)) << "nobody has touched it";
    Touch();

    Feel(HapticCueId::Go);
    ASSERT_GE(Pad.Slow.size(), 4u);
    EXPECT_GT(Pad.Slow.front(), 40000);
    // The strength may stay level from one frame to the next but never rise, and the last value
    // has to be 0, or the pad would go on rumbling.
    EXPECT_TRUE(std::ranges::is_sorted(Pad.Slow, std::greater()));
    EXPECT_EQ(Pad.Slow.back(), 0);
    std::string report;
    Haptics.DiagnoseRace(report);
    EXPECT_THAT(report, testing::EndsWith(" vibrate_max_ms=150")) << "as long as it turned";

    Feel(HapticCueId::Heartbeat);
    // The first zero is the gap between the two beats. The greatest strength from there on is the
    // peak of the second one.
    const auto pause = std::ranges::find(Pad.Slow, 0);
    ASSERT_NE(pause, Pad.Slow.end());
    const int second = *std::max_element(pause, Pad.Slow.end());
    EXPECT_GT(Pad.Slow.front(), second) << "the first beat is the stronger one";
    EXPECT_GT(second, 20000);
    EXPECT_LT(Pad.Fast.front(), Pad.Slow.front()) << "dull";

    // The pad goes while a cue is playing, so both Frame and Stop are called for a device that is
    // no longer there.
    Haptics.Play(0, 0, false);
    Unplug();
    Frames(2);
    Haptics.Frame(Clock::Frame().Real);
    Haptics.Stop();
    EXPECT_FALSE(Haptics.Supported()) << "gone amid a cue";
    EXPECT_FALSE(Haptics.CanPlay(0));
}
}
}

#include "Race/Input/PlayerTouchInput.h"

#include <algorithm>
#include <utility>

#include "Core/Race/RunnerState.h"
#include "Engine/Application.h"
#include "Engine/Clock.h"
#include "Services/Input/GamepadReader.h"

namespace Tornik::Race
{
void PlayerTouchInput::Read()
{
    if (std::exchange(_lastRead, Clock::Frame().Number) == Clock::Frame().Number)
        return;
    bool held = false;
    const auto touches = InputDevices::Current().Touches();
    for (std::size_t i = 0; i < touches.size(); ++i)
    {
        const Touch& touch = touches[i];
        if (touch.WentDown)
            Begin(_fingers[i], touch.Start);
        if (touch.IsDown || touch.WentUp)
            held |= Track(_fingers[i], touch);
    }
    held |= ReadKeys();
    held |= ReadPad();
    _jumpHeld = held || _virtualJumpHeld;
}

void PlayerTouchInput::Begin(Finger& finger, Vec2 place)
{
    finger = {.StartTime = Clock::Frame().Real};
    finger.UiOwned = !RawZonesEnabled || (_uiHitTest && _uiHitTest(place));
    if (finger.UiOwned)
        return;
    finger.RightHalf = place.X >= static_cast<float>(Application::Current().Window().Width()) / 2;
    finger.JumpPending = finger.RightHalf;
    _actionPressed |= !finger.RightHalf;
}

bool PlayerTouchInput::Track(Finger& finger, const Touch& touch)
{
    if (finger.UiOwned || !finger.RightHalf)
        return false;
    const auto height = static_cast<float>(Application::Current().Window().Height());
    const float down = touch.Position.Y - touch.Start.Y;
    const double age = Clock::Frame().Real - finger.StartTime;
    const bool inTime = age <= SwipeMaxSeconds;
    if (!finger.Swiped && inTime && down >= SwipeFraction * height)
    {
        finger.Swiped = true;
        finger.JumpPending = false;
        _swipeDown = true;
    }
    const bool drifting = inTime && down >= DownDriftFraction * height;
    if (finger.JumpPending && (touch.WentUp || (age >= JumpCommitSeconds && !drifting)))
    {
        finger.JumpPending = false;
        finger.JumpFired = true;
        _jumpPressed = true;
    }
    return touch.IsDown && finger.JumpFired;
}

// The player reads of them in PadGlyphs::Keyboard and in the hint of ui/race.xml.
bool PlayerTouchInput::ReadKeys()
{
    const InputDevices* const keys = Services::GamepadReader::Keys();
    if (!keys)
        return false;
    const auto any = [](auto test, std::initializer_list<std::int32_t> all)
    { return std::any_of(all.begin(), all.end(), test); };
    const auto wentDown = [keys](std::int32_t key) { return keys->WentDown(key); };
    const auto isDown = [keys](std::int32_t key) { return keys->IsDown(key); };
    _jumpPressed |= any(wentDown, {Keys::Space, Keys::W, Keys::Up});
    _swipeDown |= any(wentDown, {Keys::S, Keys::Down});
    _actionPressed |= any(wentDown, {Keys::D, Keys::E});
    _abilityPending |= any(wentDown, {Keys::Q, Keys::F});
    return any(isDown, {Keys::Space, Keys::W, Keys::Up});
}

bool PlayerTouchInput::ReadPad()
{
    const Services::PadLatches pad = Services::GamepadReader::Latches();
    _jumpPressed |= pad.JumpPressed;
    _swipeDown |= pad.DuckPressed;
    _actionPressed |= pad.ItemPressed;
    _abilityPending |= pad.SkillPressed;
    return pad.JumpHeld;
}

Core::RunnerInputFrame PlayerTouchInput::Next(const Core::RunnerState& state, const Core::TrackQuery&,
                                              std::int32_t tick)
{
    if (_jumpPressed)
        LastJumpPressTick = tick;
    if (_swipeDown)
    {
        LastDuckPressTick = tick;
        _duckHoldLeft = DuckHoldTicks;
    }
    const Core::RunnerInputFrame frame = {.JumpPressed = _jumpPressed,
                                          .JumpHeld = _jumpHeld,
                                          .SlamPressed = _swipeDown, // the race knows which of the two it is
                                          .SlidePressed = _swipeDown,
                                          .ItemPressed = (_actionPressed || _virtualActionPending) &&
                                                         state.HeldItem != Core::ItemKind::None,
                                          .AbilityPressed = _abilityPending,
                                          .DuckHeld = _duckHoldLeft > 0};
    _duckHoldLeft = std::max(0, _duckHoldLeft - 1);
    _jumpPressed = _swipeDown = _actionPressed = _virtualActionPending = _abilityPending = false;
    return frame;
}

void PlayerTouchInput::ClearPending()
{
    _jumpPressed = _swipeDown = _actionPressed = _virtualActionPending = _abilityPending = false;
    _jumpHeld = _virtualJumpHeld = false;
    _duckHoldLeft = 0;
    for (Finger& finger : _fingers)
    {
        finger.JumpPending = false;
        finger.UiOwned = true;
    }
}
}

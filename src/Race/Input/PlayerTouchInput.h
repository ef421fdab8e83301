#pragma once

#include <array>
#include <cstdint>
#include <functional>

#include "Core/Race/IRunnerInput.h"
#include "Engine/Input/InputDevices.h"
#include "Engine/Scene/Component.h"

namespace Tornik::Race
{
// The local player: fingers, mouse, keys, gamepad and the buttons on the screen become one frame of input for each tick
// of the race. What is pressed between two ticks waits for the next one.
//
// The right half of the screen jumps, and slides with a quick swipe down; the left half uses the item.
class PlayerTouchInput final : public Component, public Core::IRunnerInput
{
public:
    static constexpr int MaxTouches = SystemInput::MaxPointers;
    // A finger that may still turn into a swipe has this long before it counts as a jump.
    static constexpr double JumpCommitSeconds = 0.065;
    static constexpr float DownDriftFraction = 0.012f; // of the screen's height: the start of a swipe
    static constexpr std::int32_t DuckHoldTicks = 8;

    float SwipeFraction = 0.08f; // of the screen's height
    double SwipeMaxSeconds = 0.25;

    // Says whether a place on the screen, in pixels, belongs to a control.
    void SetUiHitTest(std::function<bool(Vec2)> hitTest) { _uiHitTest = std::move(hitTest); }
    bool RawZonesEnabled = true; // off while the player has buttons instead

    // The buttons on the screen.
    void VirtualAction() { _virtualActionPending = true; }
    void VirtualAbility() { _abilityPending = true; }
    void VirtualJumpDown() { _jumpPressed = _virtualJumpHeld = true; }
    void VirtualJumpUp() { _virtualJumpHeld = false; }
    void VirtualSlide() { _swipeDown = true; }

    [[nodiscard]] bool DuckPending() const { return _swipeDown; }
    [[nodiscard]] bool AnyPending() const
    {
        return _jumpPressed || _swipeDown || _actionPressed || _virtualActionPending || _abilityPending;
    }
    void ClearPending(); // fingers that are down now do nothing any more

    std::int32_t LastJumpPressTick = -1;
    std::int32_t LastDuckPressTick = -1;

    void FixedStep() override { Read(); } // before the race's own, so that a press doesn't wait for the next frame's
    void Frame() override { Read(); }     // where no step is due, as in a pause
    Core::RunnerInputFrame Next(const Core::RunnerState& state, const Core::TrackQuery& track,
                                std::int32_t tick) override;

private:
    struct Finger
    {
        double StartTime = 0; // real time
        bool UiOwned = false;
        bool RightHalf = false;
        bool JumpPending = false;
        bool JumpFired = false;
        bool Swiped = false;
    };
    void Read(); // once a frame, whoever asks first
    void Begin(Finger& finger, Vec2 place);
    bool Track(Finger& finger, const Touch& touch); // whether it holds the jump
    bool ReadKeys();                                // the same
    bool ReadPad();

    std::function<bool(Vec2)> _uiHitTest;
    std::array<Finger, MaxTouches> _fingers;
    bool _jumpPressed = false;
    bool _actionPressed = false;
    bool _swipeDown = false;
    bool _virtualActionPending = false;
    bool _abilityPending = false;
    bool _jumpHeld = false;
    bool _virtualJumpHeld = false;
    std::int32_t _duckHoldLeft = 0;
    std::int64_t _lastRead = -1; // frame
};
}

#include "Race/Input/GamepadHaptics.h"

#include <algorithm>
#include <cmath>

#include "Engine/Clock.h"
#include "Race/Input/GamepadReader.h"
#include "Services/Haptics/HapticLibrary.h"

namespace Tornik::Race
{
namespace
{
constexpr float TapMs = 45;            // a motor needs longer than a phone to be felt
constexpr float LongestSeconds = 0.5f; // without a frame: a game that hangs mustn't rumble on
constexpr float Levels = 32;           // strengths that are told apart, so that a pad isn't told the same all the time

float Level(float strength)
{
    return std::round(std::min(strength, 1.0f) * Levels) / Levels;
}
}

GamepadHaptics::Motors GamepadHaptics::At(const Services::HapticCue& cue, float timeMs, float strength)
{
    Motors motors;
    const auto add = [&motors, strength](float intensity, float sharpness)
    {
        motors.Slow = std::max(motors.Slow, Level(strength * intensity * std::min(1.0f, 2 * (1 - sharpness))));
        motors.Fast = std::max(motors.Fast, Level(strength * intensity * std::min(1.0f, 2 * sharpness)));
    };
    for (const Services::HapticTransient& tap : cue.Transients)
        if (timeMs >= tap.TimeMs && timeMs < tap.TimeMs + TapMs)
            add(tap.Intensity, tap.Sharpness);
    for (const Services::HapticSegment& segment : cue.Segments)
    {
        const Services::HapticPoint point = segment.Sample(timeMs);
        add(point.Intensity, point.Sharpness);
    }
    return motors;
}

void GamepadHaptics::Load(std::span<const Services::HapticCue> cues, const Services::HapticLibrary& library)
{
    _cues = cues;
    _steps = library.Director.Steps;
}

bool GamepadHaptics::Supported() const
{
    return GamepadReader::Used() != nullptr;
}

// A pad that lies on the table while the player uses a finger or the mouse stays still.
bool GamepadHaptics::CanPlay(std::int32_t) const
{
    return GamepadReader::Active();
}

void GamepadHaptics::Play(std::int32_t slot, std::int32_t step, bool)
{
    const Gamepad* const pad = GamepadReader::Used();
    if (!pad)
        return;
    if (pad->Id != _pad)
        Stop();
    _pad = pad->Id;
    _playing = &_cues[static_cast<std::size_t>(slot)];
    _startedAt = Clock::Frame().Real;
    Escalate(slot, step);
}

void GamepadHaptics::Escalate(std::int32_t, std::int32_t step)
{
    _strength = _steps[static_cast<std::size_t>(step)];
    Frame(Clock::Frame().Real);
}

void GamepadHaptics::Stop()
{
    _playing = nullptr;
    Turn({});
}

void GamepadHaptics::SetForeground(bool foreground)
{
    if (!foreground)
        Stop();
}

void GamepadHaptics::Frame(double now)
{
    if (!_playing)
        return;
    const auto timeMs = static_cast<float>((now - _startedAt) * 1000);
    if (timeMs >= std::max(_playing->LengthMs, TapMs))
        Stop();
    else
        Turn(At(*_playing, timeMs, _strength));
}

void GamepadHaptics::Turn(const Motors& motors)
{
    if (motors == _motors)
        return;
    _motors = motors;
    InputDevices::Rumble(_pad, motors.Slow, motors.Fast, LongestSeconds);
}
}

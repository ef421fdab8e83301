#include "Services/Haptics/GamepadVibrator.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Engine/Clock.h"
#include "Services/Input/GamepadReader.h"

namespace Tornik::Services
{
namespace
{
// A motor needs a moment to be felt: it starts with a ramp and turns on for a while after its peak.
constexpr float RampMs = 10;
constexpr float AfterMs = 25;
constexpr float LongestSeconds = 0.5f; // without a frame: a game that hangs mustn't rumble on
constexpr float Levels = 32;           // strengths that are told apart, so that a pad isn't told the same all the time

float Level(float strength)
{
    return std::round(std::min(strength, 1.0f) * Levels) / Levels;
}

std::int64_t Nanoseconds(const Stopwatch& watch)
{
    return static_cast<std::int64_t>(watch.Ms() * 1e6);
}
}

std::vector<std::int32_t> GamepadVibrator::Init(std::span<const float> steps)
{
    _steps.assign(steps.begin(), steps.end());
    _effects.clear();
    _playing = nullptr;
    _diag = {};
    constexpr std::int32_t Api = 36; // the first whose devices play ramps
    constexpr std::int32_t Yes = 1, Any = 0, None = 0;
    return {Api, Yes, Yes, Yes, static_cast<std::int32_t>(RampMs), Any, Any, None};
}

std::int32_t GamepadVibrator::RegisterPulse(std::int32_t slot, std::int64_t ms)
{
    constexpr std::int32_t Full = 255;
    return RegisterWaveform(slot, {&ms, 1}, {&Full, 1});
}

std::int32_t GamepadVibrator::RegisterWaveform(std::int32_t slot, std::span<const std::int64_t> timings,
                                               std::span<const std::int32_t> amplitudes)
{
    const Stopwatch watch;
    Effect effect;
    float ms = 0;
    for (std::size_t i = 0; i < std::min(timings.size(), amplitudes.size()); ++i)
    {
        const float strength = static_cast<float>(amplitudes[i]) / 255;
        effect.push_back({ms, strength});
        effect.push_back({ms += static_cast<float>(timings[i]), strength});
    }
    return Keep(slot, std::move(effect), watch);
}

std::int32_t GamepadVibrator::RegisterEnvelope(std::int32_t slot, std::span<const float> intensities,
                                               std::span<const float> sharpness,
                                               std::span<const std::int64_t> durations, float initialSharpness)
{
    const Stopwatch watch;
    Effect effect = {{0, 0, initialSharpness}};
    for (std::size_t i = 0; i < std::min({intensities.size(), sharpness.size(), durations.size()}); ++i)
        effect.push_back({effect.back().Ms + static_cast<float>(durations[i]), intensities[i], sharpness[i]});
    return Keep(slot, std::move(effect), watch);
}

std::int32_t GamepadVibrator::Keep(std::int32_t slot, Effect effect, const Stopwatch& watch)
{
    const bool isSound = slot >= 0 && effect.size() > 1;
    if (isSound)
    {
        const auto index = static_cast<std::size_t>(slot);
        _effects.resize(std::max(_effects.size(), index + 1));
        _effects[index] = std::move(effect);
    }
    _diag[RegisterTime] += Nanoseconds(watch);
    ++_diag[isSound ? RegisteredCues : FailedCues];
    return isSound ? Registered : 0;
}

void GamepadVibrator::Play(std::int32_t slot, std::int32_t step)
{
    const Stopwatch watch;
    const Gamepad* const pad = GamepadReader::Used();
    if (!pad)
        return;
    if (pad->Id != _pad)
        Stop();
    NoteLength();
    _pad = pad->Id;
    _playing = &_effects[static_cast<std::size_t>(slot)];
    _startedAt = Clock::Frame().Real;
    Strengthen(step);
    ++_diag[Plays];
    _diag[LongestPlayCall] = std::max(_diag[LongestPlayCall], Nanoseconds(watch));
}

void GamepadVibrator::Strengthen(std::int32_t step)
{
    _strength = _steps[static_cast<std::size_t>(step)];
    Frame(Clock::Frame().Real);
}

void GamepadVibrator::Stop()
{
    NoteLength();
    _playing = nullptr;
    Turn({});
}

// Of what has played until now.
void GamepadVibrator::NoteLength()
{
    const double seconds = _playing ? Clock::Frame().Real - _startedAt : 0;
    _diag[LongestVibration] = std::max(_diag[LongestVibration], static_cast<std::int64_t>(seconds * 1e9));
}

void GamepadVibrator::Frame(double now)
{
    if (!_playing)
        return;
    const auto ms = static_cast<float>((now - _startedAt) * 1000);
    if (ms >= _playing->back().Ms + AfterMs)
        Stop();
    else
        Turn(At(ms));
}

// The strongest of what plays about now, so that no tap falls between two frames.
GamepadVibrator::Motors GamepadVibrator::At(float ms) const
{
    Motors motors;
    for (std::size_t i = 1; i < _playing->size(); ++i)
    {
        const Point& from = (*_playing)[i - 1];
        const Point& to = (*_playing)[i];
        const float first = std::max(from.Ms, ms - AfterMs);
        const float last = std::min(to.Ms, ms + RampMs);
        if (first > last || from.Ms >= to.Ms)
            continue;
        for (const float at : {first, last})
        {
            const float part = (at - from.Ms) / (to.Ms - from.Ms);
            const float strength = _strength * std::lerp(from.Intensity, to.Intensity, part);
            const float sharpness = std::lerp(from.Sharpness, to.Sharpness, part);
            motors.Slow = std::max(motors.Slow, Level(strength * std::min(1.0f, 2 * (1 - sharpness))));
            motors.Fast = std::max(motors.Fast, Level(strength * std::min(1.0f, 2 * sharpness)));
        }
    }
    return motors;
}

void GamepadVibrator::Turn(const Motors& motors)
{
    if (motors == _motors)
        return;
    _motors = motors;
    InputDevices::Rumble(_pad, motors.Slow, motors.Fast, LongestSeconds);
}

void GamepadVibrator::DiagBeginRace()
{
    _diag[Plays] = _diag[LongestPlayCall] = _diag[LongestVibration] = 0;
}
}

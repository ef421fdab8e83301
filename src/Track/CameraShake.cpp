#include "Track/CameraShake.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Tornik::Track
{
namespace
{
double DampingOf(const CameraShake::Tuning& tuning)
{
    return std::clamp(static_cast<double>(tuning.KickDamping), 0.05, 0.95);
}

double FrequencyOf(const CameraShake::Tuning& tuning)
{
    return std::max(0.1, static_cast<double>(tuning.KickFrequency)) * 2 * std::numbers::pi;
}

// How far a spring at rest swings out for a push of one, times its frequency.
double PeakFactor(double damping)
{
    return std::exp(-damping * std::acos(damping) / std::sqrt(1 - damping * damping));
}
}

void CameraShake::AddTrauma(float amount)
{
    _pending = std::max(_pending, std::min(1.0f, amount));
}

void CameraShake::Kick(float peakX, float peakY, const Tuning& tuning)
{
    const auto push = static_cast<float>(FrequencyOf(tuning) / PeakFactor(DampingOf(tuning)));
    _kickX.Speed += peakX * push;
    _kickY.Speed += peakY * push;
}

// The exact way of a damped spring, so that it swings alike at every frame rate.
void CameraShake::Spring::Step(float dt, const Tuning& tuning)
{
    if (Place == 0 && Speed == 0)
        return;
    const double damping = DampingOf(tuning);
    const double frequency = FrequencyOf(tuning);
    const double damped = frequency * std::sqrt(1 - damping * damping);
    const double angle = damped * static_cast<double>(dt);
    const double fade = std::exp(-damping * frequency * static_cast<double>(dt));
    const double x = static_cast<double>(Place);
    const double v = static_cast<double>(Speed);
    Place = static_cast<float>(fade * (std::cos(angle) * x + (damping * frequency * x + v) / damped * std::sin(angle)));
    Speed = static_cast<float>(fade * (std::cos(angle) * v - (frequency * frequency * x + damping * frequency * v) /
                                                                 damped * std::sin(angle)));
}

void CameraShake::Step(float dt, float intensity, const Tuning& tuning)
{
    _trauma = std::min(1.0f, _trauma + _pending);
    _pending = 0;
    if (dt > 0)
    {
        _time += dt;
        _kickX.Step(dt, tuning);
        _kickY.Step(dt, tuning);
    }
    intensity = std::clamp(intensity, 0.0f, 1.0f);
    const float strength = intensity * std::pow(_trauma, std::max(1.0f, tuning.Power));
    const float at = _time * tuning.Frequency;
    _offsetX = strength * tuning.MaxOffset * Noise(_seed, at) + intensity * _kickX.Place;
    _offsetY = strength * tuning.MaxOffset * Noise(_seed + 1, at) + intensity * _kickY.Place;
    _roll = strength * tuning.MaxRoll * Noise(_seed + 2, at);
    if (dt > 0)
        _trauma = std::max(0.0f, _trauma - tuning.Decay * dt);
}

void CameraShake::Reset()
{
    _pending = _trauma = _offsetX = _offsetY = _roll = 0;
    _kickX = _kickY = {};
}

float CameraShake::Gradient(std::uint32_t seed, std::int32_t i)
{
    std::uint32_t h = static_cast<std::uint32_t>(i) * 0x9E3779B1 ^ seed * 0x85EBCA77;
    h ^= h >> 15;
    h *= 0x2C1B3C6D;
    h ^= h >> 12;
    h *= 0x297A2D39;
    h ^= h >> 15;
    return static_cast<float>(h & 0xFFFF) / 32767.5f - 1;
}

float CameraShake::Noise(std::uint32_t seed, float x)
{
    const float whole = std::floor(x);
    const auto i = static_cast<std::int32_t>(whole);
    const float f = x - whole;
    const float a = f * Gradient(seed, i);
    const float b = (f - 1) * Gradient(seed, i + 1);
    const float fade = f * f * f * (f * (6 * f - 15) + 10);
    return 2 * (a + fade * (b - a));
}
}

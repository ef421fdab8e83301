#include "Runner/Menu/MenuMotion.h"

#include <array>
#include <cmath>
#include <numbers>

#include "Engine/Math/Vectors.h"

namespace Tornik::Runner::MenuMotion
{
namespace
{
constexpr float Gravity = 9.81f;
constexpr float HopCrouch = 0.12f; // seconds each
constexpr float HopPush = 0.09f;
constexpr float HopTakeoff = HopCrouch + HopPush;
constexpr float HopAir = 0.42f;
constexpr float HopImpact = 0.07f;
constexpr float HopSettle = 0.25f;

constexpr float CrouchSquash = 0.92f;
constexpr float PushStretch = 1.05f;
constexpr float FallStretch = 1.02f;
constexpr float ImpactSquash = 0.92f;

constexpr double DanceClipBpm = 163.965;
}

float HopHeight(float t)
{
    const float air = t - HopTakeoff;
    return air <= 0 || air >= HopAir ? 0 : 0.5f * Gravity * air * (HopAir - air);
}

float HopSquash(float t)
{
    struct Phase
    {
        float Seconds;
        float To;
    };
    constexpr std::array<Phase, 6> phases = {{{HopCrouch, CrouchSquash},
                                              {HopPush, PushStretch},
                                              {HopAir / 2, 1},
                                              {HopAir / 2, FallStretch},
                                              {HopImpact, ImpactSquash},
                                              {HopSettle, 1}}};
    float from = 1;
    for (const Phase& phase : phases)
    {
        if (t < phase.Seconds)
            return Lerp(from, phase.To, SmootherStep(t / phase.Seconds));
        t -= phase.Seconds;
        from = phase.To;
    }
    return 1;
}

float BeatDip(double beat)
{
    return static_cast<float>(0.5 + 0.5 * std::cos(std::numbers::pi * 2 * beat));
}
float BarSway(double beat)
{
    return static_cast<float>(std::sin(std::numbers::pi / 2 * beat));
}
double InBar(double beat, int bar)
{
    return beat - std::floor(beat / bar) * bar;
}

float GroovePlayback(double beatSeconds)
{
    if (beatSeconds <= 0)
        return 1;
    double rate = 60 / DanceClipBpm / beatSeconds;
    while (rate < 0.75)
        rate *= 2;
    while (rate >= 1.5)
        rate /= 2;
    return static_cast<float>(rate);
}

LayerWeights GrooveWeights(float energy, float blend, bool isCurrentOnTop)
{
    energy = Clamp01(energy);
    blend = Clamp01(blend);
    const float top = energy * (isCurrentOnTop ? blend : 1 - blend);
    const float bottom = energy * (isCurrentOnTop ? 1 - blend : blend);
    return {1 - top > 1e-5f ? bottom / (1 - top) : 0, top};
}
}

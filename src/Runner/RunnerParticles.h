#pragma once

#include "Engine/Render/Particles.h"
#include "Runner/Vfx/VfxCell.h"

namespace Tornik::Runner
{
// The dust, sparks and stars that each runner has of its own. All below one object, and quiet until asked.
struct RunnerParticles
{
    ParticleSystem* LandDust = nullptr;
    ParticleSystem* RunDust = nullptr;
    ParticleSystem* SpeedLines = nullptr;
    ParticleSystem* Sparkle = nullptr;
    ParticleSystem* TransformPop = nullptr;
    ParticleSystem* Stars = nullptr;
    ParticleSystem* Confetti = nullptr;
    ParticleSystem* UseBurst = nullptr;
    ParticleSystem* Zap = nullptr;
    ParticleSystem* Splash = nullptr;

    [[nodiscard]] static RunnerParticles Make(Object& runner);

    // New ones are of a colour between the two.
    static void SetColors(ParticleSystem& system, Color from, Color to);
    static void EmitColored(ParticleSystem& system, Color color, int count);
};
}

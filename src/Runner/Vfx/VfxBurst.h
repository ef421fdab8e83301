#pragma once

#include <vector>

#include "Engine/Math/Vectors.h"
#include "Engine/Render/Curves.h"
#include "Runner/Vfx/ToonRamp.h"
#include "Runner/Vfx/ToonShape.h"
#include "Runner/Vfx/VfxCell.h"
#include "Runner/Vfx/VfxChannel.h"
#include "Runner/Vfx/VfxColorMode.h"

namespace Tornik::Runner
{
// Particles of one kind that start together.
struct VfxBurst
{
    VfxChannel Channel = VfxChannel::Glow;
    VfxCell Cell = VfxCell::Soft; // up to Chunk
    int Count = 1;                // at full quality
    Range Speed = 0;              // metres a second
    Range Size = 1;               // metres
    Range Life = 0.4f;            // seconds
    float Spread = 0;             // degrees to both sides
    VfxColorMode ColorMode = VfxColorMode::Fixed;
    Tornik::Color Color = Tornik::Color::White();
    Vec3 Offset = {};
    float Spin = 0;                    // degrees a second, either way
    float Jitter = 0;                  // metres around the place
    ToonShape Shape = ToonShape::Star; // of the toon channels, as what follows
    int Variants = 1;                  // that many pictures from Shape on
    ToonRamp Ramp = ToonRamp::Fire;
    bool Upward = false;  // whatever the effect's direction
    bool Upright = false; // not turned by chance

    [[nodiscard]] bool IsToon() const { return Runner::IsToon(Channel); }
};

using EffectDefinition = std::vector<VfxBurst>; // nothing without bursts
}

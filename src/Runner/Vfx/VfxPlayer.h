#pragma once

#include <array>
#include <optional>
#include <vector>

#include "Core/Race/Element.h"
#include "Engine/Render/Particles.h"
#include "Runner/Vfx/RaceEffects.h"

namespace Tornik
{
class Camera;
}

namespace Tornik::Runner
{
// Plays the effects of a race. All share one particle system for each channel, so that nothing is made while it runs.
class VfxPlayer final : public Component
{
public:
    const RaceEffects& Effects = RaceEffects::OfTheGame();

    // How much of an effect the device's quality level gets, 0..1.
    [[nodiscard]] static float Budget();
    [[nodiscard]] static int CountFor(int count, float budget);

    // The toon look has cartoon effects, bodies that hits squash and zap, and balloons in the hand. Without it the
    // classic one: particles, and bodies that stay as they are.
    [[nodiscard]] bool Toon() const { return _isToon; }
    void SetToon(bool on);

    // By entrant. Who is beyond them is white and of no element.
    void SetRunners(std::vector<Color> colors, std::vector<Core::Element> elements);
    [[nodiscard]] Color ColorOf(std::int32_t runner) const;
    [[nodiscard]] std::optional<Core::Element> TryElementOf(std::int32_t runner) const;

    struct Way
    {
        Vec3 Direction = Vec3::Up(); // only its x and y count
        Color Tint = Color::White();
        float Scale = 1;        // of the number of particles
        bool IsGrounded = true; // marks on the ground come too
    };
    void Play(const EffectDefinition& effect, Vec3 position, const Way& way);
    void Play(const EffectDefinition& effect, Vec3 position) { Play(effect, position, Way{}); }

    // A single particle of the channels up to Chunk.
    struct One
    {
        VfxChannel Channel;
        VfxCell Cell;
        Vec3 Position;
        Vec3 Velocity;
        float Size;
        float Life;
        Tornik::Color Color;
    };
    void EmitOne(const One& particle);

    // Shows every kind once, unseen: the first time takes a moment.
    void Warmup(Camera& camera);

    [[nodiscard]] ParticleSystem& Channel(VfxChannel channel) { return *_channels[static_cast<std::size_t>(channel)]; }

    void Created() override;
    void Enabled() override { SetToon(_isToon); }

private:
    void Emit(const VfxBurst& burst, Vec3 position, const Way& way, float budget);

    std::array<ParticleSystem*, VfxChannelCount> _channels{}; // below this object
    bool _isToon = true;
    std::vector<Color> _colors;
    std::vector<Core::Element> _elements;
};
}

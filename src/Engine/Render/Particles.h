#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "Engine/Render/Curves.h"
#include "Engine/Render/Renderer.h"

namespace Tornik
{
struct Particle
{
    Vec3 Position; // of the world or of the system's object, as Settings say
    Vec3 Velocity;
    float Size = 1;     // metres
    float Rotation = 0; // degrees
    float Spin = 0;     // degrees a second
    float Life = 1;     // seconds in all
    float Age = 0;
    Color32 Color;
    // For the shader, as it was written: Uv = (u, v, age 0..1, Custom.X), Uv1 = Custom.Y, .Z, .W.
    Vec4 Custom;
    std::uint32_t Seed = 0; // of the values that are drawn while it lives
};

// Where particles start and which way they fly.
struct ParticleShape
{
    enum class Kind : std::uint8_t
    {
        Cone, // from a disc around the place, spread by Angle
        Box,  // from anywhere in the box
    };
    Kind Is = Kind::Cone;
    float Angle = 25;        // degrees to each side
    float Radius = 1;        // metres
    Vec3 Size = Vec3::One(); // of the box
    Vec3 Position = {};
    Vec3 Rotation = {-90, 0, 0}; // degrees; they fly along the turned z axis, so this is upwards
};

// Added to the velocity along one axis: a curve over the lifetime times a value drawn for each particle.
struct ParticleDrift
{
    Curve Over = {};
    Range Times = 0;
};

struct ParticleSettings
{
    enum class Facing : std::uint8_t
    {
        View,   // upright on the picture
        Ground, // flat on the floor
        Flight, // along its way, Stretch times as long as wide
    };

    float Duration = 5; // seconds, of one round
    bool Loops = true;
    bool IsPrewarmed = false; // starts as if it had run for a round already
    bool PlaysOnStart = true;

    Range Lifetime = 5;          // seconds
    Range Speed = 5;             // metres a second
    Range Size = 1;              // metres
    Range Rotation = 0;          // degrees
    Color From = Color::White(); // each particle has a colour between the two
    Color To = Color::White();
    float Gravity = 0;    // times 9.81 m/s²
    bool InWorld = false; // particles stay behind when the object moves on
    int Capacity = 1000;
    std::optional<std::uint32_t> Seed = {}; // the same puffs every time

    float Rate = 0; // particles a second
    ParticleShape Shape = {};

    ParticleDrift DriftX = {};
    ParticleDrift DriftY = {};
    ParticleDrift DriftZ = {};
    Curve SizeOver = {};
    Range Spin = 0; // degrees a second
    Gradient ColorOver = {};

    int TilesX = 1; // of the texture: each particle shows one of them
    int TilesY = 1;
    Facing Faces = Facing::View;
    float Stretch = 1;
    bool OldestInFront = false;
};

// Puffs, sparks, drops: set up in code, or fed one by one with Emit.
//
//     auto& steam = object.Add<ParticleSystem>(material);
//     steam.Settings = {.Lifetime = {2, 3}, .Speed = 1, .Rate = 12, .Shape = {.Angle = 9, .Radius = 0.4f}};
class ParticleSystem final : public Renderer
{
public:
    ParticleSystem() = default;
    explicit ParticleSystem(MaterialPtr material);

    ParticleSettings Settings;

    void Play();
    void Stop();                  // no new ones; those that live fly on
    void Clear();                 // none are left; goes on playing if it did
    void Restart();               // from the first moment
    void Simulate(float seconds); // from a restart to that moment, where it stands still
    void Reserve();               // takes the memory for as many as the settings allow, rather than as they come
    [[nodiscard]] bool IsPlaying() const { return _isPlaying; }

    // New particles are at the end of Particles(). Beyond the capacity nothing happens.
    void Emit(int count);
    struct Start // what isn't given comes from the settings
    {
        std::optional<Vec3> Position = {};
        std::optional<Vec3> Velocity = {};
        std::optional<float> Size = {};
        std::optional<float> Life = {};
        std::optional<Color32> Color = {};
        std::optional<float> Rotation = {};
        std::optional<float> Spin = {};
        Vec4 Custom = {};
    };
    void Emit(const Start& start, int count = 1);
    [[nodiscard]] std::span<Particle> Particles() { return _particles; }
    [[nodiscard]] int Count() const { return static_cast<int>(_particles.size()); }

    [[nodiscard]] Kind GetKind() const override { return Kind::Particles; }
    [[nodiscard]] Bounds WorldBounds() const override;
    void Draw(DrawList& list) override;

    void Started() override;
    void Frame() override;

private:
    void Advance(float seconds);
    void Move(Particle& particle, float seconds) const;
    MeshData& EditQuads();
    void AddQuad(const Particle& particle, const DrawList& viewer, MeshData& data) const;
    [[nodiscard]] Particle Make();
    [[nodiscard]] float Random(); // 0..1
    [[nodiscard]] float Random(Range range);

    std::vector<Particle> _particles;
    std::unique_ptr<Mesh> _quads;
    std::uint32_t _random = 0;
    bool _isPlaying = false;
    bool _standsStill = false;
    float _time = 0;
    float _owed = 0; // the part of a particle that is due but not yet whole
};
}

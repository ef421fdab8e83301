/*
 * Moves particles on the CPU and draws them as one mesh of quads. Frame passes the clock's delta
 * to Advance, which cuts it into steps, moves and ages what lives, drops what has expired and
 * emits what the rate owes. Emit has Make fill a particle from Settings and lays the values it was
 * given over that. Draw rebuilds the quads for the list at hand, since most facings depend on the
 * viewer. Whether Settings.InWorld is set decides which space positions and velocities are in, so
 * moving, bounds and drawing must agree on it.
 */
#include "Engine/Render/Particles.h"

#include <algorithm>

#include "Base/Xorshift.h"
#include "Engine/Clock.h"
#include "Engine/Math/Random.h"
#include "Engine/Render/DrawList.h"

namespace Tornik
{
namespace
{
constexpr float Gravity = 9.81f;         // m/s²
constexpr float LongestStep = 1.0f / 30; // of a simulation that catches up

// A value of its own for each particle and purpose, without keeping it.
float Drawn(std::uint32_t seed, std::uint32_t purpose)
{
    // The same seed and purpose give the same value, so a particle needs to keep only its seed.
    // Purposes 1 to 3 are the drift axes and 4 is the texture tile; a new use needs a number of
    // its own or it will follow one of these.
    std::uint32_t x = seed * 2654435761u + purpose * 40503u;
    x ^= x >> 15;
    x *= 2246822519u;
    x ^= x >> 13;
    // The upper 24 bits fit a float exactly, and 16777215 / 16777216 is the most that comes out:
    // the result stays below 1.
    return static_cast<float>(x >> 8) / 16777216.0f;
}
float Drawn(Range range, std::uint32_t seed, std::uint32_t purpose)
{
    return range.Min + (range.Max - range.Min) * Drawn(seed, purpose);
}
}

ParticleSystem::ParticleSystem(MaterialPtr material)
{
    SetMaterial(std::move(material));
    CastsShadows = false;
}

float ParticleSystem::Random()
{
    // This asks whether a seed was given, so 0 counts as one. A seeded system draws from its own
    // state and isn't disturbed by others that use the shared generator.
    if (!Settings.Seed)
        return Tornik::Random::Value();
    // Divided by 16777215, so unlike Drawn this can reach 1 itself.
    return static_cast<float>(NextXorshift(_random) >> 8) / 16777215.0f;
}
float ParticleSystem::Random(Range range)
{
    return range.Min + (range.Max - range.Min) * Random();
}

void ParticleSystem::Started()
{
    if (Settings.PlaysOnStart)
        Play();
}

void ParticleSystem::Play()
{
    // Playing again changes nothing while it runs. After Simulate it does go on: the flag is still
    // set there, but time stands still.
    if (_isPlaying && !_standsStill)
        return;
    const bool isFresh = _particles.empty();
    _isPlaying = true;
    _standsStill = false;
    _time = 0;
    _owed = 0;
    // Xorshift never leaves a state of 0, so the lowest bit is set. Seeds 6 and 7 therefore give
    // the same run.
    _random = Settings.Seed.value_or(0) | 1;
    // Only with no particles left, or a round would be added to those still flying from before.
    if (Settings.IsPrewarmed && Settings.Loops && isFresh)
        Advance(Settings.Duration);
}

void ParticleSystem::Stop()
{
    _isPlaying = false;
}
void ParticleSystem::Clear()
{
    _particles.clear();
}

void ParticleSystem::Restart()
{
    // Without Stop first, Play would return at once for a system that is running, and neither time
    // nor random state would start over.
    Stop();
    Clear();
    Play();
}

void ParticleSystem::Simulate(float seconds)
{
    Restart();
    Advance(seconds);
    // Set last, because Restart goes through Play, which clears it. From here on Frame leaves the
    // particles alone until Play is called.
    _standsStill = true;
}

MeshData& ParticleSystem::EditQuads()
{
    if (!_quads)
    {
        _quads = std::make_unique<Mesh>("Particles");
        _quads->SetBounds({}); // or they would lose their order where they are far apart
    }
    return _quads->Edit();
}

void ParticleSystem::Reserve()
{
    // A quad takes 4 corners and 6 indices: a capacity of 1000 means 4000 and 6000.
    const auto most = static_cast<std::size_t>(Settings.Capacity);
    _particles.reserve(most);
    MeshData& data = EditQuads();
    data.Positions.reserve(4 * most);
    data.Colors.reserve(4 * most);
    data.Uv.reserve(4 * most);
    data.Uv1.reserve(4 * most);
    data.Triangles().reserve(6 * most);
}

void ParticleSystem::Frame()
{
    // After Stop the particles left still need their steps; once the last has expired there is
    // nothing more to do.
    if (!_standsStill && (_isPlaying || !_particles.empty()))
        Advance(Clock::Frame().GameDelta);
}

void ParticleSystem::Advance(float seconds)
{
    while (seconds > 0)
    {
        // A frame of 50 ms becomes a step of 33.3 ms and one of 16.7 ms. Gravity and drift stay
        // about as exact after a hitch or while prewarming as in ordinary frames.
        const float step = std::min(seconds, LongestStep);
        seconds -= step;
        for (Particle& particle : _particles)
            Move(particle, step);
        // Expired ones go before new ones come, which frees their room under the capacity. The
        // order of the rest is kept, and Draw relies on it for oldest and newest.
        std::erase_if(_particles, [](const Particle& particle) { return particle.Age >= particle.Life; });
        // Not a break: those that live must still fly through the rest of the time.
        if (!_isPlaying)
            continue;
        _time += step;
        // The step that passes the duration emits nothing itself, and later steps only move what
        // is left.
        if (!Settings.Loops && _time > Settings.Duration)
        {
            _isPlaying = false;
            continue;
        }
        // The fraction is carried over, or low rates would never emit. At 12 a second a step of
        // 1/30 s owes 0.4: after 0.4 and 0.8 the third step reaches 1.2, emits one and keeps 0.2.
        // What the capacity turns away isn't owed again.
        _owed += Settings.Rate * step;
        const int due = TruncateToInt(_owed);
        _owed -= static_cast<float>(due);
        Emit(due);
    }
}

void ParticleSystem::Move(Particle& particle, float seconds) const
{
    const float age = particle.Age / particle.Life;
    // Drift is worked out anew from the age and kept out of Velocity: it ends when its curve
    // returns to 0, while gravity adds up.
    const auto drift = [&](const ParticleDrift& axis, std::uint32_t purpose)
    { return axis.Over.At(age) * Drawn(axis.Times, particle.Seed, purpose); };
    const Vec3 drifting{drift(Settings.DriftX, 1), drift(Settings.DriftY, 2), drift(Settings.DriftZ, 3)};
    // Velocity changes before the position uses it. Y is the world's for particles in the world,
    // otherwise the object's own, so there a tilted object tilts the fall as well.
    particle.Velocity.Y -= Settings.Gravity * Gravity * seconds;
    particle.Position += (particle.Velocity + drifting) * seconds;
    particle.Rotation += particle.Spin * seconds;
    particle.Age += seconds;
}

Particle ParticleSystem::Make()
{
    Particle particle;
    const ParticleShape& shape = Settings.Shape;
    const Quaternion turn = Quaternion::Euler(shape.Rotation);
    Vec3 place;
    Vec3 way = Vec3::Forward();
    if (shape.Is == ParticleShape::Kind::Box)
        place = Vec3{Random() - 0.5f, Random() - 0.5f, Random() - 0.5f} * shape.Size;
    else
    {
        // The further out, the more it leans outwards.
        const float around = 2 * Pi * Random();
        // The root spreads them evenly over the disc's area: a draw of 0.25 gives 0.5, so a
        // quarter of them start within half the radius, which is a quarter of the area. Without it
        // they would crowd in the middle.
        const float out = std::sqrt(Random());
        // With an angle of 25 degrees, one that starts halfway out leans by 12.5.
        const float lean = out * shape.Angle * Radians;
        const Vec3 side{std::cos(around), std::sin(around), 0};
        place = side * (out * shape.Radius);
        way = side * std::sin(lean) + Vec3::Forward() * std::cos(lean);
    }
    particle.Position = shape.Position + turn * place;
    particle.Velocity = turn * way * Random(Settings.Speed);
    // Age is divided by Life when moving and drawing, so it must stay above 0.
    particle.Life = std::max(Random(Settings.Lifetime), 0.01f);
    particle.Size = Random(Settings.Size);
    particle.Rotation = Random(Settings.Rotation);
    particle.Spin = Random(Settings.Spin);
    particle.Color = ToColor32(Lerp(Settings.From, Settings.To, Random()));
    // Drawn from the same source as the rest, so a seeded system repeats its drifts and tiles too.
    particle.Seed = static_cast<std::uint32_t>(Random() * 16777215.0f);
    // Converted once, at birth: later turns or moves of the object don't reach these. Their size
    // takes the object's scale here, while for the others AddQuad applies it at each drawing.
    if (Settings.InWorld)
    {
        particle.Position = Owner().ToWorld(particle.Position);
        particle.Velocity = Owner().LocalToWorld().Direction(particle.Velocity);
        particle.Size *= std::abs(Owner().WorldScale().X);
    }
    return particle;
}

void ParticleSystem::Emit(int count)
{
    Emit(Start{}, count);
}

void ParticleSystem::Emit(const Start& start, int count)
{
    for (int i = 0; i < count && Count() < Settings.Capacity; ++i)
    {
        // Make runs in full even where its values are replaced, so a seeded sequence moves on by
        // the same amount whichever values are given.
        Particle particle = Make();
        // Taken as given, without conversion: a position or velocity must already be in the space
        // that InWorld chooses.
        particle.Position = start.Position.value_or(particle.Position);
        particle.Velocity = start.Velocity.value_or(particle.Velocity);
        particle.Size = start.Size.value_or(particle.Size);
        particle.Life = std::max(start.Life.value_or(particle.Life), 0.01f);
        particle.Color = start.Color.value_or(particle.Color);
        particle.Rotation = start.Rotation.value_or(particle.Rotation);
        particle.Spin = start.Spin.value_or(particle.Spin);
        particle.Custom = start.Custom;
        _particles.push_back(particle);
    }
}

Bounds ParticleSystem::WorldBounds() const
{
    if (_particles.empty())
        return {Owner().Position(), Owner().Position()};
    Bounds bounds;
    bool isFirst = true;
    float largest = 0;
    for (const Particle& particle : _particles)
    {
        const Vec3 position = Settings.InWorld ? particle.Position : Owner().ToWorld(particle.Position);
        // The first position replaces the default box, which would otherwise be part of the
        // result.
        if (std::exchange(isFirst, false))
            bounds = {position, position};
        bounds.Include(position);
        largest = std::max(largest, particle.Size);
    }
    // With size curve and object scale at 1, a corner lies at most about 0.71 sizes times the
    // stretch from the center; the factor 2 leaves room for growth.
    const float reach = 2 * largest * std::max(Settings.Stretch, 1.0f);
    return {bounds.Min - Vec3{reach, reach, reach}, bounds.Max + Vec3{reach, reach, reach}};
}

void ParticleSystem::Draw(DrawList& list)
{
    if (_particles.empty())
        return;
    MeshData& data = EditQuads();
    data.Positions.clear();
    data.Colors.clear();
    data.Uv.clear();
    data.Uv1.clear();
    // Within one mesh later quads cover earlier ones, and new particles are at the end, so by
    // default the newest is in front. Reversed, three particles are written as 2, 1, 0.
    const auto order = [&](std::size_t i) { return Settings.OldestInFront ? _particles.size() - 1 - i : i; };
    for (std::size_t i = 0; i < _particles.size(); ++i)
        AddQuad(_particles[order(i)], list, data);
    auto& triangles = data.Triangles();
    triangles.clear();
    // Two triangles share the diagonal from corner 0 to 2: the second quad gives 4, 5, 6 and 4, 6,
    // 7.
    for (std::uint32_t i = 0; i < data.Positions.size(); i += 4)
        triangles.insert(triangles.end(), {i, i + 1, i + 2, i, i + 2, i + 3});
    // The corners are in the world already, so the object's matrix must not be applied again.
    list.Add(*this, *_quads, {});
}

void ParticleSystem::AddQuad(const Particle& particle, const DrawList& viewer, MeshData& data) const
{
    const float age = particle.Age / particle.Life;
    const float ownScale = Settings.InWorld ? 1 : std::abs(Owner().WorldScale().X);
    const float half = particle.Size * Settings.SizeOver.At(age) * ownScale / 2;
    const Vec3 center = Settings.InWorld ? particle.Position : Owner().ToWorld(particle.Position);

    Vec3 right = viewer.Right;
    Vec3 up = viewer.Up;
    if (Settings.Faces == ParticleSettings::Facing::Ground)
    {
        right = Vec3::Right();
        up = Vec3::Forward();
    }
    else if (Settings.Faces == ParticleSettings::Facing::Flight)
    {
        const Vec3 flight = Settings.InWorld ? particle.Velocity : Owner().LocalToWorld().Direction(particle.Velocity);
        // The part of the flight along the view is taken out, so the quad lies in the picture's
        // plane and points the way the particle seems to go. Drift isn't in Velocity and doesn't
        // turn it.
        right = Normalized(flight - viewer.Forward * Dot(flight, viewer.Forward));
        up = Cross(viewer.Forward, right);
        // Only the long side grows: size 0.1 with a stretch of 4 is 0.4 by 0.1. Values below 1
        // count as 1, as in WorldBounds.
        right *= std::max(Settings.Stretch, 1.0f);
    }
    const float angle = particle.Rotation * Radians;
    const Vec3 x = (right * std::cos(angle) + up * std::sin(angle)) * half;
    const Vec3 y = (up * std::cos(angle) - right * std::sin(angle)) * half;
    data.Positions.insert(data.Positions.end(), {center - x - y, center - x + y, center + x + y, center + x - y});

    const Color over = Settings.ColorOver.At(age);
    // The factor is held to 0..1, so the gradient can darken or fade the particle's own colour but
    // not brighten it: 200 times 0.5 is 100.
    const auto times = [](std::uint8_t c, float by)
    { return static_cast<std::uint8_t>(static_cast<float>(c) * Clamp01(by)); };
    data.Colors.insert(data.Colors.end(), 4,
                       {times(particle.Color.R, over.R), times(particle.Color.G, over.G),
                        times(particle.Color.B, over.B), times(particle.Color.A, over.A)});

    const int tiles = Settings.TilesX * Settings.TilesY;
    // The tile stays the same for life. With 4 by 2 tiles a draw of 0.7 gives 5.6, so tile 5:
    // column 1, row 1, which starts at u 0.25 and v 0.5.
    const int tile = std::min(TruncateToInt(Drawn(particle.Seed, 4) * static_cast<float>(tiles)), tiles - 1);
    const float width = 1 / static_cast<float>(Settings.TilesX);
    const float height = 1 / static_cast<float>(Settings.TilesY);
    const float u = width * static_cast<float>(tile % Settings.TilesX);
    const float v = height * static_cast<float>(tile / Settings.TilesX);
    const auto corner = [&](float a, float b) { return Vec4{u + a * width, v + b * height, age, particle.Custom.X}; };
    // In the same order as the corners in Positions, or the picture would be twisted.
    data.Uv.insert(data.Uv.end(), {corner(0, 0), corner(0, 1), corner(1, 1), corner(1, 0)});
    data.Uv1.insert(data.Uv1.end(), 4, {particle.Custom.Y, particle.Custom.Z, particle.Custom.W, 0});
}
}

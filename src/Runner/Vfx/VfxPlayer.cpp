#include "Runner/Vfx/VfxPlayer.h"

#include <cmath>

#include "Engine/Math/Random.h"
#include "Engine/Render/Camera.h"
#include "Engine/Render/DrawAhead.h"
#include "Runner/BalloonBunch.h"
#include "Runner/IceBlock.h"
#include "Runner/Rig/CastRig.h"
#include "Runner/Vfx/ToonAtlas.h"
#include "Runner/XRaySkeleton.h"
#include "Services/Perf/PerformanceDirector.h"
#include "Services/PerfProbe.h"

namespace Tornik::Runner
{
namespace
{
constexpr float TowardCamera = 0.6f; // metres
constexpr float DepthJitter = 0.25f; // of a particle's speed

struct ChannelLook
{
    const char* Name;
    float Gravity; // times the real one
    Curve SizeOver;
    ParticleSettings::Facing Faces = ParticleSettings::Facing::View;
};
const std::array<ChannelLook, VfxChannelCount>& Looks()
{
    using Facing = ParticleSettings::Facing;
    static const std::array<ChannelLook, VfxChannelCount> looks = {{
        {"Glow", 0, {{0, 0.6f}, {0.2f, 1}, {1, 0.8f}}},
        {"Spark", 0.6f, {{0, 1}, {1, 0.2f}}, Facing::Flight},
        {"Puff", -0.05f, {{0, 0.5f}, {0.3f, 1}, {1, 1.25f}}},
        {"Chunk", 1.4f, {{0, 1}, {1, 0.5f}}},
        {"ToonBillow", -0.06f, {{0, 0.45f}, {0.2f, 1}, {1, 1.2f}}},
        {"ToonDebris", 1.6f, {{0, 1}, {0.7f, 0.9f}, {1, 0.4f}}},
        {"ToonFlash", 0, {{0, 0.35f}, {0.25f, 1.1f}, {1, 1}}},
        {"ToonDecal", 0, {{0, 0.5f}, {0.1f, 1}, {1, 1}}, Facing::Ground},
    }};
    return looks;
}

const MaterialPtr& MaterialFor(VfxChannel channel)
{
    return IsToon(channel) ? ToonAtlas::ToonMaterial() : ToonAtlas::SpriteMaterial();
}

// Sprites carry the number of their picture where others have their opacity.
Color32 Encode(Color color, VfxCell cell)
{
    Color32 bytes = ToColor32(color);
    bytes.A = static_cast<std::uint8_t>(cell);
    return bytes;
}

float Draw(Range range)
{
    return Random::Between(range.Min, range.Max);
}
}

void VfxPlayer::Created()
{
    for (std::size_t i = 0; i < VfxChannelCount; ++i)
    {
        const ChannelLook& look = Looks()[i];
        auto& system = Owner().AddChild(look.Name).Add<ParticleSystem>(MaterialFor(static_cast<VfxChannel>(i)));
        system.Settings = {.Speed = 0, .Gravity = look.Gravity, .InWorld = true, .Capacity = 512};
        system.Settings.SizeOver = look.SizeOver;
        system.Settings.Faces = look.Faces;
        system.Settings.Stretch = look.Faces == ParticleSettings::Facing::Flight ? 2.2f : 1;
        system.CastsShadows = false;
        _channels[i] = &system;
    }
}

void VfxPlayer::SetToon(bool on)
{
    _isToon = on;
    CastRig::BalloonAsProp = on;
}

// ---- Runners

void VfxPlayer::SetRunners(std::vector<Color> colors, std::vector<Core::Element> elements)
{
    _colors = std::move(colors);
    _elements = std::move(elements);
}
Color VfxPlayer::ColorOf(std::int32_t runner) const
{
    const auto index = static_cast<std::size_t>(runner);
    return runner >= 0 && index < _colors.size() ? _colors[index] : Color::White();
}
std::optional<Core::Element> VfxPlayer::TryElementOf(std::int32_t runner) const
{
    const auto index = static_cast<std::size_t>(runner);
    return runner >= 0 && index < _elements.size() ? std::optional(_elements[index]) : std::nullopt;
}

// ---- Playing

float VfxPlayer::Budget()
{
    using Services::Perf::QualityTier;
    const auto* director = Services::Perf::PerformanceDirector::Instance();
    const QualityTier tier = director ? director->Tier() : QualityTier::High;
    return tier == QualityTier::Saver ? 0.45f : tier == QualityTier::Balanced ? 0.7f : 1;
}

int VfxPlayer::CountFor(int count, float budget)
{
    if (count < 1 || !(budget > 0))
        return 0;
    return count == 1 ? 1 : std::max(TruncateToInt(RoundHalfEven(static_cast<float>(count) * budget)), 1);
}

void VfxPlayer::Play(const EffectDefinition& effect, Vec3 position, const Way& way)
{
    const float budget = Budget() * way.Scale;
    for (const VfxBurst& burst : effect)
        if (way.IsGrounded || burst.Channel != VfxChannel::ToonDecal)
            Emit(burst, position, way, budget);
}

void VfxPlayer::Emit(const VfxBurst& burst, Vec3 position, const Way& way, float budget)
{
    const Color color = burst.ColorMode == VfxColorMode::Fixed  ? burst.Color
                        : burst.ColorMode == VfxColorMode::Tint ? way.Tint
                                                                : Lerp(burst.Color, way.Tint, 0.5f);
    const Vec2 direction{way.Direction.X, way.Direction.Y};
    const bool isUp = burst.Upward || Dot(way.Direction, way.Direction) <= 1e-6f;
    const float aim = isUp ? 90 : std::atan2(direction.Y, direction.X) * Degrees;
    const bool moves = ToonAtlas::IsFlipbook(burst.Shape);

    for (int i = CountFor(burst.Count, budget); i > 0; --i)
    {
        const float angle = (aim + Random::Between(-burst.Spread, burst.Spread)) * Radians;
        const float depth = Random::Between(-DepthJitter, DepthJitter);
        const Vec2 aside = Random::InCircle() * burst.Jitter;
        const float speed = Draw(burst.Speed);
        ParticleSystem::Start start;
        start.Position = position + burst.Offset + Vec3{aside.X, aside.Y, -TowardCamera};
        start.Velocity = Vec3{std::cos(angle), std::sin(angle), depth} * speed;
        start.Size = Draw(burst.Size);
        start.Life = Draw(burst.Life);
        start.Rotation = burst.Upright ? 0 : Random::Between(0.0f, 360.0f);
        start.Spin = Random::Between(-burst.Spin, burst.Spin);
        start.Color = burst.IsToon() ? ToColor32(color) : Encode(color, burst.Cell);
        if (burst.IsToon())
        {
            const int variant = moves ? 0 : Random::Between(0, std::max(burst.Variants, 1));
            start.Custom = {static_cast<float>(burst.Ramp),
                            static_cast<float>(burst.Shape) + static_cast<float>(variant),
                            moves ? static_cast<float>(ToonAtlas::FlipbookFrames) : 1.0f, Random::Value()};
        }
        Channel(burst.Channel).Emit(start);
    }
}

void VfxPlayer::EmitOne(const One& particle)
{
    if (IsToon(particle.Channel))
        return;
    ParticleSystem::Start start;
    start.Position = particle.Position;
    start.Velocity = particle.Velocity;
    start.Size = particle.Size;
    start.Life = particle.Life;
    start.Rotation = 0;
    start.Color = Encode(particle.Color, particle.Cell);
    Channel(particle.Channel).Emit(start);
}

void VfxPlayer::Warmup(Camera& camera)
{
    const Vec3 ahead = camera.Owner().Position() + camera.Owner().Forward() * 8;
    for (ParticleSystem* channel : _channels)
    {
        ParticleSystem::Start start;
        start.Position = ahead;
        start.Size = 0.5f;
        start.Life = 1;
        start.Color = Encode(Color::White(), VfxCell::Soft);
        channel->Emit(start);
    }
    XRaySkeleton& skeleton = XRaySkeleton::Create(Owner());
    skeleton.ShowStatic(ahead, 1.4f);
    BalloonBunch& balloons = BalloonBunch::Create(Owner());
    balloons.Owner().SetPosition(ahead);
    balloons.Attach({}, 1.4f, Color::White());
    balloons.Step(0.4f);
    IceBlock& ice = IceBlock::Create(Owner());
    ice.Show(1.4f);
    ice.Owner().SetPosition(ahead);
    ice.Step(0.4f);

    DrawAhead(camera);
    Services::PerfProbe::MarkWarmupFrame();
    for (ParticleSystem* channel : _channels)
        channel->Clear();
    for (Object* shown : {&skeleton.Owner(), &balloons.Owner(), &ice.Owner()})
        shown->Destroy();
}
}

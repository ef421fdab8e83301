#include "Items/LightningFx.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Base/Format.h"
#include "Base/Xorshift.h"
#include "Engine/Clock.h"
#include "Engine/Math/Random.h"
#include "Runner/Vfx/ToonAtlas.h"
#include "Runner/Vfx/VfxCell.h"

namespace Tornik::Items
{
namespace
{
constexpr float SkyHeight = 16; // metres above the target
constexpr Color BoltColor = {0.75f, 0.92f, 1, 1};
constexpr Color RingColor = {0.55f, 0.85f, 1, 1};
constexpr std::size_t Segments = 12;
constexpr float Jitter = 1.1f; // metres aside
constexpr float BoltSeconds = 0.35f;
constexpr float StartWidth = 0.42f;
constexpr float EndWidth = 0.1f;
constexpr float RingSeconds = 0.45f;
constexpr float RingSize = 4.5f;
}

void LightningFx::Created()
{
    const auto bolt = std::make_shared<Material>("Lightning", "Sprite");
    for (std::size_t i = 0; i < Pool; ++i)
    {
        auto& line = Owner().AddChild(Format("Bolt_{0}", i)).Add<LineRenderer>(bolt);
        line.Points.resize(Segments + 1);
        line.CapPoints = 2;
        line.SetColor(BoltColor, BoltColor);
        line.SetEnabled(false);
        _bolts[i].Line = &line;
        _rings[i] = {Owner(), Format("Ring_{0}", i)};
    }
    _sparks = &Owner().AddChild("Sparks").Add<ParticleSystem>(Runner::ToonAtlas::SpriteMaterial());
    ParticleSettings& sparks = _sparks->Settings;
    sparks = {.Lifetime = {0.25f, 0.5f}, .Speed = {3, 8}, .Size = {0.16f, 0.34f}, .Gravity = 0.8f, .InWorld = true};
    sparks.Shape = {.Angle = 80, .Radius = 0.2f};
    sparks.From = sparks.To = BoltColor.WithAlpha(static_cast<float>(Runner::VfxCell::Sparkle) / 255);
}

LightningFx::Bolt& LightningFx::NextBolt()
{
    return _bolts[std::exchange(_next, (_next + 1) % Pool)];
}

void LightningFx::StrikeAt(Vec3 target)
{
    Runner::ExpandingRing& ring = _rings[_next]; // goes with the main bolt
    const Vec3 top = target + Vec3{Random::Between(-2.5f, 2.5f), SkyHeight, 0.5f};
    NextBolt().Strike(top, target, 1);
    const Vec3 fork = target + Vec3{Random::Between(-3.0f, 3.0f), Random::Between(1.0f, 3.0f), 0.3f};
    NextBolt().Strike(Lerp(top, target, 0.45f), fork, 0.45f);

    ring.Thing().SetPosition(target + Vec3{0, 0.15f, -0.4f});
    ring.Start(RingColor, RingSize, RingSeconds);
    _sparks->Owner().SetPosition(target + Vec3{0, 0.6f, 0});
    _sparks->Emit(26);
}

void LightningFx::Charge(Vec3 head, float progress, float dt)
{
    const float perSecond = 2.5f + 11.5f * std::min(progress * progress, 1.0f);
    if (Random::Value() > perSecond * dt)
        return;
    const float near = Clamp01(progress);
    const Vec3 from{Random::Between(-1.6f, 1.6f), Lerp(0.7f * SkyHeight, 5, near), 0.4f};
    const Vec3 to{Random::Between(-1.2f, 1.2f), Lerp(0.45f * SkyHeight, 2.2f, near), 0.4f};
    NextBolt().Strike(head + from, head + to, 0.35f + 0.35f * progress);
}

void LightningFx::Frame()
{
    const float dt = Clock::Frame().RealDelta;
    for (Bolt& bolt : _bolts)
        bolt.Step(dt, Clock::Frame().Real);
    for (Runner::ExpandingRing& ring : _rings)
        ring.Step(dt);
}

// ---- Bolts

float LightningFx::Bolt::Roll()
{
    return static_cast<float>(NextXorshift(Dice) & 0xFFFFFF) / 0x1000000;
}

// Widest in the middle; both ends are exact.
void LightningFx::Bolt::Strike(Vec3 from, Vec3 to, float width)
{
    for (std::size_t i = 0; i <= Segments; ++i)
    {
        const float along = static_cast<float>(i) / Segments;
        const float reach = Jitter * std::sin(Pi * along) * (0.4f + 0.6f * Roll());
        const float x = reach * (Roll() - 0.5f) * 2;
        const float z = reach * (Roll() - 0.5f) * 0.4f;
        Line->Points[i] = from + (to - from) * along + Vec3{x, 0, z};
    }
    Line->Points.front() = from;
    Line->Points.back() = to;
    Line->SetWidth(StartWidth * width, EndWidth * width);
    Line->SetEnabled(true);
    Left = BoltSeconds;
}

// Fades out, flickering.
void LightningFx::Bolt::Step(float dt, double now)
{
    if (Left <= 0)
        return;
    Left -= dt;
    if (Left <= 0)
    {
        Line->SetEnabled(false);
        return;
    }
    const bool isDim = static_cast<std::int64_t>(now * 40) % 2 == 1;
    const float alpha = Left / BoltSeconds * (isDim ? 0.45f : 1.0f);
    for (auto& key : Line->ColorOver.Colors)
        key.Color = Color::White();
    for (auto& key : Line->ColorOver.Alphas)
        key.Value = alpha;
}
}

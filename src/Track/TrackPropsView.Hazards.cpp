#include "Track/TrackPropsView.h"

#include <array>

#include "Core/Track/TrackProfile.h"
#include "Engine/Clock.h"
#include "Engine/Render/Light.h"
#include "Engine/Render/Particles.h"
#include "Engine/Render/Renderer.h"
#include "Track/PropMesh.h"
#include "Track/PropsPalette.h"

namespace Tornik::Track
{
using Core::HazardKind;

namespace
{
constexpr int AlpsBoulderVariants = 3;
constexpr float AlpsBoulderHoldZ = 1.35f; // it waits so far back,
constexpr float AlpsBoulderLipZ = 0.75f;  // falls over this edge
constexpr float AlpsBoulderRollEnd = 0.3f;
constexpr float AlpsBoulderRollDegrees = -115;

constexpr std::array HazardNames = {"Saw",    "Icicle",   "Crab", "Boulder",      "Avalanche",  "Coconut",
                                    "Geyser", "LavaBomb", "Tram", "TramOncoming", "SulfurVent", "LavaFall"};

// Flat on the pool below a lava fall.
MeshPtr RingMesh(float radius)
{
    constexpr std::uint32_t Segments = 20;
    constexpr float Width = 0.35f;
    constexpr float Depth = 0.6f; // of its extent along the course
    MeshLists ring;
    for (std::uint32_t k = 0; k < Segments; ++k)
    {
        const float angle = 2 * Pi * static_cast<float>(k) / Segments;
        const Vec3 way{std::cos(angle), 0, Depth * std::sin(angle)};
        ring.Add(way * radius, PropsPalette::EmberHot);
        ring.Add(way * (radius + Width), PropsPalette::EmberCool);
        const std::uint32_t next = 2 * ((k + 1) % Segments);
        ring.AddTriangle(2 * k, next + 1, 2 * k + 1);
        ring.AddTriangle(2 * k, next, next + 1);
    }
    return ring.ToMesh("LavaRing");
}

bool IsJet(HazardKind kind)
{
    return kind == HazardKind::SulfurVent || kind == HazardKind::Geyser;
}
}

float TrackPropsView::SwayTime()
{
    return static_cast<float>(std::fmod(Clock::Frame().Game, 3600.0));
}

bool TrackPropsView::CenterOrigin(HazardKind kind)
{
    return kind == HazardKind::Boulder || kind == HazardKind::Avalanche || kind == HazardKind::Coconut ||
           kind == HazardKind::LavaBomb;
}

TemplatePtr TrackPropsView::TemplateFor(HazardKind kind) const
{
    switch (kind)
    {
    case HazardKind::Icicle:
        return Choose(&BiomeProfile::IciclePrefab, Templates.Icicle);
    case HazardKind::Boulder:
        return Choose(&BiomeProfile::BoulderPrefab, Templates.Boulder);
    case HazardKind::Coconut:
        return Choose(&BiomeProfile::CoconutPrefab, Templates.Coconut);
    case HazardKind::Geyser:
        return Choose(&BiomeProfile::GeyserPrefab, Templates.Geyser);
    case HazardKind::Crab:
        return Templates.Crab;
    case HazardKind::Avalanche:
        return Templates.Avalanche;
    case HazardKind::LavaBomb:
        return Templates.LavaBomb;
    case HazardKind::SulfurVent:
        return Templates.SulfurVent;
    case HazardKind::LavaFall:
        return Templates.LavaFall;
    default:
        return Templates.Saw;
    }
}

void TrackPropsView::BuildHazards(const Core::TrackProfile& profile)
{
    if (!Templates.Saw)
        return;
    for (std::size_t i = 0; i < profile.Hazards().size(); ++i)
        BuildHazard(profile, static_cast<int>(i));
}

void TrackPropsView::BuildHazard(const Core::TrackProfile& profile, int index)
{
    const Core::HazardSpan& span = profile.Hazards()[static_cast<std::size_t>(index)];
    const float ground = span.OnDeck() ? span.DeckY : profile.HeightAt(span.X);
    if (span.Kind == HazardKind::LavaBomb && BuildBombVent(index, span, ground))
        return;
    if (profile.IsSignalWave(index))
    {
        BuildSignalWave(index, profile);
        return;
    }
    if (_kuzey.BuildHazard(index, span, profile))
        return;
    const TemplatePtr own = TemplateFor(span.Kind);
    const std::string name =
        std::string(HazardNames[static_cast<std::size_t>(span.Kind)]) + "_" + std::to_string(index);
    Object& hazard = Place(own ? *own : *Templates.Saw, name, span.X, ground);
    if (span.Kind == HazardKind::Boulder && !DressAlpsBoulder(hazard, index, span.X) && _look)
        ApplyRole(&hazard, _look->RockMaterial);
    if (span.Kind == HazardKind::Saw && _look)
        ApplyRole(&hazard, _look->MetalMaterial);
    if (Object* blade = hazard.FindChild("Blade"))
    {
        _hazards.push_back({blade, span});
        if (span.Kind == HazardKind::LavaFall)
            LightLavaFall(hazard, _hazards.back());
    }
    if (Object* drip = hazard.FindChild("Drip"))
        _drips.push_back({drip, span});
}

// ---- Boulders of the Alps roll off a ledge behind the course

bool TrackPropsView::AlpsBoulders() const
{
    return _look && _look->AlpsRoutes && _look->BoulderPrefab;
}

// No two of them stand on the same ledge: its shape, side and turn follow from where it is.
bool TrackPropsView::DressAlpsBoulder(Object& boulder, int index, float x)
{
    Object* pole = boulder.FindChild("Pole");
    Object* blade = boulder.FindChild("Blade");
    if (!AlpsBoulders() || !pole || !blade)
        return false;
    ApplyRole(blade, _look->RockMaterial);
    if (_look->BoulderPrefab->Name.find("Gnays") != std::string::npos)
        ApplyRole(pole, _look->RockMaterial);
    for (int v = 1; v < AlpsBoulderVariants; ++v)
    {
        Object* variant = boulder.FindChild("PoleVar" + std::to_string(v));
        if (!variant)
            continue;
        const auto* shape = variant->Get<MeshRenderer>();
        auto* shown = pole->Get<MeshRenderer>();
        if (index % AlpsBoulderVariants == v && shape && shape->Mesh && shown)
            shown->Mesh = shape->Mesh;
        variant->SetActive(false);
        variant->Destroy();
    }

    const float s = 0.1371f * x + 0.618f * static_cast<float>(index);
    const float side = Fraction(std::sin(12.9898f * s + 4.1f) * 43758.547f);
    const float turn = Fraction(std::sin(78.233f * s + 1.7f) * 24634.635f);
    const float mirror = side < 0.5f ? -1.0f : 1.0f;
    const Quaternion q = Quaternion::AngleAxis((turn - 0.5f) * 18, Vec3::Up());
    const Vec3 lip{0, 0, AlpsBoulderLipZ};
    const Vec3 p = pole->LocalPosition();
    pole->SetLocal(q * (Vec3{mirror * p.X, p.Y, p.Z} - lip) + lip, q * pole->LocalRotation(),
                   pole->LocalScale() * Vec3{(0.92f + 0.12f * turn) * mirror, 1, 1});
    return true;
}

TrackPropsView::BoulderRoll TrackPropsView::AlpsBoulderDepth(const Core::HazardSpan& boulder, float height,
                                                             float warning)
{
    const float fallen = std::sqrt(Clamp01((boulder.HighY - height) / std::max(boulder.HighY - boulder.LowY, 0.01f)));
    const float depth = fallen > 0 ? (1 - Clamp01(fallen / AlpsBoulderRollEnd)) * AlpsBoulderLipZ
                                   : Lerp(AlpsBoulderHoldZ, AlpsBoulderLipZ, SmoothStep(warning));
    return {depth, (AlpsBoulderHoldZ - depth) * AlpsBoulderRollDegrees / AlpsBoulderHoldZ};
}

// ---- The moving parts

void TrackPropsView::PoseHazards()
{
    const float time = SwayTime();
    for (Hazard& hazard : _hazards)
    {
        if (!hazard.Blade)
            continue;
        if (hazard.Span.Kind == HazardKind::LavaFall)
        {
            PoseLavaFall(hazard);
            continue;
        }
        Object& blade = *hazard.Blade;
        const bool isShown = hazard.Span.Active(_tick) || (IsJet(hazard.Span.Kind) && hazard.Span.Warning(_tick) > 0);
        Show(blade, isShown);
        if (!isShown)
            continue;
        if (hazard.Span.Kind == HazardKind::Avalanche)
            PoseRolling(blade, hazard.Span);
        else if (hazard.Span.Horizontal())
            PoseWalking(blade, hazard.Span, time);
        else
            PoseRising(blade, hazard.Span, time);
    }
}

// How high a jet stands, above 0 to 1: it bubbles before it breaks out, shoots up, holds and sinks.
float TrackPropsView::JetPower(const Core::HazardSpan& jet, float time) const
{
    constexpr float Least = 0.05f;
    const float p = jet.ActiveProgress(_tick);
    if (p < 0)
        return Least + jet.Warning(_tick) * (0.1f + 0.06f * std::sin(24 * time));
    return std::max(std::min(p / 0.12f, 1.0f) * std::min((1 - p) / 0.22f, 1.0f), Least);
}

// ---- Lava that pours down

void TrackPropsView::LightLavaFall(Object& fall, Hazard& hazard) const
{
    Object& foot = fall.AddChild("Spray");
    foot.SetLocalPosition({0, 0.15f, -0.5f});
    hazard.Glow = &foot.Add<Light>(Light::Kind::Point, Color{1, 0.55f, 0.2f, 1}, 0.0f, 7.0f);
    hazard.Spray = &foot.Add<ParticleSystem>(_look && _look->EmberMaterial ? _look->EmberMaterial
                                                                           : Material::Find("course/Ember"));
    ParticleSettings& s = hazard.Spray->Settings;
    s.Lifetime = {0.45f, 0.9f};
    s.Speed = {2.2f, 4.8f};
    s.Size = {0.1f, 0.24f};
    s.Gravity = 1.3f;
    s.From = {1, 0.75f, 0.3f, 1};
    s.To = {1, 0.4f, 0.12f, 1};
    s.Capacity = 120;
    s.Rate = 0;
    s.Shape = {.Angle = 32, .Radius = std::max(0.2f, 0.8f * hazard.Span.Radius)};
    s.ColorOver = {{}, {{0, 1}, {0.7f, 1}, {1, 0}}};
    hazard.Flow = hazard.Span.Active(_tick) ? 1.0f : 0.0f;
    const MeshPtr ring = RingMesh(hazard.Span.Radius + 0.3f);
    for (Object*& shown : hazard.Rings)
    {
        shown = &AddMesh(fall, "Ring", ring, Material::Find("course/Hot"), false);
        shown->SetLocalPosition({0, 0.09f, 0});
    }
}

// It grows down from where it comes out, and when it ends the last of it drops.
void TrackPropsView::PoseLavaFall(Hazard& hazard) const
{
    constexpr float PourSeconds = 0.35f, EndSeconds = 0.45f;
    constexpr float SprayRate = 70, GlowIntensity = 2.4f;
    const bool pours = hazard.Span.Active(_tick);
    const float dt = Clock::Frame().GameDelta;
    const float flow = hazard.Flow = Clamp01(hazard.Flow + (pours ? dt / PourSeconds : -dt / EndSeconds));
    const float middle = hazard.Span.CenterOffset(_tick);
    Object& blade = *hazard.Blade;
    Show(blade, flow > 0.02f);
    blade.SetLocal({0, middle * (pours ? 2 - flow : flow), 0}, {}, {1, std::max(flow, 0.001f), 1});
    hazard.Glow->Intensity = flow > 0.05f ? GlowIntensity * flow : 0; // only a few lights can shine at once
    hazard.Spray->Settings.Rate = SprayRate * flow;
    const float time = SwayTime();
    for (std::size_t i = 0; i < hazard.Rings.size(); ++i)
    {
        const float spread = Fraction(0.75f * time + static_cast<float>(i) / static_cast<float>(hazard.Rings.size()));
        const float size = 0.35f + 1.5f * spread;
        Show(*hazard.Rings[i], flow > 0.25f);
        hazard.Rings[i]->SetLocalScale({size, 1, size});
    }
}

void TrackPropsView::PoseDrips()
{
    constexpr float Fall = 1.2f;
    const float time = SwayTime();
    for (const Drip& drip : _drips)
        if (drip.Shown)
        {
            Show(*drip.Shown, drip.Span.Warning(_tick) > 0);
            drip.Shown->SetLocalPosition({0, -std::fmod(3 * time, Fall), 0});
        }
}

void TrackPropsView::PoseRolling(Object& blade, const Core::HazardSpan& span) const
{
    const float x = TickLerp(span.XOffset(PrevTick()), span.XOffset(_tick));
    blade.SetLocal({x, span.LowY, 0}, Quaternion::AngleAxis(-x / span.Radius * Degrees, Vec3::Forward()),
                   blade.LocalScale());
}

void TrackPropsView::PoseWalking(Object& blade, const Core::HazardSpan& span, float time) const
{
    const float now = span.XOffset(_tick);
    const float x = TickLerp(span.XOffset(PrevTick()), now);
    const float bob = std::abs(std::sin(9 * time)) * 0.06f;
    const bool walksBack = span.XOffset(_tick + 1) < now;
    blade.SetLocal({x, span.LowY - 0.42f + bob, 0}, Quaternion::Euler(0, walksBack ? 180.0f : 0.0f, 0),
                   blade.LocalScale());
}

void TrackPropsView::PoseRising(Object& blade, const Core::HazardSpan& span, float time) const
{
    const HazardKind kind = span.Kind;
    const float warning = span.Warning(_tick);
    const float shake = warning > 0 ? warning * std::sin(42 * time) * (kind == HazardKind::Geyser ? 0.03f : 0.07f) : 0;
    float y = TickLerp(span.CenterOffset(PrevTick()), span.CenterOffset(_tick));
    BoulderRoll roll{0, 0};
    if (kind == HazardKind::Boulder && AlpsBoulders())
        roll = AlpsBoulderDepth(span, y, TickLerp(span.Warning(PrevTick()), warning));

    Vec3 scale = blade.LocalScale();
    if (IsJet(kind))
    {
        const float q = JetPower(span, time);
        scale = {0.6f + 0.4f * q, q, 0.6f + 0.4f * q};
        y *= q; // its foot stays on the ground
    }
    Quaternion turn;
    if (kind == HazardKind::Saw)
        turn = Quaternion::AngleAxis(std::fmod(-BladeSpinDegreesPerSecond * time, 360.0f), Vec3::Forward());
    else if (kind == HazardKind::Geyser)
        turn = Quaternion::AngleAxis(40 * time, Vec3::Up());
    else if (CenterOrigin(kind))
        turn = Quaternion::Euler(roll.Degrees, 0, 120 * shake - 35 * y);
    blade.SetLocal({shake, y, roll.Depth}, turn, scale);
}
}

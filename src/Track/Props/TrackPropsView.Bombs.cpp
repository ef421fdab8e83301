#include "Track/Props/TrackPropsView.h"

#include <cmath>

#include "Core/Track/TrackProfile.h"
#include "Engine/Render/Light.h"
#include "Engine/Render/Particles.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/PropsPalette.h"
#include "Track/Props/PropLook.h"

// Glowing rocks that a vent behind the course throws onto it, where they cool and sink away.
namespace Tornik::Track
{
namespace
{
constexpr float VentZ = 5.2f;
constexpr float VentHeight = 5; // of the template
constexpr float RiseDepth = 0.9f;
constexpr float RiseTicks = 15;
constexpr float SinkTicks = 15;
constexpr float ShakeShare = 0.3f; // of the warning; for the rest of it the rock flies
constexpr float ArcLift = 1.4f;
constexpr float SpinDegrees = -220;
constexpr float GlowBase = 0.5f;
constexpr float TrailInFlight = 140; // sparks a second

ParticleSettings Trail()
{
    ParticleSettings sparks;
    sparks.Lifetime = {0.35f, 0.8f};
    sparks.Speed = {0.6f, 2.6f};
    sparks.Size = {0.1f, 0.26f};
    sparks.Gravity = 0.7f;
    sparks.InWorld = true;
    sparks.Capacity = 90;
    sparks.From = {1, 0.82f, 0.36f, 1};
    sparks.To = {1, 0.42f, 0.12f, 1};
    sparks.Shape = {.Angle = 40, .Radius = 0.35f};
    sparks.ColorOver = {{{0, {1, 0.85f, 0.45f, 1}}, {1, {0.75f, 0.18f, 0.05f, 1}}}, {{0, 1}, {0.6f, 1}, {1, 0}}};
    return sparks;
}

// The tick at which a cycle is so far.
std::int32_t TickAt(const Core::HazardSpan& span, std::int32_t local)
{
    return 4 * span.PeriodTicks + local - span.PhaseTicks;
}
}

// When the rock leaves the vent's height, when it lies on the course and when it can't hurt any more. None for a cycle
// that doesn't go that way.
std::optional<TrackPropsView::BombPhases> TrackPropsView::MeasureBombPhases(const Core::HazardSpan& span)
{
    constexpr float Near = 0.0001f;
    BombPhases phases{};
    std::int32_t i = 0;
    const auto skipWhile = [&](auto&& holds)
    {
        while (i < span.PeriodTicks && holds(TickAt(span, i)))
            ++i;
        return i;
    };
    phases.HoldEnd = skipWhile([&](std::int32_t tick) { return span.CenterOffset(tick + 1) >= span.HighY - Near; });
    phases.DropEnd = skipWhile([&](std::int32_t tick) { return span.CenterOffset(tick) > span.LowY + Near; });
    phases.RestEnd = skipWhile([&](std::int32_t tick) { return span.Active(tick); });
    const bool isWhole = 0 < phases.HoldEnd && phases.HoldEnd < phases.DropEnd && phases.DropEnd < phases.RestEnd &&
                         phases.RestEnd < span.PeriodTicks;
    return isWhole ? std::optional(phases) : std::nullopt;
}

bool TrackPropsView::BuildBombVent(int index, const Core::HazardSpan& span, float ground)
{
    const auto phases = MeasureBombPhases(span);
    const TemplatePtr form = TemplateFor(span.Kind);
    if (!phases || !_look->Props->BombVentPrefab || !form)
        return false;
    const std::string name = "LavaBomb_" + std::to_string(index);
    Object& root = Place(*form, name, span.X, ground);
    Object* rock = root.FindChild("Blade");
    if (!rock)
        return true;

    // No two vents look the same.
    const float chance = Hash(static_cast<float>(index) + 0.137f * span.X);
    Object& vent = _look->Props->BombVentPrefab->Place(root);
    vent.Name = "Vent";
    vent.SetLocal(
        {0, 0, VentZ}, Quaternion::Euler(0, (chance - 0.5f) * 40, 0),
        {(0.9f + 0.2f * chance) * (index % 2 == 0 ? 1.0f : -1.0f), span.HighY / VentHeight, 1.1f - 0.2f * chance});

    Object& glow = root.AddChild("VentGlow");
    glow.SetLocalPosition({0, span.HighY + 0.6f, VentZ - 1.2f});
    auto& light = glow.Add<Light>(Light::Kind::Point, Color{1, 0.5f, 0.18f, 1}, GlowBase, 6.0f);
    auto& trail = root.AddChild("BombTrail").Add<ParticleSystem>(EmbersOf(*_look));
    trail.Settings = Trail();
    _bombs.push_back({rock, &light, &trail, rock->GetAllBelow<Renderer>(Object::Which::All), span, *phases});
    PoseBomb(_bombs.back());
    return true;
}

void TrackPropsView::UpdateBombs()
{
    for (const Bomb& bomb : _bombs)
        if (bomb.Rock)
            PoseBomb(bomb);
}

TrackPropsView::BombPose TrackPropsView::PoseOf(const Bomb& bomb) const
{
    const Core::HazardSpan& span = bomb.Span;
    const auto [holdEnd, dropEnd, restEnd] = bomb.Phases;
    const float time = SwayTime();
    const float t =
        static_cast<float>(Core::CycleTick(PrevTick(), span.PhaseTicks, span.PeriodTicks)) + (_tick < 1 ? 0 : _alpha);
    const auto share = [t](std::int32_t from, std::int32_t to)
    { return Clamp01((t - static_cast<float>(from)) / static_cast<float>(to - from)); };
    // After its last tick the warning is 0 again, but the rock is on its way.
    const float warned = span.Warning(PrevTick());
    const float warning = Lerp(warned, std::max(span.Warning(_tick), warned), _alpha);
    const float flicker = 0.85f + 0.15f * std::sin(30 * time);

    if (t <= static_cast<float>(holdEnd) && warning <= ShakeShare) // in the vent
    {
        const float shake = warning / ShakeShare;
        const float below = 1 - Clamp01(t / RiseTicks);
        return {.At = {0.07f * shake * std::sin(42 * time), span.HighY - RiseDepth * below * below, VentZ},
                .Heat = 0.22f + 0.33f * shake,
                .Glow = GlowBase + 2.6f * shake * flicker,
                .Sparks = 3 + 45 * shake};
    }
    if (t <= static_cast<float>(holdEnd)) // over to the course
    {
        const float way = (warning - ShakeShare) / (1 - ShakeShare);
        return {.At = {0, span.HighY + ArcLift * std::sin(Pi * way), VentZ * (1 - way)},
                .Turned = 0.3f * way,
                .Heat = 0.5f,
                .Glow = GlowBase + 2.6f * flicker + 2.4f * (1 - way),
                .Sparks = TrailInFlight};
    }
    if (t < static_cast<float>(dropEnd))
        return {.At = {0, TickLerp(span.CenterOffset(PrevTick()), span.CenterOffset(_tick)), 0},
                .Turned = 0.3f + 0.7f * share(holdEnd, dropEnd),
                .Heat = 0.5f,
                .Sparks = TrailInFlight};
    if (t < static_cast<float>(restEnd))
        return {.At = {0, span.LowY, 0}, .Turned = 1, .Heat = 0.4f - 0.25f * share(dropEnd, restEnd), .Sparks = 6};
    const float sunk = (t - static_cast<float>(restEnd)) / SinkTicks;
    return {.At = {0, span.LowY - 1.4f * span.Radius * sunk, 0},
            .Turned = 1,
            .Size = 1 - 0.45f * sunk,
            .Heat = 0.15f * (1 - sunk),
            .IsShown = sunk < 1};
}

void TrackPropsView::PoseBomb(const Bomb& bomb) const
{
    static const PropertyId emission = "_EmissionColor";
    const BombPose pose = PoseOf(bomb);
    Show(*bomb.Rock, pose.IsShown);
    bomb.Glow->Intensity = pose.Glow > GlowBase + 0.01f ? pose.Glow : 0; // only a few lights can shine at once
    bomb.Trail->Settings.Rate = pose.Sparks;
    for (Renderer* renderer : bomb.Hot)
        renderer->Properties.Set(emission, PropsPalette::BombHot * pose.Heat);
    const Quaternion turn = Quaternion::Euler(SpinDegrees * pose.Turned, 0, 120 * pose.At.X - 35 * pose.At.Y);
    bomb.Rock->SetLocal(pose.At, turn, Vec3::One() * pose.Size);
    bomb.Trail->Owner().SetLocalPosition(pose.At);
}
}

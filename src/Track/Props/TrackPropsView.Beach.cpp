#include "Track/Props/TrackPropsView.h"

#include <cmath>

#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Noise.h"
#include "Engine/Render/Renderer.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/PropsPalette.h"
#include "Track/Props/PropLook.h"
#include "Track/Shapes/MeshLists.h"
#include "Track/Shapes/PropMesh.h"
#include "Track/Shapes/TrackMesh.h"

namespace Tornik::Track
{
namespace
{
constexpr float SignalZ = 3.3f;
constexpr int RushPoints = static_cast<int>(PropsPalette::RushProfile.size());

bool IsFirstOrLast(int wave, const Core::TrackProfile& profile)
{
    int before = 0, after = 0;
    for (int i = 0; i < static_cast<int>(profile.Hazards().size()); ++i)
        if (profile.IsSignalWave(i))
            ++(i < wave ? before : after);
    return before == 0 || after == 1; // it counts itself
}

// The part of the outline that curls and swings.
constexpr bool IsCrest(int point)
{
    return 4 <= point && point <= 8;
}
constexpr bool IsFoam(int point)
{
    return 6 <= point && point <= 8;
}

// Along the course, from the middle of the wave.
float ColumnX(int column, int columns, float half)
{
    return 2 * half * static_cast<float>(column) / static_cast<float>(columns - 1) - half;
}
}

// Columns of the outline's points; only their places change later.
MeshPtr TrackPropsView::BuildRush(int index, float half)
{
    constexpr float Step = 0.5f;
    const int columns = std::max(2, CeilToInt(2 * half / Step)) + 1;
    MeshLists wave;
    for (int j = 0; j < columns; ++j)
        for (int p = 0; p < RushPoints; ++p)
        {
            const float along = 0.7f * ColumnX(j, columns, half);
            const float noise = Noise(along + 3.1f * static_cast<float>(index), 0.9f * static_cast<float>(p));
            const Color32 base = PropsPalette::RushColors[static_cast<std::size_t>(IsFoam(p) ? 5 : p)];
            wave.Add({}, Mix(base, PropsPalette::IzlFoam, IsFoam(p) ? 0.5f + 0.5f * noise : 1.8f * (noise - 0.6f)));
        }
    TrackMesh::JoinGrid(wave, 0, static_cast<std::uint32_t>(columns), RushPoints);
    return wave.ToMesh("SneakerWave_" + std::to_string(index));
}

// As high as the wave at its highest.
MeshPtr TrackPropsView::BuildRushFoam(int index, float half)
{
    constexpr float Taper = 2.6f, Step = 0.5f;
    constexpr Color32 White{250, 253, 255, 255}, Pale{214, 236, 246, 255}, Shade{150, 196, 216, 255};
    MeshLists foam;
    for (float x = 0.6f - half; x < half - 0.5f; x += Step)
    {
        const float whole = SmoothStep((half - std::abs(x)) / Taper),
                    chance = Hash(1.7f * x + static_cast<float>(index));
        const float size = (0.2f + 0.16f * chance) * (0.4f + 0.6f * whole);
        TrackMesh::RockLump(foam, {x, 1.2f * whole, -0.95f - 0.25f * chance}, {1.5f * size, size, size}, 3.1f * x,
                            {White, Pale, Shade});
        if (chance < 0.6f) // spray that runs ahead
            TrackMesh::RockLump(foam, {x + 0.2f, 0.06f, -3.3f + 0.5f * chance}, {1.8f * size, 0.4f * size, size},
                                2.3f * x, {White, Pale, Shade});
    }
    return foam.ToMesh("SneakerFoam_" + std::to_string(index));
}

// Takes nothing from the heap: a race does this in every frame.
void TrackPropsView::ShapeRush(Mesh& wave, float half, float level, float time)
{
    constexpr float Height = 1.2f; // of the outline's
    constexpr float Taper = 2.6f;  // metres at either end
    MeshData& shape = wave.Edit();
    const int columns = static_cast<int>(shape.Positions.size()) / RushPoints;
    const float risen = std::max(level, 0.05f), across = 0.45f + 0.55f * Clamp01(level);
    for (int j = 0; j < columns; ++j)
    {
        const float x = ColumnX(j, columns, half);
        const float whole = SmoothStep((half - std::abs(x)) / Taper);
        const float swell = 1 + 0.16f * std::sin(2.2f * time + 0.85f * x) + 0.1f * std::sin(2.3f * x - 3.4f * time);
        const float swing = 0.22f * std::sin(1.3f * time + 0.55f * x) + 0.12f * std::sin(1.7f * x - 2.6f * time);
        for (int p = 0; p < RushPoints; ++p)
        {
            const auto [z, y] = PropsPalette::RushProfile[static_cast<std::size_t>(p)];
            shape.Positions[static_cast<std::size_t>(j * RushPoints + p)] = {
                x, y < 0 ? y : Height * whole * risen * y * (IsCrest(p) ? swell : 1),
                z * across * (0.6f + 0.4f * whole) + (IsCrest(p) ? swing : 0)};
        }
    }
    shape.RecalculateNormals();
}

TemplatePtr TrackPropsView::SignalOf(bool isPlain) const
{
    const PropLook& look = *_look->Props;
    const TemplatePtr& own = isPlain || !look.SignalLampPrefab ? look.SignalPrefab : look.SignalLampPrefab;
    return own ? own : Templates.BeachSignal;
}

// A board between two posts, below the box that holds the lamps.
Object& TrackPropsView::AddPlainSignal(const std::string& name, Vec2 at)
{
    using PropsPalette::Iron, PropsPalette::Steel;
    constexpr Color32 Plate{242, 240, 234, 255};
    MeshLists sign;
    for (const float x : {-0.72f, 0.72f})
        TrackMesh::AddBox(sign, Around(x, 0.05f), {0, 2.75f}, {0.01f, 0.11f}, Steel);
    TrackMesh::AddBox(sign, Around(0, 0.84f), {0.91f, 2.09f}, Around(0, 0.03f), Steel);
    TrackMesh::AddBox(sign, Around(0, 0.78f), {0.97f, 2.03f}, {-0.06f, -0.03f}, Plate);
    TrackMesh::AddBox(sign, Around(0, 0.75f), {2.14f, 2.66f}, {-0.14f, 0.18f}, Iron, Steel);
    Object& shown = AddOwned(name, {at.X, at.Y, 0});
    shown.Add<MeshRenderer>(sign.ToMesh("SignalSign"), Material::Find("Obstacle"));
    return shown;
}

// For signs that have none of their own.
void TrackPropsView::AddSignalLamps(Object& sign)
{
    constexpr float Size = 1.6f; // such signs are made smaller than one can read from afar
    constexpr float Apart = 0.48f, Height = 2.41f, Half = 0.19f;
    constexpr std::array<std::pair<const char*, Color32>, 3> Lamps = {
        {{"Green", {60, 230, 110, 255}}, {"Yellow", {255, 214, 60, 255}}, {"Red", {255, 70, 52, 255}}}};
    for (std::size_t i = 0; i < Lamps.size(); ++i)
    {
        const auto& [name, color] = Lamps[i];
        const float x = Apart * (static_cast<float>(i) - 1);
        MeshLists lit;
        TrackMesh::AddBox(lit, Around(x, Half), Around(Height, Half), {-0.2f, -0.14f}, color);
        AddMesh(sign, name, lit.ToMesh(name), Material::Find("course/Signal"), false);
    }
    sign.SetLocalScale(sign.LocalScale() * Size);
}

// One light stands where the way forks, the other at the wave itself.
void TrackPropsView::BuildSignalWave(int index, const Core::TrackProfile& profile)
{
    const Core::HazardSpan& span = profile.Hazards()[static_cast<std::size_t>(index)];
    const std::string number = std::to_string(index);
    Object& water = AddOwned("SignalWave_" + number, {span.X, profile.HeightAt(span.X), 0});
    const float half = span.Radius + 0.4f;
    Object& foam = water.AddChild("Foam");
    foam.Add<MeshRenderer>(BuildRushFoam(index, half), Material::Find("Obstacle")).CastsShadows = false;
    SignalWave wave{&water, &foam, BuildRush(index, half), half, {}, span};
    water.Add<MeshRenderer>(wave.Shape, Material::Find("course/Jet")).CastsShadows = false;
    water.SetActive(false);

    float fork = span.X - span.Radius - 12;
    const float beside = span.X - span.Radius - 0.5f;
    float besideY = profile.HeightAt(beside);
    for (const Core::LedgeSpan& steps : profile.Ledges())
        if (steps.Kind == Core::DeckKind::BasaltSteps && steps.Contains(span.X))
        {
            fork = steps.ForkStart + 1.5f;
            besideY = steps.TopY; // it would be hidden below them
        }
    const bool isAtAnEnd = IsFirstOrLast(index, profile);
    for (const auto& [at, end, isFar] :
         {std::tuple{Vec2{fork, profile.HeightAt(fork)}, "_0", true}, {Vec2{beside, besideY}, "_1", false}})
    {
        const TemplatePtr form = SignalOf(isFar && isAtAnEnd);
        const std::string name = "Signal_" + number + end;
        Object& sign = form ? Place(*form, name, at.X, at.Y) : AddPlainSignal(name, at);
        sign.SetLocalPosition(sign.LocalPosition() + Vec3{0, 0, SignalZ});
        if (!sign.FindChild("Green"))
            AddSignalLamps(sign);
        wave.Lamps.push_back({sign.FindChild("Green"), sign.FindChild("Yellow"), sign.FindChild("Red")});
    }
    _signalWaves.push_back(std::move(wave));
}

// How high the water stands, 0 to 1: it swells a little before it comes, is up as long as it hurts, and runs off.
float TrackPropsView::RushLevel(const Core::HazardSpan& wave, std::int32_t tick)
{
    constexpr std::int32_t SwellTicks = 30, RiseTicks = 6, SinkTicks = 12;
    constexpr float Swell = 0.2f;
    if (wave.Active(tick))
        return 1;
    for (std::int32_t ticks = 1; ticks <= SwellTicks; ++ticks)
    {
        const auto past = static_cast<float>(ticks);
        if (ticks < SinkTicks && wave.Active(tick - ticks))
            return 1 - past / SinkTicks;
        if (wave.Active(tick + ticks))
            return std::max(Swell * (1 - past / SwellTicks), 1 - past / RiseTicks);
    }
    return 0;
}

void TrackPropsView::UpdateSignalWaves()
{
    // It comes from the side of the camera and breaks behind the nearest lane, whose runner is the player's own.
    constexpr float RushFrom = -1.7f, RushTo = 0.9f;
    const float time = (static_cast<float>(PrevTick()) + _alpha) * Core::TickSeconds;
    for (const SignalWave& wave : _signalWaves)
    {
        const auto lit = static_cast<std::size_t>(Core::TrackProfile::SignalLightAt(wave.Span, _tick));
        for (const auto& lamps : wave.Lamps)
            for (std::size_t i = 0; i < lamps.size(); ++i)
                if (lamps[i])
                    Show(*lamps[i], i == lit);
        if (!wave.Water)
            continue;
        const float level = TickLerp(RushLevel(wave.Span, PrevTick()), RushLevel(wave.Span, _tick));
        const bool isSeen = level > 0.01f;
        Show(*wave.Water, isSeen);
        if (!isSeen)
            continue;
        ShapeRush(*wave.Shape, wave.Half, level, time);
        if (wave.Foam)
            wave.Foam->SetLocalScale({1, std::max(level, 0.05f), 0.45f + 0.55f * Clamp01(level)});
        const Vec3 at = wave.Water->LocalPosition();
        // It is past that lane before it is high.
        wave.Water->SetLocalPosition({at.X, at.Y, Lerp(RushFrom, RushTo, Clamp01(1.25f * level))});
    }
}
}

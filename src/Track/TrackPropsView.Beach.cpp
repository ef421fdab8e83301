#include "Track/TrackPropsView.h"

#include <cmath>

#include "Core/Track/TrackProfile.h"
#include "Engine/Clock.h"
#include "Engine/Render/Renderer.h"
#include "Track/CourseShades.h"
#include "Track/MeshLists.h"
#include "Track/PropsPalette.h"

namespace Tornik::Track
{
namespace
{
constexpr float SignalZ = 3.3f;
constexpr float RushHeight = 0.55f; // of the outline's, so that whoever is caught still looks out of it
constexpr float RushInFront = 1.7f; // where it comes from, towards the camera

// The outline of a wave along its whole width, flat towards both ends.
MeshPtr RushMesh(float half)
{
    constexpr float Step = 0.6f;
    constexpr float Taper = 2.6f;
    const auto columns = static_cast<std::uint32_t>(std::ceil(2 * half / Step));
    const auto points = static_cast<std::uint32_t>(PropsPalette::RushProfile.size());
    MeshLists wave;
    for (std::uint32_t j = 0; j <= columns; ++j)
    {
        const float x = 2 * half * static_cast<float>(j) / static_cast<float>(columns) - half;
        const float height = RushHeight * SmoothStep((half - std::abs(x)) / Taper);
        for (std::uint32_t p = 0; p < points; ++p)
        {
            const auto [z, y] = PropsPalette::RushProfile[p];
            const bool isCrest = 4 <= p && p <= 8;
            const float swing = isCrest ? 0.22f * std::sin(0.55f * x) + 0.12f * std::sin(1.7f * x) : 0;
            const float foam = isCrest ? Hash(7.3f * x + static_cast<float>(p)) * 0.5f : 0;
            wave.Add({x, y < 0 ? y : height * y * (1 + swing), z * (0.6f + 0.4f * height / RushHeight) + swing},
                     Mix(PropsPalette::RushColors[p], PropsPalette::IzlFoam, foam));
        }
    }
    for (std::uint32_t j = 0; j < columns; ++j)
        for (std::uint32_t p = 0; p + 1 < points; ++p)
        {
            const std::uint32_t a = j * points + p;
            wave.AddTriangle(a, a + 1, a + points + 1);
            wave.AddTriangle(a, a + points + 1, a + points);
        }
    return wave.ToMesh("SneakerWave");
}
}

// One light stands where the way forks, the other at the wave itself.
void TrackPropsView::BuildSignalWave(int index, const Core::TrackProfile& profile)
{
    const Core::HazardSpan& span = profile.Hazards()[static_cast<std::size_t>(index)];
    const std::string number = std::to_string(index);
    Object& water = Owner().AddChild("SignalWave_" + number);
    water.SetLocalPosition({span.X, profile.HeightAt(span.X), 0});
    _spawned.emplace_back(&water);
    water.Add<MeshRenderer>(RushMesh(span.Radius + 0.4f), Material::Find("course/Jet")).CastsShadows = false;
    SignalWave wave{&water, {}, span};

    float fork = span.X - span.Radius - 12;
    const float beside = span.X - span.Radius - 0.5f;
    float besideY = profile.HeightAt(beside);
    for (const Core::LedgeSpan& steps : profile.Ledges())
        if (steps.Kind == Core::DeckKind::BasaltSteps && steps.Contains(span.X))
        {
            fork = steps.ForkStart + 1.5f;
            besideY = steps.TopY; // it would be hidden below them
        }
    int k = 0;
    for (const Vec2 at : {Vec2{fork, profile.HeightAt(fork)}, {beside, besideY}})
        if (Templates.BeachSignal)
        {
            Object& sign = Place(*Templates.BeachSignal, "Signal_" + number + "_" + std::to_string(k++), at.X, at.Y);
            sign.SetLocalPosition(sign.LocalPosition() + Vec3{0, 0, SignalZ});
            wave.Lamps.push_back({sign.FindChild("Green"), sign.FindChild("Yellow"), sign.FindChild("Red")});
        }
    _signalWaves.push_back(std::move(wave));
}

// How high the water stands, 0 to 1. It swells a little before it comes.
float TrackPropsView::RushLevel(const Core::HazardSpan& wave, std::int32_t tick)
{
    constexpr std::int32_t SwellTicks = 30;
    if (wave.Active(tick))
    {
        const float p = wave.ActiveProgress(tick);
        return std::min(p / 0.12f, 1.0f) * std::min((1 - p) / 0.4f, 1.0f);
    }
    for (std::int32_t m = 0; m < SwellTicks; ++m)
        if (wave.Active(tick + m + 1))
            return 0.2f * (1 - static_cast<float>(m) / SwellTicks);
    return 0;
}

void TrackPropsView::UpdateSignalWaves()
{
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
        Show(*wave.Water, level > 0.01f);
        const Vec3 at = wave.Water->LocalPosition();
        wave.Water->SetLocal({at.X, at.Y, -RushInFront * (1 - level)}, {}, {1, std::max(level, 0.05f), 1});
    }
}
}

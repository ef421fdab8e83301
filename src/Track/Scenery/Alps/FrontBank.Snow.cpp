#include "Track/Scenery/Alps/FrontBank.h"
#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Noise.h"
#include "Engine/Scene/Loading.h"
#include "Track/CourseShades.h"
#include "Track/Scenery/SceneryShapes.h"

namespace Tornik::Track
{
// Flat stretches get low drifts and tracks; where the course climbs, the slope below it has room for rock and ice.
void FrontBank::AddSnow(MeshData& to) const
{
    constexpr float Steep = 1.8f; // metres of slope
    constexpr float BetweenStreams = 28;
    const float end = _s.Track->Length() + static_cast<float>(After) - 2;
    float lastStream = std::numeric_limits<float>::lowest();
    for (float x = 2 - static_cast<float>(Before); x < end;)
    {
        Loading::Pause();
        const float chance = Hash(2.3f * x + 0.7f), length = 6 + 7 * Hash(1.7f * x);
        const float middle = x + length / 2;
        const float slope = LipAt(middle) - FloorAt(middle);
        const Scenery::Span along{x, x + length};
        if (slope > Steep && chance < 0.3f && middle - lastStream > BetweenStreams)
            AddStream(to, lastStream = middle, ToColor32(_look.Ice), ToColor32(_look.IceAlt));
        else if (slope > Steep)
        {
            AddOutcrop(to, along, -4.2f - 0.5f * Hash(5.1f * x), 0.35f + 0.1f * std::min(slope, 5.0f));
            AddDrift(to, {x - 1, x + length}, -5.5f - 0.6f * Hash(3.9f * x), 0.4f + 0.3f * chance);
            AddOutcrop(to, {x + 2, x + 0.8f * length}, -6.6f - 0.5f * chance, 0.6f);
        }
        else
        {
            AddDrift(to, along, -4.3f - 1.5f * Hash(3.9f * x), 0.25f + 0.25f * chance);
            if (chance > 0.6f)
                AddHareTrack(to, along, -4.6f - 1.2f * chance);
        }
        x += length * (slope > Steep ? 0.8f : 1.15f);
    }
    for (float x = 12; x < end; x += 90)
        AddSkiTrack(to, {x, x + 30 + 40 * Hash(0.7f * x)});
}

// Cut by the wind: white above its edge, blue below.
void FrontBank::AddDrift(MeshData& to, Scenery::Span along, float z, float height) const
{
    struct Cut
    {
        Vec3 Back, Crest, Edge, Foot;
        Color32 Ground, Snow, Shade;
    };
    const auto cut = [&](float x) -> std::optional<Cut>
    {
        const float part = Clamp01((x - along.From) / (along.To - along.From)), out = 2 * part - 1;
        const float crestZ = z + 0.9f * out * out + 0.5f * (Noise(0.4f * x, z) - 0.5f); // a crescent
        const auto foot = OnGround(x, crestZ - 0.05f);
        if (!foot)
            return std::nullopt;
        const float high = height * std::sqrt(std::max(1 - out * out, 0.0f)) * (0.8f + 0.4f * Noise(0.9f * x, 2 * z));
        const float up = std::clamp(HighestAt(x, crestZ) - foot->Y, 0.0f, high);
        const auto back = OnGround(x, std::min(crestZ + 0.3f + 2 * up, BackZ));
        const Color32 ground = ToneAt(*foot);
        const float full = Clamp01(3 * (1 - out * out)); // it runs out into the ground
        return Cut{back.value_or(*foot),
                   {x, foot->Y + up, crestZ},
                   {x, foot->Y + 0.66f * up, crestZ - 0.06f},
                   *foot + Vec3{0, -0.03f, 0.12f * up},
                   ground,
                   Mix(ground, ToColor32(_look.PeakSnow), full),
                   Mix(ground, ToColor32(_look.GrassLipDark), full)};
    };
    std::optional<Cut> a;
    for (float x = along.From; x <= along.To + 0.01f; x += (along.To - along.From) / 10)
    {
        const std::optional<Cut> b = cut(x);
        if (a && b)
        {
            AddQuad(to, {a->Crest, a->Back, b->Back, b->Crest}, {a->Snow, a->Ground, b->Ground, b->Snow});
            AddQuad(to, {a->Edge, a->Crest, b->Crest, b->Edge}, {a->Snow, a->Snow, b->Snow, b->Snow});
            AddQuad(to, {a->Foot, a->Edge, b->Edge, b->Foot},
                    {Mix(a->Shade, a->Ground, 0.4f), a->Shade, b->Shade, Mix(b->Shade, b->Ground, 0.4f)});
        }
        a = b;
    }
}

void FrontBank::AddStroke(MeshData& to, Vec2 from, Vec2 till, float width) const
{
    constexpr float Over = 0.03f;
    const Color32 shade = Mix(ToColor32(_look.GrassLipDark), ToColor32(_look.Soil), 0.35f);
    const auto a = OnGround(from.X, from.Y - width / 2, Over), b = OnGround(from.X, from.Y + width / 2, Over),
               c = OnGround(till.X, till.Y + width / 2, Over), d = OnGround(till.X, till.Y - width / 2, Over);
    if (a && b && c && d)
        AddQuad(to, {*a, *b, *c, *d}, shade);
}

void FrontBank::AddSkiTrack(MeshData& to, Scenery::Span along) const
{
    const auto way = [](float x) { return -5 + 0.7f * std::sin(0.11f * x) + 0.4f * std::sin(0.29f * x + 1); };
    for (float x = along.From; x < along.To; x += 1)
        for (const float ski : {-0.14f, 0.14f})
            AddStroke(to, {x, way(x) + ski}, {x + 1, way(x + 1) + ski}, 0.09f);
}

// Two long prints beside each other, two short ones behind.
void FrontBank::AddHareTrack(MeshData& to, Scenery::Span along, float z) const
{
    constexpr float Leap = 1.1f;
    for (float x = along.From; x < along.To; x += Leap)
    {
        const float way = z + 0.5f * std::sin(0.5f * x);
        for (const float foot : {-0.11f, 0.11f})
            AddStroke(to, {x + 0.4f, way + foot}, {x + 0.68f, way + foot}, 0.1f);
        AddStroke(to, {x, way - 0.04f}, {x + 0.12f, way - 0.04f}, 0.08f);
        AddStroke(to, {x + 0.2f, way + 0.05f}, {x + 0.32f, way + 0.05f}, 0.08f);
    }
}
}

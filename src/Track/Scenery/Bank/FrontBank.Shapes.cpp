/*
 * Provides the shapes that the groups on the bank are put together from, fitted to the ground and
 * to the height the view leaves. RoomAt answers how high something may stand; steps and mounds
 * shrink to that and flatten or vanish where it is small. Bands sweep a row of lanes along a
 * curved line, and trails are bands with four lanes. Colours are mixed from the ground's own tone
 * towards the edges, so that shapes run out instead of ending abruptly.
 */
#include "Track/Scenery/Bank/FrontBank.h"
#include "Engine/Math/Noise.h"
#include "Track/Course/CourseLook.h"
#include "Track/Look/CourseShades.h"
#include "Track/Scenery/GroundLook.h"
#include "Track/Scenery/SceneryShapes.h"

namespace Tornik::Track
{
namespace
{
constexpr float Least = 0.12f; // height, or it's a splinter

// -1 at one end, 1 at the other.
float Along(Extent span, float x)
{
    return 2 * Clamp01((x - span.From) / (span.To - span.From)) - 1;
}
}

float FrontBank::RoomAt(float x, float z) const
{
    const auto ground = OnGround(x, z);
    const auto shore = ShoreAt(x);
    // No room where there is no ground, where the bank is not whole, or less than 0.3 above the
    // water at a shore. Callers can compare one number instead of testing each case.
    if (!ground || WholeAt(x) < 0.9f || (shore && ground->Y < shore->Water + 0.3f))
        return 0;
    return std::max(HighestAt(x, z) - ground->Y, 0.0f);
}

TrackMesh::RockColors FrontBank::RockOf(const BiomeProfile& look)
{
    const Color32 stone = ToColor32(look.Course->StoneDark);
    if (look.IzlandaR2Views) // basalt under moss
        return {Mix(ToColor32(look.Course->GrassLipDark), ToColor32(look.Ground->Apron), 0.4f),
                ToColor32(look.Course->Stone), stone};
    if (look.SnowSeat)
        return {Mix(ToColor32(look.Ground->PeakSnow), ToColor32(look.Ground->Apron), 0.65f),
                Mix(ToColor32(look.Course->Soil), stone, 0.3f), stone};
    return {Mix(ToColor32(look.Course->GrassLipDark), ToColor32(look.Ground->Apron), 0.6f),
            {170, 172, 182, 255},
            {112, 114, 134, 255}};
}

// Lean is how far the foot lies before the crest for each metre of height: 0.4 makes a steep
// front, 1.1 a gentle one.
FrontBank::Relief FrontBank::ReliefOf(const BiomeProfile& look)
{
    if (look.SnowSeat) // white along their edges, violet below, as the wind cuts them
        return {.Height = 0.26f, .Lean = 0.4f, .Edge = ToColor32(look.Ground->PeakSnow)};
    return {.Height = 0.22f, .Lean = 1.1f, .Edge = ToColor32(look.Ground->ApronAlt)};
}

void FrontBank::AddStep(MeshData& to, Extent along, float z) const
{
    struct Cut
    {
        Vec3 Back, Crest, Edge, Foot;
        Color32 Ground, Top, Light, Dark;
    };
    // The slope adds at most 0.32; a slope of 2 on grass gives 0.22 + 0.16 = 0.38.
    const float most = _relief.Height + 0.08f * std::min(SlopeAt(along.Middle()), 4.0f);
    const auto cut = [&](float x) -> std::optional<Cut>
    {
        const float out = Along(along, x), full = 1 - out * out;
        const float crestZ = z + 0.9f * out * out + 0.7f * (Noise(0.21f * x, z) - 0.5f); // a crescent
        const auto foot = OnGround(x, crestZ - 0.05f);
        if (!foot)
            return std::nullopt;
        // The root rounds the outline from end to end like half an ellipse; a straight 1 - out *
        // out would be leaner at the ends.
        const float up = std::min(RoomAt(x, crestZ), most * std::sqrt(full) * (0.7f + 0.6f * Noise(0.3f * x, 2 * z)));
        const auto back = OnGround(x, std::min(crestZ + 0.3f + 2 * up, BackZ)),
                   front = OnGround(x, crestZ - 0.06f - _relief.Lean * up, -0.03f);
        const Color32 ground = ToneAt(*foot);
        // Reaches 1 only once the step is 0.12 high: with 0.06 the colours go half the way from
        // the ground's tone, and at the ends none of it.
        const float share = Clamp01(3 * full) * Clamp01(up / Least); // it runs out into the ground
        // A back or front point without ground falls together with the foot, so the cut still
        // counts and its strip just narrows.
        return Cut{back.value_or(*foot),
                   {x, foot->Y + up, crestZ},
                   {x, foot->Y + 0.72f * up, crestZ - 0.06f - 0.2f * _relief.Lean * up},
                   front.value_or(*foot),
                   ground,
                   Mix(ground, _relief.Edge, 0.56f * share),
                   Mix(ground, _relief.Edge, 0.7f * share),
                   Mix(ground, _shade, 0.52f * share)};
    };
    // Rounds the number of pieces up so that the last one ends at the extent's end: 4.4 m becomes
    // 5 pieces of 0.88. The 0.01 below makes up for rounding in the sum, which could lose the last
    // cut.
    const float length = along.To - along.From, step = length / std::ceil(length);
    std::optional<Cut> a;
    for (float x = along.From; x <= along.To + 0.01f; x += step)
    {
        const std::optional<Cut> b = cut(x);
        if (a && b)
        {
            AddQuad(to, {a->Crest, a->Back, b->Back, b->Crest}, {a->Top, a->Ground, b->Ground, b->Top});
            AddQuad(to, {a->Edge, a->Crest, b->Crest, b->Edge}, {a->Light, a->Light, b->Light, b->Light});
            AddQuad(to, {a->Foot, a->Edge, b->Edge, b->Foot},
                    {Mix(a->Dark, a->Ground, 0.6f), a->Dark, b->Dark, Mix(b->Dark, b->Ground, 0.6f)});
        }
        a = b;
    }
}

// With its shade on the ground before it. The size is its radius and its height.
void FrontBank::AddMound(MeshData& to, const Mound& shape, Vec2 at, Vec2 size,
                         const TrackMesh::RockColors& colors) const
{
    constexpr int Sides = 10;
    constexpr float Depth = 0.75f; // for its width
    constexpr float Over = 0.03f;  // that its shade lies on the ground
    constexpr Vec3 Sun{0.44f, 0.69f, -0.57f}, Viewer{0, 0.5f, -0.87f};
    constexpr Vec3 Lit{0, 0.8f, -0.6f}; // its colours are its light; straight up would darken what hangs over
    // The lowest room of the centre and both sides, or a shoulder could rise into the view.
    const float height =
        std::min({size.Y, RoomAt(at.X - size.X, at.Y), RoomAt(at.X, at.Y), RoomAt(at.X + size.X, at.Y)});
    const auto foot = OnGround(at.X, at.Y);
    if (!foot || height < Least)
        return;
    const auto ground = [&](int side, float out, float over)
    {
        const float turn = 2 * Pi * static_cast<float>(side) / Sides;
        return OnGround(at.X + size.X * out * std::cos(turn), at.Y + Depth * size.X * out * std::sin(turn), over)
            .value_or(*foot);
    };
    const auto point = [&](int side, std::size_t ring)
    {
        const Vec2 part = shape.Profile[ring];
        // The remainder gives side 10 the same roughness as side 0, so the mound closes without a
        // crack.
        const float rough = shape.Rough * (Hash(at.X + 3.7f * static_cast<float>(ring), side % Sides) - 0.5f);
        Vec3 corner = ground(side, part.X * (1 + rough), -0.1f);
        // The lowest ring follows the ground 0.1 beneath it; the others take half the slope. Where
        // the ground lies 0.3 below the foot, the corner is 0.4 below and counts as 0.2, to which
        // the profile's height is added.
        if (ring > 0) // it leans less than the slope does
            corner.Y = Lerp(foot->Y, corner.Y, 0.5f) + height * part.Y * (1 - 0.5f * std::abs(rough));
        return corner;
    };
    const Color32 tone = ToneAt(*foot), shade = Mix(tone, _shade, 0.7f);
    for (int side = 0; side < Sides; ++side)
    {
        // The sides from 5 on have a negative sine, so they face the viewer; their shade fades out
        // from 0.9 to 1.35 radii.
        if (2 * side >= Sides) // what lies behind it is hidden, or lit
            AddQuad(to,
                    {ground(side, 1.35f, Over), ground(side, 0.9f, Over), ground(side + 1, 0.9f, Over),
                     ground(side + 1, 1.35f, Over)},
                    {tone, shade, shade, tone});
        for (std::size_t ring = 0; ring + 1 < shape.Profile.size(); ++ring)
        {
            const Vec3 a = point(side, ring), b = point(side, ring + 1), c = point(side + 1, ring + 1),
                       d = point(side + 1, ring);
            // Crossing the diagonals still works at the tip, where two corners fall together and
            // an edge would have no length.
            const Vec3 normal = Normalized(Cross(c - a, b - d));
            // Turned away from the foot if need be, so the tests below don't depend on the order
            // of the corners.
            const Vec3 outwards = Dot(normal, a + c - *foot * 2) < 0 ? -normal : normal;
            if (Dot(outwards, Viewer) > 0)
                AddQuad(to, {a, b, c, d},
                        ring >= shape.Cap            ? colors.Top
                        : outwards.Y > 0.7f          ? Lighten(colors.Side, 0.15f)
                        : Dot(outwards, Sun) > 0.45f ? colors.Side
                                                     : colors.Dark,
                        Lit);
        }
    }
}

// The lanes have to be sorted by Across, since neighbours in the list become the edges of one
// strip.
void FrontBank::AddBand(MeshData& to, Extent along, float z, float bend, std::initializer_list<Lane> lanes) const
{
    constexpr float Step = 0.5f;
    struct Edge
    {
        Vec3 At;
        Color32 Color;
    };
    const auto way = [&](float x)
    {
        const float out = Along(along, x);
        return z - bend * out * out + 0.7f * (Noise(0.23f * x, 4.1f) - 0.5f);
    };
    std::vector<Edge> a;
    std::vector<Edge> b;
    for (float x = along.From; x <= along.To; x += Step)
    {
        // The fourth power holds the width almost to the ends: halfway out it is still 0.94, then
        // it closes to a point.
        const float out = Along(along, x), width = 1 - out * out * out * out;
        // Moves the lanes at a right angle to the line, so bends don't pinch the band: at a slope
        // of 0.75, per is 0.8, and a lane 1 across lands 0.6 back in x and 0.8 on in z.
        const float slope = way(x + 0.5f) - way(x - 0.5f), per = 1 / std::sqrt(1 + slope * slope);
        b.clear();
        for (const Lane& lane : lanes)
        {
            const float across = per * width * lane.Across;
            const auto at = OnGround(x - slope * across, way(x) + across, lane.Over * width + 0.03f);
            if (at && WholeAt(x) >= 0.9f)
                b.push_back({*at, Mix(ToneAt(*at), lane.Color, lane.Share)});
        }
        // A row is kept only if it is complete, because the strips match a and b by index. An
        // empty row also stops the next one from drawing, which leaves a clean gap.
        if (b.size() < lanes.size())
            b.clear();
        for (std::size_t i = 0; !a.empty() && i + 1 < b.size(); ++i)
            AddQuad(to, {a[i].At, a[i + 1].At, b[i + 1].At, b[i].At},
                    {a[i].Color, a[i + 1].Color, b[i + 1].Color, b[i].Color});
        // The new row becomes the old one and the storage is used again; b is cleared at the start
        // of the next round.
        std::swap(a, b);
    }
}

// One colour with soft edges.
void FrontBank::AddTrail(MeshData& to, Extent along, float z, float bend, float half, Color32 color, float share) const
{
    // Full share up to 0.6 of the half width, then fading to the ground's own tone: with half 0.5
    // it is even to 0.3 and gone at 0.5.
    AddBand(
        to, along, z, bend,
        {{-half, 0, color, 0}, {-0.6f * half, 0, color, share}, {0.6f * half, 0, color, share}, {half, 0, color, 0}});
}
}

/*
 * Lays rock and streams on the slope below the course. AddRocks walks along the whole track and,
 * wherever the lip is far enough above the floor, places either a stream or a pair of outcrops.
 * AddOutcrop first looks for a depth with enough room, then joins cuts through the rock into
 * faces; AddStream joins rows of four points from the back edge to the viewer. Both carry the last
 * cut or row along and draw only between two that exist, so missing ground leaves a gap.
 */
#include "Track/Scenery/Bank/FrontBank.h"
#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Noise.h"
#include "Engine/Scene/Loading.h"
#include "Track/Course/CourseLook.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/PropsPalette.h"
#include "Track/Scenery/GroundLook.h"
#include "Track/Scenery/SceneryShapes.h"

namespace Tornik::Track
{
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

// Where the course climbs, steps of rock with grass on them; in Iceland also brooks, of lava where a volcano breaks
// out.
void FrontBank::AddRocks(MeshData& to) const
{
    constexpr float Steep = 1.4f; // metres of slope
    constexpr float BetweenBrooks = 24;
    constexpr Color32 Water{124, 196, 206, 255}, Foam{226, 240, 238, 255};
    const bool isHot = _look.Backdrop == BackdropKind::Volcano;
    // The lowest float, so that the first brook is not held back by the distance between brooks.
    float lastBrook = std::numeric_limits<float>::lowest();
    const float end = _s.Track->Length() + static_cast<float>(After) - 2;
    for (float x = 2 - static_cast<float>(Before); x < end;)
    {
        Loading::Pause();
        const float chance = Hash(2.3f * x + 0.7f), length = 3.5f + 4 * Hash(1.7f * x), middle = x + length / 2;
        const float slope = LipAt(middle) - FloorAt(middle);
        // The distance is counted only from brooks, so steep places in between get outcrops
        // instead.
        if (slope > Steep && _look.IzlandaR2Views && middle - lastBrook > BetweenBrooks)
            AddStream(to, lastBrook = middle, isHot ? PropsPalette::EmberHot : Water,
                      isHot ? PropsPalette::EmberCool : Foam);
        else if (slope > Steep)
        {
            // A slope of 2 gives 0.54; from 5 upwards the height stays at 0.9.
            const float height = 0.3f + 0.12f * std::min(slope, 5.0f);
            AddOutcrop(to, {x, x + length}, -4.4f - 0.9f * chance, height);
            // A second, higher step nearer to the viewer, which starts before the first one ends
            // so that they overlap.
            AddOutcrop(to, {x + 0.6f * length, x + 1.5f * length}, -6.3f - 0.9f * Hash(5.1f * x), 1.2f * height);
        }
        // The factor is above 1, so the next place begins behind the end of the first outcrop: 5 m
        // long at chance 0.4 moves on by 6.5 m.
        x += length * (1.1f + 0.5f * chance);
    }
}

// A band of rock that breaks through, in blocks that each turn an edge to the viewer, with snow or grass on it.
void FrontBank::AddOutcrop(MeshData& to, Extent along, float z, float height) const
{
    constexpr Vec3 Sink{0, -0.1f, 0}, Brim{0, -0.13f, -0.02f};
    constexpr float Least = 0.15f; // height, or it's a splinter
    const Color32 cap = _rock.Top, light = _rock.Side, dark = _rock.Dark;
    // Tests five points along the band, as the limit of the view may dip between its ends. It
    // accepts 0.7 of the height, since cut trims the top to the view anyway.
    const auto fits = [&]
    {
        for (const float part : {0.0f, 0.25f, 0.5f, 0.75f, 1.0f})
        {
            const float x = Lerp(along.From, along.To, part);
            const auto ground = OnGround(x, z);
            if (!ground || WholeAt(x) < 1 || HighestAt(x, z) - ground->Y < 0.7f * height)
                return false;
        }
        return true;
    };
    // Farther down where the camera is low. At a gap only splinters would be left of it.
    for (const float farthest = z - 1.6f; !fits(); z -= 0.4f)
        if (z < farthest)
            return;
    struct Cut
    {
        Vec3 Foot, Top, Back;
        Color32 Ground, Snow;
    };
    const auto cut = [&](float x, float out) -> std::optional<Cut>
    {
        // From -1 at one end to 1 at the other, so the height below falls to nothing at both.
        const float part = 2 * (x - along.From) / (along.To - along.From) - 1;
        const auto foot = OnGround(x, z - out), middle = OnGround(x, z), back = OnGround(x, std::min(z + 0.9f, BackZ));
        if (!foot || !middle || !back)
            return std::nullopt;
        const float up = height * std::max(1 - part * part, 0.0f) * (0.8f + 0.4f * Hash(6.1f * x));
        const Color32 ground = ToneAt(*back);
        // The inner max keeps the upper bound from dropping under the lower one, which std::clamp
        // requires. The top thus stays within the view unless the foot itself is higher.
        const float top = std::clamp(HighestAt(x, z), foot->Y, std::max(foot->Y, middle->Y + up));
        // What lies on it runs out into the ground where the rock does.
        const float covered = std::min(3 * (1 - part * part), 2 * (top - foot->Y - Least));
        return Cut{*foot, {x, top, z - 0.6f * out}, *back, ground, Mix(ground, cap, Clamp01(covered))};
    };
    const auto face = [&](const std::optional<Cut>& a, const std::optional<Cut>& b, Color32 color)
    {
        if (!a || !b || std::max(a->Top.Y - a->Foot.Y, b->Top.Y - b->Foot.Y) < Least)
            return;
        const Color32 foot = Mix(color, dark, 0.5f);
        // The front, the brim of snow or grass hanging over it, and the top that slopes back to
        // the ground. The foot is sunk, so no gap opens on uneven ground.
        AddQuad(to, {a->Foot + Sink, a->Top, b->Top, b->Foot + Sink}, {foot, color, color, foot});
        AddQuad(to, {a->Top + Brim, a->Top, b->Top, b->Top + Brim}, {a->Snow, a->Snow, b->Snow, b->Snow});
        AddQuad(to, {a->Top, a->Back, b->Back, b->Top}, {a->Snow, a->Ground, b->Ground, b->Snow});
    };
    std::optional<Cut> a = cut(along.From, 0);
    for (float x = along.From; x < along.To;)
    {
        const float width = 0.6f + 0.9f * Hash(4.7f * x), end = std::min(x + width, along.To);
        // The edge stands 0.3 nearer to the viewer than the block's ends; this turns its two faces
        // apart, one light and one dark.
        const std::optional<Cut> edge = cut(Lerp(x, end, 0.4f), 0.3f), b = cut(end, 0);
        face(a, edge, light);
        face(edge, b, Mix(light, dark, 0.55f));
        // The next block starts from the same cut, which leaves no seam between them.
        a = b;
        x = end;
    }
}

// From the course's edge down to the viewer, wider and wider.
void FrontBank::AddStream(MeshData& to, float x, Color32 water, Color32 rim) const
{
    constexpr float Over = 0.05f;
    constexpr int Steps = 28;             // so many that its bends are round
    std::optional<std::array<Vec3, 4>> a; // across
    for (int step = 0; step <= Steps; ++step)
    {
        const float row = static_cast<float>(step) / Steps, z = BackZ - Depth * row;
        // At least 0.1 even where the sine is lowest, so the four points across keep their order.
        const float half = 0.2f + 0.38f * row + 0.1f * std::sin(11 * row + x),
                    middle = x + 0.7f * std::sin(6.5f * row + x) + 0.3f * std::sin(15 * row + 2 * x) + 0.6f * row;
        // Starts out filled; one point without ground empties the whole row, and the quads on both
        // sides of it are left out.
        std::optional<std::array<Vec3, 4>> b(std::in_place);
        for (std::size_t i = 0; i < 4 && b; ++i)
        {
            const auto at = OnGround(middle + half * std::array{-1.0f, -0.6f, 0.7f, 1.0f}[i], z, Over);
            if (at)
                (*b)[i] = *at;
            else
                b.reset();
        }
        for (std::size_t i = 0; i < 3 && a && b; ++i)
            AddQuad(to, {(*b)[i], (*a)[i], (*a)[i + 1], (*b)[i + 1]},
                    i == 1 ? water : Mix(ToneAt((*a)[i]), rim, 0.45f)); // no road has such edges
        a = b;
    }
}
}

/*
 * Paints walls of cut stone and faces of sand. AshlarFace goes up the wall row by row, laying the
 * stones first and then the mortar between them, all clamped to the face; a varied wall is then
 * dressed by AshlarDress with quads further forward. SandFace leaves the cutting to ForLayers and
 * colours each layer by its depth. Rows and blocks are numbered from fixed origins and hashed, so
 * a wall goes on from column to column.
 */
#include <array>

#include "Engine/Math/Noise.h"
#include "Track/Course/CourseLook.h"
#include "Track/Course/FacePainter.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/TrackSurface.h"

namespace Tornik::Track
{
namespace
{
constexpr float AshlarRow = 0.46f;
constexpr float AshlarJoint = 0.035f;
constexpr float SandRipple = 0.8f;

float AshlarLine(int row, bool vary)
{
    const auto k = static_cast<float>(row);
    return k * AshlarRow + (vary ? (Hash(k * 1.13f + 0.71f) - 0.5f) * 0.18f : 0);
}

// Strays at most 0.32 + 0.14 + 0.15 = 0.61 from the row's even height, within the reach of 1 that
// SandFace gives to ForLayers. The phase depends on the row, so ripples don't run parallel.
float RippleLine(int row, float x)
{
    const auto k = static_cast<float>(row);
    return std::sin(x * 0.043f + k * 0.9f) * 0.32f + std::sin(x * 0.13f + k * 2.3f) * 0.14f +
           (k * SandRipple + (Hash(k * 1.73f + 0.5f) - 0.5f) * 0.3f);
}
}

// Blocks of cut stone, in courses.
void FacePainter::AshlarFace(const Face& face)
{
    const TrackSurface& s = _surface;
    const std::array palette = {Lighten(s.Soil, 0.18f), Mix(s.Soil, s.Stone, 0.35f), Lighten(s.Stone, 0.08f)};
    const Color32 mortar = Mix(s.StoneDark, {60, 56, 48, 255}, 0.6f);
    const bool vary = _look.Course->AshlarVary;

    const int last = CeilToInt(face.Highest() / AshlarRow) + 1;
    // The extra rows at both ends make up for lines that were moved. What lies outside the face is
    // clamped to no height and dropped.
    for (int i = FloorToInt(face.Lowest() / AshlarRow) - 1; i <= last; ++i)
    {
        const float low = AshlarLine(i, vary), high = AshlarLine(i + 1, vary);
        const auto row = static_cast<float>(i);
        const auto within = [&](float y, float x) { return std::clamp(y, face.BottomAt(x), face.TopAt(x)); };
        // Blocks are 0.7 to 1.8 long when varied, else 0.9 to 1.5, with one length for a whole
        // row.
        const float length = Hash(row * 3.17f + 0.4f) * (vary ? 1.1f : 0.6f) + (vary ? 0.7f : 0.9f);
        const float offset = Hash(row * 1.91f + 2.2f) * length;
        const int first = FloorToInt((face.X0 - offset) / length), end = FloorToInt((face.X1 - offset) / length);
        for (int k = first; k <= end; ++k)
        {
            const auto block = static_cast<float>(k);
            const float x0 = std::max(face.X0, offset + block * length);
            // The joint is taken from the block's right end. A block cut off by the border of the
            // face has none there.
            const float x1 = std::min(face.X1, offset + (block + 1) * length - AshlarJoint);
            if (x1 - x0 < 0.004f)
                continue;
            const Face stone{x0,
                             within(high - AshlarJoint, x0),
                             x1,
                             within(high - AshlarJoint, x1),
                             within(low, x0),
                             within(low, x1),
                             face.Z};
            if (stone.IsThinner(0.005f))
                continue;
            const Color32 tone = palette[static_cast<std::size_t>(Hash(row * 5.3f + block * 2.71f) * 2.999f)];
            GradientQuad(stone, Lighten(tone, 0.06f), Mix(tone, mortar, 0.18f));
        }
        // The bed joint takes the uppermost 0.035 of the row, just what the stones left free.
        const Face joint = face.Between({high - AshlarJoint, high - AshlarJoint}, {high, high});
        if (!joint.IsThinner(0.004f))
            GradientQuad(joint, mortar, mortar);
        // Joints lie to the left of the block they are counted by, so one more is needed. With
        // length 1, offset 0 and X1 = 2.98 the last block is 2, yet the joint before block 3
        // starts at 2.965 and is partly in view.
        for (int k = first; k <= end + 1; ++k)
        {
            // Neighbouring columns share a joint that lies on their border.
            const float x = offset + static_cast<float>(k) * length - AshlarJoint;
            const float from = std::max(x, face.X0), to = std::min(x + AshlarJoint, face.X1);
            const float top = within(high, x), bottom = within(low, x);
            if (from < to && top - bottom > 0.01f)
                GradientQuad(
                    {from, within(high, from), to, within(high, to), within(low, from), within(low, to), face.Z},
                    mortar, mortar);
        }
    }
    if (vary)
        AshlarDress(face, mortar);
}

// A coping, a damp foot, and large stones where the wall ends.
void FacePainter::AshlarDress(const Face& face, Color32 mortar)
{
    constexpr int MostQuoins = 24;
    // Heights are measured down from the top at each end, so a band follows a sloping wall. A
    // larger `forward` brings it nearer to the viewer.
    const auto band = [&](float from0, float from1, float to, float forward, Color32 above, Color32 below)
    {
        GradientQuad(
            {face.X0, face.Top0 - from0, face.X1, face.Top1 - from1, face.Top0 - to, face.Top1 - to, face.Z - forward},
            above, below);
    };
    const Color32 light = Lighten(_surface.Soil, 0.3f);
    band(0, 0, 0.2f, 0.03f, light, Mix(light, mortar, 0.25f));
    band(0.2f, 0.2f, 0.27f, 0.012f, mortar, Mix(mortar, _surface.Soil, 0.4f));

    // The damp band needs a wall that rises by less than 4% of its width and is more than 0.92
    // high at both ends.
    const bool isLevel = std::abs(face.Top1 - face.Top0) < std::max(face.X1 - face.X0, 0.1f) * 0.04f;
    if (isLevel && face.Bottom0 < face.Top0 - 0.92f && face.Bottom1 < face.Top1 - 0.92f)
    {
        const Color32 damp = Mix(_surface.StoneDark, {40, 46, 40, 255}, 0.45f);
        // The upper edge wavers with x, 0.58 to 0.7 below the top, so the bands of neighbouring
        // columns meet.
        band(0.7f - Noise(face.X0 * 0.6f, 2.7f) * 0.12f, 0.7f - Noise(face.X1 * 0.6f, 2.7f) * 0.12f, 1.22f, 0.008f,
             Mix(damp, _surface.Soil, 0.35f), damp);
    }

    // InAshlar tests the middle of what it is given, so these look 1 m beyond either end. Only a
    // column near an end of the wall gets the large stones.
    const bool goesOnLeft = InAshlar(face.X0 - 1.5f, face.X0 - 0.5f);
    if (goesOnLeft && InAshlar(face.X1 + 0.5f, face.X1 + 1.5f))
        return;
    const float top = face.Highest() - 0.2f;
    for (int i = 1; i <= MostQuoins; ++i)
    {
        const auto n = static_cast<float>(i);
        // Stops once the next stone's top would be no higher than the lowest point of the face.
        if (face.Lowest() - 0.5f >= top - 0.5f * n)
            break;
        const float width = i % 2 != 0 ? 0.9f : 0.55f;
        const float x = goesOnLeft ? face.X1 - width : face.X0;
        // Stones come every 0.5 and are 0.46 high, which leaves a gap of 0.04; long and short ones
        // take turns.
        const float high = top - 0.5f * (n - 1);
        GradientQuad({x, high, x + width, high, high - 0.46f, high - 0.46f, face.Z - 0.045f}, Lighten(light, 0.06f),
                     Mix(light, mortar, 0.3f));
    }
}

// Layers of sand, paler towards the top.
void FacePainter::SandFace(const Face& face)
{
    const Color32 sand = ToColor32(_look.Course->ApronSand);
    const Color32 dune = Mix(sand, _surface.SoilDeep, 0.42f);
    // The share of the darker colour grows by 0.2 per metre and stops at 0.8: 2 m down it is 0.4,
    // and from 4 m on it stays the same.
    const auto deeper = [&](Color32 color, float depth)
    { return Mix(color, dune, Clamp01(Clamp01(depth * 0.25f) * 0.8f)); };
    ForLayers(face, SandRipple, 1, RippleLine,
              [&](int row, const Face& layer)
              {
                  const float grain = Clamp01(Hash(static_cast<float>(row - 1) * 3.37f + 0.21f) * 0.2f);
                  const Color32 tint = Mix(sand, Mix(sand, dune, 0.35f), grain);
                  // Depth counts from the highest point of this face. Layers that start less than
                  // 0.6 below it take the pale colour instead of their own tint.
                  const float depth = face.Highest() - layer.Highest();
                  GradientQuad(layer, deeper(depth < 0.6f ? Lighten(sand, 0.08f) : tint, depth),
                               Mix(deeper(tint, face.Highest() - layer.Lowest()), dune, 0.08f));
              });
}
}

/*
 * Decides what a face is made of and holds the basic shapes that the other painting methods use.
 * BedFace first parts the sand at the foot from the rest, then hands the rest to cut stone, rough
 * beds or the soft beds painted here. Stretches of sand and cut stone are shares of the course's
 * length, so x is divided by that length before a test. Beds and their cracks both read BedLine,
 * and must go on doing so to fit together.
 */
#include "Track/Course/FacePainter.h"

#include <array>
#include <limits>

#include "Engine/Math/Noise.h"
#include "Track/Course/CourseLook.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/TrackSurface.h"
#include "Track/Shapes/PropMesh.h"

namespace Tornik::Track
{
namespace
{
constexpr float BedPeriod = 0.55f;

// The top of a bed: beds rise and fall gently along the course, all together, and each a little by itself.
float BedLine(int row, float x)
{
    // For Hash and Noise within 0 to 1, a line strays at most about 1.05 from its number times the
    // period, within the reach of 1.5 given by SoftBeds. Neighbouring lines keep at least 0.14
    // between them.
    const auto k = static_cast<float>(row);
    return std::sin(x * 0.019f + 0.7f) * 0.55f + std::sin(x * 0.051f + 2.1f) * 0.3f +
           (k * BedPeriod + (Hash(k * 1.37f + 0.3f) - 0.5f) * 0.45f * BedPeriod) +
           (Noise(x * 0.11f + k * 4.3f, k * 0.7f + 0.2f) - 0.5f) * 0.16f;
}
}

void FacePainter::GradientQuad(const Face& q, Color32 above, Color32 below)
{
    // The corners go left top, left bottom, right top, right bottom; Para keeps to the same order.
    TrackMesh::Facing(_to, {{q.X0, q.Top0, q.Z}, {q.X0, q.Bottom0, q.Z}, {q.X1, q.Top1, q.Z}, {q.X1, q.Bottom1, q.Z}},
                      above, below);
}

void FacePainter::Para(Vec2 top, Vec2 bottom, float halfWidth, float z, Color32 color)
{
    // The half width is laid off sideways at both ends, so a leaning strip keeps its horizontal
    // width and looks thinner the more it leans.
    TrackMesh::Facing(_to,
                      {{top.X - halfWidth, top.Y, z},
                       {bottom.X - halfWidth, bottom.Y, z},
                       {top.X + halfWidth, top.Y, z},
                       {bottom.X + halfWidth, bottom.Y, z}},
                      color, color);
}

void FacePainter::Tri(Vec2 a, Vec2 b, Vec2 c, float z, Color32 color)
{
    AddTriangle(_to, {a.X, a.Y, z}, {b.X, b.Y, z}, {c.X, c.Y, z}, color);
}

bool FacePainter::IsWithin(const std::vector<Vec2>& spans, float x0, float x1) const
{
    // Only the middle of the stretch counts. A course without length is in no span, which also
    // avoids dividing by zero; places before the start or past the end count as the start or the
    // end.
    return _courseLength > 0 &&
           InSpans(spans, Clamp01((x0 + x1) * 0.5f / _courseLength)); // they run on beyond both ends
}
bool FacePainter::InAshlar(float x0, float x1) const
{
    return IsWithin(_look.Course->AshlarSpans, x0, x1);
}
bool FacePainter::InSandFace(float x0, float x1) const
{
    return IsWithin(_look.Course->SandFaceSpans, x0, x1);
}

void FacePainter::BedFace(const Face& whole)
{
    constexpr float Thinnest = 0.005f;
    const Vec2 sand{SandAt(whole, whole.X0), SandAt(whole, whole.X1)};
    // Between clamps the sand's height to the face: a line below the bottom gives no foot, and one
    // at the top gives all to the sand and leaves nothing for the beds.
    if (const Face foot = whole.Between({whole.Bottom0, whole.Bottom1}, sand); !foot.IsThinner(Thinnest))
        SandFace(foot);
    const Face face = whole.Between(sand, {whole.Top0, whole.Top1});
    if (face.IsThinner(Thinnest))
        return;
    // Cut stone wins over rough beds where both apply, and soft beds take what is left.
    if (InAshlar(face.X0, face.X1))
        AshlarFace(face);
    else if (_look.Course->StrataRough)
        RoughBedFace(face);
    else
        SoftBeds(face);
}

// How high it lies before a face. It doesn't end upright, but runs out beside its stretch.
float FacePainter::SandAt(const Face& face, float x) const
{
    constexpr float Fall = 0.8f;
    // Inside a stretch sand covers the whole face. Outside, its line drops by 0.8 per metre from
    // the nearest end: 2 m away under a top of 5 it lies at 3.4.
    if (InSandFace(face.X0, face.X1))
        return face.TopAt(x);
    // Without any stretch this stays huge, so the line ends up far below each face and no sand is
    // painted.
    float away = std::numeric_limits<float>::max();
    for (const Vec2 span : _look.Course->SandFaceSpans)
        away = std::min({away, std::abs(x - span.X * _courseLength), std::abs(x - span.Y * _courseLength)});
    return face.TopAt(x) - Fall * away;
}

void FacePainter::SoftBeds(const Face& face)
{
    const TrackSurface& s = _surface;
    const std::array odd = {Lighten(s.Soil, 0.1f), s.Soil, Mix(s.Soil, s.Stone, 0.3f)};
    const std::array even = {Mix(s.Stone, s.SoilDeep, 0.55f), s.SoilDeep, Mix(s.Stone, s.SoilDeep, 0.8f)};
    const Color32 marl = Darken(s.SoilDeep, 0.35f);

    ForLayers(face, BedPeriod, 1.5f, BedLine,
              [&](int row, const Face& bed)
              {
                  const auto j = static_cast<float>(row - 1);
                  const bool isMarl = Hash(j * 5.3f + 1.1f) < 0.16f;
                  // Odd rows are mostly soil and even rows mostly deep soil, so the beds
                  // alternate; marl overrides either.
                  const auto& palette = row % 2 != 0 ? odd : even;
                  const auto pick = static_cast<std::size_t>(Hash(j * 2.91f + 0.17f) * 2.999f);
                  GradientQuad(bed, SoftBed(isMarl ? marl : palette[pick], isMarl ? 0.1f : 0.3f, isMarl));
              });
    if (SoftCracks())
        SoftCrack(face);
}

void FacePainter::SoftCrack(const Face& face)
{
    constexpr float Cell = 2.2f;
    const float c = std::floor(face.X0 / Cell);
    // One possible crack per cell, 0.4 to 1.8 from the cell's start, drawn by the column that
    // holds it.
    const float x = c * Cell + 0.4f + Hash(c * 1.9f) * 1.4f;
    if (!face.Holds(x) || Hash(c * 3.1f) > 0.55f)
        return;
    const float top = face.TopAt(x);
    const int row = FloorToInt((top - 0.3f - Hash(c * 7.7f) * 2.4f) / BedPeriod);
    // The crack runs through one bed, or through two where the hash is above 0.6.
    const int above = row + 1 + (Hash(c * 4.4f) > 0.6f ? 1 : 0);
    // Keeps a little inside the bed lines, and within the face; what remains must be longer than
    // 0.12 to be drawn.
    const float from = std::max(BedLine(row, x) + 0.04f, face.BottomAt(x));
    const float to = std::min(BedLine(above, x) - 0.03f, top - 0.12f);
    if (const Color32 marl = Darken(_surface.SoilDeep, 0.35f); to - from > 0.12f)
        GradientQuad({x - 0.035f, to, x + 0.035f, to, from, from, face.Z - 0.006f}, marl, marl);
}

// A bed's colours. A soft look brings all of them nearer to each other.
FacePainter::Tones FacePainter::SoftBed(Color32 tone, float shade, bool isMarl) const
{
    const float soft = _look.Course->StrataSoft;
    if (soft <= 0)
        return {tone, Darken(tone, shade)};
    // Softness pulls the tone towards one common colour, and the caller's `shade` no longer
    // counts. At 0.4 a common bed is mixed by 0.3 and its shadow darkened by 0.7 * 0.3 = 0.21; at
    // 1 that falls to 0.075.
    tone = Mix(tone, Mix(_surface.Soil, _surface.Stone, 0.2f), Clamp01((isMarl ? 0.85f : 0.75f) * soft));
    return {tone, Darken(tone, Clamp01((1 - 0.75f * soft) * 0.3f))};
}

bool FacePainter::SoftCracks() const
{
    return _look.Course->StrataSoft < 0.5f;
}

void FacePainter::LipMaki(const Face& lip)
{
    // Noise of 0.42 or less gives bare stretches, and the full length of 0.25 to 0.55 comes from
    // 0.82 on. As it depends on x alone, neighbouring columns hang equally deep at their border.
    const auto depth = [](float x)
    { return (Hash(x * 3.1f) * 0.3f + 0.25f) * Clamp01((Noise(x * 0.23f + 5.1f, 2.7f) - 0.42f) * 2.5f); };
    const float d0 = depth(lip.X0), d1 = depth(lip.X1);
    if (d0 + d1 < 0.08f)
        return;
    const Color32 top = Mix(_surface.GrassDark, {52, 70, 40, 255}, 0.45f);
    // Starts just above the lip and in front of it, so that the edge of the face doesn't show.
    GradientQuad({lip.X0, lip.Top0 + 0.01f, lip.X1, lip.Top1 + 0.01f, lip.Top0 - d0, lip.Top1 - d1, lip.Z - 0.012f},
                 top, Mix(top, _surface.SoilDeep, 0.35f));
}
}

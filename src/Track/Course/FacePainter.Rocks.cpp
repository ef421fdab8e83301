/*
 * Paints rough beds, strata and basalt columns as stacks of gradient quads, with details laid over
 * them at slightly smaller z, which is nearer to the viewer. Nothing is remembered between calls:
 * heights, colours and places come from Hash, Noise and sines of x, or of row and cell numbers, so
 * a pattern cut by the border of two columns goes on in the next. Rough beds, their features and
 * their cracks read the same RoughLine, which keeps the details on the beds they belong to. The
 * ranges given below take Hash and Noise to lie within 0 to 1.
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
constexpr float RoughPeriod = 0.62f;
constexpr float FeatureCell = 1.7f;
constexpr float CrackCell = 3.1f;
constexpr float ColumnW = 0.58f;
constexpr std::array StrataCuts = {0.0f, 0.26f, 0.33f, 0.58f, 0.64f, 1.0f}; // of the face's height, from its top

// The first two sines are the same for all rows and move the whole stack by up to 0.85. The parts
// that differ from row to row can bring two neighbouring lines at most about 0.52 nearer, less
// than the period of 0.62, so they don't cross. In all, a line strays about 1.16 from its number
// times the period, within the reach of 1.5 that RoughBedFace passes to ForLayers; larger waves
// need a larger reach.
float RoughLine(int row, float x)
{
    const auto k = static_cast<float>(row);
    return std::sin(x * 0.019f + 0.7f) * 0.55f + std::sin(x * 0.051f + 2.1f) * 0.3f +
           (std::sin(k * 3.1f) * 0.05f + (k * RoughPeriod + std::sin(k * 1.7f + 0.4f) * 0.2f)) +
           (Noise(x * 0.11f + k * 4.3f, k * 0.7f + 0.2f) - 0.5f) * 0.12f;
}

// Sloped means a rise of more than 8% of the width, which is 0.04 for a column half a metre wide.
// The least width of 0.01 keeps the limit above zero for a face without width.
bool IsSloped(const Face& face)
{
    return std::abs(face.Top1 - face.Top0) > std::max(face.X1 - face.X0, 0.01f) * 0.08f;
}

// Each edge strays up to 0.15 from its even place, so two neighbours stay at least 0.28 apart and
// keep their order.
float ColumnEdge(int column)
{
    const auto i = static_cast<float>(column);
    return i * ColumnW + (Hash(i * 5.1f) - 0.5f) * 0.3f;
}

float Band(float cut, int boundary, float x, bool hasLenses)
{
    // The outer cuts stay exactly at 0 and 1, so that the stack fills the face from top to bottom.
    // Inner ones wander by up to 0.06 of the height, or 0.11 with lenses.
    if (cut <= 0 || cut >= 1)
        return cut;
    const auto k = static_cast<float>(boundary);
    return Clamp01(cut +
                   (hasLenses ? 0.22f : 0.12f) * (Noise(k * 3.7f + (hasLenses ? 0.21f : 0.09f) * x, k * 1.3f) - 0.5f));
}
}

// ---- Rough beds

void FacePainter::RoughBedFace(const Face& face)
{
    const TrackSurface& s = _surface;
    const std::array odd = {Lighten(s.Soil, 0.12f), s.Soil, Mix(s.Soil, s.Stone, 0.3f), Lighten(s.Soil, 0.04f)};
    const std::array even = {Mix(s.Stone, s.SoilDeep, 0.5f), Mix(s.Stone, s.SoilDeep, 0.75f), s.Stone,
                             Mix(s.Stone, s.Soil, 0.35f)};
    const bool hasBlocks = _look.Course->StrataBlocks;

    ForLayers(face, RoughPeriod, 1.5f, RoughLine,
              [&](int row, const Face& band)
              {
                  const auto j = static_cast<float>(row - 1);
                  // ForLayers hands over the number of the upper line, and the bed goes by that of
                  // its lower one. Roughly one bed in seven becomes marl, whatever its palette.
                  const bool isMarl = Hash(j * 5.3f + 1.1f) < 0.14f;
                  // Odd and even rows draw from different palettes, so neighbouring beds contrast.
                  // Comparing with 0 also works for rows below zero, where the remainder is -1.
                  const auto& palette = row % 2 != 0 ? odd : even;
                  // The factor just under 4 keeps the index at 3 or less even if Hash gives 1; 0.5
                  // gives 1.9995 and so entry 1.
                  const auto pick = static_cast<std::size_t>(Hash(j * 2.91f + 0.17f) * 3.999f);
                  const Tones tones =
                      SoftBed(isMarl ? Darken(s.SoilDeep, 0.3f) : palette[pick], isMarl ? 0.1f : 0.28f, isMarl);
                  if (hasBlocks)
                      BlockBand(row - 1, band, tones);
                  else
                      GradientQuad(band, tones);
              });
    // The details come after the beds, and a sloped face with blocks gets no features.
    if (!hasBlocks || !IsSloped(face))
        RoughFeatures(face);
    if (SoftCracks())
        RoughCracks(face);
}

// A row of blocks of 1.5 to 3 m, each in a shade of its own, with a slanted joint after it.
void FacePainter::BlockBand(int row, const Face& band, const Tones& tones)
{
    constexpr int MostBlocks = 63;
    const auto k = static_cast<float>(row);
    // Length and offset hang on the row alone, so each column finds the same blocks in a row and
    // can start in the middle of one.
    const float length = Hash(k * 1.31f + 0.6f) * 1.5f + 1.5f;
    const float offset = Hash(k * 2.17f + 0.3f) * length;
    // The number of the block that holds the left end. With X0 = 10, length 2 and offset 0.5 it is
    // floor(4.75) = 4, and that block ends at 0.5 + 2 * 5 = 10.5.
    float block = std::floor((band.X0 - offset) / length);
    float x = band.X0;
    for (int n = 0; n < MostBlocks && x < band.X1 - 0.0001f; ++n, ++block)
    {
        const float end = std::min(band.X1, offset + length * (block + 1));
        // From -0.5 to 0.5: the lower half darkens by up to 0.25, the upper half lightens by up to
        // 0.15.
        const float shade = Hash(k * 1.93f + block * 3.71f) - 0.5f;
        const auto shaded = [shade](Color32 color)
        { return shade < 0 ? Darken(color, Clamp01(-0.5f * shade)) : Lighten(color, Clamp01(shade * 0.3f)); };
        const float top = band.TopAt(end), bottom = band.BottomAt(end);
        GradientQuad({x, band.TopAt(x), end, top, band.BottomAt(x), bottom, band.Z}, shaded(tones.Tone),
                     shaded(tones.Shadow));
        // Only a block that ends inside this band gets its joint here; one cut off at the right
        // end goes on in the next column. Beds of 0.1 or less have no room for a joint.
        if (end < band.X1 - 0.0001f && top - bottom > 0.1f)
        {
            // About three joints in ten stop half way down. The sideways shift shrinks with the
            // reach, so short joints slant no more than long ones.
            const float reach = Hash(k * 3.3f + block * 2.9f) < 0.3f ? 0.5f : 1;
            const float from = top - 0.02f;
            Para({end, from},
                 {end + (Hash(k * 0.7f + block * 5.3f) - 0.5f) * 0.4f * reach, from + reach * (bottom + 0.02f - from)},
                 0.032f, band.Z - 0.006f, Darken(_surface.SoilDeep, 0.45f));
        }
        x = end;
    }
}

void FacePainter::RoughFeatures(const Face& face)
{
    // Goes through all cells that the face touches; RoughFeature then turns down those whose
    // starting point lies outside the face.
    const int last = FloorToInt(face.X1 / FeatureCell);
    for (int cell = FloorToInt(face.X0 / FeatureCell); cell <= last; ++cell)
        RoughFeature(face, cell);
}

// An overhang, a ledge, or grass on one.
void FacePainter::RoughFeature(const Face& face, int cell)
{
    const auto i = static_cast<float>(cell);
    // The start lies 0.2 to 1.3 into the cell. The one column that holds it draws the feature in
    // full, including what sticks out past its right end.
    const float x = i * FeatureCell + 0.2f + Hash(i * 1.71f + 0.3f) * 1.1f;
    if (!face.Holds(x))
        return;
    const float end = x + 0.6f + Hash(i * 5.1f) * 0.8f;
    // It reaches beyond its column, where the ground may have fallen below it.
    const float fall = std::min(0.0f, face.Slope() * (end - x));
    // Falling ground lowers the limit, rising ground doesn't lift it. With a slope of -0.5 over a
    // width of 1 and a top of 5, the highest is 5 - 0.5 - 0.1 = 4.4.
    const float highest = face.TopAt(x) + fall - 0.1f, lowest = face.BottomAt(x) + 0.25f;
    if (highest - lowest < 0.8f)
        return;
    // Aims at 15% to 90% of the free height. Dividing by the period leaves out the waves of
    // RoughLine, so the real lines can lie elsewhere and have to be checked below.
    const int row = FloorToInt((lowest + (Hash(i * 3.7f) * 0.75f + 0.15f) * (highest - lowest)) / RoughPeriod);
    const float t0 = RoughLine(row + 1, x), t1 = RoughLine(row + 1, end);
    const float u0 = RoughLine(row, x), u1 = RoughLine(row, end);
    // The chosen bed must lie between the limits and be at least 0.2 thick at both ends, or the
    // feature would stick out of the face or turn over.
    if (std::max(t0, t1) > highest || std::min(u0, u1) < lowest || t0 - u0 < 0.2f || t1 - u1 < 0.2f)
        return;

    const float kind = Hash(i * 7.3f + 1.9f);
    const float z = face.Z;
    const Color32 stone = _surface.Stone, shade = Darken(_surface.SoilDeep, 0.35f);
    // The ranges of `kind` give a strip of shadow under the bed's upper line, a ledge, or three
    // blades of grass; from 0.86 on the bed stays bare.
    if (kind < 0.38f)
        GradientQuad({x, t0 - 0.01f, end, t1 - 0.01f, t0 - (Hash(i * 2.3f) * 0.12f + 0.1f),
                      t1 - (Hash(i * 4.9f) * 0.14f + 0.06f), z - 0.004f},
                     shade, Mix(shade, stone, 0.5f));
    else if (kind < 0.7f)
    {
        const Color32 lit = Lighten(_surface.Soil, Clamp01(Hash(i * 6.1f) * 0.1f + 0.08f));
        // The lit front lies foremost, its side just behind it and the shadow below furthest back,
        // so that the overlaps come out in that order.
        GradientQuad({x, t0 - 0.04f, end, t1 - 0.04f, u0 + 0.06f, u1 + 0.06f, z - 0.03f}, lit, Mix(lit, stone, 0.55f));
        GradientQuad({x + 0.05f, u0 + 0.06f, end + 0.05f, u1 + 0.06f, u0 - 0.03f, u1 - 0.03f, z - 0.02f}, shade,
                     Mix(shade, stone, 0.4f));
        GradientQuad({end, t1 - 0.04f, end + 0.06f, t1 - 0.07f, u1 + 0.06f, u1 + 0.03f, z - 0.025f}, shade, shade);
    }
    else if (kind < 0.86f)
        for (int j = 0; j < 3; ++j)
        {
            // Left, middle and right blade: the outer two lean outwards, and the middle one is
            // lighter.
            const float side = static_cast<float>(j - 1);
            const float middle = (x + end) / 2, y = (t0 + t1) / 2;
            const float foot = middle + side * 0.16f;
            Tri({foot - 0.08f, y - 0.02f},
                {foot + side * 0.04f, y + Hash(i * 9.1f + static_cast<float>(j)) * 0.14f + 0.16f},
                {foot + 0.08f, y - 0.02f}, z - 0.05f, j == 1 ? _surface.Grass : _surface.GrassDark);
        }
}

// One that jogs from row to row on its way down.
void FacePainter::RoughCracks(const Face& face)
{
    const float c = std::floor(face.X0 / CrackCell);
    const float start = c * CrackCell + 0.3f + Hash(c * 1.9f + 0.7f) * 2.2f;
    if (!face.Holds(start) || Hash(c * 3.1f + 0.2f) > 0.45f)
        return;
    const float highest = face.TopAt(start) - 0.15f;
    // Starts 0.3 to 1.9 below the highest point. Each further piece then takes the next bed down.
    int row = FloorToInt((highest - 0.3f - Hash(c * 7.7f) * 1.6f) / RoughPeriod);
    const int count = Hash(c * 4.4f) > 0.55f ? 3 : 2;
    float x = start;
    for (int i = 0; i < count; ++i, --row)
    {
        const auto n = static_cast<float>(i);
        // Each piece stops 0.03 short of the bed's two lines, and also stays within the face. Once
        // less than 0.1 is left, the crack ends.
        const float top = std::min(RoughLine(row + 1, x) - 0.03f, highest);
        const float bottom = std::max(face.BottomAt(start) + 0.2f, RoughLine(row, x) + 0.03f);
        if (top - bottom < 0.1f)
            break;
        const float lean = (Hash(c * 2.7f + n * 1.3f) - 0.5f) * 0.5f;
        Para({x, top}, {x + lean, bottom}, Hash(n * 3.3f + c) * 0.02f + 0.025f, face.Z - 0.006f,
             Darken(_surface.SoilDeep, 0.4f));
        // The next piece starts within 0.15 of this one's foot, which makes the jog.
        x += (Hash(c * 5.9f + n) - 0.5f) * 0.3f + lean;
    }
}

// ---- Strata

// Lenses pinch the thin layers out and let the whole stack rise and fall.
float FacePainter::StackWave(float x, float height) const
{
    if (!_surface.HasLenses)
        return 0;
    const float wave = (Noise(x * 0.07f + 3.1f, 8.3f) - 0.5f) * 1.4f + (Noise(x * 0.23f + 0.7f, 2.2f) - 0.5f) * 0.6f;
    // At most a fifth of the height and never more than 0.3: a face 1 high moves by up to 0.2, one
    // 3 high by up to 0.3.
    return std::min(height * 0.2f, 0.3f) * std::clamp(wave, -1.0f, 1.0f);
}

float FacePainter::Bound(int boundary, float x) const
{
    const auto cut = [&](int k) { return Band(StrataCuts[static_cast<std::size_t>(k)], k, x, _surface.HasLenses); };
    // Boundaries 2 and 4 are the lower edges of the two thin layers. Drawn up to the boundary
    // above, they make the layer vanish.
    if (!_surface.HasLenses || (boundary != 2 && boundary != 4))
        return cut(boundary);
    // Noise up to 0.38 closes the layer and from 0.62 on leaves it whole. The cubic in between
    // starts and ends flat, so a lens tapers without a kink.
    const float a = Clamp01((Noise(x * 0.11f + static_cast<float>(boundary) * 5.3f, 2.7f) - 0.38f) / 0.24f);
    return Lerp(cut(boundary - 1), cut(boundary), 3 * a * a - 2 * a * a * a);
}

void FacePainter::StrataFace(const Face& face)
{
    const TrackSurface& s = _surface;
    const std::array layers = {s.Soil, s.Stone, Mix(s.Soil, s.SoilDeep, 0.5f), Mix(s.Stone, s.SoilDeep, 0.35f),
                               s.SoilDeep};
    const float wave0 = StackWave(face.X0, face.Top0 - face.Bottom0);
    const float wave1 = StackWave(face.X1, face.Top1 - face.Bottom1);
    const auto boundary = [&](int k)
    {
        // X holds the height at the left end, Y at the right. The wave moves inner boundaries
        // only, or the stack would leave the face at its top or foot.
        const bool isInner = k > 0 && k < static_cast<int>(layers.size());
        return Vec2{Lerp(face.Top0, face.Bottom0, Clamp01(Bound(k, face.X0))) + (isInner ? wave0 : 0),
                    Lerp(face.Top1, face.Bottom1, Clamp01(Bound(k, face.X1))) + (isInner ? wave1 : 0)};
    };
    Vec2 top = boundary(0);
    for (int i = 0; i < static_cast<int>(layers.size()); ++i)
    {
        // Where waves would cross, a layer pinches out.
        const Vec2 wanted = boundary(i + 1);
        // A boundary can neither rise above the one before nor sink below the face. The inner min
        // keeps the limits of std::clamp in order, which it requires.
        const Vec2 bottom{std::clamp(wanted.X, std::min(face.Bottom0, top.X), top.X),
                          std::clamp(wanted.Y, std::min(face.Bottom1, top.Y), top.Y)};
        const Color32 color = layers[static_cast<std::size_t>(i)];
        GradientQuad({face.X0, top.X, face.X1, top.Y, bottom.X, bottom.Y, face.Z}, color,
                     i == 4 ? Darken(s.SoilDeep, 0.25f) : Mix(color, s.SoilDeep, 0.18f));
        top = bottom;
    }
}

// ---- Columns of basalt, each with an edge in the light

void FacePainter::ColumnFace(const Face& face)
{
    const Color32 deep = _surface.SoilDeep;
    Face back = face;
    // The backing lies a little behind the columns and shows in the gaps between them and above
    // their lowered tops.
    back.Z += 0.004f;
    GradientQuad(back, _surface.StoneDark, _surface.StoneDark);
    // Starts one column early and ends one late, since edges stray from their even places. Those
    // that miss the face have no width left and are skipped.
    for (int n = FloorToInt(face.X0 / ColumnW) - 1; static_cast<float>(n) * ColumnW < face.X1 + ColumnW; ++n)
    {
        const float edge = ColumnEdge(n), next = ColumnEdge(n + 1);
        const float left = std::max(face.X0, edge), right = std::min(face.X1, next);
        if (right - left < 0.02f)
            continue;
        const auto i = static_cast<float>(n);
        const Color32 color = Mix(_surface.Soil, deep, Clamp01(Hash(i * 7.3f) * 0.55f + 0.05f));
        const float lower = Hash(i * 3.7f) * 0.16f + 0.04f;
        // The bevel is measured on the whole column rather than on its visible part, so a column
        // split between two faces keeps its light edge in one place.
        const float bevel = edge + (next - edge) * 0.3f;
        const auto facet = [&](float from, float to, Color32 above)
        {
            GradientQuad({from, face.TopAt(from) - lower, to, face.TopAt(to) - lower, face.BottomAt(from),
                          face.BottomAt(to), face.Z},
                         above, deep);
        };
        if (left < bevel)
            facet(left, std::min(bevel, right), Lighten(color, 0.12f));
        const float end = std::min(face.X1, next - 0.05f); // dark before the next
        if (const float from = std::max(left, bevel); end > from)
            facet(from, end, color);
    }
}
}

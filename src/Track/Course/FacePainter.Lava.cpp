#include <array>

#include "Engine/Math/Noise.h"
#include "Track/Course/FacePainter.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/TrackSurface.h"

namespace Tornik::Track
{
namespace
{
constexpr std::array LavaFaceCuts = {0.0f, 0.2f, 0.46f, 0.72f, 1.0f}; // of the face's height, from its top
constexpr float TongueCell = 1.45f;
constexpr float MossCell = 2.3f;
constexpr float SeamCell = 2.1f;
constexpr float RubbleCell = 1.9f;

float LavaCut(int boundary, float x)
{
    const float cut = LavaFaceCuts[static_cast<std::size_t>(boundary)];
    if (cut <= 0 || cut >= 1)
        return cut;
    const auto k = static_cast<float>(boundary);
    return Clamp01(cut + (Noise(x * 0.11f + k * 3.1f, k * 1.7f) - 0.5f) * 0.24f +
                   (Noise(x * 0.43f + k, 5.2f) - 0.5f) * 0.08f);
}

Vec2 LavaBoundary(const Face& face, int boundary)
{
    return {Lerp(face.Top0, face.Bottom0, LavaCut(boundary, face.X0)),
            Lerp(face.Top1, face.Bottom1, LavaCut(boundary, face.X1))};
}

template <typename Paint>
void ForCells(const Face& face, float length, Paint&& paint)
{
    for (int cell = FloorToInt(face.X0 / length); static_cast<float>(cell) * length < face.X1; ++cell)
        paint(cell);
}
}

// Four flows over each other, the cracks between them, and what hangs from the newest, grows on it and has fallen off.
void FacePainter::LavaCrustFace(const Face& face)
{
    const TrackSurface& s = _surface;
    Vec2 top = LavaBoundary(face, 0);
    for (int i = 0; i < 4; ++i)
    {
        const Vec2 bottom = LavaBoundary(face, i + 1);
        const Color32 color =
            i == 1 ? Mix(s.Soil, s.Stone, 0.22f) : Mix(s.Soil, s.SoilDeep, 0.12f * static_cast<float>(i));
        GradientQuad({face.X0, top.X, face.X1, top.Y, bottom.X, bottom.Y, face.Z}, color,
                     Mix(color, s.SoilDeep, 0.55f));
        top = bottom;
    }
    LavaSeams(face);

    Color32 moss = s.TopAlt.A > 0 ? ToColor32(s.TopAlt) : s.GrassDark;
    moss.A = 255;
    ForCells(face, TongueCell, [&](int cell) { LavaTongue(cell, face); });
    ForCells(face, MossCell, [&](int cell) { MossCushion(cell, face, moss); });
    ForCells(face, RubbleCell, [&](int cell) { LavaScree(cell, face); });
}

void FacePainter::LavaSeams(const Face& face)
{
    const Color32 dark = Mix(_surface.StoneDark, _surface.SoilDeep, 0.35f);
    for (int layer = 0; layer < 3; ++layer)
    {
        const auto i = static_cast<float>(layer);
        const float cell = std::floor(((face.X0 + face.X1) / 2 + 0.83f * i) / SeamCell);
        if (Hash(1.3f * i + 3.7f * cell) > 0.55f)
            continue;
        const Vec2 y = LavaBoundary(face, layer + 1);
        const float width = Hash(5.1f * cell + i) * 0.03f + 0.018f;
        const float tilt = (Hash(7.9f * cell + i) - 0.5f) * 0.03f;
        GradientQuad({face.X0, y.X + width + tilt, face.X1, y.Y + width - tilt, y.X - 0.006f + tilt,
                      y.Y - 0.006f - tilt, face.Z - 0.004f},
                     dark, dark);
    }
}

// A lobe that ran over the edge and froze, with two ripples across it.
void FacePainter::LavaTongue(int cell, const Face& face)
{
    constexpr int Segments = 10;
    const auto n = static_cast<float>(cell);
    const float x = (n + 0.15f + Hash(2.9f * n) * 0.7f) * TongueCell;
    if (Hash(4.3f * n) > 0.52f || !face.Holds(x))
        return;
    const float width = Hash(6.1f * n) * 0.36f + 0.2f;
    const float length = Hash(8.7f * n) * 0.55f + 0.24f;
    const float lean = (Hash(1.7f * n) - 0.5f) * 0.5f * length;
    const Vec2 anchor{x, face.TopAt(x) + 0.02f};
    std::array<Vec2, Segments + 1> rim;
    for (std::size_t i = 0; i <= Segments; ++i)
    {
        const auto at = static_cast<float>(i);
        const float angle = Pi + at * Pi / Segments;
        const float out = Noise(1.3f * n + 0.47f * at, 3.7f) * 0.36f + 0.82f;
        const float aside = width * std::cos(angle) * out, down = -std::sin(angle); // from the edge, which may slope
        rim[i] = anchor + Vec2{aside + lean * down, face.Slope() * aside - length * down * out};
    }
    const Color32 crust = Mix(_surface.Soil, _surface.SoilDeep, 0.3f);
    for (std::size_t i = 0; i < Segments; ++i)
        Tri(anchor, rim[i + 1], rim[i], face.Z - 0.01f, crust);
    const Color32 ripple = Mix(_surface.Soil, _surface.SoilDeep, 0.08f);
    for (const auto& [inner, outer] : {std::pair{0.45f, 0.52f}, {0.67f, 0.74f}})
        for (std::size_t i = 1; i + 1 < Segments; ++i)
        {
            const Vec2 a = Lerp(anchor, rim[i], inner), b = Lerp(anchor, rim[i + 1], inner);
            const Vec2 c = Lerp(anchor, rim[i + 1], outer), d = Lerp(anchor, rim[i], outer);
            Tri(a, b, c, face.Z - 0.013f, ripple);
            Tri(a, c, d, face.Z - 0.013f, ripple);
        }
}

void FacePainter::MossCushion(int cell, const Face& face, Color32 moss)
{
    constexpr int Segments = 7;
    const auto n = static_cast<float>(cell);
    const float x = (n + 0.2f + Hash(2.3f * n) * 0.6f) * MossCell;
    if (Hash(7.7f * n) > 0.42f || !face.Holds(x))
        return;
    const float half = Hash(4.1f * n) * 0.5f + 0.28f;
    const float height = Hash(6.7f * n) * 0.14f + 0.1f;
    const float y = face.TopAt(x) + 0.04f, slope = face.Slope();
    Vec2 previous{x - half, y - half * slope - 0.3f * height};
    for (int i = 1; i <= Segments; ++i)
    {
        const auto at = static_cast<float>(i);
        const float angle = Pi - at * Pi / Segments;
        const float out = Noise(2.1f * n + 0.6f * at, 8.3f), aside = half * std::cos(angle);
        const Vec2 point{x + aside, y + aside * slope + height * std::sin(angle) * (0.4f * out + 0.8f) -
                                        0.3f * height * (1 - std::sin(angle))};
        Tri({x, y - 0.4f * height}, previous, point, face.Z - 0.02f, moss);
        previous = point;
    }
}

void FacePainter::LavaScree(int cell, const Face& face)
{
    const auto n = static_cast<float>(cell);
    const float x = (n + 0.2f + Hash(3.3f * n) * 0.6f) * RubbleCell;
    if (!face.Holds(x) || Hash(5.3f * n) > 0.4f)
        return;
    const float half = Hash(9.7f * n) * 0.22f + 0.16f;
    const float y = face.BottomAt(x);
    Tri({x - half, y}, {x + 0.2f * half, y + half * (Hash(1.9f * n) * 0.5f + 0.9f)}, {x + half, y}, face.Z - 0.016f,
        _surface.StoneDark);
}
}

#include "Kit/ClanFlag/ClanFlagShape.h"

#include <algorithm>
#include <cmath>

namespace Tornik::UI::ClanFlagShape
{
namespace
{
enum Shape : std::int32_t
{
    Pennant,
    Banner,
    Swallowtail,
    Wave,
    TwoNotches,
    Shield
};

std::array<Band, Strips> InOnePiece(float top, float bottom)
{
    std::array<Band, Strips> bands;
    for (std::size_t i = 0; i < bands.size(); ++i)
    {
        const float band = (bottom - top) / Strips;
        bands[i] = {top + static_cast<float>(i) * band, top + static_cast<float>(i + 1) * band};
    }
    return bands;
}

// A cut that begins at `from` and is `most` deep on each side at the free end.
float Notch(float u, float from, float most)
{
    return u <= from ? 0 : (u - from) / (1 - from) * most;
}

float ShieldBottom(float u)
{
    const float q = std::sqrt(std::min(Width * std::min(u, 1 - u), 21.0f) / 21);
    return (16 * (1 - q) * (1 - q) + 52 * q * (1 - q) + 28 * q * q) / Height;
}

// The atlas is 2048 by 1024 texels; a cell has padding all around.
Rect Cell(int cell, int columns, Vec2 pitch, float top, float padding)
{
    constexpr Vec2 Atlas{2048, 1024};
    const Vec2 corner{pitch.X * static_cast<float>(cell % columns) + padding,
                      top + pitch.Y * static_cast<float>(cell / columns) + padding};
    const Vec2 size = pitch - Vec2{2 * padding, 2 * padding};
    return {corner.X / Atlas.X, 1 - (corner.Y + size.Y) / Atlas.Y, size.X / Atlas.X, size.Y / Atlas.Y};
}
}

std::array<Band, Strips> Bounds(std::int32_t shape, float place)
{
    const float u = std::clamp(place, 0.0f, 1.0f);
    switch (shape)
    {
    case Pennant:
        return InOnePiece(10 * u / Height, 1 - 18 * u / Height);
    case Swallowtail:
    {
        const float n = Notch(u, 11 / 14.0f, 0.5f);
        const float half = (0.5f - n) / 2;
        return {{{0, half}, {half, 0.5f - n}, {0.5f + n, 0.5f + n + half}, {0.5f + n + half, 1}}};
    }
    case Wave:
    {
        const float top = 0.07f * (1 + std::sin(-360 * Radians * u));
        return InOnePiece(top, 1 - top);
    }
    case TwoNotches:
    {
        const float n = Notch(u, 5 / 6.0f, 0.25f);
        return {{{0, 0.25f - n}, {0.25f + n, 0.5f}, {0.5f, 0.75f - n}, {0.75f + n, 1}}};
    }
    case Shield:
        return InOnePiece(0, ShieldBottom(u));
    default:
        return InOnePiece(0, 1);
    }
}

Place EmblemPlace(std::int32_t shape)
{
    switch (shape)
    {
    case Pennant:
        return {{11.8f, 12.4f}, 0.72f};
    case Wave:
        return {.Scale = 0.95f};
    case Shield:
        return {{21, 12.6f}, 0.95f};
    default:
        return {};
    }
}

Rect PatternUv(int cell)
{
    return Cell(cell, 6, {316, 216}, 0, 8);
}

Rect BoxUv(int cell)
{
    return Cell(cell, 14, {144, 144}, 432, 4);
}

Vec2 Uv(const Rect& cell, float u, float v)
{
    return {cell.X + std::clamp(u, 0.0f, 1.0f) * cell.Width,
            cell.Y + cell.Height - cell.Height * std::clamp(v, 0.0f, 1.0f)};
}
}

#include "Core/Track/HeightCurve.h"

#include <cmath>

#include "Base/Errors.h"
#include "Base/Format.h"

namespace Tornik::Core
{
HeightCurve::HeightCurve(std::span<const RouteBuild::Key> keys) : _keys(keys)
{
    if (keys.size() < 2)
        throw ArgumentError("Parkurda zemin yok.", "segments");
    for (std::size_t i = 1; i < keys.size(); ++i)
    {
        if (!(keys[i].X > keys[i - 1].X))
            throw ArgumentError("Parkur noktalari ilerlemiyor: " + ToText(keys[i].X), "segments");
    }
    _tangents = MonotoneTangents(keys);
}

HeightCurve::Point HeightCurve::Next(float x)
{
    while (_piece + 2 < _keys.size() && x > _keys[_piece + 1].X)
        ++_piece;
    return Hermite(_keys[_piece], _tangents[_piece], _keys[_piece + 1], _tangents[_piece + 1], x);
}

// Fritsch and Carlson's: tangents that are level where the line turns, and short enough elsewhere.
std::vector<float> HeightCurve::MonotoneTangents(std::span<const RouteBuild::Key> keys)
{
    const std::size_t pieces = keys.size() - 1;
    std::vector<float> secants(pieces);
    for (std::size_t i = 0; i < pieces; ++i)
        secants[i] = (keys[i + 1].Y - keys[i].Y) / (keys[i + 1].X - keys[i].X);

    std::vector<float> tangents(keys.size());
    tangents.front() = secants.front();
    tangents.back() = secants.back();
    for (std::size_t i = 1; i < pieces; ++i)
        tangents[i] = secants[i - 1] * secants[i] <= 0 ? 0 : (secants[i - 1] + secants[i]) / 2;

    for (std::size_t i = 0; i < pieces; ++i)
    {
        if (secants[i] == 0)
        {
            tangents[i] = tangents[i + 1] = 0;
            continue;
        }
        const float a = tangents[i] / secants[i];
        const float b = tangents[i + 1] / secants[i];
        const float squares = a * a + b * b;
        if (squares > 9)
        {
            const float scale = 3 / std::sqrt(squares);
            tangents[i] = scale * a * secants[i];
            tangents[i + 1] = scale * b * secants[i];
        }
    }
    return tangents;
}

HeightCurve::Point HeightCurve::Hermite(const RouteBuild::Key& from, float fromTangent, const RouteBuild::Key& to,
                                        float toTangent, float x)
{
    const float h = to.X - from.X;
    const float t = (x - from.X) / h;
    const float t2 = t * t;
    const float t3 = t2 * t;
    const float y = (2 * t3 - 3 * t2 + 1) * from.Y + (t3 - 2 * t2 + t) * h * fromTangent + (-2 * t3 + 3 * t2) * to.Y +
                    (t3 - t2) * h * toTangent;
    const float dy = ((6 * t2 - 6 * t) * from.Y + (3 * t2 - 4 * t + 1) * h * fromTangent + (6 * t - 6 * t2) * to.Y +
                      (3 * t2 - 2 * t) * h * toTangent) /
                     h;
    return {y, dy};
}
}

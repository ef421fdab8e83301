#include "Track/Scenery/SceneryShapes.h"

#include "Engine/Math/Noise.h"
#include "Track/Look/CourseShades.h"

namespace Tornik::Track
{
float SeaHash(float value)
{
    return Fraction(std::sin(12.9898f * value + 4.1414f) * 43758.547f);
}

Color32 Patch(Color32 color, float x, float z)
{
    const float noise = Noise(0.11f * x + 3.1f, 0.17f * z + 7.7f);
    const float factor = noise > 0.56f ? 1.08f : noise < 0.42f ? 0.93f : 1.0f;
    const auto part = [factor](std::uint8_t value)
    { return static_cast<std::uint8_t>(std::min(static_cast<float>(value) * factor, 255.0f)); };
    return {part(color.R), part(color.G), part(color.B), 255};
}

Vec3 UpNormal(Vec3 a, Vec3 b)
{
    const Vec3 normal = Cross(a, b);
    const float length = Length(normal);
    if (length <= 1e-5f)
        return {};
    return normal * ((normal.Y < 0 ? -1 : 1) / length);
}

std::optional<std::array<Vec3, 2>> CutAt(const std::array<Vec3, 3>& triangle, float y)
{
    std::array<Vec3, 2> cut;
    std::size_t count = 0;
    for (std::size_t i = 0; i < 3 && count < 2; ++i)
    {
        const Vec3 &a = triangle[i], &b = triangle[(i + 1) % 3];
        if ((a.Y < y) != (b.Y < y))
            cut[count++] = Lerp(a, b, (y - a.Y) / (b.Y - a.Y));
    }
    return count == 2 ? std::optional(cut) : std::nullopt;
}

void AddQuad(MeshData& to, const Vec3 (&corners)[4], const Color32 (&colors)[4], Vec3 normal)
{
    const auto first = static_cast<std::uint32_t>(to.Positions.size());
    for (int i = 0; i < 4; ++i)
    {
        to.Positions.push_back(corners[i]);
        to.Colors.push_back(colors[i]);
        to.Normals.push_back(normal);
    }
    to.AddTriangle(first, first + 1, first + 2);
    to.AddTriangle(first, first + 2, first + 3);
}
}

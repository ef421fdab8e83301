/*
 * Makes steam and dust in two ways. Settings turns the measures of a column into particle
 * settings, and Add hangs a live system with them on an object. ColumnMesh and CloudMesh instead
 * build still meshes out of squares from AddPuff, scattered by fractions of a running number, so
 * that the same input gives the same shape. Both ways draw on a texture of two by two puffs.
 */
#include "Track/Props/SteamFx.h"

#include <algorithm>
#include <cmath>

#include "Base/Numbers.h"
#include "Track/Look/CourseShades.h"

namespace Tornik::Track::SteamFx
{
ParticleSettings Settings(const Column& column)
{
    const float puff = std::max(column.PuffRadius, 0.12f);
    // The puff has its minimum of 0.12 by now, so the upper limit can't fall below the lower one,
    // which std::clamp requires.
    const float foot = std::clamp(column.FootRadius, 0.05f, puff);
    const float height = std::max(column.Height, 0.3f);
    const float life = std::clamp(2.2f + 0.32f * height, 2.6f, 7.0f);
    const float speed = 1.25f * height / life;
    // So many are in the air at any time.
    const float puffs =
        std::nearbyint(std::max(column.Density, 0.2f) * std::clamp(8 + 3 * height / (puff + 0.5f), 10.0f, 30.0f));

    ParticleSettings steam;
    steam.Duration = life;
    steam.IsPrewarmed = true;
    steam.Lifetime = {0.85f * life, 1.1f * life};
    steam.Speed = {0.8f * speed, 1.1f * speed};
    steam.Size = {1.25f * puff, 1.75f * puff};
    steam.Rotation = {0, 360};
    steam.From = column.From;
    steam.To = column.To;
    // Leaves room above the average number, as some puffs live longer than `life`.
    steam.Capacity = static_cast<int>(std::ceil(1.6f * puffs)) + 2;
    steam.Seed = static_cast<std::uint32_t>(7919 * column.Seed + 17);
    steam.Rate = puffs / life;
    steam.Shape = {.Angle = 9, .Radius = foot};
    // The sideways speed grows evenly from 0, so its mean is half the final one; the factor of 2
    // makes a puff end up Drift metres aside after `life`.
    steam.DriftX = {Curve::Linear(0, 1), 2 * column.Drift / life};
    steam.DriftY = {Curve::Linear(0, 1), -0.2f * speed};
    steam.SizeOver = {{0, std::clamp(foot / puff, 0.3f, 0.7f)}, {0.5f, 0.82f}, {1, 1.05f}};
    steam.Spin = {-0.25f * Degrees, 0.25f * Degrees};
    // Fades in and out, so that no puff pops up or vanishes at once.
    steam.ColorOver = {{}, {{0, 0}, {0.1f, 0.9f}, {0.5f, 0.7f}, {1, 0}}};
    steam.TilesX = steam.TilesY = 2;
    steam.OldestInFront = true;
    return steam;
}

ParticleSystem& Add(Object& parent, Vec3 at, const MaterialPtr& material, const Column& column)
{
    Object& shown = parent.AddChild("Steam");
    shown.SetLocalPosition(at);
    auto& steam = shown.Add<ParticleSystem>(material);
    steam.Settings = Settings(column);
    steam.Reserve();
    steam.CastsShadows = steam.ReceivesShadows = false;
    return steam;
}

namespace
{
// A square that faces the viewer, with one of the four puffs of the texture, cut off `down` metres below its middle.
void AddPuff(MeshData& to, Vec3 at, float half, float down, int number, Color32 color)
{
    const auto first = static_cast<std::uint32_t>(to.Positions.size());
    to.Positions.insert(to.Positions.end(), {at + Vec3{-half, -down, 0}, at + Vec3{half, -down, 0},
                                             at + Vec3{half, half, 0}, at + Vec3{-half, half, 0}});
    const int tile = 3 * number % 4;
    const float u = 0.5f * static_cast<float>(tile % 2), v = 0.5f * static_cast<float>(tile / 2);
    // Cuts the picture where the square is cut instead of squeezing it: `down` equal to `half`
    // starts at the tile's edge, 0 at its middle. A larger `down` would reach into the next tile,
    // so callers keep it within `half`.
    const float low = v + 0.25f * (1 - down / half);
    to.Uv.insert(to.Uv.end(), {{u, low}, {u + 0.5f, low}, {u + 0.5f, v + 0.5f}, {u, v + 0.5f}});
    to.Colors.insert(to.Colors.end(), 4, color);
    to.AddTriangle(first, first + 2, first + 1);
    to.AddTriangle(first, first + 3, first + 2);
}
}

MeshPtr ColumnMesh(float radius, float height, Color32 color)
{
    constexpr int Puffs = 9;
    MeshData steam;
    for (int i = 0; i < Puffs; ++i)
    {
        const auto number = static_cast<float>(i);
        const float up = number / (Puffs - 1);
        const float half = (0.75f + 1.15f * up) * radius * (0.85f + 0.3f * Fraction(0.618f * number));
        const float sway = 0.35f * radius * up * up + (up + 0.6f) * (Fraction(0.382f * number + 0.13f) - 0.5f) * radius;
        const auto cover = static_cast<std::uint8_t>(static_cast<float>(color.A) * (0.95f - 0.4f * up));
        // Each puff lies 5 cm before the one below it, so that no two share a plane.
        AddPuff(steam, {sway, (0.08f + 0.86f * up) * height, -0.05f * number}, half, half, i,
                {color.R, color.G, color.B, cover});
    }
    return std::make_shared<Mesh>("SteamColumn", std::move(steam));
}

MeshPtr CloudMesh(float length, float height, Color32 color)
{
    constexpr float Spacing = 1.15f; // metres along the cloud
    constexpr int Rows = 3;
    MeshData dust;
    int number = 0;
    // All rows share one depth, so the order of the triangles decides what covers what, and the
    // front row must be added last.
    for (int row = Rows - 1; row >= 0; --row) // the lowest one lies in front
    {
        const float up = (static_cast<float>(row) + 0.4f) / Rows;
        const float shorter = 0.5f * Spacing * static_cast<float>(row); // at each end, so that the top is round
        // Each row up loses half a spacing at both ends. In a cloud shorter than 2.3 m the top row
        // gets no puffs.
        for (float x = shorter; x <= length - shorter; x += Spacing)
        {
            const float chance = Fraction(0.618f * static_cast<float>(number));
            const float half = (0.46f - 0.02f * static_cast<float>(row) + 0.14f * chance) * height;
            const float y = (up + 0.1f * (chance - 0.5f)) * height;
            // Cut off at the ground: with a height of 2.7 m and a chance of 0.5, a puff of the
            // lowest row has its middle at 0.36 m and a half size of 1.43 m, so it reaches down
            // 0.36 m only.
            AddPuff(dust, {x - length / 2, y, 0}, half, std::min(half, y), number, color);
            ++number;
        }
    }
    return std::make_shared<Mesh>("DustCloud", std::move(dust));
}
}

/*
 * Draws the single pieces of a skyline row, trees, mosques and roofs, as flat shapes in the
 * silhouette it is given. Tree and Mosque return how much of the row they use up, so the caller
 * knows where the next piece starts. Small steps in z, towards the camera, put details before the
 * body they belong to.
 */
#include "Track/Scenery/City/SkylineShapes.h"

namespace Tornik::Track::SkylineShapes
{
float Tree(Scenery& s, Silhouette& to, Vec3 foot, Color32 leaf)
{
    const float radius = 2.2f + 1.6f * s.Next01();
    const auto [x, ground, z] = foot;
    const Vec3 crown{x + radius, ground + 0.7f * radius, z - 0.04f};
    if (s.Look.BogazRules)
        to.Face({crown.X - 0.12f * radius, crown.X + 0.12f * radius}, {ground - 2, crown.Y}, z + 0.02f,
                Mix(leaf, {70, 56, 46, 255}, 0.6f));
    else
        to.Face({x, x + 2.6f * radius}, {ground - 20, ground + 0.4f}, z, Mix(leaf, {70, 66, 60, 255}, 0.25f), leaf);
    // The crown is 0.8 of its radius high with its middle at 0.7, so its lower edge dips just
    // below the ground line.
    to.Fan({crown, radius, 0.8f * radius, 360}, leaf);
    to.Fan({crown + Vec3{0.9f * radius, 0, -0.01f}, 0.75f * radius, 0.6f * radius, 360},
           Mix(leaf, {196, 214, 150, 255}, 0.3f));
    // The lighter second crown ends at 2.65 times the radius, so the extra metre keeps the next
    // piece clear: 5.83 against 6.72 for a radius of 2.2.
    return 2.6f * radius + 1;
}

float Mosque(Scenery& s, Silhouette& to, Vec3 foot, Color32 stone, Color32 lead)
{
    const bool isCity = s.Look.IstanbulCity;
    const auto [x, ground, z] = foot;
    const float hall = ground + (isCity ? 6.5f : 9);
    const float width = isCity ? 11 + 6 * s.Next01() : 18 + 10 * s.Next01();
    const float radius = 0.32f * width;
    to.Face({x, x + width}, {ground - 20, hall}, z, stone);
    to.Fan({{x + width / 2, hall, z - 0.05f}, radius, 0.9f * radius}, lead);

    // Distances from the left edge of the hall to each minaret. Those on the right are taken from
    // the width, so they stay on the hall however wide it is.
    std::vector<float> minarets;
    if (!isCity)
        minarets = {1.2f, width - 1.8f};
    else if (s.Look.PeraRich)
        minarets = {width - 2.1f - 1.2f * s.Next01()};
    else if (s.Next01() < 0.35f)
        minarets = {0.6f, 2.2f, width - 2.8f, width - 1.2f};
    else
    {
        const float left = 0.9f + 1.2f * s.Next01();
        minarets = {left, width - 2.1f - 1.2f * s.Next01()};
    }
    for (const float at : minarets)
    {
        const float left = x + at, top = hall + 0.9f * radius + (isCity ? 6.5f + 2.5f * s.Next01() : 9);
        to.Face({left, left + 0.6f}, {ground - 1, top}, z - 0.1f, stone);
        to.Face({left - 0.25f, left + 0.85f}, {top - 5, top - 4.6f}, z - 0.12f, stone);
        to.Triangle({left - 0.1f, top, z - 0.1f}, {left + 0.3f, top + 3.2f, z - 0.1f}, {left + 0.7f, top, z - 0.1f},
                    lead);
    }
    return width + 4;
}

namespace
{
void Dormers(Silhouette& to, Vec3 corner, float width, Color32 tile, Color32 slate)
{
    const float y = corner.Y, z = corner.Z - 0.05f;
    // A roof 8 m wide gets dormers at 1.4, 3.8 and 6.2; the last possible one still ends 0.8 m
    // before the edge.
    for (float x = corner.X + 1.4f; x < corner.X + width - 1.6f; x += 2.4f)
    {
        to.Face({x, x + 0.8f}, {y + 0.5f, y + 1.6f}, z - 0.03f, tile);
        to.Face({x + 0.18f, x + 0.62f}, {y + 0.65f, y + 1.35f}, z - 0.04f, slate);
    }
}

void Chimneys(Scenery& s, Silhouette& to, Vec3 corner, float width, float gable, Color32 tile)
{
    if (s.Next01() >= 0.6f)
        return;
    const bool hasTwo = s.Next01() >= 0.5f;
    for (const float part : {0.22f, 0.72f})
    {
        const float x = corner.X + (part + 0.1f * s.Next01()) * width;
        // Lies behind the roof, which is 0.05 before the wall, so only the part that rises above
        // the roof's outline shows.
        to.Face({x, x + 0.55f}, {corner.Y + 0.4f, corner.Y + gable + 0.9f}, corner.Z - 0.03f, tile);
        if (!hasTwo)
            return;
    }
}
}

Roof RoofOn(Scenery& s, Silhouette& to, Vec3 corner, float width, Color32 tile, Color32 slate, std::optional<Roof> last)
{
    int kind = static_cast<int>(4 * s.Next01());
    // Adds 1 to 3 and wraps round, which can't lead back to the same kind: kind 2 with a draw of
    // 0.5 becomes (2 + 1 + 1) % 4 = 0.
    if (last && kind == static_cast<int>(*last))
        kind = (kind + 1 + static_cast<int>(3 * s.Next01())) % 4;
    const auto roof = static_cast<Roof>(kind);
    const float gable = std::min(2.4f, 0.28f * width);
    const float x = corner.X, y = corner.Y, z = corner.Z - 0.05f, end = x + width;
    switch (roof)
    {
    case Roof::Gable:
        to.Triangle({x - 0.3f, y, z}, {x + width / 2, y + gable, z}, {end + 0.3f, y, z}, tile);
        break;
    case Roof::Hipped:
    {
        // Each slope takes at most 0.3 of the width, so a ridge remains on narrow houses too: 2 m
        // of it on a house of 5.
        const float slope = std::min(0.3f * width, 2.2f), top = y + 0.8f * gable;
        to.Quad({{x - 0.3f, y, z}, {x + slope, top, z}, {end - slope, top, z}, {end + 0.3f, y, z}}, tile);
        break;
    }
    case Roof::Mansard:
        to.Quad({{x - 0.2f, y, z}, {x + 0.5f, y + 2.2f, z}, {end - 0.5f, y + 2.2f, z}, {end + 0.2f, y, z}}, slate);
        Dormers(to, corner, width, tile, slate);
        break;
    case Roof::Flat:
        to.Face({x - 0.1f, end + 0.1f}, {y, y + 0.9f}, z, tile);
        to.Face({x - 0.2f, end + 0.2f}, {y + 0.9f, y + 1.05f}, z - 0.02f, slate);
    }
    Chimneys(s, to, corner, width, gable, tile);
    // The caller keeps this and passes it as last for the next house.
    return roof;
}
}

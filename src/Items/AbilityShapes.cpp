/*
 * Builds the meshes of the ten elements' shots, the wave and the fog from code. For shots and fog,
 * small functions append painted primitives to one MeshData through Add, and Bake turns that into
 * a Mesh; the wave is written corner by corner instead. Corner colours hold shading only. Nothing
 * is kept between calls, so each call of Shot, Wave or Fog makes a new mesh, and whoever wants to
 * share one must keep the pointer.
 */
#include "Items/AbilityShapes.h"

#include <array>
#include <cmath>
#include <utility>

#include "Engine/Render/Shapes.h"

namespace Tornik::Items::AbilityShapes
{
namespace
{
using Core::Element;

constexpr Color Full = Color::White();
constexpr Color Dim = {0.78f, 0.78f, 0.84f, 1};

void Add(MeshData& to, MeshData shape, Vec3 at = {}, Vec3 turn = {}, Color color = Full)
{
    Shapes::Paint(shape, color);
    to.Append(shape, Matrix::FromParts(at, Quaternion::Euler(turn), Vec3::One()));
}
MeshData Ball(float size, int sides = 12)
{
    return Shapes::Sphere({size, size, size}, sides);
}

// Flies along x, its tail behind it.
void AddComet(MeshData& shot)
{
    Add(shot, Ball(0.46f, 14));
    // A second radius of 0 makes a cone. Turned 84 degrees about z its tip points to -x and
    // slightly up, while the next one at 108 degrees points slightly down, so the two tails part.
    Add(shot, Shapes::Cylinder(0.19f, 0, 0.55f, 12), {-0.36f, 0.04f, 0}, {0, 0, 84}, Dim);
    Add(shot, Shapes::Cylinder(0.12f, 0, 0.36f, 10), {-0.26f, -0.12f, -0.06f}, {0, 0, 108}, Dim);
}
void AddBubbles(MeshData& shot)
{
    Add(shot, Ball(0.42f));
    Add(shot, Ball(0.22f), {-0.2f, 0.16f, -0.05f}, {}, Dim);
    Add(shot, Ball(0.16f), {-0.26f, -0.12f, 0});
}
void AddFlash(MeshData& shot)
{
    // The middle bar leans the other way from the outer two, which joins them into a zigzag.
    for (const auto& [at, roll, length] : {std::tuple{Vec3{0.2f, 0.05f, 0}, 24.0f, 0.4f},
                                           {Vec3{0, 0, 0}, -62.0f, 0.28f},
                                           {Vec3{-0.2f, -0.05f, 0}, 24.0f, 0.4f}})
        Add(shot, Shapes::Box({length, 0.12f, 0.12f}, 0.02f), at, {0, 0, roll});
}
void AddSpear(MeshData& shot)
{
    // Radius and height pairs, closed at both ends by a radius of 0. The turn by -90 degrees
    // brings the end at 0.5 round to +x, the way it flies.
    const std::array profile = {Vec2{0, -0.45f}, Vec2{0.1f, -0.25f}, Vec2{0.13f, 0.1f}, Vec2{0, 0.5f}};
    Add(shot, Shapes::Lathe(profile, 6, false), {}, {0, 0, -90});
    Add(shot, Shapes::Lathe(profile, 5, false), {-0.2f, 0.1f, 0}, {0, 0, -70}, Dim);
}
void AddBoulder(MeshData& shot)
{
    Add(shot, Shapes::Sphere({0.62f, 0.54f, 0.56f}, 7));
    Add(shot, Ball(0.26f, 6), {0.2f, 0.16f, -0.12f}, {}, Dim);
}
void AddTornado(MeshData& shot)
{
    for (int i = 0; i < 5; ++i)
    {
        // From i = 0 to 4 the rings widen from 0.07 to 0.35, climb from -0.28 to 0.28 and tip from
        // -12 to 20 degrees.
        const auto up = static_cast<float>(i);
        Add(shot, Shapes::Ring(0.07f + 0.07f * up, 0.09f, 16), {0.04f * up, 0.14f * up - 0.28f, 0}, {0, 0, 8 * up - 12},
            i % 2 == 0 ? Full : Dim);
    }
}
void AddClaw(MeshData& shot)
{
    // The tilt follows the height: at y = 0.16 it is -80.4 degrees, at -0.16 it is -99.6, so the
    // tips fan out towards +x.
    for (const float y : {-0.16f, 0.0f, 0.16f})
        Add(shot, Shapes::Cylinder(0.08f, 0, 0.6f, 8), {0, y, 0}, {0, 0, -90 + 60 * y}, y == 0 ? Full : Dim);
}
void AddNut(MeshData& shot)
{
    Add(shot, Shapes::Cylinder(0.28f, 0.28f, 0.16f, 6), {}, {90, 0, 0});
    // Longer than the nut is thick, 0.2 against 0.16, so its dark ends stand 0.02 proud of both
    // faces and pass for the hole.
    Add(shot, Shapes::Cylinder(0.14f, 0.14f, 0.2f, 12), {}, {90, 0, 0}, {0.35f, 0.33f, 0.42f, 1});
}
void AddLeaf(MeshData& shot)
{
    Add(shot, Shapes::Sphere({0.7f, 0.08f, 0.3f}, 14), {}, {-40, 0, 0});
    Add(shot, Shapes::Box({0.74f, 0.03f, 0.04f}), {-0.04f, 0.02f, -0.04f}, {-40, 0, 0}, Dim);
}

MeshPtr Bake(const char* name, void (*add)(MeshData&))
{
    MeshData data;
    add(data);
    return std::make_shared<Mesh>(name, std::move(data));
}
}

MeshPtr Shot(Element element)
{
    // Indexed by the element's number, so the order here matters; the first two share the comet.
    // The modulo keeps a number past the end inside the table: 10 would give the comet again.
    constexpr std::array<void (*)(MeshData&), 10> shots = {AddComet,   AddComet,   AddBubbles, AddFlash, AddSpear,
                                                           AddBoulder, AddTornado, AddClaw,    AddNut,   AddLeaf};
    return Bake("Shot", shots[static_cast<std::size_t>(element) % shots.size()]);
}

// A broad foot that rises, bends over and runs out in foam: a curve with a thickness, drawn out across the course.
MeshPtr Wave()
{
    constexpr int steps = 14;
    MeshData wave;
    const auto spine = [](float t)
    {
        // Runs from 0.06 Pi at the foot to 0.84 Pi at the tip. The height peaks at 0.45 where this
        // passes Pi / 2, near t = 0.68, and falls to about -0.28 at the tip.
        const float bend = Pi * (0.06f + 0.36f * t + 0.42f * t * t);
        return Vec3{-0.12f + 0.44f * (1 - std::cos(bend)) - 0.1f * t, -0.95f + 1.4f * std::sin(bend), 0};
    };
    for (int i = 0; i <= steps; ++i)
    {
        const float t = static_cast<float>(i) / steps;
        const Vec3 way = Normalized(spine(t + 0.02f) - spine(t - 0.02f));
        // At right angles to the curve; half the thickness, from 0.63 at the foot down to 0.13 at
        // the tip.
        const Vec3 side = Vec3{-way.Y, way.X, 0} * (0.5f * (1 - t) * (1 - t) + 0.13f);
        const Color32 color = ToColor32(t > 0.72f ? Full : Lerp(Dim, Full, t));
        // This order of pushing gives the corner numbers that the table of sides below relies on.
        for (const Vec3 at : {spine(t) + side, spine(t) - side})
            for (const float z : {-0.5f, 0.5f})
            {
                wave.Positions.push_back(at + Vec3{0, 0, z});
                wave.Colors.push_back(color);
            }
    }
    // Back, front and the two ends; each ring has four corners: back near, back far, front near, front far.
    constexpr std::array<std::array<std::uint32_t, 2>, 4> sides = {{{0, 1}, {3, 2}, {2, 0}, {1, 3}}};
    for (std::uint32_t i = 0; i < steps; ++i)
        for (const auto& [from, to] : sides)
        {
            // The next ring starts 4 corners on: for i = 0 and the side {0, 1} the triangles are
            // 0, 1, 5 and 0, 5, 4. The last pass reaches ring 14, which is why the loop above
            // includes i = steps.
            const std::uint32_t ring = 4 * i;
            wave.AddTriangle(ring + from, ring + to, ring + 4 + to);
            wave.AddTriangle(ring + from, ring + 4 + to, ring + 4 + from);
        }
    wave.RecalculateNormals();
    return std::make_shared<Mesh>("Tsunami", std::move(wave));
}

MeshPtr Fog()
{
    return Bake("Fog",
                [](MeshData& fog)
                {
                    Add(fog, Shapes::Sphere({0.9f, 0.7f, 0.8f}, 14));
                    for (int i = 0; i < 7; ++i)
                    {
                        const float angle = 2 * Pi * static_cast<float>(i) / 7;
                        Add(fog, Ball(0.42f + 0.06f * static_cast<float>(i % 3), 10),
                            {0.44f * std::cos(angle), 0.3f * std::sin(angle), 0.2f * std::sin(2 * angle)}, {},
                            i % 2 == 0 ? Full : Dim);
                    }
                });
}
}

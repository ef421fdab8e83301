/*
 * Makes a ball by recolouring a sphere triangle by triangle, then tips it over and wraps it in a
 * template. The mesh is built once per call and held by the template's callback, so all objects
 * made from that template share it.
 */
#include "Items/BeachBallShape.h"

#include <array>
#include <cmath>

#include "Engine/Render/Renderer.h"
#include "Engine/Render/Shapes.h"

namespace Tornik::Items
{
TemplatePtr BeachBallTemplate()
{
    constexpr int sides = 24;
    constexpr std::array stripes = {0xFF4B3Au, 0xFFFFFFu, 0x1E9BD7u, 0xFFFFFFu, 0xFFD23Fu, 0xFFFFFFu};
    MeshData ball = Shapes::Sphere({0.9f, 0.9f, 0.9f}, sides);
    Shapes::Paint(ball, Color::White());
    // Every face has corners of its own; its middle says in which stripe it lies.
    const std::vector<std::uint32_t> corners = ball.Triangles();
    for (std::size_t i = 0; i + 2 < corners.size(); i += 3)
    {
        const Vec3 middle =
            ball.Positions[corners[i]] + ball.Positions[corners[i + 1]] + ball.Positions[corners[i + 2]];
        // The angle becomes 0 to 1 around the ball: straight along z gives 0.75, times 6 is 4.5,
        // so stripe 4. A full 1 would give 6, which the modulo brings back to 0.
        const float around = std::atan2(middle.Z, middle.X) / (2 * Pi) + 0.5f;
        const auto stripe = static_cast<std::size_t>(around * stripes.size()) % stripes.size();
        // The middle is a sum of three corners, not divided, so this means a height of about 0.43
        // on a radius of 0.45.
        const bool isCap = std::abs(middle.Y) > 1.28f;
        for (std::size_t corner = i; corner < i + 3; ++corner)
            ball.Colors[corners[corner]] = ToColor32(isCap ? Color::White() : Color::FromHex(stripes[stripe]));
    }
    // On its side: it rolls along the course showing its stripes.
    MeshData lying;
    lying.Append(ball, Matrix::FromParts({}, Quaternion::Euler(70, 0, 0), Vec3::One()));
    return Template::Make("BeachBall", [mesh = std::make_shared<Mesh>("BeachBall", std::move(lying))](Object& object)
                          { object.Add<MeshRenderer>(mesh, Material::Find("Item")); });
}
}

#include "Runner/IceBlock.h"

#include <algorithm>
#include <array>

#include "Engine/Clock.h"
#include "Engine/Render/Renderer.h"
#include "Runner/Elastic.h"

namespace Tornik::Runner
{
namespace
{
constexpr float GrowSeconds = 0.14f;
constexpr Vec3 Proportions = {0.86f, 1.06f, 0.74f};
constexpr float Tilt = 5; // degrees
constexpr float Lift = 0.04f;

// A box cut by hand. The tangents lead from its middle to each corner: the ice has its cracks by them.
MeshPtr BuildMesh()
{
    constexpr std::array<Vec3, 8> corners = {{{-0.5f, -0.5f, -0.46f},
                                              {0.48f, -0.5f, -0.5f},
                                              {0.5f, 0.47f, -0.44f},
                                              {-0.45f, 0.5f, -0.5f},
                                              {-0.47f, -0.5f, 0.5f},
                                              {0.5f, -0.46f, 0.47f},
                                              {0.44f, 0.5f, 0.5f},
                                              {-0.5f, 0.45f, 0.46f}}};
    constexpr std::array<std::array<std::size_t, 4>, 6> faces = {
        {{0, 3, 2, 1}, {4, 5, 6, 7}, {0, 4, 7, 3}, {1, 2, 6, 5}, {3, 7, 6, 2}, {0, 1, 5, 4}}};
    MeshData ice;
    for (const auto& face : faces)
    {
        const auto first = static_cast<std::uint32_t>(ice.Positions.size());
        const Vec3 start = corners[face[0]];
        const Vec3 normal = Normalized(Cross(corners[face[1]] - start, corners[face[3]] - start));
        for (const std::size_t corner : face)
        {
            const Vec3 way = Normalized(corners[corner]);
            ice.Positions.push_back(corners[corner]);
            ice.Normals.push_back(normal);
            ice.Tangents.push_back({way.X, way.Y, way.Z, 1});
        }
        ice.AddTriangle(first, first + 1, first + 2);
        ice.AddTriangle(first, first + 2, first + 3);
    }
    return std::make_shared<Mesh>("IceBlock", std::move(ice));
}
}

IceBlock& IceBlock::Create(Object& parent)
{
    static const auto& mesh = *new MeshPtr(BuildMesh());
    Object& object = parent.AddChild("IceBlock");
    auto& renderer = object.Add<MeshRenderer>(mesh, Material::Find("Ice"));
    renderer.CastsShadows = renderer.ReceivesShadows = false;
    auto& block = object.Add<IceBlock>();
    object.SetActive(false);
    return block;
}

void IceBlock::Show(float height)
{
    _time = 0;
    _isShown = true;
    _size = std::max(0.6f, height);
    Owner().SetLocal({0, Lift * _size, 0}, Quaternion::Euler(0, 0, Tilt));
    Owner().SetActive(true);
    Step(0);
}

void IceBlock::Hide()
{
    _isShown = false;
    Owner().SetActive(false);
}

void IceBlock::Step(float dt)
{
    if (!_isShown)
        return;
    _time += dt;
    Owner().SetLocalScale(Proportions * (_size * Elastic(Clamp01(_time / GrowSeconds))));
}

void IceBlock::LateFrame()
{
    Step(Clock::Frame().GameDelta);
}
}

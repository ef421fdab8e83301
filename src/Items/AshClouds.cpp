#include "Items/AshClouds.h"

#include <cmath>

#include "Base/Format.h"
#include "Core/Items/ItemSystem.h"
#include "Core/Race/RunnerState.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Render/Shapes.h"

namespace Tornik::Items
{
namespace
{
constexpr float Radius = 0.55f; // metres
constexpr float Height = 1.15f; // above the feet
constexpr Color Dark = Color::FromHex(0x463E44);
constexpr Color Light = Color::FromHex(0x847A80);

// Two lumps, lit from above.
MeshPtr LumpMesh()
{
    MeshData lump;
    const auto add = [&](Vec3 from, Vec3 to)
    { lump.Append(Shapes::Box(to - from), Matrix::FromParts((from + to) * 0.5f, {}, Vec3::One())); };
    add({-0.13f, -0.1f, -0.1f}, {0.13f, 0.1f, 0.1f});
    add({-0.07f, 0.06f, -0.06f}, {0.11f, 0.2f, 0.08f});
    for (const Vec3 normal : lump.Normals)
        lump.Colors.push_back(ToColor32(normal.Y > 0.5f ? Light : Dark));
    return std::make_shared<Mesh>("AshPuff", std::move(lump));
}
}

AshClouds::AshClouds(Object& parent, int runners)
{
    const MeshPtr mesh = LumpMesh();
    for (int i = 0; i < runners; ++i)
    {
        Cloud cloud{&parent.AddChild(Format("AshCloud_{0}", i))};
        for (std::size_t k = 0; k < Puffs; ++k)
        {
            cloud.Lumps[k] = &cloud.Root->AddChild(Format("Puff_{0}", k));
            cloud.Lumps[k]->Add<MeshRenderer>(mesh, Material::Find("Critter")).CastsShadows = false;
        }
        cloud.Root->SetActive(false);
        _clouds.push_back(cloud);
    }
}

void AshClouds::Update(const Core::ItemSystem& items, float time) const
{
    for (std::size_t i = 0; i < _clouds.size(); ++i)
    {
        const Core::RunnerState& runner = items.RunnerStateAt(static_cast<std::int32_t>(i));
        const bool isShown = runner.AshBlindTicks >= 1 && !runner.Finished;
        _clouds[i].Root->SetActive(isShown);
        if (!isShown)
            continue;
        _clouds[i].Root->SetLocalPosition({runner.X, runner.Y + Height, 0});
        const float left = Clamp01(static_cast<float>(runner.AshBlindTicks) / 30);
        for (std::size_t k = 0; k < Puffs; ++k)
        {
            const auto number = static_cast<float>(k);
            const float angle = time * (1.6f + 0.2f * number) + 2 * Pi * number / Puffs;
            const float reach = Radius + 0.12f * std::sin(3 * time + number);
            _clouds[i].Lumps[k]->SetLocal(
                {reach * std::cos(angle), 0.25f * std::sin(0.7f * angle), 0.6f * reach * std::sin(angle)},
                Quaternion::Euler(60 * time + 40 * number, 90 * time, 0),
                Vec3::One() * (left * (0.8f + 0.3f * std::sin(4 * time + 1.3f * number))));
        }
    }
}
}

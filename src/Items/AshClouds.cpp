/*
 * Shows six tumbling puffs around the head of each runner whose ash blindness lasts. The
 * constructor makes one hidden cluster per runner; Update then shows or hides each cluster by the
 * runner's state and poses its puffs. The pose follows from the arguments alone, so nothing is
 * carried from one call to the next.
 */
#include "Items/AshClouds.h"

#include <cmath>

#include "Base/Format.h"
#include "Core/Items/ItemSystem.h"
#include "Core/Race/RunnerState.h"
#include "Engine/Render/Renderer.h"
#include "Items/ItemArt.h"
#include "Runner/RunnerView.h"

namespace Tornik::Items
{
namespace
{
constexpr float Radius = 0.8f; // metres, around the whole head: closer to it they would be inside
constexpr float Lump = 1.4f;
constexpr float Height = 1.15f; // above the feet
}

AshClouds::AshClouds(Object& parent, int runners)
{
    const MeshPtr mesh = ItemMesh("AshCloud");
    for (int i = 0; i < runners; ++i)
    {
        Cloud cloud{&parent.AddChild(Format("AshCloud_{0}", i))};
        for (std::size_t k = 0; k < Puffs; ++k)
        {
            cloud.Lumps[k] = &cloud.Root->AddChild(Format("Puff_{0}", k));
            cloud.Lumps[k]->Add<MeshRenderer>(mesh, Material::Find("Item")).CastsShadows = false;
        }
        cloud.Root->SetActive(false);
        _clouds.push_back(cloud);
    }
}

void AshClouds::Update(const Core::ItemSystem& items, const std::vector<Runner::RunnerView*>& views, float time) const
{
    for (std::size_t i = 0; i < _clouds.size(); ++i)
    {
        const Core::RunnerState& runner = items.RunnerStateAt(static_cast<std::int32_t>(i));
        const bool isShown = runner.AshBlindTicks >= 1 && !runner.Finished;
        _clouds[i].Root->SetActive(isShown);
        if (!isShown)
            continue;
        // Only the length of the list is checked: a view within it must not be null.
        _clouds[i].Root->SetPosition(i < views.size() ? views[i]->HeadWorld() : Vec3{runner.X, runner.Y + Height, 0});
        // Full size until 30 ticks are left, then shrinking evenly to nothing: 15 ticks give 0.5.
        const float left = Clamp01(static_cast<float>(runner.AshBlindTicks) / 30);
        // The puffs start 60 degrees apart, about 1.05 radians. The sway is at most 0.3 either
        // way, so neighbours close in by less than 0.6 and never change places.
        for (std::size_t k = 0; k < Puffs; ++k)
        {
            const auto number = static_cast<float>(k);
            // All at one pace: each at its own, they would meet on one side and leave the head free.
            const float angle = 1.6f * time + 0.3f * std::sin(0.9f * time + 2 * number) + 2 * Pi * number / Puffs;
            const float reach = Radius + 0.12f * std::sin(3 * time + number);
            _clouds[i].Lumps[k]->SetLocal(
                {reach * std::cos(angle), 0.25f * std::sin(0.7f * angle), reach * std::sin(angle)},
                Quaternion::Euler(60 * time + 40 * number, 90 * time, 0),
                Vec3::One() * (Lump * left * (0.8f + 0.3f * std::sin(4 * time + 1.3f * number))));
        }
    }
}
}

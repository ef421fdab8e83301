#pragma once

#include <array>
#include <vector>

#include "Engine/Scene/Object.h"

namespace Tornik::Core
{
class ItemSystem;
}

namespace Tornik::Runner
{
class RunnerView;
}

namespace Tornik::Items
{
// What hangs around the head of a runner that sees nothing for a while.
class AshClouds
{
public:
    AshClouds(Object& parent, int runners);

    // The views by runner; without them, round where the heads must be.
    void Update(const Core::ItemSystem& items, const std::vector<Runner::RunnerView*>& views, float time) const;

private:
    static constexpr std::size_t Puffs = 6;
    struct Cloud
    {
        Object* Root = nullptr;
        std::array<Object*, Puffs> Lumps{};
    };
    std::vector<Cloud> _clouds; // by runner
};
}

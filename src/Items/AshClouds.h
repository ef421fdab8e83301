#pragma once

#include <array>
#include <vector>

#include "Engine/Scene/Object.h"

namespace Tornik::Core
{
class ItemSystem;
}

namespace Tornik::Items
{
// What hangs around the head of a runner that sees nothing for a while.
class AshClouds
{
public:
    AshClouds(Object& parent, int runners);

    void Update(const Core::ItemSystem& items, float time) const;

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

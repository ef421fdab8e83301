#pragma once

#include <vector>

#include "Engine/Render/Lines.h"
#include "Items/ItemScene.h"

namespace Tornik::Items
{
// The wind that pulls a runner to another one, and the hop out of it.
class WindTunnels
{
public:
    WindTunnels(Object& parent, const ItemScene& scene);

    void Update(float dt);

private:
    static constexpr std::size_t LinesPerRunner = 3;
    struct Tunnel
    {
        std::int32_t Phase = 0;
        float Since = 0; // seconds in that phase
    };

    void ShowLines(std::size_t runner, bool isShown);
    void DrawLines(std::size_t runner, const Runner::RunnerView& target, float dt);
    void Sparkle(Vec3 at, float dt) const;

    const ItemScene& _scene;
    float _clock = 0;
    std::vector<Tunnel> _tunnels;      // by runner
    std::vector<LineRenderer*> _lines; // three for each runner
    std::uint32_t _heard = 0;
};
}

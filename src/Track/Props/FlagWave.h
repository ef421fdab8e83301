#pragma once

#include "Engine/Render/Renderer.h"
#include "Engine/Scene/Object.h"

namespace Tornik
{
class Template;
}

namespace Tornik::Track
{
// Lets the cloth of a flag flutter. It hangs by its edge at x = 0; flags beside each other aren't in step. Its file may
// say how: <moves reach="0.75" wave="3" speed="3.1"/>. Where something sewn on it begins or ends, the cloth
// needs an edge, too, or bends away from it.
class FlagWave final : public Component
{
public:
    // Cloths are the objects of that name.
    [[nodiscard]] static bool IsIn(const Template& thing);
    static void AddToAll(Object& scenery);

    void Created() override;
    void Frame() override;

private:
    void Pose(float time);

    MeshPtr _cloth; // its own copy; none without a mesh
    std::vector<Vec3> _atRest;
    float _length = 0;
    float _phase = 0;
    float _reach = 0.75f; // metres to both sides
    float _waveLength = 3;
    float _speed = 3.1f;
};
}

#pragma once

#include <array>
#include <vector>

#include "Engine/Render/Renderer.h"
#include "Items/ItemScene.h"
#include "Runner/Vfx/ToonRamp.h"
#include "Runner/Vfx/ToonShape.h"

namespace Tornik::Items
{
// The two swirling ends of every open door, and the flashes when a runner goes through.
class DoorPortals
{
public:
    // Below `parent`, which outlives it, as the scene does.
    DoorPortals(Object& parent, const ItemScene& scene);

    void Update(float dt);

    // Of its whole size, for seconds since it opened and until it closes.
    [[nodiscard]] static float ScaleAt(float opened, float remaining);

private:
    struct Swirl
    {
        Object* Quad = nullptr;
        MeshPtr Shape;
        Runner::ToonRamp Ramp{};

        void WriteAge(float age) const;
    };
    struct Portal
    {
        Object* Root = nullptr;
        Swirl Back;
        Swirl Front;
        float ShownAge = -1;
    };
    struct Door
    {
        std::array<Portal, 2> Ends; // the entry, the exit
        bool IsShown = false;
        float PulsesAt = 0;
    };

    [[nodiscard]] static Swirl MakeSwirl(Object& parent, const char* name, Runner::ToonShape shape,
                                         Runner::ToonRamp ramp, Color tint, float seed);
    [[nodiscard]] Vec3 CenterOf(float x, std::int32_t layer) const;
    static void Place(Portal& portal, Vec3 center, float scale, float age, float turn);
    void UpdateDoor(std::size_t index, float dt);
    void UpdatePasses();
    void Enter(std::int32_t runner, const Core::RunnerState& shown);
    void Stream(Vec3 center, float direction, float dt) const;
    void Pulse(Vec3 entry, Vec3 exit) const;

    const ItemScene& _scene;
    float _clock = 0;
    std::vector<Door> _doors;   // by runner
    std::vector<float> _outsAt; // by runner: when it comes out, by the clock; below 0 without a pass
    std::uint32_t _heard = 0;
};
}

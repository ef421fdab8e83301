#pragma once

#include <cstdint>
#include <vector>

#include "Engine/Scene/Object.h"
#include "Runner/Rig/VehicleStance.h"

namespace Tornik::Runner
{
// What it does in the air.
enum class VehicleTrick : std::uint8_t
{
    Kickflip = 0, // the board turns below its rider
    Spin = 1,
    Pitch = 2, // no trick: it follows the flight
    Backflip = 3
};

// Something to ride: a board, a car, a bird. Its wheels turn as fast as the ground goes by, its legs swing.
class VehicleRig final : public Component
{
public:
    struct Build
    {
        VehicleStance Stance = VehicleStance::Sit;
        float SeatHeight = 0.6f; // metres
        float WheelRadius = 0.25f;
        VehicleTrick Trick = VehicleTrick::Pitch;
        bool HasLegs = false;
    };
    explicit VehicleRig(Build build) : Is(std::move(build)) {}

    const Build Is;

    void Spin(float metersPerSecond, float worldScale, float dt);

    void Created() override;

private:
    struct Wheel
    {
        Ref<Object> Part;
        Quaternion Rest;
    };
    std::vector<Wheel> _wheels;
    float _angle = 0; // degrees
};
}

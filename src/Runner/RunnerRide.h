#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "Base/Event.h"
#include "Engine/Scene/Object.h"
#include "Runner/Rig/VehicleRig.h"

namespace Tornik::Core
{
struct RunnerState;
}

namespace Tornik::Runner
{
class CastRig;
class RunnerView;

// A runner's vehicle: it pops up below the runner when a boost carries it, does a trick in the air, flies off when its
// rider is hit and shrinks away when the ride is over.
class RunnerRide
{
public:
    explicit RunnerRide(RunnerView& view) : _view(view) {}

    // With the road pattern or without; the same one again changes nothing.
    void Set(std::string_view id);
    void Step(const Core::RunnerState& state, float dt); // a frame of a race
    // In a menu the runner sits on it; its wheels turn by `spinDt` seconds.
    void Preview(std::string_view id, float normalizedTime, float spinDt);
    void ClearPreview();

    [[nodiscard]] const std::string& Id() const { return _id; }
    [[nodiscard]] bool IsOn() const { return _state == State::On && _vehicle; }
    [[nodiscard]] VehicleRig* Vehicle() const { return _vehicle.Get(); }

    // Where it happens.
    Event<Vec3> Mounted;
    Event<Vec3> TrickStarted;
    Event<Vec3> Crashed;

private:
    enum class State : std::uint8_t
    {
        Off,
        On,
        Leaving,
        Crashing
    };
    // What a trick turns, about which axis.
    struct Turn
    {
        float Degrees = 0;
        Vec3 Axis = Vec3::Forward();
    };

    void Decide(const Core::RunnerState& state, float dt);
    void Mount();
    void Crash();
    void Hide();
    void Ride(const Core::RunnerState& state, float dt);
    void Leave(float dt);
    void FlyOff(float dt);
    [[nodiscard]] Turn StepTrick(const Core::RunnerState& state, float dt);
    void PlaceBoth(Turn turn);
    void Resize(float part);
    void SeatRider();
    [[nodiscard]] float SeatLift(float worldScale) const;
    [[nodiscard]] float RootScale() const;

    RunnerView& _view;
    Ref<VehicleRig> _vehicle; // hidden while it isn't ridden
    Quaternion _rest;         // as its template stands
    std::string _id;
    bool _isPatterned = false;
    State _state = State::Off;
    float _time = 0;   // in this state, seconds
    float _offFor = 0; // without a reason to ride on
    float _glideFor = 0;
    float _airFor = 0;
    float _flip = 0; // seconds left of a trick
    bool _hasFlipped = false;
    float _pitch = 0; // degrees
    float _lift = 0;  // metres that the rider sits above the ground
    Vec3 _crashSpeed;
};
}

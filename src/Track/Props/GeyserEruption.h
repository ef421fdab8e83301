#pragma once

#include <cstdint>

#include "Base/Xorshift.h"
#include "Engine/Scene/Object.h"

namespace Tornik
{
class ParticleSystem;
}

namespace Tornik::Track
{
// A geyser beside the course: its dome swells, then it bursts, now and then twice. It has a rhythm of its own, and also
// goes up as the camera comes by, so that nobody passes a sleeping one. Its parts are the children Dome and Jet,
// and two that emit as long as the jet stands: Drops and Cloud. Its file may say how long it rests:
// <moves least-gap="13" largest-gap="23"/>.
class GeyserEruption final : public Component
{
public:
    explicit GeyserEruption(std::uint32_t seed) : _dice(seed * 2654435761u + 1) {}

    // Wakes all geysers below an object.
    static void AddToAll(Object& scenery);

    // How large its parts are and how much they emit, 0 to 1, so many seconds into an eruption.
    struct Pose
    {
        float Dome = 0;
        float Jet = 0;
        float Cloud = 0;
    };
    [[nodiscard]] static Pose At(float seconds, bool isDouble);

    void Created() override;
    void Frame() override;

private:
    void Show(const Pose& pose) const;

    [[nodiscard]] float Rand(); // below 1

    std::uint32_t _dice;
    Ref<Object> _dome;
    Ref<Object> _jet;
    struct Emitter
    {
        Ref<ParticleSystem> Particles;
        float Rate = 0; // particles a second at most
    };
    Emitter _drops;
    Emitter _cloud;
    float _leastGap = 13; // seconds between eruptions
    float _largestGap = 23;
    double _start = -100; // of the last eruption, in seconds of game time
    double _next = 0;
    bool _isDouble = false;
    bool _isArmed = true; // for the camera
};
}

#include "Track/Props/GeyserEruption.h"

#include <cmath>

#include "Engine/Clock.h"
#include "Engine/Render/Camera.h"
#include "Engine/Render/Particles.h"
#include "Engine/Scene/MoveValues.h"

namespace Tornik::Track
{
namespace
{
constexpr float Swell = 0.9f;       // seconds before it bursts,
constexpr float SecondBurst = 2.3f; // and after that until it may do so again

// Of one burst: up at once, a moment on top, and down.
GeyserEruption::Pose BurstAt(float seconds)
{
    constexpr float Up = 0.35f, Hold = 1, Down = 1.9f;
    constexpr float CloudGrows = 0.3f, CloudHolds = 1.6f, CloudGoes = 2.4f;
    const float jet = SmoothStep(seconds / Up) * (1 - SmoothStep((seconds - Hold) / (Down - Hold)));
    const float cloud =
        SmoothStep(seconds / CloudGrows) * (1 - SmoothStep((seconds - CloudHolds) / (CloudGoes - CloudHolds)));
    return {0, jet, cloud};
}
}

void GeyserEruption::AddToAll(Object& scenery)
{
    std::vector<Object*> geysers;
    scenery.Walk(Object::Which::All,
                 [&](Object& object)
                 {
                     if (object.FindChild("Dome") && object.FindChild("Jet") && object.FindChild("Cloud"))
                         geysers.push_back(&object);
                     return true;
                 });
    std::uint32_t seed = 7;
    for (Object* geyser : geysers)
        geyser->Add<GeyserEruption>(seed++);
}

GeyserEruption::Pose GeyserEruption::At(float seconds, bool isDouble)
{
    if (seconds < 0)
        return {};
    if (seconds < Swell)
        return {SmoothStep(seconds / Swell), 0, 0};
    const Pose first = BurstAt(seconds - Swell);
    if (!isDouble || seconds < Swell + SecondBurst)
        return first;
    const Pose second = BurstAt(seconds - Swell - SecondBurst);
    return {0, std::max(first.Jet, second.Jet), std::max(first.Cloud, second.Cloud)};
}

float GeyserEruption::Rand()
{
    return static_cast<float>(NextXorshift(_dice) & 0xFFFFFFu) / 16777216.0f;
}

void GeyserEruption::Created()
{
    _dome = Owner().FindChild("Dome");
    _jet = Owner().FindChild("Jet");
    for (const auto& [emitter, name] : {std::pair{&_drops, "Drops"}, {&_cloud, "Cloud"}})
        if (Object* shown = Owner().FindChild(name))
            if (auto* particles = shown->Get<ParticleSystem>())
                *emitter = {particles, particles->Settings.Rate};
    _leastGap = MoveValues::Of(Owner(), "least-gap", _leastGap);
    _largestGap = MoveValues::Of(Owner(), "largest-gap", _largestGap);
    _next = Clock::Frame().Game + static_cast<double>(2 + 6 * Rand());
    Show({});
}

void GeyserEruption::Frame()
{
    constexpr float Lead = 12; // metres before the camera at which it goes up for it
    constexpr float Rearm = 45;
    constexpr double Busy = 4; // seconds
    const double now = Clock::Frame().Game;
    if (const Camera* camera = Camera::Main())
    {
        const float ahead = Owner().Position().X - camera->Owner().Position().X;
        if (_isArmed && ahead > 0 && ahead <= Lead && now - _start > Busy)
        {
            _next = now;
            _isArmed = false;
        }
        else if (std::abs(ahead) > Rearm)
            _isArmed = true;
    }
    if (now >= _next)
    {
        _start = now;
        _next = now + static_cast<double>(Lerp(_leastGap, _largestGap, Rand()));
        _isDouble = Rand() < 0.3f;
    }
    Show(At(static_cast<float>(now - _start), _isDouble));
}

void GeyserEruption::Show(const Pose& pose) const
{
    constexpr float Least = 0.04f;
    const auto show = [](Object* part, float size, float widthAtRest)
    {
        if (!part)
            return;
        if (part->IsActive() != (size > Least))
            part->SetActive(size > Least);
        const float width = widthAtRest + (1 - widthAtRest) * size;
        if (size > Least)
            part->SetLocalScale({width, size, width});
    };
    show(_dome.Get(), pose.Dome, 0.75f);
    show(_jet.Get(), pose.Jet, 0.6f);
    const auto emit = [](const Emitter& emitter, float share)
    {
        if (emitter.Particles)
            emitter.Particles->Settings.Rate = emitter.Rate * share;
    };
    emit(_drops, pose.Jet);
    emit(_cloud, pose.Cloud);
}
}

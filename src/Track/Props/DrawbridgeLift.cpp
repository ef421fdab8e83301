#include "Track/Props/DrawbridgeLift.h"

#include <cmath>

#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Vectors.h"

namespace Tornik::Track::DrawbridgeLift
{
namespace
{
constexpr std::int32_t MoveTicks = 24;
constexpr float WarnLift = 0.03f; // it stirs before it opens

// The first of so many steps at which the bridge is down, or the number of steps.
template <typename TickOf>
std::int32_t StepsUntilDown(const Core::FerrySpan& bridge, TickOf&& tickOf)
{
    std::int32_t steps = 0;
    while (steps < MoveTicks && !bridge.Present(tickOf(steps)))
        ++steps;
    return steps;
}

float OpeningLift(const Core::FerrySpan& bridge, std::int32_t tick, std::int32_t lastRide)
{
    const auto part = [](std::int32_t ticks) { return Clamp01(static_cast<float>(ticks) / MoveTicks); };
    const float closing = part(StepsUntilDown(bridge, [=](std::int32_t i) { return tick + i; }));
    const std::int32_t since = StepsUntilDown(bridge, [=](std::int32_t i) { return tick - 1 - i; });
    if (lastRide != Core::TrackSnapshot::NoRide && tick - lastRide - 2 < since) // it waited for a runner
        return std::min(part(tick - lastRide - 2), closing);
    return std::min(WarnLift + (1 - WarnLift) * part(since), closing);
}

float LiftByCycle(const Core::FerrySpan& bridge, std::int32_t tick, std::int32_t lastRide)
{
    if (!bridge.Present(tick))
        return OpeningLift(bridge, tick, lastRide);
    std::int32_t stays = 0;
    while (stays < MoveTicks && bridge.Present(tick + stays))
        ++stays;
    return stays < MoveTicks ? WarnLift * (1 - static_cast<float>(stays) / MoveTicks) : 0;
}

float HoldLift(const Core::FerrySpan& bridge)
{
    constexpr float Needed = Core::TrackProfile::DrawHeadroom;
    return std::asin(Clamp01(Needed / std::max(bridge.DeckLength, Needed))) * Tornik::Degrees / Degrees;
}
}

float At(const Core::FerrySpan& bridge, float tick, std::int32_t lastRide, std::int32_t lastUnder)
{
    const std::int32_t whole = FloorToInt(tick);
    if (lastRide >= whole - 1)
        return 0;
    // It bears nobody until then, for the sake of whoever was below.
    constexpr float BearsAfter = Core::FerrySpan::DrawWarnTicks + 1;
    const float held = Clamp01((static_cast<float>(lastUnder) + BearsAfter - tick) / MoveTicks);
    // Whoever was on it held it down: it doesn't leap up as they leave it.
    const float sinceRide = Clamp01((tick - static_cast<float>(lastRide) - 2) / MoveTicks);
    return std::max(LiftByCycle(bridge, whole, lastRide), HoldLift(bridge) * std::min(held, sinceRide));
}
}

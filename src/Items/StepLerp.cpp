#include "Items/StepLerp.h"

#include "Engine/Clock.h"

namespace Tornik::Items
{
float StepLerp::Alpha()
{
    return Clock::StepFraction();
}

void StepLerp::Capture(std::size_t item, bool isActive, float x, float y)
{
    Item& of = _items[item];
    const Vec2 now{x, y};
    const Vec2 jump = now - of.Current;
    const bool isSmooth = of.IsLive && Dot(jump, jump) <= SnapMeters * SnapMeters;
    of.IsLive = isActive;
    if (!isActive)
        return;
    of.Previous = isSmooth ? of.Current : now;
    of.Current = now;
}

Vec2 StepLerp::At(std::size_t item, float alpha, Vec2 simulated) const
{
    const Item& of = _items[item];
    return of.IsLive ? of.Previous + (of.Current - of.Previous) * alpha : simulated;
}
}

#include "Core/Track/HazardSpan.h"

#include "Core/Race/DMath.h"

namespace Tornik::Core
{
namespace
{
// Parts of the cycle.
struct Window
{
    float From;
    float To;
};
constexpr Window Always = {0, std::numeric_limits<float>::infinity()};
constexpr Window Never = {1, 0};

struct Rhythm
{
    Window Active;  // To excluded
    Window Warning; // To included
};
constexpr Rhythm RhythmOf(HazardKind kind)
{
    using enum HazardKind;
    switch (kind)
    {
    case Boulder:
        return {{0, 0.8f}, {0.33f, 0.45f}};
    case Avalanche:
        return {{0, 0.5f}, {0.9f, 1}};
    case Coconut:
        return {{0, 0.84f}, {0.38f, 0.5f}};
    case Geyser:
        return {{0, 0.3f}, {0.85f, 1}};
    case LavaBomb:
        return {{0.45f, 0.8f}, {0.33f, 0.45f}};
    case SulfurVent:
        return {{0, 0.22f}, {0.85f, 1}};
    case LavaFall:
        return {{0, 0.5f}, {0.85f, 1}};
    case Saw:
    case Icicle:
    case Crab:
    case Tram:
    case TramOncoming:
        break;
    }
    return {Always, Never};
}

// Something that hangs, drops and may bounce once, each until its part of the cycle is over.
struct Drop
{
    float Hold;
    float Fall;
    float Bounce;
    float BounceHeight;
};
constexpr Drop RockDrop = {0.45f, 0.53f, 0, 0};
constexpr Drop CoconutDrop = {0.5f, 0.56f, 0.74f, 1.1f};

float DropCurve(const HazardSpan& hazard, float phase, const Drop& drop)
{
    if (phase < drop.Hold)
        return hazard.HighY;
    if (phase < drop.Fall)
    {
        const float t = (phase - drop.Hold) / (drop.Fall - drop.Hold);
        return hazard.HighY + t * t * (hazard.LowY - hazard.HighY);
    }
    if (phase < drop.Bounce)
    {
        const float t = (phase - drop.Fall) / (drop.Bounce - drop.Fall);
        return hazard.LowY + 4 * drop.BounceHeight * t * (1 - t);
    }
    return hazard.LowY;
}

float Eased(float part)
{
    return part < 0.5f ? 2 * part * part : 1 - 2 * (1 - part) * (1 - part);
}
}

bool HazardSpan::Active(std::int32_t tick) const
{
    const Window active = RhythmOf(Kind).Active;
    const float phase = Phase(tick);
    return active.From <= phase && phase < active.To;
}

float HazardSpan::ActiveProgress(std::int32_t tick) const
{
    const bool known = Kind == HazardKind::Avalanche || Kind == HazardKind::SulfurVent || Kind == HazardKind::Geyser;
    return known && Active(tick) ? Phase(tick) / RhythmOf(Kind).Active.To : -1;
}

float HazardSpan::Warning(std::int32_t tick) const
{
    const Window warning = RhythmOf(Kind).Warning;
    const float phase = Phase(tick);
    return warning.From <= phase && phase <= warning.To ? (phase - warning.From) / (warning.To - warning.From) : 0;
}

float HazardSpan::CenterOffset(std::int32_t tick) const
{
    const float phase = Phase(tick);
    switch (Kind)
    {
    case HazardKind::Crab:
    case HazardKind::Avalanche:
        return LowY;
    case HazardKind::Boulder:
    case HazardKind::LavaBomb:
        return DropCurve(*this, phase, RockDrop);
    case HazardKind::Coconut:
        return DropCurve(*this, phase, CoconutDrop);
    case HazardKind::Geyser:
        return HighY * 0.5f;
    default:
        const float part = 0.5f - 0.5f * DMath::Cos(DMath::TwoPi * phase);
        return LowY + (Kind == HazardKind::Icicle ? Eased(part) : part) * (HighY - LowY);
    }
}

float HazardSpan::XOffset(std::int32_t tick) const
{
    const float phase = Phase(tick);
    if (Kind == HazardKind::Crab)
        return Range * DMath::Cos(DMath::TwoPi * phase);
    if (Kind == HazardKind::Avalanche)
        return Active(tick) ? (1 - 4 * phase) * Range : Range;
    return 0;
}
}

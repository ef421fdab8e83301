#include "Track/Look/ItemBoxLook.h"

#include <algorithm>
#include <cmath>

#include "Base/Numbers.h"
#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Vectors.h"
#include "Track/Lanes.h"

namespace Tornik::Track::ItemBoxLook
{
float Bob(float time)
{
    return (1 - std::cos(2 * Pi * time / BobPeriodSeconds)) * BobRiseMeters / 2;
}

float Spin(float time)
{
    return std::fmod(time * SpinDegreesPerSecond, 360.0f);
}

std::optional<Shadow> ShadowSurface(const Core::TrackProfile& profile, int box)
{
    const float height = profile.ItemBoxHeights()[box];
    if (height <= 0)
        return std::nullopt;
    const float x = profile.ItemBoxes()[box];
    const float top = profile.HeightAt(x) + height;
    std::optional<float> surface;
    if (profile.HasGround(x))
        surface = profile.HeightAt(x);
    bool onDeck = false;
    for (const Core::LedgeSpan& deck : profile.Ledges())
    {
        if (deck.HasFloor(x) && deck.TopY <= top + DeckSlack && (!surface || deck.TopY > *surface))
        {
            surface = deck.TopY;
            onDeck = true;
        }
    }
    if (!surface)
        return std::nullopt;
    return Shadow{*surface, std::max(0.0f, top - *surface), onDeck};
}

float ShadowScale(float height)
{
    return ShadowBaseScale * (1 + ShadowGrowPerMeter * std::max(0.0f, height));
}

float ShadowAlpha(float height)
{
    return ShadowMaxAlpha / (1 + std::max(0.0f, height) / ShadowFadeHeight);
}

int ShadowClass(float height)
{
    return std::clamp(RoundHalfEvenToInt(height / ShadowClassMeters), 0, MaxShadowClass);
}

float ViewDepth(const Core::TrackProfile& profile, float x, float baseY)
{
    return Lanes::DepthAt(0, profile, x, baseY);
}
}

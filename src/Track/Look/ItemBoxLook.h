#pragma once

#include <optional>

#include "Core/Track/ItemBoxSize.h"

namespace Tornik::Core
{
class TrackProfile;
}

// How an item box bobs and turns, and the shadow that tells how high it hangs.
namespace Tornik::Track::ItemBoxLook
{
inline constexpr float BobRiseMeters = 0.1f;
inline constexpr float BobPeriodSeconds = 1.2f;
inline constexpr float SpinDegreesPerSecond = 30;
inline constexpr float ShadowBaseScale = 1.3f;
inline constexpr float ShadowGrowPerMeter = 0.15f;
inline constexpr float ShadowMaxAlpha = 1;
inline constexpr float ShadowFadeHeight = 3;
inline constexpr float ShadowLift = 0.03f;
inline constexpr float ShadowDepthStretch = 1.8f;
inline constexpr float DeckSlack = 0.25f; // by which a deck under a box may be higher than the box itself
inline constexpr float ShadowClassMeters = 0.5f;
inline constexpr int MaxShadowClass = 12;
inline constexpr float HoverMeters = 0.9f;
inline constexpr float HalfWidth = Core::ItemBoxSize::HalfWidth;
inline constexpr float HalfHeight = 0.59f;
inline constexpr float HalfDepth = 0.65f;
inline constexpr float ClearMeters = 1.5f; // that scenery keeps around it

[[nodiscard]] float Bob(float time);  // metres
[[nodiscard]] float Spin(float time); // degrees, below 360

struct Shadow
{
    float SurfaceY;  // where it falls
    float Clearance; // of the box above it
    bool OnDeck;
};
[[nodiscard]] std::optional<Shadow> ShadowSurface(const Core::TrackProfile& profile, int box);
[[nodiscard]] inline bool HasShadow(const Core::TrackProfile& profile, int box)
{
    return ShadowSurface(profile, box).has_value();
}
[[nodiscard]] float ShadowScale(float height);
[[nodiscard]] float ShadowAlpha(float height);
// Shadows of about the same height share one material.
[[nodiscard]] int ShadowClass(float height);
[[nodiscard]] inline float ClassAlpha(int shadowClass)
{
    return ShadowAlpha(ShadowClassMeters * static_cast<float>(shadowClass));
}

// Where runners are that take it.
[[nodiscard]] float ViewDepth(const Core::TrackProfile& profile, float x, float baseY);
}

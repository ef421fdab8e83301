#pragma once

#include <cstdint>
#include <limits>
#include <string_view>

// What only a phone has. Each answers here as a phone does that lacks it, so callers need no second way.
namespace Tornik::Phone
{
constexpr std::string_view Platform = ""; // "android" or "ios" on one

// False: no share sheet was opened.
inline bool Share(std::string_view /*title*/, std::string_view /*text*/)
{
    return false;
}
inline void Vibrate() {}
[[nodiscard]] inline bool IsKeyboardShown()
{
    return false;
}

// Pixels at each edge of the screen that a cut-out or a gesture bar takes.
struct Insets
{
    float Left = 0;
    float Top = 0;
    float Right = 0;
    float Bottom = 0;
};
[[nodiscard]] inline Insets UnsafeEdges()
{
    return {};
}

enum class Orientation : std::uint8_t
{
    LandscapeLeft,
    LandscapeRight,
    Automatic
};
[[nodiscard]] inline Orientation ScreenOrientation()
{
    return Orientation::LandscapeLeft;
}
inline void SetScreenOrientation(Orientation) {}

struct Power
{
    int ThermalStatus = 0;                                    // cool
    float Headroom = std::numeric_limits<float>::quiet_NaN(); // 1 is where it throttles; not a number when unknown
    bool IsSaving = false;
};
[[nodiscard]] inline Power ReadPower()
{
    return {};
}
}

#pragma once

#include <cstdint>
#include <string_view>

// What only a phone has. Each answers here as a phone does that lacks it, so callers need no second way.
namespace Tornik::Phone
{
// False: no share sheet was opened.
inline bool Share(std::string_view /*title*/, std::string_view /*text*/)
{
    return false;
}

// One that covers the lower half of the screen while somebody writes.
[[nodiscard]] inline bool HasScreenKeyboard()
{
    return false;
}

enum class System : std::uint8_t
{
    None, // a desktop
    Ios,
    Android
};
[[nodiscard]] inline System Runs()
{
    return System::None;
}

// The person has asked this game alone to spare the battery.
[[nodiscard]] inline bool IsInBatteryMode()
{
    return false;
}

// What the system may do to the game meanwhile: load it with more power, or keep notifications from a race.
enum class GameMode : std::uint8_t
{
    None,
    Playing,
    Uninterruptible
};
struct GameState
{
    bool IsLoading = false;
    GameMode Mode = GameMode::None;
};
inline GameState LastGameState;
inline void Tell(GameState state)
{
    LastGameState = state;
}

enum class Orientation : std::uint8_t
{
    LandscapeLeft,
    LandscapeRight,
    Automatic
};
inline Orientation LastOrientation = Orientation::LandscapeLeft;
inline void Turn(Orientation way)
{
    LastOrientation = way;
}
[[nodiscard]] inline Orientation ScreenOrientation()
{
    return LastOrientation;
}
// The side of the camera, which the screen's edge makes room for.
[[nodiscard]] inline bool IsCameraLeft()
{
    return ScreenOrientation() != Orientation::LandscapeRight;
}
}

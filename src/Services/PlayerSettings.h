#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "Core/Meta/Save/MetaState.h"
#include "Core/Race/Element.h"

// The parts of the saved state that are settings, profile and progress, by name and type. Reading loads the save; every
// change is saved at once.
namespace Tornik::Services
{
enum class ControlScheme : std::int32_t
{
    Gesture = 0,
    Buttons = 1
};
enum class ShakeLevel : std::int32_t
{
    Full = 0,
    Reduced = 1,
    Off = 2
};

namespace ControlSettings
{
[[nodiscard]] ControlScheme Scheme();
void SetScheme(ControlScheme scheme);
[[nodiscard]] bool PadEnabled();
void SetPadEnabled(bool enabled);
[[nodiscard]] bool KeyboardEnabled();
void SetKeyboardEnabled(bool enabled);
}

namespace MotionSettings
{
constexpr float ReducedShake = 0.45f;

[[nodiscard]] bool Reduced();
void SetReduced(bool reduced);
[[nodiscard]] ShakeLevel Shake();
void SetShake(ShakeLevel level);
[[nodiscard]] float ScaleOf(ShakeLevel level);
[[nodiscard]] inline float ShakeScale()
{
    return ScaleOf(Shake());
} // what the camera's shaking is multiplied by
}

namespace PrivacySettings
{
[[nodiscard]] bool ShareUsage(); // nothing about how the game runs leaves the device without it
void SetShareUsage(bool share);
}

namespace PlayerProfile
{
[[nodiscard]] bool HasNick();
[[nodiscard]] std::string Nick();    // empty unless it follows the rules
void SetNick(std::string_view nick); // ignored when the rules refuse it
void SetNick(std::string_view nick, bool verified);
}

namespace PlayerProgress
{
[[nodiscard]] Core::Meta::MetaState& S();
[[nodiscard]] std::int32_t RacesPlayed();
void CountRace();
[[nodiscard]] Core::Element SelectedElement();
void SetSelectedElement(Core::Element element);
[[nodiscard]] std::int32_t World();
void SetWorld(std::int32_t world);
[[nodiscard]] bool FtueDone();
void SetFtueDone(bool done);

// Story levels count from 1.
[[nodiscard]] bool UnlockAll();
[[nodiscard]] std::int32_t Stars(std::int32_t world, std::int32_t level);
bool RecordStars(std::int32_t world, std::int32_t level, std::int32_t stars); // whether the next level opened
[[nodiscard]] std::int32_t BestRank(std::int32_t world, std::int32_t level);
[[nodiscard]] std::int32_t BestTicks(std::int32_t world, std::int32_t level);
bool RecordBest(std::int32_t world, std::int32_t level, std::int32_t rank,
                std::int32_t ticks); // whether it is a new best
[[nodiscard]] bool IsUnlocked(std::int32_t world, std::int32_t level);
[[nodiscard]] std::int32_t QuickLevel(std::int32_t world);
[[nodiscard]] std::int32_t
RoomLevel(std::int32_t world); // with which a new room begins: the one last raced, at first an early one
void SetQuickLevel(std::int32_t world, std::int32_t level);
[[nodiscard]] std::int32_t NextLevel(std::int32_t world); // the first without a star, else the last
[[nodiscard]] std::int32_t WorldStars(std::int32_t world);
[[nodiscard]] bool WorldUnlocked(std::int32_t world);
[[nodiscard]] std::int32_t WorldStarsMissing(std::int32_t world);
}

// Clean pictures for the store: development overlays hide while a marker file lies in the data folder. Decided once a
// run.
namespace CaptureMode
{
constexpr std::string_view FileName = "capture-clean.txt";
[[nodiscard]] bool Clean();
void HideDeveloperConsole(); // there is none to hide
}
}

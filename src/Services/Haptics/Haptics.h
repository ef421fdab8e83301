#pragma once

#include <cstdint>
#include <memory>

#include "Services/Audio/SoundSettings.h"
#include "Services/Haptics/HapticDirector.h"
#include "Services/Haptics/HapticRaceTuning.h"

namespace Tornik::Services
{
struct HapticLibrary;

enum class HapticKind : std::int32_t // of a menu's answer
{
    Light,
    Medium,
    Heavy,
    Success
};

// Through which a race is felt.
class IHapticSink
{
public:
    virtual ~IHapticSink() = default;

    virtual HapticResult Play(HapticCueId id, float scale) = 0;
    [[nodiscard]] virtual std::int32_t Priority(HapticCueId id) const = 0; // the last one for an unknown cue
    [[nodiscard]] virtual float LengthMs(HapticCueId id) const = 0;
};

// Vibration of the device, by cues of a library and as the player wants it. Off without a library.
class Haptics
{
public:
    static void Install(const std::shared_ptr<const HapticLibrary>& library); // once
    static void Uninstall();                                                  // for tests, which start anew
    [[nodiscard]] static bool Supported();                                    // there is something that vibrates

    static void Tap() { Impact(HapticKind::Light); }
    static void Impact(HapticKind kind);
    static HapticResult Play(HapticCueId id, float scale = 1);
    static HapticResult PlaySample(); // of the strength that the player has just set

    static void BeginRace();
    static void EndRace(); // silence, too
    static void SetForeground(bool foreground);
    static void Frame();

    [[nodiscard]] static const HapticRaceTuning& RaceTuning();
    [[nodiscard]] static const HapticCue* CueOf(HapticCueId id); // null without it
    [[nodiscard]] static float StrengthScale(Audio::HapticStrength strength);
    [[nodiscard]] static IHapticSink& Sink();
};
}

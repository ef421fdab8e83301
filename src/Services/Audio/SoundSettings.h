#pragma once

#include <cstdint>

namespace Tornik::Services::Audio
{
enum class HapticStrength : std::int32_t
{
    Light,
    Medium,
    Strong
};

// What the player wants to hear and feel; it lives in the save. A volume is heard at once and saved a little later,
// since it comes from a slider.
struct SoundSettings
{
    static void Load();
    static void Apply(); // tells the AudioDirector, once there is one

    [[nodiscard]] static float Sfx(); // volumes, 0 to 1
    static void SetSfx(float volume);
    [[nodiscard]] static float Music();
    static void SetMusic(float volume);

    [[nodiscard]] static bool Haptics();
    static void SetHaptics(bool on);
    [[nodiscard]] static Audio::HapticStrength HapticStrength();
    static void SetHapticStrength(Audio::HapticStrength strength);
};
}

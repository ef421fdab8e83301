#include "Services/Haptics/GamepadHaptics.h"

#include "Services/Input/GamepadReader.h"

namespace Tornik::Services
{
bool GamepadHaptics::Supported() const
{
    return HapticAndroidPlatform::Supported() && GamepadReader::Used();
}

// A pad that lies on the table while the player uses a finger or the mouse stays still.
bool GamepadHaptics::CanPlay(std::int32_t slot) const
{
    return HapticAndroidPlatform::CanPlay(slot) && GamepadReader::Active();
}
}

#pragma once

#include <memory>

namespace Tornik::Services
{
class HapticLibrary;

// Vibration of the device, by cues of a library. Off without one.
class Haptics
{
public:
    static void Install(const std::shared_ptr<const HapticLibrary>& library);
    static void SetForeground(bool foreground);
    [[nodiscard]] static bool IsInstalled();
};
}

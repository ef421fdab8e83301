#pragma once

#include <string>

#include "Base/Files.h"
#include "Engine/Device/Device.h"

namespace Tornik::UI
{
// Where tours leave what they have seen.
[[nodiscard]] inline std::string InDataFolder(const std::string& file)
{
    return Files::Join(Device::PersistentDataFolder(), file);
}
}

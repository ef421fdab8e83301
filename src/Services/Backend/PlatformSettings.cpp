/*
 * Load reads the backend's address and key from one JSON file, and gives the defaults when there
 * is none.
 */
#include "Services/Backend/PlatformSettings.h"

#include "Base/Build.h"
#include "Base/Files.h"
#include "Engine/Assets.h"
#include "Engine/Device/Device.h"
#include "Services/GameLog.h"

namespace Tornik::Services::Backend
{
PlatformSettings PlatformSettings::Load()
{
    constexpr const char* file = "platform.json";
    const std::string own = Device::DataFile(file);
    PlatformSettings settings;
    try
    {
        if (IsDevelopmentBuild() && Files::Exists(own))
            FromJson(Files::ReadText(own), settings);
        else if (Assets::Exists(file))
            FromJson(Assets::ReadText(file), settings);
    }
    catch (const Error& error)
    {
        // A broken file is only logged; one in the data folder doesn't make way for the asset.
        GameLog::Error(std::string(file) + ": " + error.what());
    }
    return settings;
}
}

#include "Services/Platform/PlatformSettings.h"

#include "Engine/Assets.h"
#include "Services/GameLog.h"

namespace Tornik::Services::Platform
{
PlatformSettings PlatformSettings::Load()
{
    constexpr const char* file = "platform.json";
    PlatformSettings settings;
    if (!Assets::Exists(file))
        return settings;
    try
    {
        FromJson(Assets::ReadText(file), settings);
    }
    catch (const Error& error)
    {
        GameLog::Error(std::string(file) + ": " + error.what());
    }
    return settings;
}
}

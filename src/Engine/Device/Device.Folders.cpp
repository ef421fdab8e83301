#include <cstdlib>
#include <filesystem>

#include "Base/Crypto.h"
#include "Base/Errors.h"
#include "Base/Files.h"
#include "Base/Format.h"
#include "Base/Log.h"
#include "Base/Text.h"
#include "Engine/Device/Device.h"

namespace Tornik::Device
{
namespace
{
std::string s_ownFolder; // of KeepFilesIn

// Where the desktop keeps such files: as its variable says, else in its usual place below the home folder.
std::string SystemFolder(const char* variable, const char* usual)
{
    const char* place = std::getenv(variable);
    const char* home = std::getenv("HOME");
    const bool isSet = place && std::filesystem::path(place).is_absolute(); // anything else must be ignored
    return Files::Join(isSet ? std::string(place) : Files::Join(home ? home : "/", usual), "tornik");
}

std::string GameFolder(const char* variable, const char* usual, const char* own)
{
    const std::string folder = s_ownFolder.empty() ? SystemFolder(variable, usual) : Files::Join(s_ownFolder, own);
    Files::CreateFolder(folder);
    return folder;
}

std::string ReadOrMakeId()
{
    const std::string path = Files::Join(SettingsFolder(), "device-id");
    if (!Files::Exists(path))
    {
        // Linked into place, which never replaces: of two programs that start at once, both take the id of the first.
        const std::string id = Crypto::RandomId();
        const std::string beside = path + "-" + id;
        Files::Replace(beside, id);
        std::error_code taken;
        std::filesystem::create_hard_link(beside, path, taken);
        Files::Delete(beside);
    }
    return Text::Trim(Files::ReadText(path));
}
}

void KeepFilesIn(const std::string& folder)
{
    s_ownFolder = std::filesystem::absolute(folder);
}

std::string PersistentDataFolder()
{
    return GameFolder("XDG_DATA_HOME", ".local/share", "");
}
std::string TemporaryCacheFolder()
{
    return GameFolder("XDG_CACHE_HOME", ".cache", "cache");
}
std::string SettingsFolder()
{
    return GameFolder("XDG_CONFIG_HOME", ".config", "settings");
}

std::string UniqueId()
{
    try
    {
        return ReadOrMakeId();
    }
    catch (const FileError& error)
    {
        Log::Warning(Format("No device id: {0}", error.what()));
        return {};
    }
}
}

#include <cerrno>
#include <chrono>
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <pwd.h>
#include <sys/file.h>
#include <thread>
#include <unistd.h>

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
    const bool isSet = place && std::filesystem::path(place).is_absolute(); // anything else must be ignored
    return Files::Join(isSet ? std::string(place) : Files::Join(HomeFolder(), usual), "tornik");
}

std::string GameFolder(const char* variable, const char* usual, const char* own)
{
    const std::string folder = s_ownFolder.empty() ? SystemFolder(variable, usual) : Files::Join(s_ownFolder, own);
    try
    {
        Files::CreateFolder(folder);
    }
    catch (const FileError&)
    {
        // Whoever writes there will hear of it, and knows what it means for the player.
    }
    return folder;
}

std::string ReadOrMakeId()
{
    const std::string path = Files::Join(SettingsFolder(), "device-id");
    std::optional<std::string> known = Files::TryReadText(path);
    if (!known)
    {
        // Linked into place, which never replaces: of two programs that start at once, both take the id of the first.
        const std::string beside = path + "-" + Crypto::RandomId(); // not the id itself: paths are logged
        Files::Replace(beside, Crypto::RandomId());
        std::error_code taken;
        std::filesystem::create_hard_link(beside, path, taken);
        Files::Delete(beside);
        known = Files::ReadText(path);
    }
    return Text::Trim(*known);
}
}

std::string HomeFolder()
{
    if (const char* home = std::getenv("HOME"); home && *home)
        return home;
    const passwd* user = getpwuid(getuid());
    return user && user->pw_dir ? user->pw_dir : "/";
}

void KeepFilesIn(const std::string& folder)
{
    s_ownFolder = std::filesystem::absolute(folder);
}

bool ClaimFiles()
{
    constexpr std::chrono::milliseconds patience(5000); // one that was closed still uploads and writes for a while
    constexpr std::chrono::milliseconds pause(50);
    const int lock = open(DataFile("in-use").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    for (auto waited = pause; lock >= 0 && flock(lock, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK; waited += pause)
    {
        if (waited > patience)
        {
            close(lock);
            return false;
        }
        std::this_thread::sleep_for(pause);
    }
    return true; // also where no file can be made: nothing can be written over either
}

std::string PersistentDataFolder()
{
    return GameFolder("XDG_DATA_HOME", ".local/share", "");
}
std::string DataFile(std::string_view name)
{
    return Files::Join(PersistentDataFolder(), name);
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

std::string MachineId(const std::string& file)
{
    try
    {
        const std::string number = Text::Trim(Files::TryReadText(file).value_or(""));
        constexpr std::size_t digits = 32; // anything else stands for none, such as "uninitialized"
        if (number.size() != digits || number.find_first_not_of("0123456789abcdef") != std::string::npos)
            return {};
        return Crypto::Hex(Crypto::HmacSha256(Crypto::Bytes(number), Crypto::Bytes(Format("tornik {0}", getuid()))));
    }
    catch (const FileError&)
    {
        return {};
    }
}
}

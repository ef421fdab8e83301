/*
 * Answers questions about the machine from the kernel's text files, the environment, SDL and the
 * current GL context. Nothing is kept between calls: whoever asks again has it read again. The
 * helpers at the top turn a file that can't be read, or a name that isn't in it, into an empty
 * string, and the functions below choose from that what to say instead.
 */
#include <SDL2/SDL.h>
#include <arpa/inet.h>
#include <cstdlib>
#include <epoxy/gl.h>
#include <ifaddrs.h>
#include <memory>
#include <net/if.h>
#include <sys/resource.h>
#include <sys/utsname.h>
#include <unistd.h>

#include "Base/Errors.h"
#include "Base/Files.h"
#include "Base/Format.h"
#include "Base/Text.h"
#include "Engine/Device/Device.h"

namespace Tornik::Device
{
namespace
{
std::string ReadSystemFile(const std::string& path)
{
    try
    {
        return Text::Trim(Files::ReadText(path));
    }
    catch (const FileError&)
    {
        return {};
    }
}

// What follows the name and its separator in a file of such lines; empty without them.
std::string ValueIn(const std::string& text, std::string_view name, char separator)
{
    // The first line that matches wins, which is enough for /proc/cpuinfo, where each core repeats
    // the same names. Only the first separator splits, so a value may contain more of them.
    for (const std::string& line : Text::Split(text, '\n'))
    {
        const std::size_t at = line.find(separator);
        if (at != std::string::npos && Text::Trim(line.substr(0, at)) == name)
            return Text::Replace(Text::Trim(line.substr(at + 1)), "\"", "");
    }
    return {};
}

// The session's language as "tr_TR.UTF-8"; "C" and "POSIX" name none.
std::string Locale()
{
    // In the order of precedence that POSIX gives them; one that is set but empty counts as unset.
    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"})
        if (const char* value = std::getenv(variable); value && *value)
            return Text::Split(value, '.')[0];
    return {};
}

std::string GlText(GLenum name)
{
    // Null without a current context, and a std::string can't be made from null.
    const GLubyte* text = glGetString(name);
    return text ? reinterpret_cast<const char*>(text) : "";
}

bool LeadsOut(const ifaddrs& way)
{
    constexpr unsigned up = IFF_UP | IFF_RUNNING;
    if ((way.ifa_flags & up) != up || (way.ifa_flags & IFF_LOOPBACK) || !way.ifa_addr)
        return false;
    // A link-local IPv6 address comes with the interface itself, even where no router answers, so
    // it proves no way out.
    if (way.ifa_addr->sa_family == AF_INET6)
        return !IN6_IS_ADDR_LINKLOCAL(&reinterpret_cast<const sockaddr_in6*>(way.ifa_addr)->sin6_addr);
    return way.ifa_addr->sa_family == AF_INET;
}
}

std::string Model()
{
    const std::string folder = "/sys/devices/virtual/dmi/id/";
    // Trimming also takes away the space between the two when one is missing; with both missing
    // nothing is left, and "PC" is the answer.
    const std::string model =
        Text::Trim(ReadSystemFile(folder + "sys_vendor") + " " + ReadSystemFile(folder + "product_name"));
    return model.empty() ? "PC" : model;
}

std::string OperatingSystem()
{
    utsname kernel{};
    uname(&kernel);
    const std::string name = ValueIn(ReadSystemFile("/etc/os-release"), "PRETTY_NAME", '=');
    return (name.empty() ? "" : name + ", ") + kernel.sysname + " " + kernel.release;
}

std::string Processor()
{
    // Kernels for some processors write no such line; the architecture, such as "aarch64", then
    // stands in.
    const std::string name = ValueIn(ReadSystemFile("/proc/cpuinfo"), "model name", ':');
    utsname kernel{};
    uname(&kernel);
    return name.empty() ? kernel.machine : name;
}

GraphicsFacts Graphics()
{
    return {.Device = GlText(GL_RENDERER),
            .Interface = epoxy_is_desktop_gl() ? "OpenGL" : "OpenGL ES",
            .Version = GlText(GL_VERSION)};
}

std::string Language()
{
    const std::string language = Text::Split(Locale(), '_')[0];
    return language == "C" || language == "POSIX" ? "" : language;
}
std::string Country()
{
    // "ca_ES@valencia" gives "ES"; "C" has no second part and gives nothing.
    const auto parts = Text::Split(Locale(), '_');
    return parts.size() > 1 ? Text::Split(parts[1], '@')[0] : "";
}

BatteryReading Battery()
{
    // Stays below 0 when SDL can't tell the charge.
    int percent = -1;
    const SDL_PowerState state = SDL_GetPowerInfo(nullptr, &percent);
    return {.Level = percent < 0 ? -1.0f : static_cast<float>(percent) / 100,
            .IsCharging = state == SDL_POWERSTATE_CHARGING,
            .IsFull = state == SDL_POWERSTATE_CHARGED};
}

bool SavesPower()
{
    return ReadSystemFile("/sys/firmware/acpi/platform_profile") == "low-power";
}

MemoryReading Memory()
{
    // Pages: all, in memory, shared, code, 0, data.
    const auto pages = Text::Split(ReadSystemFile("/proc/self/statm"), ' ');
    // A column that is missing or no number counts as 0. With pages of 4096 bytes, 2560 pages are
    // 10485760 bytes.
    const auto bytes = [&](std::size_t column)
    {
        const auto count = column < pages.size() ? Text::ParseInt64(pages[column]) : std::nullopt;
        return count.value_or(0) * sysconf(_SC_PAGESIZE);
    };
    return {.Used = bytes(1), .Reserved = bytes(5)};
}

std::int64_t MostMemory()
{
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    // Linux counts this in kilobytes.
    return std::int64_t{usage.ru_maxrss} * 1024;
}
void ForgetMostMemory()
{
    try
    {
        // 5 tells the kernel to set the peak back to what is in memory now.
        Files::Append("/proc/self/clear_refs", "5");
    }
    catch (const FileError&)
    {
        // Then it stays that of the whole run.
    }
}

int MachineMemory()
{
    return SDL_GetSystemRAM();
}

bool HasNetwork()
{
    ifaddrs* first = nullptr;
    if (getifaddrs(&first) != 0)
        return false;
    // Frees the whole list on either return below.
    const std::unique_ptr<ifaddrs, decltype(&freeifaddrs)> list(first, freeifaddrs);
    for (const ifaddrs* way = first; way; way = way->ifa_next)
        if (LeadsOut(*way))
            return true;
    return false;
}
}

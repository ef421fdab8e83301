#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Tornik::Services::Net
{
// Everything that happens online, one line each: in the game's log, as a crumb of the field reports, and in a small
// file that outlives the run.
class NetLog
{
public:
    static constexpr const char* FileName = "net-log.txt";
    static constexpr std::int64_t MaxBytes = 98304; // a longer file loses its first half

    static void Write(std::string_view message);
    // Enough of a room's code to find it again, too little to enter it.
    [[nodiscard]] static std::string Room(std::string_view code) { return std::string(code.substr(0, 8)); }
    [[nodiscard]] static const std::string& PathOnDisk();
};
}

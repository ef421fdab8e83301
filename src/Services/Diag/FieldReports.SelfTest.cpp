#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <thread>

#include "Base/Build.h"
#include "Base/Errors.h"
#include "Base/Files.h"
#include "Base/Format.h"
#include "Base/Text.h"
#include "Engine/Device/Device.h"
#include "Services/Diag/FieldReports.h"
#include "Services/GameLog.h"

namespace Tornik::Services::Diag
{
namespace
{
constexpr double DelaySeconds = 10; // until the menu is there

std::string Command()
{
    try
    {
        const std::string path = Device::DataFile("diag-selftest.txt");
        return Text::Trim(Files::TryReadText(path).value_or(""));
    }
    catch (const FileError& error)
    {
        GameLog::Warn(std::string("FieldReports: oz-test komutu okunamadi: ") + error.what());
        return {};
    }
}
}

// Development builds: "hang 8" in diag-selftest.txt stops the main thread for so many seconds, "crash" ends the
// program, so that the way of a report can be seen from its beginning to its end.
Task<> FieldReports::TestItself()
{
    constexpr std::string_view hang = "hang ";
    const std::string command = IsDevelopmentBuild() ? Command() : std::string();
    const auto seconds = command.starts_with(hang) ? Text::ParseInt(command.substr(hang.size())) : std::nullopt;
    if (!seconds && command != "crash")
        co_return;
    co_await RealSeconds(DelaySeconds, Waits);
    if (!seconds)
        std::abort();
    const std::int32_t blocked = std::clamp(*seconds, 1, 30);
    GameLog::Warn(Format("FieldReports: oz-test, ana is parcacigi {0} s bloklaniyor", blocked));
    std::this_thread::sleep_for(std::chrono::seconds(blocked));
    GameLog::Error("FieldReports: oz-test hatasi (saha raporu denemesi)");
}
}

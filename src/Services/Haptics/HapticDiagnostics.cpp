/*
 * Keeps a text file of measurements: one call starts it anew with key=value lines about the
 * device, the other appends a line per race. Both build their whole text first, let the platform
 * add its part, and then write it in one go. WriteBoot belongs before the races, since it replaces
 * the file and restarts their count.
 */
#include "Services/Haptics/HapticDiagnostics.h"

#include <exception>
#include <functional>
#include <string>

#include "Base/Dates.h"
#include "Base/Files.h"
#include "Base/Format.h"
#include "Engine/Device/Device.h"
#include "Services/GameLog.h"
#include "Services/Haptics/HapticPlatform.h"

namespace Tornik::Services
{
namespace
{
std::string UtcNow()
{
    return Dates::ToText(Dates::NowMs(), "yyyy-MM-dd'T'HH:mm:ss'Z'");
}

// The game goes on without its notes.
void TryWrite(std::string_view what, const std::function<void(const std::string& path)>& write)
{
    try
    {
        // The path is looked up inside the try as well, so a failure there also ends as a warning
        // in the log.
        write(Device::DataFile("haptics-diag.txt"));
    }
    catch (const std::exception& error)
    {
        GameLog::Warn(Format("Haptics: olcum dosyasi ({0}) yazilamadi: {1}", what, error.what()));
    }
}
}

void HapticDiagnostics::WriteBoot(const IHapticPlatform& platform, const Boot& boot)
{
    _races = 0;
    std::string text =
        "# Tornik haptics-diag (Docs/DESIGN-Titresim.md §15): acilista yazilir, her yaris sonunda bir satir "
        "eklenir; sureler ms (monotonik saat)\n";
    const auto line = [&text](std::string_view key, const FormatArgument& value)
    { text += std::string(key) + "=" + value.Formatted("") + "\n"; };
    const auto number = [](double value) { return FormatNumber(value, "0.###"); };
    line("boot_utc", UtcNow());
    line("device", Device::Model());
    line("os", Device::OperatingSystem());
    line("platform", platform.Describe());
    line("supports_haptics", platform.Supported() ? 1 : 0);
    line("cues", boot.Cues);
    // The sum of the two lines below it: 3 ms of converting and 2 ms of building cues give 5.
    line("game_convert_ms", number(platform.ConvertMs() + boot.CuesMs));
    line("game_cues_ms", number(boot.CuesMs));
    line("game_platform_ms", number(platform.ConvertMs()));
    platform.DiagnoseBoot(text);
    line("install_total_ms", number(boot.TotalMs));
    TryWrite("acilis", [&text](const std::string& path) { Files::Replace(path, text); });
}

void HapticDiagnostics::WriteRace(const IHapticPlatform& platform)
{
    // Counted before the write, so a line that couldn't be written leaves a gap in the numbers.
    std::string text = Format("race={0} end_utc={1}", ++_races, UtcNow());
    platform.DiagnoseRace(text);
    // The line ends only here, which keeps the platform's part on the race's own line.
    text += "\n";
    TryWrite("yaris", [&text](const std::string& path) { Files::Append(path, text); });
}
}

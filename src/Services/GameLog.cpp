#include "Services/GameLog.h"

#include "Base/Build.h"
#include "Base/Dates.h"
#include "Base/Errors.h"
#include "Base/Files.h"
#include "Base/Format.h"
#include "Base/Log.h"
#include "Base/MainThread.h"
#include "Engine/Device/Device.h"

namespace Tornik::Services
{
namespace
{
bool s_infoEnabled = IsDevelopmentBuild();
bool s_fileHooked = false;

void AppendError(Log::Level level, const std::string& message)
{
    if (level == Log::Level::Info || !MainThread::IsCurrent())
        return;
    const std::string_view kind = level == Log::Level::Warning ? "Warning"
                                  : level == Log::Level::Error ? "Error"
                                                               : "Exception";
    try
    {
        // An entry ends with the place it came from, which isn't known here.
        constexpr std::int64_t mostBytes = 1 << 18;
        Files::AppendToLog(Device::DataFile(GameLog::ErrorFile),
                           Format("[{0}] {1}: {2}\n\n\n", Dates::ToText(Dates::NowMs(), "HH:mm:ss", Dates::Zone::Local),
                                  kind, message),
                           mostBytes);
    }
    catch (const FileError&)
    {
        // There is no better place to complain.
    }
}
}

void GameLog::Info(std::string_view message)
{
    if (s_infoEnabled)
        Log::Info(message);
}
void GameLog::Warn(std::string_view message)
{
    Log::Warning(message);
}
void GameLog::Error(std::string_view message)
{
    Log::Error(message);
}

bool GameLog::InfoEnabled()
{
    return s_infoEnabled;
}
void GameLog::SetInfoEnabled(bool enabled)
{
    s_infoEnabled = enabled;
}

void GameLog::HookErrorFile()
{
    if (s_fileHooked || !IsDevelopmentBuild())
        return;
    s_fileHooked = true;
    Log::Listen(AppendError).Keep();
}
}

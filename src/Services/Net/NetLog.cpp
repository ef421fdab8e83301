#include "Services/Net/NetLog.h"

#include "Base/Dates.h"
#include "Base/Errors.h"
#include "Base/Files.h"
#include "Engine/Device/Device.h"
#include "Services/Diag/FieldReports.h"
#include "Services/GameLog.h"

namespace Tornik::Services::Net
{
const std::string& NetLog::PathOnDisk()
{
    static const std::string path = Device::DataFile(FileName);
    return path;
}

void NetLog::Write(std::string_view message)
{
    GameLog::Info("Net: " + std::string(message));
    Diag::FieldReports::Crumb("net " + std::string(message));
    try
    {
        Files::AppendToLog(PathOnDisk(),
                           Dates::ToText(Dates::NowMs(), "HH:mm:ss.fff", Dates::Zone::Local) + " " +
                               std::string(message) + "\n",
                           MaxBytes);
    }
    catch (const FileError& error)
    {
        GameLog::Warn(std::string("NetLog yazilamadi: ") + error.what());
    }
}
}

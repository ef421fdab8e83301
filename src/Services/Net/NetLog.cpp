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
    static const std::string path = Files::Join(Device::PersistentDataFolder(), "net-log.txt");
    return path;
}

void NetLog::Write(std::string_view message)
{
    GameLog::Info("Net: " + std::string(message));
    Diag::FieldReports::Crumb("net " + std::string(message));
    try
    {
        const std::string& path = PathOnDisk();
        if (Files::Length(path) > MaxBytes)
        {
            const std::string text = Files::ReadText(path);
            Files::Replace(path, std::string_view(text).substr(text.size() / 2));
        }
        Files::Append(path, Dates::ToText(Dates::NowMs(), "HH:mm:ss.fff", Dates::Zone::Local) + " " +
                                std::string(message) + "\n");
    }
    catch (const FileError& error)
    {
        GameLog::Warn(std::string("NetLog yazilamadi: ") + error.what());
    }
}
}

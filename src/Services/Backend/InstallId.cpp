#include "Services/Backend/InstallId.h"

#include "Base/Crypto.h"
#include "Base/Errors.h"
#include "Base/Files.h"
#include "Base/Text.h"
#include "Core/Social/InviteRules.h"
#include "Engine/Device/Device.h"
#include "Services/GameLog.h"

namespace Tornik::Services::Backend
{
std::string InstallId::Read()
{
    if (std::string device = Device::UniqueId(); !device.empty())
        return device;
    std::string id = Crypto::RandomId();
    try
    {
        const std::string path = Device::DataFile(FileName);
        if (const std::string known = Text::Trim(Files::TryReadText(path).value_or("")); !known.empty())
            return known;
        Files::Replace(path, id);
    }
    catch (const FileError& error)
    {
        GameLog::Warn(std::string("InstallId: kimlik dosyasi yazilamadi: ") + error.what());
    }
    return id;
}

const std::string& InstallId::Trace()
{
    static const std::string trace = []
    {
        std::string made = Core::Social::InviteRules::Trace(Read());
        GameLog::Info("InstallId: iz " + made.substr(0, 8));
        return made;
    }();
    return trace;
}
}

#include "Services/Haptics/Haptics.h"

#include "Services/GameLog.h"

namespace Tornik::Services
{
namespace
{
std::shared_ptr<const HapticLibrary> s_library;
bool s_foreground = true;
}

bool Haptics::IsInstalled()
{
    return s_library != nullptr;
}

void Haptics::Install(const std::shared_ptr<const HapticLibrary>& library)
{
    if (s_library)
        return;
    if (!library)
        GameLog::Warn("Haptics: kutuphane bagli degil (BootEntry._haptics); titresim kapali.");
    s_library = library;
}

void Haptics::SetForeground(bool foreground)
{
    s_foreground = foreground;
}
}

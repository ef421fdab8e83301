#include "Services/NativeShare.h"

#include "Engine/Device/Device.h"
#include "Engine/Device/Phone.h"

namespace Tornik::Services
{
bool NativeShare::Text(const std::string& text, const std::string& chooserTitle)
{
    return !text.empty() && Phone::Share(chooserTitle, text);
}

bool NativeShare::ShareOrCopy(const std::string& text, const std::string& chooserTitle,
                              const std::function<void(const std::string&)>& copy)
{
    if (text.empty() || Text(text, chooserTitle))
        return !text.empty();
    if (copy)
        copy(text);
    else
        Device::SetClipboard(text);
    return false;
}
}

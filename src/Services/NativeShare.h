#pragma once

#include <functional>
#include <string>

namespace Tornik::Services
{
// Hands a text to other apps, or at least to the clipboard.
class NativeShare
{
public:
    static bool Text(const std::string& text, const std::string& chooserTitle); // whether the share sheet opened
    static bool ShareOrCopy(const std::string& text, const std::string& chooserTitle,
                            const std::function<void(const std::string&)>& copy = {});
};
}

#pragma once

#include <string>
#include <string_view>

#include "Base/Errors.h"
#include "Services/GameLog.h"

namespace Tornik::Services
{
// A step with a file that the game can do without. A failure is a warning, `trouble` and the reason, and false.
template <typename Step>
bool TryOrWarn(std::string_view trouble, const Step& step)
{
    try
    {
        step();
        return true;
    }
    catch (const FileError& error)
    {
        GameLog::Warn(std::string(trouble) + ": " + error.what());
        return false;
    }
}
}

#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "Base/Event.h"

// Every line the program says about itself. Errors and warnings go to standard error, the rest to standard output.
// Never a secret, a key or a token.
namespace Tornik::Log
{
enum class Level : std::uint8_t
{
    Info,
    Warning,
    Error,
    Exception
};

void Write(Level level, std::string_view message);
inline void Info(std::string_view message)
{
    Write(Level::Info, message);
}
inline void Warning(std::string_view message)
{
    Write(Level::Warning, message);
}
inline void Error(std::string_view message)
{
    Write(Level::Error, message);
}
inline void Exception(std::string_view message)
{
    Write(Level::Exception, message);
}

// Called on the thread that logs, one call at a time. The listener must not log.
Subscription Listen(std::function<void(Level, const std::string&)> listener);

// Lines of level Error and Exception since the start.
[[nodiscard]] int ErrorCount();
}

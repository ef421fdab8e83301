#include "Base/Log.h"

#include <atomic>
#include <cstdio>
#include <mutex>

namespace Tornik::Log
{
namespace
{
std::atomic<int> s_errors = 0;

// Built on first use and never taken down: threads and other statics may log until the very end.
std::recursive_mutex& Mutex()
{
    static auto& mutex = *new std::recursive_mutex;
    return mutex;
}
Event<Level, const std::string&>& Listeners()
{
    static auto& listeners = *new Event<Level, const std::string&>;
    return listeners;
}
}

void Write(Level level, std::string_view message)
{
    static constexpr const char* names[] = {"info", "warning", "error", "error"};
    if (level >= Level::Error)
        ++s_errors;
    const std::string text(message);
    const std::lock_guard lock(Mutex());
    std::fprintf(level == Level::Info ? stdout : stderr, "%s: %s\n", names[static_cast<int>(level)], text.c_str());
    std::fflush(level == Level::Info ? stdout : stderr);
    Listeners()(level, text);
}

Subscription Listen(std::function<void(Level, const std::string&)> listener)
{
    const std::lock_guard lock(Mutex());
    return Listeners().Subscribe(std::move(listener));
}

int ErrorCount()
{
    return s_errors;
}
}

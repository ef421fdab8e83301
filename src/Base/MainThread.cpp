#include "Base/MainThread.h"

#include <atomic>
#include <exception>
#include <mutex>
#include <thread>
#include <vector>

#include "Base/Task.h"

namespace Tornik::MainThread
{
namespace
{
std::mutex s_mutex;
std::atomic<std::thread::id> s_main;

// Never taken down: threads that nobody waits for may post until the very end.
std::vector<std::function<void()>>& Posted()
{
    static auto& posted = *new std::vector<std::function<void()>>;
    return posted;
}
}

void Claim()
{
    s_main = std::this_thread::get_id();
}

bool IsCurrent()
{
    return s_main.load() == std::this_thread::get_id();
}

void Post(std::function<void()> work)
{
    const std::lock_guard lock(s_mutex);
    Posted().push_back(std::move(work));
}

void RunPosted()
{
    if (s_main.load() == std::thread::id())
        Claim();
    std::vector<std::function<void()>> posted;
    {
        const std::lock_guard lock(s_mutex);
        posted.swap(Posted());
    }
    for (auto& work : posted)
    {
        try
        {
            work();
        }
        catch (...)
        {
            Tasks::LogUnobserved(std::current_exception());
        }
    }
}
}

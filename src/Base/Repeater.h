#pragma once

#include <chrono>
#include <condition_variable>
#include <exception>
#include <functional>
#include <mutex>
#include <pthread.h>
#include <string>
#include <thread>

#include "Base/Log.h"

namespace Tornik
{
// A thread that does the same work again and again, with a rest before each time. Ends at once with its owner, but for
// work that is under way; so it stands behind all that its work uses. Work that fails ends it, with a word in the log,
// and nothing else.
class Repeater
{
public:
    // `name`: up to 15 letters, as debuggers show it.
    Repeater(const char* name, std::chrono::milliseconds rest, std::function<void()> work)
        : _thread(
              [name = std::string(name), rest, work = std::move(work)](const std::stop_token& stop)
              {
                  std::mutex mutex;
                  std::condition_variable_any stopped;
                  for (;;)
                  {
                      std::unique_lock lock(mutex);
                      stopped.wait_for(lock, stop, rest, [] { return false; });
                      if (stop.stop_requested())
                          return;
                      try
                      {
                          work();
                      }
                      catch (const std::exception& error)
                      {
                          return Log::Warning(name + " has ended: " + error.what());
                      }
                  }
              })
    {
        pthread_setname_np(_thread.native_handle(), name);
    }

private:
    std::jthread _thread;
};
}

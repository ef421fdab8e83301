#pragma once

#include <ctime>

namespace Tornik
{
// So long this thread has worked: other programs don't lengthen it.
[[nodiscard]] inline double ThreadMs()
{
    std::timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}
}

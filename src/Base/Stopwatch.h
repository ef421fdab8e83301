#pragma once

#include <chrono>

namespace Tornik
{
// How long something really takes, for reports: in an unattended run Clock shows other times.
class Stopwatch
{
public:
    [[nodiscard]] double Ms() const
    {
        return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - _start).count();
    }

private:
    std::chrono::steady_clock::time_point _start = std::chrono::steady_clock::now();
};
}
